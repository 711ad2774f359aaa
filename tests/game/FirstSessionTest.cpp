// Who has never seen the game is led through the first land, whatever happens to the game meanwhile.
#include <set>

#include "devtools/Pupil.h"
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
    explicit Manners(GlobalContext& context) : context(context) {}

    void Look() {
        const RootUI& rootUI = *context.rootUI;
        const MainDialog* main = rootUI.GetMainDialog();
        if (!main) return;
        const auto* lesson = rootUI.GetDialog<TutorialUIDialog>("TutorialUIDialog");
        const bool isTaught = lesson && !lesson->IsHidden();
        if (isTaught && context.dialogQueue->isShowingPopups()) wrongs.insert("a popup comes in the middle of a lesson");
        if (isTaught && !wasTaught) {
            std::printf("lesson begins on page %d, busy %d: %s\n", int(main->CurrentPageType()), wasBusy, why.c_str());
            if (wasBusy) wrongs.insert("a lesson comes in the middle of something");
        }
        wasTaught = isTaught;
        why = std::string(main->GetCurrentPage() && main->GetCurrentPage()->CanChangePage() ? "" : "page ") + (main->isChangingPage() ? "changing " : "") + (context.dialogQueue->hasQueuedPopups() ? "queued " : "") + (context.dialogQueue->isShowingPopups() ? "showing " : "") + (rootUI.IsMainDialogTop() ? "" : "dialog");
        wasBusy = TutorialSteps::IsMainDialogBusy(context);
        const auto& flags = std::as_const(*context.player).gameData->completedTutorialFlags;
        for (size_t i = known; i < flags.size(); ++i) std::printf("land %d: %s\n", int(std::as_const(*context.player).coreInfo->landProgress->landNumber), flags[i].c_str());
        known = flags.size();
    }
    std::set<std::string> wrongs;
    std::string why;

private:
    GlobalContext& context;
    bool wasTaught = false, wasBusy = false;
    size_t known = 0;
};

}  // namespace

TEST_F(FirstSession, IsFollowedByALessonForEachNewThing) {
    Pupil pupil(run);
    ASSERT_TRUE(pupil.LogIn());
    MainTutorialLauncher::CompleteTutorial(run.Context());
    Manners manners(run.Context());
    run.beforeFrame = [&] { manners.Look(); };
    const auto land = [this] { return std::as_const(Player()).coreInfo->landProgress->landNumber; };
    const PlayerCurrencyService balances;
    std::string last;
    for (int step = 0; step < 4000 && land() < 7; ++step) {
        if (step % 60 == 0) {
            balances.TopUpCurrency(*Player().coreInfo, CurrencyType::Energy, 50);
            balances.TopUpCurrency(*Player().coreInfo, CurrencyType::Standard, 400'000);
        }
        const std::string what = pupil.DoNext();
        if (what != last) std::printf("%d %s\n", step, what.c_str());
        last = what;
        run.Advance(1);
    }
    run.beforeFrame = {};
    for (const std::string& wrong : manners.wrongs) ADD_FAILURE() << wrong;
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
