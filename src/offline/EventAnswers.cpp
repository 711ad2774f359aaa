// What the server knows of the player's events.
#include "offline/Tournaments.h"
#include "schema/event_requests.h"
#include "schema/friends.h"
#include "schema/progress.h"

// Tells on which leaderboards the player is.
static Shared<RespGetMetaInfos> AnswerMetaInfos(const ReqGetMetaInfos& request, OfflineGame& game) {
    NoteTournaments(game);
    Shared<RespGetMetaInfos> response = protobuf::Make<RespGetMetaInfos>();
    for (const protobuf::Str& id : request.metaGameIds) {
        const Shared<PlayerSocialDataTO>& social = game.player.social;
        if (const TournamentInfo* info = social->tournamentInfo.Find(id)) response->tournamentInfos.Add(info->Clone());
        const MetaGameProgress* progress = game.player.coreInfo->metaGameProgress.Find(id);
        if (request.getProgress && progress) response->progresses.Add(progress->Clone());
    }
    return response;
}
OFFLINE_ANSWER(GetMetaInfos, AnswerMetaInfos)
