#pragma once

#include <algorithm>
#include <cstdint>
#include <deque>
#include <random>
#include <string>

#include "devtools/FirstError.h"
#include "devtools/GameRun.h"

// What each monkey has: luck that its seed repeats, and a memory for the report of what went wrong.
class RandomPlay {
protected:
    RandomPlay(GameRun& run, uint64_t seed) : run(run), seed(seed), random(seed) {}

    int Below(int end) { return static_cast<int>(random() % static_cast<uint64_t>(std::max(end, 1))); }
    void Advance(double seconds) {
        run.Advance(seconds);
        played += seconds;
    }
    void Note(const std::string& what) {
        constexpr size_t kKept = 40;
        done.push_back(what);
        if (done.size() > kKept) done.pop_front();
    }
    std::string Tell(const std::string& wrong) const {
        std::string text = wrong + "\nwith seed " + std::to_string(seed) + ", after:";
        for (const std::string& what : done) text += "\n  " + what;
        return text;
    }

    GameRun& run;
    FirstError error;
    double played = 0;  // seconds

private:
    const uint64_t seed;
    std::mt19937_64 random;
    std::deque<std::string> done;
};
