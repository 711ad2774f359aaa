// Short sounds, as the player's settings want them: silent before the login and when they are switched off. That holds
// for all that is no music, also for the sounds of buttons and clips. What this adds: sounds that wait, that count
// along with a number, and that climb a scale.
//
//     AudioService::Instance().PlaySoundEffect("merge");
#pragma once

#include <string_view>

#include "engine/scene/Object.h"
#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "schema/player.h"

class AudioSource;

class AudioService final : public RoutineOwner {
public:
    static AudioService& Instance();
    static constexpr std::string_view NumberAnimatingSoundEffect = "CurrencyCounter";

    void SetPlayerSettings(Shared<PlayerSettingsTO> settings) { playerSettings = std::move(settings); }

    void PlaySoundEffect(const Sound& audioClip, float volume = 1);
    void PlaySoundEffect(std::string_view soundEffectName) { PlaySoundEffect(Sounds::Find(soundEffectName)); }
    void PlaySoundEffect(std::string_view soundEffectName, AudioSource& audioSource, bool playOneShot);
    // In place of what the source plays, or on top of it.
    void PlaySoundEffect(const Sound& audioClip, AudioSource& audioSource, bool playOneShot, float volume = 1);
    void PlaySoundEffectWithDelay(const Sound& audioClip, float delayTime, float volume = 1);
    void PlaySoundEffectWithPitch(const Sound& audioClip, int level);  // a merged item's
    static float GetRelativePitch(int interval);                       // 1 or more

    // Runs while numbers of that object count up, however many; it ends with the last of them, or with the object.
    // Another object takes it over.
    void PlayNumberChangeSound(Object* numberChangeSoundObject,
                               std::string_view soundEffectName = NumberAnimatingSoundEffect);
    void StopNumberChangeSound(const Object* numberChangeSoundObject);
    void StopAllNumberChangeSounds();

private:
    AudioService() { Sounds::SetEffectLoudness(&AudioService::Loudness); }
    static float Loudness();
    Routine PlayLater(Sound audioClip, float delayTime, float volume);
    Routine WatchNumbers();

    Shared<PlayerSettingsTO> playerSettings;
    Ref<Object> registeredDialogObj;
    int numberSoundCount = 0;
    VoiceHandle numberSound;
    RoutineHandle numberSoundCoroutine;
};

// Plays one of its sounds, whichever.
class SoundEffectController2D final : public Component {
    UI_COMPONENT(SoundEffectController2D, Component)
public:
    void PlaySound();

private:
    SoundList audioClipsToPlay;
};
