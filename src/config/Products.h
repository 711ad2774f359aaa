// What the shop sells. How much of its currency a product gives stands in the table `productRewardMatrix`, for some
// products on each land anew.
#pragma once

#include <string>

#include "codec/Containers.h"
#include "codec/Descriptor.h"
#include "schema/forward/config.h"
#include "schema/forward/shop.h"

namespace tallowbay::gameconfig::iap {

class IAPProduct : public protobuf::Message {
public:
    std::string GetProductRewardId(int32_t landNumber) const;
    int64_t GetRewardAmount(int32_t landNumber, const GameConfig& config) const;  // 0 without a row for just this land

#include "schema/IAPProduct.fields.inc"
};

class InGameProduct : public protobuf::Message {
public:
    std::string GetProductRewardId(int32_t landNumber) const;
    // The row of this land or else of the nearest below it; null when there is none, then it cannot be sold.
    const ProductRewardAmount* GetReward(int32_t landNumber, const GameConfig& config) const;
    int64_t GetRewardAmount(int32_t landNumber, const GameConfig& config) const;  // of one unit; 0 without a row
    int CompareTo(const InGameProduct* other) const;                              // in the order of the shop

#include "schema/InGameProduct.fields.inc"
};

class BundleProduct : public protobuf::Message {
public:
    bool HasTimeLimit() const { return schedule && bundleTimeLimitMins > 0; }  // and with it a countdown
    std::string GetPopupPrefabName() const { return popupPrefabName.empty() ? "BundlePopup" : popupPrefabName.str(); }

#include "schema/BundleProduct.fields.inc"
};

}  // namespace tallowbay::gameconfig::iap
