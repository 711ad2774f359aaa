#include "shop/SpecialOfferShopElement.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "config/Products.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "shop/BundleRules.h"
#include "shop/Purchaser.h"
#include "shop/ShopHelper.h"
#include "ui/UIService.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/widgets/displays/TimeDisplays.h"

UI_TEMPLATE(SpecialOfferShopElement, bundleImage, nameText, adText, costText, remainingPurchasesText, extraText,
            discountBadge, endTimeDisplay, buyButton, currencyDisplays)

void SpecialOfferShopElement::Init(GlobalContext& context, const BundleProduct& offered,
                                   Callback<const BundleProduct&> whenBought, Action whenOver) {
    globalContext = &context;
    bundle = offered.Clone();
    onBuy = std::move(whenBought);
    onOver = std::move(whenOver);
    const LocalisationRepository& texts = *context.localisation;
    context.uiService->SetSpriteImage(bundle->spritesheetName.str(), bundle->spriteName.str(), *bundleImage);
    nameText->SetText(texts.GetBundleName(bundle->name.str()));
    adText->SetText(texts.GetBundleAdText(bundle->name.str()));
    costText->SetText(ShopHelper::PriceText(bundle->usdPrice));
    const int percent = bundle->usdPrice > 0 ? bundle->withoutOfferUSDPrice / bundle->usdPrice * 100 : 0;
    discountBadge->SetActive(percent > 0);
    extraText->SetText(texts.GetFormattedTranslation("Standard_ExtraFormat", percent));
    endTimeDisplay->object->SetActive(bundle->HasTimeLimit());
    if (bundle->HasTimeLimit()) {
        endTimeDisplay->Init(context.serverTime->NowMs() + ShopHelper::GetTimeToBundleEndMS(context, *bundle), context);
        endTimeDisplay->onTimeEnded.Add(onOver);
    }
    ShowBundleItemComponents();
    ShowRemainingPurchases();
    buyButton->SetAction<&SpecialOfferShopElement::BuySpecialOffer>(this);
}

void SpecialOfferShopElement::ShowBundleItemComponents() {
    const int land = globalContext->player->coreInfo->landProgress->landNumber;
    const BundleProductMatrix* content = globalContext->Config().GetBundleProductMatrix(bundle->iapId, land);
    contents = ScrollItemManager<CurrencyDisplay>(currencyDisplays);
    contents.GetScrollItems(content ? static_cast<int>(content->currencies.size()) : 0);
    for (size_t i = 0; content && i < content->currencies.size(); ++i) {
        currencyDisplays[i]->InitDependencies(*globalContext);
        currencyDisplays[i]->ShowCurrency(content->currencies[i], {.showSingleAmount = true});
    }
}

void SpecialOfferShopElement::ShowRemainingPurchases() {
    const int remaining = ShopHelper::GetRemainingPurchases(*globalContext->player, *bundle);
    remainingPurchasesText->object->SetActive(remaining >= 0);
    remainingPurchasesText->SetText(std::to_string(remaining) + "/" + std::to_string(bundle->maxPurchases) + " " +
                                    globalContext->localisation->GetTranslation("Standard_Available"));
}

void SpecialOfferShopElement::BuySpecialOffer() {
    buyButton->SetInteractable(false);
    globalContext->purchaser().BuyProductID(
        bundle->iapId.str(),
        {.onSuccessfulPurchase = Action::To<&SpecialOfferShopElement::OnSuccessfulPurchase>(this),
         .whenOver = Action::To<&SpecialOfferShopElement::EnableBuyButton>(this)},
        {}, "Offer");
}
void SpecialOfferShopElement::EnableBuyButton() {
    buyButton->SetInteractable(true);
}
void SpecialOfferShopElement::OnSuccessfulPurchase() {
    ShowRemainingPurchases();
    onBuy(*bundle);
    if (ShopHelper::GetRemainingPurchases(*globalContext->player, *bundle) == 0) onOver();
}
