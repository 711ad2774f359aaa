// What the player claims and plays in timed events.
#include "model/Effects.h"
#include "model/EventNotes.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "model/RoundGame.h"
#include "model/events/DealProgress.h"
#include "model/events/PacketProgress.h"
#include "schema/board_audits.h"
#include "schema/config.h"
#include "schema/event_audits.h"
#include "schema/event_games.h"
#include "schema/land_progress.h"

namespace {

// Null: the configuration has no such event.
MetaGameProgress* ProgressIn(const protobuf::Str& eventId, const RecordNow& record) {
    const MetaGameTemplate* event = record.config.GetMetaGameById(eventId);
    return event ? &MetaGameService::GetMetaGameProgress(record.player, *event, record.config, record.nowMs) : nullptr;
}

// Rewards that are claimed one by one, in any order.
template <class Audit>
void Claim(const Audit& audit, const protobuf::Str& eventId, const RecordNow& record) {
    if (MetaGameProgress* progress = ProgressIn(eventId, record)) {
        for (const int32_t reward : audit.rewardIndexesToClaim) progress->roundsProgress.push_back(reward);
    }
    PlayerService::AddChests(*record.player.gameData, audit.chestsGained);
}

}  // namespace

// ---- Claims

// Levels without a price are paid with the points that have gathered.
void TakeEffect(const ClaimMetaGameRewardsAudit& audit, const RecordNow& record) {
    MetaGameProgress* progress = ProgressIn(audit.metaGameId, record);
    if (!progress || audit.rewardLevelsToClaim.empty()) return;
    const auto behaviour = MetaGame::Of(*record.config.GetMetaGameById(audit.metaGameId));
    const MetaGame::Levels levels =
        behaviour->HasProgressiveRewards() ? behaviour->GetAllRewards() : MetaGame::Levels();
    for (const int32_t claimed : audit.rewardLevelsToClaim) {
        const MetaGameReward* level = levels.Find(claimed);
        if (!level || !level->cost.empty() || level->progressAmountCost < 1) continue;
        MetaGameService::UpdateMetaGameProgressivesAfterClaim(audit.metaGameId, level->progressAmountCost,
                                                              record.player, record.config, record.nowMs);
    }
    progress->lastClaimedLevel = audit.rewardLevelsToClaim.back();
    progress->lastClaimedTime = record.nowMs;
}

void TakeEffect(const ClaimTravelPassMetaRewardsAudit& audit, const RecordNow& record) {
    Claim(audit, audit.metaId, record);
}
void TakeEffect(const ClaimLottoMetaRewardsAudit& audit, const RecordNow& record) {
    Claim(audit, audit.metaGameId, record);
}
void TakeEffect(const BuildSpecialLandMetaFeatureAudit& audit, const RecordNow& record) {
    MetaGameProgress* progress = ProgressIn(audit.metaGameId, record);
    if (!progress) return;
    progress->roundsProgress.push_back(audit.landFeatureNumber);
    ++progress->lastClaimedLevel;
}

// ---- Games

void TakeEffect(const StartPickMetaAudit& audit, const RecordNow& record) {
    if (MetaGameProgress* progress = ProgressIn(audit.metaGameId, record)) RoundGame::Begin(*progress);
}
void TakeEffect(const ContinuePickMetaAudit& audit, const RecordNow& record) {
    if (MetaGameProgress* progress = ProgressIn(audit.metaGameId, record))
        RoundGame::Continue(*progress, audit.watchAd);
}
void TakeEffect(const CollectPickMetaRewardsAudit& audit, const RecordNow& record) {
    if (MetaGameProgress* progress = ProgressIn(audit.metaGameId, record)) RoundGame::End(*progress);
}

void TakeEffect(const ContinueEasterBunnyMetaAudit& audit, const RecordNow& record) {
    if (MetaGameProgress* progress = ProgressIn(audit.metaGameId, record))
        RoundGame::Continue(*progress, audit.watchAd);
}
void TakeEffect(const CollectEasterBunnyMetaRewardsAudit& audit, const RecordNow& record) {
    PlayerService::AddChests(*record.player.gameData, audit.rewardChestIds);
    if (MetaGameProgress* progress = ProgressIn(audit.metaGameId, record)) RoundGame::End(*progress);
}

void TakeEffect(const StartDealOrNoDealMetaAudit& audit, const RecordNow& record) {
    MetaGameProgress* progress = ProgressIn(audit.metaGameId, record);
    if (progress) DealProgress::Start(*progress, record.player.coreInfo->landProgress->landNumber);
}

// Each packet that holds something brings a point at once: a game that is still open when the event ends counts, too.
// When all picks are used up, the end is told apart, with a packet that stays shut.
void TakeEffect(const PlayPickShufflePacketMetaGameAudit& audit, const RecordNow& record) {
    const auto* event =
        dynamic_cast<const PickShufflePacketMetaGameTemplate*>(record.config.GetMetaGameById(audit.metaGameId));
    MetaGameProgress* progress = event ? ProgressIn(audit.metaGameId, record) : nullptr;
    if (!progress) return;
    if (!PacketProgress::AreAllPicked(*event, *progress)) progress->roundsProgress.push_back(audit.pickedPosition);
    progress->lastClaimedLevel = audit.isLosingPick ? -1 : progress->lastClaimedLevel + 1;
    if (audit.isLosingPick) return;
    PlayerCurrencyService().TopUpCurrency(*record.player.coreInfo, event->associatedTournamentCurrency, 1);
}

// ---- Hugs

void TakeEffect(const MetaGameTokenRequestAudit& audit, const RecordNow& record) {
    MetaGameProgress* progress = ProgressIn(audit.metaGameId, record);
    if (progress) NoteOf(*progress, audit.playerId).longValue = record.nowMs;
}
void TakeEffect(const AcceptMetaGameTokenRequestAudit&, const RecordNow& record) {
    CountHug(record);
}
int32_t CountHug(const RecordNow& record) {
    const auto& [player, config, nowMs] = record;
    const auto* event = MetaGameService::GetCurrentMetaGameOfType<FriendMessageMetaGameTemplate>(player, config, nowMs);
    if (!event) return 0;
    MetaGameService::BeginRunWhenDue(player, *event, config, nowMs);  // a login tells of hugs before events begin
    const int32_t before = MetaGameService::GetMetaGameProgress(player, *event, config, nowMs).lastClaimedLevel;
    MetaGameService::IncreaseClaimedLevel(player, *event, config, nowMs);
    return before;
}
