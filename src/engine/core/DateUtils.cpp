#include "engine/core/DateUtils.h"

#include <chrono>

namespace {

namespace chr = std::chrono;
using Moment = chr::sys_time<chr::milliseconds>;
constexpr int64_t kFirstMs = -62'135'596'800'000, kLastMs = 253'402'300'799'999;  // years 1 to 9999

chr::sys_days DayOf(int64_t ms) {
    return chr::floor<chr::days>(Moment(chr::milliseconds(ms)));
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
    const Moment moment =
        day + chr::hours(calendar.hour) + chr::minutes(calendar.minute) + chr::seconds(calendar.second);
    ms = moment.time_since_epoch().count();
}

CalendarTime DateTime::Calendar() const {
    const chr::year_month_day date(DayOf(ms));
    const chr::hh_mm_ss time(Moment(chr::milliseconds(ms)) - DayOf(ms));
    return {.year = int{date.year()},
            .month = static_cast<int>(unsigned{date.month()}),
            .day = static_cast<int>(unsigned{date.day()}),
            .hour = static_cast<int>(time.hours().count()),
            .minute = static_cast<int>(time.minutes().count()),
            .second = static_cast<int>(time.seconds().count())};
}

DateTime DateTime::StartOfDay() const {
    return DateTime(Moment(DayOf(ms)).time_since_epoch().count());
}

DateTime DateUtils::UnixMsToDateTime(int64_t ms) {
    return DateTime(std::clamp(ms, kFirstMs, kLastMs));
}
DateTime DateUtils::UnixSecondsToDateTime(int64_t seconds) {
    return DateTime(std::clamp(seconds, kFirstMs / 1000, kLastMs / 1000) * 1000);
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
