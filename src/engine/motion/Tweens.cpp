#include "engine/motion/Tweens.h"

#include "engine/device/Time.h"
#include "engine/motion/Calm.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Widgets.h"

namespace {

enum class Moved : uint8_t { Value, Scale, Position, Width, Alpha };

struct Tween {
    Callback<float> set;
    TweenOptions options;
    float seconds = 0;
    float from = 0, to = 1;
    Ref<Object> object = nullptr;  // for those that move an element's property
    Moved moved = Moved::Value;
    float time = 0;
    bool ended = false;
};

std::vector<std::unique_ptr<Tween>>& All() {  // pointers, as a setter may start others
    static auto& all = *new std::vector<std::unique_ptr<Tween>>;
    return all;
}

void Start(Tween tween) {
    for (const auto& other : All()) {
        const bool same = tween.object ? other->object == tween.object && other->moved == tween.moved
                                       : !tween.options.id.empty() && other->options.id == tween.options.id;
        if (same) other->ended = true;
    }
    tween.time = -tween.options.delaySeconds;
    All().push_back(std::make_unique<Tween>(std::move(tween)));
}

// `set` gets the value between what it has now and `to`.
template <class T, class Set>
void Move(Object& object, Moved moved, T from, T to, float seconds, TweenOptions options, Set set) {
    const auto mix = [&object, from, to, set](float part) { set(object, from + (to - from) * part); };
    Start(
        {.set = {&object, mix}, .options = std::move(options), .seconds = seconds, .object = &object, .moved = moved});
}

}  // namespace

void Tweens::Value(float from, float to, float seconds, Callback<float> set, TweenOptions options) {
    Start({.set = std::move(set), .options = std::move(options), .seconds = seconds, .from = from, .to = to});
}

void Tweens::Scale(Object& object, Vec2 to, float seconds, TweenOptions options) {
    Move(object, Moved::Scale, object.GetPlacement().scale, to, seconds, std::move(options),
         [](Object& moving, Vec2 scale) { moving.SetScale(scale); });
}

void Tweens::Position(Object& object, Vec2 to, float seconds, TweenOptions options) {
    Move(object, Moved::Position, object.GetPlacement().position, to, seconds, std::move(options),
         [](Object& moving, Vec2 position) { moving.SetPosition(position); });
}

void Tweens::Width(Object& object, float to, float seconds, TweenOptions options) {
    Move(object, Moved::Width, object.Size().x, to, seconds, std::move(options),
         [](Object& moving, float width) { moving.SetWidth(width); });
}

void Tweens::Alpha(Object& object, float to, float seconds, TweenOptions options) {
    Group* group = object.Get<Group>();
    if (!group) group = object.Add<Group>();
    Move(object, Moved::Alpha, group->alpha, to, seconds, std::move(options),
         [](Object& moving, float alpha) { moving.Get<Group>()->alpha = alpha; });
}

void Tweens::Stop(std::string_view id) {
    for (const auto& tween : All()) tween->ended |= tween->options.id == id;
}

void Tweens::StopAllOf(const Object& object) {
    for (const auto& tween : All()) tween->ended |= tween->object.get() == &object;
}

bool Tweens::IsRunning(std::string_view id) {
    return std::any_of(All().begin(), All().end(), [id](const auto& t) { return !t->ended && t->options.id == id; });
}

void Tweens::Advance() {
    if (!All().empty()) Calm::Disturb();
    const size_t count = All().size();  // what these start begins with the next frame
    for (size_t i = 0; i < count; ++i) {
        Tween& tween = *All()[i];
        if (tween.ended) continue;
        tween.time += static_cast<float>(Time::FrameSeconds());
        if (tween.time < 0) continue;
        const bool arrives = tween.time >= tween.seconds;
        const float part = arrives ? 1 : Eased(tween.options.ease, tween.time / tween.seconds);
        tween.ended = !tween.set;
        if (!tween.ended)
            RunGuarded("a tween's setter", nullptr, [&] { tween.set(tween.from + (tween.to - tween.from) * part); });
        if (!arrives || tween.ended) continue;
        tween.ended = true;
        RunGuarded("a tween's completion", nullptr, tween.options.whenDone);
    }
    std::erase_if(All(), [](const auto& tween) { return tween->ended; });
}

void Tweens::Clear() {
    All().clear();
}
