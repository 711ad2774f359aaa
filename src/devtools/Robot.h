// Plays a script, a step a line (docs/robot.md).
#pragma once

#include <string>

#include "devtools/GameRun.h"

// Empty when all went well; else the line, what was seen, and where the picture of it lies.
std::string PlayScript(GameRun& run, const std::string& file, const std::string& pictureFolder);

// What the developers' console has there. With "*" all of it, in its order; after each the player gets back to the main
// screen.
std::string RunConsole(GameRun& run, const std::string& path);
