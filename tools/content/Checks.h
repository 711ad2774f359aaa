// What the game's code relies on in its configuration. Each broken rule is one text.
#pragma once

#include <string>
#include <vector>

#include "schema/config.h"

std::vector<std::string> CheckConfig(const GameConfig& config);
