// When configured things run: events, shop bundles, board backgrounds. A schedule is a fixed period between two dates,
// or lists weekdays (Monday is 1), perhaps only those of every second or third week.
//
// All times are milliseconds of the server's clock, and days are those of UTC. No schedule: 0 or false. A run is what
// lies between two days that are not listed; it may cross the end of a week.
#pragma once

#include <cstdint>
#include <stdexcept>
#include <string_view>

#include "codec/Message.h"
#include "schema/forward/schedule.h"

struct DateError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

namespace ScheduleHelper {

// The days past the end keep a tournament open for its leaderboard.
bool IsInProgress(const Shared<Schedule>& schedule, int64_t nowMs, int activeDaysPastScheduleEnd = 0);
int64_t GetStartTime(const Shared<Schedule>& schedule, int64_t nowMs);  // of this run, or of the latest
int64_t GetEndTime(const Shared<Schedule>& schedule, int64_t nowMs, int activeDaysPastScheduleEnd = 0);
// Of this run, or of the next. 0: there is none.
int64_t GetStartTimeIncSkippedWeeks(const Shared<Schedule>& schedule, int64_t nowMs);
bool IsScheduleActive(const Shared<Schedule>& schedule);  // whether it can ever run
// A pause, both ends included; none when one of them is missing. The operations above do not heed it: an event may also
// pause for another one.
bool IsDuringOffTime(std::string_view offStartTime, std::string_view offEndTime, int64_t nowMs);

int64_t ParseDate(std::string_view text);  // "31/12/2030 23:59:59"; throws DateError

}  // namespace ScheduleHelper
