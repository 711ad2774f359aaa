// A small synthesiser: voices add notes to a take, which is then given its room and saved.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

constexpr int kRate = 44100;

// Stereo samples. What goes beyond the end comes in again at the start, so that a loop has no seam.
class Take {
public:
    explicit Take(double seconds) : left(static_cast<size_t>(seconds * kRate)), right(left.size()) {}
    double Seconds() const { return static_cast<double>(left.size()) / kRate; }

    // The sample `wave(seconds since its start)` for `length` seconds; pan from -1 (left) to 1.
    void Add(double at, double length, double pan, const std::function<double(double)>& wave);
    void Reverb(float amount, bool loops);
    void FadeOut(double seconds);
    void Save(const std::string& file, float peak) const;  // WAV, 16 bit

private:
    std::vector<float> left, right;
};

double Frequency(double note);  // 69 is 440 Hz, 12 notes an octave
double Sine(double phase);      // in turns

struct Note {
    double at, note, volume, pan = 0;
};
void Marimba(Take& take, Note note);
void Bell(Take& take, Note note, double decay = 3.2);
void Bass(Take& take, Note note, double length);
void Pad(Take& take, Note note, double length);
void Shaker(Take& take, double at, double volume, double pan, uint32_t seed);
void Kick(Take& take, double at, double volume);
void Whoosh(Take& take, double at, double length, double from, double to,
            double volume);                                                             // noise through a moving filter
void Blip(Take& take, double at, double from, double to, double decay, double volume);  // a tone that slides
