// What the player has bought of one bundle, and how long it is offered.
#pragma once

#include "codec/Containers.h"
#include "codec/Descriptor.h"
#include "schema/forward/config.h"
#include "schema/forward/player.h"
#include "schema/forward/progress.h"
#include "schema/forward/shop.h"

namespace tallowbay::gamemodel {

class BundleInfoTO : public protobuf::Message {
public:
    // The purchases were made in an earlier run of its schedule: their count begins anew.
    bool ShouldResetPurchases(const BundleProduct& bundle, int64_t nowMs) const;

#include "schema/BundleInfoTO.fields.inc"
};

}  // namespace tallowbay::gamemodel

BundleInfoTO& BundleInfoOf(PlayerGameDataTO& gameData, const protobuf::Str& iapId);  // a new one when there is none

// Counts a purchase and adds its chests, which wait to be opened. The caller changes the balances.
void RecordBundlePurchase(PlayerTO& player, const BundleProduct& bundle, const GameConfig& config, int64_t timeMs);
