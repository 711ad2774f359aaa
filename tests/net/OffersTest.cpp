// Steps of a ladder, passes and piggy banks, bought at the last moment: the game and the server agree on what they have
// brought.
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "model/EventNotes.h"
#include "model/MetaGameService.h"
#include "schema/control.h"
#include "schema/progress.h"
#include "services/StandIns.h"
#include "shop/Purchaser.h"
#include "tests/net/ServedPlay.h"
#include "ui/main/GameLogicHandler.h"

namespace {

class OffersTest : public testing::Test, protected ServedPlay {
protected:
    OffersTest() : ServedPlay(3) {}

    GlobalContext& Context() { return client.Context(); }
    const MetaGameTemplate& Event(const char* id) { return *Context().Config().GetMetaGameById(id); }
    double SecondsToEnd(const char* id) {
        const int64_t nowMs = Context().serverTime->NowMs();
        const int64_t endMs = MetaGameService::GetEndTime(client.Player(), Context().Config(), Event(id), nowMs);
        return static_cast<double>(endMs - nowMs) / 1000;
    }
    void SkipToNextRunOf(const char* id) {
        constexpr double kHour = 3600;
        const auto isRunningIn = [&](int hours) {
            const int64_t thenMs = Context().serverTime->NowMs() + hours * int64_t{3'600'000};
            return MetaGameService::IsInProgress(client.Player(), Context().Config(), Event(id), thenMs);
        };
        int hours = 0;
        while (hours < 400 * 24 && !isRunningIn(hours)) ++hours;
        run.SkipTime(hours * kHour);
        ASSERT_TRUE(isRunningIn(0));
    }
    // Goes to the last minute of the event's next run, and sets how far the player has come, in both records.
    void GoToLastMinuteOf(const char* id, int32_t claimedLevel) {
        constexpr double kMinute = 60;
        LogInAsSomebodyOnLand(17);
        KnowsAllLessons();
        SkipToNextRunOf(id);
        run.SkipTime(SecondsToEnd(id) - kMinute);
        run.Restart();
        ASSERT_TRUE(IsInGame());
        run.Advance(5);
        for (PlayerTO* record : {&client.Player(), &OnServer()}) {
            record->coreInfo->metaGameProgress.Find(id)->lastClaimedLevel = claimedLevel;
        }
    }
};

TEST_F(OffersTest, WhatFollowsTheLastStepOfALadderIsPaidThoughTheAnswerComesAfterItsEnd) {
    GoToLastMinuteOf("Ladder", 1);
    run.Advance(SecondsToEnd("Ladder") - 3);
    network.fate = [](const std::string& frame) { return std::vector<Delivery>{{frame, 8}}; };
    const InGameCurrencyBundleProduct& step = *Context().Config().GetInGameCurrencyBundleById("ladder2");
    ASSERT_TRUE(Context().gameLogicHandler->PurchaseInGameCurrencyBundle(step, "Ladder", {}, {}));
    run.Advance(12);
    network.fate = {};
    EXPECT_EQ(Compare(), "");
    EXPECT_EQ(client.Player().coreInfo->metaGameProgress.Find("Ladder")->lastClaimedLevel, 4) << "two are free";
}

TEST_F(OffersTest, APiggyBankHoldsWhatTheLatestMergesHaveEarned) {
    GoToLastMinuteOf("PiggyBank", 1);
    for (PlayerTO* record : {&client.Player(), &OnServer()}) {
        NoteOf(*record->coreInfo->metaGameProgress.Find("PiggyBank"), EventNote::Progressive).longValue = 149;
    }
    dynamic_cast<StandInStore&>(*Context().outsideServices->store).answer = ServiceResult::Success;
    Context().purchaser().InitializePurchasing();
    run.Advance(1);
    const int64_t before = AmountOf(*client.Player().coreInfo, CurrencyType::Premium);
    for (int merges = 0; merges < 2; ++merges) Context().mergeItemService->CountMerge();  // one of them earns a point
    Context().purchaser().BuyProductID("com.tallowbay.game.piggybank", {});
    run.Advance(3);
    EXPECT_EQ(AmountOf(*client.Player().coreInfo, CurrencyType::Premium) - before, 260);
    EXPECT_EQ(Compare(), "");
}

// The store brings the payment when it opens the next time.
TEST_F(OffersTest, APaymentForThePiggyBankOfLastTimePaysWhatThatHeldAndLeavesTheNewOneWhole) {
    GoToLastMinuteOf("PiggyBank", 2);
    for (PlayerTO* record : {&client.Player(), &OnServer()}) {
        NoteOf(*record->coreInfo->metaGameProgress.Find("PiggyBank"), EventNote::Progressive).longValue = 200;
    }
    auto& store = dynamic_cast<StandInStore&>(*Context().outsideServices->store);
    store.answer = ServiceResult::Success;
    store.answerAfterSeconds = 60;
    Context().purchaser().InitializePurchasing();
    store.Buy("com.tallowbay.game.piggybank");
    run.SkipTime(120);
    SkipToNextRunOf("PiggyBank");
    const int64_t before = AmountOf(*OnServer().coreInfo, CurrencyType::Premium);
    run.Restart();
    ASSERT_TRUE(IsInGame());
    run.Advance(5);
    EXPECT_EQ(AmountOf(*client.Player().coreInfo, CurrencyType::Premium) - before, 260);
    EXPECT_EQ(client.Player().coreInfo->metaGameProgress.Find("PiggyBank")->lastClaimedLevel, 0);
    EXPECT_EQ(Compare(), "");
}

struct PaidOffer {
    const char *event, *product, *ladder;
    int32_t claimedLevel;
};
class PaidOffersTest : public OffersTest, public testing::WithParamInterface<PaidOffer> {};

// The store takes its time, and the server hears of the payment when all is over.
TEST_P(PaidOffersTest, AreWorthAllThatTheyPromiseThoughTheStoreAnswersAfterTheirEnd) {
    const auto& [event, product, ladder, claimedLevel] = GetParam();
    GoToLastMinuteOf(event, claimedLevel);
    const protobuf::Str points(MetaGame::Of(Event(event))->GetAssociatedCurrencyID());
    for (PlayerTO* record : {&client.Player(), &OnServer()}) {
        if (!points.empty()) PlayerCurrencyService().TopUpCurrency(*record->coreInfo, points, 100);
    }
    auto& store = dynamic_cast<StandInStore&>(*Context().outsideServices->store);
    store.answer = ServiceResult::Success;
    Context().purchaser().InitializePurchasing();
    run.Advance(SecondsToEnd(event) - 3);
    store.answerAfterSeconds = 8;
    Context().purchaser().BuyProductID(product, {}, ladder);
    run.Advance(12);
    EXPECT_EQ(Compare(), "");
}
INSTANTIATE_TEST_SUITE_P(All, PaidOffersTest,
                         testing::Values(PaidOffer{"Ladder", "com.tallowbay.game.LadderStep", "Ladder", 5},
                                         PaidOffer{"TravelPass", "com.tallowbay.game.travelpass", "", 0}),
                         [](const auto& info) { return std::string(info.param.event); });

}  // namespace
