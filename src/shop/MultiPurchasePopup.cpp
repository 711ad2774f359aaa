#include "shop/MultiPurchasePopup.h"

#include "app/GlobalContext.h"
#include "engine/ui/Button.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "schema/shop.h"
#include "shop/ShopHelper.h"
#include "ui/UIService.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/widgets/controls/Spinners.h"

UI_TEMPLATE(MultiPurchasePopup, inGameProductImage, rewardText, ownCurrencyDisplay, purchaseButtonDisplay, intSpinner,
            purchaseButton)

void MultiPurchasePopup::Init(const InGameProduct& product, int purchaseMax, Callback<int> whenChosen) {
    if (purchaseMax < 1) return Close();
    inGameProduct = product.Clone();
    onPurchase = std::move(whenChosen);
    globalContext->uiService->SetSpriteImage("Shop", product.spriteName, *inGameProductImage);
    ownCurrencyDisplay->InitDependencies(*globalContext);
    purchaseButtonDisplay->InitDependencies(*globalContext);
    intSpinner->SetMinValue(1);
    intSpinner->SetMaxValue(purchaseMax);
    intSpinner->onValueChanged.Add<&MultiPurchasePopup::OnAmountChanged>(this);
    purchaseButton->SetAction<&MultiPurchasePopup::Purchase>(this);
    RefreshCost();
}

void MultiPurchasePopup::RefreshCost() {
    const auto owned = globalContext->playerCurrencyService->GetCurrency(*globalContext->player->coreInfo,
                                                                         inGameProduct->cost->currencyTemplateId);
    auto cost = inGameProduct->cost->Clone();
    cost->amount *= intSpinner->Value();
    const auto reward = ShopHelper::RewardOf(*globalContext, *inGameProduct, intSpinner->Value());
    rewardText->SetText(CurrencyHelper::FormatCurrencyAmount(reward->amount));
    ownCurrencyDisplay->ShowCurrency(*owned, {.iconPrefix = "inventory_", .showSingleAmount = true});
    purchaseButtonDisplay->ShowCurrency(*cost, {.iconPrefix = "inventory_", .showSingleAmount = true});
    purchaseButton->SetInteractable(owned->amount >= cost->amount);
}

void MultiPurchasePopup::Purchase() {
    const Callback<int> chosen = onPurchase;
    const int amount = intSpinner->Value();
    Close();
    chosen(amount);
}
