// The server's clock as the client knows it: globalContext->serverTime->NowMs(). All timers, schedules and expiry
// checks use it, never the device's.
#pragma once

#include <cstdint>
#include <limits>

#include "engine/core/DateUtils.h"

class ClockTime {
public:
    virtual ~ClockTime() = default;
    virtual int64_t GetCurrentTimeLongMs() const = 0;  // Unix milliseconds
};

class ServerTime : public ClockTime {
public:
    int64_t NowMs() const;
    int64_t GetCurrentTimeLongMs() const override { return NowMs(); }
    DateTime Now() const { return DateUtils::UnixMsToDateTime(NowMs()); }
    DateTime GetCurrentTime() const { return Now(); }

    // From a response: the server's time in it and how long the answer took. Corrects this clock if the round trip was
    // shorter than any before, or if the device's clock was set.
    void SetCurrentTime(int64_t serverUnixUtcTime, int64_t newMinResponseTime);
    // Once a frame: a device's clock that is set back does not take this one along.
    void GoOn();
    // Without a server: the device's clock, but not before that moment. Where it has been set back, or begins with an
    // old date, the time goes on ahead of it.
    void GoOnFrom(int64_t unixMs);
    void AddDebugMinutes(int amount) { debugOffsetMs += DateUtils::MinutesToMillis(amount); }

    DateTime LocalToServerTime(DateTime deviceTime) const { return deviceTime.AddMs(OffsetMs()); }
    DateTime ServerToLocalTime(DateTime time) const { return time.AddMs(-OffsetMs()); }
    DateTime ServerToLocalTime(int64_t unixMs) const { return ServerToLocalTime(DateUtils::UnixMsToDateTime(unixMs)); }

private:
    int64_t OffsetMs() const { return serverTimeMsOffset + debugOffsetMs; }

    int64_t serverTimeMsOffset = 0;
    int64_t minResponseTime = std::numeric_limits<int64_t>::max();
    int64_t debugOffsetMs = 0;
    int64_t latestDeviceMs = 0;
};

// The server's day, from 00:00:00 to 23:59:59. Daily counters start anew after it.
namespace ServerTimeExtensions {
int64_t GetStartOfDayMS(const ServerTime& serverTime);
DateTime GetEndOfDay(const ServerTime& serverTime);
int64_t GetEndOfTodayMS(const ServerTime& serverTime);
// Begun hours count. They tell players when a daily limit begins anew: by their own clocks the server's day hardly ends
// at midnight.
int64_t HoursLeftOfToday(const ServerTime& serverTime);
}  // namespace ServerTimeExtensions

class SimulatedTime : public ClockTime {  // set by hand
public:
    explicit SimulatedTime(int64_t time = 0) : time(time) {}
    int64_t GetCurrentTimeLongMs() const override { return time; }

    int64_t time;
};

struct RequestTime {
    int64_t timestamp = 0;
};

class LapsedTimeCounter {
public:
    LapsedTimeCounter() = default;
    explicit LapsedTimeCounter(DateTime startTime) : startTime(startTime) {}
    void StartAt(DateTime time) { startTime = time; }
    int64_t CountLapsedTime(DateTime endTime) const { return endTime.ms - startTime.ms; }

private:
    DateTime startTime;
};
