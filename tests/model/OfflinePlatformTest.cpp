// The board game of platforms, as the offline server rolls it.
#include "schema/event_games.h"
#include "schema/event_requests.h"
#include "schema/progress.h"
#include "tests/model/OfflineAnswers.h"

namespace {

class OfflinePlatforms : public OfflineAnswers {
protected:
    OfflinePlatforms()
        : OfflineAnswers(
              R"({"metaGames": [{"@PlatformMetaGameTemplate": {"id": "ice", "associatedCurrency": "Snow", "totalPlatformAmount": 10, "finalBossHealth": 3,
              "schedule": {"availableDaysOfWeek": [1, 2, 3, 4, 5]},
              "boardStepResultWeights": [{"weight": 1, "amount": 4}], "attackResultWeights": [{"weight": 1, "amount": 2}],
              "passPlatformRewards": [{"level": 4, "rewardkeys": ["fish"]}, {"level": 10, "rewardkeys": ["fish"]}], "finalBossReward": {"rewardkeys": ["whale"]}}}],
              "rewardMatrix": [{"rewardIdAndLandOrder": "fish-1", "currencyTemplateId": "Standard", "amount": 5},
                               {"rewardIdAndLandOrder": "whale-1", "currencyTemplateId": "Standard", "amount": 100}]})",
              R"({"coreInfo": {"timeStartMetaGames": 1, "landProgress": {"landNumber": 5}}, "gameData": {}, "social": {}})") {
    }
};

TEST_F(OfflinePlatforms, EachPaysOnceUpToTheBoss) {
    struct Turn {
        int level;
        size_t rewards;
        const char* balances;
    };
    const Turn turns[] = {{4, 1, "Standard 5"},
                          {8, 0, "Standard 5"},
                          {10, 1, "Standard 10"},
                          {12, 0, "Standard 10"},
                          {-1, 0, "Standard 110"}};
    for (const Turn& turn : turns) {
        const auto answer = Ask<RespPlayPlatformMetaGame, ReqPlayPlatformMetaGame>(
            GameRequestType::PlayPlatformMetaGame, R"({"metaGameId": "ice"})");
        EXPECT_EQ(answer->metaGameProgress->lastClaimedLevel, turn.level);
        EXPECT_EQ(answer->rewardPlatforms.size(), turn.rewards) << turn.level;
        EXPECT_EQ(Balances(), turn.balances) << turn.level;
    }
    const auto refusal = [this](const char* request) {
        return Ask<RespPlayPlatformMetaGame, ReqPlayPlatformMetaGame>(GameRequestType::PlayPlatformMetaGame, request)
            ->status;
    };
    EXPECT_EQ(refusal(R"({"metaGameId": "ice"})"), PlayPlatformMetaGameStatus::NoGameInProgress);
    EXPECT_EQ(refusal(R"({"metaGameId": "none"})"), PlayPlatformMetaGameStatus::MetaGameNotAvailable);
    EXPECT_EQ(Balances(), "Standard 110");
}

}  // namespace
