// The land of an event, played from the bare ground to the party.
#include "app/GameReloader.h"
#include "events/base/MetaGameUI.h"
#include "events/specialland/SpecialLandViewDialog.h"
#include "model/MetaGameService.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "tests/game/OfflineGame.h"

namespace {

class SpecialLandTest : public OfflineGameTest {
protected:
    void LogInWhenItRuns() {
        run.SetOwnClock();
        run.SkipTime(436 * 3600);
        LogIn();
    }
    const SpecialLandMetaGameTemplate& Event() {
        return *MetaGameService::GetFirstMetaGameTemplateOfType<SpecialLandMetaGameTemplate>(run.Context().Config());
    }
    void Open() {
        run.Context().rootUI->Open<SpecialLandViewDialog>(Event());
        run.Advance(0.5);
    }
    // Builds the first building that is still offered.
    void Build() {
        EXPECT_EQ(run.Tap("SpecialLandFeatureView/buildButton#1"), "");
        ASSERT_TRUE(run.WaitFor("RewardDialog", 4));
        run.Advance(1.5);
        EXPECT_EQ(run.Tap("RewardDialog/confirmButton"), "");
        EXPECT_TRUE(run.WaitUntilGone("RewardDialog", 5));
        run.Advance(0.5);
    }
};

// Building needs no answer from the server, and what was built is still there after the game was killed.
TEST_F(SpecialLandTest, FromTheBareGroundToTheParty) {
    LogInWhenItRuns();
    const int64_t gems = Balance(CurrencyType::Premium);
    run.Context().playerCurrencyService->TopUpCurrency(*Player().coreInfo, Event().associatedCurrency, 100);
    Server().trouble.isSilent = true;
    Open();
    EXPECT_EQ(run.TextOf(*run.Find("progressSlider")), "0/5");
    Build();
    Build();
    EXPECT_EQ(run.TextOf(*run.Find("progressSlider")), "2/5");
    EXPECT_EQ(Balance(Event().associatedCurrency), 75);
    run.Restart();
    LogIn();
    Open();
    EXPECT_EQ(run.TextOf(*run.Find("progressSlider")), "2/5");
    Build();
    Build();
    EXPECT_EQ(Balance(CurrencyType::Premium), gems + 10);
    EXPECT_FALSE(run.Find("SpecialLandViewDialog/nextButton"));
    Build();
    EXPECT_EQ(Balance(CurrencyType::Premium), gems + 30) << "the land's own reward";
    EXPECT_EQ(Balance(Event().associatedCurrency), 0);
    EXPECT_TRUE(run.WaitFor("SpecialLandViewDialog/nextButton", 3));
    EXPECT_FALSE(run.Find("SpecialLandFeatureView/buildButton"));
    EXPECT_FALSE(run.Find("SpecialLandViewDialog/progressSlider"));
    run.Restart();
    LogIn();
    Open();
    EXPECT_TRUE(run.WaitFor("SpecialLandViewDialog/nextButton", 3));
    run.Advance(0.5);
    EXPECT_EQ(run.Tap("SpecialLandViewDialog/nextButton"), "");
    EXPECT_TRUE(run.WaitUntilGone("SpecialLandViewDialog", 3));
}

TEST_F(SpecialLandTest, TheGameMayLogInAgainWhileSomethingIsBuilt) {
    LogInWhenItRuns();
    run.Context().playerCurrencyService->TopUpCurrency(*Player().coreInfo, Event().associatedCurrency, 100);
    Open();
    EXPECT_EQ(run.Tap("SpecialLandFeatureView/buildButton#1"), "");
    run.Advance(0.7);
    run.Context().gameReloader->ReLoginGame();
    EXPECT_TRUE(run.WaitFor("MainDialog"));
    run.Advance(3);
    Open();
    EXPECT_EQ(run.TextOf(*run.Find("progressSlider")), "1/5");
}

TEST_F(SpecialLandTest, WhoHasTooLittleHearsSoAndPaysNothing) {
    LogInWhenItRuns();
    run.Context().playerCurrencyService->TopUpCurrency(*Player().coreInfo, Event().associatedCurrency, 12);
    Open();
    EXPECT_EQ(run.Tap("SpecialLandFeatureView/buildButton#2"), "");
    EXPECT_TRUE(run.Find("SpecialLandViewDialog/messageText"));
    EXPECT_EQ(Balance(Event().associatedCurrency), 12);
}

TEST_F(SpecialLandTest, ItsButtonShowsTheWayOnTheMap) {
    LogIn();
    Player().coreInfo->landProgress->landNumber = 9;
    int closed = 0;
    const Action whenClosed = Unowned([&closed] { ++closed; });
    MetaGameUI::Of(Event())->ShowMetaGameDialog(run.Context(), {.onClosed = whenClosed, .openingOnLaunch = true});
    EXPECT_EQ(closed, 1) << "nobody has asked";
    MetaGameUI::Of(Event())->ShowMetaGameDialog(run.Context(), {.onClosed = whenClosed});
    EXPECT_TRUE(run.WaitFor("WorldMapDialog"));
    EXPECT_EQ(closed, 1);
    run.Advance(1.5);
    EXPECT_EQ(run.Tap("WorldMapDialog/playButton"), "");
    EXPECT_TRUE(run.WaitUntilGone("WorldMapDialog"));
    EXPECT_EQ(closed, 2);
}

TEST_F(SpecialLandTest, TheRewardIsShownToWhoLeavesBeforeTheBuildingStands) {
    LogInWhenItRuns();
    run.Context().playerCurrencyService->TopUpCurrency(*Player().coreInfo, Event().associatedCurrency, 10);
    Open();
    EXPECT_EQ(run.Tap("SpecialLandFeatureView/buildButton#1"), "");
    EXPECT_EQ(run.Tap("SpecialLandViewDialog/mapButton"), "");
    EXPECT_TRUE(run.WaitUntilGone("SpecialLandViewDialog", 3));
    EXPECT_TRUE(run.WaitFor("RewardDialog", 3));
}

}  // namespace
