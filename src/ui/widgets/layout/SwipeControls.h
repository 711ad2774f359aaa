// Recognises a quick swipe over its element, as one of several directions around the circle, clockwise:
//
//     SwipeControls *x*                                       # 0 up, 1 right, 2 down, 3 left
//
//     swipeControls->onSwipe.Add<&Puzzle::OnSwiped>(this);    // void OnSwiped(int direction, int numDirections)
#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Fresh.h"
#include "engine/ui/Pointer.h"

class SwipeControls : public Component, public DragHandler {
    UI_COMPONENT(SwipeControls, Component)
public:
    Event<int, int> onSwipe;  // direction, numDirections

    static constexpr float RequiredSpeed = 40;  // screen pixels a second

    float firstDirectionAngle = 0;  // degrees clockwise from straight up
    bool IsInteractable() const { return interactable; }
    void SetInteractable(bool on);
    void CancelDragging() { run.isDragging = false; }

    void OnPotentialDrag(PointerEvent& event) override;
    void OnDragStart(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnDragEnd(PointerEvent& event) override;
    bool IsCarried() const override { return false; }

protected:
    void OnDisabled() override { CancelDragging(); }

private:
    void Judge(const PointerEvent& event);

    int numDirections = 4;
    float tolerance = 0.5f;  // the part of each direction's sector, around its middle, that counts
    bool onlyDetectOnMouseUp = false, interactable = true;

    struct Running {
        bool isDragging = false;
        int draggingTouchId = -1;
        double dragStartTime = 0;
    };
    Fresh<Running> run;
};
