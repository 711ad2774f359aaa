// Audits: what pets have eaten and learnt.
#pragma once

#include "net/AuditChange.h"
#include "schema/progress_audits.h"

using SetActivePetsAuditChange = AuditChange<SetActivePetsAudit, GameAuditChangeType::SetActivePets>;
using UseManaPotionAuditChange = AuditChange<UseManaPotionAudit, GameAuditChangeType::UseManaPotion>;
using UseXpPotionAuditChange = AuditChange<UseXpPotionAudit, GameAuditChangeType::UseXpPotion>;
using LevelUpPetAuditChange = AuditChange<LevelUpPetAudit, GameAuditChangeType::LevelUpPet>;
