// One of the lessons of the first session, which come one after the other. The player's record counts them, so a game
// that was killed goes on with the lesson that was running, from its beginning: it finds out what is done already.
//
//     class FirstQuestTutorialStage final : public UITutorialStage {
//     public:
//         using UITutorialStage::UITutorialStage;
//         Routine RunTutorial() override;  // of steps: tutorial/TutorialSteps.h
//     };
//     MAIN_TUTORIAL(1, FirstQuestTutorialStage)
#pragma once

#include <memory>

#include "tutorial/TutorialSteps.h"

class UITutorialStage : public TutorialSteps {
public:
    UITutorialStage(GlobalContext& context, int32_t initialStage)
        : TutorialSteps(context), initialStage(initialStage) {}
    virtual ~UITutorialStage() = default;

    virtual Routine RunTutorial() = 0;  // however it ends, the next lesson has its turn
    // At the lesson's end, and also before it where a restart must not repeat the lesson.
    void CompleteTutorialStage();

    using Make = std::unique_ptr<UITutorialStage> (*)(GlobalContext& context, int32_t initialStage);
    static bool Register(int32_t initialStage, Make make);  // at the start of the program

protected:
    bool IsOnFirstLand() const;  // players who have left it need no lesson about it

public:
    const int32_t initialStage;  // the record's completedTutorialStage while it is this one's turn
};

#define MAIN_TUTORIAL(InitialStage, Stage)                                                                   \
    [[maybe_unused]] static const bool registers##Stage = UITutorialStage::Register(                         \
        InitialStage, [](GlobalContext& context, int32_t initialStage) -> std::unique_ptr<UITutorialStage> { \
            return std::make_unique<Stage>(context, initialStage);                                           \
        });
