// The day's video treats against a game server: what merges have earned is still there after a new login, and each
// video pays once.
#include <fstream>

#include "app/GlobalContext.h"
#include "engine/device/Time.h"
#include "schema/progress.h"
#include "services/OutsideServices.h"
#include "services/StandIns.h"
#include "tests/net/ServedPlay.h"
#include "ui/RootUI.h"

namespace {

class AdPoolPlay : public testing::Test, protected ServedPlay {
protected:
    AdPoolPlay() : ServedPlay(0) {}

    void LogInAsMerger() {
        LogInAsSomebodyOnLand(17);
        PlayerTO& player = OnServer();
        std::ifstream file(SOURCE_FOLDER "/tests/plays/players/merger.json");
        player.coreInfo->currencies.Clear();
        player.gameData->bundles.Clear();
        player.gameData->mergeItems.clear();
        player.gameData->mergeGainAdsCurrencySuccesses.clear();
        const int64_t nowMs = Time::DeviceUtcMs();
        player.coreInfo->nextLoginTime = nowMs + 9 * kDayMs;  // no reward comes up
        protobuf::MergeFromJson(player, std::string{std::istreambuf_iterator<char>(file), {}});
        player.gameData->dailyData->lastResetTime = nowMs - kDayMs / 2;
        KnowsAllLessons();
        LogInAgain();
    }
    void LogInAgain() {
        run.Restart();
        ASSERT_TRUE(IsInGame());
        run.Advance(2);
        CloseWhatGreets();
        ASSERT_EQ(run.Tap("Merge"), "");
        run.Advance(2);
        CloseWhatGreets();
    }
    void CloseWhatGreets() {
        const RootUI& rootUI = *client.Context().rootUI;
        for (int quiet = 0, i = 0; i < 60 && quiet < 4; ++i) {
            const bool isFree = rootUI.IsMainDialogTop() && !rootUI.IsPopupOpen();
            quiet = isFree ? quiet + 1 : 0;
            for (const char* button : {"claimButton", "confirmButton", "closeButton"}) {
                if (!isFree) run.Tap(button);
            }
            run.Advance(1);
        }
    }
    std::string Ready() {
        Object* dot = run.Find("AdPoolPopupOpener/notificationDot");
        return dot ? run.TextOf(*dot) : "none";
    }
    void Watch() {
        Adverts& adverts = *client.Context().outsideServices->adverts;
        dynamic_cast<StandInAdverts&>(adverts).answer = ServiceResult::Success;
        adverts.Load(Advert::Rewarded, {});
        ASSERT_EQ(run.Tap("AdPoolPopupOpener/button"), "");
        run.Advance(1);
        ASSERT_EQ(run.Tap("AdPoolPopup/adPoolItems#1/button"), "");
        ASSERT_TRUE(run.WaitUntilGone("AdPoolPopup"));
        run.Advance(4);
    }
    static constexpr int64_t kDayMs = 86'400'000;
};

TEST_F(AdPoolPlay, LastsOverALoginButNotOverMidnight) {
    LogInAsMerger();
    EXPECT_EQ(Ready(), "2");
    EXPECT_EQ(run.Drag("light-1#1", "light-1#2"), "");
    run.Advance(2);
    EXPECT_EQ(run.Drag("pearl-1#1", "pearl-1#2"), "");
    run.Advance(2);
    EXPECT_EQ(Ready(), "3");
    Watch();
    EXPECT_EQ(Ready(), "2");
    EXPECT_EQ(Compare(), "");

    LogInAgain();
    EXPECT_EQ(Ready(), "2") << "the server knows what was earned, and what was watched";
    Watch();
    Watch();
    EXPECT_EQ(Ready(), "none");
    EXPECT_EQ(Compare(), "");

    EXPECT_EQ(run.Drag("tools-1#1", "tools-1#2"), "");
    run.Advance(2);
    EXPECT_GT(client.Player().gameData->dailyData->standardCurrencyEarnedToday, 0);
    run.SkipTime(86'400);
    LogInAgain();
    EXPECT_EQ(client.Player().gameData->dailyData->standardCurrencyEarnedToday, 0);
    EXPECT_EQ(Ready(), "none");
    EXPECT_EQ(Compare(), "");
}

}  // namespace
