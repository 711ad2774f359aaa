#include "engine/ui/Aim.h"

#include <array>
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
constexpr double kCostSeconds = 0.45;   // likewise, where a price has to be read first
constexpr double kReadSeconds = 0.6;    // for what a row says in place of something else
constexpr double kTwiceSeconds = 0.35;  // from one tap to the next, where both would pay
constexpr double kAnswerSeconds = 0.5;  // what a tap brings within these was expected
constexpr double kPauseSeconds = 1;     // after which whoever taps has read a price
constexpr double kInsistSeconds = 2.5;  // who taps a price for so long without a pause means it
constexpr double kLookSeconds = 0.05;   // from one look to the next
constexpr float kFinger = 2.2f;         // in parts of what counts as one place; what is smaller is touched beside it
constexpr float kDrift = 3;             // likewise, of a finger that taps again and again

// Clocks run on in what stays the same: "1d 4h", "02:33".
void AddWords(const std::string& text, std::string& words) {
    std::istringstream all(text);
    for (std::string word; all >> word;) {
        const bool isNumber = word[0] >= '0' && word[0] <= '9', isUnit = word.back() >= 'a' && word.back() <= 'z';
        if (!isNumber || !(isUnit || Contains(word, ':'))) words += word;
    }
}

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

// What it costs stands in an element that is named so: `costText`, `priceDisplay`.
bool ShowsCost(const Object& element) {
    for (const auto& part : element.Children()) {
        const auto isIn = [&part](const char* word) { return part->name.find(word) != std::string::npos; };
        const bool isCost = std::ranges::any_of(std::array{"cost", "Cost", "price", "Price"}, isIn);
        if (part->IsActive() && (isCost || ShowsCost(*part))) return true;
    }
    return false;
}

// On a row that a list fills: it may show something else each time.
class FilledRow : public Component {
    UI_COMPONENT(FilledRow, Component)
public:
    void WillFill() {
        changedSeconds = ChangedSeconds();
        filledSeconds = Time::Seconds();
        lookBefore = LookOf(*object);
        isAsPressed = false;
    }
    double ChangedSeconds() const { return LookOf(*object) == lookBefore ? changedSeconds : filledSeconds; }
    void Press() {
        pressedLook = LookOf(*object);
        isAsPressed = true;
    }
    bool IsAsPressed() const { return isAsPressed || LookOf(*object) == pressedLook; }

protected:
    void OnCreated() override { Press(); }  // a finger may be on it

private:
    double changedSeconds = 0, filledSeconds = 0;
    size_t lookBefore = 0, pressedLook = 0;
    bool isAsPressed = true;  // nobody has filled it since
};
UI_TEMPLATE(FilledRow)

struct Place {
    Ref<const Object> button;
    Rect area;
};
struct Sight {
    double seconds;
    std::vector<Place> places;  // the lowest first
};

std::function<bool(const Object&)> showsPrice;
Ref<const Object> last, refused;  // that was tapped, and the last price that was not to be paid yet
double lastSeconds = -1, refusedSeconds = -1;
Vec2 touchedAt;
double touchedSeconds = -1, begunSeconds = -1;  // those at one place without a pause are one
std::deque<Sight> sights;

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

// The last one before then, or the first there is.
auto SightBefore(double seconds) {
    const auto isThen = [&](const Sight& sight) { return sight.seconds < seconds; };
    return std::find_if(sights.rbegin(), std::prev(sights.rend()), isThen);
}
bool WasThere(const Object& element, double seconds) {
    const auto isInIt = [&](const Place& place) { return place.button && place.button->IsBelow(element); };
    return std::ranges::any_of(SightBefore(seconds)->places, isInIt);
}

Rect Grown(Rect area, float least) {
    const Vec2 size = area.Size(), margin{std::max(0.f, least - size.x) / 2, std::max(0.f, least - size.y) / 2};
    return {area.min - margin, area.max + margin};
}

// Whether the button has lain under the finger since then, and nothing above it that has gone.
bool HasLainThere(const Object& button, Vec2 position, float finger, double since, bool mayBeCovered) {
    const auto isSeen = [&](const Sight& sight) {
        const auto isMet = [&](const Place& place) {
            const bool isGone = !place.button || !place.button->IsActiveInTree();
            return place.button.get() == &button || (!mayBeCovered && isGone && place.area.Contains(position));
        };
        const auto met = std::find_if(sight.places.rbegin(), sight.places.rend(), isMet);
        return met != sight.places.rend() && met->button.get() == &button &&
               Grown(met->area, finger).Contains(position);
    };
    return std::all_of(sights.rbegin(), std::next(SightBefore(since)), isSeen);
}

bool IsNear(Vec2 position, float nearby) {
    const Vec2 way = position - touchedAt;
    return std::hypot(way.x, way.y) < nearby;
}

}  // namespace

bool Aim::IsMeant(Object& pressed, Vec2 position, float nearby) {
    auto* row = pressed.GetInParents<FilledRow>();
    if (row) row->Press();
    const bool isLast = last.get() == &pressed, isQuick = pressed.Get<QuickTaps>();
    if (!pressed.Get<Control>() || (isLast && isQuick)) return true;

    const bool isPrice = showsPrice && showsPrice(pressed);
    const bool isRead = isPrice || (!isQuick && ShowsCost(row ? *row->object : pressed));
    const double now = Time::Seconds(), untouched = now - touchedSeconds, sinceLast = now - lastSeconds;
    const bool isNear = IsNear(position, nearby);
    // Who goes on tapping has to pause before it counts again. What has come up there does not wait for that.
    if (isNear && (isLast ? untouched : sinceLast) < kQuickSeconds) return false;
    if (isNear && isRead && untouched < kTwiceSeconds && now - begunSeconds < kPauseSeconds) return false;
    if (isPrice && untouched < kPauseSeconds && IsNear(position, kDrift * nearby)) {
        if (refused.get() != &pressed) refused = &pressed, refusedSeconds = now;
        if (now - refusedSeconds < kInsistSeconds) return false;
    }
    if (sights.empty()) return true;
    const double changed = row ? row->ChangedSeconds() : 0, setOut = now - (isRead ? kCostSeconds : kWaySeconds);
    if (changed > std::max(now - kReadSeconds, sights.front().seconds) && WasThere(*row->object, changed)) return false;
    if (HasLainThere(pressed, position, kFinger * nearby, setOut, !isRead)) return true;
    // What a tap elsewhere has brought may be pressed at once.
    return !isRead && !isNear && !WasThere(pressed, lastSeconds) && WasThere(pressed, lastSeconds + kAnswerSeconds);
}

bool Aim::IsStillMeant(const Object& pressed) {
    const auto* row = pressed.GetInParents<FilledRow>();
    return !row || row->IsAsPressed();
}

void Aim::Touch(Vec2 position, float nearby) {
    const double now = Time::Seconds();
    if (!IsNear(position, nearby) || now - touchedSeconds > kTwiceSeconds) begunSeconds = now;
    touchedAt = position;
    touchedSeconds = now;
}
void Aim::Tap(const Object& pressed) {
    last = &pressed;
    lastSeconds = begunSeconds = Time::Seconds();
}

void Aim::Look(const Object& root) {
    const double now = Time::Seconds();
    const double pause = Calm::Pace() > 0 ? kLookSeconds : kWaySeconds;  // little happens while nobody plays
    if (!sights.empty() && now - sights.back().seconds < pause) return;
    while (sights.size() > 1 && sights[1].seconds < now - kPauseSeconds) sights.pop_front();
    sights.push_back({now, PlacesIn(root)});
}
void Aim::Follow(const Object& moved) {
    const std::vector<Place> now = PlacesIn(moved);
    for (Sight& sight : sights) {
        std::erase_if(sight.places, [&](const Place& place) { return place.button && place.button->IsBelow(moved); });
        sight.places.insert(sight.places.end(), now.begin(), now.end());
    }
}

void Aim::WillFill(Object& listRow) {
    auto* row = listRow.Get<FilledRow>();
    (row ? row : listRow.Add<FilledRow>())->WillFill();
}

void Aim::SetPriced(std::function<bool(const Object&)> isPriced) {
    showsPrice = std::move(isPriced);
}
void Aim::Forget() {
    last = refused = {};
    lastSeconds = touchedSeconds = -1;
    sights.clear();
}
