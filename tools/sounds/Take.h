// Stereo sound that is being put together.
#pragma once

#include <algorithm>
#include <cmath>
#include <string>
#include <vector>

constexpr int kRate = 44100;

// What goes beyond the end of a loop comes in again at its start, so it has no seam; of others it is cut off.
class Take {
public:
    Take(double seconds, bool loops) : left(static_cast<size_t>(seconds * kRate)), right(left.size()), loops(loops) {}

    // Adds `length` seconds of wave(seconds since its start). Pan: -1 is left, 1 is right.
    template <typename Wave>
    void Add(double at, double length, double pan, Wave wave) {
        const size_t start = static_cast<size_t>(at * kRate), whole = static_cast<size_t>(length * kRate);
        const size_t count = loops ? whole : std::min(whole, left.size() - std::min(start, left.size()));
        const float toLeft = static_cast<float>(std::sqrt(.5 - pan / 2));
        const float toRight = static_cast<float>(std::sqrt(.5 + pan / 2));
        for (size_t i = 0; i < count; ++i) {
            const float sample = static_cast<float>(wave(static_cast<double>(i) / kRate));
            left[(start + i) % left.size()] += sample * toLeft;
            right[(start + i) % left.size()] += sample * toRight;
        }
    }
    void Reverb(float amount);
    void FadeOut(double seconds);
    void SetLevel(double decibels);  // as loud to the ear as all others of that level; 0 is the loudest
    // "0 4 7": each time that the game plays it, it is so many half tones higher than written.
    void SetSteps(std::string halfTones) { steps = std::move(halfTones); }
    void Save(const std::string& file) const;  // Ogg Vorbis

private:
    double Loudness() const;

    std::vector<float> left, right;
    std::string steps;
    bool loops;
};
