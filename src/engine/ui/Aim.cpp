#include "engine/ui/Aim.h"

#include <cmath>
#include <deque>
#include <optional>

#include "engine/device/Time.h"
#include "engine/template/Fields.h"
#include "engine/ui/TextInput.h"

UI_TEMPLATE(QuickTaps)

namespace {

constexpr double kMomentSeconds = 0.25;  // from the look to the touch
constexpr double kAgainSeconds = 0.3;    // from one tap to the next in that place: whoever is quicker has not looked up
constexpr double kPriceFactor = 2.5;     // what costs gems or money is read, too
constexpr double kNoteSeconds = 0.05;    // from one note to the next
constexpr float kRowSize = 300;          // canvas units; what is larger both ways is no row

// The texts on a button and beside it, as in a row of a list, but not those on other buttons.
struct Sign {
    size_t words = 0, amounts = 0;
};
struct Place {
    Ref<const Object> button;
    Rect area;
    std::optional<Sign> sign;  // none: it lies outside the screen
    Vec2 cameTo{};             // where it has come to without the player moving it
    // It has come up where the player keeps tapping, without a pause since.
    bool isUnseen = false;
};
struct Note {
    double seconds;
    std::vector<Place> places;
};

struct Tap {
    double seconds;
    Vec2 position;
    // On the button that was clicked last, on one made for quick taps, or beside all buttons for the second time in a
    // row.
    bool isAgain;
    bool isOnButton;
};

std::deque<Note> notes;
std::vector<Tap> taps;  // since the last pause
float reach = 0;        // of a finger that taps and drifts
std::function<bool(const Object&)> isPriced;
Ref<const Object> answered;  // the last button that did
double answeredSeconds = -1;

// Clocks such as "1d 4h" and "02:33" are left out: they run on while all else stays the same.
void Read(std::string_view text, Sign& sign) {
    const auto isDigit = [](char letter) { return letter >= '0' && letter <= '9'; };
    while (!text.empty()) {
        const std::string_view word = text.substr(0, text.find(' '));
        text.remove_prefix(std::min(word.size() + 1, text.size()));
        const bool isAmount = !word.empty() && (isDigit(word[0]) || (word.size() > 1 && isDigit(word[1])));
        const bool isClock = isAmount && (word.find(':') != word.npos || (word.back() >= 'a' && word.back() <= 'z'));
        size_t& sum = isAmount ? sign.amounts : sign.words;
        if (!isClock) sum = sum * 31 + std::hash<std::string_view>()(word);
    }
}

Sign SignOf(const Object& button) {
    const auto isSmall = [](const Object& one) { return std::min(one.Size().x, one.Size().y) < kRowSize; };
    const Object* row = &button;
    while (isSmall(*row) && row->Parent() && isSmall(*row->Parent())) row = row->Parent();
    std::vector<const Text*> texts;
    const bool changesIt = button.Get<QuickTaps>();  // each quick tap, as on an arrow, changes the row
    if (isSmall(*row) && !changesIt) row->CollectInChildren(texts);
    Sign sign;
    for (const Text* text : texts) {
        if (text->object->GetInParents<TextInput>()) continue;  // typing changes it, and "Send" may follow at once
        const auto* owner = text->object->GetInParents<Control>();
        if (owner && !owner->object->IsBelow(button) && !button.IsBelow(*owner->object)) continue;
        Read(text->GetText(), sign);
    }
    return sign;
}

// A button that is still to fade in lies there already, but nobody sees it.
bool IsSeen(const Object& button) {
    for (const Object* each = &button; each; each = each->Parent()) {
        const auto* group = each->Get<Group>();
        if (group && group->alpha <= 0) return false;
    }
    return true;
}

std::vector<Place> PlacesIn(const Object& root) {
    std::vector<const Control*> controls;
    root.CollectInChildren(controls);
    const Rect screen = root.Root().WorldRect();
    std::vector<Place> places;
    for (const Control* control : controls) {
        if (!IsSeen(*control->object)) continue;
        const Rect area = control->object->WorldRect();
        Place& place = places.emplace_back(Place{.button = control->object, .area = area, .cameTo = area.Center()});
        const bool isInside = area.min.x < screen.max.x && area.max.x > screen.min.x && area.min.y < screen.max.y &&
                              area.max.y > screen.min.y;
        if (isInside) place.sign = SignOf(*control->object);
    }
    return places;
}

// Notes differ little: what lies at one index in one of them lies near it in the others.
const Place* Find(const std::vector<Place>& places, const Object& button, size_t index = 0) {
    for (size_t i = 0; i < places.size(); ++i) {
        const Place& place = places[(index + i) % places.size()];
        if (place.button.get() == &button) return &place;
    }
    return nullptr;
}

bool IsNear(Vec2 one, Vec2 other) {
    return std::hypot(one.x - other.x, one.y - other.y) < reach;
}
bool IsTapped(const Rect& area, double since, bool again = false) {
    return std::ranges::any_of(taps, [&](const Tap& tap) {
        const Vec2 nearest{std::clamp(tap.position.x, area.min.x, area.max.x),
                           std::clamp(tap.position.y, area.min.y, area.max.y)};
        return tap.seconds > since && (tap.isAgain || !again) && IsNear(tap.position, nearest);
    });
}

bool SaysSame(const std::optional<Sign>& one, const std::optional<Sign>& other, bool isPrice) {
    return !one || !other || (one->words == other->words && (!isPrice || one->amounts == other->amounts));
}

// Whether the button was there, saying the same, by the last note before then or the first there is. Amounts may run
// on, but not those that somebody pays.
bool WasThere(double seconds, const Object& button, Vec2 position, bool isHasty, bool isPrice) {
    const auto isBefore = [seconds](const Note& note) { return note.seconds <= seconds; };
    const std::vector<Place>& places = std::find_if(notes.rbegin(), std::prev(notes.rend()), isBefore)->places;
    const Place* const then = Find(places, button);
    if (!then) return false;
    if (!SaysSame(then->sign, SignOf(button), isPrice)) return false;
    const Rect area = button.WorldRect();  // a small one is touched beside it, too
    const bool wasHere = then->area.Contains(area.Contains(position) ? position : area.Center());
    const bool hasReplaced = std::ranges::any_of(places, [&](const Place& place) {
        const Object* other = place.button.get();
        const bool isHere = other && other->IsActiveInTree() && other->WorldRect().Contains(position);
        return other != &button && place.area.Contains(position) && !isHere;
    });
    // Unless the player is hasty, it may also have lain below something that has closed, or moved to an empty place.
    return isHasty ? wasHere && !hasReplaced : wasHere || !hasReplaced;
}

}  // namespace

bool Aim::IsMeant(const Object* pressed, Vec2 position, float nearby) {
    const double now = Time::Seconds();
    if (notes.empty() && pressed) Look(pressed->Root());
    reach = nearby;
    const bool isButton = pressed && pressed->Get<Control>(), isLast = isButton && answered.get() == pressed;
    const bool isQuick = isButton && pressed->Get<QuickTaps>();
    const auto isMeant = [&] {
        if (!isButton || (isLast && isQuick)) return true;
        const bool isPrice = isPriced && isPriced(*pressed);
        const double slowness = isPrice ? kPriceFactor : 1, again = slowness * kAgainSeconds;
        if (isLast && now - answeredSeconds < again) return false;
        const Place* const place = Find(notes.back().places, *pressed);
        if (isPrice && place && place->isUnseen) return false;
        const bool goesOn = IsTapped({position, position}, now - again);
        const double moment = goesOn ? again : slowness * kMomentSeconds;
        return WasThere(now - moment, *pressed, position, goesOn || isPrice, isPrice);
    }();
    taps.push_back(
        {now, position, isQuick || isLast || (!isButton && !taps.empty() && !taps.back().isOnButton), isButton});
    return isMeant;
}

bool Aim::IsStillMeant(const Object& pressed, Vec2 position) {
    if (!pressed.Get<Control>()) return true;
    const double now = Time::Seconds();
    const bool isLast = answered.get() == &pressed && !pressed.Get<QuickTaps>();
    if (isLast && now - answeredSeconds < kAgainSeconds) return false;  // another finger lay on it, too
    return WasThere(now - kMomentSeconds, pressed, position, false, isPriced && isPriced(pressed));
}

void Aim::Answer(const Object& pressed) {
    answered = &pressed;
    answeredSeconds = Time::Seconds();
}

void Aim::Look(const Object& root) {
    const double now = Time::Seconds();
    if (!notes.empty() && now - notes.back().seconds < kNoteSeconds) return;
    constexpr double kPauseSeconds = kPriceFactor * kAgainSeconds;
    while (notes.size() > 1 && notes[1].seconds < now - kPauseSeconds) notes.pop_front();
    std::erase_if(taps, [now](const Tap& tap) { return tap.seconds < now - kPauseSeconds; });
    std::vector<Place> places = PlacesIn(root);
    for (size_t i = 0; i < places.size(); ++i) {
        Place& place = places[i];
        const Place* const known = notes.empty() ? nullptr : Find(notes.back().places, *place.button, i);
        const bool isSame = known && SaysSame(known->sign, place.sign, false) && IsNear(place.cameTo, known->cameTo);
        if (isSame) place.cameTo = known->cameTo;
        place.isUnseen =
            (known && known->isUnseen && IsTapped(place.area, 0)) || (!isSame && IsTapped(place.area, 0, true));
    }
    notes.push_back({now, std::move(places)});
}
void Aim::Follow(const Object& moved) {
    const std::vector<Place> now = PlacesIn(moved);
    for (Note& note : notes) {
        size_t next = 0;
        for (Place& place : note.places) {
            if (!place.button || !place.button->IsBelow(moved)) continue;
            const Place* const here = Find(now, *place.button, next);
            if (!here) continue;
            place.area = here->area;
            place.cameTo = here->cameTo;
            next = static_cast<size_t>(here - now.data()) + 1;
        }
    }
}

void Aim::SetPriced(std::function<bool(const Object&)> showsPrice) {
    isPriced = std::move(showsPrice);
}
void Aim::Forget() {
    answered = {};
    answeredSeconds = -1;
    taps.clear();
    notes.clear();
}
