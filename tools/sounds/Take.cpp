#include "Take.h"

#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <memory>
#include <stdexcept>
#include <utility>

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

void Take::Reverb(float amount) {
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

// Mean square of the loudest fifth of a second, weighted as ITU-R BS.1770 does: lows count less, heights more.
double Take::Loudness() const {
    struct Filter {
        double b0, b1, b2, a1, a2, x1 = 0, x2 = 0, y1 = 0, y2 = 0;
        double Next(double x) {
            const double y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
            x2 = std::exchange(x1, x);
            y2 = std::exchange(y1, y);
            return y;
        }
    };
    constexpr size_t kWindow = kRate / 5;
    std::vector<double> power(left.size());
    for (const auto* channel : {&left, &right}) {
        Filter heights{1.5308412, -2.6509799, 1.1690790, -1.6636551, .7125954};
        Filter lows{1, -2, 1, -1.9891696, .9891990};
        for (size_t i = 0; i < channel->size(); ++i) {
            const double heard = lows.Next(heights.Next((*channel)[i]));
            power[i] += heard * heard;
        }
    }
    double sum = 0, most = 1e-12;
    for (size_t i = 0; i < power.size(); ++i) {
        sum += power[i] - (i >= kWindow ? power[i - kWindow] : 0);
        most = std::max(most, sum / kWindow);
    }
    return most;
}

void Take::SetLevel(double decibels) {
    constexpr double kLoudest = -13;  // LUFS
    const double gain = std::pow(10, (kLoudest + decibels + .691) / 20) / std::sqrt(Loudness());
    for (auto* channel : {&left, &right}) {
        for (float& sample : *channel) sample *= static_cast<float>(gain);
    }
}

void Take::Save(const std::string& file) const {
    constexpr float kLinear = .6f;  // above it peaks are pressed together, so that nothing clips
    const auto limited = [](float sample) {
        const float size = std::abs(sample), above = .95f - kLinear;
        return size <= kLinear ? sample : std::copysign(kLinear + above * std::tanh((size - kLinear) / above), sample);
    };
    std::vector<int16_t> samples;
    samples.reserve(left.size() * 2);
    for (size_t i = 0; i < left.size(); ++i) {
        for (const float sample : {left[i], right[i]}) {
            samples.push_back(static_cast<int16_t>(std::lround(limited(sample) * 32767)));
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
