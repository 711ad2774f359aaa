// What the player claims in events one by one: tiers of the season pass, columns and stages of the lottos.
#include "model/MetaGameService.h"
#include "model/PlayerService.h"
#include "offline/Audits.h"
#include "schema/event_audits.h"
#include "schema/progress.h"

template <class Audit>
static void TakeClaim(const Audit& claim, const protobuf::Str& eventId, OfflineGame& game) {
    const MetaGameTemplate* event = game.config.GetMetaGameById(eventId);
    if (game.isClientsRecord || !event) return;
    MetaGameProgress& progress = MetaGameService::GetMetaGameProgress(game.player, *event, game.config, game.nowMs);
    for (const int32_t reward : claim.rewardIndexesToClaim) progress.roundsProgress.push_back(reward);
    for (const protobuf::Str& chest : claim.chestsGained) PlayerService::AddChests(*game.player.gameData, chest);
}

static void OnTierClaimed(const ClaimTravelPassMetaRewardsAudit& claim, OfflineGame& game) {
    TakeClaim(claim, claim.metaId, game);
}
OFFLINE_AUDIT(ClaimTravelPassRewards, OnTierClaimed)

static void OnLottoClaimed(const ClaimLottoMetaRewardsAudit& claim, OfflineGame& game) {
    TakeClaim(claim, claim.metaGameId, game);
}
OFFLINE_AUDIT(ClaimLottoMetaRewards, OnLottoClaimed)
