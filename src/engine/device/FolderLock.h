// Keeps other games out of a folder for as long as it lives: two that save to the same one would lose what the other
// has saved. A folder that cannot be written needs no lock.
#pragma once

#include <stdexcept>
#include <string>

struct FolderInUse : std::runtime_error {
    using runtime_error::runtime_error;
};

class FolderLock {
public:
    // Waits up to `patienceSeconds` for a game that is just ending and still holds the lock. Throws FolderInUse.
    explicit FolderLock(const std::string& folder, double patienceSeconds = 0);
    FolderLock(const FolderLock&) = delete;
    ~FolderLock();

private:
    int descriptor;
};
