#include "Voices.h"

#include <algorithm>
#include <map>
#include <random>
#include <stdexcept>

#include "Take.h"

namespace {

double Sine(double turns) {
    const double part = turns - static_cast<double>(static_cast<int64_t>(turns));
    return std::sin(static_cast<float>(part * 6.283185307179586));  // float: three times as fast
}
double Rise(double time, double seconds) {
    return std::min(1., time / seconds);
}
double Fall(double time, double from, double seconds) {
    return std::clamp(1 - (time - from) / seconds, 0., 1.);
}

class Noise {
public:
    explicit Noise(double seed) : random(static_cast<uint32_t>(seed * 1000) + 1) {}
    double Next() { return static_cast<double>(random()) / 1073741824. - 1; }

private:
    std::minstd_rand random;
};

void Marimba(Take& take, const Tone& tone) {
    take.Add(tone.at, 5 / tone.decay, tone.pan, [=](double t) {
        const double f = tone.frequency * t;
        return tone.volume * Rise(t, .002) * Fall(t, 4 / tone.decay, 1 / tone.decay) *
               (Sine(f) * std::exp(-t * tone.decay) + .28 * Sine(3.93 * f) * std::exp(-t * 16) +
                .09 * Sine(9.2 * f) * std::exp(-t * 40));
    });
}

void Bell(Take& take, const Tone& tone) {
    take.Add(tone.at, 5 / tone.decay, tone.pan, [=](double t) {
        const double f = tone.frequency * t, ring = .22 * std::exp(-t * 7) * Sine(2 * f);
        return tone.volume * Rise(t, .002) * Fall(t, 4 / tone.decay, 1 / tone.decay) * std::exp(-t * tone.decay) *
               (.8 * Sine(f + ring) + .25 * Sine(2 * f) * std::exp(-t * 5));
    });
}

// A string, plucked at a quarter of its length: high partials fade first.
void Pluck(Take& take, const Tone& tone) {
    const int partials = std::clamp(static_cast<int>(6000 / tone.frequency), 1, 8);
    take.Add(tone.at, 5 / tone.decay, tone.pan, [=](double t) {
        constexpr double strength[] = {1, .5, .24, .01, .14, .17, .1, .01};
        const double fade = std::exp(-t * 1.6);
        double sum = 0, left = std::exp(-t * tone.decay);
        for (int k = 1; k <= partials; ++k) {
            left *= fade;
            sum += strength[k - 1] * left * Sine(k * tone.frequency * t);
        }
        return tone.volume * Rise(t, .0015) * Fall(t, 4 / tone.decay, 1 / tone.decay) * sum;
    });
}

// A phone's speaker begins at its third partial, so that it has some.
void Bass(Take& take, const Tone& tone) {
    take.Add(tone.at, tone.length + .06, tone.pan, [=](double t) {
        const double f = tone.frequency * t;
        return tone.volume * Rise(t, .008) * std::exp(-t * 1.4) * Fall(t, tone.length, .06) *
               (Sine(f) + .7 * Sine(2 * f) * std::exp(-t * .8) + .6 * Sine(3 * f) * std::exp(-t * 1.2) +
                .45 * Sine(4 * f) * std::exp(-t * 2) + .2 * Sine(5 * f) * std::exp(-t * 4));
    });
}

void Pad(Take& take, const Tone& tone) {
    take.Add(tone.at, tone.length + .5, tone.pan, [=](double t) {
        double sum = 0;
        const double sway = .1 * Sine(.35 * t);
        for (int k = 1; k <= 4; ++k) sum += Sine(tone.frequency * k * t * (1 + .0012 * k) + sway) / (k * k);
        return tone.volume * Rise(t, .35) * Fall(t, tone.length, .5) * sum;
    });
}

// Bows on many strings: three of each tone, not quite in tune.
void Strings(Take& take, const Tone& tone) {
    const int partials = std::clamp(static_cast<int>(5000 / tone.frequency), 1, 7);
    take.Add(tone.at, tone.length + .3, tone.pan, [=](double t) {
        double sum = 0;
        for (const double off : {.9975, 1., 1.003}) {
            const double turns = tone.frequency * off * t + .012 * Rise(t, .6) * Sine(5.1 * off * t);
            for (int k = 1; k <= partials; ++k) sum += Sine(k * turns + off * 100) / (k * std::sqrt(k));
        }
        return .35 * tone.volume * Rise(t, .16) * Fall(t, tone.length, .3) * sum;
    });
}

// A squeezebox: two reeds that beat.
void Reed(Take& take, const Tone& tone) {
    const int partials = std::clamp(static_cast<int>(6000 / tone.frequency), 1, 8);
    take.Add(tone.at, tone.length + .07, tone.pan, [=](double t) {
        double sum = 0;
        for (const double off : {0., 4.5}) {  // beats a second
            for (int k = 1; k <= partials; ++k) {
                sum += (k % 2 ? 1 : .6) / k * Sine(k * tone.frequency * t + off * t);
            }
        }
        return .4 * tone.volume * Rise(t, .025) * Fall(t, tone.length, .07) * (.75 + .25 * std::exp(-t * 4)) * sum;
    });
}

// A skin that is struck: its pitch sinks to the note.
void Drum(Take& take, const Tone& tone) {
    take.Add(tone.at, 5 / tone.decay, tone.pan, [=, noise = Noise(tone.at), soft = 0.](double t) mutable {
        const double turns = tone.frequency * (t + .5 / 30 * (1 - std::exp(-30 * t)));
        soft += .15 * (noise.Next() - soft);
        return tone.volume * Rise(t, .002) * Fall(t, 4 / tone.decay, 1 / tone.decay) *
               (std::exp(-t * tone.decay) *
                    (Sine(turns) + std::exp(-t * 6) * (.6 * Sine(1.6 * turns) + .5 * Sine(2.7 * turns))) +
                1.5 * std::exp(-t * 50) * soft);
    });
}

// A large throat: it slides, rattles, and its mouth opens and shuts.
void Growl(Take& take, const Tone& tone) {
    const double to = tone.slideTo > 0 ? tone.slideTo : tone.frequency;
    take.Add(tone.at, tone.length, tone.pan, [=, noise = Noise(tone.at), breath = 0., turns = 0.](double t) mutable {
        const double part = t / tone.length, open = std::sin(3.14159 * std::sqrt(part));
        breath += .1 * (noise.Next() - breath);
        turns += (tone.frequency + (to - tone.frequency) * part) * (1 + .25 * breath) / kRate;
        const double mouth = 350 + 650 * open, rattle = .7 + .3 * Sine(27 * t);
        double sum = 0;
        for (int k = 1; k <= 16; ++k) {
            const double away = (k * tone.frequency - mouth) / 380;
            sum += (.25 / k + std::exp(-away * away)) * Sine(k * turns);
        }
        return .4 * tone.volume * Rise(t, .03) * open * rattle * (sum + 1.2 * breath);
    });
}

// A drop of sound whose pitch slides.
void Blip(Take& take, const Tone& tone) {
    const double to = tone.slideTo > 0 ? tone.slideTo : tone.frequency;
    take.Add(tone.at, 5 / tone.decay, tone.pan, [=](double t) {
        const double rate = 3 / tone.glide;
        const double turns = to * t + (tone.frequency - to) / rate * (1 - std::exp(-rate * t));
        return tone.volume * Rise(t, .003) * Fall(t, 4 / tone.decay, 1 / tone.decay) * std::exp(-t * tone.decay) *
               (Sine(turns) + .2 * Sine(2 * turns));
    });
}

// Noise through a filter that moves.
void Whoosh(Take& take, const Tone& tone) {
    const double to = tone.slideTo > 0 ? tone.slideTo : tone.frequency;
    take.Add(tone.at, tone.length, tone.pan, [=, noise = Noise(tone.at), low = 0., band = 0.](double t) mutable {
        const double part = t / tone.length;
        const double step = 2 * std::sin(3.14159 * (tone.frequency + (to - tone.frequency) * part) / kRate);
        low += step * band;
        band += step * (noise.Next() - low - .6 * band);
        return tone.volume * std::sin(3.14159 * part) * band;
    });
}

void Kick(Take& take, const Tone& tone) {
    take.Add(tone.at, .35, tone.pan, [=](double t) {
        return tone.volume * Rise(t, .002) * Fall(t, .25, .1) *
               (std::exp(-t * 14) * Sine(52 * t + 2.5 * (1 - std::exp(-38 * t))) +
                .6 * std::exp(-t * 55) * Sine(420 * t));
    });
}

void Hiss(Take& take, const Tone& tone, double fade, double brightness) {
    take.Add(tone.at, .2, tone.pan, [=, noise = Noise(tone.at), low = 0., soft = 0.](double t) mutable {
        const double next = noise.Next();
        low += brightness * (next - low);
        soft += .5 * (next - low - soft);
        return tone.volume * Rise(t, .005) * Fall(t, .1, .1) * std::exp(-t * fade) * soft;
    });
}
void Shaker(Take& take, const Tone& tone) {
    Hiss(take, tone, 55, .45);
}
void Clap(Take& take, const Tone& tone) {
    for (const double late : {0., .011, .024}) {
        Tone hand = tone;
        hand.at += late;
        Hiss(take, hand, 32, .12);
    }
}

void Snare(Take& take, const Tone& tone) {
    Hiss(take, tone, 22, .25);
    take.Add(tone.at, .2, tone.pan, [=](double t) {
        return .5 * tone.volume * Rise(t, .001) * Fall(t, .1, .1) * std::exp(-t * 30) * Sine(190 * t);
    });
}

// Horns: the louder the tone, the more of its partials are heard.
void Brass(Take& take, const Tone& tone) {
    const int partials = std::clamp(static_cast<int>(7000 / tone.frequency), 1, 12);
    take.Add(tone.at, tone.length + .12, tone.pan, [=](double t) {
        const double open = .4 + .38 * Rise(t, .05) * std::exp(-t * 1.2), sway = .02 * Rise(t, .4) * Sine(5.5 * t);
        double sum = 0, left = 1;
        for (int k = 1; k <= partials; ++k, left *= open) sum += left * Sine(k * (tone.frequency * t + sway));
        return .5 * tone.volume * Rise(t, .018) * Fall(t, tone.length, .12) * sum;
    });
}

// Nearly a sine, with some breath in its attack.
void Flute(Take& take, const Tone& tone) {
    take.Add(tone.at, tone.length + .1, tone.pan, [=, noise = Noise(tone.at), breath = 0.](double t) mutable {
        const double f = tone.frequency * t + .03 * Rise(t, .5) * Sine(5 * t);
        breath += .3 * (noise.Next() - breath);
        return tone.volume * Rise(t, .03) * Fall(t, tone.length, .1) *
               (Sine(f) + .18 * Sine(2 * f) + .06 * Sine(3 * f) + .12 * std::exp(-t * 25) * breath);
    });
}

// What is struck and is no instrument: wood when it fades fast, metal when it rings.
void Clang(Take& take, const Tone& tone) {
    take.Add(tone.at, 5 / tone.decay, tone.pan, [=, noise = Noise(tone.at)](double t) mutable {
        constexpr double partials[][2] = {{1, 1}, {1.52, .5}, {2.76, .45}, {4.1, .2}, {5.4, .16}};
        double sum = .5 * std::exp(-t * 500) * noise.Next();
        for (const auto& [times, strength] : partials) {
            sum += strength * std::exp(-t * tone.decay * times) * Sine(times * tone.frequency * t);
        }
        return .6 * tone.volume * Rise(t, .001) * Fall(t, 4 / tone.decay, 1 / tone.decay) * sum;
    });
}

// Something bursts: noise that grows dull, over a thud that sinks from its note.
void Boom(Take& take, const Tone& tone) {
    take.Add(tone.at, 5 / tone.decay, tone.pan, [=, noise = Noise(tone.at), one = 0., two = 0.](double t) mutable {
        const double fade = std::exp(-t * tone.decay), dull = .05 + .5 * std::exp(-t * tone.decay * 2);
        one += dull * (noise.Next() - one);
        two += dull * (one - two);
        const double thud = Sine(.4 * tone.frequency * t + .6 * tone.frequency / 18 * (1 - std::exp(-18 * t)));
        return tone.volume * Rise(t, .002) * Fall(t, 4 / tone.decay, 1 / tone.decay) * fade * (2 * two + .5 * thud);
    });
}

}  // namespace

Voice FindVoice(const std::string& name) {
    static const std::map<std::string, Voice> voices{
        {"marimba", Marimba}, {"bell", Bell},     {"pluck", Pluck}, {"bass", Bass},     {"pad", Pad},
        {"blip", Blip},       {"whoosh", Whoosh}, {"kick", Kick},   {"shaker", Shaker}, {"clap", Clap},
        {"snare", Snare},     {"brass", Brass},   {"flute", Flute}, {"clang", Clang},   {"boom", Boom},
        {"strings", Strings}, {"reed", Reed},     {"drum", Drum},   {"growl", Growl}};
    const auto found = voices.find(name);
    if (found == voices.end()) throw std::runtime_error("there is no voice " + name);
    return found->second;
}
