#include "engine/device/DeviceFiles.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <charconv>
#include <chrono>
#include <cinttypes>
#include <cstdio>
#include <filesystem>
#include <future>
#include <mutex>
#include <set>
#include <system_error>

#include "engine/core/Checksum.h"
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
    if (DeviceFiles::OnTrouble().IsEmpty()) return;  // nobody listens yet: the next failure is told
    toldOfTrouble = now;
    DeviceFiles::OnTrouble()(std::move(error));
}

[[noreturn]] void Fail(const std::string& what, const std::string& path, int code) {
    const DeviceError error(what + " " + path + ": " + std::generic_category().message(code),
                            code == ENOSPC || code == EDQUOT);
    if (path.starts_with(deviceFolder)) MainThread::Post([error] { Tell(error); });
    throw error;
}

std::vector<std::string> NamesIn(const std::string& folder) {  // sorted
    std::vector<std::string> names;
    std::error_code none;
    for (const auto& entry : std::filesystem::directory_iterator(folder.empty() ? "." : folder, none)) {
        names.push_back(entry.path().filename());
    }
    std::sort(names.begin(), names.end());
    return names;
}

// ---- How a file is replaced
// The new one is written beside the old one at once: a kill loses nothing of it. It takes the old one's place in the
// background, once the disk has it: a power failure leaves a whole file. Its name tells when it was written and its
// checksum, by which a reader knows the newest whole one. That one is what counts as the file.

// Followed by 16 digits for the time and 8 for the checksum. A time, not a count, which would begin anew: a power
// failure may bring back files that were replaced just before.
constexpr std::string_view kBeside = ".new-";

std::vector<std::string> FilesBeside(const std::string& path) {  // the newest first
    const size_t name = path.rfind('/') + 1;
    const std::string beginning = path.substr(name) + std::string(kBeside);
    std::vector<std::string> files;
    for (const std::string& other : NamesIn(path.substr(0, name))) {
        if (other.starts_with(beginning)) files.push_back(path.substr(0, name) + other);
    }
    std::reverse(files.begin(), files.end());
    return files;
}

std::optional<DeviceFiles::Content> NewestBeside(const std::string& path) {
    for (const std::string& file : FilesBeside(path)) {
        std::optional<std::string> bytes = OpenFile::ReadWhole(file);
        if (bytes && file.ends_with(Checksum(*bytes))) return DeviceFiles::Content{file, std::move(*bytes)};
    }
    return std::nullopt;
}

std::string NextBeside(const std::string& path, std::string_view bytes) {
    auto time = static_cast<uint64_t>(std::chrono::system_clock::now().time_since_epoch().count());
    if (const auto others = FilesBeside(path); !others.empty()) {  // the clock may have been set back
        const std::string_view latest = std::string_view(others.front()).substr(path.size() + kBeside.size());
        uint64_t latestTime = 0;
        std::from_chars(latest.data(), latest.data() + std::min<size_t>(latest.size(), 16), latestTime, 16);
        time = std::max(time, latestTime + 1);
    }
    char digits[17];
    std::snprintf(digits, sizeof digits, "%016" PRIx64, time);
    return path + std::string(kBeside) + digits + Checksum(bytes);
}

void WriteBeside(const std::string& path, std::string_view bytes) {
    const std::string begun = path + ".new";
    const auto fail = [&](const char* what) {
        const int code = errno;
        unlink(begun.c_str());  // a half-written file would take up room on a full disk
        Fail(what, path, code);
    };
    const std::string whole = NextBeside(path, bytes);
    {
        const File file(open(begun.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600));
        if (file.descriptor < 0) fail("cannot write");
        while (!bytes.empty()) {
            const ssize_t count = write(file.descriptor, bytes.data(), bytes.size());
            if (count < 0 && errno == EINTR) continue;
            if (count < 0) fail("cannot write");
            bytes.remove_prefix(static_cast<size_t>(count));
        }
    }
    if (rename(begun.c_str(), whole.c_str()) != 0) fail("cannot write");
}

bool TakePlace(const std::string& path, const std::string& beside) {
    for (const std::string& other : FilesBeside(path)) {  // older ones first, or one would count as the file again
        if (other < beside) unlink(other.c_str());
    }
    return rename(beside.c_str(), path.c_str()) == 0 || errno == ENOENT;  // gone: deleted, or replaced by a newer one
}

void WaitForDisk(const std::string& path) {
    const std::optional<DeviceFiles::Content> newest = NewestBeside(path);
    if (!newest) return;
    const File file(open(newest->path.c_str(), O_RDONLY | O_CLOEXEC));
    if (file.descriptor >= 0 && fdatasync(file.descriptor) != 0 && errno != EINVAL) Fail("cannot write", path, errno);
    if (!TakePlace(path, newest->path)) Fail("cannot replace", path, errno);
}

// Files that the background has yet to write.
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
    Background::Finish(Background::Queue::Work);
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
    if (std::optional<DeviceFiles::Content> newest = NewestBeside(path)) return std::move(newest->bytes);
    std::optional<std::string> bytes = OpenFile::ReadWhole(path);
    // A file that exists but cannot be read, such as one of another owner, must not be written over.
    std::error_code none;
    if (!bytes && std::filesystem::exists(std::filesystem::symlink_status(path, none))) SetAside(path);
    return bytes;
}

using Written = std::optional<DeviceError>;
static void TakePlacesSoon(std::vector<std::string> paths, std::future<void> beside, Callback<Written> done) {
    auto wait = [paths = std::move(paths), beside = std::move(beside)]() mutable -> Written {
        try {
            if (beside.valid()) beside.get();
            for (const std::string& path : paths) WaitForDisk(path);
            return std::nullopt;
        } catch (const DeviceError& error) {
            return error;
        }
    };
    auto tell = [done = std::move(done)](Written mistake) {
        if (mistake && !done) Log::Write(Log::Warning, mistake->what());
        done(std::move(mistake));
    };
    Background::Run(std::move(wait), std::move(tell), Background::Queue::Disk);
}
void DeviceFiles::Write(const std::string& path, std::string_view bytes) {
    WaitFor(path);
    WriteBeside(path, bytes);
    TakePlacesSoon({path}, {}, {});
}
void DeviceFiles::WriteSoon(std::vector<Content> files, Callback<Written> done) {
    std::vector<std::string> paths;
    for (const Content& file : files) paths.push_back(file.path);
    {
        std::lock_guard guard(underway().lock);
        underway().paths.insert(paths.begin(), paths.end());
    }
    std::packaged_task<void()> write([files = std::move(files)] {
        for (const Content& file : files) WriteBeside(file.path, file.bytes);
    });
    std::future<void> beside = write.get_future();
    auto work = [write = std::move(write), paths]() mutable {
        write();
        std::lock_guard guard(underway().lock);
        for (const std::string& path : paths) underway().paths.erase(underway().paths.find(path));
        return true;
    };
    Background::Run(std::move(work), [](bool) {});
    TakePlacesSoon(std::move(paths), std::move(beside), std::move(done));
}

Event<DeviceError>& DeviceFiles::OnTrouble() {
    static Event<DeviceError>& event = *new Event<DeviceError>;
    return event;
}

void DeviceFiles::SetAside(const std::string& path) {
    if (const auto newest = NewestBeside(path)) TakePlace(path, newest->path);
    constexpr int kMostKept = 9;  // files set aside are kept, as one may hold a player's only key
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
    return NewestBeside(path) || std::filesystem::exists(path, none);
}
std::vector<std::string> DeviceFiles::List(const std::string& folder) {
    std::vector<std::string> names = NamesIn(folder);
    for (std::string& name : names) name.erase(std::min(name.find(kBeside), name.size()));
    std::sort(names.begin(), names.end());
    names.erase(std::unique(names.begin(), names.end()), names.end());
    return names;
}
void DeviceFiles::Delete(const std::string& path) {
    WaitFor(path);
    for (const std::string& file : FilesBeside(path)) unlink(file.c_str());
    std::error_code error;
    if (std::filesystem::is_directory(path, error)) Background::Finish();  // its files may still be on their way
    std::filesystem::remove_all(path, error);
    if (error) Fail("cannot delete", path, error.value());
}
void DeviceFiles::CreateFolder(const std::string& path) {
    std::error_code error;
    std::filesystem::create_directories(path, error);
    if (error) Fail("cannot create", path, error.value());
}
