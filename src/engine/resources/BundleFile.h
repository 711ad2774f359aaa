// A bundle: some files in one. A list in plain text comes first, then the files one after the other:
//     tallowbay bundle 1
//     file NAME SIZE CHECKSUM        one line for each; checksums are CRC-32
//     end CHECKSUM                   of the lines above
#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

struct BundleError : std::runtime_error {
    using runtime_error::runtime_error;
};

struct BundledFile {
    std::string name;
    size_t offset = 0, size = 0;
};

std::vector<BundledFile> ReadBundle(std::string_view bundle);  // throws BundleError unless every byte is right

struct FileToBundle {
    std::string name, bytes;
};
std::string MakeBundle(const std::vector<FileToBundle>& files);
