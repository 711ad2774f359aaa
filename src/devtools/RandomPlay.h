#pragma once

#include <algorithm>
#include <cstdint>
#include <deque>
#include <random>
#include <string>
#include <vector>

#include "devtools/FirstError.h"
#include "devtools/GameRun.h"

class MockGameRpcService;
class Object;

// What each monkey has: luck that its seed repeats, a finger, a server to give trouble, and a memory for the report of
// what went wrong.
class RandomPlay {
protected:
    RandomPlay(GameRun& run, uint64_t seed) : run(run), seed(seed), random(seed) {}

    int Below(int end) { return static_cast<int>(random() % static_cast<uint64_t>(std::max(end, 1))); }
    template <class Items>
    auto& OneOf(Items& items) {
        return items[Below(static_cast<int>(std::size(items)))];
    }
    void Advance(double seconds) {
        run.Advance(seconds);
        played += seconds;
    }
    void Note(const std::string& what);
    std::string Tell(const std::string& wrong) const;

    std::vector<Object*> Buttons();  // that a finger reaches now
    void Press(Vec2 place, double seconds = 0.05);
    void Tap(const Object& element, int times = 1);
    // Whatever lies over the main screen is closed, or else answered, by a server that is well again. False: it does
    // not come back.
    bool GoHome();
    int64_t CountObjects() const;

    MockGameRpcService* Server();  // the offline one; null: the game plays against another
    void TroubleServer();          // from now on it is late, refuses, says nothing, or is well

    GameRun& run;
    FirstError error;
    double played = 0;       // seconds
    bool wasSilent = false;  // what was never answered comes with a new login

private:
    void LeaveScreen(int tries);

    const uint64_t seed;
    std::mt19937_64 random;
    std::deque<std::string> done;
};
