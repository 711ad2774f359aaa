#include "engine/sound/SoundData.h"

#define OV_EXCLUDE_STATIC_CALLBACKS
#include <vorbis/vorbisfile.h>

#include <cstdlib>
#include <sstream>

#include "engine/device/Log.h"
#include "engine/device/Resources.h"

namespace {

constexpr int kLongestKept = 10 * kSampleRate;  // frames; music is longer
constexpr int kStale = kSampleRate / 4;         // frames that a voice has passed before they are dropped

struct Place {  // in a file that lies in memory
    std::shared_ptr<const std::string> bytes;
    size_t at = 0;
};

size_t ReadBytes(void* to, size_t size, size_t count, void* data) {
    Place& place = *static_cast<Place*>(data);
    count = std::min(count * size, place.bytes->size() - place.at) / size;
    std::memcpy(to, place.bytes->data() + place.at, count * size);
    place.at += count * size;
    return count;
}
int MoveTo(void* data, ogg_int64_t offset, int from) {
    Place& place = *static_cast<Place*>(data);
    const size_t start = from == SEEK_SET ? 0 : from == SEEK_CUR ? place.at : place.bytes->size();
    const size_t wanted = start + static_cast<size_t>(offset);
    if (wanted > place.bytes->size()) return -1;
    place.at = wanted;
    return 0;
}
long Where(void* data) {
    return static_cast<long>(static_cast<Place*>(data)->at);
}

}  // namespace

class SoundDecoder {
public:
    explicit SoundDecoder(std::shared_ptr<const std::string> bytes) : place{std::move(bytes)} {
        isOpen = ov_open_callbacks(&place, &file, nullptr, 0, {ReadBytes, MoveTo, nullptr, Where}) == 0;
        const vorbis_info* info = isOpen ? ov_info(&file, -1) : nullptr;
        if (!info || info->channels > 2 || info->rate != kSampleRate) return;
        length = std::max(0, static_cast<int>(ov_pcm_total(&file, -1)));
        // A loop's file goes on a little at both ends, so that its seam is coded like all the rest.
        if (const char* text = Comment("LOOPLENGTH")) {
            const int loop = std::atoi(text), before = std::atoi(Comment("LOOPSTART") ? Comment("LOOPSTART") : "0");
            if (loop > 0 && before >= 0 && loop <= length - before) length = loop, start = before;
        }
        if (start > 0) Seek(0);
    }
    ~SoundDecoder() {
        if (isOpen) ov_clear(&file);
    }

    int Length() const { return length; }  // 0: this is no sound

    std::vector<float> Pitches() {  // STEPS are half tones: "0 4 7"
        std::vector<float> pitches;
        std::istringstream steps(Comment("STEPS") ? Comment("STEPS") : "");
        for (float step = 0; steps >> step;) pitches.push_back(std::pow(2.f, step / 12));
        return pitches;
    }

    void Seek(int frame) {
        ov_pcm_seek(&file, start + frame);
        next = frame;
    }
    // Adds up to that many frames, at least one. What is damaged is silent.
    void Read(std::vector<int16_t>& values, int most) {
        if (next == length) Seek(0);
        most = std::min(most, length - next);
        float** channels = nullptr;
        const long count = ov_read_float(&file, &channels, most, nullptr);
        if (count > 0) {
            const float* right = channels[ov_info(&file, -1)->channels - 1];
            for (long i = 0; i < count; ++i) {
                for (const float value : {channels[0][i], right[i]}) {
                    values.push_back(static_cast<int16_t>(std::lround(std::clamp(value, -1.f, 1.f) * 32767)));
                }
            }
        } else {
            values.resize(values.size() + static_cast<size_t>(most) * 2);
        }
        next += count > 0 ? static_cast<int>(count) : most;
    }

private:
    const char* Comment(const char* name) { return vorbis_comment_query(ov_comment(&file, -1), name, 0); }

    Place place;
    OggVorbis_File file;
    bool isOpen = false;
    int length = 0, start = 0, next = 0;
};

Samples::Samples(std::unique_ptr<SoundDecoder> opened, bool keepsAll)
    : decoder(std::move(opened)), length(decoder->Length()), keepsAll(keepsAll) {}
Samples::~Samples() = default;

void Samples::Decode(int frame, int count) {
    if (!decoder) return;
    int place = (frame - first + length) % length, have = static_cast<int>(values.size() / 2);
    if (!keepsAll && place > have) {  // it was not listened to for a while
        values.clear();
        first = frame;
        place = have = 0;
        decoder->Seek(frame);
    } else if (!keepsAll && place > kStale) {
        values.erase(values.begin(), values.begin() + place * 2);
        first = frame;
        have -= place;
        place = 0;
    }
    const int wanted = keepsAll ? std::min(place + count, length) : place + count;
    while (static_cast<int>(values.size() / 2) < wanted) {
        decoder->Read(values, wanted - static_cast<int>(values.size() / 2));
    }
    if (keepsAll && wanted == length) decoder.reset();
}

std::unique_ptr<SoundDecoder> SoundData::Open() {
    if (length == 0) return nullptr;
    if (!bytes) {
        auto read = Resources::Read(file);
        if (read) bytes = std::make_shared<const std::string>(std::move(*read));
    }
    auto decoder = bytes ? std::make_unique<SoundDecoder>(bytes) : nullptr;
    length = decoder ? decoder->Length() : 0;
    if (length > 0) {
        pitches = decoder->Pitches();
        return decoder;
    }
    Log::Write(Log::Error, "sound " + file + " cannot be read");
    return nullptr;
}

int SoundData::Length() {
    if (length < 0) Open();
    return length;
}

std::shared_ptr<Samples> SoundData::Listen() {
    if (kept) return kept;
    auto decoder = Open();
    if (!decoder) return nullptr;
    if (length > kLongestKept) return std::make_shared<Samples>(std::move(decoder), false);
    return kept = std::make_shared<Samples>(std::move(decoder), true);
}

float SoundData::NextPitch() {
    return pitches.empty() ? 1 : pitches[nextPitch++ % pitches.size()];
}

size_t SoundData::UnheardBytes() const {
    return bytes.use_count() > 1 || kept.use_count() > 1 ? 0 : (bytes ? bytes->size() : 0) + (kept ? kept->Bytes() : 0);
}
void SoundData::Forget() {
    bytes.reset();
    kept.reset();
}
