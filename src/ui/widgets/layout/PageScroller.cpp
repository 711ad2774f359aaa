#include "ui/widgets/layout/PageScroller.h"

#include "engine/device/Time.h"
#include "engine/template/Fields.h"
#include "engine/ui/ScrollView.h"
#include "ui/widgets/layout/PageScrollHandler.h"

UI_TEMPLATE(PageScroller, scrollHorizontal, scrollVertical, speedThreshold, pageScrollingEnabled)

void PageScroller::OnCreated() {
    pageChangeHandler = object->GetInChildren<PageScrollHandler>(true);
}

void PageScroller::SetPageScrollingEnabled(bool on) {
    pageScrollingEnabled = on;
    if (on) return;
    const bool wasDragging = run.dragging;
    EndDrag();
    if (wasDragging) TurnTo(pageChangeHandler->DetectClosestPanel());
}

void PageScroller::OnDragStart(PointerEvent& event) {
    if (!pageScrollingEnabled || run.dragging) return;
    run.waitingForDrag = (scrollHorizontal && event.delta.x != 0) || (scrollVertical && event.delta.y != 0);
    if (!run.waitingForDrag) return;
    // Where the finger was before the movement that made it a drag: a quick swipe has no other movement.
    run.touchStartPointerInfo = {event.position - event.delta, event.pointer, Routines::Now() - Time::FrameSeconds()};
}

void PageScroller::OnDrag(PointerEvent& event) {
    if (event.pointer != run.touchStartPointerInfo.pointerId) return;
    if (run.dragging) return Follow(event);
    if (!run.waitingForDrag) return;
    const Vec2 way = event.position - event.pressPosition;
    const float threshold = static_cast<float>(event.dragThreshold);
    if ((scrollHorizontal && std::abs(way.x) > threshold) || (scrollVertical && std::abs(way.y) > threshold)) {
        StartDragging(event);
    }
}

void PageScroller::StartDragging(const PointerEvent& event) {
    run.dragging = true;
    run.waitingForDrag = false;
    const Vec2 strip = pageChangeHandler->Strip().WorldPosition();
    run.initialOffset = strip - event.position;
    run.smoothedDragPosition.UpdateWithoutSmoothing(strip);
    std::vector<ScrollView*> lists;
    object->CollectInChildren(lists);
    for (ScrollView* list : lists) {
        if (!list->IsEnabled()) continue;
        list->SetEnabled(false);
        run.childScrollRects.push_back(list);
    }
    onDragStarted();
}

void PageScroller::Follow(const PointerEvent& event) {
    run.smoothedDragPosition.rawValue = event.position + run.initialOffset;
}

// After the routines, so that a page which is still on its way stops under the finger. Across its way the strip stays
// where the view has it, also when that changes its size meanwhile.
void PageScroller::OnLateFrame(float) {
    if (!run.dragging) return;
    run.smoothedDragPosition.UpdateSmoothing();
    Object& strip = pageChangeHandler->Strip();
    const Vec2 place = strip.WorldPosition(), finger = run.smoothedDragPosition.smoothedValue;
    strip.SetWorldPosition({scrollHorizontal ? finger.x : place.x, scrollVertical ? finger.y : place.y});
}

void PageScroller::OnDragEnd(PointerEvent& event) {
    if (event.pointer != run.touchStartPointerInfo.pointerId) return;
    const bool wasDragging = run.dragging;
    EndDrag();
    if (wasDragging) SnapAfter(event);
}

void PageScroller::SnapAfter(const PointerEvent& event) {
    const Vec2 way = event.position - run.touchStartPointerInfo.startPosition;
    const float seconds = static_cast<float>(Routines::Now() - run.touchStartPointerInfo.startTime);
    const auto isFlick = [&](float along) { return std::abs(along) > speedThreshold * seconds; };
    const float flick = scrollHorizontal && isFlick(way.x) ? way.x : scrollVertical && isFlick(way.y) ? way.y : 0;
    const int selected = pageChangeHandler->selectedPanelIndex();
    TurnTo(flick > 0 ? selected - 1 : flick < 0 ? selected + 1 : pageChangeHandler->DetectClosestPanel());
}

void PageScroller::TurnTo(int page) {
    page = std::clamp(page, 0, std::max(0, pageChangeHandler->totalNumPanels() - 1));
    if (onTurned) {
        onTurned(page);
    } else {
        pageChangeHandler->ScrollToPanel(page, false);
    }
}

void PageScroller::EndDrag() {
    for (const Ref<ScrollView>& list : run.childScrollRects) {
        if (list) list->SetEnabled(true);
    }
    run.childScrollRects.clear();
    run.dragging = run.waitingForDrag = false;
}
