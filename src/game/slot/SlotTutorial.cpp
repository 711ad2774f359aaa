// The slot machine and the lucky wheel are announced on the land that brings them.
#include "app/ServerTime.h"
#include "config/GameConfigConstants.h"
#include "model/PlayerHelper.h"
#include "schema/config.h"
#include "tutorial/TriggeredTutorialStage.h"

namespace {

class WheelTutorialStage final : public UnlockedFeatureTriggeredTutorialStage {
public:
    using UnlockedFeatureTriggeredTutorialStage::UnlockedFeatureTriggeredTutorialStage;
    std::string tutorialFlag() const override { return "UnlockWheel"; }
    bool ShouldLaunch() const override {
        return UnlockedFeatureTriggeredTutorialStage::ShouldLaunch() &&
               PlayerHelper::IsFreeWheelSpinAvailable(*globalContext.player, globalContext.Config(),
                                                      globalContext.serverTime->NowMs());
    }

protected:
    std::string messageKey1() const override { return "Tutorial_WheelUnlocked_Message"; }
    int32_t featureUnlockLevel() const override {
        return globalContext.Config().root->newPlayerConfig->levelThatWheelUnlocks;
    }
    std::string dialogPath() const override { return "UI/FeatureUnlockedDialogs/WheelUnlockedTutorialDialog"; }
};

class SlotMachineTutorialStage final : public UnlockedFeatureTriggeredTutorialStage {
public:
    using UnlockedFeatureTriggeredTutorialStage::UnlockedFeatureTriggeredTutorialStage;
    std::string tutorialFlag() const override { return "UnlockSlotMachineTutorialFlag"; }

protected:
    std::string messageKey1() const override { return "Tutorial_SlotMachineUnlocked_Message"; }
    int32_t featureUnlockLevel() const override {
        return globalContext.Config().root->newPlayerConfig->levelThatSlotsUnlocks;
    }
    std::string dialogPath() const override { return GameConfigConstants::SlotMachineUnlockedTutorialDialogPath; }
    bool ComesLaterToo() const override { return true; }
};

}  // namespace
TRIGGERED_TUTORIAL(1, WheelTutorialStage)
TRIGGERED_TUTORIAL(10, SlotMachineTutorialStage)
