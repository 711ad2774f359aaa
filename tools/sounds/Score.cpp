#include "Score.h"

#include <cctype>
#include <cstdlib>
#include <map>
#include <optional>
#include <set>
#include <sstream>
#include <stdexcept>

#include "Voices.h"

namespace {

double Number(const std::string& text) {
    char* end = nullptr;
    const double value = std::strtod(text.c_str(), &end);
    if (text.empty() || *end) throw std::runtime_error(text + " is no number");
    return value;
}

// "C", "F#", "Bb": half tones above C. Moves `at` behind it.
int Letter(const std::string& name, size_t& at) {
    static const std::map<char, int> letters{{'C', 0}, {'D', 2}, {'E', 4}, {'F', 5}, {'G', 7}, {'A', 9}, {'B', 11}};
    const auto letter = letters.find(name[0]);
    if (letter == letters.end()) throw std::runtime_error(name + " is no note");
    const char sign = name.size() > 1 ? name[1] : ' ';
    at = sign == '#' || sign == 'b' ? 2 : 1;
    return letter->second + (sign == '#') - (sign == 'b');
}

// "A4" is 69, the next half tone 70.
int Pitch(const std::string& name) {
    size_t octave = 0;
    const int letter = Letter(name, octave);
    return 12 + letter + 12 * static_cast<int>(Number(name.substr(octave)));
}
double Frequency(double pitch) {
    return 440 * std::pow(2, (pitch - 69) / 12);
}

// "Am7": the pitches of its four tones, from the octave of middle C. One of three tones has its first again on top.
std::vector<int> Chord(const std::string& name) {
    static const std::map<std::string, std::vector<int>> kinds{{"", {0, 4, 7, 12}},
                                                               {"m", {0, 3, 7, 12}},
                                                               {"7", {0, 4, 7, 10}},
                                                               {"m7", {0, 3, 7, 10}},
                                                               {"maj7", {0, 4, 7, 11}}};
    size_t rest = 0;
    const int root = 60 + Letter(name, rest);
    const auto kind = kinds.find(name.substr(rest));
    if (kind == kinds.end()) throw std::runtime_error(name + " is no chord");
    std::vector<int> pitches;
    for (const int step : kind->second) pitches.push_back(root + step);
    return pitches;
}

// Its tones within the octave of middle C, each once: from one chord to the next they hardly move.
std::vector<int> Close(const std::vector<int>& chord) {
    std::set<int> tones;
    for (const int pitch : chord) tones.insert(60 + pitch % 12);
    return {tones.begin(), tones.end()};
}

class Player {
public:
    void Line(std::vector<std::string> words) {
        const std::string first = words[0];
        words.erase(words.begin());
        if (first == "tempo") {
            beat = 60 / Number(Only(words));
        } else if (first == "length") {
            beats = Number(Only(words));
        } else if (first == "room") {
            room = Number(Only(words));
        } else if (first == "level") {
            level = Number(Only(words));
        } else if (first == "loop") {
            if (take) throw std::runtime_error("loop comes before the notes");
            loops = true;
        } else if (first == "steps") {
            for (const std::string& word : words) steps += (steps.empty() ? "" : " ") + std::to_string(Number(word));
        } else if (first == "chords") {
            for (const std::string& word : words) chords.push_back(Chord(word));
        } else {
            PlayPart(FindVoice(first), words);
        }
    }
    Take Finish() {
        if (room > 0) TakeSoFar().Reverb(static_cast<float>(room));
        if (!loops) TakeSoFar().FadeOut(beats * beat / 8);
        TakeSoFar().SetLevel(level);
        TakeSoFar().SetSteps(steps);
        return std::move(TakeSoFar());
    }

private:
    static std::string Only(const std::vector<std::string>& words) { return words.size() == 1 ? words[0] : ""; }

    Take& TakeSoFar() {
        if (!take) {
            if (beats <= 0) throw std::runtime_error("length comes first");
            take.emplace(beats * beat, loops);
        }
        return *take;
    }

    void PlayPart(Voice voice, const std::vector<std::string>& words) {
        std::map<std::string, double> options{{"at", 0},     {"every", 0},  {"volume", 1},   {"pan", 0},
                                              {"spread", 0}, {"length", 1}, {"decay", 4},    {"octave", 0},
                                              {"swing", 0},  {"to", 0},     {"glide", .067}, {"until", beats}};
        std::vector<std::string> notes;
        bool repeats = false;
        for (const std::string& word : words) {
            const size_t equals = word.find('=');
            if (word == "repeat") {
                repeats = true;
            } else if (equals == word.npos) {
                notes.push_back(word);
            } else {
                const std::string name = word.substr(0, equals), value = word.substr(equals + 1);
                if (!options.contains(name)) throw std::runtime_error("there is no option " + name);
                options[name] = name == "to" ? Frequency(Pitch(value)) : Number(value);
            }
        }
        if (notes.empty()) throw std::runtime_error("there are no notes");
        size_t count = notes.size();
        if (repeats) {
            if (options["every"] <= 0) throw std::runtime_error("repeat needs every=");
            count = static_cast<size_t>(std::ceil((options["until"] - options["at"]) / options["every"] - .001));
        }
        for (size_t i = 0; i < count; ++i) {
            const double at = options["at"] + static_cast<double>(i) * options["every"], odd = i % 2 ? 1 : 0;
            size_t held = 0;
            while (i + held + 1 < count && notes[(i + held + 1) % notes.size()] == "-") ++held;
            for (const double pitch : Pitches(notes[i % notes.size()], at)) {
                voice(TakeSoFar(), {.at = (at + odd * options["swing"]) * beat,
                                    .frequency = Frequency(pitch + 12 * options["octave"]),
                                    .volume = options["volume"] * (notes[i % notes.size()] == "o" ? .5 : 1),
                                    .pan = options["pan"] + options["spread"] * (odd * 2 - 1),
                                    .length = (options["length"] + static_cast<double>(held) * options["every"]) * beat,
                                    .decay = options["decay"],
                                    .slideTo = options["to"],
                                    .glide = options["glide"]});
            }
        }
    }

    // What a note means at that beat: nothing, one pitch, or a whole chord.
    std::vector<int> Pitches(const std::string& note, double at) const {
        if (note == "." || note == "-") return {};
        if (note == "x" || note == "o") return {69};
        if (note != "*" && !std::isdigit(static_cast<unsigned char>(note[0]))) return {Pitch(note)};
        if (chords.empty()) throw std::runtime_error(note + " needs chords");
        const std::vector<int>& chord = chords[static_cast<size_t>(at / 4) % chords.size()];
        if (note == "*") return Close(chord);
        const size_t tone = static_cast<size_t>(Number(note)) - 1;
        if (tone >= chord.size()) throw std::runtime_error("a chord has four tones");
        return {chord[tone]};
    }

    double beat = 1, beats = 0, room = 0, level = 0;
    bool loops = false;
    std::string steps;
    std::vector<std::vector<int>> chords;  // one for four beats
    std::optional<Take> take;              // once its length is known
};

}  // namespace

Take PlayScore(const std::string& text) {
    Player player;
    std::vector<std::string> words;  // of a line and of those below it that begin with a space
    std::istringstream in(text);
    std::string line;
    int number = 0, start = 0;
    const auto play = [&] {
        try {
            if (!words.empty()) player.Line(std::move(words));
        } catch (const std::runtime_error& error) {
            throw std::runtime_error(std::to_string(start) + ": " + error.what());
        }
        words.clear();
        start = number;
    };
    while (std::getline(in, line)) {
        ++number;
        if (!line.starts_with(' ')) play();
        std::istringstream rest(line);
        for (std::string word; rest >> word && word[0] != '#';) words.push_back(word);
    }
    play();
    return player.Finish();
}
