// Whether a press is meant. What has come up under a finger that was on its way might pay, accept or close something
// unread. So a press counts if a moment ago that button was there, saying the same. Nobody has to tell: the game notes
// a few times a second which buttons lie where, and what is written on them and beside them.
//
// A player who taps again in the same place at once has not looked up. So a button that has changed there counts only
// after a little longer, and the second of two quick taps on one button is taken for a mistake. Buttons that are made
// for quick taps say so:
//
//     playButton: button+QuickTaps
//
// A price in gems or money has to be read as well: with one on the button, each of these times is longer. And a player
// who taps one thing again and again may not be looking at all: a price that comes up there waits for a pause.
#pragma once

#include <functional>

#include "engine/core/Geometry.h"
#include "engine/scene/Component.h"

class QuickTaps : public Component {
    UI_COMPONENT(QuickTaps, Component)
};

namespace Aim {
bool IsMeant(const Object* pressed, Vec2 position, float nearby);       // by a press that begins; null: on nothing
bool IsStillMeant(const Object& pressed, Vec2 position);                // by one that ends
void Answer(const Object& pressed);                                     // which is clicked now
void Look(const Object& root);                                          // once a frame
void Follow(const Object& moved);                                       // by the player, who sees where its buttons go
void SetPriced(std::function<bool(const Object& pressed)> showsPrice);  // in gems or money
void Forget();
}  // namespace Aim
