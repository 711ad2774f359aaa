#include "app/AudioService.h"

#include "engine/device/Log.h"
#include "engine/device/Random.h"
#include "engine/sound/AudioSource.h"

UI_TEMPLATE(SoundEffectController2D, audioClipsToPlay)
UI_CALLS(SoundEffectController2D, PlaySound)

namespace {
constexpr float kEffectVolume = 0.25f;  // of what callers ask for: the music stays in front
constexpr float kMajorScale[] = {1, 9 / 8.f, 5 / 4.f, 4 / 3.f, 3 / 2.f, 5 / 3.f, 15 / 8.f};
}  // namespace

AudioService& AudioService::Instance() {
    static AudioService& only = *new AudioService;
    return only;
}

float AudioService::Loudness() {
    const Shared<PlayerSettingsTO>& settings = Instance().playerSettings;
    return settings->soundEffectsOn ? kEffectVolume : 0;
}

// ---- Once

void AudioService::PlaySoundEffect(const Sound& audioClip, float volume) {
    if (!audioClip) return Log::Write(Log::Warning, "Audio clip is null");
    Sounds::Play(audioClip, {.volume = volume});
}
void AudioService::PlaySoundEffect(std::string_view soundEffectName, AudioSource& audioSource, bool playOneShot) {
    PlaySoundEffect(Sounds::Find(soundEffectName), audioSource, playOneShot);
}
void AudioService::PlaySoundEffect(const Sound& audioClip, AudioSource& audioSource, bool playOneShot, float volume) {
    if (!audioClip) return Log::Write(Log::Warning, "Audio clip is null");
    if (playOneShot) return audioSource.PlayOneShot(audioClip, volume);
    if (!audioSource.IsActiveAndEnabled()) return;
    audioSource.clip = audioClip;
    audioSource.SetVolume(volume);
    audioSource.Play();
}

void AudioService::PlaySoundEffectWithDelay(const Sound& audioClip, float delayTime, float volume) {
    StartRoutine(PlayLater(audioClip, delayTime, volume));
}
Routine AudioService::PlayLater(Sound audioClip, float delayTime, float volume) {
    co_await Wait{delayTime};
    PlaySoundEffect(audioClip, volume);
}

void AudioService::PlaySoundEffectWithPitch(const Sound& audioClip, int level) {
    if (!audioClip) return Log::Write(Log::Warning, "Audio clip is null");
    Sounds::Play(audioClip, {.pitch = GetRelativePitch(level)});
}
// An octave adds 1 to the pitch: high levels stay within what the ear likes.
float AudioService::GetRelativePitch(int interval) {
    constexpr int kNotes = std::size(kMajorScale);
    const int note = std::max(interval, 1) - 1;
    return kMajorScale[note % kNotes] + static_cast<float>(note / kNotes);
}

// ---- While numbers run

void AudioService::PlayNumberChangeSound(Object* numberChangeSoundObject, std::string_view soundEffectName) {
    if (!numberChangeSoundObject) return;
    if (registeredDialogObj.get() == numberChangeSoundObject) {
        ++numberSoundCount;
        return;
    }
    StopAllNumberChangeSounds();
    registeredDialogObj = numberChangeSoundObject;
    numberSoundCount = 1;
    numberSound = Sounds::Play(Sounds::Find(soundEffectName), {.loop = true});
    numberSoundCoroutine = StartRoutine(WatchNumbers());
}

void AudioService::StopNumberChangeSound(const Object* numberChangeSoundObject) {
    if (!numberChangeSoundObject || registeredDialogObj.get() != numberChangeSoundObject) return;
    numberSoundCount = std::max(numberSoundCount - 1, 0);
}

Routine AudioService::WatchNumbers() {
    while (registeredDialogObj && numberSoundCount > 0) co_await NextFrame{};
    StopAllNumberChangeSounds();
}

void AudioService::StopAllNumberChangeSounds() {
    constexpr float kFadeSeconds = 0.05f;
    numberSoundCoroutine.Stop();
    numberSound.Stop(kFadeSeconds);
    numberSoundCount = 0;
    registeredDialogObj = nullptr;
}

// ---- One of several

void SoundEffectController2D::PlaySound() {
    const std::vector<Sound>& clips = audioClipsToPlay.all;
    if (clips.empty()) return;
    const int chosen = Random::Below(static_cast<int>(clips.size()), Random::Look);
    AudioService::Instance().PlaySoundEffect(clips[static_cast<size_t>(chosen)]);
}
