// Moves a value from where it is to another one, in its own time:
//
//     Tweens::Scale(*icon, 1.2f, 0.25f);
//     Tweens::Position(*card, {0, 300}, 0.4f, {.ease = Ease::Back, .whenDone = Action::To<&Deck::OnLanded>(this)});
//     Tweens::Value(0, 1, 0.5f, {this, [this](float part) { bar->SetFill(part); }}, {.id = "BarFill"});
//     Tweens::Stop("BarFill");
//
// Tweens move after the routines and before the clips are shown. A new one replaces the one with the same id, or the
// one that moves the same property of the same element. A tween that is stopped, replaced or has lost its owner ends
// where it is and calls nobody.
#pragma once

#include <string>
#include <string_view>

#include "engine/core/Callback.h"
#include "engine/ui/Curve.h"

class Object;

struct TweenOptions {
    std::string id = {};
    Ease ease = Ease::Out;
    float delaySeconds = 0;
    Action whenDone = {};
};

namespace Tweens {
void Value(float from, float to, float seconds, Callback<float> set, TweenOptions options = {});
void Scale(Object& object, Vec2 to, float seconds, TweenOptions options = {});
inline void Scale(Object& object, float to, float seconds, TweenOptions options = {}) {
    Scale(object, Vec2{to, to}, seconds, std::move(options));
}
void Position(Object& object, Vec2 to, float seconds, TweenOptions options = {});  // from its anchors
void Width(Object& object, float to, float seconds, TweenOptions options = {});    // also in a layout
void Alpha(Object& object, float to, float seconds, TweenOptions options = {});    // of its group, added when missing

void Stop(std::string_view id);
void StopAllOf(const Object& object);  // those that move the element itself
bool IsRunning(std::string_view id);

void Advance();  // once a frame, by the scene
void Clear();
}  // namespace Tweens
