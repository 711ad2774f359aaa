// An object's rectangle: where it lies, its size, and the layout that keeps both up to date. Only what changed is
// visited: placeChildren says that an object's children have to be placed again, changedBelow that something further
// down has.
#include "engine/scene/Scene.h"
#include "engine/ui/Widgets.h"

namespace {
constexpr float kNotMeasured = -2;  // -1 means: as wide as it likes
constexpr float kDegrees = 3.14159265f / 180;
// How often elements may be laid out again in one layout: those that keep changing each other must not stop the game.
constexpr int kMostRounds = 200;
bool settling = false;
int roundsLeft = 0;
}  // namespace

// ---- Writing

void Object::SetPlacement(const Placement& value) {
    if (value == placement) return;
    placement = value;
    if (parent) parent->MarkForLayout();
}
void Object::SetPosition(Vec2 position) {
    if (position == placement.position) return;
    placement.position = position;
    if (parent) parent->MarkForLayout();
}
// Scale and rotation change no layout.
void Object::SetScale(Vec2 scale) {
    placement.scale = scale;
}
void Object::SetRotation(float degrees) {
    placement.rotation = degrees;
}
void Object::SetAnchors(Vec2 min, Vec2 max) {
    placement.anchorMin = min;
    placement.anchorMax = max;
    if (parent) parent->MarkForLayout();
}
void Object::FillParent() {
    Placement filling;
    filling.anchorMin = {0, 0};
    filling.anchorMax = {1, 1};
    filling.scale = placement.scale;
    width = height = {Length::Fill, 0};
    SetPlacement(filling);
}
void Object::SetSize(Length newWidth, Length newHeight) {
    if (newWidth == width && newHeight == height) return;
    width = newWidth;
    height = newHeight;
    measuredFor = kNotMeasured;
    WishChanged();
}
void Object::SetStretch(Vec2 factor) {
    if (factor == stretch) return;
    stretch = factor;
    measuredFor = kNotMeasured;
    WishChanged();
}
void Object::SetIgnoreLayout(bool ignore) {
    if (ignore == ignoreLayout) return;
    ignoreLayout = ignore;
    WishChanged();
}

// ---- Reading

Vec2 Object::Size() const {
    SettleLayout();
    return size;
}

Vec2 Object::ShownScale() const {
    return placement.scale * Vec2{pose.scaleX, pose.scaleY} * pose.scale;
}
Transform Object::ToParent() const {
    const float angle = (placement.rotation + pose.rotation) * kDegrees;
    const float cosine = angle == 0 ? 1 : std::cos(angle), sine = angle == 0 ? 0 : std::sin(angle);
    const Vec2 scale = ShownScale() * pressScale;
    const Vec2 pivot = placement.pivot * size, at = corner + pivot + pose.move;
    Transform result{cosine * scale.x, sine * scale.x, -sine * scale.y, cosine * scale.y, 0, 0};
    result.x = at.x - result.a * pivot.x - result.c * pivot.y;
    result.y = at.y - result.b * pivot.x - result.d * pivot.y;
    return result;
}
Transform Object::ToWorld() const {
    SettleLayout();
    if (!parent) {
        const float scale = scene ? scene->CanvasScale() : 1;
        return {scale, 0, 0, scale, 0, 0};
    }
    return parent->ToWorld() * ToParent();
}
// Computed from the anchors, so it also holds for an element that is switched off, whose corner may be out of date.
Vec2 Object::PlacedPivot() const {
    const Vec2 span = placement.anchorMax - placement.anchorMin;
    return (placement.anchorMin + placement.pivot * span) * parent->size + placement.position + pose.move;
}
Vec2 Object::WorldPosition() const {
    if (!parent || (parent->layout && !ignoreLayout)) return ToWorld()(placement.pivot * size);
    const Transform toWorld = parent->ToWorld();  // lays out, and a hook may destroy this one then
    return parent ? toWorld(PlacedPivot()) : Vec2{};
}
void Object::SetWorldPosition(Vec2 point) {
    if (!parent) return;
    const Transform toParent = parent->ToWorld().Inverse();
    if (parent->layout && !ignoreLayout) {
        return SetPosition(placement.position + toParent(point) - toParent(WorldPosition()));
    }
    // From its anchors, not from where it is now: layouts leave out what is switched off.
    const Vec2 low = placement.anchorMin * parent->size, high = placement.anchorMax * parent->size;
    SetPosition(toParent(point) - pose.move - low - placement.pivot * (high - low));
}
Rect Object::WorldRect() const {
    const Transform toWorld = ToWorld();
    Rect box{toWorld({0, 0}), toWorld({0, 0})};
    for (const Vec2 corner : {Vec2{size.x, 0}, Vec2{size.x, size.y}, Vec2{0, size.y}}) {
        const Vec2 point = toWorld(corner);
        box.min = {std::min(box.min.x, point.x), std::min(box.min.y, point.y)};
        box.max = {std::max(box.max.x, point.x), std::max(box.max.y, point.y)};
    }
    return box;
}

// ---- Layout

// As RunGuarded, without its cost for each measure.
Vec2 Object::MeasureGuarded(Component& component, float room) {
    try {
        return component.OnMeasure(room);
    } catch (...) {
        const std::exception_ptr failure = std::current_exception();
        RunGuarded("OnMeasure", &component, [failure] { std::rethrow_exception(failure); });
        return {-1, -1};
    }
}

Vec2 Object::Measure(float availableWidth) {
    if (measuredFor == availableWidth) return measured;
    Vec2 asked{width.mode == Length::Fixed ? width.value : -1, height.mode == Length::Fixed ? height.value : -1};
    if (asked.x < 0 || asked.y < 0) {
        const float room = asked.x >= 0 ? asked.x : availableWidth;
        Vec2 content;
        if (wanted & HookProbe::Measure) {
            for (const auto& component : components) {
                if (!(component->wanted & HookProbe::Measure)) continue;
                const Vec2 size = MeasureGuarded(*component, room);
                content = {std::max(content.x, size.x), std::max(content.y, size.y)};
            }
        }
        if (asked.x < 0) asked.x = content.x;
        if (asked.y < 0) asked.y = content.y;
    }
    measuredFor = availableWidth;
    return measured = asked * stretch;
}

void Object::ContentChanged() {
    const float width = measuredFor;
    const Vec2 before = measured;
    measuredFor = kNotMeasured;
    if (!FollowsContent()) return;
    if (width != kNotMeasured && Measure(width) == before) return;  // most changed texts keep their size
    WishChanged();
}

// Whether the place it gets depends on what it holds. A layout also asks those that fill what is left.
bool Object::FollowsContent() const {
    const bool inLayout = parent && parent->layout && !ignoreLayout;
    const auto follows = [inLayout](Length side) {
        return side.mode == Length::Content || (inLayout && side.mode == Length::Fill);
    };
    return follows(width) || follows(height);
}

void Object::WishChanged() {
    for (Object* object = this; object->parent; object = object->parent) {
        Object& above = *object->parent;
        above.measuredFor = kNotMeasured;
        above.MarkForLayout();
        if (!above.layout || !above.FollowsContent()) break;  // nothing further up can depend on it
    }
}

void Object::MarkForLayout() {
    placeChildren = true;
    for (Object* object = parent; object && !object->changedBelow; object = object->parent) object->changedBelow = true;
}

void Object::SettleLayout() const {
    if (!scene || settling) return;
    Object& root = *scene->root;
    if (root.placeChildren || root.changedBelow) root.LayOutNow();
}

void Object::LayOutNow() {
    if (settling) return;
    settling = true;
    roundsLeft = kMostRounds;
    struct Reset {
        ~Reset() { settling = false; }
    } reset;
    Arrange();
}

void Object::Arrange() {
    // Rectangle hooks may ask for another round; more than a few mean that two elements chase each other.
    for (int round = 0; round < 4 && (placeChildren || changedBelow); ++round) {
        if (round > 0 && roundsLeft-- <= 0) return;
        if (placeChildren) {
            placeChildren = false;
            if (layout) layout->Place();
            ArrangeChildren();
        }
        changedBelow = false;
        for (size_t i = 0; i < children.size(); ++i) {
            if (children[i]->active) children[i]->Arrange();
        }
    }
}

void Object::ArrangeChildren() {
    for (size_t i = 0; i < children.size(); ++i) {
        Object& child = *children[i];
        if (!child.active || (layout && !child.ignoreLayout)) continue;
        const Placement& at = child.placement;
        const Vec2 low = at.anchorMin * size, span = (at.anchorMax - at.anchorMin) * size;
        const auto spans = [](Length side, float from, float to) {
            return side.mode == Length::Fill || (side.mode == Length::Content && from != to);
        };
        Vec2 childSize = (span + at.beyond) * child.stretch;
        if (!spans(child.width, at.anchorMin.x, at.anchorMax.x)) childSize.x = child.Measure(size.x).x;
        if (!spans(child.height, at.anchorMin.y, at.anchorMax.y)) childSize.y = child.Measure(childSize.x).y;
        if (child.aspect && child.aspect->IsEnabled()) childSize = child.aspect->SizeIn(size) * child.stretch;
        const Vec2 lowerLeft = low + at.pivot * span + at.position - at.pivot * childSize;
        child.PlaceIn({lowerLeft, lowerLeft + childSize});
    }
}

void Object::PlaceIn(Rect cell) {
    corner = cell.min;
    const Vec2 newSize = cell.Size();
    if (newSize == size) return;
    size = newSize;
    placeChildren = true;
    if (!(wanted & HookProbe::RectChanged)) return;
    for (size_t i = 0; i < components.size(); ++i) {
        Component& component = *components[i];
        if (!(component.wanted & HookProbe::RectChanged) || !component.awake) continue;
        RunGuarded("OnRectChanged", &component, [&] { component.OnRectChanged(); });
    }
}
