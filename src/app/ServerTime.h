// The server's clock as the client knows it. All timers, schedules and expiry checks use it, never the device's.
#pragma once

#include <cstdint>
#include <limits>

class ServerTime {
public:
    int64_t NowMs() const;
    // From a response: the server's time in it and how long the answer took. Only a shorter round trip corrects.
    void SetCurrentTime(int64_t serverUnixUtcTime, int64_t newMinResponseTime);
    void AddDebugMinutes(int amount) { debugOffsetMs += amount * 60000; }

private:
    int64_t serverTimeMsOffset = 0;
    int64_t minResponseTime = std::numeric_limits<int64_t>::max();
    int32_t debugOffsetMs = 0;
};
