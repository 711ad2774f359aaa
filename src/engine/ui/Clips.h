// What an Animator plays; built by the template loader and shared by all copies of a template.
#pragma once

#include <string>
#include <vector>

#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "engine/template/Node.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Curve.h"

enum class ClipProperty : uint8_t { X, Y, Scale, ScaleX, Rotate, Alpha, Active };

struct ClipTrack {
    std::vector<int> targets;  // numbers in Animator::targets
    ClipProperty property = ClipProperty::X;
    Ease ease = Ease::Smooth;
    float delay = 0, stagger = 0;  // each further target begins that much later
    Curve curve;
};

struct ClipCall {
    float at = -1;     // below 0: when the clip ends
    int receiver = 0;  // number in Animator::receivers
    Operation run = nullptr;
    Sound sound;  // or this is played
};

struct Clip {
    std::string name, on, then;
    bool loop = false;
    float length = 0;
    std::vector<ClipTrack> tracks;
    std::vector<ClipCall> calls;
    Place place;
};

struct Animator::Clips {
    std::vector<Clip> all;
};
