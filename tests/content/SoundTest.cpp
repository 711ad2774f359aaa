// The sounds as the player hears them.
#include "engine/sound/Sounds.h"

#include <gtest/gtest.h>

#include <cctype>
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

const fs::path kScores = SOURCE_FOLDER "/content/sounds";

std::vector<std::string> Names() {
    std::vector<std::string> names;
    for (const auto& entry : fs::recursive_directory_iterator(kScores)) {
        if (entry.path().extension() != ".txt") continue;
        names.push_back(entry.path().lexically_relative(kScores).replace_extension());
    }
    std::sort(names.begin(), names.end());
    return names;
}

struct Heard {
    explicit Heard(const std::string& name) {
        std::ifstream in((kScores / name).string() + ".txt");
        const std::string score = (std::ostringstream() << in.rdbuf()).str();
        loops = score.find("\nloop\n") != std::string::npos;
        if (const size_t at = score.find("\nlevel "); at != score.npos) level = std::stod(score.substr(at + 7));
        Resources::SetFolder(ASSETS_FOLDER);
        Sounds::Open("sounds", true);
        const Sound sound = Sounds::Find(name);
        length = static_cast<size_t>(std::lround(sound.Length() * 44100));
        std::vector<float> stereo((length + (loops ? 1000 : 0)) * 2);
        Sounds::Play(sound, {.loop = loops});
        Sounds::Mix(stereo.data(), static_cast<int>(stereo.size() / 2));
        Sounds::Close();
        for (size_t i = 0; i < stereo.size(); i += 2) {
            left.push_back(stereo[i]);
            right.push_back(stereo[i + 1]);
        }
    }
    double level = 0;   // as its score says, in decibels below the loudest
    size_t length = 0;  // of the sound; a loop is heard for a little longer
    bool loops = false;
    std::vector<double> left, right;
};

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

void ExpectItIsHeardAndNeverClips(const Heard& sound) {
    double power = 0, peak = 0, sum = 0;
    for (const auto* channel : {&sound.left, &sound.right}) {
        for (const double sample : *channel) {
            power += sample * sample;
            sum += sample;
            peak = std::max(peak, std::abs(sample));
        }
    }
    const double count = static_cast<double>(sound.left.size() * 2);
    EXPECT_LT(20 * std::log10(peak), -3);
    EXPECT_GT(10 * std::log10(power / count), -40);
    EXPECT_LT(std::abs(sum / count), .003) << "it is off its middle";
}

void ExpectNoClickAtItsEnds(const Heard& sound) {
    for (const auto* channel : {&sound.left, &sound.right}) {
        if (!sound.loops) {
            EXPECT_LT(std::abs(channel->front()), .02);  // the codec smears a hard attack
            EXPECT_LT(std::abs(channel->back()), .01);
            continue;
        }
        double before = .004;  // the start may be an attack, the end is calm
        for (size_t i = 1; i < 400; ++i) before = std::max(before, Kink(*channel, sound.length - i));
        EXPECT_LT(std::max(Kink(*channel, sound.length), Kink(*channel, sound.length + 1)), 2 * before);
    }
}

class SoundTest : public testing::TestWithParam<std::string> {};

}  // namespace

TEST_P(SoundTest, IsAsLoudAsItsLevelSaysAndHasNoFlaw) {
    const Heard sound(GetParam());
    ASSERT_GT(sound.length, 4000u);
    EXPECT_NEAR(Loudness(sound), -13 + sound.level, 1);
    ExpectItIsHeardAndNeverClips(sound);
    ExpectNoClickAtItsEnds(sound);
}
INSTANTIATE_TEST_SUITE_P(All, SoundTest, testing::ValuesIn(Names()), [](const auto& info) {
    std::string name = info.param;
    std::replace_if(
        name.begin(), name.end(), [](unsigned char c) { return !std::isalnum(c); }, '_');
    return name;
});
