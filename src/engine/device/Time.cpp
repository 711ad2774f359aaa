#include "engine/device/Time.h"

#include <chrono>

namespace {
double seconds = 0, frameSeconds = 0, scale = 1;
std::function<int64_t()> deviceClock;
}  // namespace

double Time::Seconds() {
    return seconds;
}
double Time::FrameSeconds() {
    return frameSeconds;
}
float Time::FramePart(float seconds) {
    return seconds > 0 ? static_cast<float>(frameSeconds) / seconds : 1;
}
void Time::SetScale(double factor) {
    scale = factor;
}
double Time::Scale() {
    return scale;
}
void Time::Advance(double step) {
    frameSeconds = step * scale;
    seconds += frameSeconds;
}
int64_t Time::DeviceUtcMs() {
    if (deviceClock) return deviceClock();
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::milliseconds>(now).count();
}
void Time::SetDeviceClock(std::function<int64_t()> utcMs) {
    deviceClock = std::move(utcMs);
}
