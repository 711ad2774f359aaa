#include "engine/ui/ScrollView.h"

#include "engine/device/Time.h"
#include "engine/template/Fields.h"
#include "engine/ui/Aim.h"

UI_TEMPLATE(ScrollView, horizontal, vertical, inertia, elastic)

namespace {

constexpr float kFriction = 2;       // 1/s: a second later an eighth of the speed is left
constexpr float kSpring = 15;        // 1/s: how fast a stretched end comes back
constexpr float kGive = 0.55f;       // how far an end gives way to the finger
constexpr float kStill = 10;         // units/s that nobody sees
constexpr float kFingerMemory = 18;  // 1/s: older movements of the finger count less for the speed it leaves
constexpr float kPutsDown = 150;     // units/s: a finger that leaves at less has put the content down
constexpr float kWheel = 18;         // 1/s: how fast a turn of the wheel is caught up with
constexpr float kCatches = 200;      // units/s: a press on a list that runs faster only stops it

// Beyond an end the content follows the finger less and less, never by more than the view's size.
float Stretched(float beyond, float view) {
    const float part = std::abs(beyond) * kGive / view;
    return std::copysign(view * part / (part + 1), beyond);
}
float Unstretched(float shown, float view) {
    const float part = std::min(std::abs(shown) / view, 0.99f);
    return std::copysign(view * part / (1 - part) / kGive, shown);
}
float Beyond(float position, float low, float high) {
    return position < low ? position - low : position > high ? position - high : 0;
}

}  // namespace

// ---- The content and its ends

// Content that would fill the view is as long as what it holds.
void ScrollView::OnCreated() {
    Object* content = Content();
    if (!content) return;
    Placement place = content->GetPlacement();
    Length width = content->Width(), height = content->Height();
    if (vertical && height.mode == Length::Fill) {
        height = {};
        place.anchorMin.y = place.anchorMax.y = place.pivot.y = 1;
        place.beyond.y = 0;
    }
    if (horizontal && width.mode == Length::Fill) {
        width = {};
        place.anchorMin.x = place.anchorMax.x = place.pivot.x = 0;
        place.beyond.x = 0;
    }
    content->SetSize(width, height);
    content->SetPlacement(place);
}

Object* ScrollView::Content() const {
    return object->Children().empty() ? nullptr : object->Children().front().get();
}
Vec2 ScrollView::ContentPosition() const {
    const Object* content = Content();
    return content ? content->GetPlacement().position : Vec2{};
}
void ScrollView::SetContentPosition(Vec2 position) {
    if (Object* content = Content()) content->SetPosition(position);
}

ScrollView::Ends ScrollView::EndsOf(float Vec2::*axis) const {
    const Object* content = Content();
    if (!content) return {0, 0};
    const Placement& at = content->GetPlacement();
    const float view = object->Size().*axis, size = content->Size().*axis * at.scale.*axis, pivot = at.pivot.*axis;
    const float span = (at.anchorMax.*axis - at.anchorMin.*axis) * view;
    const float corner = at.anchorMin.*axis * view + pivot * (span - size);  // with the position 0
    if (size <= view) return {pivot * (view - size) - corner, pivot * (view - size) - corner};
    return {view - size - corner, -corner};
}

Vec2 ScrollView::NormalizedPosition() const {
    Vec2 result;
    for (const auto axis : {&Vec2::x, &Vec2::y}) {
        const auto [low, high] = EndsOf(axis);
        const float fitting = axis == &Vec2::y ? 1 : 0;
        result.*axis = high > low ? (high - ContentPosition().*axis) / (high - low) : fitting;
    }
    return result;
}
void ScrollView::SetNormalizedPosition(Vec2 normalized) {
    Vec2 position = ContentPosition();
    for (const auto axis : {&Vec2::x, &Vec2::y}) {
        const auto [low, high] = EndsOf(axis);
        position.*axis = high - (high - low) * normalized.*axis;
    }
    SetContentPosition(position);
}

void ScrollView::Stop() {
    run.velocity = run.wheel = {};
}

// ---- Drags

Vec2 ScrollView::ToLocal(Vec2 world) const {
    return object->ToWorld().Inverse()(world);
}

// Code has moved the content, for one because rows were added: a drag goes on from there.
void ScrollView::NoticeMoves() {
    const Vec2 position = ContentPosition();
    if (run.known) {
        run.grabbed = run.grabbed + position - run.placed;
        run.before = run.before + position - run.placed;
    } else {
        run.before = position;
    }
    run.known = true;
    run.placed = position;
}

void ScrollView::MoveTo(Vec2 position) {
    if (position == run.placed) return;
    run.placed = position;
    SetContentPosition(position);
}

void ScrollView::OnPotentialDrag(PointerEvent& event) {
    if (std::hypot(run.velocity.x, run.velocity.y) > kCatches) PointerInput::EndPress(event);
    Stop();
    PointerInput::Tell(PointerInput::HandlerOf<DragHandler>(object->Parent()), &DragHandler::OnPotentialDrag, event);
}

void ScrollView::OnDragStart(PointerEvent& event) {
    const Vec2 way = event.position - event.pressPosition;
    const bool sideways = std::abs(way.x) > std::abs(way.y), upwards = std::abs(way.y) > std::abs(way.x);
    if (((sideways && !horizontal) || (upwards && !vertical)) && PointerInput::HandDragOver(*object, event)) return;
    if (IsDragged()) return;  // by another finger
    NoticeMoves();
    run.pointer = event.pointer;
    run.grabbedAt = ToLocal(event.position);
    run.grabbed = run.placed;
    for (const auto axis : {&Vec2::x, &Vec2::y}) {  // caught while an end is stretched
        const auto [low, high] = EndsOf(axis);
        const float beyond = Beyond(run.placed.*axis, low, high);
        if (beyond != 0 && elastic) run.grabbed.*axis += Unstretched(beyond, object->Size().*axis) - beyond;
    }
}

void ScrollView::OnDrag(PointerEvent& event) {
    if (event.pointer != run.pointer) return;
    NoticeMoves();
    const Vec2 wanted = run.grabbed + ToLocal(event.position) - run.grabbedAt;
    Vec2 position = run.placed;
    for (const auto axis : {&Vec2::x, &Vec2::y}) {
        if (!(axis == &Vec2::x ? horizontal : vertical)) continue;
        const auto [low, high] = EndsOf(axis);
        const float inside = std::clamp(wanted.*axis, low, high), view = object->Size().*axis;
        position.*axis = elastic && view > 0 ? inside + Stretched(wanted.*axis - inside, view) : inside;
    }
    MoveTo(position);
}

void ScrollView::OnDragEnd(PointerEvent& event) {
    if (event.pointer != run.pointer) return;
    run.pointer = -1;
    // The finger's movement since the last frame counts, too: on a slow phone a whole flick may come in one frame.
    if (run.placed != run.before) FollowSpeed(static_cast<float>(Time::FrameSeconds()));
    if (!inertia || std::hypot(run.velocity.x, run.velocity.y) < kPutsDown) run.velocity = {};
}

void ScrollView::OnDisabled() {
    run.pointer = -1;
    Stop();
}

void ScrollView::OnWheel(PointerEvent& event) {
    Vec2 movement = event.delta / object->ToWorld().ScaleFactor();
    if (!vertical && movement.x == 0) {
        if (Object* above = PointerInput::HandlerOf<WheelHandler>(object->Parent())) {
            return PointerInput::Tell(above, &WheelHandler::OnWheel, event);
        }
        movement = {-movement.y, 0};  // a usual mouse has one wheel
    }
    if (IsDragged()) return;  // or the content would run away from where it is put down
    run.velocity = {};
    const Vec2 position = ContentPosition();
    for (const auto axis : {&Vec2::x, &Vec2::y}) {
        if (!(axis == &Vec2::x ? horizontal : vertical)) continue;
        const auto [low, high] = EndsOf(axis);
        const float target = std::clamp(position.*axis + run.wheel.*axis + movement.*axis, low, high);
        run.wheel.*axis = target - position.*axis;
    }
}

// Brings the velocity closer to the finger's speed since `before`.
void ScrollView::FollowSpeed(float seconds) {
    if (seconds <= 0) return;
    const Vec2 speed = (run.placed - run.before) / seconds;
    run.velocity = run.velocity + (speed - run.velocity) * (1 - std::exp(-kFingerMemory * seconds));
}

// ---- Without a finger

void ScrollView::OnLateFrame(float seconds) {
    if (!Content() || seconds <= 0) return;
    NoticeMoves();
    Vec2 position = run.placed;
    if (IsDragged()) {
        FollowSpeed(seconds);
    } else {
        if (horizontal) RunOn(&Vec2::x, seconds, position);
        if (vertical) RunOn(&Vec2::y, seconds, position);
        MoveTo(position);
    }
    run.before = run.placed;
}

// Friction inside, a critically damped spring beyond an end. In short steps, so that the content comes to rest at the
// same place whatever the frame rate.
void ScrollView::RunOn(float Vec2::*axis, float seconds, Vec2& place) {
    const auto [low, high] = EndsOf(axis);
    float &position = place.*axis, &velocity = run.velocity.*axis, &wheel = run.wheel.*axis;
    const bool runs = velocity != 0 || wheel != 0;
    if (runs && Beyond(position, low, high) == 0) Aim::Follow(*object);  // else rows are gone, and it springs back
    if (wheel != 0) {
        const float step = std::abs(wheel) < 0.5f ? wheel : wheel * (1 - std::exp(-kWheel * seconds));
        wheel -= step;
        position = std::clamp(position + step, low, high);
        return;
    }
    constexpr float kStep = 1 / 960.f;
    for (; seconds > 0; seconds -= kStep) {
        const float time = std::min(seconds, kStep), stretched = Beyond(position, low, high);
        if (stretched == 0) {
            const float kept = std::exp(-kFriction * time);
            position += velocity * (1 - kept) / kFriction;
            velocity *= kept;
        } else {
            const float kept = std::exp(-kSpring * time), pull = velocity + kSpring * stretched;
            position += (stretched + pull * time) * kept - stretched;
            velocity = (velocity - kSpring * pull * time) * kept;
        }
        const float beyond = Beyond(position, low, high);
        const bool rests = std::abs(velocity) < kStill && std::abs(beyond) < 0.25f;
        if (!rests && (elastic || beyond == 0)) continue;
        position -= beyond;
        velocity = 0;
        return;
    }
}
