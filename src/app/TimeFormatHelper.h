// Durations and moments as the player reads them: "2d 5h", "3m ago", "1:05". Times are Unix milliseconds.
//
//     label->SetText(TimeFormatHelper::FormatRemainingTime(endTimeMs, *context.serverTime, *context.localisation));
#pragma once

#include <cstdint>
#include <string>

class ClockTime;
class LocalisationRepository;
class ServerTime;

namespace TimeFormatHelper {

constexpr const char *TimeFormatAgo = "TimeFormatAgo", *TimeFormatHour = "TimeFormatHour",
                     *TimeFormatYear = "TimeFormatYear", *TimeFormatMonth = "TimeFormatMonth",
                     *TimeFormatMinute = "TimeFormatMinute", *TimeFormatDay = "TimeFormatDay",
                     *TimeFormatSeconds = "TimeFormatSeconds", *TimeFormatJustNow = "TimeFormatJustNow";
constexpr int DefaultNumTimeUnitsToShow = 2;

// The largest unit that is there and those after it. One that is 0 takes its place without being shown: a day and 20
// minutes in two units are "1d".
std::string FormatTimeSpanText(int64_t spanMs, const LocalisationRepository& localisation,
                               int numTimeUnits = DefaultNumTimeUnitsToShow);
std::string FormatTimeSpanText(int64_t endTimeMS, const LocalisationRepository& localisation, const ClockTime& clock,
                               int numTimeUnits = DefaultNumTimeUnitsToShow);
std::string FormatRemainingTime(int64_t endTime, const ServerTime& serverTime,
                                const LocalisationRepository& localisation,
                                int numTimeUnits = DefaultNumTimeUnitsToShow);  // never below 0
std::string TimeAgo(int64_t startTime, const ServerTime& serverTime, const LocalisationRepository& localisation,
                    int numTimeUnits = DefaultNumTimeUnitsToShow);
std::string TimeUntil(int64_t startTime, const ServerTime& serverTime, const LocalisationRepository& localisation,
                      int numTimeUnits = DefaultNumTimeUnitsToShow);

std::string ConvertTimeToCountDownFormat(int64_t endTimeMS, const ClockTime& clock);  // "03:20:05", without days
std::string FormatTimeSpanTextMinutes(int minutes, const LocalisationRepository& localisation);
std::string FormatTimeSpanAsClock(int64_t spanMs);  // "27:05" hours and minutes; below a minute its seconds
// "1:05": hours and minutes, or minutes and seconds below an hour. With texts the last minute is only its seconds.
std::string FormatTimeMSAsClock(int64_t timeMS, const LocalisationRepository* localisation);
// By the clock where the player is, in the form that the text `formatId` gives, such as "d MMM, HH:mm"
// (DateUtils::Format).
std::string FormatDate(int64_t unixMs, const std::string& formatId, const LocalisationRepository& localisation);
std::string ShowDate(int64_t unixMs, const LocalisationRepository& localisation);

}  // namespace TimeFormatHelper
