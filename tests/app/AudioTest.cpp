#include <cmath>

#include "app/AudioService.h"
#include "app/MusicPlayer.h"
#include "engine/sound/AudioSource.h"
#include "engine/ui/Toggle.h"
#include "schema/player.h"
#include "tests/engine/MotionRun.h"

namespace {

class AudioTest : public MotionRun {
protected:
    AudioTest() {
        Sounds::Open("sounds", true);
        player->gameData.Ensure().playerSettings.Ensure().soundEffectsOn = true;
        player->gameData->playerSettings->musicOn = true;
        audio.SetPlayerSettings(player->gameData->playerSettings);
    }
    ~AudioTest() override {
        audio.StopAllNumberChangeSounds();
        audio.SetPlayerSettings({});
        Sounds::Close();
    }
    MusicPlayer* ShowMusicPlayer() {
        Object* shown = Show(R"(
MusicPlayer gameMusicClip=music/land
  audioSource1: AudioSource music
  audioSource2: AudioSource music
)");
        auto* music = shown->Get<MusicPlayer>();
        music->Init(player);
        return music;
    }
    // What the next tenth of a second sounds like.
    static double Loudness() {
        std::vector<float> stereo(2 * 4410);
        Sounds::Mix(stereo.data(), 4410);
        double sum = 0;
        for (const float value : stereo) sum += value * value;
        return std::sqrt(sum / static_cast<double>(stereo.size()));
    }

    AudioService& audio = AudioService::Instance();
    Shared<PlayerTO> player = protobuf::Make<PlayerTO>();
};

TEST_F(AudioTest, EffectsPlayAtAQuarterAndOnlyWhenWanted) {
    const Sound merge = Sounds::Find("merge");
    Sounds::Play(merge, {.volume = 0.1f, .music = true});
    const double tenth = Loudness();
    Sounds::Open("sounds", true);  // silence
    audio.PlaySoundEffect(Sounds::Find("merge"), 0.4f);
    EXPECT_NEAR(Loudness(), tenth, tenth / 100);
    Sounds::Open("sounds", true);

    auto* source = Show("AudioSource clip=reel_spin loop")->Get<AudioSource>();
    player->gameData->playerSettings->soundEffectsOn = false;
    audio.PlaySoundEffect("merge");
    audio.PlaySoundEffectWithPitch(Sounds::Find("merge"), 3);
    source->Play();
    EXPECT_EQ(Loudness(), 0);
    player->gameData->playerSettings->soundEffectsOn = true;
    source->Play();
    EXPECT_GT(Loudness(), 0);
    source->object->SetActive(false);
    Loudness();
    EXPECT_EQ(Loudness(), 0);
}

TEST_F(AudioTest, MergesClimbAScale) {
    const std::pair<int, float> cases[] = {{1, 1}, {2, 1.125f}, {7, 1.875f}, {8, 2}, {9, 2.125f}, {15, 3}, {0, 1}};
    for (const auto& [level, pitch] : cases) EXPECT_FLOAT_EQ(AudioService::GetRelativePitch(level), pitch) << level;
}

TEST_F(AudioTest, CountingIsHeardUntilTheLastNumberStands) {
    Object* screen = Show("box");
    Object* other = Show("box");
    const auto isHeard = [this] {
        Step(0.125);
        Loudness();  // its end fades
        return Loudness() > 0;
    };
    audio.PlayNumberChangeSound(screen);
    audio.PlayNumberChangeSound(screen);
    audio.StopNumberChangeSound(screen);
    EXPECT_TRUE(isHeard());
    audio.StopNumberChangeSound(screen);
    EXPECT_FALSE(isHeard());

    audio.PlayNumberChangeSound(screen);
    audio.PlayNumberChangeSound(other);  // takes it over
    audio.StopNumberChangeSound(screen);
    EXPECT_TRUE(isHeard());
    other->Destroy();
    Step(0.125);
    EXPECT_FALSE(isHeard());
}

TEST_F(AudioTest, MusicFadesIntoTheNextAndFollowsItsSetting) {
    MusicPlayer* music = ShowMusicPlayer();
    std::vector<AudioSource*> sources;
    music->object->CollectInChildren(sources);
    const Sound raid = Sounds::Find("music/raid");
    music->PlayGameMusic();
    EXPECT_FLOAT_EQ(sources[1]->Volume(), 0.3f);
    music->PlayAudio(raid, true);
    music->PlayAudio(raid, true);
    Steps(4);
    EXPECT_FLOAT_EQ(sources[1]->Volume(), 0.15f);
    EXPECT_FLOAT_EQ(sources[0]->Volume(), 0.15f);
    Steps(4);
    EXPECT_FALSE(sources[1]->IsPlaying());
    EXPECT_TRUE(music->IsPlaying(raid));
    EXPECT_FLOAT_EQ(sources[0]->Volume(), 0.3f);

    player->gameData->playerSettings->musicOn = false;
    Step(0.125);
    EXPECT_FALSE(music->IsPlaying(raid));
    music->PlayGameMusic();
    EXPECT_FALSE(sources[1]->IsPlaying());
    player->gameData->playerSettings->musicOn = true;
    Step(0.125);
    EXPECT_TRUE(sources[1]->IsPlaying());
    EXPECT_FLOAT_EQ(sources[1]->Volume(), 0.3f);

    Shared<PlayerTO> other = player->Clone();  // has logged in now
    other->gameData->playerSettings->musicOn = false;
    music->Init(other);
    Step(0.125);
    EXPECT_FALSE(sources[1]->IsPlaying());
}

TEST_F(AudioTest, TheSwitchOfTheSoundsIsHeardWhenItTurnsThemOn) {
    auto* toggle = Show("Toggle on clickSound=tab")->Get<Toggle>();
    toggle->onChanged.Add(Unowned([this](bool on) { player->gameData->playerSettings->soundEffectsOn = on; }));
    PointerEvent event;
    toggle->OnPointerClick(event);
    EXPECT_EQ(Loudness(), 0);
    toggle->OnPointerClick(event);
    EXPECT_GT(Loudness(), 0);
}

// Fights come several times a minute.
TEST_F(AudioTest, AFightDoesNotStartTheGamesMusicAnew) {
    MusicPlayer* music = ShowMusicPlayer();
    const auto playing = [this] {  // once one has faded into the other
        Steps(16);
        Sounds::Advance(1);
        return Sounds::Loops();
    };
    using Names = std::vector<std::string>;
    music->PlayGameMusic();
    Sounds::Advance(20);
    music->PlayAudio(Sounds::Find("music/raid"), true);
    EXPECT_EQ(playing(), Names{"music/raid"});
    music->PlayGameMusic();
    EXPECT_EQ(playing(), Names{"music/land"});
    std::vector<float> heard(2 * 4410), wanted(heard);
    Sounds::Mix(heard.data(), 4410);
    Sounds::Open("sounds", true);
    Sounds::Play(Sounds::Find("music/land"), {.volume = 0.3f, .position = 21, .music = true});
    Sounds::Mix(wanted.data(), 4410);
    EXPECT_EQ(heard, wanted);
}

}  // namespace
