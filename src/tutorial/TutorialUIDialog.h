// The overlay of all lessons: it darkens the screen but for one place, shows with a hand what to do there, and keeps
// touches away from all else. Lessons reach it through their steps: tutorial/TutorialSteps.h.
//
// It lies above the screen that it shows something of. What lies or opens above that works as ever, so a popup that
// comes in the middle of a lesson is closed first.
#pragma once

#include <functional>

#include "engine/template/Fields.h"
#include "ui/UIDialog.h"

class CharacterMessageBubble;
class HighlightWindow;
class MergeSuggestionAnimationController;
class SolutionDirectionIndicator;
class TouchFilter;
class TutorialPointer;

struct Guide {
    enum Gesture { Look, Tap, DoubleTap, Drag } gesture = Look;
    std::vector<Ref<Object>> targets;  // all that can be touched. Drag: the first goes to the second
    std::vector<Ref<Object>> area;     // lies in the light with them; two corners are enough
    std::string carried{};             // Drag: the picture in the hand
    // False: the step is given up; empty: possible while the targets can be reached.
    std::function<bool()> isPossible{};
};

class TutorialUIDialog final : public GameUIDialog {
    UI_COMPONENT(TutorialUIDialog, GameUIDialog)
public:
    static constexpr const char* kTemplate = "Tutorial/TutorialUIDialog";
    void InitDependencies(GlobalContext& context) override;

    void ShowGuide(Guide shown);  // it follows its targets, wherever they go
    const Guide& ShownGuide() const { return guide; }
    void HideGuide();  // touches are still kept away: the next step comes
    // The player is free, and popups that wait may come.
    void HideAll();
    static void HideAll(const GlobalContext& context);
    // Somebody speaks beside what is shown. A tap anywhere brings the next text, or else they stay until the next step.
    void Speak(std::vector<std::string> texts, const std::string& speaker, bool isTappedAway);
    bool IsSpeaking() const;
    bool IsOutOfReach() const;  // a target is gone, off, or has been covered for a while by what is no popup

protected:
    void OnFrame(float seconds) override;
    void OnLateFrame(float seconds) override;

private:
    void Rise();
    Rect LitArea() const;  // empty: nothing is shown
    bool IsReachable(const Object& target) const;
    bool HasPopupAbove() const;
    void Follow();
    void OnTapRefused();

    Ref<TouchFilter> clickBlocker;
    Ref<HighlightWindow> highlightWindow, circularHighlightWindow;
    Ref<SolutionDirectionIndicator> directionIndicator;
    Ref<Image> carriedItem;
    Ref<TutorialPointer> pointer, doubleClickPointer;

    Ref<CharacterMessageBubble> messageBubble;
    Ref<MergeSuggestionAnimationController> mergeSuggestionController;  // hints of the board pause during a lesson
    Guide guide;
    bool isGuiding = false, isTappedAway = false;
    float secondsOutOfReach = 0;
    double handDue = 0;
};
