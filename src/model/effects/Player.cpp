// Settings, profile, lessons, and what the player buys or claims outside of events.
#include "engine/core/Milliseconds.h"
#include "model/AdPool.h"
#include "model/Days.h"
#include "model/Effects.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "model/VideoClaims.h"
#include "schema/ads.h"
#include "schema/audit_types.h"
#include "schema/board_audits.h"
#include "schema/chests.h"
#include "schema/combat.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/player_audits.h"
#include "schema/progress.h"
#include "schema/progress_audits.h"
#include "schema/wheel.h"

void TakeEffect(const SaveSettingsAudit& audit, const RecordNow& record) {
    record.player.gameData->playerSettings.Ensure().MergeFrom(*audit.settings);  // others hold on to this object
}
void TakeEffect(const SaveLanguageAudit& audit, const RecordNow& record) {
    record.player.coreInfo->language = audit.language;
}
void TakeEffect(const SaveCountryCodeAudit& audit, const RecordNow& record) {
    record.player.gameData->countryCode = audit.countryCode;
}
void TakeEffect(const SavePlayerBasicInfoAudit& audit, const RecordNow& record) {
    PlayerCoreTO& core = *record.player.coreInfo;
    core.playerName = audit.name;
    if (!audit.icon.IsNull()) core.playerIcon = audit.icon;
    if (!audit.facebookPicUrl.IsNull()) core.facebookPicUrl = audit.facebookPicUrl;
    if (!audit.email.IsNull()) core.email = audit.email;
}
void TakeEffect(const SavePlayerProfileInfoAudit& audit, const RecordNow& record) {
    PlayerAdditionalStatsTO& stats = record.player.stats.Ensure();
    stats.gender = audit.gender;
    stats.starSign = audit.sign;
}
void TakeEffect(const SetOneSignalIdAudit& audit, const RecordNow& record) {
    record.player.coreInfo->oneSignalId = audit.oneSignalId;
}

void TakeEffect(const CompleteTutorialFlagAudit& audit, const RecordNow& record) {
    record.player.gameData->completedTutorialFlags.push_back(audit.tutorialStageName);
}
void TakeEffect(const CompleteTutorialStageAudit& audit, const RecordNow& record) {
    const int32_t last = record.config.root->newPlayerConfig->finalInitialTutorialStageNumber;
    record.player.gameData->completedTutorialStage = std::min<int32_t>(audit.tutorialStageId, last);
}
void TakeEffect(const UpdateTutorialStageAudit& audit, const RecordNow& record) {
    PlayerHelper::GetOrCreatePlayerTutorialStage(*record.player.gameData, audit.tutorialStageId).stageNumber =
        audit.stageNumber;
}

void TakeEffect(const ActivatePeaceShieldAudit& audit, const RecordNow& record) {
    const auto& shields = record.config.root->peaceShieldConfig->peaceShieldConfigItems;
    const PeaceShieldConfigItem* shield = shields.Find(audit.currencyTemplateId);
    if (!shield) return;
    int64_t& end = record.player.coreInfo->peaceShieldEndTime;
    end = std::max(end, record.nowMs) + audit.activatedAmount * shield->peaceShieldUnitHours * HourMS;
}

void TakeEffect(const PurchaseInGameProductAudit& audit, const RecordNow& record) {
    const bool isForWheel = audit.id == record.config.root->luckySpinWheelConfig->goldSpinInGameProductId;
    if (isForWheel) record.player.gameData->hasGoldSpinner = true;
    if (audit.productLocation != ProductLocation::TribeMarket) return;
    CountMarketPurchase(*record.player.coreInfo, audit.id, audit.amount);
}

void TakeEffect(const ClaimCurrencyRewardAdAudit& audit, const RecordNow& record) {
    PlayerGameDataTO& gameData = *record.player.gameData;
    CurrencyAdRewardInfo& claims = gameData.adRewardsInfo.Ensure(audit.currencyAdRewardId, &CurrencyAdRewardInfo::id);
    const CurrencyAdReward* reward = record.config.GetCurrencyAdRewardById(audit.currencyAdRewardId);
    if (reward && VideoClaims::IsOver(*reward, claims, record.nowMs)) claims.amount = 0;
    ++claims.amount;
    claims.lastClaimed = record.nowMs;
    AdPool::TakeOut(record.player, record.config, audit.currencyAdRewardId);
    if (!reward || reward->currencyType != CurrencyType::AdChestReward || reward->chestIds.empty()) return;
    const CurrencyId openings = reward->currencyType;
    const int64_t told = AmountOf(audit.currenciesAfter, openings) - AmountOf(audit.currenciesBefore, openings);
    for (const protobuf::Str& chestId : reward->chestIds) {
        PlayerService::AddChests(gameData, chestId,
                                 static_cast<int32_t>(told / static_cast<int64_t>(reward->chestIds.size())));
    }
}

void TakeEffect(const CompleteAchievementAudit& audit, const RecordNow& record) {
    record.player.gameData->achievementSetProgress.Put(audit.achievementSetId,
                                                       audit.achievementSetProgressAfter->Clone());
}

void TakeEffect(const TradeCardsForChestAudit& audit, const RecordNow& record) {
    PlayerService::AddChests(*record.player.gameData, audit.chestId);  // until it is opened
    record.player.gameData->rewardChests.Find(audit.chestId)->lastTradedTime = record.nowMs;
}
void TakeEffect(const ResetChestCooldownAudit& audit, const RecordNow& record) {
    if (RewardChestInfo* chest = record.player.gameData->rewardChests.Find(audit.chestId)) chest->lastTradedTime = 0;
}
