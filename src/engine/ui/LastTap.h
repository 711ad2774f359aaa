// The second of two quick taps is for what was there at the first. What has come up under the finger since is not
// pressed: it might pay, close or accept something that the player has not seen yet.
#pragma once

#include <functional>

#include "engine/core/Geometry.h"

class Object;

namespace LastTap {
void Touch(Vec2 position);  // each tap, also one that pressed nothing
void Remember(Object& tapped, Vec2 position);
bool IsAnotherMeant(const Object* pressed, Vec2 position, float nearby);  // by a press that begins now
// It stands for something else from now on, such as a list's row that is filled anew.
void IsNew(const Object& element);
// What lies in this list now may have come up under a finger that was on its way to something else. For a moment
// nothing in it is pressed.
void HasMoved(Object& list);
// In the handler of a click that pays or switches to and fro: a second one would undo it unseen.
void TakeNoSecond();
// Prices come up where the player may go on tapping, as on a button that begins one turn after the other: there nothing
// is pressed until no tap has come for a second.
void AwaitPause();
// So it is everywhere with what is dear, such as a button with a price in gems: the game tells.
void SetDear(std::function<bool(const Object& pressed)> isDear);
void Forget();
}  // namespace LastTap
