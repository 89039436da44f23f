// The morning's bookings: who flies today, in which class, and when and where each appears on the map.
#include <map>

#include "base/teskel/util/collections/ArrayUtil.h"
#include "game/S.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/TourData.h"
#include "game/data/story/GameEventData.h"
#include "game/data/story/QuestData.h"
#include "game/game/Human.h"
#include "game/game/flights/Reserver.h"
#include "game/map/GameMap.h"
#include "game/ui/appdata/Flights.h"

namespace tarnwick::ui {

using namespace flights;
using data::GameEventData;
using data::QuestData;
using data::TourData;
using game::Human;
using game::Reserver;

namespace {

using FlightsByCity = std::map<int32_t, Flights>;

constexpr int32_t kRepeatPercent = 80;  // the part of its weight that a character keeps when it is chosen

// ---- Passengers

int32_t FreeSeats(const TimeTable& flight) {
    return (flight.plane_ ? flight.plane_->GetCapacity() : 0) - CountOf(flight.passengerList_);
}

int32_t ServiceOf(const TimeTable& flight) {
    return flight.plane_ ? flight.plane_->GetService() : 0;
}

void BookTourMembers(const Flights& departures) {
    for (const Ref<TimeTable>& flight : departures) {
        if (flight->questId_ == -1 || flight->IsOtherPlane() || DaysAhead(*flight) != kToday) continue;
        const QuestData& quest = QuestData::Get(flight->questId_);
        if (quest.type_ != QuestData::Types::Tour) continue;
        for (const Array<int32_t>& member : quest.Tour().members_)
            Book(*flight, Character::Get(member[TourData::kMember]));
    }
}

FlightsByCity OwnRegularFlights(const Flights& departures, int32_t day) {
    FlightsByCity found;
    for (const Ref<TimeTable>& flight : departures) {
        if (IsRegularOfOurs(*flight) && flight->city_ && DaysAhead(*flight) == day)
            found[flight->city_->id_].push_back(flight);
    }
    return found;
}

// Customers who have spent the night here tend to take an early flight.
void BookLodgers(AppData& app, const FlightsByCity& today) {
    Flights flights;
    for (const auto& [city, toThere] : today)
        flights.insert(flights.end(), toThere.begin(), toThere.end());
    SortByTime(flights);
    Lottery<Ref<TimeTable>> choice;
    for (int32_t weight = 100; const Ref<TimeTable>& flight : flights)
        choice.Add(flight, std::exchange(weight, weight / 2));

    for (const Ref<Human>& human : app.world_->GetObjects<Human>()) {
        if (human->type_ != Human::TYPE_CUSTOMER || human->customerType_ != Human::CustomerTypes::Stay)
            continue;
        const auto lot = choice.Pick();
        if (!lot) return;
        Book(*lot->prize, human->Character()).human_ = human;
        human->plan_ = lot->prize;
        if (FreeSeats(*lot->prize) <= 0) lot->weight = 0;
    }
}

Lottery<Character*> Neighbours() {
    Lottery<Character*> neighbours;
    for (Character& chara : Character::data())
        if (TravelsFreely(chara) && chara.Check(Character::FLAG_RESIDENT))
            neighbours.Add(&chara, chara.repeater_ + 100);
    return neighbours;
}

// Neighbours of the airport, and tourists who fly home to that city. A tourist is chosen only once.
std::vector<Character*> PickTravellers(const CityData& city, int32_t count) {
    const auto isTourist = [](const Character& chara) {
        return !chara.Check(Character::FLAG_RESIDENT) && chara.stayTouristNum_ >= 1;
    };
    Lottery<Character*> candidates = Neighbours();
    for (Character& chara : Character::data())
        if (TravelsFreely(chara) && isTourist(chara) && chara.city_ == city.id_) candidates.Add(&chara);

    std::vector<Character*> drawn;
    while (CountOf(drawn) < count) {
        const auto lot = candidates.Pick();
        if (!lot) break;
        drawn.push_back(lot->prize);
        lot->Fade(kRepeatPercent);
        if (isTourist(*lot->prize)) lot->weight = lot->prize->stayTouristNum_ = 0;
    }
    return drawn;
}

// How many passengers each flight gets. Every flight gets at least one, and good service attracts more.
std::vector<int32_t> ShareOut(const Flights& flights, int32_t count) {
    std::vector<int32_t> shares(flights.size());
    for (size_t i = 0; i < flights.size() && count > 0; i++)
        if (flights[i]->passengerList_.empty()) shares[i] = 1, count--;
    for (; count > 0; count--) {
        Lottery<size_t> withRoom;
        for (size_t i = 0; i < flights.size(); i++)
            if (shares[i] < FreeSeats(*flights[i])) withRoom.Add(i, 100 + 5 * ServiceOf(*flights[i]));
        const auto lot = withRoom.Pick();
        if (!lot) break;
        shares[lot->prize]++;
    }
    return shares;
}

// At first each point of service gives one percent. After every five, further points count half as much.
int32_t FirstClassPercent(int32_t service) {
    constexpr int32_t kStep = 5, kLastStep = 20;
    int32_t percent = 0;
    for (; service > kStep && percent < kLastStep; percent += kStep)
        service = (service - kStep) / 2;
    return percent + service;
}

void BookTravellers(CityData& city, const Flights& flights) {
    int32_t free = 0, booked = 0;
    for (const Ref<TimeTable>& flight : flights) {
        free += FreeSeats(*flight);
        booked += CountOf(flight->passengerList_);
    }
    const int32_t wanted =
        std::min(std::max(AppData::GetPassengersNum(city), CountOf(flights)) - booked, free);
    std::vector<Character*> travellers = PickTravellers(city, wanted);
    std::vector<int32_t> shares = ShareOut(flights, wanted);
    for (size_t i = 0; i < flights.size(); i++) {
        for (; shares[i] > 0 && !travellers.empty(); shares[i]--)
            Book(*flights[i], *TakeAny(travellers));
        if (const Ref<Airplane>& plane = flights[i]->plane_) plane->lastCruiseCrewMax_ = plane->GetCapacity();
    }
    for (const Ref<TimeTable>& flight : flights) {
        const int32_t percent = FirstClassPercent(ServiceOf(*flight));
        for (const Ref<TimeTable::Passenger>& passenger : flight->passengerList_)
            if (VfUtil::Random(100) < percent) passenger->seatClass_ = TimeTable::SeatClass::First;
    }
}

// Some of tomorrow's passengers already come this evening.
std::vector<Character*> PickOvernightGuests(const FlightsByCity& tomorrow) {
    std::vector<Character*> guests;
    for (const auto& [city, flights] : tomorrow) {
        const int32_t passengers = AppData::GetPassengersNum(CityData::Get(city));
        const int32_t count =
            S::StayTest() == 1 ? passengers : VfUtil::Random(std::max(passengers, 0) * 40 / 100 + 1);
        for (Character* guest : Neighbours().PickMany(count, kRepeatPercent))
            guests.push_back(guest);
    }
    velto::teskel::util::ArrayUtil::Shuffle(guests);
    return guests;
}

// Passengers who ended their journey here left seats free. Another airline sells these for the flight back.
void BookEmptiedSeats(const AppData& app, const Ref<TimeTable>& flight) {
    const AirlineData& airline = *flight->airlineCompany_;
    if (!flight->IsOtherPlane() || !airline.IsCompany() || airline.id_ == AirlineData::ID_AIRSHIP ||
        airline.city_ == -1 || flight->questId_ != -1 || flight->state_ != TimeTable::States::CheckIn ||
        DaysAhead(*flight) != kToday)
        return;
    int64_t emptied = 0;
    for (const Ref<TimeTable>& arrival : app.arriveTimeTable_)
        if (arrival->departure_ == flight)
            emptied +=
                std::ranges::count_if(arrival->passengerList_, [](auto& one) { return !one->isTransit_; });

    Lottery<Character*> residents;
    for (Character* resident : CityData::Get(airline.city_).residents_)
        if (IsFound(*resident)) residents.Add(resident, 50 + 50 * resident->stayTouristNum_);
    for (; emptied > 0; emptied--) {
        const auto lot = residents.Pick();
        if (!lot) return;
        Book(*flight, *lot->prize);
        lot->weight = lot->weight * kRepeatPercent / 100;
    }
}

// ---- Their coming

// Spreads the parties over the entrances, and has each appear early enough to walk there.
class Usher {
public:
    explicit Usher(AppData& app) : app_(app) {
        for (const Ref<map::Gate>& gate : app.map_().gates_)
            gates_.Add(gate, 1000);
    }

    Reserver& Expect(const Array<int32_t>& charas, int64_t time) {
        Reserver& party = *app_.reservers_.emplace_back(New<Reserver>());
        party.charas_ = charas;
        party.time_ = time;
        if (const auto gate = gates_.Pick()) {
            gate->Fade(50);
            Lead(party, gate->prize);
        }
        return party;
    }
    Reserver& Expect(const Character& chara, int64_t time) {
        return Expect(Array<int32_t>::Of({chara.id_}), time);
    }

private:
    // How well a route suits an entrance. 0 if the route doesn't lead past it; an entrance that isn't the
    // wanted one is only taken if nothing else is left.
    static int32_t Fitness(const map::EntryPointInfo& route, size_t slot, const Ref<map::Gate>& wanted) {
        if (!route.gateIsSide_[slot]) return 0;
        return route.gates_[slot] == wanted ? 100 : 1;
    }

    void Lead(Reserver& party, const Ref<map::Gate>& wanted) const {
        Lottery<const map::EntryPointInfo*> routes;
        for (const Ref<map::EntryPointInfo>& route : app_.map_().entryPoints_[map::GameMap::kOnFoot]) {
            int32_t best = 0;
            for (size_t slot = 0; slot < route->gates_.size(); slot++)
                best = std::max(best, Fitness(*route, slot, wanted));
            routes.Add(route.Get(), best);
        }
        const auto lot = routes.Pick();
        if (!lot) return;
        const map::EntryPointInfo& route = *lot->prize;
        Lottery<size_t> slots;
        for (size_t slot = 0; slot < route.gates_.size(); slot++)
            slots.Add(slot, Fitness(route, slot, wanted));
        const size_t slot = slots.Pick().value().prize;

        party.enter_ = route.enter_;
        party.exit_ = route.exit_;
        party.gate_ = {route.gates_[slot]->xi_, route.gates_[slot]->yi_};
        AllowForWalk(party, route.gateDist_[slot]);
    }

    // A party that would have to set out before the airport opens appears at opening time, and then already
    // on its way.
    static void AllowForWalk(Reserver& party, int32_t distance) {
        const int64_t steps =
            ToInt(static_cast<float>(distance) / Character::Get(party.charas_[0]).GetMoveSpeed());
        const int64_t opening = GameCalender(party.time_).At(HotelTime::OPEN_HOUR);
        party.time_ -= steps * AppData::FRAME_TIME;
        if (party.time_ < opening) party.skipTime_ = opening - std::exchange(party.time_, opening);
    }

    AppData& app_;
    Lottery<Ref<map::Gate>> gates_;
};

void ExpectPassengers(Usher& usher, const Ref<TimeTable>& flight) {
    constexpr int64_t kEarliest = 11 * GameCalender::TIME_HOUR, kLatest = 5 * GameCalender::TIME_HOUR;
    if (flight->questId_ != -1) return;
    if (flight->airlineCompany_->id_ == AirlineData::ID_AIRSHIP && DaysAhead(*flight) != kToday) return;
    const int64_t earliest = flight->time_ - kEarliest;
    const int64_t from = std::max(earliest, GameCalender(earliest).At(HotelTime::OPEN_HOUR));
    const int64_t to = std::max(flight->time_ - kLatest, from);
    for (const Ref<TimeTable::Passenger>& passenger : flight->passengerList_)
        if (!passenger->isTransit_ && !passenger->human_)
            usher.Expect(*passenger->chara_, AnyTimeBetween(from, to)).plan_ = flight;
}

void ExpectTour(const AppData& app, Usher& usher, const QuestData& quest) {
    if (quest.type_ != QuestData::Types::Tour || quest.state_ != QuestData::STATE_CHALLENGE) return;
    const TourData& tour = quest.Tour();
    const GameCalender now = HotelTime::Calender();
    if (tour.startYear_ != now.Year() || tour.startMonth_ != now.Month()) return;
    std::vector<int32_t> members;
    for (const Array<int32_t>& member : tour.members_)
        members.push_back(member[TourData::kMember]);
    Reserver& party = usher.Expect(Array<int32_t>::Of(members), now.At(HotelTime::TOUR_CUSTOMER_HOUR));
    party.questId_ = quest.id_;
    if (tour.airplane_) party.plan_ = app.GetNextFlight(tour.airplane_, TimeTable::Types::Departure);
}

// Whether nobody stands where the party would appear.
bool HasRoomToAppear(const map::GameMap& map, const Reserver& party) {
    const auto& roads = map.entryPoints_[map::GameMap::kByRoad];
    if (party.vehicleId_ != -1 && !roads.empty() && !roads.front()->CheckAppearPossible()) return false;
    return party.enter_.IsEmpty() ||
           std::ranges::all_of(map.entryPoints_[map::GameMap::kOnFoot], [&](const auto& route) {
               return route->enter_ != party.enter_ || route->CheckAppearPossible();
           });
}

int32_t WithNews(int32_t passengers, const GameEventData& event, const CityData& city) {
    const int32_t effect = event.effects_[GameEventData::EFFIDX_DEPATURE];
    const bool isLocal = event.target_ == GameEventData::Targets::City;
    if (!event.execute_ || effect == 0 || (isLocal && event.cityId_ != city.id_)) return passengers;
    const int32_t strength = isLocal ? 1 : 2;
    const int32_t percent = effect * strength;
    return percent > 0 ? passengers + passengers * percent / 100 + strength
                       : passengers * (percent + 100) / 100 - 1;
}

}  // namespace

void AppData::MakeReservers() {
    constexpr int32_t kLodgersFrom = 16, kLodgersUntil = 19;
    BookTourMembers(depatureTimeTable_);
    const FlightsByCity today = OwnRegularFlights(depatureTimeTable_, kToday);
    for (const auto& [city, flights] : today)
        for (const Ref<TimeTable>& flight : flights)
            flight->passengerList_.clear();
    BookLodgers(*this, today);
    for (const auto& [city, flights] : today)
        BookTravellers(CityData::Get(city), flights);
    const std::vector<Character*> guests =
        PickOvernightGuests(OwnRegularFlights(depatureTimeTable_, kTomorrow));
    if (map_().GetFinishedNum(data::ChipModel::ID_CHECKIN_COUNTER) > 0)
        for (const Ref<TimeTable>& flight : depatureTimeTable_)
            BookEmptiedSeats(*this, flight);

    Usher usher(*this);
    for (const Ref<TimeTable>& flight : depatureTimeTable_)
        ExpectPassengers(usher, flight);
    for (const QuestData& quest : QuestData::data())
        ExpectTour(*this, usher, quest);
    const GameCalender now = GetGameCalendar();
    for (const Character* guest : guests)
        usher.Expect(*guest, AnyTimeBetween(now.At(kLodgersFrom), now.At(kLodgersUntil))).stay_ = true;
    SortByTime(reservers_);

    if (S::CheckinTimeCount() < INT32_MAX) S::SetCheckinTimeCount(S::CheckinTimeCount() + 1);
    S::SetRackRoom(0);
}

// Walks by index, because a party that comes in may start an event that changes the list.
void AppData::UpdateReserver() {
    const int64_t now = HotelTime::Time();
    for (size_t i = 0; i < reservers_.size();) {
        if (reservers_[i]->time_ > now || !HasRoomToAppear(map_(), *reservers_[i])) {
            i++;
            continue;
        }
        const Ref<Reserver> party = reservers_[i];
        std::erase(reservers_, party);
        AppearCustomer(party, party->enter_.IsEmpty());
    }
}

// Each further passenger needs one point of appeal more than the one before. What is left gives a chance for
// one more.
int32_t AppData::GetPassengersNum(CityData& city) {
    const int32_t usual = city.GetTourismPopularity() + S::Popularity() * 90 / 100;
    int32_t appeal = usual * (90 + VfUtil::Random(21)) / 100;
    int32_t passengers = 3, price = 6;
    for (; appeal >= price; passengers++)
        appeal -= price++;
    if (appeal >= 1 && VfUtil::Random(price) < appeal) passengers++;

    for (const GameEventData& event : GameEventData::data())
        passengers = WithNews(passengers, event, city);
    return CheckGW() ? passengers * 110 / 100 + 2 : passengers;
}

}  // namespace tarnwick::ui
