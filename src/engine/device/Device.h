// What the program gets from outside: clock, random numbers, files, preferences, log. The game passes the real ones; a
// test passes its own and steps them.
#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Callback.h"

namespace Time {
double Seconds();              // of game time since the start
double FrameSeconds();         // length of this frame
double RealFrameSeconds();     // the same, however fast the game's time runs
void SetScale(double factor);  // how fast it runs; 0: it stands still
double Scale();
int64_t DeviceUtcMs();  // the device's clock
void Advance(double seconds);
void SetDeviceClock(std::function<int64_t()> utcMs);  // empty: the real one
}  // namespace Time

namespace Random {
void Seed(uint64_t seed);
int Below(int end);                // 0 to end - 1; 0 when end is 0 or less
int Between(int first, int last);  // both ends included
float Float();                     // 0 up to, but not including, 1
float Float(float from, float to);
}  // namespace Random

// The program's own files, read only.
namespace Resources {
void SetFolder(std::string folder);
const std::string& Folder();
std::optional<std::string> Read(const std::string& path);
std::vector<std::string> List(const std::string& folder, std::string_view ending);  // paths below it, sorted
}  // namespace Resources

// Files that stay on the device. A write replaces the whole file, or leaves the old one in place, even when the program
// is killed in the middle: it is written beside it and renamed.
//
//     Answer<std::optional<DeviceError>> written;            // large files, in a routine
//     DeviceFiles::WriteInBackground(path, bytes, written);
//     if (const auto& error = co_await written) ...          // error->isDiskFull
struct DeviceError : std::runtime_error {
    DeviceError(const std::string& text, bool isDiskFull) : runtime_error(text), isDiskFull(isDiskFull) {}
    bool isDiskFull;
};
namespace DeviceFiles {
void SetFolder(std::string folder);  // throws nothing: the game also runs where nothing can be stored
const std::string& Folder();         // without a separator at its end
std::optional<std::string> Read(const std::string& path);     // full path; nothing when there is none
void Write(const std::string& path, std::string_view bytes);  // throws DeviceError, as the next ones do
void Delete(const std::string& path);                         // also a folder with all that is in it
void CreateFolder(const std::string& path);                   // and those above it
void SetAside(const std::string& path);                       // an unreadable file is renamed and counts as missing
bool Exists(const std::string& path);
std::vector<std::string> List(const std::string& folder);  // the names in it, sorted; none when there is none

// The answer comes between two frames. Whoever reads or writes the same file meanwhile waits for it.
void ReadInBackground(std::string path, Callback<std::optional<std::string>> done);
void WriteInBackground(std::string path, std::string bytes, Callback<std::optional<DeviceError>> done = {});

// The folder is full or may not be written, so that progress is lost: the player should hear of it. Raised between two
// frames and at most every few minutes, whoever has tried to write.
Event<DeviceError>& OnTrouble();
}  // namespace DeviceFiles

// Small settings by name, kept in one file that only its owner may read. What changes in a frame is written at its end.
namespace Preferences {
template <class T>
concept WiderThanInt = std::integral<T> &&(sizeof(T) > sizeof(int));
std::string GetString(const std::string& key, const std::string& fallback = {});
int GetInt(const std::string& key, int fallback = 0);
void SetString(const std::string& key, const std::string& value);
void SetInt(const std::string& key, int value);
void SetInt(const std::string& key, WiderThanInt auto value) = delete;  // it would be cut: store a time as a text
bool Has(const std::string& key);
void Delete(const std::string& key);
void Save();  // App calls it: every frame, and as the last thing of a run
}  // namespace Preferences

// The engine's log. Listeners may be added from outside; a test fails on an unexpected error.
namespace Log {
enum Level : uint8_t { Info, Warning, Error };
void Write(Level level, std::string_view text);
using Listener = std::function<void(Level, std::string_view)>;
int AddListener(Listener listener);
void RemoveListener(int id);
}  // namespace Log
