// Files that stay on the device. A write replaces the whole file or leaves the old one in place, whatever happens in
// the middle: once Write has returned, a kill loses nothing of it, and a power failure a moment later leaves the new
// file or the old one. Nobody waits for the disk: until it has the new file, that lies beside the old one. So read
// written files only with these functions.
//
//     Answer<std::optional<DeviceError>> written;            // large files, in a routine
//     DeviceFiles::WriteSoon({{path, bytes}}, written);
//     if (const auto& error = co_await written) ...          // error->isDiskFull
#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Callback.h"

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

// The same on another thread, in the order of the calls, for what is large or written often: a busy disk would cost a
// frame. Whoever reads or writes the same file waits for it. Once one file of a call has failed, those after it are not
// written. The answer comes between two frames, once the disk has them all.
struct Content {
    std::string path, bytes;
};
void WriteSoon(std::vector<Content> files, Callback<std::optional<DeviceError>> done = {});

// The folder is full or may not be written, so that progress is lost: the player should hear of it. Raised between two
// frames and at most every few minutes, whoever has tried to write.
Event<DeviceError>& OnTrouble();
}  // namespace DeviceFiles
