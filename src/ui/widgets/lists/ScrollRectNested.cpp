#include "ui/widgets/lists/ScrollRectNested.h"

#include "engine/core/After.h"
#include "engine/template/Fields.h"

UI_TEMPLATE(ScrollRectNested)
UI_TEMPLATE(ScrollViewEnabler)
UI_TEMPLATE(ScrollableItemSelectionPage, itemParent)

void ScrollRectNested::OnPotentialDrag(PointerEvent& event) {
    ScrollView::OnPotentialDrag(event);
    PointerInput::Tell(parentScroll.get(), &DragHandler::OnPotentialDrag, event);
}

void ScrollRectNested::OnDragStart(PointerEvent& event) {
    const Vec2 way = event.position - event.pressPosition;
    const bool sideways = std::abs(way.x) > std::abs(way.y), upwards = std::abs(way.y) > std::abs(way.x);
    if (!parentScroll || !((sideways && !horizontal) || (upwards && !vertical))) return ScrollView::OnDragStart(event);
    event.dragged = parentScroll;  // with all that follows until it is let go
    PointerInput::Tell(parentScroll.get(), &DragHandler::OnDragStart, event);
}

void ScrollViewEnabler::OnCreated() {
    scrollRect = object->GetInParents<ScrollView>();
    scrollHorizontal = scrollRect->horizontal;
    scrollVertical = scrollRect->vertical;
}
void ScrollViewEnabler::OnStart() {
    StartRoutine(After(NextFrame{}, Action::To<&ScrollViewEnabler::Refresh>(this)));
}
void ScrollViewEnabler::Refresh() {
    const Vec2 content = object->Size(), view = object->Parent()->Size();
    scrollRect->horizontal = scrollHorizontal && content.x > view.x;
    scrollRect->vertical = scrollVertical && content.y > view.y;
}
