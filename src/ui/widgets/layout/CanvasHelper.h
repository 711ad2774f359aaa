// Compares and copies rectangles that lie under different parents.
#pragma once

#include "engine/scene/Object.h"

namespace CanvasHelper {

inline Rect GetWorldRect(const Object& element) {
    return element.WorldRect();
}
// The element in the coordinates of another one, from that one's lower left corner. It may lie anywhere in the scene.
Rect RectWithin(const Object& frame, const Object& element);

void CopyRectTransform(Object& t1, const Object& t2);  // place and size of t2 go to t1
Vec2 GetCanvasPosition(const Object& canvas, const Object& element);

// For an element that fills its parent: how far its lower left and upper right corner lie beyond it.
void SetOffsets(Object& element, Vec2 low, Vec2 high);

float CanvasScale(const Object& element);  // screen pixels for one canvas unit

}  // namespace CanvasHelper
