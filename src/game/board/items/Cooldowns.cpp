// Items that must wait before they can be used, and generators that rest. A price ends it at once.
#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "engine/core/Milliseconds.h"
#include "game/board/items/MergeItemService.h"
#include "model/PlayerService.h"
#include "net/AuditChange.h"
#include "net/AuditedCurrencies.h"
#include "net/Enact.h"
#include "schema/board.h"
#include "schema/board_audits.h"
#include "schema/config.h"

int32_t MergeItemService::GetUseCooldownSeconds(const MergeItemTO& item, const ItemLevelTemplate& level) const {
    if (!level.applyDynamicCooldown || !item.IsGenerator()) return level.useCooldownSeconds;
    const CrateCooldownConfig& crates = *globalContext.Config().root->crateCooldownConfig;
    const auto outputs = static_cast<int32_t>(item.generatorInfo->generatorOutputs.size());
    const int32_t seconds = level.useCooldownSeconds + outputs * crates.oneOutputIncSeconds;
    return crates.capCooldownSeconds < 1 ? seconds : std::min(seconds, crates.capCooldownSeconds);
}
int64_t MergeItemService::GetItemCooldownEndTime(const MergeItemTO& item) const {
    const int64_t start = item.useCooldownStartTime ? item.useCooldownStartTime : globalContext.serverTime->NowMs();
    const ItemLevelTemplate* level = LevelOf(item);
    return start + (level ? GetUseCooldownSeconds(item, *level) : 0) * SecondMS;
}
bool MergeItemService::IsItemCooldownActive(const MergeItemTO& item) const {
    return item.useNeedCooldown && item.useCooldownStartTime != 0 && !HasItemCooldownEnded(item);
}
bool MergeItemService::HasItemCooldownEnded(const MergeItemTO& item) const {
    return item.useNeedCooldown && item.useCooldownStartTime != 0 &&
           GetItemCooldownEndTime(item) < globalContext.serverTime->NowMs();
}
int64_t MergeItemService::GetGeneratorCooldownEndTime(const MergeItemTO& item) const {
    if (!item.IsGenerator()) return 0;
    const GeneratorInfo& info = *item.generatorInfo;
    const GeneratorTemplate* generator = globalContext.Config().GetMergeGeneratorTemplate(info.generatorId);
    const int64_t minutes = generator ? generator->cooldownLengthMins : 0;
    return minutes > 0 ? info.lastTimeCooldownStart + minutes * MinuteMS : 0;
}
bool MergeItemService::HasGeneratorCooldownActive(const MergeItemTO& item) const {
    return globalContext.serverTime->NowMs() < GetGeneratorCooldownEndTime(item);
}
int64_t MergeItemService::GetWaitEndTime(const MergeItemTO& item) const {
    return HasGeneratorCooldownActive(item) ? GetGeneratorCooldownEndTime(item) : GetItemCooldownEndTime(item);
}

bool MergeItemService::StartItemCooldown(Item item, int64_t startMs) {
    if (!item->useNeedCooldown || item->useCooldownStartTime != 0) return false;
    SendMoveOrGenerateMergeItemsAudit();  // first: the server must know where the item is
    const auto change = std::make_shared<StartMergeItemCooldownAuditChange>();
    change->audit.itemPosition = item->position->Clone();
    change->audit.startTime = startMs ? startMs : globalContext.serverTime->NowMs();
    Enact(globalContext, change);
    return true;
}

// The server counts the unlocked crates. Until it has told of the first, this device remembers.
bool MergeItemService::CanRemoveMergeItemCooldownForFree() {
    if (freeCrateUnlockedUsed) return false;
    freeCrateUnlockedUsed = PlayerService::GetStatAmount(StatType::UnlockCrates, *globalContext.player) > 0;
    return !freeCrateUnlockedUsed;
}

PayResult MergeItemService::TryRemoveMergeItemCooldown(Item item) {
    const bool isResting = HasGeneratorCooldownActive(*item);
    const ItemLevelTemplate* level = LevelOf(*item);
    if (!level || (!isResting && !item->useNeedCooldown)) return PayResult::Refused;
    SendMoveOrGenerateMergeItemsAudit();
    const AuditedCurrencies currencies(globalContext.player->coreInfo->currencies);
    if (CanRemoveMergeItemCooldownForFree()) {
        freeCrateUnlockedUsed = true;
    } else if (!Pay(*level->costToRemoveCooldown, "CrateRemoveCooldown", item->groupIdAndLevel())) {
        return PayResult::NotEnoughCurrency;
    }
    const auto enact = [&](const auto& change) {
        change->audit.itemPosition = item->position->Clone();
        Enact(globalContext, change, currencies);
    };
    if (isResting) {
        enact(std::make_shared<ResetGeneratorCooldownAuditChange>());
    } else {
        enact(std::make_shared<RemoveMergeItemCooldownAuditChange>());
    }
    return PayResult::Done;
}

bool MergeItemService::Pay(const CurrencyAmount& price, const char* reason, const std::string& itemId) const {
    PlayerCoreTO& core = *globalContext.player->coreInfo;
    if (globalContext.playerCurrencyService->ConsumeCurrency(core, price).status != ConsumeCurrencyStatus::Success) {
        return false;
    }
    globalContext.analyticsHelper->LogSpendCurrency(reason, ListOf(price), reason, {}, itemId);
    return true;
}
