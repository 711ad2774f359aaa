#include "engine/resources/BundleFile.h"

#include <sstream>

#include "engine/core/Checksum.h"

namespace {

constexpr std::string_view kFirstLine = "tallowbay bundle 1\n", kLastLine = "\nend ";

}  // namespace

std::vector<BundledFile> ReadBundle(std::string_view bundle) {
    if (!bundle.starts_with(kFirstLine)) throw BundleError("this is no bundle");
    const size_t last = bundle.find(kLastLine, kFirstLine.size() - 1), sum = last + kLastLine.size();
    if (last == bundle.npos || bundle.size() < sum + 9) throw BundleError("the bundle breaks off in its list");
    if (bundle.substr(sum, 9) != Checksum(bundle.substr(0, last + 1)) + "\n")
        throw BundleError("the bundle's list is damaged");

    std::vector<BundledFile> files;
    size_t offset = sum + 9;
    std::istringstream lines{std::string(bundle.substr(kFirstLine.size(), last + 1 - kFirstLine.size()))};
    std::string kind, checksum;
    for (BundledFile file; lines >> kind >> file.name >> file.size >> checksum; offset += file.size) {
        if (file.size > bundle.size() - offset) throw BundleError("the bundle breaks off in " + file.name);
        if (Checksum(bundle.substr(offset, file.size)) != checksum) {
            throw BundleError("the bundle's file " + file.name + " is damaged");
        }
        file.offset = offset;
        files.push_back(file);
    }
    if (!lines.eof() || offset != bundle.size()) throw BundleError("the bundle does not match its list");
    return files;
}

std::string MakeBundle(const std::vector<FileToBundle>& files) {
    std::string bundle(kFirstLine);
    for (const auto& [name, bytes] : files) {
        if (name.empty() || name.find_first_of(" \t\r\n") != name.npos) throw BundleError("not a name: " + name);
        bundle += "file " + name + " " + std::to_string(bytes.size()) + " " + Checksum(bytes) + "\n";
    }
    bundle += "end " + Checksum(bundle) + "\n";
    for (const auto& file : files) bundle += file.bytes;
    return bundle;
}
