// Opens one screen on sample data, writes a picture of it and names its flaws.
#pragma once

#include <string>

#include "devtools/GameRun.h"

// Logs in first when need be. The answer tells what went wrong, or is empty; so does that of the next.
std::string OpenScreen(GameRun& run, const std::string& templatePath);
std::string TakeLook(GameRun& run, const std::string& templatePath, const std::string& pngFile);
