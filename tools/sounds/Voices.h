// What can play a tone. Scores call them by name.
#pragma once

#include <string>

class Take;

struct Tone {
    double at = 0, frequency = 440;
    double volume = 1, pan = 0;
    double length = .4;   // seconds that it is held, for voices that hold
    double decay = 4;     // how fast a struck one fades: to a third in 1 / decay seconds
    double slideTo = 0;   // the frequency it moves to, where it can
    double glide = .067;  // seconds until it is nearly there
};
using Voice = void (*)(Take&, const Tone&);

Voice FindVoice(const std::string& name);  // throws when there is none
