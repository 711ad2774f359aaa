#include "social/boards/TribeBoards.h"

#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "engine/ui/Button.h"
#include "model/Days.h"
#include "model/TribeHelper.h"
#include "net/Enact.h"
#include "schema/config.h"
#include "social/boards/TribeLeaderBoard.h"
#include "tribes/TribeMembers.h"
#include "tribes/base/WishTreeActions.h"
#include "ui/RootUI.h"
#include "ui/widgets/controls/ToggleButton.h"
#include "ui/widgets/displays/TimeDisplays.h"

UI_TEMPLATE(TribeBoards, tabs, leaderboard, xpLeaderboard, xpTournamentCountdown)
UI_TEMPLATE(TribeLeaderboardPopup, boards)
UI_CALLS(TribeLeaderboardPopup, OpenUserContributionPopup)

namespace {
enum Tab { StarTab, TournamentTab };
}

void TribeBoards::Init(GlobalContext& context) {
    globalContext = &context;
    leaderboard->InitDependencies(context);
    xpLeaderboard->InitDependencies(context);
    tabs->onMemberChanged.Add<&TribeBoards::ShowBoard>(this);
    xpTournamentCountdown->onTimeEnded.Add<&TribeBoards::OnSeasonTurned>(this);
    InitSeason();
    ShowBoard(StarTab);
}
void TribeBoards::ShowBoard(int tab) {
    if (tab == StarTab) leaderboard->ShowLeaderBoard(LeaderboardType::TribeStar);
    if (tab == TournamentTab && xpTournamentActive) xpLeaderboard->ShowLeaderBoard(LeaderboardType::TribeXp);
}

void TribeBoards::InitSeason() {
    BeginDayWhenDue(PlayersRecord(*globalContext));
    const TribeTournamentConfig& seasons = *globalContext->Config().root->tribeConfig->tribeTournamentConfig;
    const Shared<TribeTO> tribe = WishTreeActions::OwnTribe(*globalContext);
    ToggleButton& tournaments = *tabs->GetToggleButtonByIndex(TournamentTab);
    tournaments.SetInteractable(tribe && seasons.enable);
    if (!tribe) {
        auto* button = tournaments.object->GetInChildren<CustomButton>();
        button->onDisabledClick.Set(Action::To<&TribeBoards::TellWhoTakesPart>(this));
        return;
    }
    const TribeHelper::Season season = TribeHelper::SeasonOf(*tribe, seasons, globalContext->serverTime->NowMs());
    xpTournamentActive = season.isOn;
    xpLeaderboard->object->SetActive(season.isOn);
    xpTournamentCountdown->SetEndTimeFormatText(
        globalContext->localisation->GetTranslation(season.isOn ? "Standard_EndsIn" : "Standard_StartsIn"));
    xpTournamentCountdown->Init(season.countdownEnd, *globalContext);
}

void TribeBoards::OnSeasonTurned() {
    InitSeason();
    if (tabs->GetToggleButtonByIndex(TournamentTab)->IsOn()) ShowBoard(TournamentTab);
}

void TribeBoards::TellWhoTakesPart() {
    globalContext->rootUI->ShowTopNotification(
        globalContext->localisation->GetTranslation("Leaderboard_TournamentForTribes"));
}

void TribeLeaderboardPopup::Init() {
    boards->Init(*globalContext);
}

// The player's own part in it.
void TribeLeaderboardPopup::OpenUserContributionPopup() {
    const Shared<TribeTO> tribe = WishTreeActions::OwnTribe(*globalContext);
    const TribeMemberTO* own = tribe ? tribe->tribeMembers.Find(globalContext->player->playerId) : nullptr;
    if (own) globalContext->rootUI->OpenAbove<TribeUserContributionPopup>(*tribe, *own);
}
