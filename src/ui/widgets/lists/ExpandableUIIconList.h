// A column of icons that shows only its first few until the button below it is pressed. Whoever fills the column calls
// RefreshSize afterwards.
//
//     if (icons->IsIconIndexHidden(index)) icons->Expand();    // something flies to that icon
//     icons->AddPendingClose();                                // closes soon after, unless somebody calls CancelClose
#pragma once

#include "engine/core/Callback.h"
#include "engine/scene/Object.h"

class CustomButton;
class GraphicChanger;
class Group;
class SpriteOverrider;

class ExpandableUIIconList : public Component {
    UI_COMPONENT(ExpandableUIIconList, Component)
public:
    Event<> onToggled;  // it begins to open or to close

    void RefreshSize();                                            // of the icons that are there now; it is closed then
    void ShowAtMost(int icons) { maxNumIconsHiddenList = icons; }  // while it is closed; then RefreshSize
    void ToggleExpansion();
    void Expand();
    void Close();
    // Until the next Close or RefreshSize: it has unfolded by itself, over something that the player may be busy with.
    // The button does not close it, and what came into sight lets touches through.
    void PreventClosing() { AllowClosing(false); }
    void AddPendingClose();
    bool CancelClose() { return std::exchange(isClosePending, false); }  // whether there was one

    bool IsIconIndexHidden(int index) const { return iconsToShowWhenClosed() < index + 1; }
    int iconsToShowWhenClosed() const {
        return isListHidden ? maxNumIconsHiddenList : std::min(numIconsWhenCollapsed, maxNumIconsHiddenList);
    }
    bool expanded() const { return isExpanded; }  // or on its way
    bool pendingClose() const { return isClosePending; }
    Object& iconParent() const { return *container; }
    Object& ButtonParent() const;  // of the button below the icons
    float AnimationDuration() const { return animationDuration; }

protected:
    void OnStart() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    float HeightOf(int icons) const;
    void SetHeight(float height);
    void StartResize(float targetHeight, bool expands);
    void ShowExpanded(bool on);
    void AllowClosing(bool on);
    Routine Resize(float targetHeight);
    Routine CloseLater();
    bool IsIconPressed() const;

    Ref<Object> container;  // a column
    Ref<CustomButton> expandButton;
    Ref<Group> buttonCanvasGroup;
    Optional<SpriteOverrider> expandButtonIconOverrider;
    Optional<Object> expandArrow;  // turns round
    Optional<GraphicChanger> graphicChanger;
    int maxNumIconsHiddenList = 3;  // up to so many there is nothing to expand
    int numIconsWhenCollapsed = 2;
    float animationDuration = 1, pendingCloseDelay = 0.2f;  // seconds
    float alphaWithoutMore = 0.5f;                          // of the button, when it has nothing to show

    float closedHeight = 0, openHeight = 0;
    bool isListHidden = true, isExpanded = false, isClosePending = false, allowClosing = true;
    bool isToBeMeasured = false;  // it was out of sight, where nothing has a size
    RoutineHandle resizing;
};
