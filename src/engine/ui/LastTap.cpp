#include "engine/ui/LastTap.h"

#include "engine/device/Time.h"
#include "engine/scene/Object.h"

namespace {

constexpr double kSeconds = 0.25;       // from one tap to the next
constexpr double kWaySeconds = 0.6;     // of a finger that is on its way
constexpr double kPauseSeconds = 1;     // after which whoever taps has looked
constexpr double kGlanceSeconds = 0.5;  // in which nobody finds a price elsewhere on the screen, and means to pay it
constexpr float kDrift = 3;             // of a finger that taps again and again, in parts of what counts as one place

struct Tap {
    Ref<Object> object;
    Vec2 position;
    double seconds = -1;
    bool needsPause = false;
    Ref<Object> dear = {};  // the object, if it was so then
};
Tap last;
std::function<bool(const Object&)> dear;
bool IsDear(const Object& pressed) {
    return dear && dear(pressed);
}
Ref<Object> moved;
double movedSeconds = 0;
Vec2 touched;
double touchSeconds = -1;

}  // namespace

void LastTap::SetDear(std::function<bool(const Object&)> isDear) {
    dear = std::move(isDear);
}
void LastTap::Touch(Vec2 position) {
    touched = position;
    touchSeconds = Time::Seconds();
}
void LastTap::Remember(Object& tapped, Vec2 position) {
    last = {.object = &tapped, .position = position, .seconds = Time::Seconds()};
    if (IsDear(tapped)) last.dear = &tapped;
}
bool LastTap::IsAnotherMeant(const Object* pressed, Vec2 position, float nearby) {
    const double now = Time::Seconds();
    const auto isNear = [&](Vec2 other, float reach) {
        return std::hypot(position.x - other.x, position.y - other.y) < reach;
    };
    const bool isPriceNew = pressed && last.dear.get() != pressed && IsDear(*pressed);
    const bool isInMovedList =
        moved && pressed && pressed->IsBelow(*moved) && now - movedSeconds < (isPriceNew ? kPauseSeconds : kWaySeconds);
    const bool goesOnTapping = isPriceNew && now - touchSeconds < kPauseSeconds && isNear(touched, nearby);
    const double sinceLast = now - last.seconds;
    const bool isAnother = last.object.get() != pressed && sinceLast < (last.needsPause ? kPauseSeconds : kSeconds) &&
                           isNear(last.position, last.needsPause ? kDrift * nearby : nearby);
    const bool isUnread = last.needsPause && isPriceNew && sinceLast < kGlanceSeconds;
    if (isAnother && last.needsPause) last.seconds = now;
    return isInMovedList || goesOnTapping || isAnother || isUnread;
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
    touchSeconds = -1;
}
