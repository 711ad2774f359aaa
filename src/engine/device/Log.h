// The engine's log. Listeners may be added from outside; a test fails on an unexpected error.
#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

namespace Log {
enum Level : uint8_t { Info, Warning, Error };
void Write(Level level, std::string_view text);
using Listener = std::function<void(Level, std::string_view)>;
int AddListener(Listener listener);
void RemoveListener(int id);
}  // namespace Log
