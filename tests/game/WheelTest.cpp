#include <gtest/gtest.h>

#include "codec/Codec.h"
#include "game/slot/Wheel.h"

TEST(WheelTest, LargePrizesLieBetweenSmallOnes) {
    std::vector<Shared<WheelReward>> prizes;
    std::vector<const WheelReward*> unsorted;
    for (const int64_t amount : {100, 500, 200, 1000, 50, 300, 20, 700}) {
        prizes.push_back(protobuf::Make<WheelReward>());
        prizes.back()->currencyAmount = amount;
        unsorted.push_back(prizes.back().get());
    }
    std::vector<int64_t> segments;
    for (const WheelReward* prize : Wheel::SortWheelRewardsWithBigAndSmallRepeatition(unsorted)) {
        segments.push_back(prize->currencyAmount);
    }
    EXPECT_EQ(segments, (std::vector<int64_t>{1000, 20, 700, 50, 500, 100, 300, 200}));
}
