#include "social/boards/LeaderboardButton.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/ui/Button.h"
#include "model/CurrencyHelper.h"
#include "model/MetaGameService.h"
#include "social/boards/LeaderboardService.h"
#include "social/boards/TournamentById.h"
#include "ui/UIService.h"

UI_TEMPLATE(LeaderboardButton, leaderboardButton, metaGameIconImage)

void LeaderboardButton::Init(const MetaGameTemplate& tournament, Action whenClicked) {
    tournamentId = tournament.id.str();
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
    if (playerInLeaderboard || !tournament) return;
    playerInLeaderboard = MetaGameService::IsPlayerInLeaderboard(*globalContext->player->coreInfo, *tournament);
    if (!playerInLeaderboard) return leaderboardButton->SetLabelText("");
    LeaderboardService& service = *globalContext->leaderboardService;
    service.AddTournamentListener(tournamentId,
                                  LeaderboardUpdateEvent::To<&LeaderboardButton::OnLeaderboardUpdated>(this));
    service.RefreshTournamentLeaderboard(tournament.Event(), false);
    SetLeaderboardPositionText(service.GetTournamentPlayerPosition(tournamentId));
}

void LeaderboardButton::SetLeaderboardPositionText(int position) {
    leaderboardButton->SetLabelText(CurrencyHelper::FormatCurrencyAmountLongForm(position));
}
void LeaderboardButton::OnLeaderboardUpdated(const Shared<LeaderBoardTO>&, int position, int) {
    SetLeaderboardPositionText(position);
}

void LeaderboardButton::OnLeaderboardButtonClicked() {
    const TournamentById tournament(globalContext->Config(), tournamentId);
    if (!tournament) return;
    tournament->ShowMetaGamePopup(*globalContext,
                                  {.onPlayerPositionUpdatedOnTournament =
                                       Callback<int>::To<&LeaderboardButton::SetLeaderboardPositionText>(this)});
}
