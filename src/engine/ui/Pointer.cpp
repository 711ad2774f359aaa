#include "engine/ui/Pointer.h"

#include <limits>
#include <set>

#include "engine/core/Contains.h"
#include "engine/device/ForDevelopers.h"
#include "engine/draw/Renderer.h"
#include "engine/motion/Calm.h"
#include "engine/scene/Scene.h"
#include "engine/template/Fields.h"
#include "engine/ui/Aim.h"
#include "engine/ui/Control.h"
#include "engine/ui/Keyboard.h"
#include "engine/ui/TouchFilter.h"
#include "engine/ui/Widgets.h"

UI_TEMPLATE(TouchBlocker)
UI_TEMPLATE(TouchFilter)

bool TouchFilter::Takes(Vec2 world) const {
    return std::none_of(open.begin(), open.end(), [world](const Ref<Object>& element) {
        return element && element->WorldRect().Contains(world);
    });
}

namespace {

constexpr float kThreshold = 22, kSamePlace = 120;  // canvas units
constexpr float kFinger = 132;                      // canvas units: a smaller button is touched beside it, too
constexpr float kGround = 3;                        // fingers; what is larger both ways is ground, and no button

std::set<int> fingersDown;
PointerInput* input = nullptr;  // of the scene that was made last

template <class Handler>
bool Handles(const Component& component) {
    return component.IsEnabled() && dynamic_cast<const Handler*>(&component);
}

}  // namespace

// Finds the elements that are drawn last at some points. A small button is hit as well where there is only the ground
// that it stands on.
class TouchSearch {
public:
    TouchSearch(const Scene& scene, const std::vector<Vec2>& points, const Object* lookThrough)
        : finger(lookThrough ? 0 : kFinger * scene.CanvasScale()), lookThrough(lookThrough) {
        for (const Vec2 point : points) hits.push_back({point});
    }

    void Visit(Object& object, const Renderer::Place& place, bool catches) {
        if (const Group* group = object.group; group && group->IsEnabled()) catches = catches && group->catchesTouches;
        if (catches && !object.components.empty()) Try(object, place);
        if (object.children.empty()) return;
        const Renderer::Place below = place.Inside(object);
        for (const auto& child : object.children) {
            if (child->IsActive() && child.get() != lookThrough) Visit(*child, below.Of(*child), catches);
        }
    }

    struct Hit {
        Vec2 point;
        Object* top = nullptr;
        int topOrder = std::numeric_limits<int>::min();
        Object* beside = nullptr;  // the nearest small button, drawn above that
        float away = 0;            // the distance to it

        // The small button beside the point, unless another button lies right there.
        Object* Meant(float finger) const {
            const Object* ground = beside ? PointerInput::HandlerOf<PointerHandler>(top) : nullptr;
            const Vec2 size = ground ? ground->WorldRect().Size() : Vec2{};
            const bool isButton = ground && std::min(size.x, size.y) < kGround * finger;
            return beside && !isButton ? beside : top;
        }
    };
    std::vector<Hit> hits;
    float finger;  // world units

private:
    void Try(Object& object, const Renderer::Place& place) {
        const Rect area{{0, 0}, object.Size()};
        const float least = IsPressed(object) ? finger / std::max(0.001f, place.toWorld.ScaleFactor()) : 0;
        const Vec2 margin{std::max(0.f, least - area.max.x) / 2, std::max(0.f, least - area.max.y) / 2};
        const Rect reach{area.min - margin, area.max + margin};
        const Transform toObject = place.toWorld.Inverse();
        for (Hit& hit : hits) {
            const Vec2 point = toObject(hit.point);
            if (!reach.Contains(point) || place.order < hit.topOrder || !place.clip.Contains(hit.point)) continue;
            if (area.Contains(point) && CatchesTouches(object, hit.point)) {
                hit.top = &object;
                hit.topOrder = place.order;
                hit.beside = nullptr;
            } else if (margin != Vec2{}) {
                const float away = std::max({0.f, -point.x, -point.y, point.x - area.max.x, point.y - area.max.y});
                if (hit.beside && away > hit.away) continue;
                hit.beside = &object;
                hit.away = away;
            }
        }
    }
    static bool IsPressed(const Object& object) {
        const Image* image = object.Get<Image>();
        return object.control && Handles<PointerHandler>(*object.control) && (!image || image->catchesTouches);
    }
    static bool CatchesTouches(const Object& object, Vec2 point) {
        bool handles = false;
        for (const auto& component : object.components) {
            if (const auto* filter = dynamic_cast<const TouchFilter*>(component.get())) return filter->Takes(point);
            if (const auto* image = dynamic_cast<const Image*>(component.get()))
                return image->catchesTouches && image->GetSprite();
            handles = handles || Handles<PointerHandler>(*component) || Handles<DragHandler>(*component) ||
                      Handles<DropHandler>(*component) || Handles<HoverHandler>(*component);
        }
        return handles;
    }

    const Object* lookThrough;
};

std::vector<Object*> PointerInput::ObjectsAt(Scene& scene, const std::vector<Vec2>& points, const Object* lookThrough) {
    TouchSearch search(scene, points, lookThrough);
    search.Visit(scene.Root(), Renderer::Place::OfRoot(scene), true);
    std::vector<Object*> top;
    for (const auto& hit : search.hits) top.push_back(hit.Meant(search.finger));
    return top;
}

// ---- Handing events to handlers

template <class Handler>
Object* PointerInput::HandlerOf(Object* object) {
    const auto handles = [](const auto& component) { return Handles<Handler>(*component); };
    for (; object; object = object->Parent()) {
        if (std::any_of(object->components.begin(), object->components.end(), handles)) return object;
    }
    return nullptr;
}

template <class Handler>
void PointerInput::Tell(Object* object, void (Handler::*operation)(PointerEvent&), PointerEvent& event) {
    if (!object || !object->IsActiveInTree()) return;
    std::vector<std::pair<Ref<Component>, Handler*>> told;  // they may add and remove components
    for (const auto& component : object->components) {
        if (Handles<Handler>(*component)) told.push_back({component.get(), dynamic_cast<Handler*>(component.get())});
    }
    for (const auto& [component, handler] : told) {
        if (component) RunGuarded("pointer event", component.get(), [&] { (handler->*operation)(event); });
    }
}

#define POINTER_HANDLER(Handler)                                \
    template Object* PointerInput::HandlerOf<Handler>(Object*); \
    template void PointerInput::Tell<Handler>(Object*, void(Handler::*)(PointerEvent&), PointerEvent&);
POINTER_HANDLER(PointerHandler)
POINTER_HANDLER(HoverHandler)
POINTER_HANDLER(DragHandler)
POINTER_HANDLER(DropHandler)
POINTER_HANDLER(WheelHandler)

// ---- What a pointer does

PointerInput::PointerInput(Scene& scene) : scene(scene) {
    scene.pointer = input = this;
    Aim::Forget();
}
PointerInput::~PointerInput() {
    if (scene.pointer == this) scene.pointer = nullptr;
    if (input == this) input = nullptr;
}

int PointerInput::DragThreshold() const {
    return static_cast<int>(scene.CanvasScale() * kThreshold);
}

const Object* PointerInput::Carried(const PointerEvent& event) {
    const Object* dragged = event.dragging ? event.dragged.get() : nullptr;
    const auto* handler = dragged ? dragged->Get<DragHandler>() : nullptr;
    return handler && handler->IsCarried() ? dragged : nullptr;
}

void PointerInput::Hover(Pointer& pointer, Object* over) {
    std::vector<Ref<Object>> now;
    for (over = HandlerOf<HoverHandler>(over); over; over = HandlerOf<HoverHandler>(over->Parent()))
        now.push_back(over);
    if (now == pointer.entered) return;
    const std::vector<Ref<Object>> before = std::exchange(pointer.entered, now);
    for (const Ref<Object>& left : before) {
        if (!Contains(now, left)) Tell(left.get(), &HoverHandler::OnPointerExit, pointer.event);
    }
    for (size_t i = now.size(); i-- > 0;) {
        if (!Contains(before, now[i])) Tell(now[i].get(), &HoverHandler::OnPointerEnter, pointer.event);
    }
}

void PointerInput::EndPress(PointerEvent& event) {
    const Ref<Object> pressed = std::exchange(event.pressed, {});
    Tell(pressed.get(), &PointerHandler::OnPointerUp, event);
}

bool PointerInput::HandDragOver(Object& from, PointerEvent& event) {
    Object* above = HandlerOf<DragHandler>(from.Parent());
    if (!above) return false;
    event.dragged = above;
    Tell(above, &DragHandler::OnDragStart, event);
    return true;
}

void PointerInput::Down(int number, Vec2 world) {
    Calm::Touch();
    Pointer& pointer = pointers[number];
    if (pointer.isDown) Release(pointer, nullptr);  // its release got lost
    Object* hit = ObjectAt(scene, world);
    PointerEvent& event = pointer.event;
    event = {.pointer = number, .position = world, .pressPosition = world, .dragThreshold = DragThreshold()};
    event.pressed = HandlerOf<PointerHandler>(hit);
    event.dragged = HandlerOf<DragHandler>(hit);
    const bool isMeant = Aim::IsMeant(event.pressed.get(), world, scene.CanvasScale() * kSamePlace);
    if (!isMeant) event.pressed = {};
    pointer.isDown = true;
    if (number > 0) fingersDown.insert(number);
    if (isMeant) Keyboard::PressedOn(hit);
    Hover(pointer, hit);
    Tell(event.pressed.get(), &PointerHandler::OnPointerDown, event);
    Tell(event.dragged.get(), &DragHandler::OnPotentialDrag, event);
}

void PointerInput::Move(int number, Vec2 world) {
    if (number != 0 && !pointers.contains(number)) return;
    Pointer& pointer = pointers[number];
    if (world == pointer.event.position) return;
    Calm::Touch();
    pointer.event.pointer = number;
    pointer.event.delta = world - pointer.event.position;
    pointer.event.position = world;
    if (pointer.isDown && pointer.event.dragged) Drag(pointer.event);
    Hover(pointer, ObjectAt(scene, world, Carried(pointer.event)));
}

void PointerInput::Drag(PointerEvent& event) {
    if (!event.dragging) {
        const Vec2 way = event.position - event.pressPosition;
        if (std::hypot(way.x, way.y) < static_cast<float>(event.dragThreshold)) return;
        event.dragging = true;
        Tell(event.dragged.get(), &DragHandler::OnDragStart, event);
        event.dragging = bool(event.dragged);
        if (event.dragging && event.pressed != event.dragged) EndPress(event);
    }
    if (event.dragging && event.dragged) Aim::Follow(*event.dragged);
    Tell(event.dragged.get(), &DragHandler::OnDrag, event);
}

void PointerInput::Up(int number, Vec2 world) {
    Calm::Touch();
    const auto found = pointers.find(number);
    fingersDown.erase(number);
    if (found == pointers.end() || !found->second.isDown) return;
    Move(number, world);
    Pointer& pointer = found->second;
    Object* below = ObjectAt(scene, world, Carried(pointer.event));
    Release(pointer, below);
    if (number == 0) {
        Hover(pointer, ObjectAt(scene, world));
    } else {
        Hover(pointer, nullptr);
        pointers.erase(number);
    }
}

void PointerInput::Release(Pointer& pointer, Object* below) {
    PointerEvent& event = pointer.event;
    pointer.isDown = false;
    const bool isCarried = Carried(event) != nullptr;
    Tell(event.pressed.get(), &PointerHandler::OnPointerUp, event);
    const bool isClick = event.pressed && HandlerOf<PointerHandler>(below) == event.pressed.get();
    if (isClick && Aim::IsStillMeant(*event.pressed, event.position)) {
        Aim::Answer(*event.pressed);
        Tell(event.pressed.get(), &PointerHandler::OnPointerClick, event);
    }
    if (isCarried) Tell(HandlerOf<DropHandler>(below), &DropHandler::OnDrop, event);
    if (event.dragging) Tell(event.dragged.get(), &DragHandler::OnDragEnd, event);
    event.pressed = event.dragged = {};
    event.dragging = false;
}

void PointerInput::LetGoOf(const Object& hidden) {
    const auto isHidden = [&hidden](const Ref<Object>& object) { return object && object->IsBelow(hidden); };
    std::vector<int> numbers;  // handlers may do anything to the pointers
    for (const auto& [number, pointer] : pointers) numbers.push_back(number);
    for (const int number : numbers) {
        const auto found = pointers.find(number);
        if (found == pointers.end()) continue;
        Pointer& pointer = found->second;
        PointerEvent ended = pointer.event;
        const bool wasDown = pointer.isDown;  // no: it is being released, with the same events
        const bool pressEnds = wasDown && isHidden(ended.pressed), dragEnds = wasDown && isHidden(ended.dragged);
        if (pressEnds) pointer.event.pressed = {};
        if (dragEnds) pointer.event.dragged = {}, pointer.event.dragging = false;
        std::vector<Ref<Object>> left;
        std::copy_if(pointer.entered.begin(), pointer.entered.end(), std::back_inserter(left), isHidden);
        std::erase_if(pointer.entered, isHidden);
        if (pressEnds) Tell(ended.pressed.get(), &PointerHandler::OnPointerUp, ended);
        if (dragEnds && ended.dragging) Tell(ended.dragged.get(), &DragHandler::OnDragEnd, ended);
        for (const Ref<Object>& object : left) Tell(object.get(), &HoverHandler::OnPointerExit, ended);
    }
}

void PointerInput::Cancel() {
    fingersDown.clear();
    for (auto& [number, pointer] : pointers) {
        if (pointer.isDown) Release(pointer, nullptr);
        Hover(pointer, nullptr);
    }
    std::erase_if(pointers, [](const auto& entry) { return entry.first != 0; });
}

bool PointerInput::IsDown() {
    return input && std::ranges::any_of(input->pointers, [](const auto& entry) { return entry.second.isDown; });
}
void PointerInput::LetGo() {
    if (input) input->Cancel();
}

int Fingers::Down() {
    return static_cast<int>(fingersDown.size());
}

void PointerInput::Wheel(Vec2 world, Vec2 movement) {
    Calm::Touch();
    PointerEvent event{.position = world, .pressPosition = world, .delta = movement};
    Tell(HandlerOf<WheelHandler>(ObjectAt(scene, world)), &WheelHandler::OnWheel, event);
}
