// Steps of a ladder, passes and piggy banks, bought at the last moment: the game and the server agree on what they have
// brought.
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "model/EventNotes.h"
#include "model/GameLogicHandler.h"
#include "model/MetaGameService.h"
#include "schema/control.h"
#include "schema/progress.h"
#include "tests/net/ServedPlay.h"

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
    // Into the last minute of its next run, on both sides so far.
    void GoToLastMinuteOf(const char* id, int32_t claimedLevel) {
        constexpr double kHour = 3600, kMinute = 60;
        LogInAsSomebodyOnLand(17);
        KnowsAllLessons();
        const auto isRunning = [&] {
            return MetaGameService::IsInProgress(client.Player(), Context().Config(), Event(id),
                                                 Context().serverTime->NowMs());
        };
        for (int hours = 0; hours < 60 * 24 && !isRunning(); ++hours) run.SkipTime(kHour);
        ASSERT_TRUE(isRunning());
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

}  // namespace
