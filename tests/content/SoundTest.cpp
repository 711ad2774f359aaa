// The sounds as the build played them.
#include <gtest/gtest.h>

#include <cmath>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace fs = std::filesystem;

namespace {

std::string ReadAll(const fs::path& file) {
    std::ifstream in(file, std::ios::binary);
    return (std::ostringstream() << in.rdbuf()).str();
}

// How far a sample lies from where the two before it pointed: a click stands out.
double Kink(const std::vector<double>& sound, size_t at) {
    const size_t n = sound.size();
    return std::abs(sound[at % n] - 2 * sound[(at + n - 1) % n] + sound[(at + n - 2) % n]);
}

struct Sound {
    std::string name;
    bool loops = false;
    std::vector<double> left, right;
};

std::vector<Sound> AllSounds() {
    std::vector<Sound> sounds;
    const fs::path scores = SOURCE_FOLDER "/content/sounds", played = ASSETS_FOLDER "/sounds";
    for (const auto& entry : fs::recursive_directory_iterator(scores)) {
        if (entry.path().extension() != ".txt") continue;
        Sound sound{.name = entry.path().lexically_relative(scores).replace_extension()};
        sound.loops = ReadAll(entry.path()).find("\nloop\n") != std::string::npos;
        const std::string bytes = ReadAll(played / (sound.name + ".wav"));
        for (size_t at = 44; at + 4 <= bytes.size(); at += 4) {
            int16_t pair[2];
            std::memcpy(pair, &bytes[at], 4);
            sound.left.push_back(pair[0] / 32768.);
            sound.right.push_back(pair[1] / 32768.);
        }
        sounds.push_back(std::move(sound));
    }
    return sounds;
}

}  // namespace

TEST(Sounds, AreHeardAndNeverClip) {
    for (const Sound& sound : AllSounds()) {
        ASSERT_GT(sound.left.size(), 4000u) << sound.name;
        double power = 0, peak = 0, sum = 0;
        for (const auto* channel : {&sound.left, &sound.right}) {
            for (const double sample : *channel) {
                power += sample * sample;
                sum += sample;
                peak = std::max(peak, std::abs(sample));
            }
        }
        const double count = static_cast<double>(sound.left.size() * 2), loudness = 10 * std::log10(power / count);
        EXPECT_LT(20 * std::log10(peak), -3) << sound.name;
        EXPECT_GT(loudness, -40) << sound.name;
        EXPECT_LT(std::abs(sum / count), .003) << sound.name << " is off its middle";
    }
}

TEST(Sounds, StartAndEndWithoutAClick) {
    for (const Sound& sound : AllSounds()) {
        for (const auto* channel : {&sound.left, &sound.right}) {
            if (!sound.loops) {
                EXPECT_LT(std::abs(channel->front()), .01) << sound.name;
                EXPECT_LT(std::abs(channel->back()), .01) << sound.name;
                continue;
            }
            double before = .004;  // the start may be an attack, the end is calm
            for (size_t i = 1; i < 400; ++i) before = std::max(before, Kink(*channel, channel->size() - i));
            EXPECT_LT(std::max(Kink(*channel, 0), Kink(*channel, 1)), 2 * before) << sound.name;
        }
    }
}
