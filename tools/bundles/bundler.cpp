// bundler OUT FILE...
// Packs files, such as sprite sheets and the lists of what is in them, into one that the game can open.
#include <filesystem>
#include <fstream>
#include <iostream>

#include "../ReadFile.h"
#include "engine/resources/BundleFile.h"

namespace fs = std::filesystem;

namespace {

void Run(const fs::path& out, const std::vector<fs::path>& contents) {
    std::vector<FileToBundle> files;
    for (const fs::path& file : contents) files.push_back({file.filename(), ReadFile(file)});
    fs::create_directories(out.parent_path());
    std::ofstream file(out, std::ios::binary);
    file << MakeBundle(files);
    if (!file.flush()) throw std::runtime_error("cannot write " + out.string());
}

}  // namespace

int main(int argc, char** argv) {
    try {
        if (argc < 3) throw std::runtime_error("bundler OUT FILE...");
        Run(argv[1], {argv + 2, argv + argc});
        return 0;
    } catch (const std::exception& error) {
        std::cerr << "bundler: " << error.what() << "\n";
        return 1;
    }
}
