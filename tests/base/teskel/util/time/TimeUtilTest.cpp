/*
 * Checks how spans of time in milliseconds are written as text, and how times and dates carry over
 * when a part is out of its range. Two tests change static settings, the language and the time
 * zone, and set them back at their end.
 */
#include "base/teskel/util/time/TimeUtil.h"

#include <gtest/gtest.h>

#include "base/common/cfg/Config.h"

namespace tarnwick::velto::teskel::util {
namespace {

using common::cfg::Config;

constexpr int64_t kSecond = 1000, kMinute = 60 * kSecond, kHour = 60 * kMinute, kDay = 24 * kHour;

// The text names at most the two largest units, and a zero in the second is left out rather than
// replaced by the next unit: 1 hour and 3 seconds is just 1時間. A negative span reads as zero.
TEST(TimeUtilTest, DurationsAsTexts) {
    const struct {
        int64_t Time;
        String Text, Digital;
    } cases[] = {
        {0, u"0秒", u"00:00:00"},
        {-kHour, u"0秒", u"00:00:00"},
        {kHour + 2 * kMinute + 3 * kSecond, u"1時間と2分", u"01:02:03"},
        {kHour + 3 * kSecond, u"1時間", u"01:00:03"},
        {kDay + kHour + kMinute + kSecond, u"1日と1時間", u"1d 01:01:01"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(TimeUtil::GetTimeText(c.Time), c.Text);
        EXPECT_EQ(TimeUtil::GetTimeText(c.Time, true), c.Digital);
    }
    // Without the first switch, leading units that are zero are dropped, down to bare seconds;
    // with it, the hours are always there.
    EXPECT_EQ(TimeUtil::GetTimeDigital(65 * kSecond, false, false), u"1:05");
    EXPECT_EQ(TimeUtil::GetTimeDigital(5 * kSecond, false, false), u"05");
    EXPECT_EQ(TimeUtil::GetTimeDigital(5 * kSecond, true, false), u"0:00:05");
}

// What is left below the last shown unit counts as one more of it: 1:30:20 in two units gives 31
// minutes. The carry goes on into the hours, so 1:59:30 gives 2時間, but 23:59:30 stays at 24時間 and
// does not become a day. With Fig, zero units are kept and padded with the fill character.
TEST(TimeUtilTest, UnitsAreRoundedUp) {
    const struct {
        int64_t Time;
        bool UseDay;
        int32_t UnitMax;
        bool Fig;
        String Text;
    } cases[] = {
        {0, true, 2, false, u"0秒"},
        {kHour + 30 * kMinute + 20 * kSecond, true, 2, false, u"1時間31分"},
        {kHour + 59 * kMinute + 30 * kSecond, true, 2, false, u"2時間"},
        {5 * kHour + 3 * kSecond, true, 2, false, u"5時間1分"},
        {23 * kHour + 59 * kMinute + 30 * kSecond, true, 2, false, u"24時間"},
        {kHour + kSecond, true, 1, false, u"2時間"},
        {25 * kHour, false, 2, false, u"25時間"},
        {kHour + 5 * kSecond, true, 4, true, u"1時間00分05秒"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(TimeUtil::GetTimeTextUnit(c.Time, c.UseDay, c.UnitMax, c.Fig, u'0'), c.Text);
    // In this language the minutes are padded with the fill even though Fig is off.
    Config::LANGUAGE = 1;
    EXPECT_EQ(TimeUtil::GetTimeTextUnit(kHour + kMinute, true, 2, false, u' '), u"1時間 1分");
    Config::LANGUAGE = -1;
}

// Setting 25 hours on a time of 1 day and 1 hour replaces the hour and carries: 1 day and 25 hours
// are 2 days and 1 hour. The smaller parts stay.
TEST(TimeElementsTest, PartsCarryOn) {
    TimeElements time(kDay + kHour + kMinute + kSecond + 1);
    time.SetHour(25);
    EXPECT_EQ(time.Days(), 2);
    EXPECT_EQ(time.Hour(), 1);
    EXPECT_EQ(time.Minute(), 1);
    EXPECT_EQ(time.Second(), 1);
    EXPECT_EQ(time.Milisecond(), 1);
}

// February 2024 has 29 days, so the 30th is Friday, March 1; Sunday counts as 0. Setting Sunday
// then moves ahead to March 3 and not back into February.
TEST(CalendarTest, PartsCarryOn) {
    Calendar date(2024, 2, 30, 12);
    EXPECT_EQ(date.Month(), 3);
    EXPECT_EQ(date.Day(), 1);
    EXPECT_EQ(date.DeyOfWeek(), 5);
    date.SetDeyOfWeek(5);
    EXPECT_EQ(date.Day(), 1);
    date.SetDeyOfWeek(0);
    EXPECT_EQ(date.Day(), 3);
    EXPECT_EQ(TimeUtil::GetCalendar(date.GetTime()).Hour(), 12);

    // The number of milliseconds for a date depends on the zone, so it is fixed to UTC for this
    // one check.
    TimeUtil::SetTimeZone(New<java::util::JTimeZone>(u"UTC"));
    EXPECT_EQ(Calendar(1970, 1, 2).GetTime(), kDay);
    TimeUtil::SetTimeZone(nullptr);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::util
