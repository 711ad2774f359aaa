// Lessons that come one after the other, each when its own occasion comes. The record counts them by the tutorial's id:
//
//     class HarbourTour : public OrderedUITutorialStage {
//         int32_t tutorialId() const override { return 3; }
//         ...
//     };
//     class SecondStop final : public HarbourTour {
//         int32_t initialStage() const override { return 1; }            // after the first one
//         int32_t ShouldLaunchSources() const override { return TutorialTriggerSources::MapOpened; }
//         Routine RunTutorial() override;
//     };
//     TRIGGERED_TUTORIAL(30, SecondStop)
//
// Other lessons have their turn while one of these waits.
#pragma once

#include "tutorial/TriggeredTutorialStage.h"

class OrderedUITutorialStage : public TriggeredTutorialStage {
public:
    using TriggeredTutorialStage::TriggeredTutorialStage;

    virtual int32_t tutorialId() const = 0;  // 0 is taken: src/tutorial/BuildTutorials.cpp
    virtual int32_t initialStage() const = 0;
    std::string tutorialFlag() const final { return {}; }  // it is counted instead
    bool ShouldLaunch() const override;
    bool IsCompleted() const final;
    void CompleteTutorialStage() final;

private:
    int32_t NumCompleted() const;
};
