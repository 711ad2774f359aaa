#include "engine/sound/AudioSource.h"

#include "engine/template/Fields.h"

UI_TEMPLATE(AudioSource, clip, loop, music, playOnAwake, pitch, volume)
UI_CALLS(AudioSource, Play, Stop)

void AudioSource::OnEnabled() {
    if (playOnAwake) Play();
}

void AudioSource::Play() {
    Stop();
    if (!IsActiveAndEnabled()) return;
    running.voice = Sounds::Play(clip, {.volume = volume, .pitch = pitch, .loop = loop, .music = music});
}
void AudioSource::Stop() {
    running.voice.Stop();
}
void AudioSource::PlayOneShot(const Sound& sound, float oneShotVolume) const {
    Sounds::Play(sound, {.volume = volume * oneShotVolume, .pitch = pitch, .music = music});
}
void AudioSource::SetVolume(float value) {
    volume = value;
    running.voice.SetVolume(value);
}
