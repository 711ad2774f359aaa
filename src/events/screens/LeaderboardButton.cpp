#include "events/screens/LeaderboardButton.h"

#include "app/GlobalContext.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Button.h"
#include "events/base/MetaGameUI.h"
#include "model/CurrencyHelper.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "social/base/LeaderboardService.h"
#include "social/base/TournamentById.h"
#include "ui/UIService.h"

UI_TEMPLATE(LeaderboardButton, leaderboardButton, metaGameIconImage, iconMoves)

void LeaderboardButton::Init(const MetaGameTemplate& tournament, Action whenClicked) {
    tournamentId = tournament.id;
    onClicked = std::move(whenClicked);
    if (Image* icon = metaGameIconImage.get()) globalContext->uiService->SetMetaGameIcon(tournament, *icon);
    leaderboardButton->SetAction({this, [this] {
                                      OnLeaderboardButtonClicked();
                                      onClicked();
                                  }});
    Refresh();
}

void LeaderboardButton::Refresh() {
    const TournamentById tournament(globalContext->Config(), tournamentId);
    if (!tournament) return;
    const PlayerCoreTO& core = *globalContext->player->coreInfo;
    if (!MetaGameService::IsPlayerInLeaderboard(core, *tournament)) {
        knownPoints = 0;  // with the first one the board is asked for anew
        return leaderboardButton->SetLabelText("");
    }
    LeaderboardService& service = *globalContext->leaderboardService;
    if (!std::exchange(playerInLeaderboard, true)) {
        service.AddTournamentListener(tournamentId,
                                      LeaderboardUpdateEvent::To<&LeaderboardButton::OnLeaderboardUpdated>(this));
    }
    const int64_t points = AmountOf(core, tournament->GetTournamentCurrencyID());
    const bool hasChanged = knownPoints >= 0 && points != knownPoints;
    knownPoints = points;
    service.RefreshTournamentLeaderboard(tournament.Event(), hasChanged);
    SetLeaderboardPositionText(service.GetTournamentPlayerPosition(tournamentId));
}

void LeaderboardButton::Pulse() {
    if (iconMoves) iconMoves.get()->Play("Pulse");
}
void LeaderboardButton::SetLeaderboardPositionText(int position) {
    leaderboardButton->SetLabelText(position > 0 ? CurrencyHelper::FormatCurrencyAmountLongForm(position) : "");
}
void LeaderboardButton::OnLeaderboardUpdated(const Shared<LeaderBoardTO>&, int position, int) {
    SetLeaderboardPositionText(position);
}

void LeaderboardButton::OnLeaderboardButtonClicked() {
    const TournamentById tournament(globalContext->Config(), tournamentId);
    if (!tournament) return;
    const MetaGameOpening opening{.onPlayerPositionUpdatedOnTournament =
                                      Callback<int>::To<&LeaderboardButton::SetLeaderboardPositionText>(this)};
    MetaGameUI::Of(tournament.Event())->ShowMetaGamePopup(*globalContext, opening);
}
