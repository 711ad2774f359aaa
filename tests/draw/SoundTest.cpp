#include <gtest/gtest.h>

#include <cmath>
#include <filesystem>
#include <fstream>

#include "engine/device/Device.h"
#include "engine/sound/Sounds.h"

namespace {

constexpr int kRate = 44100;

// A sound of one second: the value rises by one from sample to sample.
class SoundTest : public testing::Test {
protected:
    SoundTest() {
        std::string name = (std::filesystem::temp_directory_path() / "sound-XXXXXX").string();
        folder = mkdtemp(name.data());
        std::filesystem::create_directories(folder + "/sounds/music");
        std::vector<int16_t> samples(kRate);
        for (int i = 0; i < kRate; ++i) samples[static_cast<size_t>(i)] = static_cast<int16_t>(i % 20000);
        Write("rise", samples);
        Write("music/loud", std::vector<int16_t>(100, 30000));
        std::ofstream(folder + "/sounds/broken.wav") << "RIFF, but nothing more";
        Resources::SetFolder(folder);
        Sounds::Open("sounds", true);
        rise = Sounds::Find("rise");
    }
    ~SoundTest() override {
        Sounds::Close();
        std::filesystem::remove_all(folder);
    }
    void Write(const std::string& name, const std::vector<int16_t>& samples) const {
        std::ofstream file(folder + "/sounds/" + name + ".wav", std::ios::binary);
        const auto number = [&](uint32_t value, int bytes) {
            file.write(reinterpret_cast<const char*>(&value), bytes);
        };
        const auto length = static_cast<uint32_t>(samples.size() * 2);
        file << "RIFF";
        number(36 + length, 4);
        file << "WAVEfmt ";
        for (const auto& [value, bytes] :
             {std::pair{16, 4}, {1, 2}, {1, 2}, {kRate, 4}, {kRate * 2, 4}, {2, 2}, {16, 2}}) {
            number(static_cast<uint32_t>(value), bytes);
        }
        file << "data";
        number(length, 4);
        file.write(reinterpret_cast<const char*>(samples.data()), length);
    }
    // The left channel, in steps of the file's samples.
    std::vector<int> Mix(int frames) {
        std::vector<float> stereo(static_cast<size_t>(frames) * 2);
        Sounds::Mix(stereo.data(), frames);
        std::vector<int> left;
        for (size_t i = 0; i < stereo.size(); i += 2) left.push_back(static_cast<int>(std::lround(stereo[i] * 32768)));
        return left;
    }

    std::string folder;
    Sound rise;
};

TEST_F(SoundTest, VoicesBeginToTheSampleAndKeepTheirPitch) {
    Sounds::Play(rise, {.delaySeconds = 10.f / kRate});
    std::vector<int> wanted(10, 0);
    for (int i = 0; i < 10; ++i) wanted.push_back(i);
    EXPECT_EQ(Mix(20), wanted);
    Sounds::Play(rise, {.volume = 0.5f, .pitch = 2});  // beside the first, which goes on at 10
    EXPECT_EQ(Mix(3), (std::vector<int>{10, 12, 14}));
}

TEST_F(SoundTest, LoopsGoOnWithoutAGap) {
    const VoiceHandle voice = Sounds::Play(rise, {.loop = true});
    Mix(kRate - 2);
    EXPECT_EQ(Mix(4), (std::vector<int>{4098, 4099, 0, 1}));
    EXPECT_TRUE(voice.IsPlaying());
    voice.Stop();
    EXPECT_FALSE(voice.IsPlaying());
    Mix(500);
    EXPECT_EQ(Mix(2), (std::vector<int>{0, 0}));
}

TEST_F(SoundTest, WithoutADeviceSoundsEndByTheClock) {
    const VoiceHandle voice = Sounds::Play(rise), fast = Sounds::Play(rise, {.pitch = 2, .delaySeconds = 0.2f});
    for (int frame = 0; frame < 59; ++frame) Sounds::Advance(1.0 / 60);
    EXPECT_TRUE(voice.IsPlaying());
    EXPECT_FALSE(fast.IsPlaying());
    for (int frame = 0; frame < 2; ++frame) Sounds::Advance(1.0 / 60);
    EXPECT_FALSE(voice.IsPlaying());
    EXPECT_FLOAT_EQ(rise.Length(), 1);
}

TEST_F(SoundTest, FadesReachSilenceInTime) {
    const VoiceHandle voice = Sounds::Play(Sounds::Find("music/loud"), {.fadeInSeconds = 0.5f, .loop = true});
    EXPECT_LT(Mix(kRate / 4).front(), 10);
    EXPECT_NEAR(Mix(1)[0], 15000, 100);
    voice.Stop(0.1f);
    Mix(kRate / 20 - 1);
    EXPECT_TRUE(voice.IsPlaying());
    Mix(2);
    EXPECT_FALSE(voice.IsPlaying());
}

TEST_F(SoundTest, ManyLoudVoicesDoNotClip) {
    for (int i = 0; i < 100; ++i) Sounds::Play(Sounds::Find("music/loud"));
    const std::vector<int> mixed = Mix(10);
    EXPECT_GT(mixed[0], 30000);
    EXPECT_LE(mixed[0], 32768);
}

TEST_F(SoundTest, MissingAndDamagedSoundsAreSilent) {
    EXPECT_FALSE(Sounds::Find("nothing"));
    EXPECT_FALSE(Sounds::Play({}).IsPlaying());
    std::vector<std::string> errors;
    const int listener = Log::AddListener([&](Log::Level, std::string_view text) { errors.emplace_back(text); });
    const VoiceHandle voice = Sounds::Play(Sounds::Find("broken"), {.loop = true});
    Mix(1);
    Log::RemoveListener(listener);
    EXPECT_FALSE(voice.IsPlaying());
    ASSERT_EQ(errors.size(), 1u);
    EXPECT_NE(errors[0].find("sounds/broken.wav"), std::string::npos);
}

}  // namespace
