#include "events/base/EventEnd.h"

#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "model/MetaGameService.h"
#include "schema/friends.h"

int64_t EndOfRun(const GlobalContext& context, const MetaGameTemplate& event) {
    const int64_t nowMs = context.serverTime->NowMs();
    const PlayerTO& player = *context.player;
    const TournamentInfo* board = player.social->tournamentInfo.Find(event.id);
    const int64_t start = MetaGameService::GetStartTime(player, context.Config(), event, nowMs);
    if (board && board->endTime > start) return board->endTime;
    return MetaGameService::GetEndTime(player, context.Config(), event, nowMs);
}
