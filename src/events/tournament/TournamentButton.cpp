#include "events/tournament/TournamentButton.h"

#include "app/GlobalContext.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/EventRun.h"
#include "events/base/MetaGameProgressIcon.h"
#include "events/base/MetaGameUI.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "schema/profiles.h"
#include "social/base/LeaderboardService.h"
#include "ui/UIService.h"
#include "ui/widgets/displays/CountBadge.h"

UI_TEMPLATE(TournamentMetaGameButtonUpdater, positionText, positionObject, tournamentTrophyImage)
UI_TEMPLATE(TournamentMetaGameButtonUpdaterWithLeaderboardButton, leaderboardButton, notification)

namespace {

// The place of a player with so many points who was at `position`: above all who have less.
int Climb(const LeaderBoardTO& board, int position, std::string_view currencyId, int64_t points) {
    while (position >= 2) {
        const size_t above = static_cast<size_t>(position) - 2;
        if (above >= board.players.size() || AmountOf(board.players[above].currencies, currencyId) >= points) break;
        --position;
    }
    return position;
}

std::string CurrencyOf(const MetaGameTemplate& event) {
    const auto behaviour = MetaGame::Of(event);
    const ITournamentMetaGame* tournament = behaviour->AsTournament();
    return std::string(tournament ? tournament->GetTournamentCurrencyID() : behaviour->GetAssociatedCurrencyID());
}

}  // namespace

void TournamentMetaGameButtonUpdater::Init(GlobalContext& context, const MetaGameTemplate& event) {
    MetaGameButtonUpdater::Init(context, event);
    SetPositionText(0);
    LeaderboardService& boards = *context.leaderboardService;
    boards.AddTournamentListener(
        EventId(), LeaderboardUpdateEvent::To<&TournamentMetaGameButtonUpdater::OnLeaderboardUpdated>(this));
    boards.RefreshTournamentLeaderboard(event, false);
    Image* trophyImage = tournamentTrophyImage.get();
    if (!trophyImage) return;
    const std::string trophy(MetaGameUI::Of(event)->GetTournamentIconName());
    const bool hasOwn = bool(context.uiService->LoadSpriteFromSheet(event.spritesheet, trophy));
    const std::string_view sheet = hasOwn ? event.spritesheet.view() : "CommonUI";
    trophyImage->object->SetActive(!trophy.empty() && context.uiService->SetSpriteImage(sheet, trophy, *trophyImage));
}
void TournamentMetaGameButtonUpdater::OnDestroyed() {
    if (!globalContext) return;
    globalContext->leaderboardService->RemoveTournamentListener(
        EventId(), LeaderboardUpdateEvent::To<&TournamentMetaGameButtonUpdater::OnLeaderboardUpdated>(this));
}

void TournamentMetaGameButtonUpdater::Open() {
    const MetaGameTemplate* event = EventTemplate();
    if (!event) return;
    OpenEvent(*globalContext, *event,
              {.onPlayerPositionUpdatedOnTournament =
                   Callback<int>::To<&TournamentMetaGameButtonUpdater::SetPositionText>(this)});
    OnDialogOpened();
}

void TournamentMetaGameButtonUpdater::OnLeaderboardUpdated(const Shared<LeaderBoardTO>&, int position, int) {
    SetPositionText(position);
}
void TournamentMetaGameButtonUpdater::SetPositionText(int position) {
    playerPosition = position;
    if (Text* text = positionText.get()) text->SetText(std::to_string(position));
    if (Object* whole = positionObject.get()) whole->SetActive(position > 0);
}

int64_t TournamentMetaGameButtonUpdater::PointsIn(const MetaGameTemplate& event) const {
    return AmountOf(globalContext->player->coreInfo->currencies, CurrencyOf(event));
}
void TournamentMetaGameButtonUpdater::UpdateProgressBar() {
    const Action refresh = Action::To<&TournamentMetaGameButtonUpdater::RefreshLeaderboardPosition>(this);
    const MetaGameTemplate* event = EventTemplate();
    const int64_t before = event ? std::exchange(playerCurrency, PointsIn(*event)) : playerCurrency;
    if (before < 1 && playerCurrency > 0) {  // the first points bring the player onto a board
        globalContext->leaderboardService->RefreshTournamentLeaderboard(*event, true, refresh);
    }
    if (MetaGameProgressIcon* icon = ProgressIcon()) return icon->AddAllPoints(refresh);
    refresh();
}

// Works out from what is known of the others which place the server will tell, so that it rises as soon as the points
// have come.
void TournamentMetaGameButtonUpdater::RefreshLeaderboardPosition() {
    const MetaGameTemplate* event = EventTemplate();
    if (!event) return;
    playerCurrency = PointsIn(*event);
    LeaderboardService& boards = *globalContext->leaderboardService;
    const Shared<LeaderBoardTO> board = boards.GetTournamentLeaderboardTO(EventId());
    const int position = board ? Climb(*board, playerPosition, CurrencyOf(*event), playerCurrency) : playerPosition;
    if (position == playerPosition) return;
    SetPositionText(position);
    boards.UpdateTournamentPlayerPosition(EventId(), position);
}

// ---- With a button for the board

void TournamentMetaGameButtonUpdaterWithLeaderboardButton::Init(GlobalContext& context, const MetaGameTemplate& event) {
    TournamentMetaGameButtonUpdater::Init(context, event);
    const auto behaviour = MetaGame::Of(event);
    const ITournamentMetaGame* tournament = behaviour->AsTournament();
    leaderboardButton->object->SetActive(
        tournament && MetaGameService::IsPlayerInLeaderboard(*context.player->coreInfo, *tournament));
    leaderboardButton->SetAction<&TournamentMetaGameButtonUpdaterWithLeaderboardButton::ShowBoard>(this);
    RefreshNumber();
}
void TournamentMetaGameButtonUpdaterWithLeaderboardButton::ShowBoard() {
    const MetaGameTemplate* event = EventTemplate();
    if (!event) return;
    const auto show = Callback<int>::To<&TournamentMetaGameButtonUpdaterWithLeaderboardButton::SetPositionText>(this);
    MetaGameUI::Of(*event)->ShowMetaGamePopup(*globalContext, {.onPlayerPositionUpdatedOnTournament = show});
}
void TournamentMetaGameButtonUpdaterWithLeaderboardButton::SetPositionText(int position) {
    TournamentMetaGameButtonUpdater::SetPositionText(position);
    leaderboardButton->SetLabelText(position > 0 ? std::to_string(position) : "");
}
void TournamentMetaGameButtonUpdaterWithLeaderboardButton::OnLeaderboardUpdated(const Shared<LeaderBoardTO>& board,
                                                                                int position, int tribePosition) {
    TournamentMetaGameButtonUpdater::OnLeaderboardUpdated(board, position, tribePosition);
    leaderboardButton->object->SetActive(position > 0);
}
void TournamentMetaGameButtonUpdaterWithLeaderboardButton::UpdateProgressBar() {
    TournamentMetaGameButtonUpdater::UpdateProgressBar();
    RefreshNumber();
}
void TournamentMetaGameButtonUpdaterWithLeaderboardButton::RefreshNumber() {
    const MetaGameTemplate* event = EventTemplate();
    if (!event) return;
    const int64_t tickets =  // none when the games are over, while the button stays for its ranking
        IsOver(*globalContext, *event)
            ? 0
            : AmountOf(globalContext->player->coreInfo->currencies, MetaGame::Of(*event)->GetAssociatedCurrencyID());
    notification->SetCount(static_cast<int>(std::min<int64_t>(tickets, 9999)));
}
bool TournamentMetaGameButtonUpdaterWithLeaderboardButton::HasNotifications() const {
    return notification->Count() > 0;
}
