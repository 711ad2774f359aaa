// Whatever a screen shows after the player has done something there, it shows when it is opened anew on the same
// record, also when the window has turned since it opened.
#pragma once

#include <string>

class GameRun;

// Plays a script without pictures. Whenever it has changed the record and is about to go on, a copy of the process
// leaves the screen, comes back and compares; the play itself is not disturbed. At each screen that has just opened the
// copy first turns the window. Empty: all was the same.
std::string PlayWithSecondLooks(GameRun& run, const std::string& script);
