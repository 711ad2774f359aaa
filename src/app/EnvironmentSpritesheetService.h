// The sprite sheets that belong to a land.
#pragma once

#include <string>

#include "schema/forward.h"

class SpritesheetPool;

class EnvironmentSpritesheetService {
public:
    explicit EnvironmentSpritesheetService(SpritesheetPool&) {}

    // No land lists any sheets yet: each sheet comes with the game.
    int GetSpritesheetLandNum(const std::string& /*sheetName*/) const { return -1; }
    void LoadLandSpritesheets(int /*landNumber*/, const GameConfig&) {}
};
