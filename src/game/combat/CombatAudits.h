// Audits: attacks and raids that the player has suffered or avenged.
#pragma once

#include "net/AuditChange.h"
#include "schema/board_audits.h"

using ProcessAttackAuditChange = AuditChange<ProcessAttackAudit, GameAuditChangeType::ProcessAttack>;
using ProcessRaidAuditChange = AuditChange<ProcessRaidAudit, GameAuditChangeType::ProcessRaid>;
using UseRevengeWarrantAuditChange = AuditChange<UseRevengeWarrantAudit, GameAuditChangeType::UseRevengeWarrant>;
