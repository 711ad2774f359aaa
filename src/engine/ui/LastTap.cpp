#include "engine/ui/LastTap.h"

#include "engine/device/Time.h"
#include "engine/scene/Object.h"

namespace {

constexpr double kSeconds = 0.25;    // from one tap to the next
constexpr double kWaySeconds = 0.6;  // of a finger that is on its way
constexpr double kPauseSeconds = 1;  // after which whoever taps has looked
constexpr float kDrift = 3;          // of a finger that taps again and again, in parts of what counts as one place

struct Tap {
    Ref<Object> object;
    Vec2 position;
    double seconds = -1;
    bool needsPause = false;
};
Tap last;
Ref<Object> moved;
double movedSeconds = 0;

}  // namespace

void LastTap::Remember(Object& tapped, Vec2 position) {
    last = {&tapped, position, Time::Seconds()};
}
bool LastTap::IsAnotherMeant(const Object* pressed, Vec2 position, float nearby) {
    if (moved && Time::Seconds() - movedSeconds < kWaySeconds && pressed && pressed->IsBelow(*moved)) return true;
    const Vec2 way = position - last.position;
    const bool isAnother = last.object.get() != pressed &&
                           Time::Seconds() - last.seconds < (last.needsPause ? kPauseSeconds : kSeconds) &&
                           std::hypot(way.x, way.y) < (last.needsPause ? kDrift * nearby : nearby);
    if (isAnother && last.needsPause) last.seconds = Time::Seconds();
    return isAnother;
}
void LastTap::IsNew(const Object& element) {
    if (last.object.get() == &element) last.object = {};
}
void LastTap::HasMoved(Object& list) {
    moved = &list;
    movedSeconds = Time::Seconds();
}
void LastTap::TakeNoSecond() {
    last.object = {};
}
void LastTap::AwaitPause() {
    last.seconds = Time::Seconds();
    last.needsPause = true;
}
void LastTap::Forget() {
    last = {};
    moved = {};
}
