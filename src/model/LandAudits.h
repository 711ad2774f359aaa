// Audits: what the player has built and fixed.
#pragma once

#include "net/AuditChange.h"
#include "schema/board_audits.h"
#include "schema/event_audits.h"

using UpgradeLandFeatureAuditChange = AuditChange<UpgradeLandFeatureAudit, GameAuditChangeType::UpgradeLandFeature>;
using FixLandFeatureAuditChange = AuditChange<FixLandFeatureAudit, GameAuditChangeType::FixLandFeature>;
using StartInitialMetaGamesAuditChange =
    AuditChange<StartInitialMetaGamesAudit, GameAuditChangeType::StartInitialMetaGames>;
using BuildSpecialLandMetaFeatureAuditChange =
    AuditChange<BuildSpecialLandMetaFeatureAudit, GameAuditChangeType::BuildSpecialLandMetaFeature>;
using SaveLandGridColorsSetAuditChange =
    AuditChange<SaveLandGridColorsSetAudit, GameAuditChangeType::SaveLandGridColorsSet>;
