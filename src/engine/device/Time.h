// The time that movements go by, and the device's clock, which players may set as they like. A test steps its own.
#pragma once

#include <cstdint>
#include <functional>

namespace Time {
double Seconds();                // of game time since the start
double FrameSeconds();           // length of this frame
float FramePart(float seconds);  // of a movement that takes so long; 1: it takes no time
void SetScale(double factor);    // how fast it runs; 0: it stands still
double Scale();
int64_t DeviceUtcMs();  // the device's clock
void Advance(double seconds);
void SetDeviceClock(std::function<int64_t()> utcMs);  // empty: the real one
}  // namespace Time
