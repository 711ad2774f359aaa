// Audits: cards traded for chests.
#pragma once

#include "net/AuditChange.h"
#include "schema/progress_audits.h"

using TradeCardsForChestAuditChange = AuditChange<TradeCardsForChestAudit, GameAuditChangeType::TradeCardsForChest>;
using ResetChestCooldownAuditChange = AuditChange<ResetChestCooldownAudit, GameAuditChangeType::ResetChestCooldown>;
