// What is in the eggs. With a lamp, or when they are golden, none of them is empty.
#include "engine/device/Device.h"
#include "model/MetaGameService.h"
#include "offline/Audits.h"
#include "schema/event_audits.h"
#include "schema/event_games.h"
#include "schema/event_requests.h"
#include "schema/progress.h"

static Shared<RespPlayPickMeta> AnswerPick(const ReqPlayPickMeta& request, OfflineGame& game) {
    Shared<RespPlayPickMeta> response = protobuf::Make<RespPlayPickMeta>();
    const auto* event =
        dynamic_cast<const PickOrBankMetaGameTemplate*>(game.config.GetMetaGameById(request.metaGameId));
    if (!event) {
        response->status = PlayPickMetaStatus::MetaGameNotAvailable;
        return response;
    }
    MetaGameProgress& progress = MetaGameService::GetMetaGameProgress(game.player, *event, game.config, game.nowMs);
    if (progress.lastClaimedLevel < 0) {
        response->status = PlayPickMetaStatus::NoGameInProgress;
        return response;
    }
    const int32_t factor = std::max(event->goldenRoundsFactor, 1);
    const bool isSafe = request.useSpecialToken || progress.lastClaimedLevel % factor == factor - 1;
    std::vector<const PickWeight*> picks;
    for (const PickWeight& pick : event->pickWeights) {
        if (!isSafe || !pick.isLosingPick) picks.push_back(&pick);
    }
    if (picks.empty()) throw RequestRefused("there is nothing to pick");
    response->pick = picks[static_cast<size_t>(Random::Below(static_cast<int>(picks.size())))]->Clone();
    if (!game.isClientsRecord) ++progress.lastClaimedLevel;
    return response;
}
OFFLINE_ANSWER(PlayPickMeta, AnswerPick)

// A server with a record of its own counts the rounds there.
static void SetRounds(const protobuf::Str& eventId, int32_t rounds, OfflineGame& game) {
    const MetaGameTemplate* event = game.config.GetMetaGameById(eventId);
    if (game.isClientsRecord || !event) return;
    MetaGameService::GetMetaGameProgress(game.player, *event, game.config, game.nowMs).lastClaimedLevel = rounds;
}
static void OnGameStarted(const StartPickMetaAudit& start, OfflineGame& game) {
    SetRounds(start.metaGameId, 0, game);
}
OFFLINE_AUDIT(StartPickMeta, OnGameStarted)
static void OnCollected(const CollectPickMetaRewardsAudit& collected, OfflineGame& game) {
    SetRounds(collected.metaGameId, -1, game);
}
OFFLINE_AUDIT(CollectPickMetaRewards, OnCollected)
