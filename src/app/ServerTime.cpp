#include "app/ServerTime.h"

#include "engine/device/Time.h"

int64_t ServerTime::NowMs() const {
    return Time::DeviceUtcMs() + OffsetMs();
}

void ServerTime::SetCurrentTime(int64_t serverUnixUtcTime, int64_t newMinResponseTime) {
    if (newMinResponseTime >= minResponseTime) return;
    minResponseTime = newMinResponseTime;
    serverTimeMsOffset = serverUnixUtcTime - Time::DeviceUtcMs();
}

int64_t ServerTimeExtensions::GetStartOfDayMS(const ServerTime& serverTime) {
    return DateUtils::DateTimeToUnixMs(serverTime.Now().StartOfDay());
}
DateTime ServerTimeExtensions::GetEndOfDay(const ServerTime& serverTime) {
    return serverTime.Now().StartOfDay().AddMs(DateUtils::DaysToMillis(1) - 1000);
}
int64_t ServerTimeExtensions::GetEndOfTodayMS(const ServerTime& serverTime) {
    return DateUtils::DateTimeToUnixMs(GetEndOfDay(serverTime));
}
