// What an Animator plays; built by the template loader and shared by all copies of a template.
#pragma once

#include <string>
#include <vector>

#include "engine/draw/Sprite.h"
#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "engine/template/Node.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Curve.h"

enum class ClipProperty : uint8_t {
    X,
    Y,
    Scale,
    ScaleX,
    ScaleY,
    Rotate,
    Alpha,
    Width,
    Height,
    Fill,
    Grey,
    Active,
    Color,
    Sprite
};

// Pictures that follow each other: "0:coin_1,.1:coin_2", or "coin_*/12" for all of that name, 12 a second.
struct FlipBook {
    std::vector<std::pair<float, Sprite>> keys;
    float length = 0;  // the last picture is shown as long as the others
    const Sprite& At(float time) const;
    static constexpr const char* kWants = "time:sprite,time:sprite or sprite_*/pictures a second";
};
bool ParseValue(FlipBook& value, std::string_view text);

// One property over time. What it shows is relative to the element as laid out, and Clear leaves it so.
struct ClipTrack {
    std::vector<int> targets;  // numbers in Animator::targets
    ClipProperty property = ClipProperty::X;
    float delay = 0, stagger = 0;  // each further target begins that much later
    Curve curve;
    ColorCurve colors;  // Color
    FlipBook pictures;  // Sprite

    void Show(Object& object, float time) const;
    void Clear(Object& object, bool wasActive) const;
    float Length() const { return std::max({curve.Length(), colors.Length(), pictures.length}); }
};

struct ClipCall {
    float at = -1;     // below 0: when the clip ends
    int receiver = 0;  // number in Animator::receivers
    Operation run;
    std::string argument;
    Sound sound;  // or this is played
};

struct Clip {
    std::string name, on, then;
    std::vector<std::string> from;  // its trigger waits until one of these is played; empty: it may start at any time
    bool loop = false, always = false;  // always: also while all else is at rest
    float length = 0;
    float speed = 1;
    std::vector<ClipTrack> tracks;
    std::vector<ClipCall> calls;
    Place place;
};

struct Animator::Clips {
    std::vector<Clip> all;
    const Clip* Find(std::string_view name) const;
};
