// The game's notion of now, durations as texts, and dates by their parts.
#pragma once

#include <atomic>

#include "base/java/util/JTimeZone.h"

namespace tarnwick::velto::teskel::util {

// A duration by its parts; a negative one counts as none. A part that is set beyond its range carries on into
// the others.
class TimeElements {
public:
    TimeElements() = default;
    explicit TimeElements(int64_t milis) : time_(milis > 0 ? milis : 0) {}

    int64_t GetTime() const { return time_; }  // milliseconds
    int16_t Days() const { return static_cast<int16_t>(time_ / kDay); }
    int32_t Hour() const { return Part(kHour, 24); }
    int32_t Minute() const { return Part(kMinute, 60); }
    int32_t Second() const { return Part(kSecond, 60); }
    int32_t Milisecond() const { return Part(1, 1000); }

    void SetDays(int32_t value) { Add(value - Days(), kDay); }
    void SetHour(int32_t value) { Add(value - Hour(), kHour); }
    void SetMinute(int32_t value) { Add(value - Minute(), kMinute); }
    void SetSecond(int32_t value) { Add(value - Second(), kSecond); }
    void SetMilisecond(int32_t value) { Add(value - Milisecond(), 1); }

private:
    static constexpr int64_t kSecond = 1000;
    static constexpr int64_t kMinute = 60 * kSecond;
    static constexpr int64_t kHour = 60 * kMinute;
    static constexpr int64_t kDay = 24 * kHour;

    int32_t Part(int64_t unit, int32_t range) const { return static_cast<int32_t>(time_ / unit % range); }
    void Add(int64_t count, int64_t unit) { *this = TimeElements(time_ + count * unit); }

    int64_t time_ = 0;
};

// A local date and time by its parts. A part that is set beyond its range carries on into the others.
class Calendar {
public:
    Calendar(int32_t year, int32_t month, int32_t day, int32_t hour = 0, int32_t minute = 0,
             int32_t second = 0, int32_t milisecond = 0);
    explicit Calendar(int64_t time);  // in TimeUtil's zone, as everything here

    int32_t Year() const { return year_; }
    int32_t Month() const { return month_; }  // 1 to 12
    int32_t Day() const { return day_; }
    int32_t Hour() const { return hour_; }
    int32_t Minute() const { return minute_; }
    int32_t Second() const { return second_; }
    int32_t Milisecond() const { return milisecond_; }
    int32_t DeyOfWeek() const { return dayOfWeek_; }  // 0 is Sunday

    void SetYear(int32_t value) { Set(year_, value); }
    void SetMonth(int32_t value) { Set(month_, value); }
    void SetDay(int32_t value) { Set(day_, value); }
    void SetHour(int32_t value) { Set(hour_, value); }
    void SetMinute(int32_t value) { Set(minute_, value); }
    void SetSecond(int32_t value) { Set(second_, value); }
    void SetMilisecond(int32_t value) { Set(milisecond_, value); }
    void SetDeyOfWeek(int32_t value) { SetDay(day_ + (value - dayOfWeek_ + 7) % 7); }  // the next such day

    int64_t GetTime() const;

private:
    void Set(int32_t& part, int32_t value);

    int32_t year_, month_, day_, hour_, minute_, second_, milisecond_, dayOfWeek_;
};

class TimeUtil {
public:
    // Now, for all rules of the game and from any thread: the trusted clock, moved by the offset that the
    // loaded game keeps.
    static int64_t GetTimeMillis();
    static inline std::atomic<int64_t> TimeOffset = 0;
    static float GetTimeMillisF();  // since the first call, for measuring

    // The zone of all dates. Setting null brings the device's zone back.
    static Ref<java::util::JTimeZone> TimeZone();
    static void SetTimeZone(Ref<java::util::JTimeZone> zone) { timezone_ = std::move(zone); }

    // "1時間と2分", or "01:02:03" when digital: the two largest units, or all of them.
    static String GetTimeText(int64_t time, bool digital = false);
    // "1:02:03" without the units in front that are 0, unless asked for.
    static String GetTimeDigital(int64_t time, bool hour, bool minute);
    // At most `unitMax` units, the last one rounded up. With `fig`, units that are 0 are shown between
    // others, and all but the first are two wide, filled with `fill`.
    static String GetTimeTextUnit(int64_t time, bool useDay, int32_t unitMax, bool fig, char16_t fill);

    static TimeElements GetTimeElements(int64_t time) { return TimeElements(time); }
    static Calendar GetCalendar() { return Calendar(GetTimeMillis()); }
    static Calendar GetCalendar(int64_t time) { return Calendar(time); }
    static int64_t GetCalendarTime(int32_t year, int32_t month, int32_t day, int32_t hour, int32_t minute,
                                   int32_t second, int32_t ms);

private:
    static inline Ref<java::util::JTimeZone> timezone_;
};

}  // namespace tarnwick::velto::teskel::util
