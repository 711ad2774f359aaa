// soundgen SCORE.txt OUT.ogg
#include <filesystem>
#include <fstream>
#include <iostream>
#include <sstream>

#include "Score.h"

int main(int argc, char** argv) {
    if (argc != 3) {
        std::cerr << "soundgen SCORE.txt OUT.ogg\n";
        return 1;
    }
    try {
        std::ifstream in(argv[1]);
        if (!in) throw std::runtime_error(" cannot be read");
        const std::string score = (std::ostringstream() << in.rdbuf()).str();
        std::filesystem::create_directories(std::filesystem::path(argv[2]).parent_path());
        PlayScore(score).Save(argv[2]);
        return 0;
    } catch (const std::exception& error) {
        std::cerr << argv[1] << ":" << error.what() << "\n";
        return 1;
    }
}
