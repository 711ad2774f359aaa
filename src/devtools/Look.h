// Opens one screen on sample data and writes a picture of it.
#pragma once

#include <string>

#include "devtools/GameRun.h"

std::string TakeLook(GameRun& run, const std::string& templatePath, const std::string& pngFile);  // empty: done
