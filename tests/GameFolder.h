// The device folder of a game in a test. It stands before the game, and so goes after it, which writes until its end.
#pragma once

#include <unistd.h>

#include <filesystem>
#include <string>

struct GameFolder {
    explicit GameFolder(const std::string& name)
        : path(std::filesystem::temp_directory_path() / (name + std::to_string(getpid()))) {}
    ~GameFolder() { std::filesystem::remove_all(path); }
    GameFolder(const GameFolder&) = delete;

    const std::string path;
};
