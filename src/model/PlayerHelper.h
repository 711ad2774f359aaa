// What a player has unlocked, mostly by reaching a land, and how far each lesson has come.
#pragma once

#include "schema/forward/config.h"
#include "schema/player.h"

namespace PlayerHelper {

bool HasPlayerReachedLevel(const PlayerCoreTO& core, int32_t landNumber);

bool IsAdPoolUnlocked(const PlayerCoreTO& core, const GameConfig& config);
bool IsWheelUnlocked(const PlayerCoreTO& core, const GameConfig& config);
bool IsPetsUnlocked(const PlayerCoreTO& core, const GameConfig& config);
bool IsCollectionsUnlocked(const PlayerCoreTO& core, const GameConfig& config);
bool AreChestsUnlocked(const PlayerCoreTO& core, const GameConfig& config);
bool IsFriendsUnlocked(const PlayerCoreTO& core, const GameConfig& config);
bool IsLeaderboardUnlocked(const PlayerCoreTO& core, const GameConfig& config);
bool IsPeaceShieldUnlocked(const PlayerCoreTO& core, const GameConfig& config);
bool IsSlotMachineUnlocked(const PlayerCoreTO& core, const GameConfig& config);
bool IsSocialGiftsUnlocked(const PlayerCoreTO& core, const GameConfig& config);
bool IsTribesUnlocked(const PlayerCoreTO& core, const GameConfig& config);
bool IsInventoryUnlocked(const PlayerCoreTO& core, const GameConfig& config);
bool HasPlayerUnlockedDailyRewards(const PlayerCoreTO& core, const GameConfig& config);
bool IsWorldMapUnlocked(const PlayerCoreTO& core, const GameConfig& config);

bool IsPlayerInTribe(const PlayerCoreTO& core, const GameConfig& config);
bool IsFreeWheelSpinAvailable(const PlayerTO& player, const GameConfig& config, int64_t nowMs);
bool IsMissing(const CurrencyTemplate& card, const PlayerCoreTO& core);  // of a set that is open
bool IsAchievementSetComplete(const AchievementSetTemplate& set, const PlayerGameDataTO& gameData);

const PlayerTutorialStage* GetPlayerTutorialStage(const PlayerGameDataTO& gameData, int32_t tutorialId);
PlayerTutorialStage& GetOrCreatePlayerTutorialStage(PlayerGameDataTO& gameData, int32_t tutorialId);

Shared<PlayerSettingsTO> CreatePlayerSettingsTO();  // all sounds on

}  // namespace PlayerHelper
