// Audits: quests and achievements that are done.
#pragma once

#include "net/AuditChange.h"
#include "schema/progress_audits.h"

using CompleteAchievementAuditChange = AuditChange<CompleteAchievementAudit, GameAuditChangeType::CompleteAchievement>;
using CompleteQuestAuditChange = AuditChange<CompleteQuestAudit, GameAuditChangeType::CompleteQuest>;
