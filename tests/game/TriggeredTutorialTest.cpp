// Lessons that begin when the player first meets what they explain.
#include "tutorial/TriggeredTutorialLauncher.h"

#include "model/MetaGameService.h"
#include "model/PlayerService.h"
#include "schema/events.h"
#include "tests/game/OfflineGame.h"
#include "ui/ComingSoonPopup.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

struct TriggeredTutorialTest : OfflineGameTest {
    bool IsNightOnTheMap() {
        GlobalContext& context = run.Context();
        return !MetaGameService::GetInProgressMetaGamesOfType<SpecialLandMetaGameTemplate>(Player(), context.Config(),
                                                                                           context.serverTime->NowMs())
                    .empty();
    }
};

}  // namespace

TEST_F(TriggeredTutorialTest, ComesOnceAndWaitsUntilThePlayerIsFree) {
    LogIn();
    GlobalContext& context = run.Context();
    TriggeredTutorialLauncher& launcher = *context.triggeredTutorialLauncher;
    Player().coreInfo->timeStartMetaGames = 1;
    for (int day = 0; day < 40 && IsNightOnTheMap(); ++day) context.serverTime->AddDebugMinutes(24 * 60);
    launcher.LandCompleted();
    run.Advance(1);
    EXPECT_FALSE(run.Find("FeatureUnlockedDialog")) << "there is nothing to tell";
    for (int day = 0; day < 40 && !IsNightOnTheMap(); ++day) context.serverTime->AddDebugMinutes(24 * 60);
    context.rootUI->Open<ComingSoonPopup>();
    launcher.LandCompleted();
    run.Advance(1);
    EXPECT_FALSE(run.Find("FeatureUnlockedDialog")) << "a popup is open";
    EXPECT_EQ(run.Tap("ComingSoonPopup/confirmButton"), "");
    ASSERT_TRUE(run.WaitFor("FeatureUnlockedDialog"));
    run.Advance(1);
    EXPECT_FALSE(PlayerService::HasCompletedTutorialFlag(*Player().gameData, "HalloweenEventUnlock"));
    EXPECT_EQ(run.Tap("FeatureUnlockedDialog/closeButton"), "");
    EXPECT_TRUE(run.WaitUntilGone("FeatureUnlockedDialog"));
    run.Advance(0.1);
    EXPECT_TRUE(PlayerService::HasCompletedTutorialFlag(*Player().gameData, "HalloweenEventUnlock"));
    launcher.LandCompleted();
    run.Advance(1);
    EXPECT_FALSE(run.Find("FeatureUnlockedDialog"));
}

TEST_F(TriggeredTutorialTest, WhoHasBuiltEnoughIsNotRemindedToBuild) {
    LogIn();
    constexpr const char* kFlag = "BuildNewFeatureTutorial";
    for (const char* flag : {kFlag, "SkipTutorial"}) std::erase(Player().gameData->completedTutorialFlags, flag);
    TriggeredTutorialLauncher& launcher = *run.Context().triggeredTutorialLauncher;
    launcher.GameOpened();
    run.Context().rootUI->GetMainDialog()->SetPageImmediate(MainDialogPageType::Merge);
    run.Advance(1);
    EXPECT_FALSE(PlayerService::HasCompletedTutorialFlag(*Player().gameData, kFlag)) << "no quest is done yet";
    launcher.NextStage(TutorialTriggerSources::QuestCompleted);
    run.Advance(1);
    EXPECT_FALSE(run.Find("CharacterMessageBubble/bubble"));
    EXPECT_TRUE(PlayerService::HasCompletedTutorialFlag(*Player().gameData, kFlag));
}
