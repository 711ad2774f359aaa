// Moves a list to its ends or to one of its elements, at once or smoothly. Whatever else moves the list, such as a
// finger, ends a smooth move.
//
//     achievements: scroll+AutoScroller padding=0,20
//       column
//
//     achievements->SnapToElement(*row->object, false);  // no further than needed to see all of it
#pragma once

#include "engine/motion/SmoothedValues.h"
#include "engine/scene/Object.h"

class ScrollView;

class AutoScroller : public Component {
    UI_COMPONENT(AutoScroller, Component)
public:
    void ScrollToTop();
    void ScrollToBottom();
    void CenterElement(const Object& element, bool immediate);
    void SnapToElement(const Object& element, bool immediate);
    void SnapToStep(float length);               // so that it has moved by a multiple of it from its beginning
    void SnapToPositionImmediate(float target);  // of the content's placement, along the list

protected:
    void OnCreated() override;

private:
    struct Extent {  // along the list, in the frame's coordinates
        float low, high;
    };
    Extent ExtentOf(const Object& element) const;
    float FrameLength() const;
    float Position() const;
    float Within(float distance) const;
    void MoveBy(float distance, bool immediate);
    Routine ScrollToPosition(float target);

    Optional<ScrollView> scrollRect;  // the one that it is on or in, when the template names none
    Insets padding{0, 0, 0, 0};       // kept free at the frame's edges

    SmoothedFloat currentPosition{0.1f};
    RoutineHandle scrollRoutine;
};
