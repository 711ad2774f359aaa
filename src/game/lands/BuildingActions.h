// Building on the player's land and repairing it, for coins. Each step brings stars, and with them covered items of the
// merge board come free.
//
//     switch (BuildingActions::UpgradeLand(context, landNumber, feature.featureOrder).status) { ... }
#pragma once

#include <string>
#include <vector>

#include "config/CurrencyList.h"
#include "engine/core/Callback.h"
#include "schema/forward/events.h"
#include "schema/forward/lands.h"

class GlobalContext;

enum class UpgradeLandResultStatus {
    NoError,
    NotEnoughCurrency,
    LandFeatureNotFound,
    AlreadyFullyUpgraded,
    LandFeatureDestroyed,
};
struct UpgradeLandResult {
    UpgradeLandResultStatus status;
    bool landCompleted = false;
    CurrencyList prizes = {};  // for the last land of all, with its last step
};

enum class FixLandFeatureResultStatus { NoError, NotEnoughCurrency, LandFeatureNotFound, NotDestroyed };
struct FixLandFeatureResult {
    FixLandFeatureResultStatus status;
    bool landCompleted = false;
    std::vector<std::string> usedPets = {};  // their ids
};

// What a build button does about the outcome. Other outcomes need no answer: they mean that the button was out of date.
struct BuildCallbacks {
    Callback<const std::string& /*featureId*/, const UpgradeLandResult&> onUpgraded;
    Callback<const std::string& /*featureId*/, const FixLandFeatureResult&> onFixed;
    Action onFailedWithNotEnoughCurrency;
    Action onFixOfferAdWatched = {};  // the next repair costs less now
};

// Of a building's next level, or of its repair.
struct BuildPrice {
    int64_t amount = 0;        // coins
    int64_t undiscounted = 0;  // the price without the help of pets or a token
    bool isAffordable = false;
};

namespace BuildingActions {

void UpgradeFeature(GlobalContext& context, const LandFeatureTemplate& feature,
                    const BuildCallbacks& callbacks);  // or repairs it
[[nodiscard]] UpgradeLandResult UpgradeLand(GlobalContext& context, int32_t landNumber, int32_t landFeatureOrder);
[[nodiscard]] FixLandFeatureResult FixLandFeature(GlobalContext& context, int32_t landNumber, int32_t landFeatureOrder,
                                                  bool useDiscount);
void FixLandFeature(GlobalContext& context, const LandFeatureTemplate& feature, const BuildCallbacks& callbacks);
BuildPrice PriceOfNextStep(GlobalContext& context, const LandFeatureTemplate& feature);
bool EnoughCoinsToUpgradeLandFeature(GlobalContext& context, int32_t landFeatureOrder);  // or to repair it
int NumLandUpgradesPlayerCanAfford(GlobalContext& context);  // each by itself, not one after the other
int NumSpecialLandUpgradesPlayerCanAfford(const GlobalContext& context, const SpecialLandMetaGameTemplate& specialLand);
void UpdatePlayerMergeItems(GlobalContext& context);  // after other gains of stars: they free items on the board

}  // namespace BuildingActions
