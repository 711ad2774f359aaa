// Owns the configuration document that every feature reads. Documents are kept until the program ends: screens may go
// on holding parts of an older one after a newer one has come.
#pragma once

#include <vector>

#include "schema/config.h"

class GameConfigHandler {
public:
    GameConfigHandler();  // throws FatalError when the build has no document that can be read

    const GameConfig& Config() const { return *config; }

private:
    void OnConfigLoaded(Shared<GameConfig> newConfig);

    std::vector<Shared<GameConfig>> documents;
    const GameConfig* config = nullptr;
};
