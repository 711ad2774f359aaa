// Audits: surveys that the player has answered.
#pragma once

#include "net/AuditChange.h"
#include "schema/progress_audits.h"

using CompleteSurveyAuditChange = AuditChange<CompleteSurveyAudit, GameAuditChangeType::CompleteSurvey>;
