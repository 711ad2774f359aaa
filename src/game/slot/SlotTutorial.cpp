// The slot machine and the lucky wheel are announced on the land that brings them, and the first spin is led to.
#include "analytics/AnalyticsHelper.h"
#include "app/ServerTime.h"
#include "config/GameConfigConstants.h"
#include "engine/ui/Button.h"
#include "game/slot/SlotMachineMiniGameDialog.h"
#include "model/PlayerHelper.h"
#include "schema/config.h"
#include "tutorial/TriggeredTutorialStage.h"
#include "ui/MainDialog.h"

namespace {

bool HasSpun(const GlobalContext& context) {  // who found the way alone needs no words about it
    return context.Player().gameData->usedTutorialSlotResults > 0;
}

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
    bool IsCompleted() const override {
        return UnlockedFeatureTriggeredTutorialStage::IsCompleted() || HasSpun(globalContext);
    }

protected:
    std::string messageKey1() const override { return "Tutorial_SlotMachineUnlocked_Message"; }
    int32_t featureUnlockLevel() const override {
        return globalContext.Config().root->newPlayerConfig->levelThatSlotsUnlocks;
    }
    std::string dialogPath() const override { return GameConfigConstants::SlotMachineUnlockedTutorialDialogPath; }
    bool ComesLaterToo() const override { return true; }
};

class SlotIntroductionTutorialStage final : public TriggeredTutorialStage {
public:
    using TriggeredTutorialStage::TriggeredTutorialStage;
    std::string tutorialFlag() const override { return "SlotIntroduction"; }
    bool IsCompleted() const override { return TriggeredTutorialStage::IsCompleted() || HasSpun(globalContext); }
    bool ShouldLaunch() const override {
        return PlayerHelper::IsSlotMachineUnlocked(*globalContext.Player().coreInfo, globalContext.Config());
    }
    Routine RunTutorial() override {
        globalContext.analyticsHelper->LogPassiveTutorialStep("Slot Introduction");
        const bool isThere = co_await TurnTo(MainDialogPageType::SlotMachine);
        const auto* page = Main().GetPage<SlotMachineMiniGameDialog>();
        if (isThere && page) co_await Press(&page->SpinButton(), "Tutorial_SlotMachine_Message");
    }
};

}  // namespace
TRIGGERED_TUTORIAL(1, WheelTutorialStage)
TRIGGERED_TUTORIAL(10, SlotMachineTutorialStage)
TRIGGERED_TUTORIAL(11, SlotIntroductionTutorialStage)
