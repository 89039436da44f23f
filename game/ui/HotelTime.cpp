/*
 * Reads and sets the game clock kept in S, and tells day from night by the hours that a table
 * gives for the month.
 */
#include "game/ui/HotelTime.h"

#include "game/S.h"

namespace tarnwick::ui {

using main::GameCalender;

constexpr std::array<HotelTime::Daylight, 12> HotelTime::SUNSET_TIMEZONE = [] {
    std::array<Daylight, 12> months;
    months.fill({6, 19});
    return months;
}();

int64_t HotelTime::Time() {
    return S::Gametime();
}

void HotelTime::SetTime(int64_t time) {
    S::SetGametime(time);
}

const HotelTime::Daylight& HotelTime::GetSunsetTimeZone(int64_t time) {
    const int32_t row = GameCalender(time).Month() - 1;
    // Months count from 1, so January is row 0. A negative row must be caught before the cast,
    // which would make it a huge index.
    if (row < 0) ThrowIndexOutOfRange(row, SUNSET_TIMEZONE.size());
    return SUNSET_TIMEZONE[static_cast<size_t>(row)];
}

bool HotelTime::IsDaytime() {
    // A Night() of 1 means night at any hour.
    return S::Night() != 1 && CheckDaytime(Time());
}

bool HotelTime::CheckDaytime(int64_t time) {
    const auto [sunrise, nightfall] = GetSunsetTimeZone(time);
    const int32_t hour = GameCalender(time).Hour();
    // Hour 6 is already day and hour 19 already night.
    return sunrise <= hour && hour < nightfall;
}

}  // namespace tarnwick::ui
