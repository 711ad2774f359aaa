// Calendar dates and times of day, all in UTC. Most of the game counts in Unix milliseconds; a date is for showing it
// and for the limits of days.
#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/core/Milliseconds.h"

struct CalendarTime {
    int year = 1970, month = 1, day = 1;
    int hour = 0, minute = 0, second = 0;
};

class DateTime {
public:
    DateTime() = default;  // 1970-01-01 00:00
    explicit DateTime(int64_t ms) : ms(ms) {}
    explicit DateTime(const CalendarTime& calendar);

    CalendarTime Calendar() const;
    DateTime AddMs(int64_t more) const { return DateTime(ms + more); }
    DateTime StartOfDay() const;
    friend auto operator<=>(const DateTime&, const DateTime&) = default;

    int64_t ms = 0;  // since 1970
};

namespace DateUtils {
inline int64_t DateTimeToUnixMs(DateTime time) {
    return time.ms;
}
DateTime UnixMsToDateTime(int64_t ms);  // what no calendar holds becomes the year 1 or 9999
inline int32_t DateTimeToUnixSecs(DateTime time) {
    return static_cast<int32_t>(time.ms / 1000);
}
DateTime UnixSecondsToDateTime(int64_t seconds);
inline float DateTimeToUnixTimestampFloat(DateTime time) {
    return static_cast<float>(static_cast<double>(time.ms) / 1000);
}
constexpr int64_t MinutesToMillis(int32_t minutes) {
    return minutes * MinuteMS;
}
constexpr int64_t DaysToMillis(int32_t days) {
    return days * DayMS;
}

// "d MMM yyyy, HH:mm": d M H m s as they are, doubled with two digits, MMM the month's name. The names stand in
// `months` with commas between them; without them MMM is its number.
std::string Format(DateTime time, std::string_view pattern, std::string_view months = {});
}  // namespace DateUtils
