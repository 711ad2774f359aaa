#include "engine/device/FolderLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <filesystem>
#include <system_error>

// The system ends the lock with the process, also after a kill.
FolderLock::FolderLock(const std::string& folder) {
    std::error_code none;
    std::filesystem::create_directories(folder, none);
    descriptor = open((folder + "/lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (descriptor < 0 || flock(descriptor, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;
    close(descriptor);
    throw FolderInUse("the game is running already: its folder " + folder + " is in use");
}

FolderLock::~FolderLock() {
    if (descriptor >= 0) close(descriptor);
}
