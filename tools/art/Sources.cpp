#include "Sources.h"

#include <filesystem>
#include <nlohmann/json.hpp>
#include <regex>

#include "../ReadFile.h"

namespace fs = std::filesystem;

std::string FileFingerprint(const std::string& file, const std::string& contents) {
    return file + " " + std::to_string(contents.size()) + " " + std::to_string(std::hash<std::string>()(contents)) +
           "\n";
}

// The package holds thousands of icons: to parse them all would take longer than to draw most sheets. Each begins with
// a line that tells its name.
Sources::Sources(std::string sheet, std::string iconsJson)
    : sheetFolder(std::move(sheet)), folder(fs::absolute(sheetFolder).parent_path()), package(Read(iconsJson)) {
    constexpr std::string_view start = "\n\t\t\"", end = "\": {";
    for (size_t at = package.find(start); at != package.npos; at = package.find(start, at + 1)) {
        const size_t name = at + start.size(), after = package.find('"', name);
        if (package.compare(after, end.size(), end)) continue;
        inPackage.emplace(std::string_view(package).substr(name, after - name), after + end.size() - 1);
    }
}

std::string Sources::Read(const std::string& file) {
    std::string text = ReadFile(file);
    const std::lock_guard lock(mutex);
    files.emplace(file, FileFingerprint(file, text));
    return text;
}

const Definitions& Sources::DefinitionsFor(const std::string& drawing) {
    std::call_once(readShared, [&] { shared.emplace(Read(folder + "/shared.svg")); });
    if (drawing.find("class=\"land ") == drawing.npos) return *shared;
    std::call_once(readLands, [&] {
        const std::string own = sheetFolder + "/blocks.svg";  // of this land alone
        lands.emplace(Read(folder + "/shared.svg") + Read(folder + "/lands.svg") + (fs::exists(own) ? Read(own) : ""));
    });
    return *lands;
}

Icon Sources::FindIcon(const std::string& name) {
    {
        const std::lock_guard lock(mutex);
        if (const auto known = icons.find(name); known != icons.end()) return known->second;
    }
    const Icon icon = name.ends_with(".svg") ? OwnIcon(name) : PackageIcon(name);
    const std::lock_guard lock(mutex);
    return icons.emplace(name, icon).first->second;
}

Icon Sources::PackageIcon(const std::string& name) {
    const auto place = inPackage.find(name);
    const size_t end = place == inPackage.end() ? package.npos : package.find("\n\t\t}", place->second);
    if (end == package.npos) throw std::runtime_error("the package has no icon " + name);
    const auto icon = nlohmann::json::parse(package.begin() + static_cast<std::ptrdiff_t>(place->second),
                                            package.begin() + static_cast<std::ptrdiff_t>(end + 4));
    if (!icon.contains("body")) throw std::runtime_error("the package has only another name for icon " + name);
    const float size = icon.value("width", 128.f);
    return {icon["body"].get<std::string>(), size, size, size * .97f};  // they leave a little room below
}

Icon Sources::OwnIcon(const std::string& name) {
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
