#include "game/lands/BuildingActions.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "engine/core/Contains.h"
#include "game/board/items/MergeItemService.h"
#include "game/lands/BuildPopup.h"
#include "game/lands/FixOfferPopup.h"
#include "game/pets/PetService.h"
#include "model/LandHelper.h"
#include "model/MetaGameService.h"
#include "model/PlayerProfileService.h"
#include "model/PlayerService.h"
#include "net/AuditChange.h"
#include "net/AuditedCurrencies.h"
#include "net/Enact.h"
#include "schema/board_audits.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/events.h"
#include "schema/lands.h"
#include "schema/pets.h"
#include "schema/progress.h"
#include "schema/rewards.h"
#include "shop/AdService.h"

namespace {

// A building of the player's land as it stands now.
struct Building {
    const LandTemplate* land = nullptr;
    const LandFeatureTemplate* feature = nullptr;     // null: the land has none of that number
    const LandFeatureProgressTO* progress = nullptr;  // null: nobody has begun it
    int Level() const { return progress ? progress->levelNumber : -1; }
    bool IsDestroyed() const { return progress && progress->destroyed; }
    bool IsAtLastLevel() const { return Level() >= static_cast<int>(feature->levels.size()) - 1; }
};
Building FindBuilding(const GlobalContext& context, int32_t landNumber, int32_t landFeatureOrder) {
    const Shared<PlayerCoreTO>& core = context.player->coreInfo;
    const Shared<LandProgressTO>& progress = core->landProgress;
    Building found;
    if (!progress || progress->landNumber != landNumber) return found;
    found.land = context.Config().GetLandById(landNumber);
    if (found.land) found.feature = found.land->GetLandFeatureByOrder(landFeatureOrder);
    if (found.feature) found.progress = PlayerProfileService::GetLandFeatureProgress(*progress, landFeatureOrder);
    return found;
}

int64_t PriceOfNextLevel(const GlobalContext& context, const Building& building) {
    return LandHelper::GetLandFeaturePurchaseCost(context.Config(), *building.land, building.Level() + 1,
                                                  building.feature->id);
}
int64_t PriceOfRepair(GlobalContext& context, const Building& building, FixDiscounts discounts) {
    return LandHelper::GetLandFeatureFixCost(context.Config(), *context.player, context.serverTime->NowMs(),
                                             *building.land, building.Level(), building.feature->id, discounts);
}

bool IsLandCompleted(const GlobalContext& context) {
    const PlayerCoreTO& core = *context.player->coreInfo;
    return PlayerService::IsLandCompleted(core.landProgress->landNumber, core, context.Config());
}

// The repair pets that have lowered the price.
std::vector<std::string> FixPets(const GlobalContext& context) {
    std::vector<std::string> able;
    for (const PetTO& pet : context.player->coreInfo->activePets) {
        const auto* fixPet = dynamic_cast<const FixPetTemplate*>(context.Config().GetPetById(pet.petId));
        if (fixPet && pet.mana >= fixPet->manaCostPerUsage) able.emplace_back(pet.petId);
    }
    return able;
}

}  // namespace

// Offers the repair for less, after a video, if the player may watch one now. Who declines repairs at once for the full
// price.
static void OfferCheaperFix(GlobalContext& context, const LandFeatureTemplate& feature,
                            const BuildCallbacks& callbacks) {
    const GameConfig& config = context.Config();
    const CurrencyAdReward* advert = config.GetCurrencyAdRewardById(config.root->fixDiscountAdRewardId);
    const bool isOffered = advert && !context.adService->HadNoVideo() &&
                           LandHelper::IsFixDiscountAdAvailable(*context.player, config, context.serverTime->NowMs());
    if (!isOffered) return BuildingActions::FixLandFeature(context, feature, callbacks);
    const Building building = FindBuilding(context, context.LandNumber(), feature.featureOrder);
    const auto fix = [&context, land = config.lands.Get(building.land->order), order = feature.featureOrder,
                      callbacks] {
        BuildingActions::FixLandFeature(context, *land->GetLandFeatureByOrder(order), callbacks);
    };
    context.rootUI->OpenAbove<FixOfferPopup>(*advert, PriceOfRepair(context, building, {.pets = true}),
                                             Action(&context, fix), callbacks.onFixOfferAdWatched);
}

void BuildingActions::UpgradeFeature(GlobalContext& context, const LandFeatureTemplate& feature,
                                     const BuildCallbacks& callbacks) {
    const int32_t landNumber = context.LandNumber();
    if (FindBuilding(context, landNumber, feature.featureOrder).IsDestroyed()) {
        return OfferCheaperFix(context, feature, callbacks);
    }
    const UpgradeLandResult result = UpgradeLand(context, landNumber, feature.featureOrder);
    if (result.status == UpgradeLandResultStatus::NotEnoughCurrency) callbacks.onFailedWithNotEnoughCurrency();
    if (result.status != UpgradeLandResultStatus::NoError) return;
    context.analyticsHelper->LogBuild(feature.featureOrder, false, result.landCompleted);
    callbacks.onUpgraded(feature.id.str(), result);
}

// Other lands pay when the player moves on. Nobody moves on from the last one, so it pays with its last step.
static CurrencyList PrizesOfLastLand(const GlobalContext& context, const LandTemplate& land) {
    const PlayerTO& player = *context.player;
    const GameConfig& config = context.Config();
    const int32_t steps = player.coreInfo->landProgress->NumberOfCompletedUpgrades() + 1;
    if (config.GetNextLandTemplate(land.order) || steps < LandHelper::NumberOfSteps(land)) return {};
    return LandHelper::RewardsForLeaving(
        land, config, LandHelper::EventsThatPayForLeaving(player, config, context.serverTime->NowMs()));
}

UpgradeLandResult BuildingActions::UpgradeLand(GlobalContext& context, int32_t landNumber, int32_t landFeatureOrder) {
    const Building building = FindBuilding(context, landNumber, landFeatureOrder);
    if (!building.feature) return {UpgradeLandResultStatus::LandFeatureNotFound};
    if (building.IsDestroyed()) return {UpgradeLandResultStatus::LandFeatureDestroyed};
    if (building.IsAtLastLevel()) return {UpgradeLandResultStatus::AlreadyFullyUpgraded};
    const PlayerCurrencyService& balances = *context.playerCurrencyService;
    PlayerCoreTO& core = *context.player->coreInfo;
    const int64_t price = PriceOfNextLevel(context, building);
    if (!balances.HasEnoughCurrency(core, CurrencyType::Standard, price)) {
        return {UpgradeLandResultStatus::NotEnoughCurrency};
    }

    const GameConfig& config = context.Config();
    const AuditedCurrencies currencies(core.currencies);
    balances.ConsumeCurrency(core.currencies, CurrencyType::Standard, price);
    context.analyticsHelper->LogSpendCurrency("Build", ListOf(CurrencyType::Standard, price));
    const int32_t stars = std::as_const(config.root)->starRewards->amountOfStarsGainedOnLandFeatureUpgrade;
    balances.TopUpCurrency(core, CurrencyType::Stars, stars);
    context.analyticsHelper->LogStarLevelUp(stars);
    const CurrencyList prizes = PrizesOfLastLand(context, *building.land);
    balances.TopUpCurrency(core, prizes);
    if (!prizes.empty()) context.analyticsHelper->LogGainCurrency("LastLand", prizes);
    const auto change = std::make_shared<UpgradeLandFeatureAuditChange>();
    change->audit.landNumber = landNumber;
    change->audit.landFeatureNumber = landFeatureOrder;
    change->audit.levelBefore = building.Level();
    change->audit.levelAfter = building.Level() + 1;
    const MergeItemService::UncoveredItems uncovered = context.mergeItemService->UncoverItemsByStars();
    change->audit.affectedMergeItemsBefore = uncovered.before;
    change->audit.affectedMergeItemsAfter = uncovered.after;
    Enact(context, change, currencies);
    context.mergeItemService->onItemsUncovered(uncovered);
    context.analyticsHelper->SurveyCheckShowButton(false, true);
    return {UpgradeLandResultStatus::NoError, IsLandCompleted(context), prizes};
}

FixLandFeatureResult BuildingActions::FixLandFeature(GlobalContext& context, int32_t landNumber,
                                                     int32_t landFeatureOrder, bool useDiscount) {
    const Building building = FindBuilding(context, landNumber, landFeatureOrder);
    if (!building.progress) return {FixLandFeatureResultStatus::LandFeatureNotFound};
    if (!building.IsDestroyed()) return {FixLandFeatureResultStatus::NotDestroyed};
    const PlayerCurrencyService& balances = *context.playerCurrencyService;
    PlayerCoreTO& core = *context.player->coreInfo;
    const bool isUsingDiscount = useDiscount && LandHelper::HasFixDiscount(*context.player);
    const int64_t price = PriceOfRepair(context, building, {.pets = true, .advert = isUsingDiscount});
    if (!balances.HasEnoughCurrency(core, CurrencyType::Standard, price)) {
        return {FixLandFeatureResultStatus::NotEnoughCurrency};
    }

    const AuditedCurrencies currencies(core.currencies);
    balances.ConsumeCurrency(core.currencies, CurrencyType::Standard, price);
    context.analyticsHelper->LogSpendCurrency("FixLand", ListOf(CurrencyType::Standard, price),
                                              "landNumber " + std::to_string(landNumber));
    if (isUsingDiscount) balances.ConsumeCurrency(core.currencies, CurrencyType::FixDiscount, 1);
    FixLandFeatureResult result{FixLandFeatureResultStatus::NoError};
    result.usedPets = FixPets(context);
    const auto change = std::make_shared<FixLandFeatureAuditChange>();
    change->audit.landFeatureNumber = landFeatureOrder;
    change->audit.isUsingDiscount = isUsingDiscount;
    change->audit.petsUsed.assign(result.usedPets.begin(), result.usedPets.end());
    Enact(context, change, currencies);

    for (const std::string& pet : result.usedPets) context.petService->TryLevelUpPet(pet);  // each sends an audit
    result.landCompleted = IsLandCompleted(context);
    return result;
}

void BuildingActions::FixLandFeature(GlobalContext& context, const LandFeatureTemplate& feature,
                                     const BuildCallbacks& callbacks) {
    const int32_t landNumber = context.LandNumber();
    const FixLandFeatureResult result = FixLandFeature(context, landNumber, feature.featureOrder, true);
    if (result.status == FixLandFeatureResultStatus::NotEnoughCurrency) callbacks.onFailedWithNotEnoughCurrency();
    if (result.status != FixLandFeatureResultStatus::NoError) return;
    context.analyticsHelper->LogBuild(feature.featureOrder, true, result.landCompleted);
    callbacks.onFixed(feature.id.str(), result);
}

// ---- What the player could pay now

BuildPrice BuildingActions::PriceOfNextStep(GlobalContext& context, const LandFeatureTemplate& feature) {
    const PlayerCoreTO& core = *context.Player().coreInfo;
    const Building building = FindBuilding(context, core.landProgress->landNumber, feature.featureOrder);
    if (!building.feature) return {};
    BuildPrice price;
    if (building.IsDestroyed()) {
        price.amount = PriceOfRepair(context, building, {.pets = true, .advert = true});
        price.undiscounted = PriceOfRepair(context, building, {});
    } else if (!building.IsAtLastLevel()) {
        price.amount = price.undiscounted = PriceOfNextLevel(context, building);
    }
    price.isAffordable = context.playerCurrencyService->HasEnoughCurrency(core, CurrencyType::Standard, price.amount);
    return price;
}

// A discount from an advert does not count: the badge would disappear with it.
bool BuildingActions::EnoughCoinsToUpgradeLandFeature(GlobalContext& context, int32_t landFeatureOrder) {
    const PlayerCoreTO& core = *context.Player().coreInfo;
    const Building building = FindBuilding(context, core.landProgress->landNumber, landFeatureOrder);
    if (!building.feature || (!building.IsDestroyed() && building.IsAtLastLevel())) return false;
    const int64_t price =
        building.IsDestroyed() ? PriceOfRepair(context, building, {.pets = true}) : PriceOfNextLevel(context, building);
    return context.playerCurrencyService->HasEnoughCurrency(core, CurrencyType::Standard, price);
}
int BuildingActions::NumLandUpgradesPlayerCanAfford(GlobalContext& context) {
    const PlayerCoreTO& core = *context.Player().coreInfo;
    const LandTemplate* land = context.Config().GetLandById(core.landProgress->landNumber);
    if (!land) return 0;
    return static_cast<int>(
        std::count_if(land->landFeatures.begin(), land->landFeatures.end(), [&](const LandFeatureTemplate& feature) {
            return EnoughCoinsToUpgradeLandFeature(context, feature.featureOrder);
        }));
}
int BuildingActions::NumSpecialLandUpgradesPlayerCanAfford(const GlobalContext& context,
                                                           const SpecialLandMetaGameTemplate& specialLand) {
    const PlayerCoreTO& core = *context.Player().coreInfo;
    const MetaGameProgress* progress = core.metaGameProgress.Find(specialLand.id);
    const auto isBuilt = [&](int32_t level) { return progress && Contains(progress->roundsProgress, level); };
    return static_cast<int>(
        std::count_if(specialLand.buildRewards.begin(), specialLand.buildRewards.end(), [&](const auto& feature) {
            return !isBuilt(feature.level) && context.playerCurrencyService->HasEnoughCurrency(
                                                  core, PlayerCurrencyService::CombineCurrencyLists(feature.cost, {}));
        }));
}

void BuildingActions::UpdatePlayerMergeItems(GlobalContext& context) {
    MergeItemService& board = *context.mergeItemService;
    const MergeItemService::UncoveredItems uncovered = board.UncoverItemsByStars();
    board.RegisterUncovered(uncovered);
    board.onItemsUncovered(uncovered);
}
