// A moment of the game, in the game's own calendar: a month is one day of 24 hours, and a year has twelve of
// them. The value is the number of milliseconds that records store.
#pragma once

#include "base/String.h"

namespace tarnwick::main {

class GameCalender {
public:
    static constexpr int64_t TIME_SECOND = 1000;
    static constexpr int64_t TIME_MINUTE = 60 * TIME_SECOND;
    static constexpr int64_t TIME_HOUR = 60 * TIME_MINUTE;
    static constexpr int64_t TIME_MONTH = 24 * TIME_HOUR;
    static constexpr int64_t TIME_YEAR = 12 * TIME_MONTH;

    constexpr GameCalender() = default;
    constexpr explicit GameCalender(int64_t time) : time_(time) {}
    // A part that is too large or negative changes the next larger ones, here and in the setters.
    constexpr GameCalender(int32_t year, int32_t month, int32_t hour, int32_t minute = 0, int32_t second = 0,
                           int32_t milisecond = 0)
        : time_((year - 1) * TIME_YEAR + (month - 1) * TIME_MONTH + hour * TIME_HOUR + minute * TIME_MINUTE +
                second * TIME_SECOND + milisecond) {}

    constexpr int32_t Year() const { return static_cast<int32_t>(time_ / TIME_YEAR) + 1; }
    constexpr int32_t Month() const { return Part(TIME_YEAR, TIME_MONTH) + 1; }
    constexpr int32_t Hour() const { return Part(TIME_MONTH, TIME_HOUR); }
    constexpr int32_t Minute() const { return Part(TIME_HOUR, TIME_MINUTE); }
    constexpr int32_t Second() const { return Part(TIME_MINUTE, TIME_SECOND); }
    constexpr int32_t Milisecond() const { return Part(TIME_SECOND, 1); }

    constexpr void SetYear(int32_t year) { time_ = time_ % TIME_YEAR + (year - 1) * TIME_YEAR; }
    constexpr void SetMonth(int32_t month) { SetPart(TIME_YEAR, TIME_MONTH, month - 1); }
    constexpr void SetHour(int32_t hour) { SetPart(TIME_MONTH, TIME_HOUR, hour); }
    constexpr void SetMinute(int32_t minute) { SetPart(TIME_HOUR, TIME_MINUTE, minute); }
    constexpr void SetSecond(int32_t second) { SetPart(TIME_MINUTE, TIME_SECOND, second); }
    constexpr void SetMilisecond(int32_t milisecond) { SetPart(TIME_SECOND, 1, milisecond); }

    constexpr int64_t GetTimeInMillis() const { return time_; }
    constexpr void SetTimeInMillis(int64_t time) { time_ = time; }

    // Counts the days over all years. The difference tells how many days lie between two moments.
    constexpr int32_t DayNumber() const { return Year() * 12 + Month(); }
    constexpr int32_t MinuteOfDay() const { return Part(TIME_MONTH, TIME_MINUTE); }
    // The same day at another time, in milliseconds.
    constexpr int64_t At(int32_t hour, int32_t minute = 0) const {
        return GameCalender(Year(), Month(), hour, minute).time_;
    }
    // Whether that hour has begun or is past.
    constexpr bool CheckTime(int32_t year, int32_t month, int32_t hour) const {
        if (Year() != year) return Year() > year;
        return Month() != month ? Month() > month : Hour() >= hour;
    }

    String ToString() const;  // "1/4 07:05:09.040"

private:
    constexpr int32_t Part(int64_t whole, int64_t unit) const {
        return static_cast<int32_t>(time_ % whole / unit);
    }
    constexpr void SetPart(int64_t whole, int64_t unit, int32_t value) {
        time_ += value * unit - time_ % whole + time_ % unit;
    }

    int64_t time_ = 0;
};

}  // namespace tarnwick::main
