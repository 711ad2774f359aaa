// Limits of rules that are numbers only: one below, exactly there, one above.
#include <gtest/gtest.h>

#include "config/GameConfig.h"
#include "model/AdPool.h"
#include "model/TribeHelp.h"
#include "model/TribeHelper.h"
#include "schema/config.h"
#include "schema/model_types.h"
#include "schema/tribe.h"
#include "schema/tribes.h"

TEST(Limits, ATribesLevelIsReachedWithItsLastPoint) {
    TribeConfig rules;
    for (const auto& [level, points] : {std::pair(1, 0), {2, 100}, {3, 250}}) {
        TribeLevel& added = rules.tribeLevels.Add();
        added.level = level;
        added.totalXpsToLevelUp = points;
    }
    const struct {
        int64_t points, level;
    } cases[] = {{0, 1}, {99, 1}, {100, 2}, {101, 2}, {249, 2}, {250, 3}, {9999, 3}};
    for (const auto& [points, level] : cases) EXPECT_EQ(TribeHelper::LevelOf(rules, points), level) << points;
}

TEST(Limits, ALandHasItsOwnVideosFromTheFirstDayOn) {
    GameConfig config;
    for (const int32_t land : {1, 9}) {
        auto row = protobuf::Make<AdPoolIdsMatrix>();
        row->landOrder = land;
        row->adPoolIds.push_back("land" + std::to_string(land));
        config.root.Ensure().adPoolIdsMatrix.Put(land, row);
    }
    PlayerGameDataTO gameData;
    for (const auto& [land, videos] : {std::pair(8, "land1"), {9, "land9"}, {10, "land9"}}) {
        gameData.adsInfo.Ensure().landNumberToday = land;
        EXPECT_EQ(RewardHelper::GetAdPoolIds(config, gameData)[0], videos) << land;
    }
}

TEST(Limits, ACallForHelpEndsWithItsTime) {
    TribeChatTO request;
    request.tribeChatType = TribeChatType::CardRequest;
    request.expirationTime = 1000;
    for (const int64_t now : {999, 1000, 1001}) {
        EXPECT_EQ(IsRequestOver(request, PlayerTO(), GameConfig(), now), now >= 1000) << now;
    }
}
