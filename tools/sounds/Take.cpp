#include "Take.h"

#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <memory>
#include <stdexcept>

namespace {

// Four echoes, and two more that smear them. A loop is sent through twice, so that its start already hears its end.
void AddRoom(std::vector<float>& samples, float amount, bool loops, size_t spread) {
    const int passes = loops ? 2 : 1;
    std::vector<float> wet(samples.size());
    for (const size_t length : {1557, 1617, 1491, 1422}) {
        std::vector<float> echo(length + spread);
        size_t at = 0;
        float damped = 0;
        for (int pass = 1; pass <= passes; ++pass) {
            for (size_t i = 0; i < samples.size(); ++i, at = (at + 1) % echo.size()) {
                if (pass == passes) wet[i] += echo[at] * .25f;
                damped += .55f * (echo[at] - damped);
                echo[at] = samples[i] + damped * .78f;
            }
        }
    }
    for (const size_t length : {225, 556}) {
        std::vector<float> echo(length), smeared(wet.size());
        size_t at = 0;
        for (int pass = 1; pass <= passes; ++pass) {
            for (size_t i = 0; i < wet.size(); ++i, at = (at + 1) % length) {
                const float heard = echo[at];
                echo[at] = wet[i] + heard * .5f;
                smeared[i] = heard - echo[at] * .5f;
            }
        }
        wet = std::move(smeared);
    }
    for (size_t i = 0; i < samples.size(); ++i) samples[i] += amount * wet[i];
}

}  // namespace

void Take::Reverb(float amount, bool loops) {
    AddRoom(left, amount, loops, 0);
    AddRoom(right, amount, loops, 23);
}

void Take::FadeOut(double seconds) {
    const size_t count = std::min(left.size(), static_cast<size_t>(seconds * kRate));
    for (size_t i = 0; i < count; ++i) {
        const float part = static_cast<float>(i) / static_cast<float>(count);
        left[left.size() - 1 - i] *= part;
        right[right.size() - 1 - i] *= part;
    }
}

void Take::Save(const std::string& file) const {
    // -18 dB on average, which nothing may exceed by so much that the limit below would be heard.
    constexpr float kAverage = .126f, kPeak = .9f, kLimit = .7f;
    double power = 0;
    float peak = 1e-6f;
    for (const auto* channel : {&left, &right}) {
        for (const float sample : *channel) {
            power += sample * sample;
            peak = std::max(peak, std::abs(sample));
        }
    }
    const float average = static_cast<float>(std::sqrt(power / static_cast<double>(left.size() * 2))) + 1e-6f;
    const float gain = std::min(kAverage / average, kPeak / peak) / kLimit;

    std::vector<int16_t> samples;
    samples.reserve(left.size() * 2);
    for (size_t i = 0; i < left.size(); ++i) {
        for (const float sample : {left[i], right[i]}) {
            samples.push_back(static_cast<int16_t>(std::tanh(sample * gain) * kLimit * 32767));
        }
    }
    const uint32_t bytes = static_cast<uint32_t>(samples.size() * 2);
    const uint32_t header[11] = {0x46464952, bytes + 36, 0x45564157, 0x20746d66, 16,   0x00020001,
                                 kRate,      kRate * 4,  0x00100004, 0x61746164, bytes};
    const std::unique_ptr<FILE, int (*)(FILE*)> out(std::fopen(file.c_str(), "wb"), std::fclose);
    if (!out || std::fwrite(header, sizeof header, 1, out.get()) != 1 ||
        std::fwrite(samples.data(), 2, samples.size(), out.get()) != samples.size() || std::fflush(out.get()) != 0) {
        throw std::runtime_error("cannot write " + file);
    }
}
