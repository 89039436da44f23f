/*
 * Converts between milliseconds and local date parts, and writes durations as texts. Both
 * directions of the conversion go through a JCalendar in the zone that TimeZone returns, and
 * Calendar uses them as a round trip to bring its parts back into range. The duration texts first
 * cut the time to whole seconds in Duration. GetTimeText and GetTimeDigital then drop what they
 * don't show, while GetTimeTextUnit has UnitCounts round it up.
 */
#include "base/teskel/util/time/TimeUtil.h"

#include <algorithm>
#include <array>

#include "base/java/util/JCalendar.h"
#include "base/teskel/util/text/Language.h"
#include "base/teskel/util/text/StringUtil.h"
#include "base/teskel/util/time/ClockTime.h"
#include "host/Clock.h"

namespace tarnwick::velto::teskel::util {

using java::util::JCalendar;
using java::util::JTimeZone;

// ---- Calendar

Calendar::Calendar(int32_t year, int32_t month, int32_t day, int32_t hour, int32_t minute, int32_t second,
                   int32_t milisecond)
    : Calendar(TimeUtil::GetCalendarTime(year, month, day, hour, minute, second, milisecond)) {}

Calendar::Calendar(int64_t time) {
    JCalendar calendar(TimeUtil::TimeZone());
    calendar.SetTimeInMillis(time);
    year_ = calendar.Get(JCalendar::YEAR);
    // JCalendar counts months from 0; GetCalendarTime takes the 1 off again.
    month_ = calendar.Get(JCalendar::MONTH) + 1;
    day_ = calendar.Get(JCalendar::DAY_OF_MONTH);
    hour_ = calendar.Get(JCalendar::HOUR_OF_DAY);
    minute_ = calendar.Get(JCalendar::MINUTE);
    second_ = calendar.Get(JCalendar::SECOND);
    milisecond_ = calendar.Get(JCalendar::MILLISECOND);
    dayOfWeek_ = calendar.Get(JCalendar::DAY_OF_WEEK) - JCalendar::SUNDAY;
}

// `part` is one of this object's own fields, so it is written before the rebuild reads them all.
// The order of several calls matters: 31 January with its month set to 2 becomes 3 March in a
// common year, and a day set afterwards counts from March.
void Calendar::Set(int32_t& part, int32_t value) {
    part = value;
    *this = Calendar(year_, month_, day_, hour_, minute_, second_, milisecond_);
}

int64_t Calendar::GetTime() const {
    return TimeUtil::GetCalendarTime(year_, month_, day_, hour_, minute_, second_, milisecond_);
}

// ---- Now

int64_t TimeUtil::GetTimeMillis() {
    return ClockTime::GetTime() + TimeOffset;
}

float TimeUtil::GetTimeMillisF() {
    static const int64_t start = host::Clock::Ticks();
    // The difference is taken in whole ticks before the cast, because a float would lose small
    // steps of a large tick count.
    return static_cast<float>(host::Clock::Ticks() - start) * 1000 / host::Clock::kTicksPerSecond;
}

Ref<JTimeZone> TimeUtil::TimeZone() {
    // The default is fetched on first use and kept until SetTimeZone replaces it; after a null it
    // is fetched again here.
    if (!timezone_) timezone_ = JTimeZone::GetDefault();
    return timezone_;
}

int64_t TimeUtil::GetCalendarTime(int32_t year, int32_t month, int32_t day, int32_t hour, int32_t minute,
                                  int32_t second, int32_t ms) {
    JCalendar calendar(TimeZone());
    calendar.Set(year, month - 1, day, hour, minute, second);
    calendar.Set(JCalendar::MILLISECOND, ms);
    return calendar.GetTimeInMillis();
}

// ---- Durations as texts

namespace {

struct Duration {
    // 1999 ms count as 1 second, and a negative time as 0.
    explicit Duration(int64_t time) : Seconds(std::max<int64_t>(time, 0) / 1000) {}

    int64_t Seconds;
    int64_t D() const { return Seconds / 86400; }
    // Each part is the remainder within the next larger unit: 90061 seconds are 1 day, 1 hour, 1
    // minute and 1 second.
    int64_t H() const { return Seconds / 3600 % 24; }
    int64_t M() const { return Seconds / 60 % 60; }
    int64_t S() const { return Seconds % 60; }
};

String TwoDigits(int64_t value) {
    return StringUtil::Format(value, 2, u'0');
}

String DaysAndClock(const Duration& time) {
    const String clock = TwoDigits(time.H()) + u":" + TwoDigits(time.M()) + u":" + TwoDigits(time.S());
    return time.D() > 0 ? String::Of(time.D()) + u"d " + clock : clock;
}

// "3日と5時間": the smaller unit only when there is something of it.
String TwoUnits(const String& unit, int64_t count, const String& smallerUnit, int64_t smallerCount) {
    const String text = Language::LT(unit, count);
    return smallerCount != 0 ? text + Language::LT(smallerUnit, smallerCount) : text;
}

constexpr int32_t kUnits = 4;  // days, hours, minutes, seconds

// A duration over its units, rounded up in the last one that is shown.
struct UnitCounts {
    UnitCounts(int64_t seconds, bool useDay, int32_t unitMax) {
        if (!useDay) lengths[0] = 0;
        for (int32_t i = 0; i < kUnits; i++) {
            if (lengths[i] == 0) continue;
            rest[i] = seconds;
            counts[i] = seconds / lengths[i];
            seconds %= lengths[i];
        }
        // With 3725 seconds and two units, 1 hour 2 minutes leaves 5 seconds over, so the minutes
        // become 3. The check repeats because a carry can move the first unit that isn't 0, and
        // with it the last shown one.
        while (RoundUp(unitMax)) {
        }
    }

    std::array<int64_t, kUnits> lengths = {86400, 3600, 60, 1};  // in seconds; 0 for a unit that isn't used
    std::array<int64_t, kUnits> counts{};

private:
    // Whether something was cut off behind the last shown unit, which then grows by one.
    bool RoundUp(int32_t unitMax) {
        const auto first =
            std::find_if(counts.begin(), counts.end(), [](int64_t count) { return count != 0; });
        const int64_t last = first - counts.begin() + unitMax - 1;
        // If fewer units are left than may be shown, or all counts are 0, `last` lies past the end
        // and nothing was cut off.
        if (last < 0 || last >= kUnits || counts[last] * lengths[last] >= rest[last]) return false;
        counts[last]++;
        // A full unit carries into the one before: 7199 seconds in two units go from 1 hour 60
        // minutes to 2 hours. Without days, hours have nothing to carry into and may pass 24.
        if (last > 0 && lengths[last - 1] > 0 && counts[last] * lengths[last] >= lengths[last - 1]) {
            counts[last - 1]++;
            std::fill(counts.begin() + last, counts.end(), 0);
            // Otherwise the next pass would see the emptied unit as cut off and round it up again.
            rest[last] = 0;
        }
        return true;
    }

    std::array<int64_t, kUnits> rest{};  // the seconds that were left to divide at each unit
};

}  // namespace

String TimeUtil::GetTimeText(int64_t time, bool digital) {
    const Duration parts(time);
    if (digital) return DaysAndClock(parts);
    // The second unit is always the next smaller one, so 1 day and 5 minutes gives the day alone.
    if (parts.D() > 0) return TwoUnits(u"<0>日", parts.D(), u"と<0>時間", parts.H());
    if (parts.H() > 0) return TwoUnits(u"<0>時間", parts.H(), u"と<0>分", parts.M());
    if (parts.M() > 0) return TwoUnits(u"<0>分", parts.M(), u"と<0>秒", parts.S());
    return Language::LT(u"<0>秒", parts.S());
}

String TimeUtil::GetTimeDigital(int64_t time, bool hour, bool minute) {
    const Duration parts(time);
    // From a day on, both flags lose their meaning. Below that, 65 seconds give "1:05", or
    // "0:01:05" with `hour`.
    if (parts.D() > 0) return DaysAndClock(parts);
    const String seconds = TwoDigits(parts.S());
    if (parts.H() != 0 || hour) return String::Of(parts.H()) + u":" + TwoDigits(parts.M()) + u":" + seconds;
    return parts.M() != 0 || minute ? String::Of(parts.M()) + u":" + seconds : seconds;
}

String TimeUtil::GetTimeTextUnit(int64_t time, bool useDay, int32_t unitMax, bool fig, char16_t fill) {
    static const String kUnitTexts[kUnits] = {u"<0>日", u"<0>時間", u"<0>分", u"<0>秒"};
    const UnitCounts units(Duration(time).Seconds, useDay, unitMax);
    const bool spaced = !Language::Japanese();
    String text = u"";
    int32_t shown = 0;
    for (int32_t i = 0; i < kUnits && shown < unitMax; i++) {
        const bool isLast = i == kUnits - 1;
        // Units of 0 in front are skipped, except seconds, so that no duration at all still reads
        // "0秒". With three units, 3605 seconds give "1時間5秒", or with `fig` and a fill of '0'
        // "1時間00分05秒".
        if (units.counts[i] == 0 && !(shown > 0 ? fig : isLast)) continue;
        const String count = StringUtil::Format(units.counts[i], fig && shown > 0 ? 2 : 0, fill);
        if (shown > 0 && spaced) text = text + u" ";
        text = text + StringUtil::Replace(Language::LT(kUnitTexts[i]), count);
        shown++;
    }
    return text;
}

}  // namespace tarnwick::velto::teskel::util
