// packer SHEET.txt OUT
// Cuts the sprites that the list names out of the pages beside it and packs them into one file, as the game reads them.
#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>
#include <sstream>

#include "../ReadFile.h"
#include "engine/draw/SheetPictures.h"

namespace fs = std::filesystem;

namespace {

void Run(const fs::path& list, const fs::path& packed) {
    std::istringstream lines(ReadFile(list));
    std::map<std::string, Page> pages;
    std::vector<PixelBytes> pictures;
    for (std::string kind, sheet, name, rest; lines >> kind >> sheet >> name && std::getline(lines, rest);) {
        std::istringstream numbers(rest);
        std::string page = name;
        int x = 0, y = 0, width = 0, height = 0;
        if (kind == "sprite" && !(numbers >> page >> x >> y >> width >> height)) {
            throw std::runtime_error(list.string() + ": " + name + " has no place");
        }
        if (kind == "page") {
            const fs::path file = list.parent_path() / (sheet + "-" + page + ".png");
            if (const std::string mistake = ReadPng(ReadFile(file), pages[page]); !mistake.empty()) {
                throw std::runtime_error(file.string() + ": " + mistake);
            }
        } else {
            pictures.push_back(CutOut(pages.at(page), x, y, width, height));
        }
    }
    std::ofstream file(packed, std::ios::binary);
    file << PackPictures(pictures);
    if (!file.flush()) throw std::runtime_error("cannot write " + packed.string());
}

}  // namespace

int main(int argc, char** argv) {
    try {
        if (argc != 3) throw std::runtime_error("packer SHEET.txt OUT");
        Run(argv[1], argv[2]);
        return 0;
    } catch (const std::exception& error) {
        std::cerr << "packer: " << error.what() << "\n";
        return 1;
    }
}
