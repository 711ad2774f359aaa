#include "model/PlayerHelper.h"

#include "engine/core/Milliseconds.h"
#include "model/PlayerCurrencyService.h"
#include "schema/board.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/daily.h"
#include "schema/land_progress.h"
#include "schema/progress.h"
#include "schema/social.h"
#include "schema/tribe.h"
#include "schema/tribes.h"
#include "schema/wheel.h"

namespace PlayerHelper {

bool HasPlayerReachedLevel(const PlayerCoreTO& core, int32_t landNumber) {
    return core.landProgress->landNumber >= landNumber;
}

bool IsAdPoolUnlocked(const PlayerCoreTO& core, const GameConfig& config) {
    return HasPlayerReachedLevel(core, config.root->newPlayerConfig->levelThatAdPoolUnlocks);
}
bool IsWheelUnlocked(const PlayerCoreTO& core, const GameConfig& config) {
    return HasPlayerReachedLevel(core, config.root->newPlayerConfig->levelThatWheelUnlocks);
}
bool IsPetsUnlocked(const PlayerCoreTO& core, const GameConfig& config) {
    return HasPlayerReachedLevel(core, config.root->newPlayerConfig->levelThatPetsUnlocks);
}
bool IsCollectionsUnlocked(const PlayerCoreTO& core, const GameConfig& config) {
    return HasPlayerReachedLevel(core, config.root->newPlayerConfig->levelThatChestsAndCardsUnlock);
}
bool AreChestsUnlocked(const PlayerCoreTO& core, const GameConfig& config) {
    return IsCollectionsUnlocked(core, config);
}
bool IsFriendsUnlocked(const PlayerCoreTO& core, const GameConfig& config) {
    return HasPlayerReachedLevel(core, config.root->newPlayerConfig->levelThatFriendsUnlocks);
}
bool IsLeaderboardUnlocked(const PlayerCoreTO& core, const GameConfig& config) {
    return HasPlayerReachedLevel(core, config.root->newPlayerConfig->levelThatLeaderboardUnlocks);
}
bool IsPeaceShieldUnlocked(const PlayerCoreTO& core, const GameConfig& config) {
    return HasPlayerReachedLevel(core, config.root->newPlayerConfig->levelThatPeaceShieldUnlocks);
}
bool IsSlotMachineUnlocked(const PlayerCoreTO& core, const GameConfig& config) {
    return HasPlayerReachedLevel(core, config.root->newPlayerConfig->levelThatSlotsUnlocks);
}
bool IsSocialGiftsUnlocked(const PlayerCoreTO& core, const GameConfig& config) {
    return HasPlayerReachedLevel(core, config.root->socialGiftConfig->requiredLandLevel);
}
bool IsTribesUnlocked(const PlayerCoreTO& core, const GameConfig& config) {
    return HasPlayerReachedLevel(core, config.root->tribeConfig->requiredLandLevel);
}
bool IsInventoryUnlocked(const PlayerCoreTO& core, const GameConfig& config) {
    return HasPlayerReachedLevel(core, config.root->inventoryConfig->landRequired);
}
bool HasPlayerUnlockedDailyRewards(const PlayerCoreTO& core, const GameConfig& config) {
    return HasPlayerReachedLevel(core, config.root->dailyLoginConfig->levelThatDailyLoginUnlock);
}
bool IsWorldMapUnlocked(const PlayerCoreTO& core, const GameConfig& config) {
    return HasPlayerReachedLevel(core, config.root->levelThatWorldMapUnlocks);
}

bool IsPlayerInTribe(const PlayerCoreTO& core, const GameConfig& config) {
    return IsTribesUnlocked(core, config) && !core.playerTribeInfo->tribeId.empty();
}

bool IsFreeWheelSpinAvailable(const PlayerTO& player, const GameConfig& config, int64_t nowMs) {
    if (!IsWheelUnlocked(*player.coreInfo, config)) return false;
    return nowMs >=
           player.gameData->lastFreeDailySpinnerUseTime + config.root->wheelProperties->freeTimePeriodHour * HourMS;
}

bool IsMissing(const CurrencyTemplate& card, const PlayerCoreTO& core) {
    return card.currencyType == CurrencyType::Cards && HasPlayerReachedLevel(core, card.requiredLandNumber) &&
           AmountOf(core.lessUsedCurrencies, card.id) == 0;
}
bool IsAchievementSetComplete(const AchievementSetTemplate& set, const PlayerGameDataTO& gameData) {
    const AchievementSetProgress* progress = gameData.achievementSetProgress.Find(set.achivementSetId);
    return progress && progress->completedAchievements >= static_cast<int32_t>(set.achievements.size());
}

const PlayerTutorialStage* GetPlayerTutorialStage(const PlayerGameDataTO& gameData, int32_t tutorialId) {
    return gameData.tutorialStages.Find(tutorialId);
}
PlayerTutorialStage& GetOrCreatePlayerTutorialStage(PlayerGameDataTO& gameData, int32_t tutorialId) {
    return gameData.tutorialStages.Ensure(tutorialId, &PlayerTutorialStage::id);
}

Shared<PlayerSettingsTO> CreatePlayerSettingsTO() {
    Shared<PlayerSettingsTO> settings = protobuf::Make<PlayerSettingsTO>();
    settings->soundEffectsOn = settings->vibrationOn = settings->musicOn = true;
    return settings;
}

}  // namespace PlayerHelper
