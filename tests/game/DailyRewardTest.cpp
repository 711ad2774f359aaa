#include "config/GameConfig.h"
#include "game/daily/DailyRewardService.h"
#include "model/PlayerService.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "tests/game/OfflineGame.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

struct DailyRewardTest : OfflineGameTest {
    void Begin(int loginDays) {
        run.SetOwnClock();
        LogIn();
        Player().coreInfo->landProgress->landNumber = 5;
        Player().coreInfo->loginDays = Player().coreInfo->loginContinuousDays = loginDays;
        Player().gameData->rewardChests.Clear();
        Server().SaveSoon();
        run.Advance(0.1);
    }
    void ComeBackAfter(double hours) {
        run.SkipTime(hours * 3600);
        run.Restart();
        LogIn();
    }
    std::vector<int64_t> Balances() {
        std::vector<int64_t> all;
        for (const CurrencyType type : {CurrencyType::Energy, CurrencyType::Spins, CurrencyType::Standard,
                                        CurrencyType::Premium, CurrencyType::LuckySpinFreeTicket}) {
            all.push_back(Balance(type));
        }
        return all;
    }
    int UnopenedChests() {
        return static_cast<int>(
            PlayerService::CollateUnclaimedChests(*Player().gameData, run.Context().Config()).size());
    }
    void Collect() {
        ASSERT_TRUE(run.WaitFor("DailyRewardDialog/claimButton"));
        run.Advance(1);
        ASSERT_EQ(run.Tap("claimButton"), "");
    }
    void ConfirmRewards() {
        ASSERT_TRUE(run.WaitFor("RewardDialog/confirmButton"));
        run.Advance(1);
        ASSERT_EQ(run.Tap("RewardDialog/confirmButton"), "");
    }
};

TEST_F(DailyRewardTest, EachDayIsPaidWithItsFirstLogin) {
    Begin(0);
    const struct {
        double hours;
        int day;
        std::vector<int64_t> gains;  // energy, spins, coins, gems, turns of the wheel
    } logins[] = {
        {24, 1, {40, 5, 0, 0, 1}},  // with what others have kept meanwhile: 10 energy, 5 spins
        {24, 2, {10, 20, 0, 0, 1}},
        {24, 3, {10, 35, 300'000, 0, 1}},  // and the gift for three days
        {48, 1, {40, 5, 0, 0, 1}},         // one was missed
    };
    for (const auto& login : logins) {
        SCOPED_TRACE(login.day);
        const std::vector<int64_t> before = Balances();
        ComeBackAfter(login.hours);
        std::vector<int64_t> after = Balances();
        for (size_t i = 0; i < after.size(); ++i) after[i] -= before[i];
        EXPECT_EQ(after, login.gains);
        EXPECT_EQ(DailyRewardService::GetDayRewardNumber(Player()), login.day);
        EXPECT_TRUE(run.Find("DailyRewardDialog"));
        const std::vector<int64_t> paid = Balances();
        ComeBackAfter(0);  // the game was killed before anything was collected
        EXPECT_EQ(Balances(), paid);
        EXPECT_TRUE(run.Find("DailyRewardDialog"));
    }
}

// What others keep is for who was away, not for who has played for hours when the game was killed.
TEST_F(DailyRewardTest, NothingIsKeptForWhoWasThere) {
    Begin(0);
    ComeBackAfter(3);
    run.PlayOn(3 * 3600);
    run.Advance(1);
    Server().SaveSoon();
    run.Advance(0.1);
    const std::vector<int64_t> before = Balances();
    ComeBackAfter(0);
    EXPECT_EQ(Balances(), before);
}

TEST_F(DailyRewardTest, GiftsGoOnAfterAMonth) {
    const struct {
        int loginDays;
        const char *first, *last;
    } bars[] = {{28, "3", "30"}, {29, "3", "30"}, {30, "45", "90"}, {400, "240", "365"}};
    for (const auto& [loginDays, first, last] : bars) {
        SCOPED_TRACE(loginDays);
        run.Restart();
        Begin(loginDays);
        ComeBackAfter(24);
        ASSERT_TRUE(run.WaitFor("DailyRewardDialog/claimButton"));
        EXPECT_EQ(run.TextOf(*run.Find("DailyRewardDialog/requirementText#1")), first);
        EXPECT_EQ(run.TextOf(*run.Find("DailyRewardDialog/requirementText#4")), last);
    }
}

// Whether the server refuses or stays silent, the dialog ends and the chest is not lost.
TEST_F(DailyRewardTest, AChestThatStaysClosedIsKept) {
    const ServerTrouble troubles[] = {{.isSilent = true}, {.refuses = true}};
    for (const ServerTrouble& trouble : troubles) {
        SCOPED_TRACE(trouble.refuses ? "refused" : "never answered");
        run.Restart();
        Begin(3);
        ComeBackAfter(24);
        ASSERT_EQ(UnopenedChests(), 1);
        Server().trouble = trouble;
        Collect();
        ASSERT_TRUE(run.WaitFor("ConfirmationPopup", 30));
        EXPECT_EQ(UnopenedChests(), 1);
        run.Advance(1);
        ASSERT_EQ(run.Tap("ConfirmationPopup/btnConfirm"), "");
        ASSERT_TRUE(run.WaitUntilGone("ChestDialog"));
    }
    Server().trouble = {};
    run.Context().rootUI->GetMainDialog()->SetPage(MainDialogPageType::Merge);
    ASSERT_TRUE(run.WaitFor("CompensationRewardsPopup")) << "the chest is offered again";
}

}  // namespace
