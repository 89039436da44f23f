// What the files about flights and their passengers share.
#pragma once

#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/data/people/Character.h"
#include "game/game/flights/Airplane.h"
#include "game/game/flights/TimeTable.h"
#include "game/ui/AppData.h"
#include "game/ui/HotelTime.h"
#include "game/ui/appdata/Lottery.h"

namespace tarnwick::ui::flights {

using data::AirlineData;
using data::AirplaneData;
using data::Character;
using data::CityData;
using game::Airplane;
using game::TimeTable;
using main::GameCalender;
using velto::framework::util::VfUtil;

using Flights = std::vector<Ref<TimeTable>>;

constexpr int32_t kToday = 0, kTomorrow = 1;

inline int32_t DaysAhead(const TimeTable& flight) {
    return GameCalender(flight.time_).DayNumber() - HotelTime::Calender().DayNumber();
}

inline bool IsCanceled(const TimeTable& flight) {
    return flight.state_ == TimeTable::States::Canceled;
}

inline bool IsRegularOfOurs(const TimeTable& flight) {
    return flight.questId_ == -1 && !flight.IsOtherPlane() && !IsCanceled(flight);
}

// Mascots and mayors come only when the story sends them.
inline bool TravelsFreely(const Character& chara) {
    return IsFound(chara) && !chara.Check(Character::FLAG_VFAMILY | Character::FLAG_MAYOR);
}

inline bool IsRegular(const Character& chara) {
    return IsFound(chara) && chara.CheckNormalCustomer() && chara.repeater_ > 1;
}

inline bool IsDomestic(const CityData& city) {
    return city.Check(CityData::FLAG_NATIONAL);
}

inline TimeTable::Passenger& Book(TimeTable& flight, Character& chara) {
    return *flight.passengerList_.emplace_back(New<TimeTable::Passenger>(chara));
}

inline int64_t AnyTimeBetween(int64_t from, int64_t to) {
    return from + VfUtil::Random(to - from + 1);
}

inline void SortByTime(auto& list) {
    std::stable_sort(list.begin(), list.end(),
                     [](const auto& a, const auto& b) { return a->time_ < b->time_; });
}

// Whether the aircraft of an arrival can appear now. One of the player's may still be here, or somewhere
// else.
bool CanAppear(AppData& app, const TimeTable& arrival);

void AddDailyArrivals(AppData& app);
// For today's flights. Returns those of tomorrow's passengers who already come this evening.
std::vector<Character*> BookPassengers(AppData& app);
// An aircraft that the player has bought may be waiting for it, and gets it then.
void FreeRunway(AppData& app, map::RunWay& runway);
void SendFor(const AirplaneData& model);       // the aircraft is delivered as soon as a runway is free
void Receive(const Airplane& plane);           // it has been delivered
void AwardTrophiesFor(const Airplane& plane);  // for owning it
void Sell(const Ref<Airplane>& plane);         // back to the dealer

}  // namespace tarnwick::ui::flights
