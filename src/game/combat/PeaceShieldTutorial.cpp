#include "config/GameConfigConstants.h"
#include "game/combat/PeaceShieldDialogs.h"
#include "model/PlayerHelper.h"
#include "tutorial/TriggeredTutorialStage.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/PeaceShieldStatusUI.h"

namespace {

// For everybody beyond that land, too.
class PeaceShieldTutorialStage final : public TriggeredTutorialStage {
public:
    using TriggeredTutorialStage::TriggeredTutorialStage;
    std::string tutorialFlag() const override { return GameConfigConstants::UnlockPeaceShieldTutorialFlag; }
    int32_t ShouldLaunchSources() const override {
        return TutorialTriggerSources::GameOpened | TutorialTriggerSources::LandCompleted;
    }
    bool ShouldLaunch() const override {
        return PlayerHelper::IsPeaceShieldUnlocked(*std::as_const(*globalContext.player).coreInfo,
                                                   globalContext.Config());
    }
    Routine RunTutorial() override {
        co_await UntilClosed(globalContext.rootUI->Open<PeaceShieldUnlockedDialog>());
        MainDialog* main = globalContext.rootUI->GetMainDialog();
        if (main) main->peaceShieldDisplay().Refresh();
    }
};

}  // namespace
TRIGGERED_TUTORIAL(5, PeaceShieldTutorialStage)
