// Sounds and music. A component has a field `Sound openSound`, and its template names the sound: openSound=reward
//
//     const VoiceHandle voice = Sounds::Play(openSound, {.volume = .5f});
//     voice.Stop();
//
// A sound also ends when the device is silent, so whoever waits for its end goes on.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

class SoundData;

class Sound {
public:
    Sound() = default;
    explicit Sound(std::shared_ptr<SoundData> data) : data(std::move(data)) {}
    explicit operator bool() const { return bool(data); }
    float Length() const;  // seconds
    const std::shared_ptr<SoundData>& Data() const { return data; }
    static constexpr const char* kWants = "a sound";

private:
    std::shared_ptr<SoundData> data;
};

struct VoiceHandle {  // may be kept for ever; an ended voice reads as not playing
    unsigned id = 0;
    bool IsPlaying() const;
    float Position() const;  // seconds of the sound that are over; 0: it has ended
    void Stop(float fadeSeconds = 0) const;
    void SetVolume(float volume) const;
    void SetPitch(float pitch) const;
};

struct PlayOptions {
    float volume = 1, pitch = 1, delaySeconds = 0, fadeInSeconds = 0;
    float position = 0;  // seconds of the sound that are left out
    bool loop = false;
    bool music = false;
};

namespace Sounds {
void Open(const std::string& folder, bool silent);  // a missing device is a silent one
void Close();
Sound Find(std::string_view name);  // "reward", "music/land"; empty when there is none
std::vector<std::string> Names();
VoiceHandle Play(const Sound& sound, PlayOptions options = {});
std::vector<std::string> Loops();             // names of those that go round now, music too, until they are stopped
void SetEffectLoudness(float (*loudness)());  // asked for each sound that is no music; 0: it does not play
void SetPaused(bool paused);                  // everything, while the player is elsewhere
void Advance(double seconds);                 // once a frame: moves the voices of a silent device on
void Mix(float* stereo, int frames);          // the device's callback; tests call it themselves
}  // namespace Sounds

bool ParseValue(Sound& value, std::string_view text);

struct SoundList {
    std::vector<Sound> all;
    static constexpr const char* kWants = "sounds: one,two";
};
bool ParseValue(SoundList& value, std::string_view text);
