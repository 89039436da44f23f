// The lists of arrivals and departures: their renewal at midnight, single flights, and flight numbers.
#include <map>

#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/text/StringUtil.h"
#include "game/S.h"
#include "game/Wording.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/story/QuestData.h"
#include "game/game/Human.h"
#include "game/game/flights/Reserver.h"
#include "game/map/GameMap.h"
#include "game/ui/appdata/Flights.h"

namespace tarnwick::ui {

using namespace flights;
using States = TimeTable::States;

namespace {

// ---- Midnight

// A late flight stays in the list for two days. The player's own aircraft, and those with guests, stay until
// they come.
bool IsAwaited(const TimeTable& flight) {
    // The exception for the player's aircraft and for guests holds only while the flight waits to
    // arrive. A flight in check-in or boarding is kept for the two days at most, and one in any
    // other state isn't awaited at all.
    const bool inTime = HotelTime::Time() - flight.time_ < 2 * GameCalender::TIME_MONTH;
    const bool mustCome = !flight.appear_ && (flight.plane_ || flight.questId_ != -1);
    if (flight.state_ == States::ArriveWait) return inTime || mustCome;
    return inTime && (flight.state_ == States::CheckIn || flight.state_ == States::Boarding);
}

// Whether somebody still belongs to the flight: its aircraft, bus or porter, or a passenger who is walking
// in. They would lose the flight with the next load, because a save finds a flight only by its place in the
// lists.
bool IsUnderWay(AppData& app, const Ref<TimeTable>& flight) {
    // Customers hold an arrival in the list but not a departure; for all other people the kind of
    // flight makes no difference.
    return std::ranges::any_of(app.world_->GetObjects<game::Human>(), [&](const Ref<game::Human>& agent) {
        const bool isNeeded =
            agent->type_ != game::Human::TYPE_CUSTOMER || flight->type_ == TimeTable::Types::Arrival;
        return agent->plan_ == flight && isNeeded;
    });
}

void RemovePastFlights(AppData& app, Flights& list) {
    std::erase_if(list, [&](const Ref<TimeTable>& flight) {
        // Flights still to come are kept whatever their state. The search through all people comes
        // last, so it runs only for flights that would otherwise go.
        return flight->time_ < HotelTime::Time() && !IsAwaited(*flight) && !IsUnderWay(app, flight);
    });
}

bool IsFirstDay() {
    return HotelTime::Calender().DayNumber() == GameCalender(1, 4, 0).DayNumber();
}

// An aircraft that lands at 10:00 can leave again from 15:00. Late arrivals are ready on the next
// day, and the leaving time is reckoned from that day.
GameCalender ReadyAgain(const TimeTable& arrival) {
    constexpr int32_t kStayHours = 5;
    return GameCalender(arrival.time_ + kStayHours * GameCalender::TIME_HOUR);
}

int64_t LeavingTime(const TimeTable& arrival) {
    constexpr int32_t kGuestsLeave = 18;
    const AirlineData& airline = *arrival.airlineCompany_;
    const GameCalender ready = ReadyAgain(arrival);
    // These airlines leave at 18:00 on the day the aircraft is ready. An arrival at 10:00 leaves
    // the same evening; one at 20:00 is ready at 1:00 and leaves the evening after. The airship
    // stays one day longer.
    if (airline.Check(AirlineData::FLAG_RANDOM))
        return ready.At(kGuestsLeave) +
               (airline.id_ == AirlineData::ID_AIRSHIP ? GameCalender::TIME_MONTH : 0);
    // Nobody departs outside the opening hours, so such a flight moves to closing time on the day
    // it is ready.
    const bool isClosed = ready.Hour() > HotelTime::CLOSE_HOUR || ready.Hour() < HotelTime::OPEN_HOUR;
    if (isClosed || airline.id_ == AirlineData::ID_VELTO) return ready.At(HotelTime::CLOSE_HOUR);
    return ready.GetTimeInMillis();
}

Ref<TimeTable> OnwardFlight(const TimeTable& arrival) {
    const Ref<TimeTable> departure = arrival.MakeDeparture();
    departure->time_ = LeavingTime(arrival);
    // Transit passengers are copied, so that the two flights don't share passenger objects.
    for (const Ref<TimeTable::Passenger>& passenger : arrival.passengerList_)
        if (passenger->isTransit_) departure->passengerList_.push_back(New<TimeTable::Passenger>(*passenger));
    // The airship's passengers stay for the night, and all of them fly on with it.
    if (arrival.airlineCompany_->id_ == AirlineData::ID_AIRSHIP)
        for (const Ref<TimeTable::Passenger>& passenger : arrival.passengerList_)
            Book(*departure, *passenger->chara_);
    return departure;
}

// A time of -1 means now. The aircraft's owner, quest and next city are left for the caller to
// fill in, as is the flight number. The new flight isn't in any list yet.
Ref<TimeTable> MakeArrival(AirlineData& airline, CityData& from, data::AirplaneData& model, int64_t time) {
    const Ref<TimeTable> arrival = New<TimeTable>();
    arrival->type_ = TimeTable::Types::Arrival;
    arrival->state_ = States::ArriveWait;
    arrival->airlineCompany_ = &airline;
    arrival->city_ = &from;
    arrival->data_ = &model;
    arrival->time_ = time == -1 ? HotelTime::Time() : time;
    return arrival;
}

// Aircraft of the player's that aren't here, and that no arrival will bring, would never come back. They get
// an arrival.
void RecallLostAircraft(AppData& app, GameCalender day) {
    constexpr int32_t kHour = 9;
    for (const Ref<Airplane>& plane : app.airplanes_) {
        if (plane->state_ != Airplane::STATE_AIRPORT && plane->state_ != Airplane::STATE_COUNTRY) continue;
        const auto bringsIt = [&](const Ref<TimeTable>& arrival) { return arrival->plane_ == plane; };
        // An aircraft is lost only if it has no object on the map and no arrival names it. This
        // must therefore run after the other arrivals have been added.
        if (app.GetAirplaneObject(plane) || std::ranges::any_of(app.arriveTimeTable_, bringsIt)) continue;
        app.arriveTimeTable_.push_back(MakeArrival(AirlineData::My(), CityData::Get(CityData::ID_NEIGHBOUR),
                                                   *plane->data_, day.At(kHour)));
        // Naming the aircraft here makes the search above find this arrival next time, so it isn't
        // recalled twice.
        app.arriveTimeTable_.back()->plane_ = plane;
        velto::teskel::util::Log::Info(u"[行方不明] " + plane->GetName());
    }
}

// ---- Single flights

std::vector<CityData*> KnownCities() {
    return CityData::data().Where(
        [](const CityData& city) { return IsFound(city) && city.id_ != CityData::ID_MY; });
}

// Airlines with a slot come first. Without any, the known airlines are drawn from, but foreign
// ones only if a security check is finished. At least one airline must remain, because the draw is
// used without a test.
AirlineData& AnyAirline(AppData& app) {
    std::vector<AirlineData*> airlines;
    for (const int32_t id : app.OpenSlots())
        if (id != -1) airlines.push_back(&AirlineData::Get(id));
    if (!airlines.empty()) return *Any(airlines);

    const bool abroadToo = app.map_().GetFinishedNum(data::ChipModel::ID_SECURITY_CHECK) > 0;
    for (AirlineData* airline : AirlineData::companies_) {
        const CityData* home = CityData::Find(airline->city_);
        // An airline without a home city counts as foreign here.
        if (IsFound(*airline) && (abroadToo || (home && IsDomestic(*home)))) airlines.push_back(airline);
    }
    return *Any(airlines);
}

// From a domestic city the journey only goes on to another domestic one; from abroad any other
// known city will do. Null if there is none.
CityData* AnyNextCity(const CityData& from) {
    Lottery<CityData*> cities;
    for (CityData* city : KnownCities())
        if (city != &from && (IsDomestic(*city) || !IsDomestic(from))) cities.Add(city);
    const auto lot = cities.Pick();
    return lot ? lot->prize : nullptr;
}

// ---- Flight numbers: an airline's code and three digits, counted for each day

constexpr int32_t kDigits = 3;

// -1 if the number doesn't end in digits.
int32_t SerialOf(const String& flightNo) {
    // At least one character must stand before the digits: "AB012" gives 12, while "012" alone
    // gives -1.
    if (flightNo.Length() <= kDigits) return -1;
    int32_t serial = 0;
    for (const char16_t digit : flightNo.View().substr(static_cast<size_t>(flightNo.Length() - kDigits))) {
        if (digit < u'0' || digit > u'9') return -1;
        serial = serial * 10 + (digit - u'0');
    }
    return serial;
}

// Works in two passes. The first notes the highest number for each day and code and gathers the
// flights that have none; the second numbers those. Numbers once given are never changed, so this
// may be called after every new flight.
void NumberFlights(const Flights& list, int32_t first) {
    constexpr int32_t kDays = 3;
    Flights waiting;
    std::map<std::pair<int32_t, String>, int32_t> highest;  // by day and code
    for (const Ref<TimeTable>& flight : list) {
        const int32_t day = DaysAhead(*flight);
        // Flights further ahead get their number on a later call, when their day has come near
        // enough.
        if (day < kToday || day >= kDays) continue;
        const String& name = flight->flightNo_;
        if (name.IsNullOrEmpty()) {
            waiting.push_back(flight);
        } else if (const int32_t serial = SerialOf(name); serial != -1) {
            int32_t& known = highest[{day, name.Substring(0, name.Length() - kDigits)}];
            known = std::max(known, serial);
        }
    }
    for (const Ref<TimeTable>& flight : waiting) {
        const String& code = flight->airlineCompany_->code_;
        // Starts from one less than the first number if the day and code are new, and otherwise
        // goes on from the highest. With 4 known, the next flight gets 005; with none and a first
        // number of 101, it gets 101.
        const int32_t serial = ++highest.try_emplace({DaysAhead(*flight), code}, first - 1).first->second;
        flight->flightNo_ = code + velto::teskel::util::StringUtil::Format(serial, kDigits, u'0');
    }
}

// ---- Calling flights off

void SendPassengersAway(AppData& app, const Ref<TimeTable>& flight) {
    // Customers on the map lose their plan, while other people keep theirs. Parties that were
    // booked on the flight are removed altogether.
    for (const Ref<game::Human>& human : app.world_->GetObjects<game::Human>())
        if (human->type_ == game::Human::TYPE_CUSTOMER && human->plan_ == flight) human->plan_ = nullptr;
    std::erase_if(app.reservers_, [&](const Ref<game::Reserver>& party) { return party->plan_ == flight; });
}

// If a flight is boarding or has left, its passengers would be lost with it.
bool CanBeCalledOff(const TimeTable& flight) {
    return flight.state_ == States::Canceled || flight.state_ == States::CheckIn ||
           flight.state_ == States::ArriveWait;
}

// A flight of today stays on the board as cancelled. A later one is removed; it is cancelled, too, because a
// parked aircraft may already have taken it on.
void CallOff(AppData& app, Flights& list, const Ref<Airplane>& plane, bool questsToo) {
    const GameCalender now = HotelTime::Calender();
    // Goes through a copy, because flights are erased from the list on the way.
    for (const Ref<TimeTable>& flight : Flights(list)) {
        // Flights with a quest are spared unless the caller includes them. Those already cancelled
        // are taken in either case, so that a later one can still be removed.
        const bool isAffected = questsToo || flight->questId_ == -1 || IsCanceled(*flight);
        if (flight->plane_ != plane || !isAffected || !CanBeCalledOff(*flight)) continue;
        SendPassengersAway(app, flight);
        if (!IsCanceled(*flight)) flight->ChangeState(States::Canceled);
        const GameCalender due(flight->time_);
        // The year is compared as well, because the month starts again at a low number when the
        // year changes.
        if (due.Year() > now.Year() || due.Month() > now.Month()) std::erase(list, flight);
    }
}

}  // namespace

// The steps build on each other. Past flights go first, then the day's arrivals are added, and
// those of other airlines get their onward flights. Regular flights follow, and only then can lost
// aircraft be told from those that an arrival brings.
void AppData::MakeTimeTable() {
    RemovePastFlights(*this, depatureTimeTable_);
    RemovePastFlights(*this, arriveTimeTable_);
    if (!IsFirstDay() && S::MakeTimetable() == 1) AddDailyArrivals(*this);

    GameCalender lastDay = HotelTime::Calender();
    for (const Ref<TimeTable>& arrival : arriveTimeTable_) {
        // The link to the departure marks an arrival as done, so the next midnight doesn't make a
        // second onward flight for it. Flights with a quest get none.
        if (arrival->questId_ != -1 || !arrival->IsOtherPlane() || arrival->departure_) continue;
        arrival->departure_ = depatureTimeTable_.emplace_back(OnwardFlight(*arrival));
        // Ends as the day of the last arrival handled, or stays today if there was none. Recalled
        // aircraft arrive on that day.
        lastDay = ReadyAgain(*arrival);
    }
    MakeRegularTimeTable();
    RecallLostAircraft(*this, lastDay);

    // Sorting comes before numbering, because numbers are given in the order of the list, so
    // earlier flights get the lower ones.
    SortByTime(depatureTimeTable_);
    SortByTime(arriveTimeTable_);
    UpdateFlightNo();
}

// A null airline means any. An airline without a home city starts from a random known one. The
// flight is put at the end of the list and takes the next free number; the list is only sorted at
// midnight.
Ref<TimeTable> AppData::AddFlightPlan(AirlineData* given, int64_t time) {
    AirlineData& airline = given ? *given : AnyAirline(*this);
    CityData& from = airline.city_ == -1 ? *Any(KnownCities()) : CityData::Get(airline.city_);
    const Ref<TimeTable> arrival = MakeArrival(airline, from, data::AirplaneData::Get(airline.plane_), time);
    if (airline.id_ != AirlineData::ID_VELTO) arrival->nextCity_ = AnyNextCity(from);
    arriveTimeTable_.push_back(arrival);
    UpdateFlightNo();
    return arrival;
}

Ref<TimeTable> AppData::AddInvitePlan(data::QuestData& quest, int64_t time) {
    CityData& from = quest.CityId() == -1 ? *Any(KnownCities()) : CityData::Get(quest.CityId());
    const Ref<TimeTable> arrival =
        MakeArrival(AirlineData::Private(), from, data::AirplaneData::Get(quest.planeId_), time);
    // The guest travels only if the quest's condition names a character.
    if (const Character* guest = quest.GetConditionTarget<Character>()) arrival->AddCrewPassenger(guest->id_);
    // A fixed name instead of a number: NumberFlights only fills in empty ones and leaves this
    // alone.
    arrival->flightNo_ = form::Wording::LT(u"特別便");
    // The quest id keeps the flight in the list until it has come, and spares it when the arrivals
    // of an aircraft are called off.
    arrival->questId_ = quest.id_;
    return arriveTimeTable_.emplace_back(arrival);
}

void AppData::UpdateFlightNo() {
    // Each list is counted for itself. An airline's departures start at 001 and its arrivals at
    // 101.
    NumberFlights(depatureTimeTable_, 1);
    NumberFlights(arriveTimeTable_, 101);
}

// Returns the first match in the order of the list, or null. Cancelled flights are passed over,
// because they may stay on the board all day. With onlyAfter, flights whose time has passed are
// skipped, too.
Ref<TimeTable> AppData::GetTimeTable(const Ref<Airplane>& plane, TimeTable::Types type,
                                     bool onlyAfter) const {
    const int64_t now = HotelTime::Time();
    for (const Ref<TimeTable>& flight :
         type == TimeTable::Types::Departure ? depatureTimeTable_ : arriveTimeTable_)
        if (flight->plane_ == plane && !IsCanceled(*flight) && !(onlyAfter && flight->time_ < now))
            return flight;
    return nullptr;
}

// Unlike GetTimeTable, this includes cancelled and past flights. Departures come before arrivals,
// so the result isn't in order of time.
Flights AppData::GetTimeTables(const Ref<Airplane>& plane) const {
    Flights found;
    for (const Flights* list : {&depatureTimeTable_, &arriveTimeTable_})
        for (const Ref<TimeTable>& flight : *list)
            if (flight->plane_ == plane) found.push_back(flight);
    return found;
}

// With force, flights that belong to a quest are called off, too. Boarding flights stay even then.
void AppData::RemoveDepatureTimeTable(const Ref<Airplane>& plane, bool force) {
    CallOff(*this, depatureTimeTable_, plane, force);
}

// Arrivals that belong to a quest are spared here, unless they are already cancelled.
void AppData::RemoveArriveTimeTable(const Ref<Airplane>& plane) {
    CallOff(*this, arriveTimeTable_, plane, false);
}

}  // namespace tarnwick::ui
