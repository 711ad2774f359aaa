// Samples of one sound file, read when it is first played.
#pragma once

#include <memory>
#include <string>
#include <vector>

constexpr int kSampleRate = 44100;

struct SoundData {
    explicit SoundData(std::string file) : file(std::move(file)) {}

    struct Samples {
        std::vector<int16_t> values;  // stereo: left, right, left, right ...
        int channels = 1;
        int Frames() const { return static_cast<int>(values.size()) / channels; }
    };
    const Samples& Get() const;

private:
    std::string file;
    mutable std::unique_ptr<const Samples> samples;
};
