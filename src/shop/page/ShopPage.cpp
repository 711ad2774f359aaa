#include "shop/page/ShopPage.h"

#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "config/GameConfigConstants.h"
#include "config/Products.h"
#include "model/CurrencyHelper.h"
#include "model/MetaGameService.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/event_games.h"
#include "schema/land_progress.h"
#include "schema/shop.h"
#include "shop/InGameProductElement.h"
#include "shop/Purchaser.h"
#include "shop/ShopHelper.h"
#include "shop/ShopProductElement.h"
#include "shop/ShopSection.h"
#include "shop/WatchAdInGameProductElement.h"
#include "shop/bundles/AvailableBundles.h"
#include "shop/bundles/LadderBundleShopElement.h"
#include "shop/bundles/SpecialOfferShopElement.h"
#include "shop/page/ChestShopElement.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/MenuEntry.h"
#include "ui/main/PeaceShieldStatusUI.h"
#include "ui/rewards/ShowRewards.h"
#include "ui/widgets/lists/AutoScroller.h"

UI_TEMPLATE(ShopPage, autoScroller, interstitialBanner, premiumSection, energySection, standardSection, spinsSection,
            chestSection, wildcardSection, itemsSection, offersSection, offersParent, laddersSection, laddersParent,
            offerTemplate, ladderTemplate, moneyTemplate, chestTemplate, eggLampTemplate)

void ShopPage::InitPage() {
    const std::pair<ShopSection*, const char*> titles[] = {
        {premiumSection.get(), "Premium"}, {energySection.get(), "Energy"}, {standardSection.get(), "Standard"},
        {spinsSection.get(), "Spins"},     {chestSection.get(), "Chest"},   {wildcardSection.get(), "Wildcard"},
        {itemsSection.get(), "Item"}};
    for (const auto& [section, name] : titles) {
        section->SetTitleText(
            globalContext->localisation->GetTranslation("ShopDialog_" + std::string(name) + "SectionTitle"));
        section->Clear();
    }
    stock = WhatIsSold();
    AddGems();
    AddVideos();
    AddChests();
    for (const auto& [section, name] : titles) AddInGameProducts(*section);
}

void ShopPage::OnPageActive() {
    globalContext->purchaser().InitializePurchasing();
    if (stock != WhatIsSold()) InitPage();
    ShowWhatHolds();
    AddOffers();  // they come and go
    AddLadders();
    for (const auto& video : watchAdElements) {
        if (video) video->RefreshLockedState();
    }
    if (awaitedSection) GoToSection(*std::exchange(awaitedSection, std::nullopt));
}

void ShopPage::OnFrame(float seconds) {
    constexpr float kInterval = 1;
    const RootUI& rootUI = *globalContext->rootUI;
    if (!IsPageActive() || (sinceShown += seconds) < kInterval) return;
    if (rootUI.IsMainDialogTop() && !rootUI.IsPopupOpen()) ShowWhatHolds();  // what was bought is seen first
}

// Only shelves that change are filled anew: what the player is buying may be in any other place.
void ShopPage::ShowWhatHolds() {
    sinceShown = 0;
    const GameConfig& config = globalContext->Config();
    const bool hasAdverts =
        config.root->requiredAverageAdsWatchPerActiveDaysToRemoveInterstitials > 0 &&  // otherwise no advert ever comes
        !PlayerService::IsPayUser(*globalContext->player, config, false);
    interstitialBanner->SetActive(hasAdverts);
    for (ShopSection* section : {itemsSection.get(), wildcardSection.get()}) {
        if (goods[section] == GoodsOf(*section)) continue;
        section->Clear();
        AddInGameProducts(*section);
    }
}

std::vector<const InGameProduct*> ShopPage::GoodsOf(const ShopSection& section) const {
    std::vector<const InGameProduct*> products = ShopHelper::ProductsOnSale(*globalContext);
    std::erase_if(products, [&](const auto* product) { return SectionOf(product->currencyType) != &section; });
    return products;
}

ShopPage::Stock ShopPage::WhatIsSold() const {
    const PlayerTO& player = *globalContext->player;
    return {.land = player.coreInfo->landProgress->landNumber,
            .hasPaid = PlayerService::IsPayUser(player, globalContext->Config(), true),
            .config = &globalContext->Config()};
}

template <class Event>
static bool IsRunning(const GlobalContext& context) {
    return MetaGameService::GetFirstInProgressMetaGameOfType<Event>(*context.player, context.Config(),
                                                                    context.serverTime->NowMs()) != nullptr;
}

ShopSection* ShopPage::SectionOf(CurrencyType type) const {
    switch (type) {
        case CurrencyType::PeaceShield:
        case CurrencyType::RevengeWarrant:
            return itemsSection.get();
        case CurrencyType::Premium:
            return premiumSection.get();
        case CurrencyType::Energy:
            return energySection.get();
        case CurrencyType::Standard:
            return standardSection.get();
        case CurrencyType::Spins:
            return spinsSection.get();
        case CurrencyType::Cards:
        case CurrencyType::AdChestReward:
            return chestSection.get();
        case CurrencyType::WildCard:
            return wildcardSection.get();
        case CurrencyType::ManaPotion:
        case CurrencyType::XPPotion:
        case CurrencyType::XPPotionSmall:
        case CurrencyType::LuckySpinGoldTicket:  // of the small things those that can be used on this land
            return itemsSection.get();
        case CurrencyType::ScratchCard:  // what is good for the game of an event only while that runs
            return IsRunning<ScratchCardMetaGameTemplate>(*globalContext) ? itemsSection.get() : nullptr;
        case CurrencyType::PickOrBankTicket:
        case CurrencyType::PickOrBankSpecialToken:
            return IsRunning<PickOrBankMetaGameTemplate>(*globalContext) ? itemsSection.get() : nullptr;
        case CurrencyType::DealOrNoDealSpecialToken:
            return IsRunning<DealOrNoDealMetaGameTemplate>(*globalContext) ? itemsSection.get() : nullptr;
        default:
            return nullptr;
    }
}
// A currency that no shelf sells may be in an offer.
void ShopPage::GoToSection(CurrencyType wanted) {
    if (!IsPageActive()) {
        awaitedSection = wanted;
        return;
    }
    const ShopSection* section = SectionOf(wanted);
    if (!section || !section->object->IsActive()) return GoToOffers();
    autoScroller->CenterElement(*section->object, false);
}

void ShopPage::GoToOffers() {
    awaitedSection.reset();
    if (offersSection->IsActive()) autoScroller->CenterElement(*offersSection, false);
}

// ---- The goods

void ShopPage::AddOffers() {
    offersParent->DestroyChildren();
    for (const BundleProduct* bundle : ShopHelper::GetAllAvailableShopBundles(*globalContext)) {
        // The list changes only once the player has seen what the offer held: it may have been the last one, or lead to
        // another.
        const Action bought(this, [this, held = bundle->Clone()] {
            SpecialOfferShopElement::ShowWhatItHeld(*globalContext, *held, Action::To<&ShopPage::AddOffers>(this));
        });
        offerTemplate.Instantiate(offersParent.get())
            ->Init(*globalContext, *bundle, bought, Action::To<&ShopPage::AddOffers>(this));
    }
    offersSection->SetActive(!offersParent->Children().empty());
}
void ShopPage::AddLadders() {
    LadderBundleShopElement::ShowRunning(*globalContext, ladderTemplate, *laddersParent,
                                         Action::To<&ShopPage::AddLadders>(this));
    laddersSection->SetActive(!laddersParent->Children().empty());
}
void ShopPage::AddGems() {
    using Bought = Callback<const IAPProduct&>;
    const Bought bought(this, [this](const IAPProduct& product) {
        const int land = globalContext->LandNumber();
        const auto gems = protobuf::Make<CurrencyAmount>(CurrencyHelper::CurrencyOf(product),
                                                         product.GetRewardAmount(land, globalContext->Config()));
        ShowRewards(*globalContext, {.currencies = ListOf(*gems)});
    });
    for (const IAPProduct& product : globalContext->Config().products) {
        if (!product.availableInShop || product.currencyType != CurrencyType::Premium) continue;
        moneyTemplate.Instantiate(&premiumSection->Goods())->Init(*globalContext, product, bought);
    }
}

void ShopPage::AddVideos() {
    using Watched = WatchAdInGameProductElement::Watched;
    const Watched watched(this, [this](const CurrencyAmount& earned, const AdsWatchingProduct& product) {
        if (product.currencyType == CurrencyType::AdChestReward) return OpenWatchedChests(product);
        OnBought(earned, product.spriteName.str());
    });
    watchAdElements.clear();
    for (const AdsWatchingProduct& product : globalContext->Config().adsWatchingProducts) {
        const ShopSection* section = SectionOf(product.currencyType);
        if (!section || !ShopHelper::IsVideoOnShelf(*globalContext, product)) continue;
        watchAdElements.emplace_back(&section->AddVideo());
        watchAdElements.back()->Init(*globalContext, product, watched);
    }
}

void ShopPage::AddInGameProducts(ShopSection& section) {
    using Bought = Callback<const CurrencyAmount&, const InGameProduct&, int>;
    const Bought bought(this, [this](const CurrencyAmount& goods, const InGameProduct& product, int) {
        OnBought(goods, product.spriteName.str());
    });
    goods[&section] = GoodsOf(section);
    for (const InGameProduct* product : goods[&section]) {
        const CurrencyTemplate* price = globalContext->Config().GetCurrencyById(product->cost->currencyTemplateId);
        const Action tellWhatIsShort(
            this, [this, type = price ? price->currencyType : CurrencyType::Premium] { TellWhatIsShort(type); });
        const bool isEggLamp = product->currencyType == CurrencyType::PickOrBankSpecialToken;
        InGameProductElement& element =
            isEggLamp ? *eggLampTemplate.Instantiate(&section.Goods()) : section.AddProduct();
        element.Init(*globalContext, *product, {.onBuy = bought, .onFailedWithNotEnoughCurrency = tellWhatIsShort});
    }
    section.ArrangeIfNeeded();
    section.object->SetActive(!section.Goods().Children().empty());
}

void ShopPage::OnBought(const CurrencyAmount& bought, const std::string& productSprite) {
    const bool isPeaceShield = bought.currencyTemplateId == GameConfigConstants::PeaceShieldGoldCurrencyID;
    // The tooltip says what to do with the shield.
    if (isPeaceShield) mainDialog->peaceShieldDisplay().showTooltip = true;
    ShowPurchase(*globalContext, bought, productSprite);
}
void ShopPage::TellWhatIsShort(CurrencyType type) {
    const LocalisationRepository& texts = *globalContext->localisation;
    globalContext->rootUI->ShowTopNotification(
        texts.GetFormattedTranslation("Shop_Refill", texts.GetCurrencyName(type)));
    GoToSection(type);
}

MENU_ENTRY(shopButton, {.label = "MainMenu_Shop", .open = [](GlobalContext& context) {
                            context.rootUI->GetMainDialog()->SetPage(MainDialogPageType::Shop);
                        }})
