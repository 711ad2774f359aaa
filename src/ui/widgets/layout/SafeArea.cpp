#include "ui/widgets/layout/SafeArea.h"

#include "engine/device/System.h"
#include "engine/template/Fields.h"
#include "ui/widgets/layout/CanvasHelper.h"

UI_TEMPLATE(SafeAreaSetter, panel)
UI_TEMPLATE(SafeAreaCanceller, automatic, cancelTop, cancelBottom, cancelLeft, cancelRight)

Rect SafeAreaSetter::GetScreenArea() {
    const Vec2 screen = System::ScreenSize();
    Rect area = System::SafeArea();
    if (screen.y < screen.x) {
        area.min.y = 0;
        area.max.y = screen.y;
    }
    return area;
}
Rect SafeAreaSetter::GetScreenAreaNormalized() {
    const Vec2 screen = System::ScreenSize();
    const Rect area = GetScreenArea();
    return {{area.min.x / screen.x, area.min.y / screen.y}, {area.max.x / screen.x, area.max.y / screen.y}};
}

void SafeAreaSetter::OnEnabled() {
    System::OnScreenChanged().Add<&SafeAreaSetter::Refresh>(this);
    Refresh();
}
void SafeAreaSetter::OnDisabled() {
    System::OnScreenChanged().Remove<&SafeAreaSetter::Refresh>(this);
}
void SafeAreaSetter::Refresh() {
    const Rect area = GetScreenAreaNormalized();
    (panel ? *panel.get() : *object).SetAnchors(area.min, area.max);
}

// ---- Out of it again

void SafeAreaCanceller::OnEnabled() {
    System::OnScreenChanged().Add<&SafeAreaCanceller::Refresh>(this);
    Refresh();
}
void SafeAreaCanceller::OnDisabled() {
    System::OnScreenChanged().Remove<&SafeAreaCanceller::Refresh>(this);
}
void SafeAreaCanceller::OnRectChanged() {
    if (SafeAreaSetter::GetScreenArea() != lastSafeArea) Refresh();
}

Insets SafeAreaCanceller::Covered() const {
    const Vec2 screen = System::ScreenSize();
    const Rect area = SafeAreaSetter::GetScreenArea();
    const float scale = CanvasHelper::CanvasScale(*object);
    return {.left = area.min.x / scale,
            .top = (screen.y - area.max.y) / scale,
            .right = (screen.x - area.max.x) / scale,
            .bottom = area.min.y / scale};
}

void SafeAreaCanceller::FindEdges(const Rect& area) {
    const Rect own = object->WorldRect();
    cancelLeft = own.min.x <= area.min.x + minDistanceFromEdge;
    cancelRight = own.max.x >= area.max.x - minDistanceFromEdge;
    cancelTop = own.max.y >= area.max.y - minDistanceFromEdge;
    cancelBottom = own.min.y <= area.min.y + minDistanceFromEdge;
}

void SafeAreaCanceller::Refresh() {
    lastSafeArea = SafeAreaSetter::GetScreenArea();
    if (automatic) FindEdges(lastSafeArea);
    if (!cancelTop && !cancelBottom && !cancelLeft && !cancelRight) return;
    const Insets covered = Covered();
    const Vec2 low{cancelLeft ? -covered.left : 0, cancelBottom ? -covered.bottom : 0};
    const Vec2 high{cancelRight ? covered.right : 0, cancelTop ? covered.top : 0};
    CanvasHelper::SetOffsets(*object, low, high);
}
