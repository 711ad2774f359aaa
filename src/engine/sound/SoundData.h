// One sound file, Ogg Vorbis. Its samples are decoded as they are first heard, so that no first play costs a frame.
// Those of short sounds are kept for the next time; of long ones only what a voice is about to play.
#pragma once

#include <memory>
#include <string>
#include <vector>

constexpr int kSampleRate = 44100;

class SoundDecoder;

// Samples in the order in which they are heard: in a loop the start follows the end. Stereo, 16 bit.
class Samples {
public:
    Samples(std::unique_ptr<SoundDecoder> decoder, bool keepsAll);
    ~Samples();

    int Length() const { return length; }  // frames of the whole sound
    void Decode(int frame, int count);     // call it before At
    float At(int frame, int channel) const {
        const int place = frame - first;
        return values[static_cast<size_t>((place < 0 ? place + length : place) * 2 + channel)];
    }
    size_t Bytes() const { return values.capacity() * sizeof(int16_t); }

private:
    std::unique_ptr<SoundDecoder> decoder;  // gone once all is kept
    std::vector<int16_t> values;
    const int length;
    int first = 0;  // frame that the values begin with
    const bool keepsAll;
};

class SoundData {
public:
    explicit SoundData(std::string file) : file(std::move(file)) {}

    int Length();                       // frames; 0: the file cannot be read
    std::shared_ptr<Samples> Listen();  // null: the file cannot be read

    float NextPitch();  // the next pitch of the file's list, in turn; 1 without a list

    size_t UnheardBytes() const;  // in memory, though no voice plays it
    void Forget();                // until it is played again

    unsigned lastPlay = 0;  // counted over all sounds

private:
    std::unique_ptr<SoundDecoder> Open();

    std::string file;
    std::shared_ptr<const std::string> bytes;
    std::shared_ptr<Samples> kept;
    std::vector<float> pitches;
    size_t nextPitch = 0;
    int length = -1;  // not known yet
};
