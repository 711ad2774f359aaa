// Building on the current land and repairing it.
#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "game/lands/BuildPopup.h"
#include "game/lands/FixOfferPopup.h"
#include "model/AuditedCurrencies.h"
#include "model/Enact.h"
#include "model/GameLogicHandler.h"
#include "model/LandHelper.h"
#include "model/MergeItemService.h"
#include "model/MetaGameService.h"
#include "model/PetService.h"
#include "model/PlayerProfileService.h"
#include "model/PlayerService.h"
#include "net/AuditChange.h"
#include "net/GameRpcService.h"
#include "schema/board.h"
#include "schema/board_audits.h"
#include "schema/config.h"
#include "schema/events.h"
#include "schema/lands.h"
#include "schema/pets.h"
#include "schema/progress.h"
#include "schema/rewards.h"

using protobuf::Make;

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
    return LandHelper::GetLandFeatureFixCost(context.Config(), *context.player, *context.petService, *building.land,
                                             building.Level(), building.feature->id, discounts);
}

CurrencyList Coins(int64_t amount) {
    CurrencyList coins;
    coins.Add(Make<CurrencyAmount>(std::string_view(CurrencyId(CurrencyType::Standard)), amount));
    return coins;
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
        if (fixPet && pet.mana >= fixPet->manaCostPerUsage) able.push_back(pet.petId.str());
    }
    return able;
}

}  // namespace

void GameLogicHandler::UpgradeFeature(const LandFeatureTemplate& feature, const BuildCallbacks& callbacks) {
    const int32_t landNumber = globalContext.player->coreInfo->landProgress->landNumber;
    if (FindBuilding(globalContext, landNumber, feature.featureOrder).IsDestroyed()) {
        return OfferCheaperFix(feature, callbacks);
    }
    const auto [status, landCompleted] = UpgradeLand(landNumber, feature.featureOrder);
    if (status == UpgradeLandResultStatus::NotEnoughCurrency) callbacks.onFailedWithNotEnoughCurrency();
    if (status != UpgradeLandResultStatus::NoError) return;
    globalContext.analyticsHelper->LogBuild(feature.featureOrder, false, landCompleted);
    callbacks.onUpgraded(feature.id.str(), landCompleted);
}

// For a video, when the player may watch one now. Who declines repairs at once.
void GameLogicHandler::OfferCheaperFix(const LandFeatureTemplate& feature, const BuildCallbacks& callbacks) {
    const GameConfig& config = globalContext.Config();
    const CurrencyAdReward* advert = config.GetCurrencyAdRewardById(config.root->fixDiscountAdRewardId);
    const bool isOffered =
        advert && LandHelper::IsFixDiscountAdAvailable(*globalContext.player, *globalContext.serverTime, config);
    if (!isOffered) return FixLandFeature(feature, callbacks);
    const Building building =
        FindBuilding(globalContext, globalContext.player->coreInfo->landProgress->landNumber, feature.featureOrder);
    const auto fix = [this, land = config.lands.Get(building.land->order), order = feature.featureOrder, callbacks] {
        FixLandFeature(*land->GetLandFeatureByOrder(order), callbacks);
    };
    globalContext.rootUI->OpenAbove<FixOfferPopup>(*advert, PriceOfRepair(globalContext, building, {.pets = true}),
                                                   Action(&globalContext, fix), callbacks.onFixOfferAdWatched);
}

UpgradeLandResult GameLogicHandler::UpgradeLand(int32_t landNumber, int32_t landFeatureOrder) {
    const Building building = FindBuilding(globalContext, landNumber, landFeatureOrder);
    if (!building.feature) return {UpgradeLandResultStatus::LandFeatureNotFound};
    if (building.IsDestroyed()) return {UpgradeLandResultStatus::LandFeatureDestroyed};
    if (building.IsAtLastLevel()) return {UpgradeLandResultStatus::AlreadyFullyUpgraded};
    const PlayerCurrencyService& balances = *globalContext.playerCurrencyService;
    PlayerCoreTO& core = *globalContext.player->coreInfo;
    const int64_t price = PriceOfNextLevel(globalContext, building);
    if (!balances.HasEnoughCurrency(core, CurrencyType::Standard, price)) {
        return {UpgradeLandResultStatus::NotEnoughCurrency};
    }

    const GameConfig& config = globalContext.Config();
    const AuditedCurrencies currencies(core.currencies);
    balances.ConsumeCurrency(core.currencies, CurrencyType::Standard, price);
    globalContext.analyticsHelper->LogSpendCurrency("Build", Coins(price));
    const int32_t stars = std::as_const(config.root)->starRewards->amountOfStarsGainedOnLandFeatureUpgrade;
    balances.TopUpCurrency(core, CurrencyType::Stars, stars);
    globalContext.analyticsHelper->LogStarLevelUp(stars);
    const auto change = std::make_shared<UpgradeLandFeatureAuditChange>();
    currencies.Tell(change->audit);

    change->audit.landNumber = landNumber;
    change->audit.landFeatureNumber = landFeatureOrder;
    change->audit.levelBefore = building.Level();
    change->audit.levelAfter = building.Level() + 1;
    const MergeItemService::UncoveredItems uncovered = globalContext.mergeItemService->UncoverItemsByStars();
    change->audit.affectedMergeItemsBefore = uncovered.before;
    change->audit.affectedMergeItemsAfter = uncovered.after;
    Enact(globalContext, change);
    globalContext.mergeItemService->onItemsUncovered(uncovered);
    globalContext.analyticsHelper->SurveyCheckShowButton(false, true);
    return {UpgradeLandResultStatus::NoError, IsLandCompleted(globalContext)};
}

FixLandFeatureResult GameLogicHandler::FixLandFeature(int32_t landNumber, int32_t landFeatureOrder, bool useDiscount) {
    const Building building = FindBuilding(globalContext, landNumber, landFeatureOrder);
    if (!building.progress) return {FixLandFeatureResultStatus::LandFeatureNotFound};
    if (!building.IsDestroyed()) return {FixLandFeatureResultStatus::NotDestroyed};
    const PlayerCurrencyService& balances = *globalContext.playerCurrencyService;
    PlayerCoreTO& core = *globalContext.player->coreInfo;
    const bool isUsingDiscount = useDiscount && LandHelper::HasFixDiscount(*globalContext.player);
    const int64_t price = PriceOfRepair(globalContext, building, {.pets = true, .advert = isUsingDiscount});
    if (!balances.HasEnoughCurrency(core, CurrencyType::Standard, price)) {
        return {FixLandFeatureResultStatus::NotEnoughCurrency};
    }

    const AuditedCurrencies currencies(core.currencies);
    balances.ConsumeCurrency(core.currencies, CurrencyType::Standard, price);
    globalContext.analyticsHelper->LogSpendCurrency("FixLand", Coins(price),
                                                    "landNumber " + std::to_string(landNumber));
    if (isUsingDiscount) balances.ConsumeCurrency(core.currencies, CurrencyType::FixDiscount, 1);
    const auto change = std::make_shared<FixLandFeatureAuditChange>();
    currencies.Tell(change->audit);

    FixLandFeatureResult result{FixLandFeatureResultStatus::NoError};
    result.usedPets = FixPets(globalContext);
    change->audit.landFeatureNumber = landFeatureOrder;
    change->audit.isUsingDiscount = isUsingDiscount;
    change->audit.petsUsed.assign(result.usedPets.begin(), result.usedPets.end());
    Enact(globalContext, change);

    for (const std::string& pet : result.usedPets) globalContext.petService->TryLevelUpPet(pet);  // an audit each
    result.landCompleted = IsLandCompleted(globalContext);
    return result;
}

void GameLogicHandler::FixLandFeature(const LandFeatureTemplate& feature, const BuildCallbacks& callbacks) {
    const int32_t landNumber = globalContext.player->coreInfo->landProgress->landNumber;
    const FixLandFeatureResult result = FixLandFeature(landNumber, feature.featureOrder, true);
    if (result.status == FixLandFeatureResultStatus::NotEnoughCurrency) callbacks.onFailedWithNotEnoughCurrency();
    if (result.status != FixLandFeatureResultStatus::NoError) return;
    globalContext.analyticsHelper->LogBuild(feature.featureOrder, true, result.landCompleted);
    callbacks.onFixed(feature.id.str(), result);
}

// ---- What the player could pay now

BuildPrice GameLogicHandler::PriceOfNextStep(const LandFeatureTemplate& feature) const {
    const int32_t landNumber = std::as_const(*globalContext.player).coreInfo->landProgress->landNumber;
    const Building building = FindBuilding(globalContext, landNumber, feature.featureOrder);
    if (!building.feature) return {};
    if (building.IsDestroyed()) {
        return {PriceOfRepair(globalContext, building, {.pets = true, .advert = true}),
                PriceOfRepair(globalContext, building, {})};
    }
    const int64_t price = building.IsAtLastLevel() ? 0 : PriceOfNextLevel(globalContext, building);
    return {price, price};
}

// A discount in hand does not count: the sign would go out with it.
bool GameLogicHandler::EnoughCoinsToUpgradeLandFeature(int32_t landFeatureOrder) const {
    const PlayerCoreTO& core = *std::as_const(*globalContext.player).coreInfo;
    const Building building = FindBuilding(globalContext, core.landProgress->landNumber, landFeatureOrder);
    if (!building.feature || (!building.IsDestroyed() && building.IsAtLastLevel())) return false;
    const int64_t price = building.IsDestroyed() ? PriceOfRepair(globalContext, building, {.pets = true})
                                                 : PriceOfNextLevel(globalContext, building);
    return globalContext.playerCurrencyService->HasEnoughCurrency(core, CurrencyType::Standard, price);
}
int GameLogicHandler::NumLandUpgradesPlayerCanAfford() const {
    const PlayerCoreTO& core = *std::as_const(*globalContext.player).coreInfo;
    const LandTemplate* land = globalContext.Config().GetLandById(core.landProgress->landNumber);
    if (!land) return 0;
    return static_cast<int>(std::count_if(
        land->landFeatures.begin(), land->landFeatures.end(),
        [&](const LandFeatureTemplate& feature) { return EnoughCoinsToUpgradeLandFeature(feature.featureOrder); }));
}
int GameLogicHandler::NumSpecialLandUpgradesPlayerCanAfford(const SpecialLandMetaGameTemplate& specialLand) const {
    const PlayerCoreTO& core = *std::as_const(*globalContext.player).coreInfo;
    const MetaGameProgress* progress = core.metaGameProgress.Find(specialLand.id);
    const auto isBuilt = [&](int32_t level) {
        return progress && std::find(progress->roundsProgress.begin(), progress->roundsProgress.end(), level) !=
                               progress->roundsProgress.end();
    };
    return static_cast<int>(
        std::count_if(specialLand.buildRewards.begin(), specialLand.buildRewards.end(), [&](const auto& feature) {
            return !isBuilt(feature.level) && globalContext.playerCurrencyService->HasEnoughCurrency(
                                                  core, PlayerCurrencyService::CombineCurrencyLists(feature.cost, {}));
        }));
}

void GameLogicHandler::UpdatePlayerMergeItems() {
    MergeItemService& board = *globalContext.mergeItemService;
    board.onItemsUncovered(board.UncoverItemsByStars());
}
