#include "ui/widgets/layout/DraggableUIElement.h"

#include "engine/device/Time.h"
#include "engine/template/Fields.h"

UI_TEMPLATE(DraggableUIElement, targetTransform, draggingEnabled, saveParentOnDragStart, returnsUntaken, jumpToPointer,
            restorePositionTime, smoothingTime)
UI_TEMPLATE(UIDropArea)

// ---- Its home

void DraggableUIElement::SaveOriginalTransform() {
    Object& moved = Moved();
    home = {moved.GetPlacement(), moved.Width(), moved.Height(), moved.Parent(), moved.SiblingIndex()};
    run.taken = true;
}

void DraggableUIElement::RestoreSiblingIndex() {
    Moved().SetSiblingIndex(home.siblingIndex);
}

// The element stays where it is seen, but is placed and measured as at home.
void DraggableUIElement::PutUnderOriginalParent() {
    Object& moved = Moved();
    if (!home.parent) return;
    if (moved.Parent() != home.parent.get()) moved.SetParent(*home.parent, KeepPlace::World);
    const Vec2 seenAt = moved.WorldPosition();
    Placement place = home.placement;
    place.scale = moved.GetPlacement().scale;
    moved.SetSize(home.width, home.height);
    moved.SetPlacement(place);
    moved.SetWorldPosition(seenAt);
}

void DraggableUIElement::EndMoves() {
    run.moving.Stop();
    run.isRestoringTransform = false;
}

void DraggableUIElement::RestoreTransformImmediate() {
    EndMoves();
    PutUnderOriginalParent();
    Moved().SetPosition(home.placement.position);
    Moved().SetScale(home.placement.scale);
    run.currentPositionOffset = {};
    RestoreSiblingIndex();
}

void DraggableUIElement::RestoreTransform() {
    if (!AcceptsRoutines()) return RestoreTransformImmediate();
    EndMoves();
    run.currentPositionOffset = {};
    PutUnderOriginalParent();
    run.isRestoringTransform = true;
    run.moving = StartRoutine(MoveHome());
}

// Moves home, or as far beside it as SetPositionOffset says.
Routine DraggableUIElement::MoveHome() {
    const Placement start = Moved().GetPlacement();
    for (float time = 0, part = 0; part < 1;) {
        time += static_cast<float>(Time::FrameSeconds());
        part = time < restorePositionTime ? time / restorePositionTime : 1;
        const Vec2 end = home.placement.position + run.currentPositionOffset;
        Moved().SetPosition(start.position + (end - start.position) * part);
        Moved().SetScale(start.scale + (home.placement.scale - start.scale) * part);
        co_await NextFrame{};
    }
    if (std::exchange(run.isRestoringTransform, false)) RestoreSiblingIndex();
}

void DraggableUIElement::SetPositionOffset(Vec2 offset, bool instant) {
    if (offset == run.currentPositionOffset) return;
    run.currentPositionOffset = offset;
    EndMoves();
    if (instant || !AcceptsRoutines()) return Moved().SetPosition(home.placement.position + offset);
    run.moving = StartRoutine(MoveHome());
}

// ---- Drags

void DraggableUIElement::OnDragStart(PointerEvent& event) {
    onDraggingPreBegin(*this);
    if (!draggingEnabled || run.hasDraggingTouch) {  // a second finger does not get it
        event.dragged = {};
        return;
    }
    if (run.isRestoringTransform) RestoreSiblingIndex();  // caught on its way home
    EndMoves();

    Object& moved = Moved();
    run.hasDraggingTouch = true;
    run.taken = false;
    run.pointerId = event.pointer;
    run.initialOffset = jumpToPointer ? Vec2{} : moved.WorldPosition() - event.pressPosition;
    run.smoothedDragPosition.smoothing = smoothingTime;
    run.smoothedDragPosition.UpdateWithoutSmoothing(moved.WorldPosition());
    run.smoothedDragPosition.UpdateValue(event.position + run.initialOffset);
    if (saveParentOnDragStart) home.parent = moved.Parent();
    home.siblingIndex = moved.SiblingIndex();
    if (draggingParent) moved.SetParent(*draggingParent, KeepPlace::World);
    onDraggingBegan(*this);
}

void DraggableUIElement::OnDrag(PointerEvent& event) {
    if (!run.hasDraggingTouch) {  // code has ended the drag: nothing is dropped
        event.dragged = {};
        return;
    }
    if (!draggingEnabled) return;
    run.smoothedDragPosition.UpdateValue(event.position + run.initialOffset);
    Moved().SetWorldPosition(run.smoothedDragPosition.smoothedValue);
    onDrag(*this);
}

void DraggableUIElement::OnDragEnd(PointerEvent&) {
    if (!std::exchange(run.hasDraggingTouch, false)) return;
    const bool forbidden = !draggingEnabled;  // since the drag began: its owner does not hear of the end
    if (!forbidden) onDraggingEnded(*this);
    if ((returnsUntaken || forbidden) && !run.taken && !run.isRestoringTransform) RestoreTransform();
}

void DraggableUIElement::OnLateFrame(float) {
    if (!run.hasDraggingTouch || !run.smoothedDragPosition.SmoothingInProgress()) return;
    run.smoothedDragPosition.UpdateSmoothing();
    Moved().SetWorldPosition(run.smoothedDragPosition.smoothedValue);
}

void DraggableUIElement::CancelDragging(bool instant, bool useActions) {
    run.hasDraggingTouch = false;
    if (instant) {
        RestoreTransformImmediate();
    } else {
        RestoreTransform();
    }
    if (useActions) onDraggingEnded(*this);
}

void DraggableUIElement::OnApplicationFocus(bool) {
    if (run.hasDraggingTouch) CancelDragging(true, false);
}

// Switched off while it is away from home, it is there again when it comes back.
void DraggableUIElement::OnDisabled() {
    run.comesHome = run.hasDraggingTouch || run.isRestoringTransform;
    run.hasDraggingTouch = run.isRestoringTransform = false;
}
void DraggableUIElement::OnEnabled() {
    if (std::exchange(run.comesHome, false)) RestoreTransformImmediate();
}

bool DraggableUIElement::Overlaps(const Object& other) const {
    const Rect a = Moved().WorldRect(), b = other.WorldRect();
    return a.min.x < b.max.x && b.min.x < a.max.x && a.min.y < b.max.y && b.min.y < a.max.y;
}

std::optional<Ref<Component>> UIDropArea::Dragged(const PointerEvent& event) {
    if (!event.dragging || !event.dragged) return {};
    const auto* element = event.dragged->Get<DraggableUIElement>();
    if (element && !element->isBeingDragged()) return {};  // code has ended the drag, the finger does not know yet
    return dynamic_cast<Component*>(event.dragged->Get<DragHandler>());
}
void UIDropArea::OnPointerEnter(PointerEvent& event) {
    const auto entered = Dragged(event);
    if (!entered) return;
    above = entered;
    draggingPointer = event.pointer;
    onPointerEnter(entered->get());
}
void UIDropArea::OnPointerExit(PointerEvent& event) {
    if (event.pointer != draggingPointer) return;
    if (const auto left = std::exchange(above, {})) onPointerExit(left->get());
}
void UIDropArea::OnDrop(PointerEvent& event) {
    const auto dropped = Dragged(event);
    if (!dropped) return;
    above.reset();
    onDrop(dropped->get());
}
