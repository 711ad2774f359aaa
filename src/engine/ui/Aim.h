// Whether a press is meant. What has come up under a finger that was on its way might pay, accept or close something
// unread. So a press counts if a moment ago that button was there, saying the same. Nobody has to tell: the game notes
// a few times a second which buttons lie where, and what is written on them and beside them.
//
// For quick taps at one place the moment is longer. So a button takes the second of two for a mistake, and answers
// about twice a second to those that go on. What is made for quick ones says so:
//
//     playButton: button+QuickTaps
//
// Gems and money are not paid by a quick tap. Of slower ones that go on in one place one pays, and only what the first
// of them was aimed at. Who has begun on a price, if too early, and goes on for two seconds wants it.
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
void Follow(const Object& moved);                                       // by the player, who sees where it goes
void SetPriced(std::function<bool(const Object& pressed)> showsPrice);  // in gems or money
void Forget();
}  // namespace Aim
