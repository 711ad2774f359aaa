#include <limits>

#include "engine/draw/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"

namespace {

bool CatchesTouches(const Object& object) {
    for (const auto& component : object.Components()) {
        if (const auto* image = dynamic_cast<const Image*>(component.get()))
            return image->catchesTouches && image->GetSprite();
        if (dynamic_cast<const PointerHandler*>(component.get())) return true;
    }
    return false;
}

}  // namespace

// Finds the element that is drawn last at a point.
class TouchSearch {
public:
    explicit TouchSearch(Vec2 point) : point(point) {}

    void Visit(Object& object, const Renderer::Place& place, bool catches) {
        if (!object.IsActive()) return;
        const Vec2 local = place.toWorld.Inverse()(point);
        const bool inside = Rect{{0, 0}, object.Size()}.Contains(local) && place.clip.Contains(point);
        if (const Group* group = object.group) catches = catches && group->catchesTouches;
        if (inside && catches && place.order >= topOrder && CatchesTouches(object)) {
            top = &object;
            topOrder = place.order;
        }
        const Renderer::Place below = place.Inside(object);
        for (const auto& child : object.Children()) Visit(*child, below.Of(*child), catches);
    }

    Object* top = nullptr;

private:
    Vec2 point;
    int topOrder = std::numeric_limits<int>::min();
};

Object* PointerInput::ObjectAt(Scene& scene, Vec2 world) {
    TouchSearch search(world);
    search.Visit(scene.Root(), Renderer::Place::OfRoot(scene), true);
    return search.top;
}

Object* PointerInput::HandlerOf(Object* object) {
    while (object && !object->Get<PointerHandler>()) object = object->Parent();
    return object;
}

// Every handling component of the element gets it.
template <class Call>
void PointerInput::Tell(const Ref<Object>& handler, const char* what, Call call) {
    if (!handler) return;
    std::vector<std::pair<Ref<Component>, PointerHandler*>> told;
    for (const auto& component : handler->Components()) {
        if (auto* wanting = dynamic_cast<PointerHandler*>(component.get())) told.push_back({component.get(), wanting});
    }
    for (const auto& [component, wanting] : told) {
        if (component) RunGuarded(what, component.get(), [&] { call(*wanting); });
    }
}

void PointerInput::Down(int pointer, Vec2 world) {
    Press press{HandlerOf(ObjectAt(scene, world)), {pointer, world, world, {}, false}};
    presses[pointer] = press;
    Tell(press.handler, "OnPointerDown", [&](PointerHandler& handler) { handler.OnPointerDown(press.event); });
}

void PointerInput::Move(int pointer, Vec2 world) {
    const auto found = presses.find(pointer);
    if (found == presses.end()) return;
    found->second.event.delta = world - found->second.event.position;
    found->second.event.position = world;
}

void PointerInput::Up(int pointer, Vec2 world) {
    const auto found = presses.find(pointer);
    if (found == presses.end()) return;
    Move(pointer, world);
    const Press press = found->second;
    presses.erase(found);
    Tell(press.handler, "OnPointerUp", [&](PointerHandler& handler) { handler.OnPointerUp(press.event); });
    if (!press.handler || HandlerOf(ObjectAt(scene, world)) != press.handler.get()) return;
    Tell(press.handler, "OnPointerClick", [&](PointerHandler& handler) { handler.OnPointerClick(press.event); });
}
