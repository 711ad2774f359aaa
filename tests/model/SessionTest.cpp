// A player's record in the running game, from its installation on.
#include "app/Names.h"
#include "game/board/OutOfEnergyGiftPopup.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "schema/ads.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "tests/model/Session.h"
#include "tutorial/TutorialProgress.h"
#include "ui/main/GameLogicHandler.h"

namespace {

TEST_F(SessionTest, ARecordIsInstalledAskedAndChanged) {
    EXPECT_EQ(context.auditSeq, 41);
    EXPECT_NEAR(static_cast<double>(context.playerService->GetPlayerLoginTime()), static_cast<double>(Now() - 2000), 10)
        << "the fixture has waited that long";
    const std::string name = GetPlayerName(*context.localisation, *context.player);
    EXPECT_EQ(name.find("Sailor"), 0u);
    EXPECT_EQ(name, GetDefaultPlayerName(*context.localisation, "anna"));
    EXPECT_NE(name, GetDefaultPlayerName(*context.localisation, "anne"));

    PlayerGameDataTO& gameData = *context.player->gameData;
    TutorialProgress::CompleteTutorialFlag(gameData, "BuildFirst", *server);
    TutorialProgress::CompleteTutorialFlag(gameData, "BuildFirst", *server);
    TutorialProgress::IncreasePlayerTutorialStageNumber(gameData, 3, *server);
    TutorialProgress::IncreasePlayerTutorialStageNumber(gameData, 3, *server);
    EXPECT_TRUE(PlayerService::HasCompletedTutorialFlag(gameData, "BuildFirst"));
    EXPECT_EQ(PlayerHelper::GetPlayerTutorialStage(gameData, 3)->stageNumber, 2);
    EXPECT_EQ(server->audits,
              (std::vector<std::string>{R"(18 CompleteTutorialFlag {"tutorialStageName": "BuildFirst"})",
                                        R"(13 CompleteTutorialStage {"tutorialStageId": 3, "stageNumber": 1})",
                                        R"(13 CompleteTutorialStage {"tutorialStageId": 3, "stageNumber": 2})"}));
}

// 5 spins every 20 minutes up to 50.
TEST_F(SessionTest, FreeSpinsComeWithTime) {
    const Shared<FreeSlotSpinConfig> settings = context.Config().root->freeSlotSpinConfig;
    ASSERT_EQ(settings->freeSpinsRewardedPerPeriod, 5);
    ASSERT_EQ(settings->maxFreeSlotSpins, 50);
    int64_t& lastClaimed = context.player->gameData->lastClaimedFreeSlotSpins;
    lastClaimed = context.serverTime->NowMs();
    const struct {
        int minutes;
        int64_t spins;
    } steps[] = {{19, 2}, {20, 7}, {0, 7}, {61, 22}, {150, 50}, {500, 50}};
    for (const auto& step : steps) {
        SCOPED_TRACE(step.minutes);
        context.serverTime->AddDebugMinutes(step.minutes);
        context.gameLogicHandler->GiveFreeSlotSpins();
        EXPECT_EQ(Spins(), step.spins);
        EXPECT_NEAR(static_cast<double>(lastClaimed), static_cast<double>(context.serverTime->NowMs()), 1000);
    }
    for (const int64_t claimed : {int64_t{0}, context.serverTime->NowMs() + 86'400'000}) {  // never, and in the future
        context.playerCurrencyService->GetCurrency(*context.player->coreInfo, CurrencyType::Spins)->amount = 48;
        lastClaimed = claimed;
        context.gameLogicHandler->GiveFreeSlotSpins();
        EXPECT_EQ(Spins(), claimed ? 48 : 50);
    }
    context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, CurrencyType::Spins, 30);
    context.serverTime->AddDebugMinutes(60);
    context.gameLogicHandler->GiveFreeSlotSpins();
    EXPECT_EQ(Spins(), 78) << "more than free ones bring is kept";
}

TEST_F(SessionTest, TheFirstGiftOfEnergyComesOnce) {
    const auto claim = [&] {  // two at once, as from two taps
        for (int i = 0; i < 2; ++i) ClaimFirstTimeEmptyEnergyReward(context, {});
        run.Advance(2);
        return TextOf(context.player->coreInfo->currencies);
    };
    EXPECT_TRUE(PlayerService::IsFirstTimeOutOfEnergyGiftDue(*context.player, context.Config()));
    EXPECT_EQ(claim(), "Spins 2, Energy 50");
    EXPECT_FALSE(PlayerService::IsFirstTimeOutOfEnergyGiftDue(*context.player, context.Config()));
    EXPECT_EQ(claim(), "Spins 2, Energy 50");
}

}  // namespace
