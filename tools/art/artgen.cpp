// artgen SHEET_FOLDER ICONS.json OUT_FOLDER
// Draws the sprites that SHEET_FOLDER/sheet.txt lists onto pages SHEET-0.png ... and writes where each lies to
// SHEET.txt.
#include <png.h>

#include <atomic>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <sstream>
#include <thread>

#include "Drawing.h"
#include "Packing.h"

namespace fs = std::filesystem;

namespace {

std::vector<SpriteLine> ReadList(const fs::path& file) {
    std::ifstream in(file);
    if (!in) throw std::runtime_error("cannot read " + file.string());
    std::vector<SpriteLine> lines;
    for (std::string text; std::getline(in, text);) {
        std::istringstream words(text);
        SpriteLine line;
        if (!(words >> line.name) || line.name[0] == '#') continue;
        if (!(words >> line.source)) line.source = line.name + ".svg";
        for (std::string word; words >> word;) {
            const size_t equals = word.find('=');
            line.options[word.substr(0, equals)] = equals == word.npos ? "yes" : word.substr(equals + 1);
        }
        if (line.source.find('=') != std::string::npos)
            throw std::runtime_error(line.name + ": the source comes first");
        lines.push_back(std::move(line));
    }
    return lines;
}

std::vector<Picture> DrawAll(const std::vector<SpriteLine>& lines, const std::string& folder, const IconSet& icons) {
    std::vector<Picture> pictures(lines.size());
    std::vector<std::string> mistakes(lines.size());
    std::atomic<size_t> next = 0;
    std::vector<std::jthread> workers;
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i) {
        workers.emplace_back([&] {
            for (size_t n; (n = next++) < lines.size();) {
                try {
                    pictures[n] = DrawSprite(lines[n], folder, icons);
                } catch (const std::exception& error) {
                    mistakes[n] = lines[n].name + ": " + error.what();
                }
            }
        });
    }
    workers.clear();
    for (const std::string& mistake : mistakes) {
        if (!mistake.empty()) throw std::runtime_error(folder + "/" + mistake);
    }
    return pictures;
}

void SavePng(const Picture& picture, const fs::path& file) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(picture.width);
    image.height = static_cast<png_uint_32>(picture.height);
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;
    if (!png_image_write_to_file(&image, file.c_str(), 0, picture.rgba.data(), 0, nullptr)) {
        throw std::runtime_error("cannot write " + file.string() + ": " + image.message);
    }
}

void Run(const fs::path& folder, const std::string& iconsJson, const fs::path& out) {
    const std::string sheet = folder.filename();
    const std::vector<SpriteLine> lines = ReadList(folder / "sheet.txt");
    const std::vector<Picture> pictures = DrawAll(lines, folder, IconSet(iconsJson));
    const Pages packed = Pack(pictures);
    fs::create_directories(out);
    std::ostringstream list;
    for (size_t i = 0; i < packed.pages.size(); ++i) {
        SavePng(packed.pages[i], out / (sheet + "-" + std::to_string(i) + ".png"));
        list << "page " << sheet << " " << i << " " << packed.pages[i].width << " " << packed.pages[i].height << "\n";
    }
    for (size_t i = 0; i < lines.size(); ++i) {
        const Placed& place = packed.places[i];
        list << "sprite " << sheet << " " << lines[i].name << " " << place.page << " " << place.x << " " << place.y
             << " " << pictures[i].width << " " << pictures[i].height << " " << lines[i].Scale() << "\n";
    }
    std::ofstream file(out / (sheet + ".txt"));
    file << list.str();
    if (!file.flush()) throw std::runtime_error("cannot write the list of " + sheet);
}

}  // namespace

int main(int argc, char** argv) {
    try {
        if (argc != 4) throw std::runtime_error("artgen SHEET_FOLDER ICONS.json OUT_FOLDER");
        Run(argv[1], argv[2], argv[3]);
        return 0;
    } catch (const std::exception& error) {
        std::cerr << "artgen: " << error.what() << "\n";
        return 1;
    }
}
