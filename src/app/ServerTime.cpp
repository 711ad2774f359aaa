#include "app/ServerTime.h"

#include "engine/core/Milliseconds.h"
#include "engine/device/Time.h"

int64_t ServerTime::NowMs() const {
    return Time::DeviceUtcMs() + OffsetMs();
}

void ServerTime::SetCurrentTime(int64_t serverUnixUtcTime, int64_t newMinResponseTime) {
    GoOn();  // or the next frame would add once more what this corrects
    // By now the server's clock shows its time in the answer, plus at most the time that the answer took. Far from
    // that, somebody has set the device's clock.
    constexpr int64_t kToleranceMs = 10'000;
    const int64_t ahead = Time::DeviceUtcMs() + serverTimeMsOffset - serverUnixUtcTime;
    const bool wasClockSet = ahead < -kToleranceMs || ahead > std::max<int64_t>(0, newMinResponseTime) + kToleranceMs;
    if (newMinResponseTime >= minResponseTime && !wasClockSet) return;
    minResponseTime = newMinResponseTime;
    serverTimeMsOffset = serverUnixUtcTime - Time::DeviceUtcMs();
}

void ServerTime::GoOn() {
    const int64_t deviceMs = Time::DeviceUtcMs();
    serverTimeMsOffset += std::max<int64_t>(0, std::exchange(latestDeviceMs, deviceMs) - deviceMs);
}

void ServerTime::GoOnFrom(int64_t unixMs) {
    serverTimeMsOffset = std::max<int64_t>(0, unixMs - debugOffsetMs - Time::DeviceUtcMs());
}

int64_t ServerTimeExtensions::GetStartOfDayMS(const ServerTime& serverTime) {
    return DateUtils::DateTimeToUnixMs(serverTime.Now().StartOfDay());
}
DateTime ServerTimeExtensions::GetEndOfDay(const ServerTime& serverTime) {
    return serverTime.Now().StartOfDay().AddMs(DayMS - 1000);
}
int64_t ServerTimeExtensions::GetEndOfTodayMS(const ServerTime& serverTime) {
    return DateUtils::DateTimeToUnixMs(GetEndOfDay(serverTime));
}
int64_t ServerTimeExtensions::HoursLeftOfToday(const ServerTime& serverTime) {
    return (GetEndOfTodayMS(serverTime) - serverTime.NowMs()) / HourMS + 1;
}
