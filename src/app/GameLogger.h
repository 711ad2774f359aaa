// What the game's services have to tell. A line goes to every sink of the list, on the thread that writes it: at first
// to the console, in debug builds to the engine's log, where the developer's console and the tests find it.
//
//     GameLogger::Debug("initial auditSeq", auditSeq);                  // several values, with spaces between them
//     GameLogger::Error(GameLogger::ExitError, "Failed To Save Exit Time: " + mistake);
//
// No keys, tokens or account ids: lines end up in files and in other people's mail.
#pragma once

#include <memory>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/device/Log.h"

struct LogLine {
    enum Level : uint8_t { Log, Debug, Info, Warn, Error };
    Level level = Log;
    std::string channel;  // mostly empty
    int errorCode = 0;
    std::vector<std::string> objects;
};

class Loggable {  // a sink
public:
    virtual ~Loggable() = default;
    virtual void Init() {}
    virtual void Destroy() {}
    virtual void Write(const LogLine& line) = 0;
};

class GameLogger {
public:
    using Sinks = std::vector<std::shared_ptr<Loggable>>;
    enum ErrorCode { GeneralError = 0, EngineError = 1, ExitError = -1 };

    static void Init(Sinks loggers);  // in place of those there were
    static void Destroy();            // nothing is logged from then on
    static bool Initialised();
    static Sinks Loggers();

    static void Log(const auto&... objects) { Write({LogLine::Log, {}, 0, {TextOf(objects)...}}); }
    static void Debug(const auto&... objects) { Write({LogLine::Debug, {}, 0, {TextOf(objects)...}}); }
    static void Info(const auto&... objects) { Write({LogLine::Info, {}, 0, {TextOf(objects)...}}); }
    static void Warn(const auto&... objects) { Write({LogLine::Warn, {}, 0, {TextOf(objects)...}}); }
    static void Error(int errorCode, const auto&... objects) {
        Write({LogLine::Error, {}, errorCode, {TextOf(objects)...}});
    }
    // The same under the name of a channel.
    static void LogCh(const std::string& channel, const auto&... objects) {
        Write({LogLine::Log, channel, 0, {TextOf(objects)...}});
    }
    static void DebugCh(const std::string& channel, const auto&... objects) {
        Write({LogLine::Debug, channel, 0, {TextOf(objects)...}});
    }
    static void InfoCh(const std::string& channel, const auto&... objects) {
        Write({LogLine::Info, channel, 0, {TextOf(objects)...}});
    }
    static void WarnCh(const std::string& channel, const auto&... objects) {
        Write({LogLine::Warn, channel, 0, {TextOf(objects)...}});
    }
    static void ErrorCh(const std::string& channel, int errorCode, const auto&... objects) {
        Write({LogLine::Error, channel, errorCode, {TextOf(objects)...}});
    }
    static void DebugNetwork(const std::string& msg) { Debug("Network Debug: " + msg); }
    static void Write(const LogLine& line);

    static std::string GetStringOf(const std::vector<std::string>& objects);
    static int CreateErrorHash(const std::string& text);  // groups errors that begin alike

    // Passes the engine's log on, and tells the callback of it. Together with LoggerToEngine lines come twice.
    static void ListenForEngineLogs(Log::Listener logCallback);
    static inline bool EngineLogsToLogger = true;  // false: only the callback hears of it

private:
    static void HandleEngineLog(Log::Level level, std::string_view text);
    static std::string TextOf(const char* text) { return text ? text : ""; }
    template <class T>
    static std::string TextOf(const T& value) {
        if constexpr (std::is_arithmetic_v<T>) {
            return std::to_string(value);
        } else {
            return std::string(value);
        }
    }
};

class ConsoleLogger : public Loggable {  // warnings and errors to the standard error output
public:
    void Write(const LogLine& line) override;
    static std::string Format(const LogLine& line);  // "9:05:07 text", after the channel in capital letters
};

class DebugFileLogger final : public Loggable {
public:
    explicit DebugFileLogger(std::string path) : path(std::move(path)) {}
    void Write(const LogLine& line) override;

private:
    const std::string path;
};

class LoggerToEngine final : public Loggable {
public:
    void Write(const LogLine& line) override;
};
