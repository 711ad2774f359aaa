#include "ui/widgets/layout/SwipeControls.h"

#include "engine/template/Fields.h"

UI_TEMPLATE(SwipeControls, numDirections, tolerance, firstDirectionAngle, onlyDetectOnMouseUp, interactable)

void SwipeControls::SetInteractable(bool on) {
    interactable = on;
    if (!on) CancelDragging();
}

// The way counts from the press on, and so does the time: a slow drag is none, even as it begins.
void SwipeControls::OnPotentialDrag(PointerEvent&) {
    if (!run.isDragging) run.dragStartTime = Routines::Now();
}
void SwipeControls::OnDragStart(PointerEvent& event) {
    if (run.isDragging || !interactable) return;
    run.isDragging = true;
    run.draggingTouchId = event.pointer;
}
void SwipeControls::OnDrag(PointerEvent& event) {
    if (!onlyDetectOnMouseUp) Judge(event);
}
void SwipeControls::OnDragEnd(PointerEvent& event) {
    Judge(event);
    if (event.pointer == run.draggingTouchId) CancelDragging();
}

void SwipeControls::Judge(const PointerEvent& event) {
    if (!run.isDragging || event.pointer != run.draggingTouchId) return;
    const Vec2 way = event.position - event.pressPosition;
    const double seconds = Routines::Now() - run.dragStartTime;
    if (way == Vec2{} || std::hypot(way.x, way.y) < RequiredSpeed * seconds) return;
    CancelDragging();

    constexpr float kDegrees = 180 / 3.14159265f;
    float angle = std::atan2(way.x, way.y) * kDegrees - firstDirectionAngle;  // clockwise from the first direction
    angle -= 360 * std::floor(angle / 360);
    const float sector = angle / (360 / static_cast<float>(numDirections));
    const float nearest = std::nearbyint(sector);
    if (tolerance > 2 * std::abs(sector - nearest)) onSwipe(static_cast<int>(nearest) % numDirections, numDirections);
}
