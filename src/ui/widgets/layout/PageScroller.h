// Lets the player drag the strip of a PageScrollHandler: it follows the finger, and let go it snaps to a page. A list
// on a page hands over the drags that go across its own direction.
#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Fresh.h"
#include "engine/motion/SmoothedValues.h"
#include "engine/ui/Pointer.h"

class PageScrollHandler;
class ScrollView;

class PageScroller : public Component, public DragHandler {
    UI_COMPONENT(PageScroller, Component)
public:
    Event<> onDragStarted;  // the neighbours come into sight
    // Set it to decide where a drag leads: it gets the page to which the strip was dragged, and calls the handler's
    // ScrollToPanel itself.
    Callback<int> onTurned;

    void SetPageScrollingEnabled(bool on);  // off: also ends a drag

    void OnDragStart(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnDragEnd(PointerEvent& event) override;
    bool IsCarried() const override { return false; }

protected:
    void OnCreated() override;
    void OnLateFrame(float seconds) override;
    void OnDisabled() override { EndDrag(); }

private:
    void StartDragging(const PointerEvent& event);
    void Follow(const PointerEvent& event);
    void EndDrag();
    void SnapAfter(const PointerEvent& event);
    void TurnTo(int page);

    bool scrollHorizontal = true, scrollVertical = false;
    float speedThreshold = 500;  // screen pixels a second: whoever is faster turns the page
    bool pageScrollingEnabled = true;

    Ref<PageScrollHandler> pageChangeHandler;  // the one in it

    struct PointerInfo {
        Vec2 startPosition;
        int pointerId = -1;
        double startTime = 0;
    };
    struct Running {
        bool dragging = false, waitingForDrag = false;
        PointerInfo touchStartPointerInfo;
        Vec2 initialOffset;                             // from the finger to the strip, in world units
        SmoothedVector2 smoothedDragPosition{0.05f};    // of the strip
        std::vector<Ref<ScrollView>> childScrollRects;  // those that stand still while it is dragged
    };
    Fresh<Running> run;
};
