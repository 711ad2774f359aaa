// What a bench plays: a new game, in a folder of its own.
#pragma once

#include <filesystem>

#include "engine/App.h"

inline AppSettings NewGame(bool pictures = false) {
    const std::string data = std::filesystem::temp_directory_path() / "tallowbay-bench";
    std::filesystem::remove_all(data);
    return {.assetsFolder = ASSETS_FOLDER, .dataFolder = data, .pictures = pictures, .seed = 1};
}
