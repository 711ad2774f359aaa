// Plays the sounds of a screen: one of its own, which code or a clip starts and stops, and others on top.
//
//     reels: AudioSource clip=reel_spin loop
//
//     reels->Play();
#pragma once

#include "engine/core/Fresh.h"
#include "engine/scene/Component.h"
#include "engine/sound/Sounds.h"

class AudioSource final : public Component {
    UI_COMPONENT(AudioSource, Component)
public:
    void Play();  // from its beginning; nothing when it is switched off, which also stops it
    void GoOn();  // from where it was stopped
    void Stop();
    void PlayOneShot(const Sound& sound, float oneShotVolume = 1) const;
    bool IsPlaying() const { return running.voice.IsPlaying(); }
    void SetVolume(float value);
    float Volume() const { return volume; }

    Sound clip;
    bool loop = false, music = false, playOnAwake = false;
    float pitch = 1;

protected:
    void OnEnabled() override;
    void OnDisabled() override { Stop(); }

private:
    float volume = 1;

    struct Running {
        VoiceHandle voice;
        float stoppedAt = 0;  // seconds
    };
    Fresh<Running> running;
};
