// Plays a script, a step a line (docs/robot.md).
#pragma once

#include <string>

#include "devtools/GameRun.h"

// Empty when all went well; else the line, what was seen, and where the picture of it lies. Where an "expect" differs
// in nothing but numbers, as after a change of prices, the play can accept those: it writes them into the script.
std::string PlayScript(GameRun& run, const std::string& file, const std::string& pictureFolder,
                       bool acceptsNumbers = false);

// Runs the entry that the developers' console has at that path. With "*" it runs them all, in their order; after each
// the player gets back to the main screen.
std::string RunConsole(GameRun& run, const std::string& path);
