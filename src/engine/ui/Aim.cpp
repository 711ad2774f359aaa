#include "engine/ui/Aim.h"

#include <deque>

#include "engine/device/Time.h"
#include "engine/motion/Calm.h"
#include "engine/template/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"

UI_TEMPLATE(QuickTaps)

namespace {

constexpr double kQuickSeconds = 0.25;  // from one tap to the next
constexpr double kWaySeconds = 0.3;     // of a finger, once its owner has seen where to
constexpr double kReadSeconds = 0.6;    // for a price, or for what a row says in place of something else
constexpr double kPauseSeconds = 1;     // after which whoever taps has read a price
constexpr double kInsistSeconds = 2.5;  // who taps a price for so long without a pause means it
constexpr double kHoldSeconds = 10;     // nobody presses a row longer
constexpr double kLookSeconds = 0.05;   // from one look to the next
constexpr float kDrift = 3;             // of a finger that taps again and again, in parts of what counts as one place
constexpr float kGround = 7;            // likewise; what is larger both ways is ground, and no button

struct Tapped {
    Ref<const Object> object, priced;  // the same, if it showed a price then
    Vec2 position;
    double seconds = -1;
};
struct Sight {
    struct Place {
        Ref<const Object> button;
        Rect area;
    };
    double seconds;
    std::vector<Place> places;
};
struct Filling {
    Ref<const Object> row;
    size_t look;  // before it
    double seconds;
};

std::function<bool(const Object&)> showsPrice;
Tapped last, touched, refused;  // the last: the first time that the price under the finger was
std::deque<Sight> sights;
std::deque<Filling> fillings;
double downSeconds;  // when the last press began

// Amounts and clocks run on in what stays the same. A number that ends a name belongs to it: "Guest1007".
void AddWords(std::string_view text, std::string& words) {
    bool isNumber = false, isName = false;
    for (const char c : text) {
        const bool isDigit = c >= '0' && c <= '9', isLetter = c < 0 || c > '@';
        isName = isName ? isLetter || isDigit : isLetter && !isNumber;
        isNumber = !isName && (isDigit || (isNumber && isLetter));
        if (isLetter || isName) words += c;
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

// The last one up to that moment, or the first there is.
const Sight* SightOf(double seconds) {
    const Sight* found = sights.empty() ? nullptr : &sights.front();
    for (const Sight& sight : sights) found = sight.seconds <= seconds ? &sight : found;
    return found;
}

bool ShowsSomethingElse(const Object& pressed, double since) {
    return std::ranges::any_of(fillings, [&](const Filling& filling) {
        return filling.seconds >= since && filling.row && pressed.IsBelow(*filling.row) &&
               LookOf(*filling.row) != filling.look;
    });
}

}  // namespace

bool Aim::IsMeant(const Object& pressed, Vec2 position, float nearby) {
    const double now = downSeconds = Time::Seconds();
    const auto isNear = [&](const Tapped& tap, float reach) {
        return std::hypot(position.x - tap.position.x, position.y - tap.position.y) < reach;
    };
    const bool isNewPrice = last.priced.get() != &pressed && showsPrice && showsPrice(pressed);
    if (isNewPrice && isNear(touched, kDrift * nearby) && now - touched.seconds < kPauseSeconds) {
        if (refused.object.get() != &pressed) refused = {.object = &pressed, .seconds = now};
        if (now - refused.seconds < kInsistSeconds) return false;
    }
    if (now - last.seconds < kQuickSeconds) {
        const bool isSame = last.object.get() == &pressed;
        if (isSame ? pressed.Get<CustomButton>() && !pressed.Get<QuickTaps>() : isNear(last, nearby)) return false;
    }
    const double setOut = now - (isNewPrice ? kReadSeconds : kWaySeconds);
    const Sight* then = SightOf(setOut);
    if (!then || !pressed.Get<Control>()) return true;
    bool wasAnothers = false;
    for (const auto& [button, area] : then->places) {
        const Vec2 way = area.Center() - pressed.WorldRect().Center(), size = area.Size();
        if (button.get() == &pressed && std::hypot(way.x, way.y) < nearby)
            return !ShowsSomethingElse(pressed, std::min(setOut, now - kReadSeconds));
        wasAnothers |= std::min(size.x, size.y) < kGround * nearby && area.Contains(position);
    }
    return !wasAnothers;
}

bool Aim::IsStillMeant(const Object& pressed) {
    return !ShowsSomethingElse(pressed, downSeconds);
}

void Aim::Touch(Vec2 position) {
    touched = {.position = position, .seconds = Time::Seconds()};
}
void Aim::Tap(Object& pressed, Vec2 position) {
    last = {.object = &pressed, .position = position, .seconds = Time::Seconds()};
    if (showsPrice && showsPrice(pressed)) last.priced = &pressed;
}

void Aim::Look(const Object& root) {
    const double now = Time::Seconds();
    const bool isStill = Calm::Pace() == 0;  // the last sight holds
    if (!sights.empty() && (isStill || now - sights.back().seconds < kLookSeconds)) return;
    while (sights.size() > 1 && sights[1].seconds < now - kPauseSeconds) sights.pop_front();
    std::vector<const Control*> controls;
    root.CollectInChildren(controls);
    Sight& sight = sights.emplace_back(Sight{.seconds = now});
    for (const Control* control : controls) sight.places.push_back({control->object, control->object->WorldRect()});
}
void Aim::Follow() {
    sights.clear();
}

void Aim::WillFill(const Object& listRow) {
    const double now = Time::Seconds();
    while (!fillings.empty() && fillings.front().seconds < now - kHoldSeconds) fillings.pop_front();
    // Only what was in sight before: a list that has just opened fills its rows, too.
    const auto isInRow = [&](const Sight::Place& at) { return at.button && at.button->IsBelow(listRow); };
    if (!listRow.IsActiveInTree() || sights.empty() || std::ranges::none_of(sights.back().places, isInRow)) return;
    fillings.push_back({&listRow, LookOf(listRow), now});
}

void Aim::SetPriced(std::function<bool(const Object&)> isPriced) {
    showsPrice = std::move(isPriced);
}
void Aim::Forget() {
    last = touched = refused = {};
    sights.clear();
    fillings.clear();
}
