#include "app/GameLogger.h"

#include <cctype>
#include <cstdio>
#include <ctime>
#include <fstream>
#include <mutex>

#include "codec/Codec.h"
#include "engine/device/Time.h"

namespace {

struct Facade {
    std::mutex lock;  // other threads log while the list is replaced
    GameLogger::Sinks sinks{std::make_shared<ConsoleLogger>()};
    bool isInitialised = false;
    int engineListener = 0;
};
Facade& facade() {
    static Facade& only = *new Facade;
    return only;
}

GameLogger::Sinks Replace(GameLogger::Sinks sinks, bool isInitialised) {
    std::lock_guard guard(facade().lock);
    facade().isInitialised = isInitialised;
    return std::exchange(facade().sinks, std::move(sinks));
}

}  // namespace

void GameLogger::Init(Sinks loggers) {
    Replace(loggers, true);
    for (const auto& logger : loggers) logger->Init();
}
void GameLogger::Destroy() {
    for (const auto& logger : Replace({}, false)) logger->Destroy();
}
bool GameLogger::Initialised() {
    std::lock_guard guard(facade().lock);
    return facade().isInitialised;
}
GameLogger::Sinks GameLogger::Loggers() {
    std::lock_guard guard(facade().lock);
    return facade().sinks;
}

void GameLogger::Write(const LogLine& line) {
    for (const auto& logger : Loggers()) logger->Write(line);
}

std::string GameLogger::GetStringOf(const std::vector<std::string>& objects) {
    std::string text;
    for (size_t i = 0; i < objects.size(); ++i) text += (i > 0 ? " " : "") + objects[i];
    return text;
}

int GameLogger::CreateErrorHash(const std::string& text) {
    constexpr size_t kBeginning = 10;
    const auto part = [](std::string_view some, int64_t below) {
        return static_cast<int>(std::abs(int64_t{protobuf::TextHash(some)}) % below);
    };
    int hash = 900'000'000 + part(text, 100'000);
    if (text.size() > kBeginning) hash += part(std::string_view(text).substr(0, kBeginning), 1000) * 100'000;
    return hash;
}

void GameLogger::HandleEngineLog(Log::Level level, std::string_view text) {
    if (level == Log::Error) {
        Error(EngineError, text);
    } else if (level == Log::Warning) {
        Warn(text);
    } else {
        Info(text);
    }
}

void GameLogger::ListenForEngineLogs(Log::Listener logCallback) {
    Log::RemoveListener(facade().engineListener);
    facade().engineListener = Log::AddListener([logCallback](Log::Level level, std::string_view text) {
        thread_local bool isPassingOn = false;  // a sink may write into the engine's log
        if (isPassingOn) return;
        isPassingOn = true;
        if (EngineLogsToLogger) HandleEngineLog(level, text);
        if (logCallback) logCallback(level, text);
        isPassingOn = false;
    });
}

// ---- Sinks

std::string ConsoleLogger::Format(const LogLine& line) {
    std::string text = line.channel;
    for (char& letter : text) letter = static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
    if (!text.empty()) text += ":\t";
    const std::time_t now = Time::DeviceUtcMs() / 1000;
    std::tm local{};
    localtime_r(&now, &local);
    char clock[16];
    std::snprintf(clock, sizeof clock, "%d:%02d:%02d ", local.tm_hour, local.tm_min, local.tm_sec);
    return text + clock + GameLogger::GetStringOf(line.objects);
}

void ConsoleLogger::Write(const LogLine& line) {
    std::fprintf(line.level >= LogLine::Warn ? stderr : stdout, "%s\n", Format(line).c_str());
}

void DebugFileLogger::Write(const LogLine& line) {
    std::ofstream(path, std::ios::app) << ConsoleLogger::Format(line) << '\n';
}

void LoggerToEngine::Write(const LogLine& line) {
    const Log::Level level = line.level == LogLine::Error  ? Log::Error
                             : line.level == LogLine::Warn ? Log::Warning
                                                           : Log::Info;
    Log::Write(level, GameLogger::GetStringOf(line.objects));
}
