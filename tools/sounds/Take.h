// Stereo sound that is being put together.
#pragma once

#include <cmath>
#include <string>
#include <vector>

constexpr int kRate = 44100;

// What goes beyond the end comes in again at the start: so a loop has no seam.
class Take {
public:
    explicit Take(double seconds) : left(static_cast<size_t>(seconds * kRate)), right(left.size()) {}

    // Adds `length` seconds of wave(seconds since its start). Pan: -1 is left, 1 is right.
    template <typename Wave>
    void Add(double at, double length, double pan, Wave wave) {
        const size_t start = static_cast<size_t>(at * kRate), count = static_cast<size_t>(length * kRate);
        const float toLeft = static_cast<float>(std::sqrt(.5 - pan / 2));
        const float toRight = static_cast<float>(std::sqrt(.5 + pan / 2));
        for (size_t i = 0; i < count; ++i) {
            const float sample = static_cast<float>(wave(static_cast<double>(i) / kRate));
            left[(start + i) % left.size()] += sample * toLeft;
            right[(start + i) % left.size()] += sample * toRight;
        }
    }
    void Reverb(float amount, bool loops);
    void FadeOut(double seconds);
    void Save(const std::string& file) const;  // WAV, 16 bit, as loud as all others

private:
    std::vector<float> left, right;
};
