// The program's log:  Log::Write(Log::Warning, "no sound device");  A test fails on an unexpected error.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

template <class... Args>
class Event;

namespace Log {
enum Level : uint8_t { Info, Warning, Error };
void Write(Level level, std::string_view text);
// Logs the text of a caught exception as an error and raises OnFailure, for whoever reports it to the makers. On the
// main thread.
void WriteFailure(const std::string& text);
Event<std::string>& OnFailure();
using Listener = std::function<void(Level, std::string_view)>;
int AddListener(Listener listener);
void RemoveListener(int id);
}  // namespace Log
