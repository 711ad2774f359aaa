#include "ui/widgets/guides/HighlightWindow.h"

#include <cmath>

#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Widgets.h"

UI_TEMPLATE(HighlightWindow, animator)

void HighlightWindow::OnCreated() {
    if (!object->Get<Group>()) object->Add<Group>();
    object->Get<Group>()->catchesTouches = false;
    animator->Play("Invisible");
}

// Hiding its page has ended the clip and left the window as laid out: visible.
void HighlightWindow::OnEnabled() {
    if (!m_Visible) animator->Play("Invisible");
}

// In the middle of a fade it is not faded again: it is there, or gone, at once. Hidden twice, it goes on fading.
void HighlightWindow::SetVisible(bool visible) {
    if (!visible && !m_Visible) return;
    m_Visible = visible;
    object->Get<Group>()->catchesTouches = visible;
    const float alpha = object->pose.alpha;
    if (visible && alpha > 0) {
        animator->Stop();
    } else if (visible) {
        animator->Play("FadeIn");
    } else {
        animator->Play(alpha >= 1 ? "FadeOut" : "Invisible");
    }
}

void HighlightWindow::HighlightObject(const Object& highlightedObj, bool preserveAspect) {
    SetVisible(true);
    HighlightArea(highlightedObj.WorldRect(), preserveAspect);
}
void HighlightWindow::HighlightArea(Rect place, bool preserveAspect) {
    if (!m_Visible) SetVisible(true);
    place = {{std::floor(place.min.x), std::floor(place.min.y)}, {std::ceil(place.max.x), std::ceil(place.max.y)}};
    if (preserveAspect) {
        const float side = std::max(place.Size().x, place.Size().y);
        const Vec2 low = place.Center() - Vec2{side, side} * 0.5f;
        place.min = {std::floor(low.x), std::floor(low.y)};
        place.max = place.min + Vec2{side, side};
    }
    object->SetAnchors({0, 0}, {0, 0});
    object->SetSize(place.Size() / std::max(0.001f, object->Parent()->ToWorld().ScaleFactor()));
    const Vec2 toPivot = (object->GetPlacement().pivot - Vec2{0.5f, 0.5f}) * place.Size();
    object->SetWorldPosition(place.Center() + toPivot);
}

void HighlightWindow::HighlightObjects(const Object& highlightedObj1, const Object& highlightedObj2) {
    const Rect a = highlightedObj1.WorldRect(), b = highlightedObj2.WorldRect();
    const Rect screen = object->Parent()->WorldRect();
    const Vec2 low{std::min(a.min.x, b.min.x), std::min(a.min.y, b.min.y)};
    const Vec2 high{std::max(a.max.x, b.max.x), std::max(a.max.y, b.max.y)};
    const auto part = [&](Vec2 corner) {
        const Vec2 from = corner - screen.min, size = screen.Size();
        return Vec2{from.x / std::max(1.f, size.x), from.y / std::max(1.f, size.y)};
    };
    SetAnchors(part(low), part(high));
    SetVisible(true);
}

void HighlightWindow::SetAnchors(Vec2 min, Vec2 max) {
    object->SetAnchors(min, max);
    object->SetSize(Length::Fill, Length::Fill);
    object->SetPosition({});
}
