// Rewards on the main screen: each is seen, its opener hears of it once, and the bar counts it when it has landed.
#include "engine/motion/SimpleAnimation.h"
#include "schema/currency_types.h"
#include "tests/game/OfflineGame.h"
#include "ui/ConfirmationPopup.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/rewards/RewardDialog.h"
#include "ui/rewards/ShowRewards.h"

namespace {

struct RewardTest : OfflineGameTest {
    MainDialog& Main() { return *run.Context().rootUI->GetMainDialog(); }
    int64_t Shown(CurrencyType type) { return Main().GetCurrencyDisplay(type)->Value(); }

    CurrencyList Credit(std::initializer_list<std::pair<const char*, int64_t>> amounts) {
        CurrencyList won;
        for (const auto& [id, amount] : amounts) won.Add(protobuf::Make<CurrencyAmount>(id, amount));
        run.Context().playerCurrencyService->TopUpCurrency(*Player().coreInfo, won);
        return won;
    }
    void Give(std::initializer_list<std::pair<const char*, int64_t>> amounts, int& timesSeen) {
        Main().AddCurrencyWithRewardAnimation(Credit(amounts), {&Main(), [&timesSeen] { ++timesSeen; }});
    }
    int Cards() {
        std::vector<RewardDialogCard*> cards;
        Object* dialog = run.Find("RewardDialog");
        if (dialog) dialog->CollectInChildren(cards);
        return static_cast<int>(cards.size());
    }
    void Collect() {
        ASSERT_TRUE(run.WaitFor("RewardDialog/confirmButton"));
        run.Advance(1.2);
        ASSERT_EQ(run.Tap("RewardDialog/confirmButton"), "");
        run.Advance(1);
    }
};

}  // namespace

TEST_F(RewardTest, TheSecondWaitsForTheFirstAndEachIsCountedWhenItLands) {
    LogIn();
    const int64_t coins = Balance(CurrencyType::Standard), gems = Balance(CurrencyType::Premium);
    int first = 0, second = 0;
    Give({{"Standard", 500}, {"Energy", 5}}, first);
    run.Advance(0.1);
    Give({{"Standard", 40}, {"Energy", 5}, {"Premium", 7}}, second);
    run.Advance(2);
    EXPECT_EQ(Cards(), 2);
    EXPECT_EQ(Shown(CurrencyType::Standard), coins) << "all of it is still in the cards";

    Collect();
    EXPECT_EQ(first, 1);
    EXPECT_EQ(second, 0);
    EXPECT_EQ(Cards(), 3);
    run.Advance(3);
    EXPECT_EQ(Shown(CurrencyType::Standard), coins + 500);
    EXPECT_EQ(Shown(CurrencyType::Premium), gems);

    Collect();
    run.Advance(3);
    EXPECT_FALSE(run.Find("RewardDialog"));
    EXPECT_EQ(first + second, 2);
    EXPECT_EQ(Shown(CurrencyType::Standard), coins + 540);
    EXPECT_EQ(Shown(CurrencyType::Premium), gems + 7);
}

TEST_F(RewardTest, AnIconComesToRestWhenItsCountIsCutShort) {
    LogIn();
    const int64_t coins = Shown(CurrencyType::Standard);
    Main().AddCurrencyShowParticles(Credit({{"Standard", 5000}})[0], nullptr);
    for (int i = 0; i < 100 && Shown(CurrencyType::Standard) == coins; ++i) run.Advance(0.1);
    run.Advance(0.3);
    const auto* moves = Main().GetCurrencyDisplay(CurrencyType::Standard)->Icon().Get<SimpleAnimation>();
    ASSERT_TRUE(moves->IsPlaying());
    run.Context().playerCurrencyService->ConsumeCurrency(Player().coreInfo->currencies, CurrencyType::Standard, 5000);
    run.Advance(3);
    EXPECT_FALSE(moves->IsPlaying());
}

TEST_F(RewardTest, CardsWaitForAnAmountThatFliesPast) {
    LogIn();
    for (const double pause : {0.0, 0.3, 0.8, 2.0}) {
        SCOPED_TRACE(pause);
        Main().AddCurrencyShowParticles(Credit({{"Standard", 50}})[0], nullptr);
        run.Advance(pause);
        int seen = 0;
        Give({{"Energy", 5}, {"Premium", 5}}, seen);
        run.Advance(1.5);
        EXPECT_EQ(Cards(), 2);
        EXPECT_EQ(seen, 0);
        Collect();
        run.Advance(2);
        EXPECT_EQ(seen, 1);
    }
}

TEST_F(RewardTest, AQueuedPopupWaitsForAmountsThatFlyPast) {
    LogIn();
    Main().AddCurrencyWithRewardAnimation(Credit({{"Standard", 500}, {"Energy", 30}}), {}, false);
    bool isShown = false;
    run.Context().dialogQueue->AddPopupToQueue({&Main(), [&isShown](const Action&) { isShown = true; }});
    run.Advance(1.8);
    EXPECT_FALSE(isShown);
    run.Advance(1.5);
    EXPECT_TRUE(isShown);
}

// An event that ends meanwhile may have chests to pay: theirs would open over this one.
TEST_F(RewardTest, AQueuedPopupWaitsForAnOpenChest) {
    LogIn();
    ShowRewards(run.Context(), {.gachaIds = {"gold"}});
    ASSERT_TRUE(run.WaitFor("ChestDialog"));
    bool isShown = false;
    run.Context().dialogQueue->AddPopupToQueue({&Main(), [&isShown](const Action&) { isShown = true; }});
    ASSERT_TRUE(run.WaitFor("ChestDialog/finishButton", 20));
    run.Advance(1);
    EXPECT_FALSE(isShown);
    for (int i = 0; i < 30 && run.Find("ChestDialog"); ++i) {  // the cards, then those that are new
        run.Tap("ChestDialog/finishButton");
        run.Advance(1);
    }
    run.Advance(4);
    EXPECT_TRUE(isShown);
}

// Nobody could close it any more, and all that is announced would wait for it.
TEST_F(RewardTest, ARefusedChestGoesWhenItsMessageIsReplaced) {
    LogIn();
    Server().trouble.refuses = true;
    ShowRewards(run.Context(), {.gachaIds = {"gold"}});
    ASSERT_TRUE(run.WaitFor("questionText"));
    EXPECT_TRUE(run.Find("ChestDialog"));
    run.Context().rootUI->Open<ConfirmationPopup>("", "", Action());
    run.Advance(1);
    EXPECT_FALSE(run.Find("ChestDialog"));
}

TEST_F(RewardTest, WhatWasRaisedWaitsForPlainRewards) {
    LogIn();
    int plain = 0, raised = 0;
    Give({{"Energy", 5}}, plain);
    const int64_t coins = Balance(CurrencyType::Standard);
    Credit({{"Standard", 300}});
    Main().RefreshCurrencyWithBonus({{CurrencyType::Standard, 100, 300}}, "Twice", {&Main(), [&] { ++raised; }});
    Collect();
    EXPECT_EQ(plain, 1);
    ASSERT_TRUE(run.WaitFor("BonusRewardDialog/titleText", 3));
    EXPECT_EQ(run.TextOf(*run.Find("titleText")), "Twice");
    EXPECT_EQ(Shown(CurrencyType::Standard), coins);
    run.Advance(2);
    Collect();
    run.Advance(3);
    EXPECT_EQ(raised, 1);
    EXPECT_EQ(Shown(CurrencyType::Standard), coins + 300);
}
