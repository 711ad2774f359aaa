// What the offline server draws for a scratch card.
#include <set>

#include "schema/event_requests.h"
#include "schema/land_progress.h"
#include "tests/model/OfflineAnswers.h"

namespace {

struct ScratchCardTest : OfflineAnswers {
    ScratchCardTest()
        : OfflineAnswers(
              R"({"metaGames": [{"@ScratchCardMetaGameTemplate": {"id": "Scratch", "numberOfwinningNumbers": 3,
                "numberOfPrizes": 4, "prizeMultiplierForAllMatched": 2, "potentialCards": [{"cardRewardsId": "card"}]}}],
            "scratchCardRewardMatrix": [{"cardRewardsIdAndLandOrder": "card-2", "rewardKeys": ["a", "b", "c", "d"]}],
            "rewardMatrix": [{"rewardIdAndLandOrder": "a-1", "currencyTemplateId": "Coins", "amount": 1},
                {"rewardIdAndLandOrder": "b-1", "currencyTemplateId": "Coins", "amount": 10},
                {"rewardIdAndLandOrder": "c-1", "currencyTemplateId": "Coins", "amount": 100},
                {"rewardIdAndLandOrder": "d-1", "currencyTemplateId": "Coins", "amount": 1000}]})",
              R"({"coreInfo": {"landProgress": {"landNumber": 5}}, "gameData": {}, "social": {}})") {}
    Shared<RespPlayScratchCard> Draw(const char* event = "Scratch") {
        ReqPlayScratchCard request;
        request.scratchCardMetaGameId = event;
        return Ask<RespPlayScratchCard>(GameRequestType::PlayScratchCard, request);
    }
};

TEST_F(ScratchCardTest, WhatMatchesIsPaidAndAllTogetherTwice) {
    constexpr int kCards = 500;
    std::map<size_t, int> seen;
    std::set<int64_t> paidAlone;
    for (int i = 0; i < kCards; ++i) {
        const Shared<const RespPlayScratchCard> card = Draw();
        ASSERT_EQ(card->matchingNumbers.size(), 3u);
        ASSERT_EQ(card->potentialRewards.size(), 4u);
        int64_t shown = 0, paid = 0;
        size_t matched = 0;
        for (const ScratchCardReward& field : card->potentialRewards) {
            const auto& winning = card->matchingNumbers;
            if (std::find(winning.begin(), winning.end(), field.matchingNumber) == winning.end()) continue;
            shown += field.rewardAmount->amount;
            ++matched;
        }
        for (const CurrencyAmount& reward : card->rewards) paid += reward.amount;
        EXPECT_EQ(paid, matched == 3 ? 2 * shown : shown);
        ++seen[matched];
        if (matched == 1) paidAlone.insert(paid);
    }
    EXPECT_EQ(seen.size(), 4u);  // from none to all
    EXPECT_NEAR(seen[0], kCards * .45, kCards * .08);
    EXPECT_LT(seen[3], kCards * .05);
    EXPECT_EQ(paidAlone, (std::set<int64_t>{1, 10, 100, 1000})) << "each of them can be won";
}

TEST_F(ScratchCardTest, ThereIsNoneForOtherEventsAndOnEarlierLands) {
    EXPECT_EQ(Draw("Other")->status, ScratchCardStatus::InvalidMetaGame);
    player->coreInfo->landProgress->landNumber = 1;
    EXPECT_EQ(Draw()->status, ScratchCardStatus::InvalidMetaGame);
}

}  // namespace
