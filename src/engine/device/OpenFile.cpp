#include "engine/device/OpenFile.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>

OpenFile::OpenFile(const std::string& path) : descriptor(open(path.c_str(), O_RDONLY | O_CLOEXEC)) {}

OpenFile::~OpenFile() {
    if (descriptor >= 0) close(descriptor);
}

std::optional<size_t> OpenFile::Size() const {
    struct stat status;
    if (descriptor < 0 || fstat(descriptor, &status) != 0 || !S_ISREG(status.st_mode)) return std::nullopt;
    return static_cast<size_t>(status.st_size);
}

std::optional<std::string> OpenFile::Read(size_t offset, size_t size) const {
    std::string bytes(size, '\0');
    for (size_t done = 0; done < size;) {
        const ssize_t count = pread(descriptor, bytes.data() + done, size - done, static_cast<off_t>(offset + done));
        if (count < 0 && errno == EINTR) continue;
        if (count <= 0) return std::nullopt;
        done += static_cast<size_t>(count);
    }
    return bytes;
}

std::optional<std::string> OpenFile::ReadWhole(const std::string& path) {
    const OpenFile file(path);
    const auto size = file.Size();
    return size ? file.Read(0, *size) : std::nullopt;
}
