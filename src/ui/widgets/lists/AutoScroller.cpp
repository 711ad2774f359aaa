#include "ui/widgets/lists/AutoScroller.h"

#include <algorithm>
#include <cmath>

#include "engine/template/Fields.h"
#include "engine/ui/ScrollView.h"
#include "ui/widgets/layout/CanvasHelper.h"

UI_TEMPLATE(AutoScroller, scrollRect, padding)

void AutoScroller::OnCreated() {
    if (!scrollRect) scrollRect = object->GetInParents<ScrollView>();
}

// ---- Measures. They are those of the list itself, so that it finds its place also in a popup that is still growing.

AutoScroller::Extent AutoScroller::ExtentOf(const Object& element) const {
    const Rect rect = CanvasHelper::RectWithin(*scrollRect.get()->object, element);
    return scrollRect.get()->vertical ? Extent{rect.min.y, rect.max.y} : Extent{rect.min.x, rect.max.x};
}
float AutoScroller::FrameLength() const {
    const Vec2 size = scrollRect.get()->object->Size();
    return scrollRect.get()->vertical ? size.y : size.x;
}
float AutoScroller::Position() const {
    const Vec2 position = scrollRect.get()->ContentPosition();
    return scrollRect.get()->vertical ? position.y : position.x;
}

// ---- Where to

void AutoScroller::ScrollToTop() {
    const Extent content = ExtentOf(*scrollRect.get()->Content());
    MoveBy(scrollRect.get()->vertical ? FrameLength() - content.high : -content.low, false);
}
void AutoScroller::ScrollToBottom() {
    const Extent content = ExtentOf(*scrollRect.get()->Content());
    MoveBy(scrollRect.get()->vertical ? -content.low : FrameLength() - content.high, false);
}

void AutoScroller::CenterElement(const Object& element, bool immediate) {
    const auto [low, high] = ExtentOf(element);
    const float middle = (low + high) / 2;
    if (scrollRect.get()->vertical) {
        const float toItsTop = FrameLength() - padding.top - high;  // an element higher than the frame shows its top
        MoveBy(std::min(FrameLength() / 2 - padding.top - middle, toItsTop), immediate);
    } else {
        MoveBy(-padding.left - middle, immediate);  // sideways it stands at the frame's left edge
    }
}

void AutoScroller::SnapToElement(const Object& element, bool immediate) {
    const auto [low, high] = ExtentOf(element);
    // Sideways the padding lets it stand out of the frame, upwards it keeps it inside.
    const bool vertical = scrollRect.get()->vertical;
    const float lowest = vertical ? padding.bottom : -padding.left;
    const float highest = FrameLength() + (vertical ? -padding.top : padding.right);
    if (low < lowest) {
        MoveBy(lowest - low, immediate);
    } else if (high > highest) {
        MoveBy(highest - high, immediate);
    }
}

void AutoScroller::SnapToStep(float length) {
    if (scrollRoutine.Running()) return;  // on its way elsewhere
    const Extent content = ExtentOf(*scrollRect.get()->Content());
    const float scrolled = scrollRect.get()->vertical ? content.high - FrameLength() : -content.low;
    const float way = std::round(scrolled / length) * length - scrolled;
    MoveBy(scrollRect.get()->vertical ? way : -way, false);
}

// ---- Moves

// No further than the list's ends: it would only spring back.
float AutoScroller::Within(float distance) const {
    const auto [low, high] = ExtentOf(*scrollRect.get()->Content());
    const float lowest = FrameLength() - high, highest = -low;
    if (lowest > highest) return scrollRect.get()->vertical ? lowest : highest;  // all of it is seen
    return std::clamp(distance, lowest, highest);
}

void AutoScroller::MoveBy(float distance, bool immediate) {
    const float target = Position() + Within(distance);
    scrollRoutine.Stop();
    if (immediate || !AcceptsRoutines()) return SnapToPositionImmediate(target);
    if (!scrollRect.get()->IsDragged()) scrollRect.get()->Stop();  // ends the speed that a finger has left
    scrollRoutine = StartRoutine(ScrollToPosition(target));
}

void AutoScroller::SnapToPositionImmediate(float target) {
    Vec2 position = scrollRect.get()->ContentPosition();
    (scrollRect.get()->vertical ? position.y : position.x) = target;
    scrollRect.get()->SetContentPosition(position);
}

Routine AutoScroller::ScrollToPosition(float target) {
    float placed = Position();
    currentPosition.UpdateWithoutSmoothing(placed);
    currentPosition.UpdateValue(target);
    while (currentPosition.SmoothingInProgress() && placed == Position()) {
        currentPosition.UpdateSmoothing();
        SnapToPositionImmediate(currentPosition.smoothedValue);
        placed = Position();
        co_await NextFrame{};
    }
    if (placed == Position()) SnapToPositionImmediate(target);
}
