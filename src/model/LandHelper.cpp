#include "model/LandHelper.h"

#include <cmath>

#include "engine/core/Contains.h"
#include "engine/device/Log.h"
#include "model/CurrencyHelper.h"
#include "model/EventNotes.h"
#include "model/MetaGameService.h"
#include "model/PetRules.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerProfileService.h"
#include "model/PlayerService.h"
#include "model/VideoClaims.h"
#include "schema/ads.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/events.h"
#include "schema/land_requests.h"
#include "schema/lands.h"
#include "schema/progress.h"
#include "schema/rewards.h"

int32_t LandHelper::GetLandFeatureNumber(const protobuf::MessageList<LandFeatureTemplate>& landFeatures,
                                         std::string_view landFeatureId) {
    for (size_t i = 0; i < landFeatures.size(); ++i) {
        if (landFeatures[i].id == landFeatureId) return static_cast<int32_t>(i);
    }
    return 0;
}

// Both shares are in percent. Players see round prices: two digits, the rest dropped.
int64_t LandHelper::GetLandFeaturePurchaseCost(const GameConfig& config, const LandTemplate& land, int32_t levelNumber,
                                               std::string_view landFeatureId) {
    const auto& levelShares = config.root->buildingCostPhaseDistribution;
    const BuildingCostDistribution* shares = config.GetBuildingCostDistributionById(land.buildingCostDistributionId);
    if (levelShares.empty() || !shares) {
        Log::Write(Log::Error, "land " + std::to_string(land.order) + " has no shares of its building cost");
        return 1'000'000'000'000'000;  // rather unaffordable than free
    }
    const size_t level = static_cast<size_t>(levelNumber);
    const int64_t levelShare = levelShares[level < levelShares.size() ? level : 0];
    const int64_t share = shares->GetCostDistributionForFeature(GetLandFeatureNumber(land.landFeatures, landFeatureId));
    const int64_t cost = levelShare * share * (land.totalBuildingCost / 10000);
    return static_cast<int64_t>(PlayerCurrencyService::TruncateToSignificantDigits(static_cast<double>(cost), 2));
}

int64_t LandHelper::GetLandFeatureFixCost(const GameConfig& config, PlayerTO& player, int64_t nowMs,
                                          const LandTemplate& land, int32_t levelNumber, std::string_view landFeatureId,
                                          FixDiscounts discounts) {
    const int64_t purchaseCost = GetLandFeaturePurchaseCost(config, land, levelNumber, landFeatureId);
    return GetLandFeatureFixCost(config, player, nowMs, purchaseCost, discounts);
}
// Each discount is taken from what the one before has left, in whole coins.
int64_t LandHelper::GetLandFeatureFixCost(const GameConfig& config, PlayerTO& player, int64_t nowMs,
                                          int64_t purchaseCost, FixDiscounts discounts) {
    int64_t cost = config.root->discountRateForFixCost * (purchaseCost / 100);
    if (discounts.pets) {
        for (const PetTO& pet : player.coreInfo->activePets) {
            const PetTemplate* known = config.GetPetById(pet.petId);
            if (!known || !PetRules::DoesPetHaveEnoughManaAfterRefresh(pet.petId, player, config, nowMs)) continue;
            const PetLevelMatrix* level = config.GetPetLevelMatrix(pet.petId, pet.level);
            const auto* helps = dynamic_cast<const FixPetTemplate*>(known);
            if (!helps || !level) continue;
            cost = cost * (100 - PetRules::GetCurrentLevelStat(helps->percentageDecreaseOfFixCosts, *level)) / 100;
        }
    }
    if (discounts.advert && HasFixDiscount(player)) cost = cost * config.root->fixPercentageCostAfterWatchingAd / 100;
    return cost;
}

bool LandHelper::HasFixDiscount(const PlayerTO& player) {
    return PlayerCurrencyService().HasEnoughCurrency(*player.coreInfo, CurrencyType::FixDiscount, 1);
}
bool LandHelper::IsFixDiscountAdAvailable(PlayerTO& player, const GameConfig& config, int64_t nowMs) {
    if (HasFixDiscount(player) || PlayerService::IsPayUser(player, config, true)) return false;
    const CurrencyAdReward* reward = config.GetCurrencyAdRewardById(config.root->fixDiscountAdRewardId);
    if (!reward) return false;
    const CurrencyAdRewardInfo& claims = player.gameData->adRewardsInfo.Ensure(reward->id, &CurrencyAdRewardInfo::id);
    return VideoClaims::IsOver(*reward, claims, nowMs);
}

std::string LandHelper::GetCheapestAvailableUpgradeID(const LandProgressTO& progress, const GameConfig& config) {
    const LandTemplate* land = config.GetLandById(progress.landNumber);
    if (!land) return {};
    const LandFeatureTemplate* cheapest = nullptr;
    int64_t lowestCost = 0;
    for (const LandFeatureTemplate& feature : land->landFeatures) {
        const auto* built = PlayerProfileService::GetLandFeatureProgress(progress, feature.featureOrder);
        const int32_t nextLevel = built ? built->levelNumber + 1 : 0;
        if (!feature.GetLandFeatureLevel(nextLevel)) continue;
        const int64_t cost = GetLandFeaturePurchaseCost(config, *land, nextLevel, feature.id);
        if (cheapest && cost >= lowestCost) continue;
        cheapest = &feature;
        lowestCost = cost;
    }
    return cheapest ? cheapest->id.str() : std::string();
}
int32_t LandHelper::NumberOfSteps(const LandTemplate& land) {
    size_t steps = 0;
    for (const LandFeatureTemplate& feature : land.landFeatures) steps += feature.levels.size();
    return static_cast<int32_t>(steps);
}
bool LandHelper::IsAllBuilt(const PlayerCoreTO& core, const GameConfig& config) {
    const LandTemplate* land = config.GetLandById(core.landProgress->landNumber);
    return land && !config.GetNextLandTemplate(land->order) &&
           core.landProgress->NumberOfCompletedUpgrades() >= NumberOfSteps(*land);
}
bool LandHelper::IsLandFeatureFullyUpgraded(const LandFeatureProgressTO& progress, const LandTemplate& land) {
    const LandFeatureTemplate* feature = land.GetLandFeatureByOrder(progress.featureOrderNumber);
    return feature && progress.levelNumber >= static_cast<int32_t>(feature->levels.size()) - 1;
}
bool LandHelper::IsLandFeatureBuiltToFirstLevel(const LandFeatureProgressTO& progress) {
    return progress.levelNumber >= 0;
}

bool LandHelper::ShouldInitTravelPassStartTime(const PlayerTO& player, const GameConfig& config,
                                               int32_t nextLandLevel) {
    const auto* pass = dynamic_cast<const TravelPassMetaGameTemplate*>(config.GetMetaGameById("TravelPass"));
    return player.coreInfo->timeStartTravelPass < 1 && pass && pass->requiredLand == nextLandLevel;
}

std::vector<const MoveLandIdleMetaGameTemplate*> LandHelper::EventsThatPayForLeaving(const PlayerTO& player,
                                                                                     const GameConfig& config,
                                                                                     int64_t nowMs) {
    const PlayerCoreTO& core = *player.coreInfo;
    auto events = MetaGameService::GetAllMetaGamesOfType<MoveLandIdleMetaGameTemplate>(config);
    std::erase_if(events, [&](const MoveLandIdleMetaGameTemplate* event) {
        const MetaGameProgress* progress = core.metaGameProgress.Find(event->id);
        const bool ranThen =
            progress && NoteOf(*progress, kCompletedLandNote).longValue == core.landProgress->landNumber;
        return !ranThen && !MetaGameService::IsInProgress(player, config, *event, nowMs);
    });
    return events;
}
CurrencyList LandHelper::RewardsForLeaving(const LandTemplate& land, const GameConfig& config,
                                           const std::vector<const MoveLandIdleMetaGameTemplate*>& events) {
    CurrencyList rewards;
    for (const CurrencyAmount& reward : land.rewardsForReachingLand) rewards.Add(reward.Clone());
    for (const auto* event : events) {
        for (CurrencyAmount& reward : rewards) {
            reward.amount = reward.amount * event->percentageIncreaseToMoveLandRewards / 100;
        }
    }
    rewards.Add(protobuf::Make<CurrencyAmount>(CurrencyHelper::CurrencyTemplateId(CurrencyType::Stars),
                                               config.root->starRewards->amountOfStarsGainedOnMoveLand));
    return rewards;
}
void LandHelper::NoteIfCompleted(PlayerTO& player, const GameConfig& config, int64_t nowMs) {
    const int32_t land = player.coreInfo->landProgress->landNumber;
    if (!PlayerService::IsLandCompleted(land, *player.coreInfo, config)) return;
    for (const auto* event :
         MetaGameService::GetInProgressMetaGamesOfType<MoveLandIdleMetaGameTemplate>(player, config, nowMs)) {
        NoteOf(MetaGameService::GetMetaGameProgress(player, *event, config, nowMs), kCompletedLandNote).longValue =
            land;
    }
}

void LandHelper::BeginWhatIsDue(PlayerTO& player, const LandTemplate& land, const GameConfig& config, int64_t nowMs) {
    if (ShouldInitTravelPassStartTime(player, config, land.order)) player.coreInfo->timeStartTravelPass = nowMs;
    int64_t& spinsGather = player.gameData->lastClaimedFreeSlotSpins;
    if (spinsGather == 0) spinsGather = nowMs;
}
void LandHelper::Arrive(PlayerTO& player, const LandTemplate& land, const RespMoveLand& brought,
                        const GameConfig& config, int64_t nowMs) {
    PlayerCoreTO& core = *player.coreInfo;
    PlayerCurrencyService().TopUpCurrency(core, brought.rewards);
    core.landProgress->landNumber = land.order;  // landId is the server's own
    core.landProgress->featureProgress.clear();
    for (const auto& pet : brought.gainedPets) {
        player.gameData->inactivePets.Put(pet, PetRules::CreatePetTO(pet, config, nowMs));
    }
    if (!brought.rewardChest.empty()) PlayerService::AddChests(*player.gameData, brought.rewardChest);
}

Shared<RespMoveLand> LandHelper::BroughtBySkippedLands(const LandTemplate& land, const PlayerTO& player,
                                                       const GameConfig& config) {
    Shared<RespMoveLand> brought = protobuf::Make<RespMoveLand>();
    for (const PetTemplate* pet : config.GetSortedPets()) {
        const bool isNew = pet->landNumberUnlock <= land.order && !PetRules::GetPlayerPet(pet->petId, player);
        if (isNew) brought->gainedPets.push_back(pet->petId);
    }
    return brought;
}

const LandTemplate* LandHelper::GetFirstLandWithSpritesheet(std::string_view spritesheetName,
                                                            const GameConfig& config) {
    for (const LandTemplate& land : config.lands) {
        const auto& more = land.additionalSpritesheets;
        if (land.spritesheet == spritesheetName || Contains(more, spritesheetName)) {
            return &land;
        }
    }
    return nullptr;
}

float LandHelper::GetScaleAtLandYPosition(float normalizedYPosition) {
    return std::lerp(1.0f, 0.4f, std::clamp(normalizedYPosition / 0.9f, 0.0f, 1.0f));
}
float LandHelper::GetZDepthAtScreenPosition(float landFeatureYCoordinate, float landHeight) {
    return std::lerp(80.0f, 100.0f, std::clamp(landFeatureYCoordinate / landHeight, 0.0f, 1.0f));
}
