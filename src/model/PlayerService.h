// Questions about the player's record that many features ask, and the few small changes that go with them. Nothing here
// changes what it only looks at.
#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "config/CurrencyList.h"
#include "schema/currency.h"
#include "schema/forward/config.h"
#include "schema/forward/friends.h"
#include "schema/forward/land_progress.h"
#include "schema/forward/lands.h"
#include "schema/model_types.h"
#include "schema/player.h"
#include "schema/profiles.h"

class PlayerService {
public:
    // ---- Names and pictures. Players who have chosen none get a default that follows from their id. Names:
    // app/Names.h
    static uint32_t NumberOf(std::string_view playerId);  // picks the default
    static std::string GetPlayerProfileIconName(std::string_view iconName, const GameConfig& config,
                                                std::string_view playerId);
    static Shared<PlayerInfoTO> CreatePlayerInfo(const PlayerTO& player);  // as others see the player: live balances
    // With a copy of one balance, which stays what it was.
    static Shared<PlayerInfoTO> CreatePlayerInfoWithCloneCurrency(const PlayerTO& player, std::string_view currencyId);

    // ---- Lands
    static int GetCurrentFeatureLevelNumber(const LandFeatureTemplate& feature,
                                            const Shared<LandProgressTO>& progress);  // -1: not built
    static int GetCurrentFeatureLevelNumber(const LandFeatureTemplate& feature,
                                            const MetaGameProgress* specialLand);  // 0: built, -1: not
    static bool IsLandFeatureCompleted(const LandFeatureProgressTO* progress, const LandFeatureTemplate* feature);
    static bool IsLandCompleted(int landNumber, const LandProgressTO& progress, const GameConfig& config);
    static bool IsLandCompleted(int landNumber, const PlayerCoreTO& core, const GameConfig& config);
    static bool IsLandReached(int landNumber, const PlayerCoreTO& core, const GameConfig& config);
    static bool IsPlayerOnFinalLevel(const PlayerCoreTO& core, const GameConfig& config);
    static bool IsSpecialLandCompleted(const MetaGameProgress& progress);
    static bool DoesPlayerLandHaveDestroyedFeatures(const PlayerCoreTO& core);
    static bool ShouldPlayerStartOnMap(const PlayerTO& player, const GameConfig& config);

    // ---- Tutorials
    static bool HasCompletedInitialTutorial(const PlayerTO& player, const GameConfig& config);
    static bool HasCompletedTutorialFlag(const PlayerGameDataTO& gameData, std::string_view flag);
    static bool DidPlayerSkipTutorial(const PlayerGameDataTO& gameData) {
        return HasCompletedTutorialFlag(gameData, "SkipTutorial");
    }

    // ---- The merge board's items
    static bool DoesPlayerHaveOpenMergeItems(const PlayerGameDataTO& gameData, std::vector<std::string> itemIds);
    static std::vector<Shared<MergeItemTO>> GetAllMergeItemsWithID(const PlayerGameDataTO& gameData,
                                                                   std::string_view groupIdAndLevel);
    static std::vector<Shared<MergeItemTO>> GetAllOpenMergeItemsWithID(const PlayerGameDataTO& gameData,
                                                                       std::string_view groupIdAndLevel);
    static std::vector<Shared<MergeItemTO>> GetAllOpenMergeItemsInGroup(const PlayerGameDataTO& gameData,
                                                                        std::string_view groupId);
    static Shared<MergeItemTO> GetMergeItemWithID(const PlayerGameDataTO& gameData, std::string_view groupIdAndLevel,
                                                  MergeItemStatus status);
    static Shared<MergeItemTO> GetOpenMergeItemWithID(const PlayerGameDataTO& gameData,
                                                      std::string_view groupIdAndLevel);
    static bool DoesPlayerHaveEmptyInventorySlots(const PlayerGameDataTO& gameData);

    // ---- Chests and mail
    static std::vector<std::string> CollateUnclaimedChests(const PlayerGameDataTO& gameData, const GameConfig& config);
    static void AddChests(PlayerGameDataTO& gameData, const protobuf::Str& chestId, int32_t amount = 1);
    static void AddChests(PlayerGameDataTO& gameData, const protobuf::List<protobuf::Str>& chestIds) {  // one of each
        for (const protobuf::Str& id : chestIds) AddChests(gameData, id);
    }
    static void RemoveChests(PlayerGameDataTO& gameData, const std::vector<std::string>& chestIds);
    static int GetUnreadUnclaimedMailCount(const protobuf::Table<protobuf::Str, MailboxMailInfo>& mails);

    // ---- Time
    static int64_t GetTimeBetweenFreeEnergyAwardedMS(const GameConfig& config);
    static int64_t GetNextFreeEnergyTime(const PlayerGameDataTO& gameData, const GameConfig& config);
    static bool PlayerHasPeaceShield(const PlayerInfoTO& player, int64_t nowMs) {
        return nowMs < player.peaceShieldEndTime;
    }
    static bool PlayerHasPeaceShield(const PlayerCoreTO& core, int64_t nowMs) {
        return nowMs < core.peaceShieldEndTime;
    }
    // What has gathered in whole periods of that time, but no more than is missing.
    static int64_t FreeAward(int64_t elapsedMs, int32_t minutesPerPeriod, int32_t amountPerPeriod, int64_t missing);

    // ---- Payments and adverts
    static bool IsPayUser(const PlayerTO& player, const GameConfig& config, bool byCountry);
    static bool ShouldShowAdPool(const PlayerTO& player, const GameConfig& config);
    static int GetNumberOfLandsBeforeShowingInterstitial(const PlayerCoreTO& core, const GameConfig& config);
    static bool DoesPlayerHaveAdWatchProductsAvailableWithCurrency(const PlayerTO& player, const GameConfig& config,
                                                                   int64_t nowMs, CurrencyType type);
    // Whether a player who has run out of energy for the first time is offered a gift.
    static bool IsFirstTimeOutOfEnergyGiftDue(const PlayerTO& player, const GameConfig& config);

    // ---- Others
    static int GetStatAmount(StatType type, const PlayerTO& player) {
        return GetStatAmount(type, player.coreInfo->stats);
    }
    static int GetStatAmount(StatType type, const protobuf::Table<protobuf::Str, StatCount>& counters);
    static bool IsGameStateBase(const PlayerGameDataTO& gameData) { return gameData.gameState == GameState::Base; }
    static const LandGridColorsSetTemplate* GetSelectedColorSet(const PlayerCoreTO& core, const GameConfig& config);
    static const LandGridColorsSetTemplate* GetDefaultColorSet(const PlayerCoreTO& core, const GameConfig& config);

    // ---- What the player has seen since the program started
    bool duplicateLogin = false;  // another device was logged in; the main screen tells it
    bool hasSeenTribeMarketYet = false;
    bool hasSeenFruitLottoAskNotif = false, hasSeenChristmasAskNotif = false, hasSeenJigsawAskNotif = false;
    int64_t playerLoginTime = 0;  // by the server's clock
    void MarkDuplicateLogin(bool isDuplicate) { duplicateLogin = isDuplicate; }
    void SetPlayerLoginTime(int64_t timeMs) { playerLoginTime = timeMs; }
    int64_t GetPlayerLoginTime() const { return playerLoginTime; }
    bool MetaGameRequestNotificationPresent(const std::string& eventId) const {
        return !metaGameRequestNotificationsSeen.contains(eventId);
    }
    void RemoveMetaGameRequestNotification(const std::string& eventId) {
        metaGameRequestNotificationsSeen.insert(eventId);
    }
    void AddMetaGameRequestNotification(const std::string& eventId) { metaGameRequestNotificationsSeen.erase(eventId); }

private:
    std::set<std::string> metaGameRequestNotificationsSeen;
};
