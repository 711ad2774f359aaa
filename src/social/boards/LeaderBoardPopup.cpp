#include "social/boards/LeaderBoardPopup.h"

#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "model/PlayerHelper.h"
#include "model/TribeHelper.h"
#include "schema/config.h"
#include "schema/countries.h"
#include "social/boards/LeaderBoard.h"
#include "ui/RootUI.h"
#include "ui/widgets/controls/ToggleButton.h"
#include "ui/widgets/displays/TimeDisplays.h"

UI_TEMPLATE(LeaderBoardPopup, sections, playerBoards, tribeBoards, countryLeaderboard, worldLeaderboard,
            tribePowerLeaderboard, tribeXpLeaderboard, xpTournamentCountdown)

namespace {
enum PlayerTab { CountryTab, WorldTab };
enum TribeTab { StarTab, TournamentTab };
constexpr int kTribeSection = 1;
}  // namespace

void LeaderBoardPopup::Show(GlobalContext& context) {
    context.rootUI->ShowPopup<LeaderBoardPopup>("UI/LeaderBoard/LeaderBoardPopup",
                                                {&context, [](LeaderBoardPopup* popup) { popup->Init(); }});
}

void LeaderBoardPopup::InitDependencies(GlobalContext& context) {
    UIPopup::InitDependencies(context);
    for (const auto& board : {countryLeaderboard, worldLeaderboard, tribePowerLeaderboard, tribeXpLeaderboard}) {
        board->InitDependencies(context, GetPopupID());
    }
}

void LeaderBoardPopup::Init() {
    const PlayerTO& player = *globalContext->player;
    const CountryCode country = player.gameData->countryCode;
    if (country != CountryCode::Unknown) playerBoards->SetToggleAllLabels(CountryTab, protobuf::NameOf(country));
    playerBoards->onMemberChanged.Add<&LeaderBoardPopup::ShowPlayerBoard>(this);
    tribeBoards->onMemberChanged.Add<&LeaderBoardPopup::ShowTribeBoard>(this);
    ShowPlayerBoard(CountryTab);
    ShowTribeBoard(StarTab);
    InitSeason();
    const bool hasTribes = PlayerHelper::IsTribesUnlocked(*player.coreInfo, globalContext->Config());
    sections->GetToggleButtonByIndex(kTribeSection)->SetInteractable(hasTribes);
}

void LeaderBoardPopup::ShowPlayerBoard(int tab) {
    if (tab == CountryTab) countryLeaderboard->ShowLeaderBoard(LeaderboardType::Country);
    if (tab == WorldTab) worldLeaderboard->ShowLeaderBoard(LeaderboardType::Global);
}
void LeaderBoardPopup::ShowTribeBoard(int tab) {
    if (tab == StarTab) tribePowerLeaderboard->ShowLeaderBoard(LeaderboardType::TribeStar);
    if (tab == TournamentTab && xpTournamentActive) tribeXpLeaderboard->ShowLeaderBoard(LeaderboardType::TribeXp);
}

void LeaderBoardPopup::InitSeason() {
    const PlayerTO& player = *globalContext->player;
    const GameConfig& config = globalContext->Config();
    const TribeTournamentConfig& seasons = *config.root->tribeConfig->tribeTournamentConfig;
    const bool isMember = PlayerHelper::IsPlayerInTribe(*player.coreInfo, config);
    const TribeTO* tribe = isMember ? player.tribeInfos.Find(player.coreInfo->playerTribeInfo->tribeId) : nullptr;
    tribeBoards->GetToggleButtonByIndex(TournamentTab)->SetInteractable(tribe && seasons.enable);
    if (!tribe) return;
    const TribeHelper::Season season = TribeHelper::SeasonOf(*tribe, seasons, globalContext->serverTime->NowMs());
    xpTournamentActive = season.isOn;
    tribeXpLeaderboard->object->SetActive(season.isOn);
    xpTournamentCountdown->SetEndTimeFormatText(Translate(season.isOn ? "Standard_EndsIn" : "Standard_StartsIn"));
    xpTournamentCountdown->Init(season.countdownEnd, *globalContext);
}
