// Who has never seen the game is led through the first land, whatever happens to the game meanwhile.
#include <set>

#include "devtools/Pupil.h"
#include "schema/land_progress.h"
#include "tests/game/OfflineGame.h"
#include "ui/ConfirmationPopup.h"
#include "ui/RootUI.h"

namespace {

class FirstSession : public OfflineGameTest {
protected:
    FirstSession() { run.SetStartsReady(false); }
    int Stage() { return Player().gameData->completedTutorialStage; }
    int Land() { return std::as_const(Player()).coreInfo->landProgress->landNumber; }
};

}  // namespace

TEST_F(FirstSession, LeadsToTheSecondLandHoweverOftenTheGameIsKilled) {
    Pupil pupil(run);
    ASSERT_TRUE(pupil.LogIn());
    EXPECT_EQ(Land(), 1);
    std::set<std::string> done;  // after each of them the game is killed once
    for (int step = 0; step < 300 && Stage() < 7; ++step) {
        const std::string what = "in lesson " + std::to_string(Stage()) + " it " + pupil.DoNext();
        run.Advance(1);
        if (!done.insert(what).second) continue;
        run.Advance(5);  // by then the server knows
        run.Restart();
        ASSERT_TRUE(pupil.LogIn()) << what;
    }
    ASSERT_EQ(Stage(), 7) << *done.rbegin();
    for (int step = 0; step < 600 && Land() == 1; ++step) {
        pupil.DoNext();
        run.Advance(0.5);
    }
    EXPECT_EQ(Land(), 2);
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
