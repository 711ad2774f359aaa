#include "events/base/EventRun.h"

#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "events/base/EventPopups.h"
#include "events/base/MetaGameUI.h"
#include "model/MetaGameService.h"
#include "net/AskServer.h"
#include "schema/event_requests.h"
#include "schema/friends.h"
#include "ui/RootUI.h"

void OpenEvent(GlobalContext& context, const MetaGameTemplate& event, const MetaGameOpening& opening) {
    MetaGameUI::Of(event)->ShowMetaGameDialog(context, opening);
    // What the player has opened need not be announced, unless there may be more to claim by hand.
    const bool isShown = context.rootUI->IsPopupOpen() || !context.rootUI->IsMainDialogTop();
    const bool isKnown = isShown && !MetaGame::Of(event)->IsClaimedByHand();
    if (opening.openingOnLaunch || isKnown) EventPopups::NotePopup(event, context);
}
MetaGameProgress& ProgressOf(GlobalContext& context, const MetaGameTemplate& event) {
    return MetaGameService::GetMetaGameProgress(*context.player, event, context.Config(), context.serverTime->NowMs());
}
bool IsOver(const GlobalContext& context, const MetaGameTemplate& shownEvent) {
    const int64_t nowMs = context.serverTime->NowMs();
    const PlayerTO& player = *context.player;
    const GameConfig& config = context.Config();
    // A newer configuration may have ended it, or taken it out.
    const MetaGameTemplate* event = config.GetMetaGameById(shownEvent.id);
    if (!event) return true;
    // During the first sequence GetEndTime tells the end of whichever event runs.
    const bool isFirstSequence = nowMs < player.coreInfo->timeStartMetaGames + config.MetaGameScheduleTotalTime();
    return isFirstSequence ? !MetaGameService::IsInProgress(player, config, *event, nowMs)
                           : nowMs >= MetaGameService::GetEndTime(player, config, *event, nowMs);
}
int64_t EndOfRun(const GlobalContext& context, const MetaGameTemplate& event) {
    const int64_t nowMs = context.serverTime->NowMs();
    const PlayerTO& player = *context.player;
    const TournamentInfo* board = player.social->tournamentInfo.Find(event.id);
    // After the first sequence the same event may begin at once by its schedule, which counts from an earlier day.
    const int64_t start = std::max(MetaGameService::GetStartTime(player, context.Config(), event, nowMs),
                                   player.coreInfo->timeStartMetaGames + context.Config().MetaGameScheduleTotalTime());
    if (board && board->endTime > start) return board->endTime;
    return MetaGameService::GetEndTime(player, context.Config(), event, nowMs);
}

Answer<bool> AskForDraw(GlobalContext& context, const MetaGameTemplate& event) {
    Answer<bool> isDrawn;
    const auto command = std::make_shared<GetMetaProgressCommand>();
    command->request.metaGameId = event.id;
    const auto take = [&context, isDrawn](const RespGetMetaProgress& response) {
        if (response.progress) MetaGameService::TakeDrawnProgress(*context.player->coreInfo, *response.progress);
        isDrawn(bool(response.progress));
    };
    AskServer(context, command, {&context, take}, {&context, [isDrawn] { isDrawn(false); }});
    return isDrawn;
}

void GetLatestTournamentInfo(GlobalContext& context) {
    const auto command = std::make_shared<GetMetaInfosCommand>();
    for (const MetaGameTemplate* event :
         MetaGameService::GetAllInProgressMetaGames(*context.player, context.Config(), context.serverTime->NowMs())) {
        if (MetaGame::Of(*event)->AsTournament()) command->request.metaGameIds.push_back(event->id);
    }
    if (command->request.metaGameIds.empty()) return;
    const auto keep = [&context](const RespGetMetaInfos& response) {
        auto& known = context.player->social.Ensure().tournamentInfo;
        for (const TournamentInfo& info : response.tournamentInfos) known.Put(info.id, info.Clone());
    };
    AskServer(context, command, {&context, keep}, {});
}
