#include "engine/sound/Sounds.h"

#include <SDL.h>
#include <dlfcn.h>

#include <atomic>
#include <mutex>

#include "engine/device/Log.h"
#include "engine/device/Resources.h"
#include "engine/sound/SoundData.h"
#include "engine/template/Lists.h"

namespace {

constexpr size_t kMostVoices = 64;        // more would only be noise
constexpr float kShortestFade = 0.004f;   // a wave that is cut off clicks
constexpr float kOutput = 7;              // effects play at a quarter, music at .3; in all about -18 LUFS, as on phones
constexpr float kLoud = 0.7f;             // above it the sum is pressed together, so that it never clips
constexpr float kLowestPitch = 0.01f;     // above 0, so that every sound comes to its end
constexpr size_t kMostKept = 16'000'000;  // bytes of sounds that nobody hears
constexpr Uint64 kDeafMs = 1000;          // a device that wants no samples for so long does not play
constexpr Uint64 kNextDeviceMs = 3000;    // between two looks for one in place of a lost one
constexpr std::string_view kEnding = ".ogg";

struct Voice {
    unsigned id = 0;
    std::shared_ptr<SoundData> sound;
    std::shared_ptr<Samples> samples;
    double position = 0;  // in frames of the sound
    float pitch = 1, volume = 1;
    float wantedPitch = 1;         // without the pitch from the sound's own list
    float loudness = 1;            // of its kind, on top of the volume
    float gain = 1;                // follows the volume within one block, so that a change makes no click
    float fade = 1, fadeStep = 0;  // for each frame; below 0: it ends at silence
    int delay = 0;                 // frames
    bool loop = false, stopped = false;

    bool Is(const Voice& other) const {  // they would sound the same; neither has been heard yet
        return samples == other.samples && position == 0 && delay == other.delay && wantedPitch == other.wantedPitch &&
               !loop && !other.loop && !stopped;
    }
};

struct Mixer {
    float (*effectLoudness)() = nullptr;
    std::mutex lock;  // the device mixes on a thread of its own
    std::vector<Voice> voices;
    unsigned lastId = 0;
    std::atomic<SDL_AudioDeviceID> device = 0;  // 0: silent
    std::atomic<bool> isLost = false;           // the device
    std::atomic<Uint64> askedMs = 0;            // when the device last wanted samples
    Uint64 nextDeviceMs = 0;                    // when to look for one in place of a lost one; 0: none is lost
    double leftOver = 0;                        // of a frame, when the program's clock moves the voices on
    std::map<std::string, std::shared_ptr<SoundData>, std::less<>> sounds;
};
Mixer& mixer() {
    static Mixer& only = *new Mixer;
    return only;
}

// Adds the voice to what is there; without a buffer it only moves on. False: it has ended.
bool AddVoice(Voice& voice, float* stereo, int frames) {
    Samples& samples = *voice.samples;
    const int length = samples.Length();
    const int wait = std::min(voice.delay, frames);
    voice.delay -= wait;
    if (!stereo) {
        const int heard = frames - wait;
        voice.position += heard * static_cast<double>(voice.pitch);
        if (heard > 0) voice.gain = voice.volume;
        voice.fade = std::min(1.f, voice.fade + voice.fadeStep * static_cast<float>(heard));
        if (voice.fade <= 0 || (voice.position >= length && !voice.loop)) return false;
        voice.position = std::fmod(voice.position, length);
        return true;
    }
    const float gainStep = frames > wait ? (voice.volume - voice.gain) / static_cast<float>(frames - wait) : 0;
    if (wait < frames) {
        const double passed = std::ceil((frames - wait) * static_cast<double>(voice.pitch)) + 2;
        samples.Decode(static_cast<int>(voice.position), static_cast<int>(std::min<double>(passed, length)));
    }
    for (int i = wait; i < frames; ++i) {
        const int at = static_cast<int>(voice.position);
        const int next = at + 1 < length ? at + 1 : voice.loop ? 0 : at;
        const float part = static_cast<float>(voice.position - at), gain = voice.gain * voice.fade / 32768;
        for (int channel = 0; channel < 2; ++channel) {
            const float from = samples.At(at, channel), to = samples.At(next, channel);
            stereo[i * 2 + channel] += (from + (to - from) * part) * gain;
        }
        voice.position += voice.pitch;
        voice.gain += gainStep;
        voice.fade = std::min(1.f, voice.fade + voice.fadeStep);
        if (voice.fade <= 0) return false;
        if (voice.position < length) continue;
        if (!voice.loop) return false;
        voice.position = std::fmod(voice.position, length);
    }
    return true;
}

float SoftLimit(float value) {
    const float size = std::abs(value);
    if (size <= kLoud) return value;
    return std::copysign(kLoud + (1 - kLoud) * std::tanh((size - kLoud) / (1 - kLoud)), value);
}

float FadeStep(float seconds) {
    return 1 / (std::max(seconds, kShortestFade) * kSampleRate);
}

// Frees sounds that nobody hears, beginning with the one that was played longest ago.
void FreeUnheard() {
    while (true) {
        size_t bytes = 0;
        SoundData* oldest = nullptr;
        for (const auto& [name, sound] : mixer().sounds) {
            if (sound->UnheardBytes() == 0) continue;
            bytes += sound->UnheardBytes();
            if (!oldest || sound->lastPlay < oldest->lastPlay) oldest = sound.get();
        }
        if (bytes <= kMostKept) return;
        oldest->Forget();
    }
}

template <class Change>
void Alter(unsigned id, Change change) {
    if (id == 0) return;
    std::lock_guard guard(mixer().lock);
    for (Voice& voice : mixer().voices) {
        if (voice.id == id && !voice.stopped) change(voice);
    }
}

// Without a sound card ALSA would write eight lines about it before we write ours.
void Ignore(const char*, int, const char*, int, const char*, ...) {}
void SilenceAlsa() {
    using SetHandler = int (*)(decltype(&Ignore));
    const auto set = reinterpret_cast<SetHandler>(dlsym(RTLD_DEFAULT, "snd_lib_error_set_handler"));
    if (set) set(Ignore);
}

bool OpenDevice() {
    SilenceAlsa();
    SDL_AudioSpec wanted{};
    wanted.freq = kSampleRate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 512;
    wanted.callback = [](void*, Uint8* bytes, int length) {
        mixer().askedMs = SDL_GetTicks64();
        // Only here: whoever asks from elsewhere may have to wait for a device that no longer plays.
        mixer().isLost = SDL_GetAudioDeviceStatus(mixer().device) == SDL_AUDIO_STOPPED;
        float* samples = reinterpret_cast<float*>(bytes);
        const int count = length / static_cast<int>(sizeof(float));
        Sounds::Mix(samples, count / 2);
        std::transform(samples, samples + count, samples, [](float value) { return SoftLimit(value * kOutput); });
    };
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return false;
    mixer().askedMs = SDL_GetTicks64();
    mixer().isLost = false;
    mixer().device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (mixer().device) {
        SDL_PauseAudioDevice(mixer().device, 0);
    } else {
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    return mixer().device != 0;
}

bool IsDeaf() {
    return SDL_GetTicks64() > mixer().askedMs + kDeafMs;
}

void CloseDevice() {
    SDL_CloseAudioDevice(mixer().device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    mixer().device = 0;
}

// Headsets are unplugged, and sound servers start anew: what comes in their place is heard.
void ReplaceLostDevice() {
    Uint64& next = mixer().nextDeviceMs;
    if (mixer().device && mixer().isLost) {
        CloseDevice();
        next = SDL_GetTicks64() + kNextDeviceMs;
    }
    if (next == 0 || SDL_GetTicks64() < next) return;
    next = OpenDevice() ? 0 : SDL_GetTicks64() + kNextDeviceMs;
}

}  // namespace

// ---- Voices

bool VoiceHandle::IsPlaying() const {
    bool playing = false;
    Alter(id, [&](Voice&) { playing = true; });
    return playing;
}
float VoiceHandle::Position() const {
    double frames = 0;
    Alter(id, [&](Voice& voice) { frames = voice.position; });
    return static_cast<float>(frames / kSampleRate);
}
void VoiceHandle::Stop(float fadeSeconds) const {
    Alter(id, [&](Voice& voice) {
        voice.fadeStep = -FadeStep(fadeSeconds);
        voice.stopped = fadeSeconds <= 0;
    });
}
void VoiceHandle::SetVolume(float volume) const {
    Alter(id, [&](Voice& voice) { voice.volume = volume * voice.loudness; });
}
void VoiceHandle::SetPitch(float pitch) const {
    Alter(id, [&](Voice& voice) { voice.pitch = std::max(pitch, kLowestPitch); });
}

VoiceHandle Sounds::Play(const Sound& sound, PlayOptions options) {
    if (!sound) return {};
    Voice voice;
    if (!options.music && mixer().effectLoudness) voice.loudness = mixer().effectLoudness();
    if (voice.loudness <= 0) return {};
    voice.samples = sound.Data()->Listen();
    if (!voice.samples) return {};
    voice.sound = sound.Data();
    voice.position = std::fmod(options.position * kSampleRate, voice.samples->Length());
    voice.wantedPitch = options.pitch;
    voice.pitch = std::max(options.pitch * sound.Data()->NextPitch(), kLowestPitch);
    voice.volume = voice.gain = options.volume * voice.loudness;
    voice.delay = static_cast<int>(std::lround(options.delaySeconds * kSampleRate));
    voice.loop = options.loop;
    if (options.fadeInSeconds > 0) {
        voice.fade = voice.fadeStep = FadeStep(options.fadeInSeconds);
    }
    std::lock_guard guard(mixer().lock);
    for (Voice& other : mixer().voices) {  // the same sound twice at once would only be louder
        if (!other.Is(voice)) continue;
        other.volume = other.gain = std::max(other.volume, voice.volume);
        return {other.id};
    }
    if (mixer().voices.size() >= kMostVoices) return {};
    voice.id = sound.Data()->lastPlay = ++mixer().lastId;
    mixer().voices.push_back(std::move(voice));
    FreeUnheard();
    return {mixer().lastId};
}

std::vector<std::string> Sounds::Loops() {
    std::lock_guard guard(mixer().lock);
    std::vector<std::string> names;
    for (const auto& [name, sound] : mixer().sounds) {
        for (const Voice& voice : mixer().voices) {
            if (voice.sound == sound && voice.loop && !voice.stopped && voice.fadeStep >= 0) names.push_back(name);
        }
    }
    return names;
}

void Sounds::SetEffectLoudness(float (*loudness)()) {
    mixer().effectLoudness = loudness;
}

void Sounds::Mix(float* stereo, int frames) {
    if (stereo) std::fill_n(stereo, frames * 2, 0.f);
    std::lock_guard guard(mixer().lock);
    std::erase_if(mixer().voices, [&](Voice& voice) { return !AddVoice(voice, stereo, frames); });
    if (stereo) std::transform(stereo, stereo + frames * 2, stereo, SoftLimit);
}

void Sounds::Advance(double seconds) {
    ReplaceLostDevice();
    if (mixer().device && !IsDeaf()) return;
    const double frames = seconds * kSampleRate + mixer().leftOver;
    mixer().leftOver = frames - std::floor(frames);
    Mix(nullptr, static_cast<int>(frames));
}

void Sounds::SetPaused(bool paused) {
    constexpr Uint64 kNotDeafMs = 1ull << 62;  // for as long as it is paused
    if (!mixer().device || IsDeaf()) return;   // a deaf one would keep the game waiting
    SDL_PauseAudioDevice(mixer().device, paused);
    mixer().askedMs = paused ? kNotDeafMs : SDL_GetTicks64();
}

// ---- Sounds

void Sounds::Open(const std::string& folder, bool silent) {
    Close();
    const auto before = std::exchange(mixer().sounds, {});
    for (const std::string& file : Resources::List(folder, kEnding)) {
        const std::string name = file.substr(folder.size() + 1, file.size() - folder.size() - 1 - kEnding.size());
        const auto known = before.find(name);  // templates that outlive a run hold its sounds
        std::shared_ptr<SoundData>& sound = mixer().sounds[name];
        sound = known == before.end() ? std::make_shared<SoundData>(file) : known->second;
        *sound = SoundData(file);
    }
    if (!silent && !OpenDevice()) Log::Write(Log::Info, std::string("there is no sound: ") + SDL_GetError());
}

void Sounds::Close() {
    // A deaf one would keep the game waiting, and the player could not leave it.
    if (mixer().device && !IsDeaf()) CloseDevice();
    mixer().device = 0;
    mixer().nextDeviceMs = 0;
    std::lock_guard guard(mixer().lock);  // the deaf one may still ask
    mixer().voices.clear();
}

Sound Sounds::Find(std::string_view name) {
    const auto found = mixer().sounds.find(name);
    return found == mixer().sounds.end() ? Sound() : Sound(found->second);
}

std::vector<std::string> Sounds::Names() {
    std::vector<std::string> names;
    for (const auto& [name, data] : mixer().sounds) names.push_back(name);
    return names;
}

float Sound::Length() const {
    return data ? static_cast<float>(data->Length()) / kSampleRate : 0;
}

bool ParseValue(Sound& value, std::string_view text) {
    value = Sounds::Find(text);
    return bool(value);
}

bool ParseValue(SoundList& value, std::string_view text) {
    return ParseList(value.all, text);
}
