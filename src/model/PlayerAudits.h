// Audits: the player's settings, profile, lessons and purchases.
#pragma once

#include "net/AuditChange.h"
#include "schema/board_audits.h"
#include "schema/player_audits.h"

using SaveSettingsAuditChange = AuditChange<SaveSettingsAudit, GameAuditChangeType::SaveSettings>;
using ClaimCurrencyRewardAdAuditChange =
    AuditChange<ClaimCurrencyRewardAdAudit, GameAuditChangeType::ClaimCurrencyRewardAd>;
using SavePlayerBasicInfoAuditChange = AuditChange<SavePlayerBasicInfoAudit, GameAuditChangeType::SavePlayerBasicInfo>;
using CompleteTutorialStageAuditChange =
    AuditChange<CompleteTutorialStageAudit, GameAuditChangeType::CompleteTutorialStage>;
// The server takes it as a completed stage.
using UpdateTutorialStageAuditChange =
    AuditChange<UpdateTutorialStageAudit, GameAuditChangeType::CompleteTutorialStage>;
using SetOneSignalIdAuditChange = AuditChange<SetOneSignalIdAudit, GameAuditChangeType::SetOneSignalId>;
using SetPlayerUaDataAuditChange = AuditChange<SetPlayerUaDataAudit, GameAuditChangeType::SetPlayerUaData>;
using CompleteTutorialFlagAuditChange =
    AuditChange<CompleteTutorialFlagAudit, GameAuditChangeType::CompleteTutorialFlag>;
using SavePlayerProfileInfoAuditChange =
    AuditChange<SavePlayerProfileInfoAudit, GameAuditChangeType::SavePlayerProfileInfo>;
using SaveLanguageAuditChange = AuditChange<SaveLanguageAudit, GameAuditChangeType::SaveLanguage>;
using SaveCountryCodeAuditChange = AuditChange<SaveCountryCodeAudit, GameAuditChangeType::SaveCountryCode>;
using PurchaseInGameProductAuditChange =
    AuditChange<PurchaseInGameProductAudit, GameAuditChangeType::PurchaseInGameProduct>;
using ActivatePeaceShieldAuditChange = AuditChange<ActivatePeaceShieldAudit, GameAuditChangeType::ActivatePeaceShield>;
