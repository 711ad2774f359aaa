// Audits: what the player did in timed events.
#pragma once

#include "net/AuditChange.h"
#include "schema/event_audits.h"

using ClaimMetaGameRewardsAuditChange =
    AuditChange<ClaimMetaGameRewardsAudit, GameAuditChangeType::ClaimMetaGameRewards>;
using ProcessTournamentRewardsAuditChange =
    AuditChange<ProcessTournamentRewardsAudit, GameAuditChangeType::ProcessTournamentRewards>;
using StartPickMetaAuditChange = AuditChange<StartPickMetaAudit, GameAuditChangeType::StartPickMeta>;
using CollectPickMetaRewardsAuditChange =
    AuditChange<CollectPickMetaRewardsAudit, GameAuditChangeType::CollectPickMetaRewards>;
using ContinuePickMetaAuditChange = AuditChange<ContinuePickMetaAudit, GameAuditChangeType::ContinuePickMeta>;
using MetaGameTokenRequestAuditChange =
    AuditChange<MetaGameTokenRequestAudit, GameAuditChangeType::MetaGameTokenRequest>;
using AcceptMetaGameTokenRequestAuditChange =
    AuditChange<AcceptMetaGameTokenRequestAudit, GameAuditChangeType::AcceptMetaGameTokenRequest>;
using ClaimTravelPassMetaRewardsAuditChange =
    AuditChange<ClaimTravelPassMetaRewardsAudit, GameAuditChangeType::ClaimTravelPassRewards>;
using ClaimLottoMetaRewardsAuditChange =
    AuditChange<ClaimLottoMetaRewardsAudit, GameAuditChangeType::ClaimLottoMetaRewards>;
using PlayPickShufflePacketMetaGameAuditChange =
    AuditChange<PlayPickShufflePacketMetaGameAudit, GameAuditChangeType::PlayPickShufflePacketMetaGame>;
using CollectEasterBunnyMetaRewardsAuditChange =
    AuditChange<CollectEasterBunnyMetaRewardsAudit, GameAuditChangeType::CollectEasterBunnyMetaRewards>;
using ContinueEasterBunnyMetaAuditChange =
    AuditChange<ContinueEasterBunnyMetaAudit, GameAuditChangeType::ContinueEasterBunnyMeta>;
using StartDealOrNoDealAuditChange =
    AuditChange<StartDealOrNoDealMetaAudit, GameAuditChangeType::StartDealOrNoDealMeta>;
