#include "shop/WildcardPurchasePopup.h"

#include "app/LocalisationRepository.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "schema/shop.h"
#include "shop/ShopHelper.h"
#include "ui/UIService.h"
#include "ui/currency/CurrencyDisplay.h"

UI_TEMPLATE(WildcardPurchasePopup, buyButton, costCurrencyDisplay, wildcardImage, cardAmountImage, cardAmountText,
            infoText)

std::string WildcardPurchasePopup::GetTitleText() const {
    if (!wildcardProduct) return {};
    return globalContext->localisation->GetCurrencyName(CurrencyHelper::CurrencyOf(*wildcardProduct), 1);
}

void WildcardPurchasePopup::Init(const InGameProduct& product, Action whenBought, Action whenTooDear) {
    wildcardProduct = product.Clone();
    onBuy = std::move(whenBought);
    onFailedWithNotEnoughCurrency = std::move(whenTooDear);
    const std::string sprite = product.spriteName.str();
    globalContext->uiService->SetSpriteImage("Shop", sprite, *wildcardImage);
    globalContext->uiService->SetSpriteImage("Shop", sprite + "_Amount", *cardAmountImage);
    const int64_t amount = ShopHelper::RewardOf(*globalContext, product)->amount;
    cardAmountText->SetText("x" + CurrencyHelper::FormatCurrencyAmount(amount));
    infoText->SetText(globalContext->localisation->GetBackpackCurrencyInfo(CurrencyHelper::CurrencyOf(product)));
    costCurrencyDisplay->InitDependencies(*globalContext);
    costCurrencyDisplay->ShowCurrency(*product.cost, {.showSingleAmount = true});
    buyButton->SetAction<&WildcardPurchasePopup::OnPurchaseButtonPressed>(this);
}

// The balance may have changed since the popup was opened.
void WildcardPurchasePopup::OnPurchaseButtonPressed() {
    const bool canPay = globalContext->playerCurrencyService->HasEnoughCurrency(
        *globalContext->player->coreInfo, wildcardProduct->cost->currencyTemplateId, wildcardProduct->cost->amount);
    const Action next = canPay ? onBuy : onFailedWithNotEnoughCurrency;
    Close();
    next();
}
