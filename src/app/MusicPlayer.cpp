#include "app/MusicPlayer.h"

#include "engine/motion/Tweens.h"
#include "engine/sound/AudioSource.h"

UI_TEMPLATE(MusicPlayer, gameMusicClip, audioSource1, audioSource2, volumeMultiplier, timeToFadeVolume)

void MusicPlayer::Init(Shared<PlayerTO> localPlayer) {
    running.localPlayer = std::move(localPlayer);
    const bool isPlaying = Source(running.currentAudioSourceIndex).IsPlaying();  // still on from the previous player
    if (running.localPlayer) running.musicEnabled = IsWanted() || isPlaying;
}

void MusicPlayer::OnFrame(float) {
    if (!running.localPlayer) return;
    AudioSource& current = Source(running.currentAudioSourceIndex);
    const bool wanted = IsWanted();
    if (running.musicEnabled && !wanted) current.Stop();
    if (!running.musicEnabled && wanted) current.Play();
    running.musicEnabled = wanted;
}

bool MusicPlayer::IsPlaying(const Sound& clip) const {
    const AudioSource& current = Source(running.currentAudioSourceIndex);
    return current.IsPlaying() && current.clip.Data() == clip.Data();
}

void MusicPlayer::PlayAudio(const Sound& clip, bool loop) {
    if (IsPlaying(clip)) return;
    const int next = 1 - running.currentAudioSourceIndex;
    const bool fades = Source(running.currentAudioSourceIndex).IsPlaying();
    AudioSource& source = Source(next);
    source.Stop();
    // Fights come several times a minute: were each to start the game's music anew, only its first bars would be heard.
    const bool comesBack = loop && source.clip.Data() == clip.Data();
    source.SetVolume(fades ? 0 : volumeMultiplier);
    source.loop = loop;
    source.clip = clip;
    if (running.localPlayer && IsWanted()) {
        if (comesBack) {
            source.GoOn();
        } else {
            source.Play();
        }
    }
    if (fades) FadeVolume(running.currentAudioSourceIndex, 0);
    FadeVolume(next, volumeMultiplier);
    running.currentAudioSourceIndex = next;
}

void MusicPlayer::FadeVolume(int audioIndex, float endVolume) {
    const std::string id = "MusicFade" + std::to_string(audioIndex);
    Tweens::Stop(id);
    const float volume = Source(audioIndex).Volume();
    if (volume == endVolume) return;
    const float seconds = std::abs(volume - endVolume) / volumeMultiplier * timeToFadeVolume;
    const auto set = [this, audioIndex](float value) { Source(audioIndex).SetVolume(value); };
    const auto end = [this, audioIndex] {
        if (Source(audioIndex).Volume() <= 0) Source(audioIndex).Stop();
    };
    Tweens::Value(volume, endVolume, seconds, {this, set}, {.id = id, .ease = Ease::Linear, .whenDone = {this, end}});
}
