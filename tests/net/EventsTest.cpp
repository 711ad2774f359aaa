// Each timed event, played at random against a game server through two runs. Again and again the game is killed and
// logs in anew: it goes on where it was, with the server's record.
#include <random>

#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "devtools/Monkey.h"
#include "engine/device/Resources.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Pointer.h"
#include "model/MetaGameService.h"
#include "schema/config.h"
#include "schema/progress.h"
#include "tests/net/ServedPlay.h"
#include "ui/RootUI.h"

namespace {

std::vector<std::string> AllEvents() {
    const ServerAssets assets;
    const auto config = protobuf::MessageReader::Read<GameConfig>(*Resources::Read("config.bytes"));
    std::vector<std::string> ids;
    for (const MetaGameTemplate& event : config->metaGames) ids.push_back(event.id.str());
    return ids;
}

class EventPlay : protected ServedPlay {
protected:
    EventPlay(int day, std::string id) : ServedPlay(day), id(std::move(id)) {}

    const MetaGameTemplate& Event() { return *client.Context().Config().GetMetaGameById(id); }
    int Below(size_t end) { return static_cast<int>(random() % end); }

    bool LogInAfter(double seconds) {
        run.SkipTime(seconds);
        run.Restart();
        return IsInGame();
    }
    // False: it never comes.
    bool GoToNextRun() {
        constexpr int64_t kHourMs = 3'600'000, kLongestMs = 500 * 24 * kHourMs;
        const GameConfig& config = client.Context().Config();
        const int64_t now = client.Context().serverTime->NowMs();
        for (int64_t at = now; at < now + kLongestMs; at += kHourMs) {
            if (!MetaGameService::IsInProgress(client.Player(), config, Event(), at)) continue;
            const int64_t start = MetaGameService::GetStartTime(client.Player(), config, Event(), at);
            if (start <= lastStart) continue;
            lastStart = start;
            return LogInAfter(static_cast<double>(at - now) / 1000);
        }
        return false;
    }
    void GiveTickets() {
        const auto kind = MetaGame::Of(Event());
        for (const CurrencyTemplate& currency : client.Context().Config().currencies) {
            if (!kind->CountsCurrency(currency.id)) continue;
            const int amount = 1 + Below(8);
            for (PlayerTO* record : {&client.Player(), &OnServer()}) {
                PlayerCurrencyService().TopUpCurrency(*record->coreInfo, currency.id, amount);
            }
        }
    }
    void Play() {
        MetaGame::Of(Event())->ShowMetaGameDialog(client.Context(), {});
        run.Advance(1.5);
        for (int taps = 10 + Below(20); taps > 0; --taps) {
            std::vector<Object*> buttons = ReachableButtons(run.GetApp().GetScene());
            std::erase_if(buttons, [](const Object* button) { return button->name.starts_with("close"); });
            if (buttons.empty() || client.Context().rootUI->IsMainDialogTop()) break;
            const Vec2 place = buttons[Below(buttons.size())]->WorldRect().Center();
            run.GetApp().Pointer().Down(1, place);
            run.Advance(0.05);
            run.GetApp().Pointer().Up(1, place);
            run.Advance(Below(2) == 0 ? 2.5 : 0.5);
        }
        MetaGameService::GetLatestTournamentInfo(client.Context());
    }
    Shared<PlayerTO> HowFar() {  // a record with nothing else
        auto player = protobuf::Make<PlayerTO>();
        const Shared<MetaGameProgress> progress = client.Player().coreInfo->metaGameProgress.Get(id);
        if (progress) player->coreInfo.Ensure().metaGameProgress.Put(id, progress->Clone());
        return player;
    }

    const std::string id;
    std::mt19937_64 random{1};
    int64_t lastStart = 0;
};

class EqualRecordsInEvents : public testing::TestWithParam<size_t>, protected EventPlay {
protected:
    EqualRecordsInEvents() : EventPlay(100 + static_cast<int>(GetParam()), AllEvents()[GetParam()]) {}
};

TEST_P(EqualRecordsInEvents, AlsoAfterANewLogin) {
    constexpr int kRuns = 2, kVisits = 3;
    LogInAsSomebodyOnLand(30);
    KnowsAllLessons();
    SeesEvents();
    ASSERT_TRUE(LogInAfter(0));
    for (int visit = 0; visit < kRuns * kVisits; ++visit) {
        SCOPED_TRACE(visit);
        ASSERT_TRUE(visit % kVisits != 0 || GoToNextRun());
        GiveTickets();
        Play();
        EXPECT_EQ(Compare(), "");
        const Shared<PlayerTO> before = HowFar();
        ASSERT_TRUE(LogInAfter(0));
        EXPECT_EQ(Differences(*HowFar(), *before), "") << "the login has changed it";
    }
}
INSTANTIATE_TEST_SUITE_P(All, EqualRecordsInEvents, testing::Range<size_t>(0, AllEvents().size()),
                         [](const auto& event) { return AllEvents()[event.param]; });

struct BingoCard : testing::Test, protected EventPlay {
    BingoCard() : EventPlay(100, "BingoBalls") {}
};
TEST_F(BingoCard, IsPaidAsItWasStruckAlsoForWhoHasLeftItBefore) {
    constexpr double kSecondsLeft = 10;
    LogInAsSomebodyOnLand(30);
    KnowsAllLessons();
    SeesEvents();
    ASSERT_TRUE(LogInAfter(0));
    ASSERT_TRUE(GoToNextRun());
    const int64_t now = client.Context().serverTime->NowMs();
    const int64_t end = MetaGameService::GetEndTime(client.Player(), client.Context().Config(), Event(), now);
    ASSERT_TRUE(LogInAfter(static_cast<double>(end - now) / 1000 - kSecondsLeft));
    for (int i = 0; i < 3; ++i) GiveTickets();
    MetaGameService::GetLatestTournamentInfo(client.Context());
    run.Advance(0.5);
    network.fate = [](const std::string& frame) { return std::vector<Delivery>{{frame, 5}}; };
    MetaGame::Of(Event())->ShowMetaGameDialog(client.Context(), {});
    run.Advance(1);
    EXPECT_EQ(run.PressKey("Escape"), "");
    run.Advance(kSecondsLeft + 10);
    network.fate = {};
    EXPECT_EQ(Compare(), "");
}

}  // namespace
