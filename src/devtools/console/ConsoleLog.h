// The latest lines that the game and the engine have logged, for the developers' console. Any thread may add one.
#pragma once

#include <atomic>
#include <deque>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "app/GameLogger.h"

class ConsoleLog {
public:
    enum Level : uint8_t { Debug, Info, Warn, Error, Fatal };
    struct Line {
        int64_t number = 0;  // of this run, from 1 on
        int64_t timeMs = 0;  // device UTC
        Level level = Debug;
        std::string channel, text;  // the channel is mostly empty
    };
    static ConsoleLog& Instance();

    Line Add(Level level, const std::string& channel, const std::string& text);
    int64_t LastNumber() const;  // 0: nothing has been logged
    std::vector<Line> Lines() const;
    std::optional<Line> TakeError();  // the first one since the last call
    void Clear();

    static constexpr size_t kMostLines = 4000;

private:
    mutable std::mutex lock;
    std::deque<Line> lines;
    std::optional<Line> newError;
    int64_t lastNumber = 0;
};

// The game's log goes into the console, and errors with the calls that led to them. What only the engine logs comes as
// well, as long as this exists. Tests and the robot read the engine's log, so LoggerToEngine belongs beside it: lines
// that come by that way are not shown twice.
//
//     GameLogger::Init(DeviceConsoleLogger::WithEngine());
class DeviceConsoleLogger final : public Loggable {
public:
    DeviceConsoleLogger();
    ~DeviceConsoleLogger() override;
    static GameLogger::Sinks WithEngine();

    void Write(const LogLine& line) override;
    void Destroy() override { ConsoleLog::Instance().Clear(); }

    static void PrintStackTrace(const std::string& channel);

    // What the console's screen does when an error is logged.
    static inline std::atomic<bool> ShowConsoleOnError = false;  // once
    static inline std::atomic<bool> ShowToastOnError = false;

private:
    int engineListener = 0;
};
