#pragma once

#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <string>

inline std::string ReadFile(const std::filesystem::path& file) {
    std::ifstream in(file, std::ios::binary | std::ios::ate);
    std::string bytes(in ? static_cast<size_t>(in.tellg()) : 0, '\0');
    if (!in.seekg(0).read(bytes.data(), std::ssize(bytes))) throw std::runtime_error("cannot read " + file.string());
    return bytes;
}
