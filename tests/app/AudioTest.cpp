#include <cmath>

#include "app/AudioService.h"
#include "app/MusicPlayer.h"
#include "engine/sound/AudioSource.h"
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
    auto* music = Show(R"(
MusicPlayer gameMusicClip=music/land
  audioSource1: AudioSource music
  audioSource2: AudioSource music
)")
                      ->Get<MusicPlayer>();
    std::vector<AudioSource*> sources;
    music->object->CollectInChildren(sources);
    const Sound raid = Sounds::Find("music/raid");
    music->Init(player);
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
}

}  // namespace
