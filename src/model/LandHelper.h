// What building and repairing cost, and how far a feature has come. All prices are in coins.
//
// A feature's levels count from 0; -1 is not built yet. Building is priced by the level it leads to, repairing by the
// one that stands there.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "codec/Containers.h"
#include "config/CurrencyList.h"
#include "schema/forward/config.h"
#include "schema/forward/events.h"
#include "schema/forward/land_progress.h"
#include "schema/forward/land_requests.h"
#include "schema/forward/lands.h"
#include "schema/forward/player.h"

// What makes a repair cheaper.
struct FixDiscounts {
    bool pets = false;    // active ones that help with it and have enough mana
    bool advert = false;  // the token for a watched one, when the player has it
};

class LandHelper {
public:
    static int32_t GetLandFeatureNumber(const protobuf::MessageList<LandFeatureTemplate>& landFeatures,
                                        std::string_view landFeatureId);  // its place in the list
    static int64_t GetLandFeaturePurchaseCost(const GameConfig& config, const LandTemplate& land, int32_t levelNumber,
                                              std::string_view landFeatureId);
    static int64_t GetLandFeatureFixCost(const GameConfig& config, PlayerTO& player, int64_t nowMs,
                                         const LandTemplate& land, int32_t levelNumber, std::string_view landFeatureId,
                                         FixDiscounts discounts);
    static int64_t GetLandFeatureFixCost(const GameConfig& config, PlayerTO& player, int64_t nowMs,
                                         int64_t purchaseCost, FixDiscounts discounts);

    static bool HasFixDiscount(const PlayerTO& player);  // a token for a watched advert
    static bool IsFixDiscountAdAvailable(PlayerTO& player, const GameConfig& config, int64_t nowMs);

    // The feature whose next level costs least, of equals the first; empty: nothing is left to build.
    static std::string GetCheapestAvailableUpgradeID(const LandProgressTO& progress, const GameConfig& config);
    static int32_t NumberOfSteps(const LandTemplate& land);                      // to build all of it
    static bool IsAllBuilt(const PlayerCoreTO& core, const GameConfig& config);  // on all lands: only repairs are left
    static bool IsLandFeatureFullyUpgraded(const LandFeatureProgressTO& progress, const LandTemplate& land);
    static bool IsLandFeatureBuiltToFirstLevel(const LandFeatureProgressTO& progress);

    static bool ShouldInitTravelPassStartTime(const PlayerTO& player, const GameConfig& config, int32_t nextLandLevel);
    // Some events pay more for leaving a land: while they run, and afterwards for one that was completed by then.
    static std::vector<const MoveLandIdleMetaGameTemplate*> EventsThatPayForLeaving(const PlayerTO& player,
                                                                                    const GameConfig& config,
                                                                                    int64_t nowMs);
    // With what these events add to it.
    static CurrencyList RewardsForLeaving(const LandTemplate& land, const GameConfig& config,
                                          const std::vector<const MoveLandIdleMetaGameTemplate*>& events);
    static void NoteIfCompleted(PlayerTO& player, const GameConfig& config, int64_t nowMs);
    // On the way to a land, whatever comes of it: the season pass starts there, or free spins begin to gather.
    static void BeginWhatIsDue(PlayerTO& player, const LandTemplate& land, const GameConfig& config, int64_t nowMs);
    // The server has agreed: the player has left a complete land for this one.
    static void Arrive(PlayerTO& player, const LandTemplate& land, const RespMoveLand& brought,
                       const GameConfig& config, int64_t nowMs);

    // For developers, who skip lands: the player gets the pets that were to be met on the way.
    static Shared<RespMoveLand> BroughtBySkippedLands(const LandTemplate& land, const PlayerTO& player,
                                                      const GameConfig& config);

    static const LandTemplate* GetFirstLandWithSpritesheet(std::string_view spritesheetName, const GameConfig& config);
    // Things further up the picture of a land are further away: smaller, and deeper.
    static float GetScaleAtLandYPosition(float normalizedYPosition);
    static float GetZDepthAtScreenPosition(float landFeatureYCoordinate, float landHeight);
};
