// Purchases through the store, with a game server that checks them.
#include <source_location>

#include "config/GameConfigHandler.h"
#include "engine/template/Templates.h"
#include "model/MetaGameService.h"
#include "model/PlayerHelper.h"
#include "schema/currency_types.h"
#include "schema/events.h"
#include "schema/progress.h"
#include "schema/shop.h"
#include "services/StandIns.h"
#include "shop/Purchaser.h"
#include "tests/game/OfflineGame.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

struct PurchaseTest : OfflineGameTest {
    static constexpr const char* kBundle = "com.tallowbay.game.Starter";

    void SetUp() override {
        LogIn();
        purchaser = std::make_unique<Purchaser>(run.Context());
        purchaser->InitializePurchasing();
        run.Advance(0.1);
        ASSERT_TRUE(purchaser->IsInitialized());
        Store().answer = ServiceResult::Success;
        before = Balance(CurrencyType::Premium);
    }
    StandInStore& Store() { return dynamic_cast<StandInStore&>(*run.Context().outsideServices->store); }
    int Confirmed() {
        const auto& told = Store().Told();
        return static_cast<int>(std::ranges::count_if(told, [](auto& line) { return line.starts_with("Confirm"); }));
    }
    void Buy(const char* id) {
        purchaser->BuyProductID(
            id, {.onSuccessfulPurchase = Unowned([this] { ++received; }), .whenOver = Unowned([this] { ++over; })});
    }

    // What has come of all purchases so far; what is not named is not looked at.
    struct Result {
        std::optional<int64_t> received = {}, over = {}, gems = {}, confirmed = {};
    };
    void ExpectSoFar(const Result& expected, std::source_location line = std::source_location::current()) {
        const testing::ScopedTrace trace(line.file_name(), static_cast<int>(line.line()), "");
        const auto expect = [](const char* what, int64_t found, const std::optional<int64_t>& wanted) {
            if (wanted) {
                EXPECT_EQ(found, *wanted) << what;
            }
        };
        expect("received", received, expected.received);
        expect("over", over, expected.over);
        expect("gems", Balance(CurrencyType::Premium) - before, expected.gems);
        expect("confirmed", Confirmed(), expected.confirmed);
    }

    std::unique_ptr<Purchaser> purchaser;
    int received = 0, over = 0;
    int64_t before = 0;
};

}  // namespace

TEST_F(PurchaseTest, WhatTheServerGrantsIsReceivedAndConfirmedOnce) {
    Buy(kBundle);
    run.Advance(0.5);
    EXPECT_TRUE(run.Find("LoadingDialog"));
    run.Advance(2);
    EXPECT_FALSE(run.Find("LoadingDialog"));
    ExpectSoFar({.received = 1, .over = 1, .gems = 150, .confirmed = 1});
    EXPECT_EQ(Player().gameData->bundles.Find(kBundle)->numPurchases, 1);
    EXPECT_EQ(Player().gameData->rewardChests.Find("gold")->numberOfFreeOpenings, 1) << "its chest waits";
    EXPECT_NEAR(Player().stats->totalUSDSpent, 1.99, 1e-9);
}

TEST_F(PurchaseTest, ALateAnswerIsStillPaidForAndARefusedOneStaysWithTheStore) {
    Server().trouble.responseSeconds = 30;
    Buy(kBundle);
    run.Advance(27);
    EXPECT_FALSE(run.Find("LoadingDialog"));
    ASSERT_TRUE(run.Find("ConfirmationPopup")) << "the player is told";
    ExpectSoFar({.received = 0, .over = 1, .gems = 0});
    run.Advance(5);
    ExpectSoFar({.received = 1, .over = 1, .gems = 150, .confirmed = 1});

    Server().trouble = {.refuses = true};
    Buy(kBundle);
    run.Advance(30);
    ExpectSoFar({.received = 1, .over = 2, .gems = 150, .confirmed = 1});
    Server().trouble = {};
    purchaser = std::make_unique<Purchaser>(run.Context());  // as after a new start of the game
    purchaser->InitializePurchasing();
    run.Advance(3);
    ExpectSoFar({.gems = 300, .confirmed = 2});
    while (run.Find("ConfirmationPopup")) {
        ASSERT_EQ(run.Tap("ConfirmationPopup/btnConfirm"), "");
        run.Advance(1);
    }
    EXPECT_TRUE(run.WaitFor("RewardDialog")) << "nobody waits for it any more, and so it shows itself";
}

TEST_F(PurchaseTest, WhereTheStoreSellsNothingThePlayerIsToldAndMayTryAgain) {
    const auto told = [this] {
        run.Advance(0.5);
        const std::string text = run.TextOf(*run.Find("questionText"));
        EXPECT_EQ(run.Tap("btnConfirm"), "");
        run.Advance(0.5);
        return text;
    };
    Buy("com.tallowbay.game.Unknown");
    EXPECT_EQ(told(), Templates::Translate("BuyProduct_IdNotFoundMessage"));
    purchaser = std::make_unique<Purchaser>(run.Context());
    Buy(kBundle);
    EXPECT_EQ(told(), Templates::Translate("BuyProduct_NotInitialisedMessage"));
    EXPECT_EQ(over, 2);
    Buy(kBundle);  // it has been opened by the first attempt
    run.Advance(3);
    ExpectSoFar({.received = 1, .over = 3, .gems = 150});
}

TEST_F(PurchaseTest, ANewerConfigurationSaysWhatIsSold) {
    constexpr const char* kNew = "com.tallowbay.game.New";
    Shared<GameConfig> newer = run.Context().Config().Clone();
    Shared<BundleProduct> offer = newer->GetBundleById(kBundle)->Clone();
    offer->iapId = kNew;
    newer->bundles.Erase(kBundle);
    newer->bundles.Put(kNew, offer);
    run.Context().gameConfigHandler->Use(newer);
    Buy(kBundle);
    run.Advance(1);
    EXPECT_EQ(std::ranges::count(Store().Told(), std::string("Buy ") + kBundle), 0) << "it would never come";
    purchaser->InitializePurchasing();  // as the shop does
    run.Advance(0.1);
    Buy(kNew);
    run.Advance(3);
    ExpectSoFar({.received = 1, .over = 2, .confirmed = 1});
}

TEST_F(PurchaseTest, ANewerConfigurationHasNothingConfirmedTwice) {
    Server().trouble.responseSeconds = 30;
    Buy(kBundle);
    run.Advance(27);
    run.Context().gameConfigHandler->Use(run.Context().Config().Clone());
    purchaser->InitializePurchasing();
    run.Advance(60);
    ExpectSoFar({.received = 1, .gems = 150, .confirmed = 1});
}

TEST_F(PurchaseTest, WhatIsNoLongerSoldIsNotSpokenOfAgainAndAgain) {
    Server().trouble = {.refuses = true};
    Buy(kBundle);
    run.Advance(3);
    ASSERT_EQ(run.Tap("ConfirmationPopup/btnConfirm"), "");
    Shared<GameConfig> newer = run.Context().Config().Clone();
    newer->bundles.Erase(kBundle);
    run.Context().gameConfigHandler->Use(newer);
    run.Advance(200);
    EXPECT_FALSE(run.Find("ConfirmationPopup"));
}

TEST_F(PurchaseTest, AStoreThatSaysNothingIsAskedAgain) {
    purchaser = std::make_unique<Purchaser>(run.Context());
    Store().answer = std::nullopt;
    purchaser->InitializePurchasing();
    run.Advance(60);
    Store().answer = ServiceResult::Success;
    purchaser->InitializePurchasing();
    run.Advance(1);
    EXPECT_TRUE(purchaser->IsInitialized());
}

TEST_F(PurchaseTest, NobodyPaysASecondTimeForWhatIsOnItsWay) {
    const auto payments = [this] { return std::ranges::count(Store().Told(), std::string("Buy ") + kBundle); };
    Server().trouble = {.refuses = true};
    Buy(kBundle);
    run.Advance(2);
    Server().trouble = {.responseSeconds = 30};
    Buy(kBundle);
    run.Advance(27);
    Buy(kBundle);
    run.Advance(1);
    ExpectSoFar({.over = 3, .gems = 0});
    run.Advance(5);
    ExpectSoFar({.received = 1, .gems = 150, .confirmed = 1});
    EXPECT_EQ(payments(), 1);
    Server().trouble = {};
    Buy(kBundle);
    run.Advance(3);
    ExpectSoFar({.received = 2, .gems = 300});
    EXPECT_EQ(payments(), 2);
}

TEST_F(PurchaseTest, WhoHasPaidTwiceReceivesBoth) {
    Server().trouble = {.refuses = true};
    Buy(kBundle);
    run.Advance(1);
    Store().Buy(kBundle);  // it was silent for long, and so the player has tried again
    run.Advance(2);
    Server().trouble = {};
    run.Advance(40);
    ExpectSoFar({.gems = 300, .confirmed = 2});
    purchaser = std::make_unique<Purchaser>(run.Context());  // as after a new start of the game
    purchaser->InitializePurchasing();
    run.Advance(3);
    ExpectSoFar({.gems = 300, .confirmed = 2});
}

TEST_F(PurchaseTest, WhatAServerInTroubleHasRefusedArrivesByItself) {
    Server().trouble = {.refuses = true};
    Buy(kBundle);
    run.Advance(15);  // it is asked once more in vain
    ExpectSoFar({.received = 0, .over = 1, .gems = 0});
    Server().trouble = {};
    ASSERT_EQ(run.Tap("ConfirmationPopup/btnConfirm"), "");
    run.Advance(20);
    EXPECT_FALSE(run.Find("ConfirmationPopup")) << "it is told once";
    ExpectSoFar({.received = 1, .over = 1, .gems = 150, .confirmed = 1});
    run.Advance(60);
    ExpectSoFar({.gems = 150, .confirmed = 1});
}

TEST_F(PurchaseTest, WhatTheServerHasPaidUnheardTheStoreBringsOnceMoreOnly) {
    Server().trouble = {.isSilent = true};
    Buy(kBundle);
    run.Advance(25);
    Server().trouble = {};
    purchaser = std::make_unique<Purchaser>(run.Context());  // as after a new start of the game
    purchaser->InitializePurchasing();
    run.Advance(3);
    EXPECT_EQ(Confirmed(), 1);
}

TEST_F(PurchaseTest, AStepOfTheLadderThatGotStuckIsClimbedAllTheSame) {
    GlobalContext& context = run.Context();
    const auto running = [&] {
        return MetaGameService::GetFirstInProgressMetaGameOfType<LadderMetaGameTemplate>(Player(), context.Config(),
                                                                                         context.serverTime->NowMs());
    };
    for (int day = 0; day < 60 && !running(); ++day) context.serverTime->AddDebugMinutes(24 * 60);
    const LadderMetaGameTemplate* ladder = running();
    ASSERT_TRUE(ladder);
    int32_t below = 0;
    size_t stage = 0;
    while (!ladder->stages[stage].inAppPurchase) below += ladder->stages[stage++].numberInStage;
    const auto climbed = [&]() -> auto& {
        return MetaGameService::GetMetaGameProgress(Player(), *ladder, context.Config(), context.serverTime->NowMs())
            .lastClaimedLevel;
    };
    climbed() = below;
    Server().trouble = {.refuses = true};
    purchaser->BuyProductID(ladder->stages[stage].bundleId.str(), {}, ladder->id.str());
    run.Advance(2);
    Server().trouble = {};
    purchaser = std::make_unique<Purchaser>(context);  // as after a new start of the game
    purchaser->InitializePurchasing();
    run.Advance(3);
    EXPECT_EQ(climbed(), below + 1);
}

TEST_F(PurchaseTest, CancellingIsNoFailureAndAnUnknownReasonIsTriedOnceMore) {
    Store().answer = ServiceResult::Cancelled;
    Buy(kBundle);
    run.Advance(1);
    ExpectSoFar({.received = 0, .over = 1});
    EXPECT_FALSE(run.Find("ConfirmationPopup"));

    Store().answer = ServiceResult::Failed;
    Store().Forget();
    Buy(kBundle);
    run.Advance(1);
    EXPECT_EQ(std::ranges::count(Store().Told(), std::string("Buy ") + kBundle), 2);
    EXPECT_TRUE(run.Find("ConfirmationPopup"));
    ExpectSoFar({.received = 0, .over = 2, .gems = 0});
}
