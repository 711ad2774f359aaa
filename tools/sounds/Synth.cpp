#include "Synth.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <memory>
#include <random>
#include <stdexcept>

namespace {

double Attack(double time, double seconds) {
    return time < seconds ? time / seconds : 1;
}
double Release(double time, double length, double seconds) {
    return time > length ? std::max(0., 1 - (time - length) / seconds) : 1;
}

// Four echoes and two that smear them. A loop is sent through twice, so that its start already hears its end.
void ReverbChannel(std::vector<float>& samples, float amount, bool loops, int spread) {
    const std::vector<float> dry = samples;
    std::vector<float> wet(samples.size());
    const int passes = loops ? 2 : 1;
    for (const int length : {1557, 1617, 1491, 1422}) {
        std::vector<float> echo(static_cast<size_t>(length + spread));
        size_t at = 0;
        float damped = 0;
        for (int pass = 0; pass < passes; ++pass) {
            for (size_t i = 0; i < dry.size(); ++i) {
                const float heard = echo[at];
                damped += 0.55f * (heard - damped);
                echo[at] = dry[i] + damped * 0.78f;
                at = (at + 1) % echo.size();
                if (pass == passes - 1) wet[i] += heard * 0.25f;
            }
        }
    }
    for (const size_t length : {225, 556}) {
        std::vector<float> echo(length), smeared(wet.size());
        size_t at = 0;
        for (int pass = 0; pass < passes; ++pass) {
            for (size_t i = 0; i < wet.size(); ++i) {
                const float heard = echo[at], in = wet[i] + heard * 0.5f;
                echo[at] = in;
                smeared[i] = heard - in * 0.5f;
                at = (at + 1) % length;
            }
        }
        wet = std::move(smeared);
    }
    for (size_t i = 0; i < samples.size(); ++i) samples[i] += amount * wet[i];
}

}  // namespace

double Frequency(double note) {
    return 440 * std::pow(2, (note - 69) / 12);
}
double Sine(double phase) {
    return std::sin(phase * 6.283185307179586);
}

void Take::Add(double at, double length, double pan, const std::function<double(double)>& wave) {
    const size_t start = static_cast<size_t>(at * kRate), count = static_cast<size_t>(length * kRate);
    const float toLeft = std::sqrt(static_cast<float>(0.5 - pan / 2)),
                toRight = std::sqrt(static_cast<float>(0.5 + pan / 2));
    for (size_t i = 0; i < count; ++i) {
        const float sample = static_cast<float>(wave(static_cast<double>(i) / kRate));
        const size_t place = (start + i) % left.size();
        left[place] += sample * toLeft;
        right[place] += sample * toRight;
    }
}

void Take::Reverb(float amount, bool loops) {
    ReverbChannel(left, amount, loops, 0);
    ReverbChannel(right, amount, loops, 23);
}

void Take::FadeOut(double seconds) {
    const size_t count = std::min(left.size(), static_cast<size_t>(seconds * kRate));
    for (size_t i = 0; i < count; ++i) {
        const float part = static_cast<float>(i) / static_cast<float>(count);
        left[left.size() - 1 - i] *= part;
        right[right.size() - 1 - i] *= part;
    }
}

void Take::Save(const std::string& file, float peak) const {
    float loudest = 1e-6f;
    for (size_t i = 0; i < left.size(); ++i) loudest = std::max({loudest, std::abs(left[i]), std::abs(right[i])});
    std::vector<int16_t> samples;
    samples.reserve(left.size() * 2);
    for (size_t i = 0; i < left.size(); ++i) {
        for (const float sample : {left[i], right[i]}) {
            samples.push_back(static_cast<int16_t>(std::tanh(sample * peak / loudest) * 32767));
        }
    }
    const uint32_t bytes = static_cast<uint32_t>(samples.size() * 2);
    const uint32_t header[11] = {0x46464952, bytes + 36, 0x45564157, 0x20746d66, 16,   0x00020001,
                                 kRate,      kRate * 4,  0x00100004, 0x61746164, bytes};
    const std::unique_ptr<FILE, int (*)(FILE*)> out(std::fopen(file.c_str(), "wb"), std::fclose);
    if (!out || std::fwrite(header, sizeof header, 1, out.get()) != 1 ||
        std::fwrite(samples.data(), 2, samples.size(), out.get()) != samples.size()) {
        throw std::runtime_error("cannot write " + file);
    }
}

void Marimba(Take& take, Note note) {
    const double f = Frequency(note.note);
    take.Add(note.at, 1.1, note.pan, [=](double t) {
        return note.volume * Attack(t, .002) *
               (Sine(f * t) * std::exp(-t * 5.5) + .28 * Sine(f * 3.93 * t) * std::exp(-t * 16) +
                .09 * Sine(f * 9.2 * t) * std::exp(-t * 40));
    });
}

void Bell(Take& take, Note note, double decay) {
    const double f = Frequency(note.note);
    take.Add(note.at, 1.6, note.pan, [=](double t) {
        const double bend = 1.4 / 6.2832 * std::exp(-t * 7) * Sine(f * 2 * t);
        return note.volume * Attack(t, .002) * std::exp(-t * decay) *
               (.8 * Sine(f * t + bend) + .25 * Sine(f * 2 * t) * std::exp(-t * 5));
    });
}

void Bass(Take& take, Note note, double length) {
    const double f = Frequency(note.note);
    take.Add(note.at, length + .06, note.pan, [=](double t) {
        return note.volume * Attack(t, .008) * std::exp(-t * 2.2) * Release(t, length, .06) *
               (Sine(f * t) + .35 * Sine(2 * f * t) * std::exp(-t * 6) + .1 * Sine(3 * f * t) * std::exp(-t * 9));
    });
}

void Pad(Take& take, Note note, double length) {
    const double f = Frequency(note.note);
    take.Add(note.at, length + .5, note.pan, [=](double t) {
        double sum = 0;
        for (int k = 1; k <= 4; ++k) sum += Sine(f * k * t * (1 + .0012 * k) + .1 * Sine(.35 * t)) / (k * k);
        return note.volume * std::min(1., t / .35) * Release(t, length, .5) * sum;
    });
}

void Shaker(Take& take, double at, double volume, double pan, uint32_t seed) {
    std::minstd_rand random(seed);
    double low = 0, soft = 0;
    take.Add(at, .09, pan, [=](double t) mutable {
        const double noise = static_cast<double>(random()) / 1073741824.0 - 1;
        low += .45 * (noise - low);
        soft += .5 * (noise - low - soft);
        return volume * Attack(t, .006) * std::exp(-t * 55) * soft;
    });
}

void Kick(Take& take, double at, double volume) {
    take.Add(at, .25, 0, [=](double t) {
        return volume * Attack(t, .002) * std::exp(-t * 14) * Sine(52 * t + 2.5 * (1 - std::exp(-38 * t)));
    });
}

void Whoosh(Take& take, double at, double length, double from, double to, double volume) {
    std::minstd_rand random(11);
    double low = 0, band = 0;
    take.Add(at, length, 0, [=](double t) mutable {
        const double noise = static_cast<double>(random()) / 1073741824.0 - 1, part = t / length;
        const double step = 2 * std::sin(3.14159 * (from + (to - from) * part) / kRate);
        low += step * band;
        band += step * (noise - low - .6 * band);
        return volume * std::sin(3.14159 * part) * band;
    });
}

void Blip(Take& take, double at, double from, double to, double decay, double volume) {
    take.Add(at, 6 / decay, 0, [=](double t) {
        const double turns = to * t + (from - to) / 45 * (1 - std::exp(-45 * t));
        return volume * Attack(t, .003) * std::exp(-t * decay) * (Sine(turns) + .2 * Sine(2 * turns));
    });
}
