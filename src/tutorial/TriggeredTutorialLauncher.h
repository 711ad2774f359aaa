// Starts a lesson when the player first meets what it explains. Whoever knows of such an occasion tells it:
//
//     globalContext->triggeredTutorialLauncher->LandCompleted();
//
// Of the lessons that wait for it, the first that wants to starts once the main screen is free; when it is over, the
// next one has its turn. A lesson is a class of its feature: tutorial/TriggeredTutorialStage.h.
#pragma once

#include <memory>
#include <vector>

#include "engine/core/Routine.h"
#include "engine/scene/Object.h"

class GlobalContext;
class TriggeredTutorialStage;

struct TutorialTriggerSources {
    enum : int32_t {
        GameOpened = 1,
        LandCompleted = 2,
        MapOpened = 4,
        QuestRecieved = 8,
        NewMergeItem = 16,
        NewCrateAdded = 32,
        MergeItemLevelUp = 64,
        QuestCompleted = 128,
        SlotSpinCompleted = 256,
        All = 0x7fffffff,
    };
};

class TriggeredTutorialLauncher : public Tracked, public RoutineOwner {
public:
    explicit TriggeredTutorialLauncher(GlobalContext& context);
    ~TriggeredTutorialLauncher() override;

    void GameOpened();  // after each login: all lessons that the player has not had wait from now on
    void LandCompleted() { NextStage(TutorialTriggerSources::LandCompleted); }
    void MapOpened() { NextStage(TutorialTriggerSources::MapOpened); }
    void NextStage(int32_t triggerSource);  // one of them

private:
    void ListenToBoard();
    void StartNext(int32_t triggerSource, const TriggeredTutorialStage* justEnded);  // which may not want to be over
    Routine RunTutorial(TriggeredTutorialStage* stage, int32_t triggerSource);

    GlobalContext& globalContext;
    std::vector<std::unique_ptr<TriggeredTutorialStage>> tutorialStages;
    RoutineHandle running;
};
