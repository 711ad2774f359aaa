#include "config/ScheduleHelper.h"

#include <cctype>
#include <chrono>

#include "schema/schedule.h"

namespace {

using Day = std::chrono::sys_days;
using std::chrono::days;

Day DayOf(int64_t ms) {
    return std::chrono::floor<days>(std::chrono::sys_time<std::chrono::milliseconds>(std::chrono::milliseconds(ms)));
}
int64_t Midnight(Day day) {
    return std::chrono::milliseconds(day.time_since_epoch()).count();
}

struct WeeklyForm {
    const Schedule& schedule;

    bool Runs(int weekday) const {
        for (const int32_t listed : schedule.availableDaysOfWeek) {
            if (listed == weekday) return true;
        }
        return false;
    }
    static int Weekday(Day day) { return static_cast<int>(std::chrono::weekday(day).iso_encoding()); }
    bool Runs(Day day) const { return Runs(Weekday(day)); }

    // Weeks are counted anew from every 1 January, whatever its weekday.
    bool IsWeekActive(Day day) const {
        const std::chrono::year_month_day date(day);
        const auto dayOfYear = (day - Day(date.year() / 1 / 1)).count() + 1;
        return (schedule.weeksOffset + dayOfYear / 7) % std::max(schedule.numberOfWeeksBetweenRepeats, 1) == 0;
    }

    Day Start(Day today) const {
        bool inRun = Runs(today);
        for (int back = 1; back <= 7; ++back) {
            const bool runs = Runs(today - days(back));
            if (inRun && !runs) return today - days(back - 1);
            inRun = inRun || runs;
        }
        return today - days(7);
    }
};

}  // namespace

int64_t ScheduleHelper::ParseDate(std::string_view text) {
    constexpr std::string_view form = "dd/MM/yyyy HH:mm:ss";
    const auto fail = [&] {
        return DateError("not a date of the form " + std::string(form) + ": " + std::string(text));
    };
    if (text.size() != form.size()) throw fail();
    const auto number = [&](char letter) {
        int value = 0;
        for (size_t i = form.find(letter); i < form.size() && form[i] == letter; ++i)
            value = value * 10 + text[i] - '0';
        return value;
    };
    for (size_t i = 0; i < form.size(); ++i) {
        const bool isDigit = text[i] >= '0' && text[i] <= '9', isLetter = std::isalpha(form[i]);
        if (isLetter ? !isDigit : text[i] != form[i]) throw fail();
    }
    const auto part = [&](char letter) { return static_cast<unsigned>(number(letter)); };
    const std::chrono::year_month_day date(std::chrono::year(number('y')), std::chrono::month(part('M')),
                                           std::chrono::day(part('d')));
    const int hour = number('H'), minute = number('m'), second = number('s');
    if (!date.ok() || number('y') == 0 || hour > 23 || minute > 59 || second > 59) throw fail();
    return Midnight(Day(date)) + ((hour * 60 + minute) * 60 + second) * int64_t{1000};
}

bool ScheduleHelper::IsInProgress(const Shared<Schedule>& schedule, int64_t nowMs, int activeDaysPastScheduleEnd) {
    if (!schedule) return false;
    if (!schedule->startTime.empty() && !schedule->endTime.empty()) {
        const int64_t end = ParseDate(schedule->endTime) + Midnight(Day(days(activeDaysPastScheduleEnd)));
        return ParseDate(schedule->startTime) < nowMs && nowMs < end;
    }
    const WeeklyForm weekly{*schedule};
    if (!weekly.IsWeekActive(DayOf(GetStartTime(schedule, nowMs)))) return false;  // a run belongs to its first week
    const Day today = DayOf(nowMs);
    return weekly.Runs(today) ||
           (activeDaysPastScheduleEnd > 0 && weekly.Runs(today - days(activeDaysPastScheduleEnd)));
}

int64_t ScheduleHelper::GetStartTime(const Shared<Schedule>& schedule, int64_t nowMs) {
    if (!schedule) return 0;
    if (!schedule->startTime.empty()) return ParseDate(schedule->startTime);
    return Midnight(WeeklyForm{*schedule}.Start(DayOf(nowMs)));
}

int64_t ScheduleHelper::GetEndTime(const Shared<Schedule>& schedule, int64_t nowMs, int activeDaysPastScheduleEnd) {
    if (!schedule) return 0;
    if (!schedule->endTime.empty()) return ParseDate(schedule->endTime);
    const WeeklyForm weekly{*schedule};
    const Day today = DayOf(nowMs);
    Day last = today;
    if (weekly.Runs(today)) {
        for (int more = 0; more < 7 && weekly.Runs(last + days(1)); ++more) last += days(1);
    } else {
        while (!weekly.Runs(last)) {
            if (today - last == days(7)) return 0;
            last -= days(1);
        }
    }
    return Midnight(last + days(1) + days(activeDaysPastScheduleEnd));
}

// Asked day by day: which weeks count depends on the year, and a run belongs to the week of its first day.
int64_t ScheduleHelper::GetStartTimeIncSkippedWeeks(const Shared<Schedule>& schedule, int64_t nowMs) {
    constexpr int kDaysInLongestPause = 2 * 366;
    if (!schedule) return 0;
    if (!schedule->startTime.empty()) return ParseDate(schedule->startTime);
    if (IsInProgress(schedule, nowMs)) return GetStartTime(schedule, nowMs);
    const Day today = DayOf(nowMs);
    for (int ahead = 1; ahead <= kDaysInLongestPause; ++ahead) {
        const int64_t day = Midnight(today + days(ahead));
        if (IsInProgress(schedule, day)) return day;
    }
    return 0;
}

bool ScheduleHelper::IsScheduleActive(const Shared<Schedule>& schedule) {
    if (!schedule) return false;
    return (!schedule->startTime.empty() && !schedule->endTime.empty()) || !schedule->availableDaysOfWeek.empty();
}

bool ScheduleHelper::IsDuringOffTime(std::string_view offStartTime, std::string_view offEndTime, int64_t nowMs) {
    if (offStartTime.empty() || offEndTime.empty()) return false;
    return ParseDate(offStartTime) <= nowMs && nowMs <= ParseDate(offEndTime);
}
