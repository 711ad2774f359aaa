// Elements that the player drags, and the places where they are dropped. What a drop means is up to the owner: it moves
// the element to its new home, or it goes back where it came from.
//
//     item: DraggableUIElement+image sprite=gem returnsUntaken
//     chest: UIDropArea+image sprite=gold_chest_closed
//
//     item->draggingParent = dragLayer;                        // above everything else
//     chest->onDrop.Add<&Board::OnDropped>(this);              // void OnDropped(Component* dragged)
//       ... dragged->object->SetParent(*newCell); dragged->SaveOriginalTransform();  // it is at home there now
#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Fresh.h"
#include "engine/motion/SmoothedValues.h"
#include "engine/ui/Pointer.h"

class DraggableUIElement : public Component, public DragHandler {
    UI_COMPONENT(DraggableUIElement, Component)
public:
    Event<DraggableUIElement&> onDraggingPreBegin;  // may still clear draggingEnabled
    Event<DraggableUIElement&> onDraggingBegan, onDrag;
    Event<DraggableUIElement&> onDraggingEnded;  // after the drop area's onDrop

    bool isBeingDragged() const { return run.hasDraggingTouch; }
    bool isRestoringTransform() const { return run.isRestoringTransform; }
    int pointerId() const { return run.pointerId; }
    Object* originalParent() const { return home.parent.get(); }
    int originalSiblingIndex() const { return home.siblingIndex; }

    void SaveOriginalTransform();  // it is at home where it is now
    void RestoreTransform();       // moves there
    void RestoreTransformImmediate();
    void RestoreSiblingIndex();
    void CancelDragging(bool instant, bool useActions);  // and restores it; useActions: raises onDraggingEnded
    void CancelDragging_NoRestoreTransform() { run.hasDraggingTouch = false; }
    void SetPositionOffset(Vec2 offset, bool instant);  // from its home

    bool Overlaps(const Object& other) const;
    bool Overlaps(const DraggableUIElement& other) const { return Overlaps(other.Moved()); }

    Ref<Object> draggingParent;  // its layer while it is dragged; empty: it stays under its parent
    bool draggingEnabled = true, saveParentOnDragStart = true;
    bool returnsUntaken = false;       // goes back by itself when nobody has given it a new home
    bool jumpToPointer = false;        // comes under the finger; otherwise it is held where it was touched
    float restorePositionTime = 0.1f;  // seconds
    float smoothingTime = 0.035f;      // seconds by which it lags behind the finger; 0: not at all

    void OnDragStart(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnDragEnd(PointerEvent& event) override;

protected:
    void OnCreated() override { SaveOriginalTransform(); }
    void OnEnabled() override;
    void OnLateFrame(float seconds) override;
    void OnDisabled() override;
    void OnApplicationFocus(bool focused) override;

private:
    Object& Moved() const { return targetTransform ? *targetTransform.get() : *object; }
    void EndMoves();
    void PutUnderOriginalParent();
    Routine MoveHome();

    Optional<Object> targetTransform;  // moved in its place

    struct Home {
        Placement placement;
        Length width, height;
        Ref<Object> parent;
        int siblingIndex = 0;
    } home;

    struct Running {
        SmoothedVector2 smoothedDragPosition{0};  // world units
        Vec2 initialOffset, currentPositionOffset;
        int pointerId = -1;
        bool hasDraggingTouch = false, isRestoringTransform = false, taken = false, comesHome = false;
        RoutineHandle moving;
    };
    Fresh<Running> run;
};

// Tells of what is dragged over it and dropped on it. Each onPointerEnter is followed by onDrop or onPointerExit, which
// also comes when the drag was cut off.
class UIDropArea : public Component, public HoverHandler, public DropHandler {
    UI_COMPONENT(UIDropArea, Component)
public:
    Event<Component*> onPointerEnter, onPointerExit, onDrop;  // with what handles the drag

    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;
    void OnDrop(PointerEvent& event) override;

private:
    static std::optional<Ref<Component>> Dragged(const PointerEvent& event);

    std::optional<Ref<Component>> above;  // what is dragged over it
    int draggingPointer = -1;
};
