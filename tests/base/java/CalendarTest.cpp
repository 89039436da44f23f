// Dates in zones with a fixed offset, and their texts.
#include <gtest/gtest.h>

#include "base/java/native/JavaPlugin.h"
#include "base/java/util/JCalendar.h"
#include "base/java/util/JLocale.h"

namespace tarnwick::java::util {
namespace {

// Takes the month from 1, while Set counts from 0. Clear comes first because Set leaves seconds
// and milliseconds alone, and they would keep what the new calendar started with.
JCalendar At(int32_t year, int32_t month, int32_t day, int32_t hour = 0, int32_t minute = 0) {
    JCalendar calendar(New<JTimeZone>(u"Asia/Tokyo"));
    calendar.Clear();
    calendar.Set(year, month - 1, day, hour, minute);
    return calendar;
}

TEST(JCalendarTest, ReadsFieldsInItsZone) {
    JCalendar calendar(New<JTimeZone>(u"Asia/Tokyo"));
    calendar.SetTimeInMillis(0);
    EXPECT_EQ(calendar.GetString(u"[YYYY]-[MM]-[DD] [HH] [w]"), u"1970-01-01 09 Thu.");
    EXPECT_EQ(calendar.Get(JCalendar::MONTH), JCalendar::JANUARY);
    EXPECT_EQ(calendar.Get(JCalendar::DAY_OF_WEEK), JCalendar::THURSDAY);
    // One millisecond before midnight in Tokyo, which is nine hours ahead of UTC. Negative times
    // must round down to the day before.
    calendar.SetTimeInMillis(-1 - 9 * 3'600'000);
    EXPECT_EQ(calendar.GetString(u"[YYYY]-[MM]-[DD] [HH]:[mm]:[ss].[ms]"), u"1969-12-31 23:59:59.999");
    EXPECT_THROW(calendar.Get(3), NotSupportedException);

    calendar.SetTimeZone(New<JTimeZone>(u"America/New_York"));
    calendar.Set(2024, JCalendar::JULY, 1, 12, 0);
    // Whole hours since 1970, modulo 24, give the hour in UTC. Noon at the fixed -5 hours is 17;
    // summer time would make it 16.
    EXPECT_EQ(calendar.GetTimeInMillis() / 3'600'000 % 24, 17);  // no daylight saving
}

TEST(JCalendarTest, SettingCarriesIntoLargerFieldsAndClampsTheDay) {
    // Months count from 0, so 1 is February and 31 January is cut to the 29th or 28th. Month 12 is
    // the next January, -1 the last December. Date 0 is the day before the 1st, and date 41 in
    // January is 41 - 31 = 10 February. HOUR keeps the half of the day, so 0 in the afternoon is
    // 12 o'clock, while AM_PM 0 turns 15 into 3. Weeks begin on Sunday: Tuesday the 5th goes back
    // to the 3rd.
    const struct {
        JCalendar start;
        int32_t field, value;
        String result;
    } cases[] = {
        {At(2024, 1, 31), JCalendar::MONTH, 1, u"2024/2/29 0"},
        {At(2023, 1, 31), JCalendar::MONTH, 1, u"2023/2/28 0"},
        {At(2023, 5, 31), JCalendar::MONTH, 12, u"2024/1/31 0"},
        {At(2023, 5, 31), JCalendar::MONTH, -1, u"2022/12/31 0"},
        {At(2024, 3, 15), JCalendar::DATE, 0, u"2024/2/29 0"},
        {At(2024, 2, 29), JCalendar::YEAR, 2023, u"2023/2/28 0"},
        {At(2024, 2, 29, 15), JCalendar::HOUR, 0, u"2024/2/29 12"},
        {At(2024, 2, 29, 15), JCalendar::AM_PM, 0, u"2024/2/29 3"},
        {At(2024, 2, 29, 15), JCalendar::HOUR_OF_DAY, 24, u"2024/3/1 0"},
        {At(2024, 2, 10), JCalendar::DAY_OF_YEAR, 1, u"2024/1/1 0"},
        {At(2024, 1, 1), JCalendar::DATE, 41, u"2024/2/10 0"},
        {At(2024, 3, 5), JCalendar::DAY_OF_WEEK, JCalendar::SUNDAY, u"2024/3/3 0"},
    };
    for (const auto& c : cases) {
        JCalendar calendar = c.start;
        calendar.Set(c.field, c.value);
        EXPECT_EQ(calendar.GetString(u"[YYYY]/[M]/[D] [H]"), c.result) << c.result.ToUtf8();
    }
}

// The new date has to be worked out and checked before it is stored, or a refused change would
// leave the calendar half altered.
TEST(JCalendarTest, AnImpossibleDateChangesNothing) {
    JCalendar calendar = At(9999, 12, 31);
    const int64_t before = calendar.GetTimeInMillis();
    EXPECT_THROW(calendar.Add(JCalendar::DATE, 2), ArgumentOutOfRangeException);
    EXPECT_THROW(calendar.Set(JCalendar::YEAR, 0), ArgumentOutOfRangeException);
    EXPECT_THROW(calendar.Set(JCalendar::YEAR, INT32_MAX), ArgumentOutOfRangeException);
    EXPECT_THROW(calendar.Set(3, 1), NotSupportedException);
    EXPECT_EQ(calendar.GetTimeInMillis(), before);
}

TEST(JCalendarTest, FillsInTags) {
    JCalendar calendar = At(2024, 3, 5, 7, 8);
    calendar.Set(JCalendar::SECOND, 9);
    calendar.Set(JCalendar::MILLISECOND, 10);
    EXPECT_EQ(calendar.GetString(u"[YYYY]/[MM]/[DD] [HH]:[mm]:[ss].[ms] [w][wj]"),
              u"2024/03/05 07:08:09.010 Tue.火");
    // An unknown tag stays in the text as it is.
    EXPECT_EQ(calendar.GetString(u"[YY] [tz] [x]"), u"24 Asia/Tokyo [x]");
    // The twelve-hour clock runs from 0 to 11, so half past noon is 0PM.
    EXPECT_EQ(At(2024, 3, 5, 12, 30).GetString(u"[h][ap]"), u"0PM");
    EXPECT_EQ(At(2024, 3, 5, 0, 30).GetString(u"[hh]"), u"00");
}

// SetTime keeps the caller's date itself, so a later Set writes through to it. GetTime hands out a
// different object of equal value: the first comparison is by identity, Equal by value.
TEST(JCalendarTest, ChangesTheDateItWasGiven) {
    const auto date = New<JDate>(0);
    JCalendar calendar(New<JTimeZone>(u"UTC"));
    calendar.SetTime(date);
    calendar.Set(JCalendar::YEAR, 2000);
    EXPECT_EQ(date->GetTime(), 946'684'800'000);
    EXPECT_NE(calendar.GetTime(), date);
    EXPECT_TRUE(Equal(calendar.GetTime(), date));
    using namespace std::chrono;
    EXPECT_EQ(date->GetDateTime(), sys_days(2000y / January / 1));
    // Days before 1970 count backwards: one day is 86,400,000 milliseconds.
    EXPECT_EQ(JDate(sys_days(1969y / December / 31)).GetTime(), -86'400'000);
}

TEST(JTimeZoneTest, OnlyAnIdentifierIsNeeded) {
    // An unknown zone is no error: it keeps its name and counts as UTC. Null gives no zone, and an
    // empty name throws.
    EXPECT_EQ(JTimeZone::GetTimeZone(u"Asia/Nowhere")->UtcOffset(), 0);
    EXPECT_EQ(JTimeZone::GetTimeZone(u"Asia/Nowhere")->GetID(), u"Asia/Nowhere");
    EXPECT_FALSE(JTimeZone::GetTimeZone(nullptr));
    EXPECT_THROW(JTimeZone(u""), ArgumentException);
}

TEST(JLocaleTest, NamesAndEquality) {
    EXPECT_EQ(JLocale::TAIWAN.ToString(), u"zh-TW");
    EXPECT_EQ(JLocale::ENGLISH.ToString(), u"en");
    EXPECT_EQ(JLocale::CHINA, JLocale::PRC);
    // One names a country and the other just a language.
    EXPECT_NE(JLocale::JAPAN, JLocale::JAPANESE);
}

}  // namespace
}  // namespace tarnwick::java::util
