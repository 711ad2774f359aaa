#include "events/tournament/TournamentOpening.h"

#include "app/GlobalContext.h"
#include "app/PlayerCache.h"
#include "app/ServerTime.h"
#include "engine/core/Assured.h"
#include "engine/core/DateUtils.h"
#include "events/tournament/StandardTournamentMetaGamePopup.h"
#include "model/MetaGameService.h"
#include "schema/config.h"
#include "ui/RootUI.h"

namespace {

void Open(GlobalContext& context, const MetaGameTemplate& event, const MetaGameOpening& opening,
          const std::string& popupName, int64_t endTime, const Action& closed) {
    const auto behaviour = MetaGame::Of(event);
    const TournamentPopupOptions options{
        .showLeaderboard = !opening.openingOnLaunch || !behaviour->HasProgressiveRewards(),
        .ended = endTime < context.serverTime->NowMs(),
        .opensByItself = opening.openingOnLaunch,
        .maxScore = behaviour->PointsOfFullCard(),
        .onPlayerPositionUpdated = opening.onPlayerPositionUpdatedOnTournament};
    auto* popup = context.rootUI->OpenFrom<StandardTournamentMetaGamePopup>("UI/MetaGame/" + popupName, event, options);
    if (popup) popup->AddCloseAction(closed);
}

// Waits a while for the friends' pictures: a board looks better with all of them from the start.
Routine OpenWithPictures(Ref<GlobalContext> context, std::string eventId, MetaGameOpening opening,
                         std::string popupName, int64_t endTime, Action closed) {
    constexpr double kPatience = 7, kInterval = .5;
    const auto loading = context->rootUI->ShowLoadingScreen();
    for (double waited = 0; context->playerCache->isUpdatingProfileImages() && waited < kPatience;
         waited += kInterval) {
        co_await Wait{kInterval};
    }
    loading->Close();
    const MetaGameTemplate* event = context->Config().GetMetaGameById(eventId);
    if (event) Open(*context, *event, opening, popupName, endTime, closed);
}

}  // namespace

void ShowTournamentPopup(GlobalContext& context, const MetaGameTemplate& event, const MetaGameOpening& opening) {
    ShowTournamentPopup(context, event, opening, event.dialogPrefabName.str());
}
void ShowTournamentPopup(GlobalContext& context, const MetaGameTemplate& event, const MetaGameOpening& opening,
                         const std::string& popupName) {
    const auto behaviour = MetaGame::Of(event);
    const ITournamentMetaGame* tournament = behaviour->AsTournament();
    const Action closed = Assured(opening.onClosed);
    if (!tournament) return;
    const int64_t nowMs = context.serverTime->NowMs();
    const int64_t endTime = MetaGameService::GetEndTime(*context.player, context.Config(), event, nowMs);
    const bool isOnBoard = MetaGameService::IsPlayerInLeaderboard(*context.player->coreInfo, *tournament);
    if (isOnBoard && nowMs >= endTime + DateUtils::DaysToMillis(tournament->DaysToSeeRanking())) {
        return;  // the board is gone
    }
    if (!isOnBoard || opening.openingOnLaunch || !context.playerCache->isUpdatingProfileImages()) {
        return Open(context, event, opening, popupName, endTime, closed);
    }
    context.rootUI->StartRoutine(OpenWithPictures(&context, event.id.str(), opening, popupName, endTime, closed));
}
