// Once nobody has touched the game for a while, what moves without end comes to rest: a picture that stays the same is
// not drawn again, and a phone's battery lasts. The next touch, key or screen sets it going again.
//
// At rest: clips and particles that loop, clouds, lights, shines, and what figures do to pass the time. Never: clocks,
// and what has an end. While a tween runs or an animator plays a clip that ends, all else goes on too. A loop is
// `always` needed where the player would take its rest for a game that hangs: the wheel that turns while something
// loads, the hand of a lesson.
//
//     way += speed * seconds * Calm::Pace();      // in code that moves a decoration
//     clip Turn loop always                       # in a template's animator
#pragma once

namespace Calm {
float Pace();                  // 1 while somebody plays, 0 at rest
bool IsForgotten();            // for minutes: then even hints may end, which help whoever only thinks
void Disturb();                // something new is shown
void Touch();                  // somebody is there, which disturbs as well
bool TakeTouch();              // whether somebody has been there since this was last asked
void Advance(double seconds);  // once a frame, by the scene
}  // namespace Calm
