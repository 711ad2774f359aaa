// What moves without end, such as clouds and flags, comes to rest once nobody has touched the game for a while: a
// picture that stays the same is not drawn again, and a phone's battery lasts. It goes on with the next touch, key or
// screen.
//
//     way += speed * seconds * Calm::Pace();      // in code that moves a decoration
//     clip Turn loop always                       # in a template: this one is needed, it goes on
#pragma once

namespace Calm {
float Pace();                  // 1 while somebody plays, 0 at rest
void Disturb();                // somebody is there, or something new is shown
void Advance(double seconds);  // once a frame, by the scene
}  // namespace Calm
