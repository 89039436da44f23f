/*
 * Reads and changes single fields of a date by shifting its instant by the zone's offset to local
 * milliseconds and splitting these into a day and the time within it. Get derives a field anew
 * from them at each call. Set moves the date by the difference between the wanted value and Get's,
 * in calendar months for YEAR and MONTH and in fixed lengths for the rest, then shifts back to UTC
 * to store it. The longer forms of Set and GetString are built on these two.
 */
#include "base/java/util/JCalendar.h"

#include <chrono>

#include "base/teskel/util/text/StringUtil.h"

namespace tarnwick::java::util {
namespace {

using namespace std::chrono;
using velto::teskel::util::StringUtil;

constexpr int64_t kSecond = 1000;
constexpr int64_t kMinute = 60 * kSecond;
constexpr int64_t kHour = 60 * kMinute;
constexpr int64_t kDay = 24 * kHour;

// The fields that are a whole number of milliseconds long; those below a day also start again with each day.
struct FieldRule {
    int32_t field;
    int64_t length;
    // It is 0 for the three day fields: Get answers them in cases of their own, so it never
    // divides by this 0.
    int64_t count;  // how many there are before the field starts again
};
constexpr FieldRule kFieldRules[] = {
    {JCalendar::DATE, kDay, 0},           {JCalendar::DAY_OF_YEAR, kDay, 0},
    {JCalendar::DAY_OF_WEEK, kDay, 0},    {JCalendar::AM_PM, 12 * kHour, 2},
    {JCalendar::HOUR, kHour, 12},         {JCalendar::HOUR_OF_DAY, kHour, 24},
    {JCalendar::MINUTE, kMinute, 60},     {JCalendar::SECOND, kSecond, 60},
    {JCalendar::MILLISECOND, 1, kSecond},
};

const FieldRule& RuleOf(int32_t field) {
    for (const FieldRule& rule : kFieldRules)
        if (rule.field == field) return rule;
    // Set calls Get before it changes anything, so an unknown field leaves the date as it was.
    throw NotSupportedException(u"calendar field " + String::Of(field));
}

sys_days DayOf(int64_t localMillis) {
    // Rounds down before 1970, too: -1 belongs to 1969-12-31. The time within a day is therefore
    // never negative.
    return floor<days>(sys_time<milliseconds>(milliseconds(localMillis)));
}

int64_t MillisOf(sys_days day) {
    return milliseconds(day.time_since_epoch()).count();
}

int64_t AddMonths(int64_t localMillis, int64_t count) {
    const sys_days day = DayOf(localMillis);
    const year_month_day date = day;
    // Months counted from year 0, so that January of year 1 is 12. One month after 31 January 2023
    // is 24277: year 2023, month 2. That month's last day, the 28th, comes before the 31st and is
    // taken; the time of day is kept.
    const int64_t total = int64_t{int{date.year()}} * 12 + unsigned{date.month()} - 1 + count;
    if (total < 12 || total >= 10000 * 12)
        throw ArgumentOutOfRangeException(u"a date outside the years 1 to 9999");
    const year_month target =
        year(static_cast<int>(total / 12)) / month(static_cast<unsigned>(total % 12 + 1));
    const year_month_day last = target / std::chrono::last;
    return localMillis - MillisOf(day) + MillisOf(std::min(target / date.day(), last));
}

}  // namespace

int32_t JCalendar::Get(int32_t field) const {
    const int64_t local = LocalMillis();
    const sys_days day = DayOf(local);
    const year_month_day date = day;
    switch (field) {
        case YEAR:
            return int{date.year()};
        case MONTH:
            return static_cast<int32_t>(unsigned{date.month()}) - 1;
        case DATE:
            return static_cast<int32_t>(unsigned{date.day()});
        case DAY_OF_YEAR:
            return (day - sys_days(date.year() / 1 / 1)).count() + 1;
        case DAY_OF_WEEK:
            return static_cast<int32_t>(weekday(day).c_encoding()) + 1;
        default:
            const FieldRule& rule = RuleOf(field);
            // At 15:30, 55800000 ms into the day, HOUR is 15 % 12 = 3, AM_PM is 1 and MINUTE is
            // 930 % 60 = 30.
            return static_cast<int32_t>((local - MillisOf(day)) / rule.length % rule.count);
    }
}

void JCalendar::Set(int32_t field, int32_t value) {
    // Working with the difference is what lets values carry over: MINUTE set to 75 at 10:20 adds
    // 55 minutes and gives 11:15.
    const int64_t change = int64_t{value} - Get(field);
    int64_t local = LocalMillis();
    if (field == YEAR || field == MONTH) {
        local = AddMonths(local, field == YEAR ? 12 * change : change);
    } else {
        local += change * RuleOf(field).length;
    }
    // A new JDate checks the result first, so that an impossible one leaves `date_` as it was.
    date_->SetTime(JDate(local - timezone_->UtcOffset()).GetTime());
}

// The day must come last, when its month is in place: on 10 February 2023, setting day 31 first
// would already lead to 3 March. Each step is stored at once, so an error in a later one leaves
// the earlier ones done.
void JCalendar::Set(int32_t year, int32_t month, int32_t date) {
    Set(YEAR, year);
    Set(MONTH, month);
    Set(DATE, date);
}

// Seconds and milliseconds keep their old values; after Clear they are 0.
void JCalendar::Set(int32_t year, int32_t month, int32_t date, int32_t hourOfDay, int32_t minute) {
    Set(year, month, date);
    Set(HOUR_OF_DAY, hourOfDay);
    Set(MINUTE, minute);
}

void JCalendar::Set(int32_t year, int32_t month, int32_t date, int32_t hourOfDay, int32_t minute,
                    int32_t second) {
    Set(year, month, date, hourOfDay, minute);
    Set(SECOND, second);
}

void JCalendar::Clear() {
    // Local time 0 is this far from UTC: nine hours ahead means -32400000.
    date_->SetTime(-timezone_->UtcOffset());
}

String JCalendar::GetString(const String& format) const {
    static constexpr std::u16string_view kWeekdays[] = {u"Sun.", u"Mon.", u"Tue.", u"Wed.",
                                                        u"Thu.", u"Fri.", u"Sat."};
    static constexpr std::u16string_view kDays = u"日月火水木金土";
    const auto number = [this](int32_t field, int32_t width) {
        return StringUtil::Format(Get(field), width, u'0');
    };
    const int32_t month = Get(MONTH) + 1;
    const auto weekday = static_cast<size_t>(Get(DAY_OF_WEEK) - SUNDAY);
    const String& zone = timezone_->GetID();

    const std::pair<String, String> tags[] = {
        {u"[YYYY]", number(YEAR, 4)},
        {u"[YY]", StringUtil::Format(Get(YEAR) % 100, 2, u'0')},
        {u"[MM]", StringUtil::Format(month, 2, u'0')},
        {u"[M]", String::Of(month)},
        {u"[DD]", number(DATE, 2)},
        {u"[D]", number(DATE, 1)},
        {u"[HH]", number(HOUR_OF_DAY, 2)},
        {u"[H]", number(HOUR_OF_DAY, 1)},
        {u"[hh]", number(HOUR, 2)},
        {u"[h]", number(HOUR, 1)},
        {u"[ap]", Get(AM_PM) == AM ? u"AM" : u"PM"},
        {u"[mm]", number(MINUTE, 2)},
        {u"[m]", number(MINUTE, 1)},
        {u"[ss]", number(SECOND, 2)},
        {u"[s]", number(SECOND, 1)},
        {u"[ms]", number(MILLISECOND, 3)},
        {u"[w]", String(kWeekdays[weekday])},
        {u"[wj]", String::Of(kDays[weekday])},
        {u"[we]", String(kWeekdays[weekday])},
        {u"[tz]", zone},
        {u"[tzs]", zone},
        {u"[tzd]", zone},
        {u"[date]", String::Of(GetTimeInMillis())},
    };
    // The brackets are part of each tag, so "[M]" doesn't match inside "[MM]". Tags are replaced
    // one after the other, each in the result of those before.
    String text = format;
    for (const auto& [tag, value] : tags)
        text = StringUtil::Replace(text, tag, value);
    return text;
}

}  // namespace tarnwick::java::util
