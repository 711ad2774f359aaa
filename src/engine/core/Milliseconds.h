// Times and periods are counted in milliseconds.
#pragma once

#include <cstdint>

inline constexpr int64_t SecondMS = 1000, MinuteMS = 60 * SecondMS, HourMS = 60 * MinuteMS, DayMS = 24 * HourMS;
