// The shop: gems for money, everything else for gems, and a few things for a video. Each kind has its shelf.
#pragma once

#include <map>

#include "engine/template/Fields.h"
#include "schema/forward/ads.h"
#include "schema/forward/currency_types.h"
#include "schema/forward/shop.h"
#include "ui/MainDialogPage.h"

class AutoScroller;
class ChestShopElement;
class InGameProductElement;
class LadderBundleShopElement;
class ShopProductElement;
class ShopSection;
class SpecialOfferShopElement;
class WatchAdInGameProductElement;

class ShopPage final : public MainDialogPage {
    UI_COMPONENT(ShopPage, MainDialogPage)
public:
    void InitPage() override;
    void GoToSection(CurrencyType wanted) override;
    void GoToOffers();

protected:
    void OnPageActive() override;
    void OnFrame(float seconds) override;

private:
    struct Stock {  // what the goods on sale depend on
        int land = 0;
        bool hasPaid = false;
        const GameConfig* config = nullptr;  // a newer one may come with other prices
        bool operator==(const Stock&) const = default;
    };
    void AddOffers();
    void AddLadders();
    void AddGems();
    void AddVideos();
    void AddInGameProducts(ShopSection& section);
    void ShowWhatHolds();
    std::vector<const InGameProduct*> GoodsOf(const ShopSection& section) const;  // for game currency
    Stock WhatIsSold() const;
    void AddChests();  // ShopChests.cpp
    void OpenWatchedChests(const AdsWatchingProduct& video);
    ShopSection* SectionOf(CurrencyType type) const;  // null: the shop does not sell it, or not now
    void OnBought(const CurrencyAmount& bought, const std::string& productSprite);
    void TellWhatIsShort(CurrencyType type);

    Ref<AutoScroller> autoScroller;
    Ref<ShopSection> premiumSection, energySection, standardSection, spinsSection, chestSection, wildcardSection,
        itemsSection;
    Ref<Object> interstitialBanner, offersSection, offersParent, laddersSection, laddersParent;
    Template<SpecialOfferShopElement> offerTemplate;
    Template<LadderBundleShopElement> ladderTemplate;
    Template<ShopProductElement> moneyTemplate;
    Template<ChestShopElement> chestTemplate;
    Template<InGameProductElement> eggLampTemplate;

    std::vector<Ref<WatchAdInGameProductElement>> watchAdElements;
    std::optional<CurrencyType> awaitedSection;  // to go to once this page is shown
    Stock stock;
    std::map<const ShopSection*, std::vector<const InGameProduct*>> goods;  // those it shows, only to compare them
    float sinceShown = 0;                                                   // seconds
};
