#include "codec/Codec.h"
#include "engine/motion/Particles.h"
#include "game/slot/Wheel.h"
#include "model/CurrencyHelper.h"
#include "schema/currency_types.h"
#include "tests/game/Hearing.h"
#include "tests/game/OfflineGame.h"
#include "ui/RootUI.h"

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

class WheelGameTest : public OfflineGameTest {};

// However late the answer comes, and whether or not the player still looks at the wheel: one ticket, one prize.
TEST_F(WheelGameTest, EachTicketBringsOnePrizeOrComesBack) {
    LogIn();
    const struct {
        ServerTrouble trouble;
        bool pays;
    } cases[] = {{{}, true}, {{.responseSeconds = 29}, true}, {{.refuses = true}, false}};
    for (const auto& [trouble, pays] : cases) {
        SCOPED_TRACE(testing::Message() << trouble.responseSeconds << " s, refuses: " << trouble.refuses);
        PlayerCurrencyService().TopUpCurrency(*Player().coreInfo, CurrencyType::LuckySpinFreeTicket, 1);
        const int64_t coins = Balance(CurrencyType::Standard), tickets = Balance(CurrencyType::LuckySpinFreeTicket);
        Server().trouble = trouble;
        run.Context().rootUI->Open<Wheel>();
        run.Advance(1);
        ASSERT_EQ(run.Tap("spinButton"), "");
        run.Advance(27);
        if (run.Find("collectButton")) {  // the prize is there before it is collected
            EXPECT_GT(Balance(CurrencyType::Standard), coins);
            ASSERT_EQ(run.Tap("collectButton"), "");
            run.Advance(3);
        }
        EXPECT_EQ(run.Find("spinnerParentRectTr")->ShownScale().x, 1) << "the next turn begins as this one";
        ASSERT_EQ(run.Tap("backButton"), "");
        run.Advance(8);
        EXPECT_EQ(Balance(CurrencyType::Standard) > coins, pays);
        EXPECT_EQ(Balance(CurrencyType::LuckySpinFreeTicket), tickets - (pays ? 1 : 0));
        EXPECT_EQ(run.TextOf(*run.Find("currencyDisplayList#1")),
                  CurrencyHelper::FormatCurrencyAmount(Balance(CurrencyType::Standard)));
    }
}

TEST_F(WheelGameTest, IsHeardWhileItTurns) {
    LogIn();
    Player().gameData->playerSettings->musicOn = false;
    PlayerCurrencyService().TopUpCurrency(*Player().coreInfo, CurrencyType::LuckySpinFreeTicket, 1);
    run.Context().rootUI->Open<Wheel>();
    run.Advance(1);
    ASSERT_EQ(run.Tap("spinButton"), "");
    run.Advance(2);
    EXPECT_TRUE(IsHeard(0.5));
    ASSERT_TRUE(run.WaitFor("collectButton"));
    EXPECT_FALSE(run.Find("currencyShower")->Get<Particles>()->IsPlaying());
    IsHeard(5);
    EXPECT_FALSE(IsHeard(1));
}
