// Plays at random: taps, drags, writes and goes back, with a server that is late, refuses or says nothing. Now and then
// it returns to the main screen, which must be possible at any time, and each page must hold what it held before: no
// object and no message more.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "model/PlayerCurrencyService.h"

class GameRun;
class Object;
class Scene;

// The first thing that went wrong, with what was done just before; empty when all is well. The same seed does the same.
std::string LetMonkeyPlay(GameRun& run, uint64_t seed, double seconds);

// Plays from the main screen on, against whatever server the game has. Every half minute it goes back there, and the
// check tells what is wrong, if anything.
std::string LetMonkeyPlayOn(GameRun& run, uint64_t seed, double seconds, const std::function<std::string()>& check);

// Nothing but attacks and raids, with a server that is late, refuses or says nothing. Each has an end, what it has
// brought arrives, and the slot page holds what it held before.
std::string LetMonkeyFight(GameRun& run, uint64_t seed, double seconds);

// From a new player on, taps all but what the lessons ask for, and only now and then that. Whoever follows them
// afterwards still gets on.
std::string LetMonkeyBegin(GameRun& run, uint64_t seed, double seconds);

// All timed events, each through two runs and the time between, and on for as long as there are seconds left. What was
// reached is paid, nothing else is, each prize can be reached, and a new run begins with nothing of the last.
std::string LetMonkeyPlayEvents(GameRun& run, uint64_t seed, double seconds);

// ---- For monkeys
std::vector<Object*> ReachableButtons(Scene& scene);  // by a finger, now
Object* ReachableCloseButton(Scene& scene);           // null: nothing is closed by one
std::string PathOf(const Object& object);
// Logs in offline, as a player who has been through the first lessons.
bool LogIn(GameRun& run);
// Once all is quiet: how the balances on the device differ from those that the player sees, if they do.
std::string LostBalances(GameRun& run);
