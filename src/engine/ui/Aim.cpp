#include "engine/ui/Aim.h"

#include <deque>
#include <sstream>

#include "engine/core/Contains.h"
#include "engine/device/Time.h"
#include "engine/motion/Calm.h"
#include "engine/template/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"

UI_TEMPLATE(QuickTaps)

namespace {

constexpr double kQuickSeconds = 0.25;  // from one tap to the next
constexpr double kWaySeconds = 0.3;     // of a finger, once its owner has seen where to
constexpr double kAnswerSeconds = 0.5;  // what a tap brings within these was expected
constexpr double kReadSeconds = 0.6;    // for a price, or for what a row says in place of something else
constexpr double kPauseSeconds = 1;     // after which whoever taps has read a price
constexpr double kInsistSeconds = 2.5;  // who taps a price for so long without a pause means it
constexpr double kHoldSeconds = 10;     // nobody presses a row longer
constexpr double kLookSeconds = 0.05;   // from one look to the next
constexpr float kDrift = 3;             // of a finger that taps again and again, in parts of what counts as one place
constexpr float kFinger = 2.2f;         // likewise; what is smaller is touched beside it, too
constexpr float kGround = 7;            // likewise; what is larger both ways is ground, and no button

struct Tapped {
    Ref<const Object> button;
    double seconds = -1;
    bool isPrice = false;
};
struct Place {
    Ref<const Object> button;
    Rect area;
};
struct Sight {
    double seconds;
    std::vector<Place> places;  // the lowest first
};
struct Filling {
    Ref<const Object> row;
    size_t look;  // before it
    double seconds;
};

std::function<bool(const Object&)> showsPrice;
Tapped last, refused;  // of the same price only its first refusal
Vec2 touchedAt;
double touchedSeconds = -1;
std::deque<Sight> sights;
std::deque<Filling> fillings;
double downSeconds;  // when the last press began

// Clocks run on in what stays the same: "1d 4h", "02:33".
void AddWords(const std::string& text, std::string& words) {
    std::istringstream all(text);
    for (std::string word; all >> word;) {
        const bool isNumber = word[0] >= '0' && word[0] <= '9', isUnit = word.back() >= 'a' && word.back() <= 'z';
        if (!isNumber || !(isUnit || Contains(word, ':'))) words += word;
    }
}

// What is read there and the pictures.
size_t LookOf(const Object& element) {
    std::vector<const Text*> texts;
    std::vector<const Image*> images;
    element.CollectInChildren(texts);
    element.CollectInChildren(images);
    std::string look;
    for (const Text* text : texts) AddWords(text->GetText(), look);
    for (const Image* image : images) {
        if (const Sprite& sprite = image->GetSprite()) look += sprite->name;
    }
    return std::hash<std::string>()(look);
}

std::vector<Place> PlacesIn(const Object& root) {
    std::vector<const Control*> controls;
    root.CollectInChildren(controls);
    const Rect screen = root.Root().WorldRect();
    std::vector<Place> places;
    for (const Control* control : controls) {
        const Rect area = control->object->WorldRect();
        if (screen.Contains(area.Center())) places.push_back({control->object, area});
    }
    return places;
}

bool ShowsAmount(const Object& button) {
    std::vector<const Text*> texts;
    button.CollectInChildren(texts);
    return std::ranges::any_of(
        texts, [](const Text* text) { return text->GetText().find_first_of("0123456789") != std::string::npos; });
}

template <class Condition>
const Place* LastPlace(double seconds, Condition condition) {
    const auto isThen = [&](const Sight& sight) { return sight.seconds <= seconds; };
    const auto then = std::find_if(sights.rbegin(), std::prev(sights.rend()), isThen);  // or the first there is
    const auto found = std::find_if(then->places.rbegin(), then->places.rend(), condition);
    return found == then->places.rend() ? nullptr : &*found;
}
const Place* PlaceOf(const Object& button, double seconds) {
    return LastPlace(seconds, [&](const Place& place) { return place.button.get() == &button; });
}

Rect Grown(Rect area, float least) {
    const Vec2 size = area.Size(), margin{std::max(0.f, least - size.x) / 2, std::max(0.f, least - size.y) / 2};
    return {area.min - margin, area.max + margin};
}

// What the button belongs to, if that has been filled since.
const Filling* FillingOf(const Object& button, double since) {
    const auto found = std::ranges::find_if(fillings, [&](const Filling& filling) {
        return filling.seconds >= since && filling.row && button.IsBelow(*filling.row);
    });
    return found == fillings.end() ? nullptr : &*found;
}
// A list may have moved a row into another of its objects.
bool ShowsTheSame(const Object& pressed, const Object& then, double since) {
    const Filling *now = FillingOf(pressed, since), *before = FillingOf(then, since);
    return now && before ? LookOf(*now->row) == before->look : &pressed == &then && !now;
}

}  // namespace

bool Aim::IsMeant(const Object& pressed, Vec2 position, float nearby) {
    const double now = downSeconds = Time::Seconds();
    const bool isLast = last.button.get() == &pressed;
    const Vec2 way = position - touchedAt;
    const float far = std::hypot(way.x, way.y);
    // Who goes on pressing one button has to pause before it counts again. What has come up there does not wait for
    // that.
    const bool isQuick = far < nearby && now - (isLast ? touchedSeconds : last.seconds) < kQuickSeconds;
    if (isQuick && pressed.Get<CustomButton>()) return isLast && pressed.Get<QuickTaps>();

    const bool isNewPrice = !(isLast && last.isPrice) && showsPrice && showsPrice(pressed);
    if (isNewPrice && far < kDrift * nearby && now - touchedSeconds < kPauseSeconds) {
        if (refused.button.get() != &pressed) refused = {&pressed, now};
        if (now - refused.seconds < kInsistSeconds) return false;
    }

    if (!pressed.Get<Control>() || sights.empty()) return true;
    const auto wasMeant = [&](double setOut) {
        const Place* const then = PlaceOf(pressed, setOut);
        const Place* const aimedAt =
            LastPlace(setOut, [&](const Place& place) { return place.area.Contains(position); });
        if (then && Grown(then->area, kFinger * nearby).Contains(position)) {
            // Two messages above each other may be closed in one go, but nobody pays for what lay below them.
            const bool wasCovered =
                aimedAt && aimedAt != then && !(aimedAt->button && aimedAt->button->IsActiveInTree());
            return ShowsTheSame(pressed, pressed, setOut) && !(wasCovered && ShowsAmount(pressed));
        }
        const Vec2 size = aimedAt ? aimedAt->area.Size() : Vec2{};
        if (aimedAt && std::min(size.x, size.y) < kGround * nearby)
            return aimedAt->button && ShowsTheSame(pressed, *aimedAt->button, setOut);
        // It was not there. What a tap elsewhere has brought may be pressed at once.
        return far > nearby && !isNewPrice && !PlaceOf(pressed, last.seconds) &&
               PlaceOf(pressed, last.seconds + kAnswerSeconds);
    };
    const bool isRead = isNewPrice || FillingOf(pressed, now - kReadSeconds);
    return wasMeant(now - kWaySeconds) && (!isRead || wasMeant(now - kReadSeconds));
}

bool Aim::IsStillMeant(const Object& pressed) {
    return ShowsTheSame(pressed, pressed, downSeconds);
}

void Aim::Touch(Vec2 position) {
    touchedAt = position;
    touchedSeconds = Time::Seconds();
}
void Aim::Tap(Object& pressed) {
    last = {&pressed, Time::Seconds(), showsPrice && showsPrice(pressed)};
}

void Aim::Look(const Object& root) {
    const double now = Time::Seconds();
    const double pause = Calm::Pace() > 0 ? kLookSeconds : kWaySeconds;  // little happens while nobody plays
    if (!sights.empty() && now - sights.back().seconds < pause) return;
    while (sights.size() > 1 && sights[1].seconds < now - kPauseSeconds) sights.pop_front();
    sights.push_back({now, PlacesIn(root)});
}
void Aim::Follow(const Object& moved) {
    const auto isInIt = [&](const auto& each) { return each && each->IsBelow(moved); };
    std::erase_if(fillings, [&](const Filling& filling) { return isInIt(filling.row); });
    const std::vector<Place> now = PlacesIn(moved);
    for (Sight& sight : sights) {
        std::erase_if(sight.places, [&](const Place& place) { return isInIt(place.button); });
        sight.places.insert(sight.places.end(), now.begin(), now.end());
    }
}

void Aim::WillFill(const Object& listRow) {
    const double now = Time::Seconds();
    while (!fillings.empty() && fillings.front().seconds < now - kHoldSeconds) fillings.pop_front();
    // Only what was in sight before: a list that has just opened fills its rows, too.
    const auto isInRow = [&](const Place& at) { return at.button && at.button->IsBelow(listRow); };
    if (!listRow.IsActiveInTree() || sights.empty() || std::ranges::none_of(sights.back().places, isInRow)) return;
    fillings.push_back({&listRow, LookOf(listRow), now});
}

void Aim::SetPriced(std::function<bool(const Object&)> isPriced) {
    showsPrice = std::move(isPriced);
}
void Aim::Forget() {
    last = refused = {};
    touchedSeconds = -1;
    sights.clear();
    fillings.clear();
}
