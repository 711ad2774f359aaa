#include "shop/InGameProductElement.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/core/Contains.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "schema/currency_types.h"
#include "shop/MultiPurchasePopup.h"
#include "shop/ShopHelper.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/currency/CurrencyDisplay.h"

UI_TEMPLATE(InGameProductElement, productImage, buyButton, costCurrencyDisplay, descriptionText, banner, ownAmountText,
            lockedText, tribeLimitText, outstandingFrame, outstandingShine)

void InGameProductElement::Init(GlobalContext& context, const InGameProduct& product, Handlers whenDone) {
    globalContext = &context;
    inGameProduct = product.Clone();
    handlers = std::move(whenDone);
    context.uiService->SetSpriteImage("Shop", product.spriteName, *productImage);
    if (banner) banner.get()->SetActive(product.showBestDealBanner);
    ShowAsOutstanding(product.useOutStandingFrame);
    if (lockedText) lockedText.get()->object->SetActive(false);
    if (tribeLimitText) tribeLimitText.get()->object->SetActive(false);
    maxPurchaseAmount = 1;
    costCurrencyDisplay->InitDependencies(context);
    costCurrencyDisplay->ShowCurrency(*product.cost, {.iconPrefix = "inventory_", .showSingleAmount = true});
    descriptionText->SetText(GetDescText());
    buyButton->object->SetActive(true);
    buyButton->SetInteractable(true);
    buyButton->SetAction<&InGameProductElement::OnBuyClicked>(this);
}

// A single thing is named. Of several the number is enough, where everybody knows them by their picture.
std::string InGameProductElement::DescriptionOf(const GlobalContext& context, const CurrencyAmount& reward,
                                                CurrencyType type) {
    const std::string name = context.localisation->GetCurrencyName(reward.currencyTemplateId, reward.amount);
    if (reward.amount < 2) return name;
    constexpr CurrencyType kWellKnown[] = {CurrencyType::Standard, CurrencyType::Energy, CurrencyType::Spins,
                                           CurrencyType::Premium};
    const std::string amount = CurrencyHelper::FormatCurrencyAmount(reward.amount);
    return Contains(kWellKnown, type) ? amount : amount + " " + name;
}
std::string InGameProductElement::GetDescText() const {
    return DescriptionOf(*globalContext, *ShopHelper::RewardOf(*globalContext, *inGameProduct),
                         inGameProduct->currencyType);
}

// Follows the number that the player has: some may be used or won while the tile is shown.
void InGameProductElement::OnFrame(float) {
    Text* text = ownAmountText.get();
    if (!text || !inGameProduct) return;
    const int64_t owned = globalContext->playerCurrencyService->GetShownAmount(
        *globalContext->player->coreInfo, CurrencyHelper::CurrencyOf(*inGameProduct));
    if (std::exchange(ownAmount, owned) == owned) return;
    text->SetText(globalContext->localisation->GetFormattedTranslation("Shop_CurrentCurrencyFormat",
                                                                       CurrencyHelper::FormatCurrencyAmount(owned)));
}

void InGameProductElement::UseMultiPurchasePopup(int maxPurchaseable) {
    maxPurchaseAmount = maxPurchaseable;
}
void InGameProductElement::OnBuyClicked() {
    const int64_t owned = AmountOf(*globalContext->player->coreInfo, inGameProduct->cost->currencyTemplateId);
    // BuyItem tells what is missing.
    if (maxPurchaseAmount <= 1 || owned < inGameProduct->cost->amount) return BuyItem(1);
    globalContext->rootUI->OpenAbove<MultiPurchasePopup>(*inGameProduct, maxPurchaseAmount,
                                                         Callback<int>::To<&InGameProductElement::BuyItem>(this));
}

void InGameProductElement::BuyItem(int amount) {
    if (!ShopHelper::PurchaseInGameProduct(*globalContext, *inGameProduct, handlers.productLocation, amount)) {
        return handlers.onFailedWithNotEnoughCurrency();
    }
    handlers.onBuy(*ShopHelper::RewardOf(*globalContext, *inGameProduct, amount), *inGameProduct, amount);
}

void InGameProductElement::ShowAsOutstanding(bool on) const {
    for (const auto& look : {outstandingFrame, outstandingShine}) {
        if (look) look.get()->SetActive(on);
    }
}
void InGameProductElement::SetMarketLimitText(const std::string& text) {
    if (!tribeLimitText) return;
    tribeLimitText.get()->object->SetActive(true);
    tribeLimitText.get()->SetText(text);
}
void InGameProductElement::SetAsLockedDueToMarketLimit() {
    ShowLocked(globalContext->localisation->GetTranslation("Tribe_Market_OutOfStock"));
}
void InGameProductElement::ShowLocked(const std::string& text) {
    ShowAsOutstanding(false);
    buyButton->SetInteractable(false);
    if (!lockedText) return;
    buyButton->object->SetActive(false);  // the text stands in its place
    lockedText.get()->object->SetActive(true);
    lockedText.get()->SetText(text);
}
