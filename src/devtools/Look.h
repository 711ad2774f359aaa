// Opens one screen on sample data, writes a picture of it and names its flaws.
#pragma once

#include <string>

#include "devtools/GameRun.h"

// From the login dialog into the game: offline, or as a guest of the game server that was named. Who has played there
// before is let in by itself.
std::string PassLogin(GameRun& run);
// Logs in first when need be. The answer tells what went wrong, or is empty; so do those of the others.
std::string OpenScreen(GameRun& run, const std::string& templatePath);
std::string TakeLook(GameRun& run, const std::string& templatePath, const std::string& pngFile);
