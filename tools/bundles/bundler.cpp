// bundler OUT SHEET.txt... LICENCE...
// Packs sprite sheets, their lists and the pictures beside them, into one file that the game can open.
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>

#include "engine/resources/BundleFile.h"

namespace fs = std::filesystem;

namespace {

std::string Read(const fs::path& file) {
    std::ifstream in(file, std::ios::binary);
    std::string bytes(std::istreambuf_iterator<char>(in), {});
    if (!in) throw std::runtime_error("cannot read " + file.string());
    return bytes;
}

void Run(const fs::path& out, const std::vector<std::string>& lists) {
    std::vector<FileToBundle> files;
    for (const fs::path list : lists) {
        files.push_back({list.filename(), Read(list)});
        const fs::path pictures = fs::path(list).replace_extension(".pictures");
        if (fs::exists(pictures)) files.push_back({pictures.filename(), Read(pictures)});
    }
    fs::create_directories(out.parent_path());
    std::ofstream file(out, std::ios::binary);
    file << MakeBundle(files);
    if (!file.flush()) throw std::runtime_error("cannot write " + out.string());
}

}  // namespace

int main(int argc, char** argv) {
    try {
        if (argc < 3) throw std::runtime_error("bundler OUT SHEET.txt...");
        Run(argv[1], {argv + 2, argv + argc});
        return 0;
    } catch (const std::exception& error) {
        std::cerr << "bundler: " << error.what() << "\n";
        return 1;
    }
}
