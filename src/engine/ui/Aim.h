// A press is for what the player saw there when the finger set out. What has come up under it since is not pressed: it
// might pay, close or accept something unread. Nobody has to tell: the game looks by itself which buttons lie where,
// lists compare what their rows show, until the finger is lifted. Only what a tap elsewhere brings can be pressed
// at once: who knows the game knows where it will be. But a price, on the button or in its row, must have been there to
// be read, and quick taps at one place are one tap for it. One in gems or money waits until nobody goes on tapping
// there. What it costs stands in an element that is named so: `costText`, `priceDisplay`.
//
// Of two quick taps on one button only the first counts: the second would undo it, or press what it has become. What is
// made for quick ones says so:
//
//     playButton: button+QuickTaps
#pragma once

#include <functional>

#include "engine/core/Geometry.h"
#include "engine/scene/Component.h"

class QuickTaps : public Component {
    UI_COMPONENT(QuickTaps, Component)
};

namespace Aim {
bool IsMeant(Object& pressed, Vec2 position, float nearby);  // by a press that begins now
bool IsStillMeant(const Object& pressed);                    // by the press that ends
void Touch(Vec2 position, float nearby);                     // each tap, also one that pressed nothing
void Tap(const Object& pressed);
void Look(const Object& root);     // once a frame
void Follow(const Object& moved);  // by the player, who sees where it goes
void WillFill(Object& listRow);    // before it shows something, which may be something else
void SetPriced(std::function<bool(const Object& pressed)> showsPrice);
void Forget();
}  // namespace Aim
