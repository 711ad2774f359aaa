#include "engine/device/DeviceFiles.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <filesystem>
#include <mutex>
#include <set>
#include <system_error>

#include "engine/device/Log.h"
#include "engine/device/OpenFile.h"
#include "engine/device/Threads.h"

namespace {

constexpr auto kBetweenTroubles = std::chrono::minutes(5);

std::string deviceFolder;
std::optional<std::chrono::steady_clock::time_point> toldOfTrouble;

struct File {  // closes itself
    explicit File(int descriptor) : descriptor(descriptor) {}
    File(const File&) = delete;
    ~File() {
        if (descriptor >= 0) close(descriptor);
    }
    int descriptor;
};

void Tell(DeviceError error) {  // on the main thread
    const auto now = std::chrono::steady_clock::now();
    if (toldOfTrouble && now < *toldOfTrouble + kBetweenTroubles) return;
    if (DeviceFiles::OnTrouble().IsEmpty()) return;  // the game has only begun: the next write fails too
    toldOfTrouble = now;
    DeviceFiles::OnTrouble()(std::move(error));
}

[[noreturn]] void Fail(const std::string& what, const std::string& path, int code) {
    const DeviceError error(what + " " + path + ": " + std::generic_category().message(code),
                            code == ENOSPC || code == EDQUOT);
    if (path.starts_with(deviceFolder)) MainThread::Post([error] { Tell(error); });
    throw error;
}

// A kill at any moment leaves the old file or the new one. Waiting for the disk itself, which a power failure asks for,
// would cost frames: that is done in the background only.
void WriteWhole(const std::string& path, std::string_view bytes, bool waitForDisk) {
    const std::string beside = path + ".new";
    const auto fail = [&](const char* what) {
        const int code = errno;
        unlink(beside.c_str());  // on a full disk its half matters
        Fail(what, path, code);
    };
    {
        const File file(open(beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600));
        if (file.descriptor < 0) fail("cannot write");
        while (!bytes.empty()) {
            const ssize_t count = write(file.descriptor, bytes.data(), bytes.size());
            if (count < 0 && errno == EINTR) continue;
            if (count < 0) fail("cannot write");
            bytes.remove_prefix(static_cast<size_t>(count));
        }
        if (waitForDisk && fdatasync(file.descriptor) != 0 && errno != EINVAL) fail("cannot write");
    }
    if (rename(beside.c_str(), path.c_str()) != 0) fail("cannot replace");
}

// Files that the background still writes.
struct Underway {
    std::mutex lock;
    std::multiset<std::string> paths;
};
Underway& underway() {
    static Underway& all = *new Underway;
    return all;
}
void WaitFor(const std::string& path) {
    {
        std::lock_guard guard(underway().lock);
        if (!underway().paths.contains(path)) return;
    }
    Background::Finish();
}

}  // namespace

void DeviceFiles::SetFolder(std::string folder) {
    deviceFolder = std::move(folder);
    toldOfTrouble.reset();
    try {
        CreateFolder(deviceFolder);
    } catch (const DeviceError& error) {
        Log::Write(Log::Warning, error.what());
    }
}
const std::string& DeviceFiles::Folder() {
    return deviceFolder;
}
std::optional<std::string> DeviceFiles::Read(const std::string& path) {
    WaitFor(path);
    std::optional<std::string> bytes = OpenFile::ReadWhole(path);
    std::error_code none;  // one that is there, but of another owner, say, would be written over
    if (!bytes && std::filesystem::exists(std::filesystem::symlink_status(path, none))) SetAside(path);
    return bytes;
}
void DeviceFiles::Write(const std::string& path, std::string_view bytes) {
    WaitFor(path);
    WriteWhole(path, bytes, false);
}

static void WriteLater(std::vector<DeviceFiles::Content> files, bool waitForDisk,
                       Callback<std::optional<DeviceError>> done) {
    {
        std::lock_guard guard(underway().lock);
        for (const auto& file : files) underway().paths.insert(file.path);
    }
    const auto write = [files = std::move(files), waitForDisk]() -> std::optional<DeviceError> {
        std::optional<DeviceError> mistake;
        try {
            for (const auto& file : files) WriteWhole(file.path, file.bytes, waitForDisk);
        } catch (const DeviceError& error) {
            mistake = error;
        }
        std::lock_guard guard(underway().lock);
        for (const auto& file : files) underway().paths.erase(underway().paths.find(file.path));
        return mistake;
    };
    Background::Run(write, [done = std::move(done)](std::optional<DeviceError> mistake) {
        if (mistake && !done) Log::Write(Log::Warning, mistake->what());
        done(std::move(mistake));
    });
}
void DeviceFiles::WriteSoon(std::vector<Content> files, Callback<std::optional<DeviceError>> done) {
    WriteLater(std::move(files), false, std::move(done));
}
void DeviceFiles::WriteInBackground(std::string path, std::string bytes, Callback<std::optional<DeviceError>> done) {
    WriteLater({{std::move(path), std::move(bytes)}}, true, std::move(done));
}

Event<DeviceError>& DeviceFiles::OnTrouble() {
    static Event<DeviceError>& event = *new Event<DeviceError>;
    return event;
}

void DeviceFiles::SetAside(const std::string& path) {
    constexpr int kMostKept = 9;  // it may be a player's only key
    std::string aside = path + ".damaged";
    std::error_code none;
    for (int i = 2; i <= kMostKept && std::filesystem::exists(std::filesystem::symlink_status(aside, none)); ++i) {
        aside = path + ".damaged" + std::to_string(i);
    }
    if (rename(path.c_str(), aside.c_str()) == 0) {
        Log::Write(Log::Warning, "set aside a damaged file: " + path);
    }
}
bool DeviceFiles::Exists(const std::string& path) {
    WaitFor(path);
    std::error_code none;
    return std::filesystem::exists(path, none);
}
std::vector<std::string> DeviceFiles::List(const std::string& folder) {
    std::vector<std::string> names;
    std::error_code none;
    for (const auto& entry : std::filesystem::directory_iterator(folder, none))
        names.push_back(entry.path().filename());
    std::sort(names.begin(), names.end());
    return names;
}
void DeviceFiles::Delete(const std::string& path) {
    WaitFor(path);
    std::error_code error;
    std::filesystem::remove_all(path, error);
    if (error) Fail("cannot delete", path, error.value());
}
void DeviceFiles::CreateFolder(const std::string& path) {
    std::error_code error;
    std::filesystem::create_directories(path, error);
    if (error) Fail("cannot create", path, error.value());
}
