#include "engine/ui/Aim.h"

#include <cmath>
#include <deque>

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

// What stands on a button and beside it, as in a row of a list.
struct Sign {
    size_t words = 0, amounts = 0;
    friend bool operator==(const Sign&, const Sign&) = default;
};
struct Place {
    Ref<const Object> button;
    Rect area;
    Sign sign;
    bool isUnseen = false;  // it has come up where somebody taps again and again, and has not paused since
};
struct Note {
    double seconds;
    std::vector<Place> places;
};

struct Tap {
    double seconds;
    Vec2 position;
    bool isAgain;  // on what was tapped before, or on what is made for it
};

std::deque<Note> notes;
std::vector<Tap> taps;  // since the last pause
float reach = 0;        // of a finger that taps and drifts
std::function<bool(const Object&)> isPriced;
Ref<const Object> touched, answered;  // the last, and the last button that answered
double answeredSeconds = -1;

// Clocks run on in what stays the same: "1d 4h", "02:33".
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
    const bool changesIt = button.Get<QuickTaps>();  // as an arrow does with each tap
    if (isSmall(*row) && !changesIt) row->CollectInChildren(texts);
    Sign sign;
    for (const Text* text : texts) {
        if (text->object->GetInParents<TextInput>()) continue;  // "Send" may follow right after the last letter
        Read(text->GetText(), sign);
    }
    return sign;
}

// What is still to fade in lies there already, but nobody sees it.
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
    const Vec2 middle = screen.Center();
    std::vector<Place> places;
    for (const Control* control : controls) {
        const Rect area = control->object->WorldRect();
        const Vec2 nearest{std::clamp(middle.x, area.min.x, std::max(area.min.x, area.max.x)),
                           std::clamp(middle.y, area.min.y, std::max(area.min.y, area.max.y))};
        if (!screen.Contains(nearest) || !IsSeen(*control->object)) continue;
        places.push_back({control->object, area, SignOf(*control->object)});
    }
    return places;
}

const Place* Find(const std::vector<Place>& places, const Object& button) {
    const auto found = std::ranges::find_if(places, [&](const Place& place) { return place.button.get() == &button; });
    return found == places.end() ? nullptr : &*found;
}

bool IsTapped(const Rect& area, double since, bool again = false) {
    return std::ranges::any_of(taps, [&](const Tap& tap) {
        const Vec2 away = tap.position - Vec2{std::clamp(tap.position.x, area.min.x, area.max.x),
                                              std::clamp(tap.position.y, area.min.y, area.max.y)};
        return tap.seconds > since && (tap.isAgain || !again) && std::hypot(away.x, away.y) < reach;
    });
}

// Whether the button was there, saying the same, by the last note before then or the first there is. Amounts may run
// on, but not those that somebody pays.
bool WasThere(double seconds, const Object& button, Vec2 position, bool isHasty, bool isPrice) {
    const auto isBefore = [seconds](const Note& note) { return note.seconds <= seconds; };
    const std::vector<Place>& places = std::find_if(notes.rbegin(), std::prev(notes.rend()), isBefore)->places;
    const Place* const then = Find(places, button);
    if (!then) return false;
    const Sign now = SignOf(button);
    if (then->sign.words != now.words || (isPrice && then->sign.amounts != now.amounts)) return false;
    const Rect area = button.WorldRect();  // a small one is touched beside it, too
    const bool wasHere = then->area.Contains(area.Contains(position) ? position : area.Center());
    const bool hasReplaced = std::ranges::any_of(places, [&](const Place& place) {
        const Object* other = place.button.get();
        const bool isHere = other && other->IsActiveInTree() && other->WorldRect().Contains(position);
        return other != &button && place.area.Contains(position) && !isHere;
    });
    // It may have been below what has closed, or on its way to where there was nothing.
    return isHasty ? wasHere && !hasReplaced : wasHere || !hasReplaced;
}

}  // namespace

bool Aim::IsMeant(const Object* pressed, Vec2 position, float nearby) {
    const double now = Time::Seconds();
    if (notes.empty() && pressed) Look(pressed->Root());
    reach = nearby;
    const bool isQuick = pressed && pressed->Get<QuickTaps>(), isLast = pressed && answered.get() == pressed;
    const auto isMeant = [&] {
        if (!pressed || !pressed->Get<Control>() || (isLast && isQuick)) return true;
        const bool isPrice = isPriced && isPriced(*pressed);
        const double slowness = isPrice ? kPriceFactor : 1, again = slowness * kAgainSeconds;
        if (isLast && now - answeredSeconds < again) return false;
        const Place* const place = Find(notes.back().places, *pressed);
        if (isPrice && place && place->isUnseen) return false;
        const bool goesOn = IsTapped({position, position}, now - again);
        const double moment = goesOn ? again : slowness * kMomentSeconds;
        return WasThere(now - moment, *pressed, position, goesOn || isPrice, isPrice);
    }();
    taps.push_back({now, position, isQuick || (!taps.empty() && touched.get() == pressed)});
    touched = pressed;
    return isMeant;
}

bool Aim::IsStillMeant(const Object& pressed, Vec2 position) {
    const bool isPrice = isPriced && isPriced(pressed);
    return !pressed.Get<Control>() || WasThere(Time::Seconds() - kMomentSeconds, pressed, position, false, isPrice);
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
    for (Place& place : places) {
        const Place* const known = notes.empty() ? nullptr : Find(notes.back().places, *place.button);
        const bool isSame = known && known->sign == place.sign;
        place.isUnseen = isSame ? known->isUnseen && IsTapped(place.area, 0) : IsTapped(place.area, 0, true);
    }
    notes.push_back({now, std::move(places)});
}
void Aim::Follow(const Object& moved) {
    std::vector<Place> now = PlacesIn(moved);
    for (Place& place : now) {
        const Place* const known = notes.empty() ? nullptr : Find(notes.back().places, *place.button);
        place.isUnseen = known && known->isUnseen;
    }
    for (Note& note : notes) {
        std::erase_if(note.places, [&](const Place& place) { return place.button && place.button->IsBelow(moved); });
        note.places.insert(note.places.end(), now.begin(), now.end());
    }
}

void Aim::SetPriced(std::function<bool(const Object&)> showsPrice) {
    isPriced = std::move(showsPrice);
}
void Aim::Forget() {
    touched = answered = {};
    answeredSeconds = -1;
    taps.clear();
    notes.clear();
}
