#include "app/TimeFormatHelper.h"

#include <ctime>

#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "engine/core/Milliseconds.h"

namespace {

std::string TwoDigits(int64_t number) {
    return (number < 10 ? "0" : "") + std::to_string(number);
}

// A text like "3m ago" stands still on the screen, so it counts no seconds.
std::string AgoOrJustNow(int64_t spanMs, const LocalisationRepository& localisation, int numTimeUnits) {
    if (spanMs < MinuteMS) return localisation.GetTranslation(TimeFormatHelper::TimeFormatJustNow);
    if (spanMs < HourMS) numTimeUnits = 1;
    return localisation.GetFormattedTranslation(
        TimeFormatHelper::TimeFormatAgo, TimeFormatHelper::FormatTimeSpanText(spanMs, localisation, numTimeUnits));
}

}  // namespace

std::string TimeFormatHelper::FormatTimeSpanText(int64_t spanMs, const LocalisationRepository& localisation,
                                                 int numTimeUnits) {
    spanMs = std::max<int64_t>(0, spanMs);
    const int64_t days = spanMs / DayMS;
    const std::pair<int64_t, const char*> units[] = {{days / 365, TimeFormatYear},
                                                     {days % 365 / 30, TimeFormatMonth},
                                                     {days % 365 % 30, TimeFormatDay},
                                                     {spanMs / HourMS % 24, TimeFormatHour},
                                                     {spanMs / MinuteMS % 60, TimeFormatMinute}};
    std::string text;
    int shown = 0;
    const auto write = [&](const std::string& number, const char* unit) {
        if (!text.empty()) text += ' ';
        text += number + localisation.GetTranslation(unit);
    };
    for (const auto& [value, unit] : units) {
        if (value > 0 && shown < numTimeUnits) write(std::to_string(value), unit);
        shown += !text.empty();
    }
    if (shown < numTimeUnits) write(TwoDigits(spanMs / SecondMS % 60), TimeFormatSeconds);
    return text;
}

std::string TimeFormatHelper::FormatTimeSpanText(int64_t endTimeMS, const LocalisationRepository& localisation,
                                                 const ClockTime& clock, int numTimeUnits) {
    return FormatTimeSpanText(endTimeMS - clock.GetCurrentTimeLongMs(), localisation, numTimeUnits);
}

std::string TimeFormatHelper::FormatRemainingTime(int64_t endTime, const ServerTime& serverTime,
                                                  const LocalisationRepository& localisation, int numTimeUnits) {
    const int64_t spanMs = endTime - serverTime.NowMs();
    if (spanMs < 0) return "0" + localisation.GetTranslation(TimeFormatSeconds);
    return FormatTimeSpanText(spanMs, localisation, numTimeUnits);
}

std::string TimeFormatHelper::TimeAgo(int64_t startTime, const ServerTime& serverTime,
                                      const LocalisationRepository& localisation, int numTimeUnits) {
    return AgoOrJustNow(serverTime.NowMs() - startTime, localisation, numTimeUnits);
}
std::string TimeFormatHelper::TimeUntil(int64_t startTime, const ServerTime& serverTime,
                                        const LocalisationRepository& localisation, int numTimeUnits) {
    return AgoOrJustNow(startTime - serverTime.NowMs(), localisation, numTimeUnits);
}

std::string TimeFormatHelper::ConvertTimeToCountDownFormat(int64_t endTimeMS, const ClockTime& clock) {
    const int64_t left = std::max<int64_t>(0, endTimeMS - clock.GetCurrentTimeLongMs());
    return TwoDigits(left / HourMS % 24) + ":" + TwoDigits(left / MinuteMS % 60) + ":" +
           TwoDigits(left / SecondMS % 60);
}

std::string TimeFormatHelper::FormatTimeSpanTextMinutes(int minutes, const LocalisationRepository& localisation) {
    return std::to_string(minutes) + localisation.GetTranslation(TimeFormatMinute);
}

std::string TimeFormatHelper::FormatTimeSpanAsClock(int64_t spanMs) {
    if (spanMs < MinuteMS) return std::to_string(spanMs / SecondMS % 60);
    return std::to_string(spanMs / HourMS) + ":" + TwoDigits(spanMs / MinuteMS % 60);
}

std::string TimeFormatHelper::FormatTimeMSAsClock(int64_t timeMS, const LocalisationRepository* localisation) {
    const int64_t seconds = std::max<int64_t>(0, (timeMS + SecondMS - 1) / SecondMS);
    if (localisation && seconds <= 59) return std::to_string(seconds);
    const int64_t minutes = seconds / 60;
    if (minutes >= 60) return std::to_string(minutes / 60) + ":" + TwoDigits(minutes % 60);
    return std::to_string(minutes) + ":" + TwoDigits(seconds % 60);
}

std::string TimeFormatHelper::FormatDate(int64_t unixMs, const std::string& formatId,
                                         const LocalisationRepository& localisation) {
    const std::time_t seconds = unixMs / 1000;
    std::tm local{};
    tzset();  // the player may have travelled since the game has started
    localtime_r(&seconds, &local);
    const DateTime shown = DateUtils::UnixMsToDateTime(unixMs).AddMs(int64_t{local.tm_gmtoff} * 1000);
    return DateUtils::Format(shown, localisation.GetTranslation(formatId), localisation.GetTranslation("Date_Months"));
}
std::string TimeFormatHelper::ShowDate(int64_t unixMs, const LocalisationRepository& localisation) {
    return FormatDate(unixMs, "Date_Short", localisation);
}
