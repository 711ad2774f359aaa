#include "model/PlayerService.h"

#include <cmath>

#include "codec/Codec.h"
#include "engine/core/Contains.h"
#include "engine/core/Milliseconds.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerHelper.h"
#include "model/PlayerProfileService.h"
#include "model/VideoClaims.h"
#include "schema/ads.h"
#include "schema/board.h"
#include "schema/chests.h"
#include "schema/config.h"
#include "schema/config_types.h"
#include "schema/control.h"
#include "schema/currency_types.h"
#include "schema/friends.h"
#include "schema/items.h"
#include "schema/land_progress.h"
#include "schema/lands.h"
#include "schema/progress.h"
#include "schema/tribe.h"

// ---- Names and pictures

uint32_t PlayerService::NumberOf(std::string_view playerId) {
    const int32_t hash = protobuf::TextHash(playerId);
    return hash < 0 ? 0u - static_cast<uint32_t>(hash) : static_cast<uint32_t>(hash);
}

std::string PlayerService::GetPlayerProfileIconName(std::string_view iconName, const GameConfig& config,
                                                    std::string_view playerId) {
    const auto& known = config.root->playerProfileSpriteNames;
    if (known.empty()) return {};
    if (!iconName.empty() && Contains(known, iconName)) {
        return std::string(iconName);
    }
    return known[NumberOf(playerId) % known.size()].str();
}

Shared<PlayerInfoTO> PlayerService::CreatePlayerInfo(const PlayerTO& player) {
    const PlayerCoreTO& core = *player.coreInfo;
    Shared<PlayerInfoTO> info = protobuf::Make<PlayerInfoTO>();
    info->playerId = player.playerId;
    info->playerName = core.playerName;
    info->playerIcon = core.playerIcon;
    info->facebookPicUrl = core.facebookPicUrl;
    info->linkedFacebookId = core.linkedFacebookId;
    info->timeLinkedFacebook = core.timeLinkedFacebook;
    info->oneSignalId = core.oneSignalId;
    info->lastActiveTime = core.lastActiveTime;
    info->currencies = core.currencies;  // the same table
    const PlayerTribeInfo& membership = *core.playerTribeInfo;
    const TribeTO* tribe = player.tribeInfos.Find(membership.tribeId);
    const bool isKnown = tribe && tribe->tribeBasicInfo;  // not only what the server has noted of it
    info->tribeIcon = isKnown ? tribe->tribeBasicInfo->tribeIcon : membership.tribeIcon;
    info->tribeName = isKnown ? tribe->tribeBasicInfo->tribeName : membership.tribeName;
    return info;
}
Shared<PlayerInfoTO> PlayerService::CreatePlayerInfoWithCloneCurrency(const PlayerTO& player,
                                                                      std::string_view currencyId) {
    Shared<PlayerInfoTO> info = CreatePlayerInfo(player);
    info->currencies = {};
    if (const CurrencyAmount* balance = player.coreInfo->currencies.Find(currencyId)) {
        info->currencies.Put(currencyId, balance->Clone());
    }
    return info;
}

// ---- Lands

int PlayerService::GetCurrentFeatureLevelNumber(const LandFeatureTemplate& feature,
                                                const Shared<LandProgressTO>& progress) {
    const LandFeatureProgressTO* built = PlayerProfileService::GetLandFeatureProgress(*progress, feature.featureOrder);
    return built ? built->levelNumber : -1;
}
int PlayerService::GetCurrentFeatureLevelNumber(const LandFeatureTemplate& feature,
                                                const MetaGameProgress* specialLand) {
    if (!specialLand) return -1;
    const auto& built = specialLand->roundsProgress;
    return Contains(built, feature.featureOrder) ? 0 : -1;
}

bool PlayerService::IsLandFeatureCompleted(const LandFeatureProgressTO* progress, const LandFeatureTemplate* feature) {
    return progress && feature && !progress->destroyed &&
           progress->levelNumber >= static_cast<int32_t>(feature->levels.size()) - 1;
}
bool PlayerService::IsLandCompleted(int landNumber, const LandProgressTO& progress, const GameConfig& config) {
    const LandTemplate* land = config.GetLandById(progress.landNumber);
    if (!land) return false;
    if (landNumber != progress.landNumber) return landNumber < land->order;
    return std::ranges::all_of(land->landFeatures, [&](const LandFeatureTemplate& feature) {
        return IsLandFeatureCompleted(PlayerProfileService::GetLandFeatureProgress(progress, feature.featureOrder),
                                      &feature);
    });
}
bool PlayerService::IsLandCompleted(int landNumber, const PlayerCoreTO& core, const GameConfig& config) {
    return IsLandCompleted(landNumber, *core.landProgress, config);
}
bool PlayerService::IsLandReached(int landNumber, const PlayerCoreTO& core, const GameConfig& config) {
    return landNumber == core.landProgress->landNumber || IsLandCompleted(landNumber, core, config);
}
bool PlayerService::IsPlayerOnFinalLevel(const PlayerCoreTO& core, const GameConfig& config) {
    return !config.lands.Contains(core.landProgress->landNumber + 1);
}
bool PlayerService::IsSpecialLandCompleted(const MetaGameProgress& progress) {
    return progress.lastClaimedLevel >= static_cast<int32_t>(progress.roundsProgress.size());
}
bool PlayerService::DoesPlayerLandHaveDestroyedFeatures(const PlayerCoreTO& core) {
    const auto& features = core.landProgress->featureProgress;
    return std::ranges::any_of(features, [](const auto& feature) { return feature.destroyed; });
}
bool PlayerService::ShouldPlayerStartOnMap(const PlayerTO& player, const GameConfig& config) {
    return HasCompletedInitialTutorial(player, config) && player.coreInfo->landProgress->landNumber > 1;
}

// ---- Tutorials

bool PlayerService::HasCompletedInitialTutorial(const PlayerTO& player, const GameConfig& config) {
    return player.gameData->completedTutorialStage >= config.root->newPlayerConfig->finalInitialTutorialStageNumber;
}
bool PlayerService::HasCompletedTutorialFlag(const PlayerGameDataTO& gameData, std::string_view flag) {
    const auto& completed = gameData.completedTutorialFlags;
    return Contains(completed, flag);
}

// ---- The merge board's items

namespace {
template <class Test>
std::vector<Shared<MergeItemTO>> ItemsThat(const PlayerGameDataTO& gameData, Test test) {
    std::vector<Shared<MergeItemTO>> found;
    for (size_t i = 0; i < gameData.mergeItems.size(); ++i) {
        if (test(gameData.mergeItems[i])) found.push_back(gameData.mergeItems.At(i));
    }
    return found;
}
bool IsOf(const MergeItemTO& item, std::string_view groupIdAndLevel) {
    const std::string_view group = item.groupId;
    return groupIdAndLevel.size() > group.size() && groupIdAndLevel.starts_with(group) &&
           groupIdAndLevel[group.size()] == '-' &&
           groupIdAndLevel.substr(group.size() + 1) == std::to_string(item.level);
}
bool IsOpen(const MergeItemTO& item) {
    return item.mergeItemStatus == MergeItemStatus::Open;
}
}  // namespace

bool PlayerService::DoesPlayerHaveOpenMergeItems(const PlayerGameDataTO& gameData, std::vector<std::string> itemIds) {
    for (const MergeItemTO& item : gameData.mergeItems) {
        if (itemIds.empty()) return true;
        if (!IsOpen(item)) continue;
        const auto wanted = std::ranges::find_if(itemIds, [&](const std::string& id) { return IsOf(item, id); });
        if (wanted != itemIds.end()) itemIds.erase(wanted);
    }
    return itemIds.empty();
}
std::vector<Shared<MergeItemTO>> PlayerService::GetAllMergeItemsWithID(const PlayerGameDataTO& gameData,
                                                                       std::string_view groupIdAndLevel) {
    return ItemsThat(gameData, [&](const MergeItemTO& item) { return IsOf(item, groupIdAndLevel); });
}
std::vector<Shared<MergeItemTO>> PlayerService::GetAllOpenMergeItemsWithID(const PlayerGameDataTO& gameData,
                                                                           std::string_view groupIdAndLevel) {
    return ItemsThat(gameData, [&](const MergeItemTO& item) { return IsOpen(item) && IsOf(item, groupIdAndLevel); });
}
std::vector<Shared<MergeItemTO>> PlayerService::GetAllOpenMergeItemsInGroup(const PlayerGameDataTO& gameData,
                                                                            std::string_view groupId) {
    return ItemsThat(gameData, [&](const MergeItemTO& item) { return IsOpen(item) && item.groupId == groupId; });
}
Shared<MergeItemTO> PlayerService::GetMergeItemWithID(const PlayerGameDataTO& gameData,
                                                      std::string_view groupIdAndLevel, MergeItemStatus status) {
    for (size_t i = 0; i < gameData.mergeItems.size(); ++i) {
        const MergeItemTO& item = gameData.mergeItems[i];
        if (item.mergeItemStatus == status && IsOf(item, groupIdAndLevel)) return gameData.mergeItems.At(i);
    }
    return {};
}
Shared<MergeItemTO> PlayerService::GetOpenMergeItemWithID(const PlayerGameDataTO& gameData,
                                                          std::string_view groupIdAndLevel) {
    return GetMergeItemWithID(gameData, groupIdAndLevel, MergeItemStatus::Open);
}
bool PlayerService::DoesPlayerHaveEmptyInventorySlots(const PlayerGameDataTO& gameData) {
    return static_cast<int32_t>(gameData.inventoryMergeItems.size()) < gameData.inventorySlotAmount;
}

// ---- Chests and mail

std::vector<std::string> PlayerService::CollateUnclaimedChests(const PlayerGameDataTO& gameData,
                                                               const GameConfig& config) {
    std::vector<std::string> chests;
    for (const RewardChestInfo& owned : gameData.rewardChests) {
        if (!config.GetChestById(owned.chestId)) continue;
        for (int i = 0; i < owned.numberOfFreeOpenings; ++i) chests.emplace_back(owned.chestId);
    }
    return chests;
}
void PlayerService::AddChests(PlayerGameDataTO& gameData, const protobuf::Str& chestId, int32_t amount) {
    gameData.rewardChests.Ensure(chestId, &RewardChestInfo::chestId).numberOfFreeOpenings += amount;
}
void PlayerService::RemoveChests(PlayerGameDataTO& gameData, const std::vector<std::string>& chestIds) {
    for (const std::string& id : chestIds) {
        RewardChestInfo* owned = gameData.rewardChests.Find(id);
        if (owned && owned->numberOfFreeOpenings > 0) --owned->numberOfFreeOpenings;
    }
}
int PlayerService::GetUnreadUnclaimedMailCount(const protobuf::Table<protobuf::Str, MailboxMailInfo>& mails) {
    return static_cast<int>(
        std::ranges::count_if(mails, [](const MailboxMailInfo& mail) { return mail.unread || mail.unclaimed; }));
}

// ---- Time

int64_t PlayerService::GetTimeBetweenFreeEnergyAwardedMS(const GameConfig& config) {
    return config.root->freeEnergiesConfig->minutesBetweenFreeEnergiesRewarded * MinuteMS;
}
int64_t PlayerService::GetNextFreeEnergyTime(const PlayerGameDataTO& gameData, const GameConfig& config) {
    return gameData.lastClaimedFreeEnergies + GetTimeBetweenFreeEnergyAwardedMS(config);
}

int64_t PlayerService::FreeAward(int64_t elapsedMs, int32_t minutesPerPeriod, int32_t amountPerPeriod,
                                 int64_t missing) {
    const int64_t periodMs = minutesPerPeriod * MinuteMS;
    const int64_t periods = periodMs > 0 ? elapsedMs / periodMs : 0;
    return std::clamp(periods * amountPerPeriod, int64_t{0}, std::max(missing, int64_t{0}));
}

// ---- Payments and adverts

bool PlayerService::IsPayUser(const PlayerTO& player, const GameConfig& config, bool byCountry) {
    const double spentUSD = player.stats->totalUSDSpent;
    if (byCountry) {
        const auto& conditions = config.root->adsRemoveConditions;
        const AdsRemoveCondition* condition = conditions.Find(protobuf::NameOf(player.gameData->countryCode));
        if (!condition) condition = conditions.Find("GLOBAL");
        if (condition) return std::nearbyint(spentUSD * 100) > static_cast<double>(condition->minSpentUSDCents);
    }
    return spentUSD > 0;
}
// The setting hides the pool from everybody, whoever has paid.
bool PlayerService::ShouldShowAdPool(const PlayerTO& player, const GameConfig& config) {
    return !config.root->adsPoolConfig->disableAdsPoolForPaidUser && !IsPayUser(player, config, true);
}

int PlayerService::GetNumberOfLandsBeforeShowingInterstitial(const PlayerCoreTO& core, const GameConfig& config) {
    const RootConfig& root = *config.root;
    const bool isTested =
        core.abTestGroupNo != root.abTestConfig->controlGroupNo &&  // all are 0 without groups
        config.IsABTestActive(AbTestType::LandsToCompleteBeforeShowingInterstitialAds, core.abTestGroupNo);
    return isTested ? root.abTestLandsToCompleteBeforeShowingInterstitialAds
                    : root.landsToCompleteBeforeShowingInterstitialAds;
}

bool PlayerService::DoesPlayerHaveAdWatchProductsAvailableWithCurrency(const PlayerTO& player, const GameConfig& config,
                                                                       int64_t nowMs, CurrencyType type) {
    const bool hasPaid = IsPayUser(player, config, true);
    const auto& products = config.adsWatchingProducts;
    return std::ranges::any_of(products, [&](const AdsWatchingProduct& product) {
        if (product.currencyType != type || (product.disableForPaidUser && hasPaid)) return false;
        const CurrencyAdReward* reward = config.GetCurrencyAdRewardById(product.currencyAdRewardId);
        return reward && !VideoClaims::WhatLocks(player, *reward, nowMs);
    });
}

bool PlayerService::IsFirstTimeOutOfEnergyGiftDue(const PlayerTO& player, const GameConfig& config) {
    const RootConfig& root = *config.root;
    return player.coreInfo->landProgress->landNumber <= root.maxOutOfEnergiesGiftLandNumber &&
           !player.stats->firstTimeEmptyEnergyRewardClaimed && !player.stats->fbClaimed &&
           !root.firstTimeEmptyEnergyReward.empty();
}

// ---- Others

int PlayerService::GetStatAmount(StatType type, const protobuf::Table<protobuf::Str, StatCount>& counters) {
    const StatCount* counter = counters.Find(protobuf::NameOf(type));
    return counter ? counter->count : 0;
}

const LandGridColorsSetTemplate* PlayerService::GetSelectedColorSet(const PlayerCoreTO& core,
                                                                    const GameConfig& config) {
    const LandGridColorsSetTemplate* chosen = config.landGridColorsSetTemplates.Find(core.landGridColorsSetId);
    const bool isUnlocked = chosen && PlayerHelper::HasPlayerReachedLevel(core, chosen->unlockLevel);
    return isUnlocked ? chosen : GetDefaultColorSet(core, config);
}
const LandGridColorsSetTemplate* PlayerService::GetDefaultColorSet(const PlayerCoreTO& core, const GameConfig& config) {
    const LandGridColorsSetTemplate* last = nullptr;
    for (const LandGridColorsSetTemplate* set : config.GetSortedGridColorSetTemplates()) {
        if (PlayerHelper::HasPlayerReachedLevel(core, set->unlockLevel)) last = set;
    }
    return last;
}
