// The mixer, with sounds of the game. What is heard is compared with the same sound played plainly.
#include "engine/sound/Sounds.h"

#include <SDL.h>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include <chrono>
#include <cmath>
#include <csignal>
#include <filesystem>
#include <fstream>
#include <functional>
#include <thread>

#include "engine/device/Log.h"
#include "engine/device/Resources.h"
#include "engine/sound/SoundData.h"

namespace {

constexpr int kRate = 44100;

class SoundTest : public testing::Test {
protected:
    SoundTest() { Open(ASSETS_FOLDER); }
    ~SoundTest() override { Sounds::Close(); }

    void Open(const std::string& folder) {
        Resources::SetFolder(folder);
        Sounds::Open("sounds", true);
    }
    // The left channel.
    static std::vector<float> Mix(int frames) {
        std::vector<float> stereo(static_cast<size_t>(frames) * 2), left;
        Sounds::Mix(stereo.data(), frames);
        for (size_t i = 0; i < stereo.size(); i += 2) left.push_back(stereo[i]);
        return left;
    }
    // In blocks, as a device asks for them.
    static std::vector<float> MixBlocks(size_t frames) {
        std::vector<float> heard;
        while (heard.size() < frames) {
            const std::vector<float> block = Mix(512);
            heard.insert(heard.end(), block.begin(), block.end());
        }
        heard.resize(frames);
        return heard;
    }
    static void ExpectSame(const std::vector<float>& heard, const std::vector<float>& wanted) {
        ASSERT_EQ(heard.size(), wanted.size());
        for (size_t i = 0; i < heard.size(); ++i) ASSERT_NEAR(heard[i], wanted[i], 1e-5) << "at " << i;
    }
    static int Frames(const Sound& sound) { return static_cast<int>(std::lround(sound.Length() * kRate)); }
};

TEST_F(SoundTest, VoicesBeginToTheSampleAndKeepTheirPitch) {
    const Sound star = Sounds::Find("star");
    Sounds::Play(star);
    const std::vector<float> plain = Mix(2000);
    Sounds::Close();
    Open(ASSETS_FOLDER);
    Sounds::Play(Sounds::Find("star"), {.delaySeconds = 10.f / kRate});
    std::vector<float> wanted(10, 0.f);
    wanted.insert(wanted.end(), plain.begin(), plain.begin() + 490);
    ExpectSame(Mix(500), wanted);
    Sounds::Play(star, {.volume = 0.5f, .pitch = 2});  // beside the first, which goes on
    for (size_t i = 0; i < 300; ++i) wanted[i] = plain[490 + i] + plain[2 * i] / 2;
    wanted.resize(300);
    ExpectSame(Mix(300), wanted);
}

// A short sound is kept, music is decoded anew in each round: in both the second is the same as the first.
TEST_F(SoundTest, LoopsGoOnWithoutAGap) {
    for (const char* name : {"CurrencyCounter", "music/land"}) {
        SCOPED_TRACE(name);
        const Sound sound = Sounds::Find(name);
        const auto length = static_cast<size_t>(Frames(sound));
        const VoiceHandle voice = Sounds::Play(sound, {.loop = true});
        const std::vector<float> heard = MixBlocks(length + 50'000);
        const size_t compared = std::min<size_t>(50'000, length);
        ExpectSame(
            {heard.begin() + static_cast<ptrdiff_t>(length), heard.begin() + static_cast<ptrdiff_t>(length + compared)},
            {heard.begin(), heard.begin() + static_cast<ptrdiff_t>(compared)});
        EXPECT_TRUE(voice.IsPlaying());
        voice.Stop();
        EXPECT_FALSE(voice.IsPlaying());
        Mix(500);
        EXPECT_EQ(Mix(2), (std::vector<float>{0, 0}));
    }
}

TEST_F(SoundTest, WhatWasFreedIsHeardAgain) {
    const Sound star = Sounds::Find("star");
    const int length = Frames(star);
    Sounds::Play(star);
    const std::vector<float> first = MixBlocks(static_cast<size_t>(length));
    Mix(1000);
    EXPECT_GT(star.Data()->UnheardBytes(), static_cast<size_t>(length) * 4);
    star.Data()->Forget();
    EXPECT_EQ(star.Data()->UnheardBytes(), 0u);
    const VoiceHandle voice = Sounds::Play(star);
    EXPECT_EQ(star.Data()->UnheardBytes(), 0u);  // a voice needs it
    ExpectSame(MixBlocks(static_cast<size_t>(length)), first);
    Mix(1000);
    EXPECT_FALSE(voice.IsPlaying());
}

TEST_F(SoundTest, WithoutADeviceSoundsEndByTheClock) {
    const Sound sound = Sounds::Find("quest_done");
    const int frames = static_cast<int>(sound.Length() * 60);
    const VoiceHandle voice = Sounds::Play(sound), fast = Sounds::Play(sound, {.pitch = 2, .delaySeconds = 0.2f});
    for (int frame = 0; frame < frames - 1; ++frame) Sounds::Advance(1.0 / 60);
    EXPECT_TRUE(voice.IsPlaying());
    EXPECT_FALSE(fast.IsPlaying());
    for (int frame = 0; frame < 3; ++frame) Sounds::Advance(1.0 / 60);
    EXPECT_FALSE(voice.IsPlaying());
}

// A device that writes what it plays into a file.
class SoundDeviceTest : public SoundTest {
protected:
    SoundDeviceTest() {
        setenv("SDL_AUDIODRIVER", "disk", 1);
        std::filesystem::remove(file);
    }
    ~SoundDeviceTest() override {
        Sounds::Close();
        unsetenv("SDL_AUDIODRIVER");
        std::filesystem::remove(file);
    }
    static void OpenDevice(const std::string& path) {
        setenv("SDL_DISKAUDIOFILE", path.c_str(), 1);
        Sounds::Open("sounds", false);
    }
    static bool PlaysUntil(const std::function<bool()>& isDone) {
        constexpr int kMostFrames = 600;
        for (int frame = 0; frame < kMostFrames && !isDone(); ++frame) {
            std::this_thread::sleep_for(std::chrono::milliseconds(16));
            Sounds::Advance(0.016);
        }
        return isDone();
    }
    const std::string file = testing::TempDir() + "played" + std::to_string(getpid());
};

TEST_F(SoundDeviceTest, AnotherTakesTheLostOnesPlace) {
    constexpr int kFirstOverSdl3 = 50;
    SDL_version version;
    SDL_GetVersion(&version);
    if (version.patch >= kFirstOverSdl3) GTEST_SKIP() << "SDL 3 looks for another one itself";
    ASSERT_EQ(mkfifo(file.c_str(), 0600), 0);
    const int reader = open(file.c_str(), O_RDONLY | O_NONBLOCK);
    OpenDevice(file);
    std::filesystem::remove(file);
    signal(SIGPIPE, SIG_IGN);
    close(reader);  // from now on whoever writes there fails
    EXPECT_TRUE(PlaysUntil([&] { return std::filesystem::exists(file) && std::filesystem::file_size(file) > 0; }));
}

TEST_F(SoundDeviceTest, SoundsAndTheGameEndThoughItNoLongerPlays) {
    ASSERT_EQ(mkfifo(file.c_str(), 0600), 0);
    const int pipe = open(file.c_str(), O_RDWR);  // soon full
    OpenDevice(file);
    const VoiceHandle voice = Sounds::Play(Sounds::Find("quest_done"));
    EXPECT_TRUE(PlaysUntil([&] { return !voice.IsPlaying(); }));
    Sounds::Close();
    std::thread reader([pipe] {  // or this program could not end
        for (char bytes[4096]; read(pipe, bytes, sizeof(bytes)) > 0;) continue;
    });
    reader.detach();
}

TEST_F(SoundTest, FadesReachSilenceInTime) {
    const auto loudest = [](const std::vector<float>& heard) { return *std::max_element(heard.begin(), heard.end()); };
    Sounds::Play(Sounds::Find("music/raid"), {.loop = true});
    const std::vector<float> plain = Mix(kRate);
    Sounds::Close();
    Open(ASSETS_FOLDER);
    const VoiceHandle voice = Sounds::Play(Sounds::Find("music/raid"), {.fadeInSeconds = 0.5f, .loop = true});
    const std::vector<float> faded = Mix(kRate);
    EXPECT_NEAR(faded[kRate / 4], plain[kRate / 4] / 2, 1e-3);
    EXPECT_NEAR(faded[kRate * 3 / 4], plain[kRate * 3 / 4], 1e-5);
    voice.Stop(0.1f);
    EXPECT_GT(loudest(Mix(kRate / 20 - 1)), 0);
    Mix(kRate / 20);
    EXPECT_EQ(loudest(Mix(100)), 0);
}

TEST_F(SoundTest, TwiceInOneInstantIsOnce) {
    Sounds::Play(Sounds::Find("coins_fly"), {.volume = 0.5f});
    const std::vector<float> once = Mix(5000);
    Sounds::Close();
    Open(ASSETS_FOLDER);
    for (const float volume : {0.2f, 0.5f, 0.4f}) Sounds::Play(Sounds::Find("coins_fly"), {.volume = volume});
    ExpectSame(Mix(5000), once);
}

// Reels that stop play the tones of a chord.
TEST_F(SoundTest, StepsAreTakenInTurn) {
    const auto play = [](float pitch) {
        Sounds::Play(Sounds::Find("reel_stop"), {.pitch = pitch});
        return MixBlocks(kRate);
    };
    const std::vector<float> root = play(1), third = play(1);
    play(1);  // the fifth
    const float up = std::pow(2.f, 4 / 12.f);
    ExpectSame(play(up), third);
    EXPECT_NE(root, third);
}

TEST_F(SoundTest, ManyLoudVoicesDoNotClip) {
    for (int i = 0; i < 100; ++i) {
        Sounds::Play(Sounds::Find("reward_extra_large"), {.pitch = 1 + static_cast<float>(i) / 1000});
    }
    float loudest = 0;
    for (const float value : Mix(kRate)) loudest = std::max(loudest, std::abs(value));
    EXPECT_GT(loudest, 0.9f);
    EXPECT_LE(loudest, 1);
}

TEST_F(SoundTest, MissingAndDamagedSoundsAreSilent) {
    std::string name = testing::TempDir() + "sound-XXXXXX";
    const std::string folder = mkdtemp(name.data());
    std::filesystem::create_directories(folder + "/sounds");
    std::ifstream whole(std::string(ASSETS_FOLDER) + "/sounds/star.ogg", std::ios::binary);
    std::string bytes(std::istreambuf_iterator<char>(whole), {});
    std::ofstream(folder + "/sounds/broken.ogg") << "OggS, but nothing more";
    std::ofstream(folder + "/sounds/cut.ogg") << bytes.substr(0, bytes.size() * 2 / 3);
    for (size_t i = bytes.size() / 2; i < bytes.size() / 2 + 500; ++i) bytes[i] = static_cast<char>(i);
    std::ofstream(folder + "/sounds/scratched.ogg") << bytes;
    Open(folder);
    EXPECT_FALSE(Sounds::Find("nothing"));
    EXPECT_FALSE(Sounds::Play({}).IsPlaying());
    std::vector<std::string> errors;
    const int listener = Log::AddListener([&](Log::Level, std::string_view text) { errors.emplace_back(text); });
    EXPECT_FALSE(Sounds::Play(Sounds::Find("broken"), {.loop = true}).IsPlaying());
    const VoiceHandle cut = Sounds::Play(Sounds::Find("cut")), scratched = Sounds::Play(Sounds::Find("scratched"));
    MixBlocks(10 * kRate);
    Log::RemoveListener(listener);
    EXPECT_FALSE(cut.IsPlaying() || scratched.IsPlaying());  // they end like others
    EXPECT_EQ(errors, std::vector<std::string>{"sound sounds/broken.ogg cannot be read"});
    std::filesystem::remove_all(folder);
}

}  // namespace
