// The music behind the screens. One piece fades into the next, and all follow the player's setting. A loop that comes
// back after a single other piece goes on where it was left.
//
//     globalContext->musicPlayer->PlayAudio(raidMusicClip, true);
//     globalContext->musicPlayer->PlayGameMusic();                  // when the raid is over
#pragma once

#include "engine/core/Fresh.h"
#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "schema/player.h"

class AudioSource;

class MusicPlayer final : public Component {
    UI_COMPONENT(MusicPlayer, Component)
public:
    void Init(Shared<PlayerTO> localPlayer);

    void PlayGameMusic() { PlayAudio(gameMusicClip, true); }
    void PlayAudio(const Sound& clip, bool loop);  // nothing when it plays already
    bool IsPlaying(const Sound& clip) const;
    void FadeVolume(int audioIndex, float endVolume);  // at silence it stops

protected:
    void OnFrame(float seconds) override;

private:
    AudioSource& Source(int index) const { return index == 0 ? *audioSource1 : *audioSource2; }
    bool IsWanted() const { return running.localPlayer->gameData->playerSettings->musicOn; }

    Sound gameMusicClip;
    Ref<AudioSource> audioSource1, audioSource2;
    float volumeMultiplier = 0.3f;  // the music's full volume
    float timeToFadeVolume = 1;     // seconds from silence to there

    struct Running {
        Shared<PlayerTO> localPlayer;
        int currentAudioSourceIndex = 0;
        bool musicEnabled = true;
    };
    Fresh<Running> running;
};
