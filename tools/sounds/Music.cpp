// Loops. A song is a table: chords by bar, a melody, how the accompaniment moves.
#include "Sounds.h"

namespace {

struct Song {
    double beatsPerMinute;
    std::vector<std::vector<int>> chords;  // four notes; repeated until the melody ends
    std::vector<std::vector<int>> melody;  // a note a beat, 0: a rest; one row a bar
    std::vector<int> pattern;              // which note of the chord each half beat plays
    bool drums;
};

void Play(const Song& song, const std::string& file) {
    const double beat = 60 / song.beatsPerMinute;
    const int bars = static_cast<int>(song.melody.size());
    Take take(bars * 4 * beat);
    for (int bar = 0; bar < bars; ++bar) {
        const std::vector<int>& chord = song.chords[static_cast<size_t>(bar) % song.chords.size()];
        const double start = bar * 4 * beat;
        for (int i = 0; i < 4; ++i) Pad(take, {start, double(chord[size_t(i)]), .05, (i - 1.5) * .4}, 4 * beat - .1);
        Bass(take, {start, chord[0] - 24., .34}, beat * 1.3);
        Bass(take, {start + 1.5 * beat, chord[0] - 24., .22}, beat * .4);
        Bass(take, {start + 2 * beat, chord[2] - 24., .3}, beat * .9);
        Bass(take, {start + 3 * beat, chord[0] - 12., .2}, beat * .7);
        for (int i = 0; i < 8; ++i) {
            const double at = start + i * beat / 2 + (i % 2 ? .04 * beat : 0);  // a little swing
            const int note = chord[static_cast<size_t>(song.pattern[static_cast<size_t>(i)])];
            Marimba(take, {at, double(note), i == 0 ? .2 : .14, i % 2 ? .35 : -.35});
            if (song.drums) Shaker(take, at, i % 2 ? .22 : .12, .2, static_cast<uint32_t>(bar * 8 + i + 1));
        }
        for (int i = 0; i < 4; ++i) {
            const int note = song.melody[static_cast<size_t>(bar)][static_cast<size_t>(i)];
            if (note) Bell(take, {start + i * beat, double(note), .17, .05}, 2.6);
            if (song.drums && i % 2 == 0) Kick(take, start + i * beat, .3);
        }
    }
    take.Reverb(.3f, true);
    take.Save(file, .65f);
}

}  // namespace

void MakeMusic(SoundList& sounds) {
    sounds["music/land"] = [](const std::string& file) {
        Play({.beatsPerMinute = 96,
              .chords = {{60, 64, 67, 71}, {57, 60, 64, 67}, {65, 69, 72, 76}, {67, 71, 74, 77}},
              .melody = {{76, 0, 79, 0},
                         {81, 79, 76, 0},
                         {77, 0, 81, 0},
                         {79, 0, 74, 0},
                         {76, 0, 79, 84},
                         {83, 0, 79, 0},
                         {81, 79, 77, 74},
                         {76, 0, 0, 0},
                         {84, 0, 83, 79},
                         {81, 0, 76, 0},
                         {77, 81, 84, 0},
                         {83, 0, 79, 0}},
              .pattern = {0, 2, 1, 3, 2, 1, 3, 2},
              .drums = false},
             file);
    };
    sounds["music/slots"] = [](const std::string& file) {
        Play({.beatsPerMinute = 120,
              .chords = {{62, 66, 69, 73}, {59, 62, 66, 69}, {67, 71, 74, 78}, {69, 73, 76, 79}},
              .melody = {{78, 81, 0, 78},
                         {74, 0, 78, 0},
                         {79, 83, 0, 79},
                         {81, 0, 76, 0},
                         {78, 81, 85, 0},
                         {86, 85, 81, 78},
                         {79, 0, 83, 86},
                         {85, 81, 76, 0},
                         {90, 0, 86, 85},
                         {81, 0, 78, 0},
                         {83, 79, 0, 74},
                         {76, 79, 81, 85},
                         {86, 0, 81, 0},
                         {78, 74, 78, 81},
                         {83, 0, 79, 83},
                         {81, 0, 0, 0}},
              .pattern = {0, 3, 1, 2, 3, 1, 2, 3},
              .drums = true},
             file);
    };
}
