// Seasons, and the questions that rules ask of the clock.
#include "game/ui/AppData.h"
#include "game/ui/HotelTime.h"

namespace tarnwick::ui {

using main::GameCalender;

GameCalender AppData::GetGameCalendar() {
    return HotelTime::Calender();
}

int32_t AppData::GetSeason() {
    return GetSeason(GetGameCalendar().Month());
}

// Callers may add months or subtract them, so the number can lie outside the year.
int32_t AppData::GetSeason(int32_t month) {
    if (month <= 0)
        month += 12;
    else if (month > 12)
        month -= 12;
    return month >= 3 && month <= 11 ? month / 3 - 1 : SEASON_WINTER;
}

bool AppData::CheckGW() {
    const GameCalender now = GetGameCalendar();
    return now.Year() >= 2 && now.Month() == GW_MONTH;
}

bool AppData::CheckTimeZone(int32_t time, int32_t start, int32_t end) {
    return end < start ? time < end || time >= start : start <= time && time < end;
}

bool AppData::CheckTime(int64_t oldTime, int32_t year, int32_t month, int32_t hour) {
    return oldTime < GetGameTime(year, month, hour) && CheckOverTime(oldTime, year, month, hour);
}

bool AppData::CheckOverTime(int64_t, int32_t year, int32_t month, int32_t hour) {
    return GetGameTime(year, month, hour) <= HotelTime::Time();
}

// The minute only decides which year is meant; the moment is the full hour.
bool AppData::CheckTimeMonth(int64_t oldTime, int32_t month, int32_t hour, int32_t minute) {
    const GameCalender old(oldTime);
    const bool isPast = GetGameTime(old.Year(), month, hour, minute) <= old.At(old.Hour(), old.Minute());
    return CheckTime(oldTime, old.Year() + isPast, month, hour);
}

int32_t AppData::FrameToMilliSecond(int32_t frames) {
    constexpr int32_t kFramesASecond = 20;
    return frames * 1000 / kFramesASecond;
}

// In these two a month has four weeks.
int32_t AppData::DateToTime(int32_t year, int32_t month, int32_t day, int32_t time) {
    constexpr int32_t kSecondsADay = 86'400;
    return DateToDays(year, month, day) * kSecondsADay + time;
}

int32_t AppData::DateToDays(int32_t year, int32_t month, int32_t week) {
    return ((year * 12 + month) * 4 + week) * 7;
}

int64_t AppData::GetBuildSkipTime(int64_t time) {
    return time * 3;
}

}  // namespace tarnwick::ui
