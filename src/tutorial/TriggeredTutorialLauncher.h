// Starts a lesson when the player first meets what it explains. Whoever knows of such an occasion tells it:
//
//     globalContext->triggeredTutorialLauncher->LandCompleted();
//
// The lessons that wait for it are called, and each has its turn once the main screen is free, one after the other. One
// that takes place on a certain page waits until the player is there, and holds up nobody meanwhile. A lesson is a
// class of its feature: tutorial/TriggeredTutorialStage.h.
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
    void LandLeft();    // lessons about lands wait for LandCompleted: prizes and people come first
    void LandCompleted() { NextStage(TutorialTriggerSources::LandCompleted); }
    void MapOpened() { NextStage(TutorialTriggerSources::MapOpened); }
    void NextStage(int32_t triggerSource);  // an occasion, one of TutorialTriggerSources
    void TeachNow(std::string_view flag);   // whether or not its time has come, in place of the one that is running

private:
    struct Lesson {
        std::unique_ptr<TriggeredTutorialStage> stage;
        int32_t calledBy = 0;  // one of the sources; 0: nobody has called it
    };
    void ListenToBoard();
    // The lesson that has just ended is not called again, though it may still be incomplete.
    void Call(int32_t triggerSource, const TriggeredTutorialStage* justEnded);
    Lesson* FindNext();
    Routine TeachOneAfterTheOther();
    Routine TeachFirst(std::unique_ptr<TriggeredTutorialStage> stage);
    Routine Teach(TriggeredTutorialStage& stage);

    GlobalContext& globalContext;
    std::vector<Lesson> lessons;  // those that the player has not had
    RoutineHandle running;
};
