#include "devtools/console/ConsoleLog.h"

#include <cxxabi.h>
#include <execinfo.h>

#include <cstdlib>
#include <memory>
#include <mutex>

#include "engine/device/Time.h"

namespace {

thread_local bool isPassingOn = false;  // to the engine: the console has the line already

class ToEngine final : public Loggable {
public:
    void Write(const LogLine& line) override {
        isPassingOn = true;
        engine.Write(line);
        isPassingOn = false;
    }

private:
    LoggerToEngine engine;
};

ConsoleLog::Level LevelOf(LogLine::Level level) {
    return level == LogLine::Error  ? ConsoleLog::Error
           : level == LogLine::Warn ? ConsoleLog::Warn
           : level == LogLine::Info ? ConsoleLog::Info
                                    : ConsoleLog::Debug;
}

// "program(_ZN4Game7OnStartEv+0x12) [0x55...]"; what has no name stays as it is.
std::string NameOfCall(const char* symbol) {
    const std::string text = symbol;
    const size_t begin = text.rfind('(') + 1, end = text.find('+', begin);
    if (begin == 0 || end == text.npos || end == begin) return text;
    int status = 0;
    const std::unique_ptr<char, decltype(&std::free)> name(
        abi::__cxa_demangle(text.substr(begin, end - begin).c_str(), nullptr, nullptr, &status), std::free);
    return status == 0 ? name.get() : text.substr(begin, end - begin);
}

}  // namespace

ConsoleLog& ConsoleLog::Instance() {
    static ConsoleLog& only = *new ConsoleLog;  // others log until the very end
    return only;
}

ConsoleLog::Line ConsoleLog::Add(Level level, const std::string& channel, const std::string& text) {
    const std::lock_guard guard(lock);
    lines.push_back({++lastNumber, Time::DeviceUtcMs(), level, channel, text});
    if (lines.size() > kMostLines) lines.pop_front();
    if (level >= Error && !newError) newError = lines.back();
    return lines.back();
}
int64_t ConsoleLog::LastNumber() const {
    const std::lock_guard guard(lock);
    return lastNumber;
}
std::vector<ConsoleLog::Line> ConsoleLog::Lines() const {
    const std::lock_guard guard(lock);
    return {lines.begin(), lines.end()};
}
std::optional<ConsoleLog::Line> ConsoleLog::TakeError() {
    const std::lock_guard guard(lock);
    return std::exchange(newError, std::nullopt);
}
void ConsoleLog::Clear() {
    const std::lock_guard guard(lock);
    lines.clear();
}

// ---- The sink

DeviceConsoleLogger::DeviceConsoleLogger() {
    engineListener = Log::AddListener([](Log::Level level, std::string_view text) {
        if (isPassingOn) return;
        ConsoleLog::Instance().Add(level == Log::Error     ? ConsoleLog::Error
                                   : level == Log::Warning ? ConsoleLog::Warn
                                                           : ConsoleLog::Info,
                                   "engine", std::string(text));
    });
}
DeviceConsoleLogger::~DeviceConsoleLogger() {
    Log::RemoveListener(engineListener);
}
GameLogger::Sinks DeviceConsoleLogger::WithEngine() {
    return {std::make_shared<DeviceConsoleLogger>(), std::make_shared<ToEngine>()};
}

void DeviceConsoleLogger::Write(const LogLine& line) {
    ConsoleLog::Instance().Add(LevelOf(line.level), line.channel, GameLogger::GetStringOf(line.objects));
    if (line.level == LogLine::Error) PrintStackTrace(line.channel);
}

void DeviceConsoleLogger::PrintStackTrace(const std::string& channel) {
    constexpr int kMostCalls = 24, kOwnCalls = 2;
    void* calls[kMostCalls];
    const int count = backtrace(calls, kMostCalls);
    const std::unique_ptr<char*, decltype(&std::free)> symbols(backtrace_symbols(calls, count), std::free);
    std::string text;
    for (int i = kOwnCalls; symbols && i < count; ++i)
        text += (text.empty() ? "" : "\n") + NameOfCall(symbols.get()[i]);
    ConsoleLog::Instance().Add(ConsoleLog::Debug, channel, "Stack Trace:");
    ConsoleLog::Instance().Add(ConsoleLog::Debug, channel, text);
}
