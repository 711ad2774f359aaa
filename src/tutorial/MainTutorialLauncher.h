// Leads a new player through the lessons of the first session: tutorial/UITutorialStage.h. It sits on the main screen
// and goes with it.
#pragma once

#include "engine/scene/Component.h"

class GlobalContext;

class MainTutorialLauncher final : public Component {
    UI_COMPONENT(MainTutorialLauncher, Component)
public:
    static void StartTutorialIfNeeded(GlobalContext& context);  // after each login
    static bool IsRunning(const GlobalContext& context);        // other lessons wait
    static bool ShouldShowTutorial(const GlobalContext& context);
    static void MarkTutorialAsDone(GlobalContext& context);
    static void CompleteTutorial(GlobalContext& context);  // at once, also in the middle of a lesson

private:
    Routine RunTutorial(GlobalContext* context);

    RoutineHandle running;
};
