#include "shop/bundles/SpecialOfferShopElement.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "config/Products.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "shop/Purchaser.h"
#include "shop/ShopHelper.h"
#include "shop/bundles/AvailableBundles.h"
#include "ui/UIService.h"
#include "ui/currency/ChestDisplay.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/rewards/ShowRewards.h"
#include "ui/widgets/displays/TimeDisplays.h"
#include "ui/widgets/lists/ListItemAnimator.h"
#include "ui/widgets/lists/ScrollItemManager.h"

UI_TEMPLATE(SpecialOfferShopElement, bundleImage, nameText, adText, costText, remainingPurchasesText, extraText,
            discountBadge, withoutOfferPrice, withoutOfferPriceText, endTimeDisplay, buyButton, currencyDisplays,
            chestDisplays)

void SpecialOfferShopElement::Init(GlobalContext& context, const BundleProduct& offered, Action whenBought,
                                   Action whenOver) {
    globalContext = &context;
    bundle = offered.Clone();
    onBuy = std::move(whenBought);
    onOver = std::move(whenOver);
    const LocalisationRepository& texts = *context.localisation;
    context.uiService->SetSpriteImage(bundle->spritesheetName, bundle->spriteName, *bundleImage);
    if (nameText) nameText.get()->SetText(texts.GetBundleName(bundle->name));
    adText->SetText(texts.GetBundleAdText(bundle->name));
    endTimeDisplay->object->SetActive(bundle->HasTimeLimit());
    if (bundle->HasTimeLimit()) {
        endTimeDisplay->Init(context.serverTime->NowMs() + ShopHelper::GetTimeToBundleEndMS(context, *bundle), context);
        endTimeDisplay->onTimeEnded.Add({this, [this] {
                                             if (!ShopHelper::IsPaying(*globalContext)) Leave();
                                         }});
    }
    ShowPrice();
    context.purchaser().onOpened.Add<&SpecialOfferShopElement::ShowPrice>(this);
    ShowBundleItemComponents();
    ShowRemainingPurchases();
    buyButton->SetAction<&SpecialOfferShopElement::BuySpecialOffer>(this);
}

// A tile shrinks out of its list; a popup only closes.
void SpecialOfferShopElement::Leave() {
    constexpr float kDelaySeconds = .5f;
    auto* row = object->Get<ListItemAnimator>();
    if (row) {
        row->Disappear(kDelaySeconds, false, onOver);
    } else {
        onOver();
    }
}

// ---- The price

void SpecialOfferShopElement::ShowPrice() {
    // Twice the worth is 100 % extra. It is rounded down to whole tens.
    const int percent = bundle->usdPrice > 0 ? bundle->withoutOfferUSDPrice * 10 / bundle->usdPrice * 10 - 100 : 0;
    if (discountBadge) discountBadge.get()->SetActive(percent > 0);
    if (extraText) {
        extraText.get()->SetText(globalContext->localisation->GetFormattedTranslation("Standard_ExtraFormat", percent));
    }
    costText->SetText(ShopHelper::PriceText(bundle->usdPrice));
    if (withoutOfferPrice) withoutOfferPrice.get()->SetActive(bundle->withoutOfferUSDPrice > 0);
    if (withoutOfferPriceText)
        withoutOfferPriceText.get()->SetText(ShopHelper::PriceText(bundle->withoutOfferUSDPrice));
    if (const auto price = globalContext->purchaser().PriceOf(bundle->iapId.str())) UpdatePrice(*price);
}

void SpecialOfferShopElement::UpdatePrice(const StorePrice& price) {
    if (price.text.empty()) return;
    costText->SetText(price.text);
    const double factor = bundle->usdPrice > 0 ? 1. * bundle->withoutOfferUSDPrice / bundle->usdPrice : 0;
    const double without = std::nearbyint(price.value * factor * 100) / 100;
    if (withoutOfferPrice) withoutOfferPrice.get()->SetActive(without > price.value);
    if (withoutOfferPriceText) withoutOfferPriceText.get()->SetText(ShopHelper::PriceLike(price.text, without));
}

// ---- What it holds

void SpecialOfferShopElement::ShowBundleItemComponents() {
    const int land = globalContext->LandNumber();
    const BundleProductMatrix* content = globalContext->Config().GetBundleProductMatrix(bundle->iapId, land);
    ShowCurrencies(*globalContext, currencyDisplays, content ? content->currencies : CurrencyList(),
                   {.showSingleAmount = true});
    std::vector<std::pair<std::string, int>> counts;  // of each kind, in the order of the bundle
    for (size_t i = 0; content && i < content->gachaIds.size(); ++i) {
        const std::string id = content->gachaIds[i].str();
        const auto known =
            std::find_if(counts.begin(), counts.end(), [&](const auto& kind) { return kind.first == id; });
        if (known == counts.end()) {
            counts.emplace_back(id, 1);
        } else {
            ++known->second;
        }
    }
    ShowEach(chestDisplays, counts, [this](ChestDisplay& display, const auto& chest) {
        display.InitDependencies(*globalContext);
        display.Init(chest.first, chest.second, false);
        display.object->MoveToFront();  // behind the currencies
    });
}

void SpecialOfferShopElement::ShowRemainingPurchases() {
    if (!remainingPurchasesText) return;
    Text& text = *remainingPurchasesText.get();
    const int remaining = ShopHelper::GetRemainingPurchases(*globalContext, *bundle);
    text.object->SetActive(remaining >= 0);
    text.SetText(std::to_string(remaining) + "/" + std::to_string(bundle->maxPurchases) + " " +
                 globalContext->localisation->GetTranslation("Standard_Available"));
}

// ---- Buying it

void SpecialOfferShopElement::BuySpecialOffer() {
    if (!ShopHelper::IsBundleAvailable(*globalContext, *bundle)) return onOver();
    ShopHelper::BuyForMoney(*globalContext, bundle->iapId.str(), "Offer", onBuy);
}

void SpecialOfferShopElement::ShowWhatItHeld(GlobalContext& context, const BundleProduct& bought, Action whenSeen) {
    const int land = context.LandNumber();
    const BundleProductMatrix* content = context.Config().GetBundleProductMatrix(bought.iapId, land);
    if (!content) return whenSeen();
    std::vector<std::string> chests;
    for (const protobuf::Str& chest : content->gachaIds) {
        chests.emplace_back(chest);
        context.analyticsHelper->LogGainChest("Purchase", chests.back(), 1);
    }
    ShowRewards(context, {.currencies = content->currencies, .gachaIds = chests}, std::move(whenSeen));
}
