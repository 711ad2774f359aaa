// What drawings are made of: files of content/art, and the icons of the package @iconify-json/noto.
#pragma once

#include <mutex>
#include <set>
#include <string>

struct Icon {
    std::string body;  // what stands between <svg> and </svg>
    float width = 128, height = 128;
    float foot = 128;  // where it stands on the ground
};

// Thread-safe. Remembers every file it read, so that the build knows when a sheet must be drawn again.
class Sources {
public:
    Sources(std::string artFolder, std::string iconsJson);

    std::string Read(const std::string& file);  // throws when it cannot be read
    std::string Shared() { return Read(folder + "/shared.svg"); }
    std::string Lands() { return Read(folder + "/lands.svg"); }
    Icon FindIcon(const std::string& name);  // "tree.svg" lies in content/art/icons, "castle" in the package
    std::set<std::string> FilesRead() const { return files; }

private:
    Icon PackageIcon(const std::string& name) const;

    std::mutex mutex;
    std::set<std::string> files;
    const std::string folder, packageFile, package;
};
