// soundgen OUT_FOLDER: writes every sound of the game as WAV.
#include <filesystem>
#include <future>
#include <iostream>

#include "Sounds.h"

int main(int argc, char** argv) {
    if (argc != 2) {
        std::cerr << "soundgen OUT_FOLDER\n";
        return 1;
    }
    try {
        const std::filesystem::path folder = argv[1];
        std::filesystem::create_directories(folder / "music");
        SoundList sounds;
        MakeEffects(sounds);
        MakeMusic(sounds);
        std::vector<std::future<void>> running;
        for (const auto& [name, make] : sounds) {
            running.push_back(std::async(std::launch::async, make, (folder / (name + ".wav")).string()));
        }
        for (auto& sound : running) sound.get();
        return 0;
    } catch (const std::exception& error) {
        std::cerr << "soundgen: " << error.what() << "\n";
        return 1;
    }
}
