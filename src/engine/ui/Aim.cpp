#include "engine/ui/Aim.h"

#include <cmath>
#include <deque>

#include "engine/device/Time.h"
#include "engine/template/Fields.h"
#include "engine/ui/TextInput.h"

UI_TEMPLATE(QuickTaps)

namespace {

constexpr double kMomentSeconds = 0.25, kLongMomentSeconds = 0.4;  // from the look to the touch
constexpr double kQuickSeconds = 0.3, kPauseSeconds = 0.7;         // from one tap to the next: shorter, longer
constexpr double kInsistSeconds = 2;                               // of tapping at a price, and at nothing else
constexpr double kNoteSeconds = 0.05;                              // from one note to the next
constexpr float kRowSize = 300;                                    // canvas units; what is larger both ways is no row

struct Place {
    Ref<const Object> button;
    Rect area;
    size_t says;
};
struct Note {
    double seconds;
    std::vector<Place> places;
};

std::deque<Note> notes;
std::function<bool(const Object&)> isPriced;
Ref<const Object> answered, aimedAt;  // by the first of the taps that go on in one place, until something answers
Ref<const Object> begunOn;            // likewise, whether it was aimed at or not
double answeredSeconds = -1, touchedSeconds = -1, begunSeconds = -1;
Vec2 touchedAt;

// What is written on a button and beside it, as in a row of a list. Numbers run on in what stays the same.
size_t WhatItSays(const Object& button) {
    const auto isSmall = [](const Object& one) { return std::min(one.Size().x, one.Size().y) < kRowSize; };
    const Object* row = &button;
    while (isSmall(*row) && row->Parent() && isSmall(*row->Parent())) row = row->Parent();
    std::vector<const Text*> texts;
    const bool changesIt = button.Get<QuickTaps>();  // as an arrow does with each tap
    if (isSmall(*row) && !changesIt) row->CollectInChildren(texts);
    size_t hash = 0;
    for (const Text* text : texts) {
        if (text->object->GetInParents<TextInput>()) continue;  // "Send" may follow right after the last letter
        bool isNumber = false;
        for (char before = ' '; const char letter : text->GetText()) {
            if (std::exchange(before, letter) == ' ') isNumber = letter >= '0' && letter <= '9';
            if (!isNumber) hash = hash * 31 + static_cast<unsigned char>(letter);
        }
    }
    return hash;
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
        places.push_back({control->object, area, WhatItSays(*control->object)});
    }
    return places;
}

// Whether the button was there, saying the same, by the last note before then or the first there is.
bool WasThere(double seconds, const Object& button, Vec2 position, bool isHasty) {
    const auto isBefore = [seconds](const Note& note) { return note.seconds <= seconds; };
    const std::vector<Place>& places = std::find_if(notes.rbegin(), std::prev(notes.rend()), isBefore)->places;
    const auto then = std::ranges::find_if(places, [&](const Place& place) { return place.button.get() == &button; });
    if (then == places.end() || then->says != WhatItSays(button)) return false;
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
    const Vec2 way = position - touchedAt;
    const float away = std::hypot(way.x, way.y);
    const bool isQuick = away < nearby && now - touchedSeconds < kQuickSeconds;
    const bool isFirst = away > 2 * nearby || now - touchedSeconds > kPauseSeconds;  // who taps and taps drifts
    touchedAt = position;
    touchedSeconds = now;
    if (isFirst) {
        aimedAt = {};
        begunOn = pressed;
        begunSeconds = now;
    } else if (begunOn.get() != pressed) {
        begunOn = {};
    }
    if (!pressed || !pressed->Get<Control>()) return true;
    if (notes.empty()) Look(pressed->Root());
    if (isFirst && WasThere(now - kMomentSeconds, *pressed, position, true)) aimedAt = pressed;

    const bool isLast = answered.get() == pressed, isPrice = isPriced && isPriced(*pressed);
    if (isLast && pressed->Get<QuickTaps>()) return true;
    const bool insists = begunOn.get() == pressed && now - begunSeconds > kInsistSeconds;
    if (isPrice && !insists && (isQuick || aimedAt.get() != pressed)) return false;
    const bool isHasty = isPrice || isQuick;
    const double moment = isHasty ? kLongMomentSeconds : kMomentSeconds;
    return !(isLast && now - answeredSeconds < moment) && WasThere(now - moment, *pressed, position, isHasty);
}

bool Aim::IsStillMeant(const Object& pressed, Vec2 position) {
    return !pressed.Get<Control>() || WasThere(Time::Seconds() - kMomentSeconds, pressed, position, false);
}

void Aim::Answer(const Object& pressed) {
    answered = &pressed;
    answeredSeconds = Time::Seconds();
    aimedAt = begunOn = {};
}

void Aim::Look(const Object& root) {
    const double now = Time::Seconds();
    if (!notes.empty() && now - notes.back().seconds < kNoteSeconds) return;
    while (notes.size() > 1 && notes[1].seconds < now - kLongMomentSeconds) notes.pop_front();
    notes.push_back({now, PlacesIn(root)});
}
void Aim::Follow(const Object& moved) {
    const std::vector<Place> now = PlacesIn(moved);
    for (Note& note : notes) {
        std::erase_if(note.places, [&](const Place& place) { return place.button && place.button->IsBelow(moved); });
        note.places.insert(note.places.end(), now.begin(), now.end());
    }
}

void Aim::SetPriced(std::function<bool(const Object&)> showsPrice) {
    isPriced = std::move(showsPrice);
}
void Aim::Forget() {
    answered = aimedAt = begunOn = {};
    answeredSeconds = touchedSeconds = -1;
    notes.clear();
}
