// artgen SHEET_FOLDER ICONS.json OUT_FOLDER
// Draws the sprites that SHEET_FOLDER/sheet.txt lists onto pages SHEET-0.png ... and writes where each lies to
// SHEET.txt. An SVG of the folder that the list does not mention is a sprite of its name. SHEET.d names the files it
// read, for the build. SHEET.made remembers their contents: when they are the same again, nothing is drawn.
#include <png.h>

#include <algorithm>
#include <atomic>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <set>
#include <sstream>
#include <thread>

#include "../ReadFile.h"
#include "Drawing.h"
#include "Packing.h"
#include "Sources.h"

namespace fs = std::filesystem;

namespace {

std::vector<SpriteLine> ReadList(const std::string& text, const fs::path& folder) {
    std::istringstream rows(text);
    std::vector<SpriteLine> lines;
    std::set<std::string> names;
    for (std::string row; std::getline(rows, row);) {
        std::istringstream in(row);
        std::vector<std::string> words;
        for (std::string word; in >> word && word[0] != '#';) words.push_back(word);
        if (words.empty()) continue;
        SpriteLine line{words[0], words.size() > 1 ? words[1] : words[0] + ".svg", {}};
        for (size_t i = 2; i < words.size(); ++i) {
            const size_t equals = words[i].find('=');
            line.options[words[i].substr(0, equals)] = equals == words[i].npos ? "yes" : words[i].substr(equals + 1);
        }
        if (line.source.find('=') != line.source.npos) throw std::runtime_error(line.name + ": the source comes first");
        names.insert(line.name);
        lines.push_back(std::move(line));
    }
    for (const auto& file : fs::directory_iterator(folder)) {
        const fs::path name = file.path().filename();
        const bool isOwn = name.extension() == ".svg" && name != "blocks.svg" && !names.contains(name.stem());
        if (!isOwn || text.find(name) != text.npos) continue;
        if (name.string().find(' ') != std::string::npos)
            throw std::runtime_error(file.path().string() + ": a picture's name has no spaces");
        lines.push_back({name.stem(), name, {}});
    }
    std::sort(lines.begin(), lines.end(), [](const auto& a, const auto& b) { return a.name < b.name; });
    const auto same = [](const auto& a, const auto& b) { return a.name == b.name; };
    if (const auto twice = std::adjacent_find(lines.begin(), lines.end(), same); twice != lines.end()) {
        throw std::runtime_error(folder.string() + "/sheet.txt: " + twice->name + " stands there twice");
    }
    return lines;
}

// A picture that is laid beside itself must find its own other side beyond its edge, also in its smaller copies.
Picture WithRepeatedEdge(const Picture& tile) {
    constexpr int kEdge = 8;
    Picture result{tile.width + 2 * kEdge, tile.height + 2 * kEdge, {}, kEdge};
    result.rgba.reserve(static_cast<size_t>(result.width) * static_cast<size_t>(result.height) * 4);
    for (int y = 0; y < result.height; ++y) {
        for (int x = 0; x < result.width; ++x) {
            const int fromX = (x - kEdge + tile.width * kEdge) % tile.width;
            const int fromY = (y - kEdge + tile.height * kEdge) % tile.height;
            const auto pixel = tile.rgba.begin() + (fromY * tile.width + fromX) * 4;
            result.rgba.insert(result.rgba.end(), pixel, pixel + 4);
        }
    }
    return result;
}

// A building without the empty room above it and, as wide on both sides, beside it: it still stands on its middle.
Picture CutToBuilding(const Picture& whole) {
    int top = whole.height - 1, side = whole.width / 2 - 1;
    for (int y = 0; y < whole.height; ++y) {
        for (int x = 0; x < whole.width; ++x) {
            if (!whole.rgba[static_cast<size_t>((y * whole.width + x) * 4 + 3)]) continue;
            top = std::min(top, y);
            side = std::min({side, x, whole.width - 1 - x});
        }
    }
    Picture result{whole.width - 2 * side, whole.height - top, {}};
    for (int y = top; y < whole.height; ++y) {
        const auto row = whole.rgba.begin() + (y * whole.width + side) * 4;
        result.rgba.insert(result.rgba.end(), row, row + result.width * 4);
    }
    return result;
}

// A file that a drawing links to and a gradient that nobody defines are left out without a word.
void CheckPicture(const Picture& picture) {
    bool shows = false;
    for (size_t alpha = 3; alpha < picture.rgba.size(); alpha += 4) shows |= picture.rgba[alpha] != 0;
    if (!shows) throw std::runtime_error("shows nothing: its shapes have no colour, or it links to another file");
    if (std::max(picture.width, picture.height) + 2 * kGutter > kPageSize)
        throw std::runtime_error("is " + std::to_string(picture.width) + " x " + std::to_string(picture.height) +
                                 " pixels large, of " + std::to_string(kPageSize - 2 * kGutter) + " at most");
}

std::vector<Picture> DrawAll(const std::vector<SpriteLine>& lines, Sources& sources) {
    std::vector<Picture> pictures(lines.size());
    std::vector<std::string> mistakes(lines.size());
    std::atomic<size_t> next = 0;
    std::vector<std::jthread> workers;
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i) {
        workers.emplace_back([&] {
            for (size_t n; (n = next++) < lines.size();) {
                try {
                    pictures[n] = Render(ComposeSvg(lines[n], sources), lines[n].Scale());
                    CheckPicture(pictures[n]);
                    if (lines[n].options.contains("tiled")) pictures[n] = WithRepeatedEdge(pictures[n]);
                    if (lines[n].options.contains("level")) pictures[n] = CutToBuilding(pictures[n]);
                } catch (const std::exception& error) {
                    mistakes[n] = lines[n].name + ": " + error.what() + "\n";
                }
            }
        });
    }
    workers.clear();  // waits for them
    std::string all;
    for (const std::string& mistake : mistakes) all += mistake;
    if (!all.empty()) throw std::runtime_error("in " + sources.sheetFolder + "/sheet.txt\n" + all);
    return pictures;
}

void SavePng(const Picture& picture, const fs::path& file) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(picture.width);
    image.height = static_cast<png_uint_32>(picture.height);
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;  // to read, too: in half the time, and drawings grow by a few percent only
    if (!png_image_write_to_file(&image, file.c_str(), 0, picture.rgba.data(), 0, nullptr)) {
        throw std::runtime_error("cannot write " + file.string() + ": " + image.message);
    }
}

void SaveText(const std::string& text, const fs::path& file) {
    std::ofstream out(file);
    out << text;
    if (!out.flush()) throw std::runtime_error("cannot write " + file.string());
}

// In the form of a makefile's rule.
std::string Dependencies(const fs::path& made, const Sources& sources) {
    const auto escaped = [](const std::string& path) {
        std::string text;
        for (const char c : path) text += c == ' ' ? "\\ " : std::string(1, c);
        return text;
    };
    std::string rule = escaped(made) + ":";
    for (const auto& [file, fingerprint] : sources.FilesRead()) rule += " " + escaped(file);
    return rule + "\n";
}
std::vector<std::string> ReadDependencies(const fs::path& rule) {
    std::vector<std::string> files;
    std::ifstream in(rule);
    std::string path;
    for (in >> path; in >> path;) {
        while (path.ends_with('\\')) {  // a space in the path
            std::string rest;
            in >> rest;
            path.back() = ' ';
            path += rest;
        }
        files.push_back(path);
    }
    return files;
}

// The fingerprint of this program and of the names in the folder, to which that of the files' contents is added.
std::string Fingerprint(const fs::path& folder) {
    std::string text = FileFingerprint("artgen", ReadFile("/proc/self/exe"));
    std::set<std::string> names;
    for (const auto& file : fs::directory_iterator(folder)) names.insert(file.path().filename());
    for (const std::string& name : names) text += name + "\n";
    return text;
}
bool IsUpToDate(const fs::path& folder, const fs::path& dependencies, const fs::path& made) {
    std::string text = Fingerprint(folder);
    for (const std::string& file : ReadDependencies(dependencies)) {
        if (!fs::exists(file)) return false;
        text += FileFingerprint(file, ReadFile(file));
    }
    return ReadFile(made) == text;
}

void Run(const std::string& folder, const std::string& iconsJson, const fs::path& out) {
    const std::string sheet = fs::path(folder).filename();
    const fs::path dependencies = out / (sheet + ".d"), made = out / (sheet + ".made"), index = out / (sheet + ".txt");
    if (fs::exists(index) && fs::exists(made) && IsUpToDate(folder, dependencies, made)) {
        fs::last_write_time(index, fs::file_time_type::clock::now());
        return;
    }
    Sources sources(folder, iconsJson);
    const std::vector<SpriteLine> lines = ReadList(sources.Read(folder + "/sheet.txt"), folder);
    const std::vector<Picture> pictures = DrawAll(lines, sources);
    const Pages packed = Pack(pictures);

    fs::create_directories(out);
    std::ostringstream list;
    for (size_t i = 0; i < packed.pages.size(); ++i) {
        SavePng(packed.pages[i], out / (sheet + "-" + std::to_string(i) + ".png"));
        list << "page " << sheet << " " << i << " " << packed.pages[i].width << " " << packed.pages[i].height << "\n";
    }
    for (size_t i = 0; i < lines.size(); ++i) {
        const Placed& place = packed.places[i];
        const Picture& picture = pictures[i];
        list << "sprite " << sheet << " " << lines[i].name << " " << place.page << " " << place.x + picture.edge << " "
             << place.y + picture.edge << " " << picture.width - 2 * picture.edge << " "
             << picture.height - 2 * picture.edge << " " << lines[i].Scale() << "\n";
    }
    SaveText(Dependencies(index, sources), dependencies);
    std::string fingerprint = Fingerprint(folder);
    for (const auto& [file, contents] : sources.FilesRead()) fingerprint += contents;
    SaveText(fingerprint, made);
    SaveText(list.str(), index);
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
