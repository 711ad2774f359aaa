// The leaderboards while somebody plays.
#include "devtools/Look.h"
#include "engine/template/Fields.h"
#include "events/base/MetaGameUI.h"
#include "events/tournament/TournamentButton.h"
#include "model/CurrencyHelper.h"
#include "net/BackEndServiceCommand.h"
#include "schema/currency_types.h"
#include "schema/social_requests.h"
#include "schema/tribe.h"
#include "social/base/LeaderboardService.h"
#include "tests/game/OfflineGame.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

class CountingServer : public MockGameRpcService {
    UI_COMPONENT(CountingServer, MockGameRpcService)
public:
    void ExecuteCmd(std::shared_ptr<BackEndServiceCommand> command, bool discardIfBusy) override {
        if (auto asked = std::dynamic_pointer_cast<GetLeaderboardCommand>(command)) {
            boards += protobuf::NameOf(asked->request.leaderboardType) + " ";
        }
        MockGameRpcService::ExecuteCmd(command, discardIfBusy);
    }
    std::string boards;
};
UI_TEMPLATE(CountingServer)

struct LeaderboardRunTest : OfflineGameTest {
    LeaderboardRunTest() { run.SetOwnClock(); }
    LeaderboardService& Boards() { return *run.Context().leaderboardService; }
    Ref<TournamentMetaGameButtonUpdater> FindCup() {
        const bool isPlaying = run.Context().rootUI && run.Find("MainDialog");
        return isPlaying
                   ? run.Context().rootUI->GetMainDialog()->object->GetInChildren<TournamentMetaGameButtonUpdater>(true)
                   : nullptr;
    }
    void LogInWhenThereIsACup() {
        for (int day = 0; day < 7 && !FindCup(); ++day) {
            if (day > 0) run.SkipTime(86'400);
            if (day > 0) run.Restart();
            LogIn();
        }
        ASSERT_TRUE(FindCup());
    }
};

}  // namespace

// The answers also bring news of other players, so the game asks at even intervals.
TEST_F(LeaderboardRunTest, EachBoardIsAskedForInTurnAndAgainAfterAWhile) {
    LogIn();
    run.Advance(60);
    auto& server = run.Context().StartGameService<CountingServer>();
    for (int i = 0; i < 8; ++i) {
        const size_t before = server.boards.size();
        run.Advance(10);
        EXPECT_GT(server.boards.size(), before);
    }
    EXPECT_NE(server.boards.find("Country Global TribeStar TribeXp "), std::string::npos) << server.boards;
    EXPECT_LE(std::ranges::count(server.boards, ' '), 10) << server.boards;
}

TEST_F(LeaderboardRunTest, OnlyTheFirstPointsOfACupAskForItsBoard) {
    LogInWhenThereIsACup();
    const std::string points(MetaGame::Of(*FindCup()->EventTemplate())->AsTournament()->GetTournamentCurrencyID());
    run.Advance(30);
    auto& server = run.Context().StartGameService<CountingServer>();
    const auto wasAsked = [&server] {
        return std::exchange(server.boards, {}).find("Tournament") != std::string::npos;
    };
    while (!wasAsked()) run.Advance(1);  // by itself, and then not for a while
    for (const bool isAsked : {false, true}) {
        for (int i = 0; i < 3; ++i) {  // with each balance that grows
            FindCup()->UpdateProgressBar();
            run.Advance(1);
        }
        EXPECT_EQ(wasAsked(), isAsked);
        run.Context().playerCurrencyService->TopUpCurrency(*Player().coreInfo, points, 1);
    }
}

TEST_F(LeaderboardRunTest, ACupPaysFromSoManyPlayersOn) {
    LogInWhenThereIsACup();
    const Shared<MetaGameTemplate> event = FindCup()->EventTemplate()->Clone();
    const auto behaviour = MetaGame::Of(*event);
    const ITournamentMetaGame& cup = *behaviour->AsTournament();
    const std::string points(cup.GetTournamentCurrencyID());
    const size_t needed = static_cast<size_t>(cup.GetMinPlayersToPayRewards());
    PlayerCurrencyService().TopUpCurrency(*Player().coreInfo, points, 100'000);  // the first of them
    Boards().RefreshTournamentLeaderboard(*event, true);
    run.Advance(2);
    for (const size_t players : {needed, needed - 1}) {
        Boards().GetTournamentLeaderboardTO(event->id.str())->players.elements.resize(players);
        MetaGameUI::Of(*event)->ShowMetaGameDialog(run.Context(), {});
        run.Advance(0.1);
        const std::string line = run.TextOf(*run.Find("rewardsForTopPlayersText"));
        EXPECT_EQ(line.starts_with("Prizes for the top"), players == needed) << players << ": " << line;
        run.Advance(1);
        ASSERT_EQ(run.Tap("PopUpDialog/closeButton"), "");
        run.Advance(1);
    }
}

TEST_F(LeaderboardRunTest, WhoeverClimbsReadsItInTheNews) {
    LogIn();
    PlayerCurrencyService().GetCurrency(*Player().coreInfo, CurrencyType::Stars)->amount = 1700;
    run.Advance(130);
    const int before = Boards().GetPlayerPosition(LeaderboardType::Country);
    ASSERT_EQ(Boards().GetNotificationThresholdForPosition(before), 100) << before;
    PlayerCurrencyService().GetCurrency(*Player().coreInfo, CurrencyType::Stars)->amount = 5000;
    bool isTold = false;
    for (int seconds = 0; seconds < 150 && !isTold; ++seconds) {
        run.Advance(1);
        Object* news = run.Find("NewsPromptDialog/eventMessageText");
        isTold = news && run.TextOf(*news) == "You are among the top 10 in your country!";
    }
    EXPECT_TRUE(isTold);
    EXPECT_EQ(Boards().GetPlayerPosition(LeaderboardType::Country), 1);
}

TEST_F(LeaderboardRunTest, AMembersPopupTellsAllTheirPoints) {
    ASSERT_EQ(OpenScreen(run, "UI/Tribe/TribeUserContributionPopup"), "");
    const TribeMemberTO& member = *std::as_const(Player()).tribeInfos.begin()->tribeMembers.begin();
    const std::string points = CurrencyHelper::FormatCurrencyAmountLongForm(member.xpTotal);
    EXPECT_NE(run.TextOf(*run.Find("infoText")).find(points), std::string::npos) << points;
}
