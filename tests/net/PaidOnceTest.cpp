#include "game/board/mysterybox/MysteryBoxDialog.h"
#include "schema/config_types.h"
#include "schema/currency_types.h"
#include "schema/mini_games.h"
#include "tests/net/ServedPlay.h"
#include "tribes/CreateTribePopup.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

class PaidOnceTest : public testing::Test, protected ServedPlay {
protected:
    PaidOnceTest() : ServedPlay(1) {}
    int64_t Gems() { return AmountOf(client.Player().coreInfo->currencies, CurrencyType::Premium); }
};

// What waits for an answer covers the screen until that has come, also when the line breaks in between.
TEST_F(PaidOnceTest, ATribeIsPaidForOnceThoughTheLineBreaks) {
    LogInAsSomebodyOnLand(8);
    KnowsAllLessons();
    run.Restart();
    ASSERT_TRUE(IsInGame());
    run.Advance(3);
    client.Context().rootUI->Open<CreateTribePopup>(Action());
    run.Advance(1);
    run.Tap("nameInput");
    run.Type("Sea Dogs");
    run.Tap("sloganInput");
    run.Type("We sail");
    const int64_t before = Gems();
    network.fate = [](const std::string& frame) { return std::vector<Delivery>{{frame, 3}}; };
    ASSERT_EQ(run.Tap("createTribeButton"), "");
    const int64_t paid = before - Gems();
    EXPECT_GT(paid, 0);
    run.Advance(.5);
    network.refuses = true;
    network.BreakAll();
    ASSERT_TRUE(run.WaitFor("ConfirmationPopup/btnConfirm", 60));
    run.Advance(1);
    network.refuses = false;
    ASSERT_EQ(run.Tap("ConfirmationPopup/btnConfirm"), "");
    run.Advance(3);
    EXPECT_NE(run.Tap("createTribeButton"), "") << "the answer is still due";
    run.Advance(30);
    EXPECT_EQ(before - Gems(), paid);
}

// Its first run is free, each further one costs gems.
TEST_F(PaidOnceTest, AMysteryBoxAsksForItsFirstRunOnceThoughTheAnswerIsLate) {
    LogInAsSomebodyOnLand(18);
    KnowsAllLessons();
    run.Restart();
    ASSERT_TRUE(IsInGame());
    run.Advance(3);
    for (PlayerTO* record : {&client.Player(), &OnServer()}) {
        MiniGameTicketInfo& ticket =
            record->gameData->miniGameTickets.Ensure("FruitMachine", &MiniGameTicketInfo::ticketId);
        ticket.miniGameType = MiniGameType::FruitMachine;
        ticket.amount = 1;
    }
    const int64_t before = Gems();
    client.Context().rootUI->GetMainDialog()->SetPageImmediate(MainDialogPageType::Merge);
    for (int i = 0; i < 8 && !client.Context().rootUI->IsMainDialogTop(); ++i) {
        run.PressKey("Escape");
        run.Advance(2);
    }
    network.fate = [](const std::string& frame) { return std::vector<Delivery>{{frame, 16}}; };
    client.Context().gameRpcService->ExecuteCmd(std::make_shared<PollCommand>());
    MysteryBoxDialog::Resume(client.Context(), {});
    for (int i = 0; i < 120; ++i) {
        if (run.Find("ConfirmationPopup/btnConfirm")) run.Tap("ConfirmationPopup/btnConfirm");
        if (run.Find("FacebookLoginPopup")) run.PressKey("Escape");  // the login's invitation: the box comes after it
        run.Advance(1);
    }
    network.fate = {};
    ASSERT_TRUE(run.WaitFor("claimRewardButton", 60));
    EXPECT_EQ(Compare(), "");
    EXPECT_EQ(AmountOf(*OnServer().coreInfo, CurrencyType::Premium), before);
}

}  // namespace
