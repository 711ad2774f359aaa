#include "engine/sound/AudioSource.h"

#include "engine/template/Fields.h"

UI_TEMPLATE(AudioSource, clip, loop, music, playOnAwake, pitch, volume)
UI_CALLS(AudioSource, Play, Stop)

void AudioSource::OnEnabled() {
    if (playOnAwake) Play();
}

void AudioSource::Play() {
    Stop();
    running.stoppedAt = 0;
    GoOn();
}
void AudioSource::GoOn() {
    Stop();
    if (!IsActiveAndEnabled()) return;
    running.voice = Sounds::Play(
        clip, {.volume = volume, .pitch = pitch, .position = running.stoppedAt, .loop = loop, .music = music});
}
void AudioSource::Stop() {
    if (IsPlaying()) running.stoppedAt = running.voice.Position();
    running.voice.Stop();
}
void AudioSource::PlayOneShot(const Sound& sound, float oneShotVolume) const {
    Sounds::Play(sound, {.volume = volume * oneShotVolume, .pitch = pitch, .music = music});
}
void AudioSource::SetVolume(float value) {
    volume = value;
    running.voice.SetVolume(value);
}
