// The sounds as the player hears them.
#include "engine/sound/Sounds.h"

#include <gtest/gtest.h>

#include <cmath>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "engine/device/Resources.h"

namespace fs = std::filesystem;

namespace {

// How far a sample lies from where the two before it pointed: a click stands out.
double Kink(const std::vector<double>& sound, size_t at) {
    return std::abs(sound[at] - 2 * sound[at - 1] + sound[at - 2]);
}

struct Heard {
    std::string name;
    double level = 0;   // as its score says, in decibels below the loudest
    size_t length = 0;  // of the sound; a loop is heard for a little longer
    std::vector<double> left, right;
    bool Loops() const { return left.size() > length; }
};

std::vector<Heard> AllSounds() {
    std::vector<Heard> sounds;
    Resources::SetFolder(ASSETS_FOLDER);
    Sounds::Open("sounds", true);
    const fs::path scores = SOURCE_FOLDER "/content/sounds";
    for (const auto& entry : fs::recursive_directory_iterator(scores)) {
        if (entry.path().extension() != ".txt") continue;
        std::ifstream in(entry.path());
        const std::string score = (std::ostringstream() << in.rdbuf()).str();
        const bool loops = score.find("\nloop\n") != std::string::npos;
        Heard heard{.name = entry.path().lexically_relative(scores).replace_extension()};
        if (const size_t level = score.find("\nlevel "); level != score.npos)
            heard.level = std::stod(score.substr(level + 7));
        const Sound sound = Sounds::Find(heard.name);
        heard.length = static_cast<size_t>(std::lround(sound.Length() * 44100));
        std::vector<float> stereo((heard.length + (loops ? 1000 : 0)) * 2);
        const VoiceHandle voice = Sounds::Play(sound, {.loop = loops});
        Sounds::Mix(stereo.data(), static_cast<int>(stereo.size() / 2));
        voice.Stop();
        Sounds::Advance(1);
        for (size_t i = 0; i < stereo.size(); i += 2) {
            heard.left.push_back(stereo[i]);
            heard.right.push_back(stereo[i + 1]);
        }
        sounds.push_back(std::move(heard));
    }
    Sounds::Close();
    return sounds;
}

// The loudest fifth of a second to the ear (ITU-R BS.1770), in LUFS.
double Loudness(const Heard& sound) {
    struct Filter {
        double b0, b1, b2, a1, a2, x1 = 0, x2 = 0, y1 = 0, y2 = 0;
        double Next(double x) {
            const double y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
            x2 = std::exchange(x1, x);
            y2 = std::exchange(y1, y);
            return y;
        }
    };
    constexpr size_t kWindow = 44100 / 5;
    std::vector<double> power(sound.left.size() + 1);  // summed up
    for (const auto* channel : {&sound.left, &sound.right}) {
        Filter heights{1.5308412, -2.6509799, 1.1690790, -1.6636551, .7125954}, lows{1, -2, 1, -1.9891696, .9891990};
        double sum = 0;
        for (size_t i = 0; i < channel->size(); ++i) {
            const double heard = lows.Next(heights.Next((*channel)[i]));
            power[i + 1] += sum += heard * heard;
        }
    }
    double most = 0;
    for (size_t i = 0; i < power.size(); ++i) most = std::max(most, power[i] - power[i < kWindow ? 0 : i - kWindow]);
    return 10 * std::log10(most / kWindow) - .691;
}

}  // namespace

TEST(Sounds, OfOneLevelAreEquallyLoud) {
    for (const Heard& sound : AllSounds()) EXPECT_NEAR(Loudness(sound), -13 + sound.level, 1) << sound.name;
}

TEST(Sounds, AreHeardAndNeverClip) {
    for (const Heard& sound : AllSounds()) {
        ASSERT_GT(sound.length, 4000u) << sound.name;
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
    for (const Heard& sound : AllSounds()) {
        for (const auto* channel : {&sound.left, &sound.right}) {
            if (!sound.Loops()) {
                EXPECT_LT(std::abs(channel->front()), .02) << sound.name;  // the codec smears a hard attack
                EXPECT_LT(std::abs(channel->back()), .01) << sound.name;
                continue;
            }
            double before = .004;  // the start may be an attack, the end is calm
            for (size_t i = 1; i < 400; ++i) before = std::max(before, Kink(*channel, sound.length - i));
            EXPECT_LT(std::max(Kink(*channel, sound.length), Kink(*channel, sound.length + 1)), 2 * before)
                << sound.name;
        }
    }
}
