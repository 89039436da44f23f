// The clock of the running game, and the fixed hours of a day at the airport.
#pragma once

#include <array>

#include "game/GameCalender.h"

namespace tarnwick::ui {

class HotelTime {
public:
    static constexpr int32_t STOP_HOUR = 4;  // the clock waits here until everybody sleeps
    static constexpr int32_t WAKEUP_HOUR = 6, OPEN_HOUR = 7, CLOSE_HOUR = 22;
    static constexpr int32_t BREAKFAST_END_HOUR = 9, DINNER_BEGIN_HOUR = 17, DINNER_END_HOUR = 19;
    static constexpr int32_t INVITE_ARRIVE_HOUR = 12, INVITE_DEPATURE_HOUR = 12;
    static constexpr int32_t TOUR_CUSTOMER_HOUR = 9, TOUR_ARRIVE_HOUR = 15, TOUR_DEPATURE_HOUR = 18;
    // Aircraft that still wait for a runway turn back at this hour.
    static constexpr int32_t CANCEL_ARRIVE_HOUR = 17;

    using Daylight = std::array<int32_t, 2>;                // the hours of sunrise and nightfall
    static const std::array<Daylight, 12> SUNSET_TIMEZONE;  // by month

    static int64_t Time();
    static void SetTime(int64_t time);
    static main::GameCalender Calender() { return main::GameCalender(Time()); }

    static const Daylight& GetSunsetTimeZone() { return GetSunsetTimeZone(Time()); }
    static const Daylight& GetSunsetTimeZone(int64_t time);
    static int32_t SUNRIZE_HOUR() { return GetSunsetTimeZone()[0]; }
    static int32_t NIGHT_HOUR() { return GetSunsetTimeZone()[1]; }

    // Only these two obey the switch with which developers make it night.
    static bool IsDaytime();
    static bool IsNight() { return !IsDaytime(); }
    static bool CheckDaytime(int64_t time);
    static bool CheckNight(int64_t time) { return !CheckDaytime(time); }
};

}  // namespace tarnwick::ui
