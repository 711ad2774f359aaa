// The offline server's answers about tickets and the fruit machine.
#include "schema/mini_game_requests.h"
#include "schema/mini_games.h"
#include "schema/model_types.h"
#include "tests/model/OfflineAnswers.h"

namespace {

struct MysteryBoxTest : OfflineAnswers {
    MysteryBoxTest()
        : OfflineAnswers(R"({"itemLevels": [{"groupIdAndLevel": "box-1", "itemType": "GainTicket", "usable": true},
                               {"groupIdAndLevel": "egg-1", "itemType": "GainTicket"}],
            "miniGames": [{"@FruitMachineMiniGameTemplate": {"id": "FruitMachine", "adsToReplayCooldownHours": 24,
                "costToReplay": {"currencyTemplateId": "Gems", "amount": 10},
                "prizeWeights": [{"prizeId": "none", "position": 4}, {"prizeId": "coins", "weight": 100, "position": 5}]}}],
            "miniGamePrizes": [{"id": "coins", "rewardKeys": ["a"], "rewardChests": ["wood"]}],
            "rewardMatrix": [{"rewardIdAndLandOrder": "a-1", "currencyTemplateId": "Coins", "amount": 7}]})",
                         R"({"social": {}, "coreInfo": {"landProgress": {"landNumber": 5},
                               "currencies": [{"currencyTemplateId": "Gems", "amount": 15}]},
                           "gameData": {"mergeItems": [{"groupId": "box", "level": 1, "position": {"x": 1, "y": 1}},
                               {"groupId": "egg", "level": 1, "position": {"x": 2, "y": 1}},
                               {"groupId": "box", "level": 1, "position": {"x": 3, "y": 1}}]}})") {
        isClientsRecord = false;
    }
    RedeemMiniGameTicketStatus Redeem(int x) {
        const std::string request = R"({"itemPosition": {"x": )" + std::to_string(x) + R"(, "y": 1}})";
        return Ask<RespRedeemMiniGameTicket, ReqRedeemMiniGameTicket>(GameRequestType::RedeemMiniGameTicket, request)
            ->status;
    }
    PlayMiniGameStatus Play(bool afterVideo = false) {
        ReqPlayMiniGame request;
        request.miniGameId = "FruitMachine";
        request.hasWatchedAd = afterVideo;
        return Ask<RespPlayMiniGame>(GameRequestType::PlayMiniGame, request)->status;
    }
    ClaimMiniGameRewardStatus Claim() {
        ReqClaimMiniGameReward request;
        request.miniGameId = "FruitMachine";
        return Ask<RespClaimMiniGameReward>(GameRequestType::ClaimMiniGameReward, request)->status;
    }
};

TEST_F(MysteryBoxTest, ATicketBringsOnePrize) {
    EXPECT_EQ(Redeem(2), RedeemMiniGameTicketStatus::ItemCannotBeRedeemed);
    EXPECT_EQ(Redeem(1), RedeemMiniGameTicketStatus::NoError);
    EXPECT_EQ(Redeem(1), RedeemMiniGameTicketStatus::ItemDoesNotExist);
    EXPECT_EQ(Claim(), ClaimMiniGameRewardStatus::Error);  // before the light has run
    EXPECT_EQ(Play(), PlayMiniGameStatus::NoError);
    EXPECT_EQ(Claim(), ClaimMiniGameRewardStatus::NoError);
    EXPECT_EQ(Balances(), "Gems 15, Coins 7");
    ASSERT_TRUE(player->gameData->rewardChests.Contains("wood"));
    EXPECT_EQ(Claim(), ClaimMiniGameRewardStatus::Error);
    EXPECT_EQ(Play(), PlayMiniGameStatus::NotEnoughTickets);
    EXPECT_EQ(Redeem(3), RedeemMiniGameTicketStatus::NoError);
    EXPECT_EQ(Play(), PlayMiniGameStatus::NoError) << "the next ticket";
}

TEST_F(MysteryBoxTest, BeforeTheFirstCardsNoChestIsDrawn) {
    config->root.Ensure().newPlayerConfig.Ensure().levelThatChestsAndCardsUnlock = 6;
    Redeem(1);
    Play();
    EXPECT_EQ(player->gameData->miniGameTickets.Find("FruitMachine")->prizeId, "none");
}

TEST_F(MysteryBoxTest, EachFurtherRunCostsAVideoOrGems) {
    Redeem(1);
    Play();
    EXPECT_EQ(Play(true), PlayMiniGameStatus::NoError);
    EXPECT_EQ(Play(true), PlayMiniGameStatus::WatchAdInCooldown);
    player->gameData->miniGameTickets.Find("FruitMachine")->lastAdsWatchTime = kNowMs - 86'400'000;
    EXPECT_EQ(Play(true), PlayMiniGameStatus::NoError) << "the next day";
    EXPECT_EQ(Play(true), PlayMiniGameStatus::WatchAdInCooldown);
    EXPECT_EQ(Count(StatType::WatchAd), 2);
    EXPECT_EQ(Play(), PlayMiniGameStatus::NoError);
    EXPECT_EQ(Balances(), "Gems 5");
    EXPECT_EQ(Play(), PlayMiniGameStatus::NotEnoughCurrency);
    EXPECT_EQ(Claim(), ClaimMiniGameRewardStatus::NoError);  // of the last run that was paid
}

}  // namespace
