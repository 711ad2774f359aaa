#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <filesystem>
#include <system_error>

#include "engine/device/Device.h"

namespace {

std::string resourceFolder, deviceFolder;

struct File {  // closes itself
    explicit File(int descriptor) : descriptor(descriptor) {}
    File(const File&) = delete;
    ~File() {
        if (descriptor >= 0) close(descriptor);
    }
    int descriptor;
};

std::optional<std::string> ReadWhole(const std::string& path) {
    const File file(open(path.c_str(), O_RDONLY | O_CLOEXEC));
    struct stat status;
    if (file.descriptor < 0 || fstat(file.descriptor, &status) != 0 || !S_ISREG(status.st_mode)) return std::nullopt;
    std::string bytes(static_cast<size_t>(status.st_size), '\0');
    size_t done = 0;
    while (done < bytes.size()) {
        const ssize_t count = read(file.descriptor, bytes.data() + done, bytes.size() - done);
        if (count < 0 && errno == EINTR) continue;
        if (count <= 0) return std::nullopt;
        done += static_cast<size_t>(count);
    }
    return bytes;
}

[[noreturn]] void Fail(const std::string& what, const std::string& path) {
    throw DeviceError(what + " " + path + ": " + std::generic_category().message(errno));
}

}  // namespace

void Resources::SetFolder(std::string folder) {
    resourceFolder = std::move(folder);
}
const std::string& Resources::Folder() {
    return resourceFolder;
}
std::optional<std::string> Resources::Read(const std::string& path) {
    return ReadWhole(resourceFolder + "/" + path);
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

void DeviceFiles::SetFolder(std::string folder) {
    deviceFolder = std::move(folder);
    CreateFolder(deviceFolder);
}
const std::string& DeviceFiles::Folder() {
    return deviceFolder;
}
std::optional<std::string> DeviceFiles::Read(const std::string& path) {
    return ReadWhole(path);
}

// A kill at any moment leaves the old file or the new one. Waiting for the disk itself would cost frames, and the file
// systems in use write the bytes out before they let a name move over an old file.
void DeviceFiles::Write(const std::string& path, std::string_view bytes) {
    const std::string beside = path + ".new";
    {
        const File file(open(beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600));
        if (file.descriptor < 0) Fail("cannot write", path);
        while (!bytes.empty()) {
            const ssize_t count = write(file.descriptor, bytes.data(), bytes.size());
            if (count < 0 && errno == EINTR) continue;
            if (count < 0) Fail("cannot write", path);
            bytes.remove_prefix(static_cast<size_t>(count));
        }
    }
    if (rename(beside.c_str(), path.c_str()) != 0) Fail("cannot replace", path);
}

void DeviceFiles::SetAside(const std::string& path) {
    if (rename(path.c_str(), (path + ".damaged").c_str()) == 0) {
        Log::Write(Log::Warning, "set aside a damaged file: " + path);
    }
}
bool DeviceFiles::Exists(const std::string& path) {
    std::error_code none;
    return std::filesystem::exists(path, none);
}
void DeviceFiles::Delete(const std::string& path) {
    std::error_code error;
    std::filesystem::remove_all(path, error);
    if (error) throw DeviceError("cannot delete " + path + ": " + error.message());
}
void DeviceFiles::CreateFolder(const std::string& path) {
    std::error_code error;
    std::filesystem::create_directories(path, error);
    if (error) throw DeviceError("cannot create " + path + ": " + error.message());
}
