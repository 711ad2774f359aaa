#include "devtools/Flashes.h"

#include "devtools/Monkey.h"
#include "engine/device/Time.h"
#include "engine/motion/Calm.h"
#include "engine/scene/Scene.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Widgets.h"

void Flashes::Collect(const Object& object, const Renderer::Place& place, float alpha, Texts& now) const {
    constexpr float kUnseen = 0.05f, kFaint = 0.5f;  // what comes faintly fades in
    const auto* group = object.Get<Group>();
    alpha *= object.pose.alpha * (group && group->IsEnabled() ? group->alpha : 1);
    if (!object.IsActive() || alpha < kUnseen || object.Get<TextInput>()) return;  // the robot types quickly
    const auto* text = object.Get<::Text>();
    if (text && !text->GetText().empty()) {
        const Vec2 middle = place.toWorld(object.Size() * 0.5f);
        const bool isInView = place.clip.Contains(middle) && object.Root().WorldRect().Contains(middle);
        const bool hasCome = isInView && alpha >= kFaint && !before.contains(&object);
        now[&object] = hasCome ? PathOf(object) + " '" + text->GetText() + "'" : "";
    }
    const Renderer::Place inside = place.Inside(object);
    for (const auto& child : object.Children()) Collect(*child, inside.Of(*child), alpha, now);
}

void Flashes::Look(Scene& scene) {
    constexpr double kLongFrame = 0.05;  // in a long wait much comes and goes between two of them
    constexpr size_t kEnough = 500;
    if (std::exchange(root, &scene.Root()) != &scene.Root()) before.clear();  // another game
    if (Calm::Pace() == 0) return;
    Texts now;
    Collect(scene.Root(), Renderer::Place::OfRoot(scene), 1, now);
    if (before.empty()) {  // the first look: nobody knows since when all this is shown
        for (auto& [object, whatCame] : now) whatCame.clear();
    }
    for (const auto& [object, whatCame] : before) {
        if (whatCame.empty() || now.contains(object)) continue;
        const bool mayTell = Time::FrameSeconds() < kLongFrame && found.size() < kEnough;
        if (mayTell) found += "\n  " + whatCame + " is shown for a single frame";
    }
    before = std::move(now);
}
