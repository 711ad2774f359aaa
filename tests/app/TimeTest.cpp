#include <gtest/gtest.h>

#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "app/TimeFormatHelper.h"
#include "engine/device/Resources.h"
#include "engine/device/Time.h"

namespace {

constexpr int64_t kSecond = 1000, kMinute = 60 * kSecond, kHour = 60 * kMinute, kDay = 24 * kHour;

class TimeTest : public testing::Test {
protected:
    TimeTest() {
        Time::SetDeviceClock([this] { return deviceMs; });
    }
    ~TimeTest() override { Time::SetDeviceClock({}); }

    static Language Texts(Language language) {
        Resources::SetFolder(ASSETS_FOLDER);
        return language;
    }

    int64_t deviceMs = 1'000'000 * kSecond;
    ServerTime serverTime;
    LocalisationRepository localisation{Texts(Language::English)};
};

TEST_F(TimeTest, DatesAreThoseOfWhereThePlayerIs) {
    constexpr int64_t kLateOnNewYearsEve = 1'798'761'000'000;  // 23:50 in London
    const auto shown = [&](const char* zone) {
        setenv("TZ", zone, 1);  // they travel with the game open
        return TimeFormatHelper::ShowDate(kLateOnNewYearsEve, localisation) + ", " +
               TimeFormatHelper::FormatDate(kLateOnNewYearsEve, "Tribe_Chat_MessageTimeOnlyFormat", localisation);
    };
    EXPECT_EQ(shown("JST-9"), "1 Jan 2027, 08:50");
    EXPECT_EQ(shown("UTC0"), "31 Dec 2026, 23:50");
    unsetenv("TZ");
    tzset();
}

TEST_F(TimeTest, OnlyAShorterRoundTripCorrectsTheClock) {
    serverTime.SetCurrentTime(deviceMs + 500, 120);
    EXPECT_EQ(serverTime.NowMs(), deviceMs + 500);
    serverTime.SetCurrentTime(deviceMs + 300, 80);
    serverTime.SetCurrentTime(deviceMs + 900, 80);
    EXPECT_EQ(serverTime.NowMs(), deviceMs + 300);
    const DateTime device = DateUtils::UnixMsToDateTime(deviceMs);
    EXPECT_EQ(serverTime.LocalToServerTime(device), serverTime.Now());
    EXPECT_EQ(serverTime.ServerToLocalTime(serverTime.NowMs()), device);
    serverTime.AddDebugMinutes(60 * 24 * 30);
    EXPECT_EQ(serverTime.NowMs(), deviceMs + 300 + 30 * kDay);
}

TEST_F(TimeTest, AClockThatIsSetWhileTheGameRunsIsCorrectedByTheNextAnswer) {
    serverTime.SetCurrentTime(deviceMs, 50);
    const int64_t serverMs = deviceMs;
    for (const int64_t change : {kDay, -3 * kDay, kHour}) {
        deviceMs += change;
        serverTime.SetCurrentTime(serverMs, 400);
        EXPECT_EQ(serverTime.NowMs(), serverMs);
    }
}

TEST_F(TimeTest, ADayEndsWithItsLastSecond) {
    deviceMs = DateUtils::DateTimeToUnixMs(DateTime(CalendarTime{2024, 2, 29, 23, 59, 59})) + 999;
    const int64_t start = ServerTimeExtensions::GetStartOfDayMS(serverTime);
    EXPECT_EQ(deviceMs - start, kDay - 1);
    EXPECT_EQ(ServerTimeExtensions::GetEndOfTodayMS(serverTime), start + kDay - kSecond);
    EXPECT_EQ(ServerTimeExtensions::HoursLeftOfToday(serverTime), 1);
    deviceMs += 1;
    EXPECT_EQ(ServerTimeExtensions::GetStartOfDayMS(serverTime), start + kDay);
    EXPECT_EQ(ServerTimeExtensions::HoursLeftOfToday(serverTime), 24);
    serverTime.SetCurrentTime(deviceMs - 1, 9);  // the phone is ahead
    EXPECT_EQ(ServerTimeExtensions::GetEndOfTodayMS(serverTime), start + kDay - kSecond);
}

TEST_F(TimeTest, SpansAreShownInTheirLargestUnits) {
    const struct {
        int64_t ms;
        int units;
        const char* text;
    } cases[] = {
        {kDay + 3 * kHour + 20 * kMinute, 2, "1d 3h"},
        {kDay + 20 * kMinute, 2, "1d"},
        {kDay + 20 * kMinute, 3, "1d 20m"},
        {kHour + 5 * kSecond, 2, "1h"},
        {2 * kMinute, 2, "2m 00s"},
        {45 * kSecond, 2, "45s"},
        {0, 2, "00s"},
        {-5 * kSecond, 2, "00s"},
        {400 * kDay, 2, "1y 1mo"},
        {400 * kDay, 3, "1y 1mo 5d"},
        {364 * kDay, 2, "12mo 4d"},
        {kDay - 1, 4, "23h 59m 59s"},  // a day only when it is over
    };
    for (const auto& one : cases) {
        EXPECT_EQ(TimeFormatHelper::FormatTimeSpanText(one.ms, localisation, one.units), one.text) << one.ms;
    }
}

TEST_F(TimeTest, MomentsBeforeAndAfterNow) {
    const auto remaining = [&](int64_t ms) {
        return TimeFormatHelper::FormatRemainingTime(deviceMs + ms, serverTime, localisation);
    };
    EXPECT_EQ(remaining(90 * kSecond), "1m 30s");
    EXPECT_EQ(remaining(0), "00s");
    EXPECT_EQ(remaining(-kHour), "0s");
    const auto ago = [&](int64_t ms) { return TimeFormatHelper::TimeAgo(deviceMs - ms, serverTime, localisation, 1); };
    EXPECT_EQ(ago(59 * kSecond), "just now");
    EXPECT_EQ(ago(60 * kSecond), "1m ago");
    EXPECT_EQ(ago(2 * kHour + 50 * kMinute), "2h ago");
    EXPECT_EQ(TimeFormatHelper::TimeAgo(deviceMs - 65 * kSecond, serverTime, localisation), "1m ago");
    EXPECT_EQ(ago(-kDay), "just now") << "the device's clock was ahead";
    EXPECT_EQ(TimeFormatHelper::ConvertTimeToCountDownFormat(kDay + 3 * kHour + 61 * kSecond, SimulatedTime()),
              "03:01:01");
}

TEST_F(TimeTest, ClocksRoundUp) {
    const struct {
        int64_t ms;
        const char *withTexts, *without;
    } cases[] = {{61 * kSecond, "1:01", "1:01"},
                 {kHour, "1:00", "1:00"},
                 {59 * kSecond, "59", "0:59"},
                 {59 * kSecond + 1, "1:00", "1:00"},
                 {27 * kHour + 5 * kMinute, "27:05", "27:05"}};
    for (const auto& one : cases) {
        EXPECT_EQ(TimeFormatHelper::FormatTimeMSAsClock(one.ms, &localisation), one.withTexts) << one.ms;
        EXPECT_EQ(TimeFormatHelper::FormatTimeMSAsClock(one.ms, nullptr), one.without) << one.ms;
    }
}

TEST_F(TimeTest, DatesInTheFormOfTheLanguage) {
    const int64_t ms = DateUtils::DateTimeToUnixMs(DateTime(CalendarTime{2026, 3, 7, 9, 5, 0}));
    EXPECT_EQ(TimeFormatHelper::ShowDate(ms, localisation), "7 Mar 2026");
    EXPECT_EQ(TimeFormatHelper::ShowDate(ms, LocalisationRepository(Language::German)), "7. März 2026");
    EXPECT_EQ(DateUtils::Format(DateUtils::UnixMsToDateTime(ms), "dd.MM.yy, HH:mm"), "07.03.26, 09:05");
    EXPECT_EQ(DateUtils::UnixMsToDateTime(std::numeric_limits<int64_t>::max()).Calendar().year, 9999);
    EXPECT_EQ(DateUtils::UnixMsToDateTime(-1).Calendar().year, 1969);
}

TEST_F(TimeTest, TextsThatDependOnAnAmount) {
    const auto text = [&](int64_t amount) {
        return localisation.GetQuantityDependentTranslation("SocialGift_SentYouACard", amount);
    };
    EXPECT_EQ(text(1), "Sent you {0} card");
    EXPECT_EQ(text(2), "Sent you {0} cards");
    EXPECT_EQ(localisation.GetTranslation("SocialGift_SentYouACard"), text(0));
    EXPECT_EQ(localisation.GetQuantityDependentTranslation("Standard_All", 1), LocalisationRepository::INVALID);
}

}  // namespace
