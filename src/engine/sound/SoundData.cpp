#include "engine/sound/SoundData.h"

#include <SDL_audio.h>

#include "engine/device/Device.h"

namespace {

// Any WAV file becomes 16 bit at the mixer's rate; one of the game's own is that already.
bool Convert(const std::string& wav, SoundData::Samples& samples) {
    SDL_AudioSpec spec;
    Uint8* bytes = nullptr;
    Uint32 length = 0;
    if (!SDL_LoadWAV_RW(SDL_RWFromConstMem(wav.data(), static_cast<int>(wav.size())), 1, &spec, &bytes, &length)) {
        return false;
    }
    const std::unique_ptr<Uint8, void (*)(Uint8*)> owner(bytes, SDL_FreeWAV);
    samples.channels = spec.channels == 1 ? 1 : 2;
    SDL_AudioCVT convert;
    if (SDL_BuildAudioCVT(&convert, spec.format, spec.channels, spec.freq, AUDIO_S16SYS,
                          static_cast<Uint8>(samples.channels), kSampleRate) < 0) {
        return false;
    }
    std::vector<Uint8> buffer(static_cast<size_t>(length) * static_cast<size_t>(convert.len_mult));
    std::copy(bytes, bytes + length, buffer.begin());
    convert.buf = buffer.data();
    convert.len = convert.len_cvt = static_cast<int>(length);
    if (convert.needed && SDL_ConvertAudio(&convert) < 0) return false;
    const size_t frameBytes = sizeof(int16_t) * static_cast<size_t>(samples.channels);
    const size_t frames = static_cast<size_t>(convert.len_cvt) / frameBytes;
    samples.values.resize(frames * static_cast<size_t>(samples.channels));
    std::memcpy(samples.values.data(), buffer.data(), frames * frameBytes);
    return true;
}

}  // namespace

const SoundData::Samples& SoundData::Get() const {
    if (samples) return *samples;
    auto read = std::make_unique<Samples>();
    const auto wav = Resources::Read(file);
    if (!wav || !Convert(*wav, *read)) {
        Log::Write(Log::Error, "sound " + file + " cannot be read" + (wav ? std::string(": ") + SDL_GetError() : ""));
        *read = {};
    }
    samples = std::move(read);
    return *samples;
}
