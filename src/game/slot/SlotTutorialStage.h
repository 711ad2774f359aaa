// The results of a new player's first turns are written down, and some of those turns explain what they have won: when
// the reels stand still, and in the fight that follows.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "tutorial/TutorialSteps.h"

class SlotMachineMiniGameDialog;

class SlotTutorialStage : public TutorialSteps {
public:
    explicit SlotTutorialStage(GlobalContext& context) : TutorialSteps(context) {}
    virtual ~SlotTutorialStage() = default;
    static std::unique_ptr<SlotTutorialStage> Make(GlobalContext& context, std::string_view stageId);  // null: no words
    static Routine ExplainAnew(GlobalContext* context);  // a fight that was cut off, when it goes on after a login

    Routine ExplainResult();                      // what has been won comes after it
    virtual Routine RunTutorial() { co_return; }  // from the moment in which a fight is announced

protected:
    virtual Routine ShowSpinCompleteMessage() { co_return; }
    SlotMachineMiniGameDialog& SlotPage() const;
    Routine PointAtPlace(Ref<Object> fight);  // points at one that can be chosen, until one is
    Routine UntilOpen(std::string dialogId);
};
