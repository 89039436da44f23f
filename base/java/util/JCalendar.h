// A date as people read it: an instant seen in a time zone, field by field. Times of records, of the network
// and of saved games are formatted by it.
#pragma once

#include "base/java/util/JDate.h"
#include "base/java/util/JTimeZone.h"

namespace tarnwick::java::util {

class JCalendar {
public:
    // Fields for Get, Set and Add.
    static constexpr int32_t YEAR = 1;
    static constexpr int32_t MONTH = 2;  // JANUARY is 0
    static constexpr int32_t DATE = 5;
    static constexpr int32_t DAY_OF_MONTH = 5;
    static constexpr int32_t DAY_OF_YEAR = 6;
    static constexpr int32_t DAY_OF_WEEK = 7;
    static constexpr int32_t AM_PM = 9;
    static constexpr int32_t HOUR = 10;  // 0 to 11
    static constexpr int32_t HOUR_OF_DAY = 11;
    static constexpr int32_t MINUTE = 12;
    static constexpr int32_t SECOND = 13;
    static constexpr int32_t MILLISECOND = 14;

    enum Months : int32_t {
        JANUARY,
        FEBRUARY,
        MARCH,
        APRIL,
        MAY,
        JUNE,
        JULY,
        AUGUST,
        SEPTEMBER,
        OCTOBER,
        NOVEMBER,
        DECEMBER
    };
    enum Weekdays : int32_t { SUNDAY = 1, MONDAY, TUESDAY, WEDNESDAY, THURSDAY, FRIDAY, SATURDAY };
    enum Halves : int32_t { AM, PM };

    // Now, in the device's zone or another.
    JCalendar() : JCalendar(JTimeZone::GetDefault()) {}
    explicit JCalendar(Ref<JTimeZone> zone) : date_(New<JDate>()), timezone_(std::move(zone)) {}
    JCalendar(const JCalendar& other) : date_(other.GetTime()), timezone_(other.timezone_) {}
    JCalendar(JCalendar&&) = default;
    JCalendar& operator=(JCalendar&&) = default;
    static JCalendar GetInstance() { return JCalendar(); }
    static JCalendar GetInstance(Ref<JTimeZone> zone) { return JCalendar(std::move(zone)); }

    int32_t Get(int32_t field) const;
    // Values outside a field's range carry on into the larger fields: day 0 is the last of the month before.
    // A day that its new month or year doesn't have becomes the month's last.
    void Set(int32_t field, int32_t value);
    void Add(int32_t field, int32_t value) { Set(field, Get(field) + value); }
    // One field after the other, from the year on.
    void Set(int32_t year, int32_t month, int32_t date);
    void Set(int32_t year, int32_t month, int32_t date, int32_t hourOfDay, int32_t minute);
    void Set(int32_t year, int32_t month, int32_t date, int32_t hourOfDay, int32_t minute, int32_t second);
    void Clear();  // the start of 1970 in this calendar's zone

    int64_t GetTimeInMillis() const { return date_->GetTime(); }
    void SetTimeInMillis(int64_t millis) { date_->SetTime(millis); }
    Ref<JDate> GetTime() const { return date_->Clone(); }
    void SetTime(const Ref<JDate>& date) { date_ = date; }  // shares the date: Set changes it, too
    const Ref<JTimeZone>& GetTimeZone() const { return timezone_; }
    void SetTimeZone(const Ref<JTimeZone>& value) { timezone_ = value; }

    bool After(const JCalendar& when) const { return GetTimeInMillis() > when.GetTimeInMillis(); }
    bool Before(const JCalendar& when) const { return GetTimeInMillis() < when.GetTimeInMillis(); }
    bool operator==(const JCalendar& other) const { return GetTimeInMillis() == other.GetTimeInMillis(); }

    // The format with its tags filled in:
    //   [YYYY] [YY]  [MM] [M]  [DD] [D]  [w] "Tue." [wj] "火"
    //   [HH] [H]  [hh] [h] [ap]  [mm] [m]  [ss] [s]  [ms]
    //   [tz] the zone  [date] the milliseconds since 1970
    String GetString(const String& format) const;

private:
    int64_t LocalMillis() const { return GetTimeInMillis() + timezone_->UtcOffset(); }

    Ref<JDate> date_;
    Ref<JTimeZone> timezone_;
};

}  // namespace tarnwick::java::util
