#include "Sources.h"

#include <fstream>
#include <nlohmann/json.hpp>
#include <regex>
#include <sstream>

Sources::Sources(std::string artFolder, const std::string& iconsJson) : folder(std::move(artFolder)) {
    const nlohmann::json set = nlohmann::json::parse(Read(iconsJson));
    for (const auto& [name, icon] : set["icons"].items()) {
        const float size = icon.value("width", 128.f);
        package[name] = {icon["body"].get<std::string>(), size, size, size * .97f};  // they leave a little room below
    }
}

std::string Sources::Read(const std::string& file) {
    std::ifstream in(file);
    if (!in) throw std::runtime_error("cannot read " + file);
    const std::lock_guard lock(mutex);
    files.insert(file);
    return (std::ostringstream() << in.rdbuf()).str();
}

Icon Sources::FindIcon(const std::string& name) {
    if (!name.ends_with(".svg")) {
        const auto found = package.find(name);
        if (found == package.end()) throw std::runtime_error("the package has no icon " + name);
        return found->second;
    }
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
