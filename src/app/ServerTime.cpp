#include "app/ServerTime.h"

#include "engine/device/Device.h"

int64_t ServerTime::NowMs() const {
    return Time::DeviceUtcMs() + serverTimeMsOffset + debugOffsetMs;
}

void ServerTime::SetCurrentTime(int64_t serverUnixUtcTime, int64_t newMinResponseTime) {
    if (newMinResponseTime >= minResponseTime) return;
    minResponseTime = newMinResponseTime;
    serverTimeMsOffset = serverUnixUtcTime - Time::DeviceUtcMs();
}
