// What drawings are made of: files of content/art, and the Noto Emoji icons in content/art/noto.tar.xz.
#pragma once

#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>

#include "Definitions.h"

struct Icon {
    std::string body;  // what stands between <svg> and </svg>
    float width = 128, height = 128;
    float foot = 128;  // where it stands on the ground
};

// Of one sheet. Thread-safe. Remembers every file it read, so that the build knows when the sheet must be drawn again.
class Sources {
public:
    Sources(std::string sheetFolder, std::string iconsJson);

    std::string Read(const std::string& file);                      // throws when it cannot be read
    const Definitions& DefinitionsFor(const std::string& drawing);  // those of lands for a drawing of a land
    Icon FindIcon(const std::string& name);  // "tree.svg" lies in content/art/icons, "castle" in the package
    const std::map<std::string, std::string>& FilesRead() const { return files; }  // with their fingerprints

    const std::string sheetFolder;

private:
    Icon OwnIcon(const std::string& name);
    Icon PackageIcon(const std::string& name);

    std::mutex mutex;  // of what follows
    std::map<std::string, std::string> files;
    std::map<std::string, Icon> icons;

    const std::string folder, package;
    std::map<std::string_view, size_t> inPackage;  // where an icon's entry begins
    std::once_flag readShared, readLands;
    std::optional<Definitions> shared, lands;
};

std::string FileFingerprint(const std::string& file, const std::string& contents);
