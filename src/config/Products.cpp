#include <cctype>
#include <compare>

#include "config/ByLand.h"
#include "schema/config.h"
#include "schema/shop.h"

namespace tallowbay::gameconfig::iap {

// The land comes first, unlike in the keys of the other tables.
static std::string RewardId(const protobuf::Str& productId, bool dependsOnLand, int32_t landNumber) {
    return dependsOnLand ? std::to_string(landNumber) + "-" + productId.str() : productId.str();
}

std::string IAPProduct::GetProductRewardId(int32_t landNumber) const {
    return RewardId(iapId, rewardDynamicByLandOrder, landNumber);
}
int64_t IAPProduct::GetRewardAmount(int32_t landNumber, const GameConfig& config) const {
    const ProductRewardAmount* reward = config.productRewardMatrix.Find(GetProductRewardId(landNumber));
    return reward ? reward->amount : 0;
}

std::string InGameProduct::GetProductRewardId(int32_t landNumber) const {
    return RewardId(id, rewardDynamicByLandOrder, landNumber);
}
const ProductRewardAmount* InGameProduct::GetReward(int32_t landNumber, const GameConfig& config) const {
    const auto find = [&](int32_t land) { return config.productRewardMatrix.Find(GetProductRewardId(land)); };
    if (landNumber < 1) return nullptr;
    return rewardDynamicByLandOrder ? ByLand(landNumber, find) : find(landNumber);
}
int64_t InGameProduct::GetRewardAmount(int32_t landNumber, const GameConfig& config) const {
    const ProductRewardAmount* reward = GetReward(landNumber, config);
    return reward ? reward->amount : 0;
}

int InGameProduct::CompareTo(const InGameProduct* other) const {
    if (!other) return 1;
    const auto sign = [](auto order) { return order < 0 ? -1 : order > 0 ? 1 : 0; };
    if (sortOrder != other->sortOrder) return sign(sortOrder <=> other->sortOrder);
    if (currencyType != other->currencyType) return sign(currencyType <=> other->currencyType);
    // As people sort words: capitals count only between ids that are else the same.
    const std::string_view mine = id, theirs = other->id;
    const auto words = std::lexicographical_compare_three_way(
        mine.begin(), mine.end(), theirs.begin(), theirs.end(),
        [](unsigned char a, unsigned char b) { return std::tolower(a) <=> std::tolower(b); });
    return words != 0 ? sign(words) : sign(mine.compare(theirs));
}

}  // namespace tallowbay::gameconfig::iap
