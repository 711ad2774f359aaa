#include "engine/device/Resources.h"

#include <filesystem>
#include <system_error>

#include "engine/device/OpenFile.h"

namespace {
std::string resourceFolder;
}

void Resources::SetFolder(std::string folder) {
    resourceFolder = std::move(folder);
}
const std::string& Resources::Folder() {
    return resourceFolder;
}
std::optional<std::string> Resources::Read(const std::string& path) {
    return OpenFile::ReadWhole(resourceFolder + "/" + path);
}

std::vector<std::string> Resources::List(const std::string& folder, std::string_view ending) {
    namespace fs = std::filesystem;
    std::vector<std::string> paths;
    std::error_code none;
    const fs::path root = fs::path(resourceFolder) / folder;
    for (fs::recursive_directory_iterator entry(root, fs::directory_options::follow_directory_symlink, none), end;
         !none && entry != end; entry.increment(none)) {
        const std::string path = fs::path(folder) / entry->path().lexically_relative(root);
        if (entry->is_regular_file(none) && path.ends_with(ending)) paths.push_back(path);
    }
    std::sort(paths.begin(), paths.end());
    return paths;
}
