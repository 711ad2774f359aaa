#include "social/boards/LeaderBoardPopup.h"

#include "codec/Codec.h"
#include "model/PlayerHelper.h"
#include "schema/config.h"
#include "schema/countries.h"
#include "social/boards/LeaderBoard.h"
#include "social/boards/TribeBoards.h"
#include "ui/RootUI.h"
#include "ui/widgets/controls/ToggleButton.h"

UI_TEMPLATE(LeaderBoardPopup, sections, playerBoards, countryLeaderboard, worldLeaderboard, tribeBoards)

namespace {
enum PlayerTab { CountryTab, WorldTab };
constexpr int kTribeSection = 1;
}  // namespace

void LeaderBoardPopup::Show(GlobalContext& context) {
    context.rootUI->ShowPopup<LeaderBoardPopup>("UI/LeaderBoard/LeaderBoardPopup",
                                                {&context, [](LeaderBoardPopup* popup) { popup->Init(); }});
}

void LeaderBoardPopup::InitDependencies(GlobalContext& context) {
    UIPopup::InitDependencies(context);
    for (const auto& board : {countryLeaderboard, worldLeaderboard}) board->InitDependencies(context, GetPopupID());
}

void LeaderBoardPopup::Init() {
    const PlayerTO& player = *globalContext->player;
    const CountryCode country = player.gameData->countryCode;
    if (country != CountryCode::Unknown) playerBoards->SetToggleAllLabels(CountryTab, protobuf::NameOf(country));
    playerBoards->onMemberChanged.Add<&LeaderBoardPopup::ShowPlayerBoard>(this);
    ShowPlayerBoard(CountryTab);
    tribeBoards->Init(*globalContext, GetPopupID());
    const bool hasTribes = PlayerHelper::IsTribesUnlocked(*player.coreInfo, globalContext->Config());
    sections->GetToggleButtonByIndex(kTribeSection)->SetInteractable(hasTribes);
}

void LeaderBoardPopup::ShowPlayerBoard(int tab) {
    if (tab == CountryTab) countryLeaderboard->ShowLeaderBoard(LeaderboardType::Country);
    if (tab == WorldTab) worldLeaderboard->ShowLeaderBoard(LeaderboardType::Global);
}
