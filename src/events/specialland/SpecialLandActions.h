// Building on the land of an event. Each building is bought once, for the event's currency, and pays at once; the last
// one brings what the whole land is worth, too.
//
//     const BoughtFeature bought = BuildSpecialLandFeature(context, event, feature.featureOrder);
//     if (bought.status == BoughtFeature::NoError) ShowRewards(bought.rewards);
#pragma once

#include "model/PlayerCurrencyService.h"
#include "schema/forward/events.h"

class GlobalContext;

struct BoughtFeature {
    enum Status { NoError, LandFeatureNotFound, AlreadyBuilt, NotEnoughCurrency, EventIsOver } status = NoError;
    CurrencyList rewards = {};  // each currency once; the balances have them
};
BoughtFeature BuildSpecialLandFeature(GlobalContext& context, const SpecialLandMetaGameTemplate& event,
                                      int32_t landFeatureOrder);
