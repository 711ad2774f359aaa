// A new device folder for a game that nobody goes on playing. Declare it before the game: the game writes until its
// end, and the folder must be removed after that.
#pragma once

#include <stdlib.h>

#include <filesystem>
#include <string>

struct GameFolder {
    explicit GameFolder(const std::string& name) : path(std::filesystem::temp_directory_path() / (name + "-XXXXXX")) {
        if (!mkdtemp(path.data())) throw std::runtime_error("nothing can be written to " + path);
    }
    ~GameFolder() { std::filesystem::remove_all(path); }
    GameFolder(const GameFolder&) = delete;

    std::string path;
};
