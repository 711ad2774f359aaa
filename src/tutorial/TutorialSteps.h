// What lessons are made of. A lesson is one routine, and each of its steps shows the player one thing to do, keeps
// touches away from all else, and goes on when it is done:
//
//     Routine RunTutorial() override {
//         co_await Say("Tutorial_Build1_Start");       // the builder speaks, until that is tapped away
//         if (!co_await Build("fort")) co_return;      // shows the way to the land, and there what to tap
//         co_await GoTo(MainDialogPageType::Merge);
//     }
//
// A step answers false when it cannot be done any more: its target is gone, off or hidden. So nobody waits for ever,
// and what is still to do a lesson finds out from the player's record, not from what it has shown before: the game may
// have been killed since, and players find ways that nobody thought of. Between two steps the player cannot do
// anything; who is to be left alone is let go by LetPlay.
//
// Words are keys of content/texts/English/tutorial.json, or texts. They stand where they hide nothing of what matters.
#pragma once

#include <string>

#include "app/GlobalContext.h"
#include "engine/core/Routine.h"
#include "schema/config_types.h"
#include "schema/model_types.h"

class CustomButton;
class MainDialog;
class MergeGrid;
class MergePage;
class TutorialPointer;
class TutorialUIDialog;
class UIDialog;
struct Guide;

class TutorialSteps {
public:
    static bool MayLessonBegin(const GlobalContext& context);  // a fight that is due goes first

protected:
    using Item = Shared<MergeItemTO>;

    explicit TutorialSteps(GlobalContext& context) : globalContext(context) {}
    ~TutorialSteps() { PointAt({}); }

    GlobalContext& globalContext;
    std::string speaker = "quest_builder";  // from content/ui/QuestGivers

    // ---- Steps. The area is what lies in the light besides the target.
    template <class... Words>
    Routine Say(const Words&... words) {  // one text after the other, until the last is tapped away
        return SayAll({words...}, {});
    }
    template <class... Words>
    Routine SayAbout(Ref<Object> about, const Words&... words) {
        return SayAll({words...}, about);
    }
    template <class... Words>
    Routine Talk(const Words&... words) {  // one below the other, for more than two
        return TalkAll({words...});
    }
    Routine Press(Ref<CustomButton> button, std::string words = {}, Ref<Object> area = {});
    Routine GoTo(MainDialogPageType page);    // by the bar at the bottom; at once when it is there
    Routine TurnTo(MainDialogPageType page);  // takes the player there

    // ---- On the board: src/tutorial/BoardSteps.cpp
    Routine Merge(Item item, Item twin, std::string words = {});  // either may be dragged, and dropped elsewhere before
    Routine Generate(Item generator, std::string words = {}, Item about = {});  // a tap brings something out of it
    Routine DoubleTap(Item item, std::string words = {});                       // it is used, or handed over to a quest
    // Leads to an item by as many merges as it takes, and by taps on a generator: the first one has words.
    Routine Obtain(std::string itemId, std::string wordsToGenerate);
    Routine UntilBoardRests();  // no quest comes, goes or is delivered, and no star opens a cell
    Item FindItem(std::string_view itemId,
                  MergeItemStatus status = MergeItemStatus::Open) const;  // none: there is no such
    bool HasAnyOf(std::string_view groupId) const;                        // that can be moved
    Item FindGenerator(std::string_view groupId) const;                   // that brings what is merged into these

    // ---- On the land: src/tutorial/LandSteps.cpp
    Routine ShowLand();  // without the map that lies on it when the game begins
    Routine Build(std::string landFeatureId, std::string words = {});  // its next level is paid for
    Routine UntilBuilt();                                              // and stands there
    bool CanBuild(std::string_view landFeatureId) const;               // and pay for it

    // ---- Between them
    Routine UntilPopupIsOpen();     // the button that was pressed brings one
    Routine Pause(double seconds);  // nothing can be touched, popups included
    void LetPlay();
    void PointAt(Ref<Object> target);  // while the player is free; empty: at nothing

    // ---- For other steps
    struct Witness : Tracked {  // hears of what ends the step:  event.Add<&Witness::Note>(done.get())
        void Note() { hasSeen = true; }
        bool hasSeen = false;
    };
    struct OneUse;  // a witness of what is done with an item: a finger that stays on a generator brings no more
    Routine Ask(Guide guide, std::string words, std::unique_ptr<Witness> done);
    struct GiveUp {  // ends the step that awaits it, which then answers false
        bool Suspend(RoutineState& self) const { return self.handle.Stop(), true; }
    };

    MainDialog& Main() const;
    MergePage& BoardPage() const;
    MergeGrid& Board() const;
    TutorialUIDialog& Overlay() const;
    std::string IconOf(std::string_view currencyId) const;  // within a text; empty: it has none

private:
    Routine SayAll(std::vector<std::string> words, Ref<Object> about);
    Routine TalkAll(std::vector<std::string> words);

    Ref<TutorialPointer> hint;

    std::string Text(const std::string& words) const;
};
