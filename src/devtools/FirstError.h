#pragma once

#include <mutex>
#include <string>

#include "engine/device/Log.h"

// The first error that any thread writes into the log while this exists.
class FirstError {
public:
    FirstError()
        : listener(Log::AddListener([this](Log::Level level, std::string_view text) {
              const std::lock_guard guard(lock);
              if (level == Log::Error && error.empty()) error = "error: " + std::string(text);
          })) {}
    ~FirstError() { Log::RemoveListener(listener); }
    std::string Text() {
        const std::lock_guard guard(lock);
        return error;
    }

private:
    std::mutex lock;
    std::string error;
    int listener;
};
