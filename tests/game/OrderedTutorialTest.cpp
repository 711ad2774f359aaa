// Lessons of a tour: in their order, each at its own occasion.
#include "tutorial/OrderedTutorial.h"

#include "tests/game/OfflineGame.h"

namespace {

std::vector<int32_t> taught;
bool toursAreGiven = false;  // or else they would come in all other tests

template <int32_t Stop, int32_t Occasion>
class Tour final : public OrderedUITutorialStage {
public:
    using OrderedUITutorialStage::OrderedUITutorialStage;
    int32_t tutorialId() const override { return 77; }
    int32_t initialStage() const override { return Stop; }
    int32_t ShouldLaunchSources() const override { return Occasion; }
    bool ShouldLaunch() const override { return toursAreGiven && OrderedUITutorialStage::ShouldLaunch(); }
    Routine RunTutorial() override {
        taught.push_back(Stop);
        co_return;
    }
};
using SecondStop = Tour<1, TutorialTriggerSources::MapOpened>;
using FirstStop = Tour<0, TutorialTriggerSources::LandCompleted>;
TRIGGERED_TUTORIAL(901, SecondStop)
TRIGGERED_TUTORIAL(902, FirstStop)

using OrderedTutorial = OfflineGameTest;

}  // namespace

TEST_F(OrderedTutorial, GoesOnAtTheNextOccasionAlsoAfterARestart) {
    toursAreGiven = true;
    taught.clear();
    LogIn();
    const auto tell = [this](int32_t occasion) {
        run.Context().triggeredTutorialLauncher->NextStage(occasion);
        run.Advance(1);
    };
    tell(TutorialTriggerSources::MapOpened);
    EXPECT_EQ(taught, std::vector<int32_t>()) << "the first stop comes first";
    tell(TutorialTriggerSources::LandCompleted);
    EXPECT_EQ(taught, std::vector<int32_t>{0});
    run.Advance(5);
    run.Restart();
    LogIn();
    tell(TutorialTriggerSources::LandCompleted);
    EXPECT_EQ(taught, std::vector<int32_t>{0}) << "each comes once";
    tell(TutorialTriggerSources::MapOpened);
    EXPECT_EQ(taught, (std::vector<int32_t>{0, 1}));
    toursAreGiven = false;
}
