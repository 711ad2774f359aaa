#include <optional>

#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "config/GameConfigHandler.h"
#include "engine/ui/Widgets.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "schema/currency_types.h"
#include "schema/event_games.h"
#include "schema/land_progress.h"
#include "schema/progress.h"
#include "schema/shop.h"
#include "shop/InGameProductElement.h"
#include "shop/ShopHelper.h"
#include "shop/page/ShopPage.h"
#include "social/FriendsPopup.h"
#include "tests/game/OfflineGame.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

struct ShopTest : OfflineGameTest {
    GlobalContext& context = run.Context();

    template <class Event>
    bool IsRunning() {
        return MetaGameService::GetFirstInProgressMetaGameOfType<Event>(Player(), context.Config(),
                                                                        context.serverTime->NowMs());
    }
    template <class Event>
    void WaitForEvent() {
        constexpr int kMinutesInDay = 24 * 60, kDaysUntilAllHaveRun = 40;
        for (int day = 0; day < kDaysUntilAllHaveRun && !IsRunning<Event>(); ++day) {
            context.serverTime->AddDebugMinutes(kMinutesInDay);
        }
        ASSERT_TRUE(IsRunning<Event>());
    }
    bool IsOnShelf(const std::string& name) {
        MainDialog& main = *context.rootUI->GetMainDialog();
        main.SetPageImmediate(MainDialogPageType::Land);
        main.SetPageImmediate(MainDialogPageType::Shop);
        run.Advance(0.2);
        std::vector<InGameProductElement*> goods;
        run.Find("itemsSection")->CollectInChildren(goods);
        return std::ranges::any_of(goods, [&](const InGameProductElement* one) {
            std::vector<Text*> texts;
            one->object->CollectInChildren(texts);
            return std::ranges::any_of(texts, [&](const Text* text) { return text->GetText() == name; });
        });
    }
};

}  // namespace

TEST_F(ShopTest, WhatAGameTakesIsSoldWhileItRuns) {
    LogIn();
    WaitForEvent<PickOrBankMetaGameTemplate>();
    EXPECT_TRUE(IsOnShelf("Egg Lamp"));
    EXPECT_FALSE(IsOnShelf("3 Scratch Cards"));
    WaitForEvent<ScratchCardMetaGameTemplate>();
    EXPECT_FALSE(IsOnShelf("Egg Lamp"));
    EXPECT_TRUE(IsOnShelf("3 Scratch Cards"));
}

TEST_F(ShopTest, ANewerConfigurationBringsItsPrices) {
    LogIn();
    MainDialog& main = *context.rootUI->GetMainDialog();
    main.SetPageImmediate(MainDialogPageType::Shop);
    const Shared<GameConfig> newer = context.Config().Clone();
    std::as_const(*newer).inGameProducts.Get("energyproduct1")->cost->amount = 33;
    context.gameConfigHandler->Use(newer);
    main.SetPageImmediate(MainDialogPageType::Land);
    main.SetPageImmediate(MainDialogPageType::Shop);
    run.Advance(0.2);
    EXPECT_EQ(run.TextOf(*run.Find("energySection/costCurrencyDisplay#1")), "33");
}

TEST_F(ShopTest, APriceInGemsIsPaidOnceItCanHaveBeenRead) {
    LogIn();
    PlayerCurrencyService().TopUpCurrency(*Player().coreInfo, CurrencyType::Premium, 1000);
    context.rootUI->GetMainDialog()->SetPageImmediate(MainDialogPageType::Shop);
    run.Advance(0.5);
    ASSERT_EQ(run.Tap("wildcardSection/buyButton#1"), "");
    ASSERT_TRUE(run.WaitFor("WildcardPurchasePopup"));
    const std::string buyButton = "WildcardPurchasePopup/buyButton";
    const int64_t gems = Balance("Premium");
    const auto press = [&](int times) {
        for (; times > 0 && run.Find("WildcardPurchasePopup"); --times) run.Press(buyButton), run.Release();
    };
    press(3);
    EXPECT_EQ(Balance("Premium"), gems);
    press(2);
    EXPECT_LT(Balance("Premium"), gems);
}

TEST_F(ShopTest, GemsThatThePlayerHasOrIsGivenAreNoPrice) {
    LogIn();
    context.rootUI->GetMainDialog()->SetPageImmediate(MainDialogPageType::Shop);
    run.Advance(0.5);
    const auto showsPrice = [&](const char* field) {
        const Object* const element = run.Find(field);
        return element ? std::optional(ShopHelper::ShowsPrice(run.Context(), *element)) : std::nullopt;
    };
    EXPECT_EQ(showsPrice("energySection/buyButton#1"), true);
    EXPECT_EQ(showsPrice("premiumSection/buyButton#1"), true) << "in money";
    EXPECT_EQ(showsPrice("currencyDisplayList#4/currencyDisplay"), false);
    context.rootUI->Open<FriendsPopup>();
    run.Advance(0.5);
    EXPECT_EQ(showsPrice("connectToFacebookButton/button"), false);
}

TEST_F(ShopTest, SpinsAreSoldFromTheLandOnThatHasTheSlotMachine) {
    LogIn();
    Player().coreInfo->landProgress->landNumber = 1;
    Server().SaveSoon();
    run.Advance(0.5);
    run.Restart();
    LogIn();
    MainDialog& main = *run.Context().rootUI->GetMainDialog();
    for (const int land : {1, 2}) {
        Player().coreInfo->landProgress->landNumber = land;
        main.SetPageImmediate(MainDialogPageType::Shop);
        run.Advance(0.2);
        EXPECT_EQ(static_cast<bool>(run.Find("spinsSection")), land == 2);
        main.SetPageImmediate(MainDialogPageType::SlotMachine);
    }
    run.Advance(0.5);
    EXPECT_EQ(run.Tap("miniShopButton"), "");
    run.Advance(0.5);
    EXPECT_TRUE(run.Find("MiniGameShop/buyButton#4")) << "three for gems, one for a video";
}

TEST_F(ShopTest, WhoLacksGemsIsLedToThem) {
    LogIn();
    context.playerCurrencyService->GetCurrency(*Player().coreInfo, "Premium")->amount = 0;
    context.rootUI->GetMainDialog()->SetPageImmediate(MainDialogPageType::Shop);
    run.Advance(1);
    ASSERT_EQ(run.Tap("wildcardSection/buyButton#1"), "");
    run.Advance(1);
    const auto isInView = [this](const char* section) {
        return run.Find("ShopPage/autoScroller")->WorldRect().Contains(run.Find(section)->WorldRect().Center());
    };
    EXPECT_TRUE(isInView("premiumSection"));
    EXPECT_FALSE(isInView("wildcardSection"));
}

TEST_F(ShopTest, ABalanceLeadsToWhatSellsIt) {
    LogIn();
    MainDialog& main = *context.rootUI->GetMainDialog();
    constexpr std::pair<const char*, const char*> kBalances[] = {
        {"bar/button#1", "standardSection"}, {"bar/button#2", "energySection"}, {"bar/button#4", "premiumSection"}};
    float shelfHeight = 0;  // where the list brings what is asked for
    for (const auto& [balance, section] : kBalances) {
        main.SetPageImmediate(MainDialogPageType::Merge);
        run.Advance(1);
        ASSERT_EQ(run.Tap(balance), "");
        run.Advance(1.5);
        EXPECT_EQ(main.CurrentPageType(), MainDialogPageType::Shop);
        const float height = run.Find(section)->WorldRect().Center().y;
        if (shelfHeight == 0) shelfHeight = height;
        EXPECT_NEAR(height, shelfHeight, 1) << section;
    }
}

// Nor does a second, impatient tap buy what has moved up below the finger.
TEST_F(ShopTest, TheListMovesOnceWhatWasBoughtHasBeenSeen) {
    constexpr const char* kSoldOnce = "com.tallowbay.game.Starter";
    LogIn();
    context.rootUI->GetMainDialog()->SetPageImmediate(MainDialogPageType::Shop);
    run.Advance(1);
    const std::string name = context.localisation->GetBundleName(context.Config().GetBundleById(kSoldOnce)->name);
    const auto offer = [&](int place) {
        Object* text = run.Find("offersParent/nameText#" + std::to_string(place));
        return text ? run.TextOf(*text) : "";
    };
    int place = 1;
    while (place < 9 && offer(place) != name) ++place;
    ASSERT_EQ(offer(place), name);
    const std::string button = "offersParent/buyButton#" + std::to_string(place);
    ASSERT_EQ(run.Tap(button), "");
    ASSERT_TRUE(run.WaitFor("RewardDialog/confirmButton"));
    EXPECT_EQ(offer(place), name);
    for (int i = 0; i < 400 && offer(place) == name; ++i) {
        for (const char* seen : {"RewardDialog/confirmButton", "finishButton"}) run.Tap(seen);
        run.Advance(0.1);
    }
    const double spent = Player().stats->totalUSDSpent;
    ASSERT_NE(offer(place), name);
    EXPECT_EQ(run.Press(button), "");  // without a look at it
    run.Release();
    run.Advance(3);
    EXPECT_EQ(Player().stats->totalUSDSpent, spent);
    ASSERT_EQ(run.Tap(button), "");
    run.Advance(3);
    EXPECT_GT(Player().stats->totalUSDSpent, spent);
}

// The list moves on to the gems, whose prices come up under the finger, wherever the first one was.
TEST_F(ShopTest, WhoGoesOnTappingAPriceThatIsTooHighBuysNothing) {
    constexpr int kPlaces = 12, kTaps = 3;
    LogIn();
    Player().coreInfo->currencies.Find(CurrencyId(CurrencyType::Premium))->amount = 5;
    context.rootUI->GetMainDialog()->SetPageImmediate(MainDialogPageType::Shop);
    run.Advance(1);
    const Rect screen = run.Find("rootUI")->WorldRect();
    for (int i = 1; i <= kPlaces; ++i) {
        context.rootUI->GetMainDialog()->GoToShop(CurrencyType::Premium);
        run.Advance(2);
        run.Scroll("premiumSection", screen.Size().y / 30 * static_cast<float>(i));
        run.Advance(1);
        const Vec2 price = run.Find("energySection/buyButton#2")->WorldRect().Center() - screen.min;
        const std::string place =
            "rootUI@" + std::to_string(price.x / screen.Size().x) + "," + std::to_string(price.y / screen.Size().y);
        for (int tap = 0; tap < kTaps; ++tap) {
            run.Tap(place);
            run.Advance(0.3);
        }
        run.Advance(2);
        ASSERT_EQ(Balance(CurrencyType::Premium), 5) << place;
    }
}

TEST(PriceTest, AnotherPriceLooksAsThoseOfTheStore) {
    struct Row {
        const char *store, *another;
        double price;
    };
    for (const Row& row : std::initializer_list<Row>{{"$4.99", "$9.98", 9.98},
                                                     {"4,99 €", "1.009,98 €", 1009.98},
                                                     {"R$ 24,90", "R$ 49,80", 49.8},
                                                     {"¥600", "¥1,200", 1200},
                                                     {"Rp 79.000", "Rp 158.000", 158000},
                                                     {"Rs. 449", "Rs. 898", 898},
                                                     {"free", "9.98", 9.98}}) {
        EXPECT_EQ(ShopHelper::PriceLike(row.store, row.price), row.another);
    }
}
