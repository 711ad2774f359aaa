// Who has never seen the game is led through the first land, whatever happens to the game meanwhile.
#include <numeric>
#include <set>

#include "config/GameConfigConstants.h"
#include "config/GameConfigHandler.h"
#include "devtools/Pupil.h"
#include "model/PlayerService.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "tests/game/OfflineGame.h"
#include "tutorial/MainTutorialLauncher.h"
#include "tutorial/TutorialSteps.h"
#include "tutorial/TutorialUIDialog.h"
#include "ui/ConfirmationPopup.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

class FirstSession : public OfflineGameTest {
protected:
    FirstSession() { run.SetStartsReady(false); }
};

// Looks each frame whether a lesson comes in the middle of something else, or something in the middle of a lesson.
class Manners {
public:
    explicit Manners(GameRun& run) : run(run) {}

    void Look() {
        const GlobalContext& context = run.Context();
        if (!context.rootUI) return;
        const MainDialog* main = context.rootUI->GetMainDialog();
        const auto* lesson = context.rootUI->GetDialog<TutorialUIDialog>();
        const bool isTaught = lesson && !lesson->IsHidden();
        if (isTaught && context.dialogQueue->isShowingPopups())
            wrongs.insert("a popup comes in the middle of a lesson. ");
        if (isTaught && (context.rootUI->IsDialogOpen("AttackDialog") || context.rootUI->IsDialogOpen("RaidDialog")))
            wrongs.insert("a fight comes in the middle of a lesson. ");
        if (isTaught && !wasTaught && wasBusy) wrongs.insert("a lesson comes in the middle of something. ");
        wasTaught = isTaught;
        // The first spins are explained while the reels stand still and the result is still to come.
        const bool isSpinning = main && main->CurrentPageType() == MainDialogPageType::SlotMachine &&
                                main->GetCurrentPage() && !main->GetCurrentPage()->CanChangePage();
        wasBusy = main && !isSpinning && !TutorialSteps::MayLessonBegin(context);
    }
    std::string Wrongs() const { return std::accumulate(wrongs.begin(), wrongs.end(), std::string()); }

private:
    std::set<std::string> wrongs;
    GameRun& run;
    bool wasTaught = false, wasBusy = false;
};

}  // namespace

TEST_F(FirstSession, IsFollowedByALessonForEachNewThing) {
    Pupil pupil(run);
    ASSERT_TRUE(pupil.LogIn());
    MainTutorialLauncher::CompleteTutorial(run.Context());
    Manners manners(run);
    run.beforeFrame = [&] { manners.Look(); };
    const auto land = [this] { return std::as_const(Player()).coreInfo->landProgress->landNumber; };
    const PlayerCurrencyService balances;
    int landOfCandy = 0;
    for (int step = 0; step < 4000 && land() < 7; ++step) {
        if (step % 60 == 0) {
            balances.TopUpCurrency(*Player().coreInfo, CurrencyType::Energy, 50);
            balances.TopUpCurrency(*Player().coreInfo, CurrencyType::Standard, 400'000);
        }
        pupil.DoNext();
        run.Advance(1);
        const bool knowsCandy =
            PlayerService::HasCompletedTutorialFlag(*Player().gameData, GameConfigConstants::CandyMetaGameTutorialFlag);
        if (knowsCandy && landOfCandy == 0) landOfCandy = land();
    }
    run.beforeFrame = {};
    EXPECT_EQ(landOfCandy, 3) << "its things come where the first event begins, and later nobody explains them";
    EXPECT_EQ(manners.Wrongs(), "");
    EXPECT_EQ(land(), 7);
    for (const char* flag : {"UnlockSlotMachineTutorialFlag", "SlotIntroduction", "UnlockCollections",
                             "CandyMetaGameTutorial", "SlotItemTutorial", "UnlockWheel", "UnlockPets"}) {
        EXPECT_EQ(std::ranges::count(std::as_const(Player()).gameData->completedTutorialFlags, flag), 1) << flag;
    }
}

TEST_F(FirstSession, LeadsToTheSecondLandHoweverOftenTheGameIsKilled) {
    Pupil pupil(run);
    const auto interrupt = [&] {
        run.Advance(5);  // by then the server knows
        return pupil.KillGame();
    };
    EXPECT_EQ(pupil.PlayFirstSession(interrupt), "");
    EXPECT_EQ(Player().gameData->completedTutorialStage, 7);
}

// They are stolen before the player has paid for the building that the hand points at, so a popup says in the middle of
// the lesson that they are too few.
TEST_F(FirstSession, LeadsToTheSecondLandThoughAllCoinsAreStolen) {
    Pupil pupil(run);
    const auto steal = [this] {
        const bool isOnLand = run.Context().rootUI->GetMainDialog()->CurrentPageType() == MainDialogPageType::Land;
        if (isOnLand) Player().coreInfo->currencies.Get("Standard")->amount = 0;
        return std::string();
    };
    EXPECT_EQ(pupil.PlayFirstSession(steal), "");
}

// A server's configuration may hold less than the lessons speak of.
TEST_F(FirstSession, LeadsToTheSecondLandThoughThereIsLessToTeach) {
    run.beforeFrame = [this] {
        const InitPlayerConfig& start = *run.Context().Config().root->newPlayerConfig;
        if (start.tutorialMergeMoves.empty()) return;
        auto config = run.Context().Config().Clone();
        config->root->newPlayerConfig->tutorialMergeMoves.clear();
        config->root->newPlayerConfig->initialQuestIds.resize(2);  // of four
        run.Context().gameConfigHandler->Use(config);
    };
    EXPECT_EQ(Pupil(run).PlayFirstSession([] { return std::string(); }), "");
}

TEST_F(FirstSession, LeavesMessagesOfTheConnectionInReach) {
    Pupil pupil(run);
    ASSERT_TRUE(pupil.LogIn());
    for (const char* whatIsShown : {"a conversation", "a lesson"}) {
        run.Context().rootUI->OpenLasting<ConfirmationPopup>("The connection is lost.", "Try again", Action());
        run.Advance(1);
        EXPECT_EQ(run.Tap("ConfirmationPopup/btnConfirm"), "") << "above " << whatIsShown;
        for (int step = 0; step < 8; ++step, run.Advance(1)) pupil.DoNext();
    }
}

// A player who has had no lessons comes to a land where much is new at once. Others attack and write meanwhile.
TEST_F(FirstSession, IsFollowedByLessonsOneAfterTheOther) {
    run.SetStartsReady(true);
    LogIn();
    Player().coreInfo->landProgress->landNumber = 17;
    Player().gameData->completedTutorialFlags.clear();
    Player().gameData->usedTutorialSlotResults = 0;
    Server().SaveSoon();
    run.Advance(5);
    run.announcesEvents = run.othersAct = true;
    Pupil pupil(run);
    ASSERT_EQ(pupil.KillGame(), "");
    Manners manners(run);
    run.beforeFrame = [&] { manners.Look(); };
    std::set<std::string> done;
    for (int step = 0; step < 200; ++step) {
        const std::string what = pupil.DoNext();
        run.Advance(0.7);
        if (!done.insert(what).second) continue;
        run.Advance(5);  // by then the server knows
        ASSERT_EQ(pupil.KillGame(), "") << what;
    }
    run.beforeFrame = {};
    EXPECT_EQ(manners.Wrongs(), "");
    for (const char* flag : {"UnlockTribes", "UnlockPeaceShield", "UnlockPets", "UnlockSlotMachineTutorialFlag",
                             "SlotIntroduction", "InventoryTutorialFlag"}) {
        EXPECT_EQ(std::ranges::count(std::as_const(Player()).gameData->completedTutorialFlags, flag), 1) << flag;
    }
}

// One that waits comes when the player is let go, and holds up no step.
TEST_F(FirstSession, LeadsToTheSecondLandThoughPopupsWait) {
    Pupil pupil(run);
    const auto queue = [this] {
        run.Context().dialogQueue->AddPopupToQueue(Unowned([](const Action& whenClosed) { whenClosed(); }));
        return std::string();
    };
    EXPECT_EQ(pupil.PlayFirstSession(queue), "");
}
