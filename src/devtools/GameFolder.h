// The device folder of a game that nobody goes on playing: a new one each time. It stands before the game, and so goes
// after it, which writes until its end.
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
