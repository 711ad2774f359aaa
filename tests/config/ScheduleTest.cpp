#include "config/ScheduleHelper.h"

#include <gtest/gtest.h>

#include "schema/schedule.h"

namespace {

constexpr int64_t kDay = 86'400'000;

int64_t At(const std::string& text) {  // "31/12/2025", or with a time
    return ScheduleHelper::ParseDate(text.size() == 10 ? text + " 00:00:00" : text);
}

Shared<Schedule> Weekly(std::vector<int32_t> weekdays, int repeats = 0) {
    auto schedule = protobuf::Make<Schedule>();
    schedule->availableDaysOfWeek = std::move(weekdays);
    schedule->numberOfWeeksBetweenRepeats = repeats;
    return schedule;
}

TEST(Schedule, DatesHaveOneForm) {
    EXPECT_EQ(At("31/12/2030 23:59:59"), 1'924'991'999'000);
    EXPECT_EQ(At("29/02/2028") + kDay, At("01/03/2028"));
    for (const char* text : {"", "31/12/2030", "31/12/2030 23:59:5", "31/12/2030 23:59:59 ", "31-12-2030 23:59:59",
                             "29/02/2027 00:00:00", "00/01/2030 00:00:00", "01/13/2030 00:00:00", "01/01/2030 24:00:00",
                             "01/01/2030 00:60:00", "01/01/2030 -1:00:00", "1 /01/2030 00:00:00"}) {
        EXPECT_THROW(ScheduleHelper::ParseDate(text), DateError) << text;
    }
}

TEST(Schedule, AFixedPeriodRunsBetweenItsEndsWithoutThem) {
    auto schedule = Weekly({1, 2, 3, 4, 5, 6, 7}, 3);  // the dates count, not the weekdays
    schedule->startTime = "10/03/2025 12:00:00";
    schedule->endTime = "12/03/2025 12:00:00";
    const int64_t start = At("10/03/2025 12:00:00"), end = At("12/03/2025 12:00:00");
    const struct {
        int64_t now;
        int daysPast;
        bool runs;
    } cases[] = {{start, 0, false},  {start + 1, 0, true},          {end - 1, 0, true},
                 {end, 0, false},    {end + 2 * kDay - 1, 2, true}, {end + 2 * kDay, 2, false},
                 {end, 30000, true}, {start - 1, 30000, false}};
    for (const auto& expected : cases) {
        EXPECT_EQ(ScheduleHelper::IsInProgress(schedule, expected.now, expected.daysPast), expected.runs)
            << expected.now - start;
    }
    EXPECT_EQ(ScheduleHelper::GetStartTime(schedule, 0), start);
    EXPECT_EQ(ScheduleHelper::GetEndTime(schedule, 0, 5), end);

    schedule->endTime = "soon";
    EXPECT_THROW(ScheduleHelper::IsInProgress(schedule, start), DateError);
}

// 5 March 2025 is a Wednesday.
TEST(Schedule, AWeeklyRunCrossesTheEndOfTheWeek) {
    const struct {
        std::vector<int32_t> weekdays;
        std::string now, start, end;
        bool runs;
    } cases[] = {
        {{5}, "05/03/2025 10:00:00", "28/02/2025", "01/03/2025", false},
        {{5}, "06/03/2025 23:59:59", "28/02/2025", "01/03/2025", false},
        {{5}, "07/03/2025 00:00:00", "07/03/2025", "08/03/2025", true},
        {{5}, "07/03/2025 23:59:59", "07/03/2025", "08/03/2025", true},
        {{5}, "08/03/2025 00:00:00", "07/03/2025", "08/03/2025", false},
        {{6, 7}, "09/03/2025 12:00:00", "08/03/2025", "10/03/2025", true},
        {{1, 6, 7}, "10/03/2025 12:00:00", "08/03/2025", "11/03/2025", true},
        {{1, 6, 7}, "07/03/2025 12:00:00", "01/03/2025", "04/03/2025", false},
        {{4}, "05/03/2025 12:00:00", "27/02/2025", "28/02/2025", false},
        {{3}, "31/12/2025 12:00:00", "31/12/2025", "01/01/2026", true},
        {{1, 2, 3, 4, 5, 6, 7}, "05/03/2025 12:00:00", "26/02/2025", "13/03/2025", true},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.now);
        const auto schedule = Weekly(expected.weekdays);
        EXPECT_EQ(ScheduleHelper::GetStartTime(schedule, At(expected.now)), At(expected.start));
        EXPECT_EQ(ScheduleHelper::GetEndTime(schedule, At(expected.now)), At(expected.end));
        EXPECT_EQ(ScheduleHelper::GetEndTime(schedule, At(expected.now), 3), At(expected.end) + 3 * kDay);
        EXPECT_EQ(ScheduleHelper::IsInProgress(schedule, At(expected.now)), expected.runs);
    }
}

TEST(Schedule, AListWithoutAnyWeekdayNeverRuns) {
    const int64_t now = At("05/03/2025 10:00:00");
    for (const std::vector<int32_t>& weekdays : {std::vector<int32_t>{}, {0}, {8, -1}}) {
        const auto schedule = Weekly(weekdays);
        EXPECT_FALSE(ScheduleHelper::IsInProgress(schedule, now, 1));
        EXPECT_EQ(ScheduleHelper::GetEndTime(schedule, now), 0);
        EXPECT_EQ(ScheduleHelper::GetStartTime(schedule, now), At("26/02/2025"));
        EXPECT_EQ(ScheduleHelper::IsScheduleActive(schedule), !weekdays.empty());
    }
    EXPECT_FALSE(ScheduleHelper::IsInProgress(nullptr, now));
    EXPECT_EQ(ScheduleHelper::GetStartTime(nullptr, now), 0);
    EXPECT_EQ(ScheduleHelper::GetStartTimeIncSkippedWeeks(nullptr, now), 0);
}

// In 2024 week 1 begins on Sunday 7 January; 30 and 31 December are week 52.
TEST(Schedule, OnlyEverySecondOrThirdWeek) {
    const struct {
        std::vector<int32_t> weekdays;
        int repeats;
        std::string now, next;
        bool runs;
    } cases[] = {
        {{5}, 2, "08/01/2024 10:00:00", "19/01/2024", false},  // a week that is left out
        {{5}, 2, "12/01/2024 10:00:00", "19/01/2024", false},
        {{5}, 2, "19/01/2024 10:00:00", "19/01/2024", true},
        {{2, 3}, 2, "17/01/2024 10:00:00", "16/01/2024", true},
        {{2, 3}, 2, "18/01/2024 10:00:00", "30/01/2024", false},  // over for this week
        {{1, 7}, 2, "15/01/2024 10:00:00", "14/01/2024", true},   // began on Sunday
        {{1}, 1, "24/12/2024 10:00:00", "30/12/2024", false},     // from week 51 to 52
        {{2}, 2, "31/12/2024 23:59:59", "31/12/2024", true},
        {{2}, 4, "31/12/2024 00:00:00", "31/12/2024", true},
        {{1}, 2, "17/12/2024 10:00:00", "30/12/2024", false},  // from 50 to 52
        {{1}, 3, "30/12/2024 10:00:00", "06/01/2025", false},  // from 52 to the new year's first
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.now);
        const auto schedule = Weekly(expected.weekdays, expected.repeats);
        EXPECT_EQ(ScheduleHelper::GetStartTimeIncSkippedWeeks(schedule, At(expected.now)), At(expected.next));
        EXPECT_EQ(ScheduleHelper::IsInProgress(schedule, At(expected.now)), expected.runs);
    }
    auto shifted = Weekly({5}, 2);
    shifted->weeksOffset = 1;
    EXPECT_TRUE(ScheduleHelper::IsInProgress(shifted, At("12/01/2024 10:00:00")));
    EXPECT_EQ(ScheduleHelper::GetStartTimeIncSkippedWeeks(shifted, At("17/01/2024 10:00:00")), At("26/01/2024"));
}

TEST(Schedule, ThePromisedStartIsTheNextOne) {
    constexpr int64_t kDayMs = 86'400'000;
    const int64_t first = At("01/12/2026"), last = At("01/03/2028");
    for (const std::vector<int32_t>& weekdays : {std::vector<int32_t>{1, 2, 3}, {4, 5, 6, 7}, {5}}) {
        for (int offset = 0; offset < 4; ++offset) {
            auto schedule = Weekly(weekdays, 4);
            schedule->weeksOffset = offset;
            int64_t next = 0;  // the first day after `day` on which it runs
            for (int64_t day = last; day >= first; day -= kDayMs) {
                if (ScheduleHelper::IsInProgress(schedule, day)) {
                    next = day;
                } else if (next > 0) {
                    EXPECT_EQ(ScheduleHelper::GetStartTimeIncSkippedWeeks(schedule, day + kDayMs / 2), next);
                }
            }
        }
    }
}

TEST(Schedule, APauseIncludesItsEnds) {
    const std::string start = "24/12/2025 18:00:00", end = "26/12/2025 00:00:00";
    EXPECT_FALSE(ScheduleHelper::IsDuringOffTime(start, end, At(start) - 1));
    EXPECT_TRUE(ScheduleHelper::IsDuringOffTime(start, end, At(start)));
    EXPECT_TRUE(ScheduleHelper::IsDuringOffTime(start, end, At(end)));
    EXPECT_FALSE(ScheduleHelper::IsDuringOffTime(start, end, At(end) + 1));
    EXPECT_FALSE(ScheduleHelper::IsDuringOffTime(start, "", At(start)));
}

// A tournament's leaderboard stays open so many days after its last one.
TEST(Schedule, DaysPastTheEnd) {
    const auto friday = Weekly({5});
    EXPECT_TRUE(ScheduleHelper::IsInProgress(friday, At("09/03/2025 23:59:59"), 2));  // Sunday
    EXPECT_FALSE(ScheduleHelper::IsInProgress(friday, At("10/03/2025 00:00:00"), 2));
}

}  // namespace
