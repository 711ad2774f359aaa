#include "Sources.h"

#include <algorithm>
#include <fstream>
#include <functional>
#include <nlohmann/json.hpp>
#include <regex>
#include <sstream>

Sources::Sources(std::string artFolder, std::string iconsJson)
    : folder(std::move(artFolder)), packageFile(std::move(iconsJson)), package(Read(packageFile)) {}

std::string Sources::Read(const std::string& file) {
    std::ifstream in(file, std::ios::binary | std::ios::ate);
    if (!in) throw std::runtime_error("cannot read " + file);
    std::string text(static_cast<size_t>(in.tellg()), 0);
    in.seekg(0).read(text.data(), static_cast<std::streamsize>(text.size()));
    const std::lock_guard lock(mutex);
    files.insert(file);
    return text;
}

// The package holds thousands of icons: to parse them all would take longer than to draw most sheets.
Icon Sources::PackageIcon(const std::string& name) const {
    const std::string key = "\"" + name + "\": ";
    const auto place =
        std::search(package.begin(), package.end(), std::boyer_moore_horspool_searcher(key.begin(), key.end()));
    nlohmann::json icon;
    if (place != package.end()) std::ifstream(packageFile).seekg(place - package.begin() + std::ssize(key)) >> icon;
    if (!icon.contains("body")) throw std::runtime_error("the package has no icon " + name);
    const float size = icon.value("width", 128.f);
    return {icon["body"].get<std::string>(), size, size, size * .97f};  // they leave a little room below
}

Icon Sources::FindIcon(const std::string& name) {
    if (!name.ends_with(".svg")) return PackageIcon(name);
    const std::string file = folder + "/icons/" + name, text = Read(file);
    static const std::regex box("<svg[^>]* viewBox=\"0 0 ([0-9.]+) ([0-9.]+)\"[^>]*>");
    std::smatch start;
    const size_t end = text.rfind("</svg>");
    if (!std::regex_search(text, start, box) || end == text.npos) {
        throw std::runtime_error(file + " needs <svg viewBox=\"0 0 WIDTH HEIGHT\">");
    }
    const size_t from = static_cast<size_t>(start.position() + start.length());
    const float width = std::stof(start[1]), height = std::stof(start[2]);
    return {text.substr(from, end - from), width, height, height};
}
