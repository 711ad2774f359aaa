#include "app/DateUtils.h"

#include <chrono>

namespace {

namespace chr = std::chrono;
constexpr int64_t kFirstMs = -62'135'596'800'000, kLastMs = 253'402'300'799'999;  // years 1 to 9999

int64_t DayOf(int64_t ticks) {
    return ticks / DateTime::kTicksInDay - (ticks % DateTime::kTicksInDay < 0);
}

std::string MonthName(std::string_view months, int month) {
    for (int i = 1; i < month && !months.empty(); ++i) {
        months.remove_prefix(std::min(months.size(), months.find(',') + (months.find(',') != months.npos)));
    }
    return std::string(months.substr(0, months.find(',')));
}

}  // namespace

DateTime::DateTime(const CalendarTime& calendar) {
    const chr::sys_days day = chr::year{calendar.year} / calendar.month / calendar.day;
    const int64_t seconds = calendar.hour * 3600 + calendar.minute * 60 + calendar.second;
    ticks = day.time_since_epoch().count() * kTicksInDay + seconds * 1000 * kTicksInMs;
}

CalendarTime DateTime::Calendar() const {
    const int64_t day = DayOf(ticks);
    const chr::year_month_day date{chr::sys_days{chr::days{day}}};
    const int seconds = static_cast<int>((ticks - day * kTicksInDay) / (1000 * kTicksInMs));
    return {.year = int{date.year()},
            .month = static_cast<int>(unsigned{date.month()}),
            .day = static_cast<int>(unsigned{date.day()}),
            .hour = seconds / 3600,
            .minute = seconds / 60 % 60,
            .second = seconds % 60};
}

DateTime DateTime::StartOfDay() const {
    return DateTime(DayOf(ticks) * kTicksInDay);
}

int64_t DateUtils::DateTimeToUnixMs(DateTime time) {
    return time.ticks / DateTime::kTicksInMs;
}
DateTime DateUtils::UnixMsToDateTime(int64_t ms) {
    return DateTime(std::clamp(ms, kFirstMs, kLastMs) * DateTime::kTicksInMs);
}
int32_t DateUtils::DateTimeToUnixSecs(DateTime time) {
    return static_cast<int32_t>(DateTimeToUnixMs(time) / 1000);
}
DateTime DateUtils::UnixSecondsToDateTime(int64_t seconds) {
    return UnixMsToDateTime(std::clamp(seconds, kFirstMs / 1000, kLastMs / 1000) * 1000);
}
float DateUtils::DateTimeToUnixTimestampFloat(DateTime time) {
    return static_cast<float>(static_cast<double>(time.ticks) / (1000.0 * DateTime::kTicksInMs));
}

std::string DateUtils::Format(DateTime time, std::string_view pattern, std::string_view months) {
    const CalendarTime calendar = time.Calendar();
    const std::map<char, int> values = {{'d', calendar.day},  {'M', calendar.month},  {'y', calendar.year},
                                        {'H', calendar.hour}, {'m', calendar.minute}, {'s', calendar.second}};
    std::string text;
    while (!pattern.empty()) {
        const size_t run = std::min(pattern.find_first_not_of(pattern[0]), pattern.size());
        const auto value = values.find(pattern[0]);
        if (value == values.end()) {
            text += pattern.substr(0, run);
        } else if (pattern[0] == 'M' && run > 2 && !months.empty()) {
            text += MonthName(months, calendar.month);
        } else {
            const int shown = pattern[0] == 'y' && run == 2 ? calendar.year % 100 : value->second;
            if (run == 2 && shown < 10) text += '0';
            text += std::to_string(shown);
        }
        pattern.remove_prefix(run);
    }
    return text;
}
