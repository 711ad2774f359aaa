#include "engine/device/FolderLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <filesystem>
#include <system_error>
#include <thread>

// The system ends the lock with the process, also after a kill.
FolderLock::FolderLock(const std::string& folder, double patienceSeconds) {
    constexpr double kStepSeconds = 0.1;
    std::error_code none;
    std::filesystem::create_directories(folder, none);
    descriptor = open((folder + "/lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    while (descriptor >= 0 && flock(descriptor, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
        if (patienceSeconds <= 0) {
            close(descriptor);
            throw FolderInUse("the game is running already: its folder " + folder + " is in use");
        }
        patienceSeconds -= kStepSeconds;
        std::this_thread::sleep_for(std::chrono::duration<double>(kStepSeconds));
    }
}

FolderLock::~FolderLock() {
    if (descriptor >= 0) close(descriptor);
}
