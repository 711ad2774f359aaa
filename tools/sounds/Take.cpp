#include "Take.h"

#include <vorbis/vorbisenc.h>

#include <algorithm>
#include <cstdio>
#include <memory>
#include <stdexcept>
#include <utility>

namespace {

// Four echoes, and two more that smear them. A loop is sent through twice, so that its start already hears its end.
void AddRoom(std::vector<float>& samples, float amount, bool loops, size_t spread) {
    const int passes = loops ? 2 : 1;
    std::vector<float> wet(samples.size());
    for (const size_t length : {1557, 1617, 1491, 1422}) {
        std::vector<float> echo(length + spread);
        size_t at = 0;
        float damped = 0;
        for (int pass = 1; pass <= passes; ++pass) {
            for (size_t i = 0; i < samples.size(); ++i, at = (at + 1) % echo.size()) {
                if (pass == passes) wet[i] += echo[at] * .25f;
                damped += .55f * (echo[at] - damped);
                echo[at] = samples[i] + damped * .78f;
            }
        }
    }
    for (const size_t length : {225, 556}) {
        std::vector<float> echo(length), smeared(wet.size());
        size_t at = 0;
        for (int pass = 1; pass <= passes; ++pass) {
            for (size_t i = 0; i < wet.size(); ++i, at = (at + 1) % length) {
                const float heard = echo[at];
                echo[at] = wet[i] + heard * .5f;
                smeared[i] = heard - echo[at] * .5f;
            }
        }
        wet = std::move(smeared);
    }
    for (size_t i = 0; i < samples.size(); ++i) samples[i] += amount * wet[i];
}

}  // namespace

void Take::Reverb(float amount) {
    AddRoom(left, amount, loops, 0);
    AddRoom(right, amount, loops, 23);
}

void Take::FadeOut(double seconds) {
    const size_t count = std::min(left.size(), static_cast<size_t>(seconds * kRate));
    for (size_t i = 0; i < count; ++i) {
        const float part = static_cast<float>(i) / static_cast<float>(count);
        left[left.size() - 1 - i] *= part;
        right[right.size() - 1 - i] *= part;
    }
}

// Mean square of the loudest fifth of a second, weighted as ITU-R BS.1770 does: lows count less, heights more.
double Take::Loudness() const {
    struct Filter {
        double b0, b1, b2, a1, a2, x1 = 0, x2 = 0, y1 = 0, y2 = 0;
        double Next(double x) {
            const double y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
            x2 = std::exchange(x1, x);
            y2 = std::exchange(y1, y);
            return y;
        }
    };
    constexpr size_t kWindow = kRate / 5;
    std::vector<double> power(left.size());
    for (const auto* channel : {&left, &right}) {
        Filter heights{1.5308412, -2.6509799, 1.1690790, -1.6636551, .7125954};
        Filter lows{1, -2, 1, -1.9891696, .9891990};
        for (size_t i = 0; i < channel->size(); ++i) {
            const double heard = lows.Next(heights.Next((*channel)[i]));
            power[i] += heard * heard;
        }
    }
    double sum = 0, most = 1e-12;
    for (size_t i = 0; i < power.size(); ++i) {
        sum += power[i] - (i >= kWindow ? power[i - kWindow] : 0);
        most = std::max(most, sum / kWindow);
    }
    return most;
}

void Take::SetLevel(double decibels) {
    constexpr double kLoudest = -13;  // LUFS
    const double gain = std::pow(10, (kLoudest + decibels + .691) / 20) / std::sqrt(Loudness());
    for (auto* channel : {&left, &right}) {
        for (float& sample : *channel) sample *= static_cast<float>(gain);
    }
}

namespace {

constexpr float kQuality = .4f;   // about 100 kbit/s for music
constexpr size_t kAround = 8192;  // frames that a loop's file goes on for at both ends

// Peaks are pressed together, so that nothing clips.
float Limited(float sample) {
    constexpr float kLinear = .6f, kAbove = .95f - kLinear;
    const float size = std::abs(sample);
    return size <= kLinear ? sample : std::copysign(kLinear + kAbove * std::tanh((size - kLinear) / kAbove), sample);
}

// Turns samples into an Ogg Vorbis file.
class Encoder {
public:
    explicit Encoder(const std::string& file) : out(std::fopen(file.c_str(), "wb"), std::fclose), name(file) {
        vorbis_info_init(&info);
        vorbis_comment_init(&comment);
        if (!out || vorbis_encode_init_vbr(&info, 2, kRate, kQuality) != 0) Fail();
    }
    ~Encoder() {
        if (isStarted) {
            ogg_stream_clear(&stream);
            vorbis_block_clear(&block);
            vorbis_dsp_clear(&state);
        }
        vorbis_comment_clear(&comment);
        vorbis_info_clear(&info);
    }
    void Note(const char* key, const std::string& value) { vorbis_comment_add_tag(&comment, key, value.c_str()); }

    void Start() {
        vorbis_analysis_init(&state, &info);
        vorbis_block_init(&state, &block);
        ogg_stream_init(&stream, 1);
        isStarted = true;
        ogg_packet packets[3];
        vorbis_analysis_headerout(&state, &comment, &packets[0], &packets[1], &packets[2]);
        for (ogg_packet& packet : packets) ogg_stream_packetin(&stream, &packet);
        Write(ogg_stream_flush);  // the sound begins on a page of its own
    }
    template <class Sample>
    void Add(size_t count, Sample sample) {  // sample(frame, 0 or 1)
        constexpr size_t kPart = 1024;
        for (size_t from = 0; from < count; from += kPart) {
            const size_t frames = std::min(kPart, count - from);
            float** channels = vorbis_analysis_buffer(&state, static_cast<int>(frames));
            for (size_t i = 0; i < frames; ++i) {
                for (int channel = 0; channel < 2; ++channel) channels[channel][i] = sample(from + i, channel);
            }
            Encode(frames);
        }
    }
    void Finish() {
        Encode(0);  // says that this is the end
        Write(ogg_stream_flush);
        if (std::fflush(out.get()) != 0) Fail();
    }

private:
    [[noreturn]] void Fail() { throw std::runtime_error("cannot write " + name); }

    void Encode(size_t frames) {
        vorbis_analysis_wrote(&state, static_cast<int>(frames));
        while (vorbis_analysis_blockout(&state, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            ogg_packet packet;
            while (vorbis_bitrate_flushpacket(&state, &packet)) {
                ogg_stream_packetin(&stream, &packet);
                Write(ogg_stream_pageout);
            }
        }
    }
    void Write(int (*take)(ogg_stream_state*, ogg_page*)) {
        ogg_page page;
        while (take(&stream, &page)) {
            for (const auto& [bytes, length] : {std::pair{page.header, page.header_len}, {page.body, page.body_len}}) {
                const auto size = static_cast<size_t>(length);
                if (std::fwrite(bytes, 1, size, out.get()) != size) Fail();
            }
        }
    }

    std::unique_ptr<FILE, int (*)(FILE*)> out;
    std::string name;
    vorbis_info info;
    vorbis_comment comment;
    vorbis_dsp_state state;
    vorbis_block block;
    ogg_stream_state stream;
    bool isStarted = false;
};

}  // namespace

// A codec does badly where a file begins and ends. In a loop that would be heard at the seam, so its file holds more
// than one round, and says which part to play.
void Take::Save(const std::string& file) const {
    const size_t length = left.size(), around = loops ? kAround : 0, before = length - around % length;
    Encoder encoder(file);
    if (loops) {
        encoder.Note("LOOPSTART", std::to_string(around));
        encoder.Note("LOOPLENGTH", std::to_string(length));
    }
    if (!steps.empty()) encoder.Note("STEPS", steps);
    encoder.Start();
    encoder.Add(length + 2 * around, [&](size_t frame, int channel) {
        return Limited((channel == 0 ? left : right)[(before + frame) % length]);
    });
    encoder.Finish();
}
