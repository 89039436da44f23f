// Who flies today and in which class, and who comes this evening because he flies tomorrow.
#include <map>

#include "base/teskel/util/collections/ArrayUtil.h"
#include "game/S.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/TourData.h"
#include "game/data/story/GameEventData.h"
#include "game/data/story/QuestData.h"
#include "game/game/Human.h"
#include "game/map/GameMap.h"
#include "game/ui/appdata/Flights.h"

namespace tarnwick::ui {

using namespace flights;
using data::GameEventData;
using data::QuestData;
using data::TourData;
using game::Human;

namespace {

using FlightsByCity = std::map<int32_t, Flights>;

constexpr int32_t kRepeatPercent = 80;  // the part of its weight that a character keeps when it is chosen

// Without a plane the capacity counts as 0, so the result is zero or, with passengers on the list,
// negative. Callers therefore compare it as a limit and don't test for exactly zero.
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

// Groups the matching flights by city id. A city without such a flight gets no entry, so no list
// in the result is empty, and the map hands out the cities in ascending order of id.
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
    // The weights below depend on this order: the first flight of the day gets 100, the next 50,
    // then 25, 12, 6, 3 and 1. From the eighth flight on the weight is 0.
    SortByTime(flights);
    Lottery<Ref<TimeTable>> choice;
    for (int32_t weight = 100; const Ref<TimeTable>& flight : flights)
        choice.Add(flight, std::exchange(weight, weight / 2));

    for (const Ref<Human>& human : app.world_->GetObjects<Human>()) {
        if (human->type_ != Human::TYPE_CUSTOMER || human->customerType_ != Human::CustomerTypes::Stay)
            continue;
        const auto lot = choice.Pick();
        if (!lot) return;
        // Ties the booking to the agent who is already in the building, and the next line gives
        // that agent his flight.
        Book(*lot->prize, human->Character()).human_ = human;
        human->plan_ = lot->prize;
        // A full flight leaves the draw. Once every flight is full, Pick finds nothing and the
        // remaining lodgers go without a booking.
        if (FreeSeats(*lot->prize) <= 0) lot->weight = 0;
    }
}

// Builds a new lottery at each call, so the weight that a neighbour loses while one city is served
// doesn't count for the next city.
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
    // A count of zero or below draws nobody. If the candidates run out, the result is shorter than
    // count, and BookTravellers has to cope with that.
    while (CountOf(drawn) < count) {
        const auto lot = candidates.Pick();
        if (!lot) break;
        drawn.push_back(lot->prize);
        lot->Fade(kRepeatPercent);
        // This changes the character as well as his ticket: with the number at 0 he no longer
        // passes isTourist in a later draw, and BookEmptiedSeats gives him only its basic weight.
        // Neighbours stay in the draw, so the same one can be drawn again.
        if (isTourist(*lot->prize)) lot->weight = lot->prize->stayTouristNum_ = 0;
    }
    return drawn;
}

// How many passengers each flight gets. Every flight gets at least one, and good service attracts more.
std::vector<int32_t> ShareOut(const Flights& flights, int32_t count) {
    // Flights that already carry lodgers are passed over in this first round. If count runs out,
    // the flights further back stay at 0.
    std::vector<int32_t> shares(flights.size());
    for (size_t i = 0; i < flights.size() && count > 0; i++)
        if (flights[i]->passengerList_.empty()) shares[i] = 1, count--;
    for (; count > 0; count--) {
        // Built anew for every passenger, because each one handed out can fill a flight. Service 0
        // weighs 100 and service 10 weighs 150, so the second flight gets about three passengers
        // for every two of the first.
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
    // Service 25 turns into 10 with 5 percent secured, then into 2 with 10 percent, which makes
    // 12. After four rounds the loop ends and the rest counts in full: service 100 goes through
    // 47, 21 and 8 to 1, which makes 21.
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
    // Lodgers count towards the demand. With a demand of 10, two flights, 3 lodgers and 20 free
    // seats, 7 more are wanted. The result can be negative if the lodgers exceed the demand; then
    // the two calls below hand out nothing.
    const int32_t wanted =
        std::min(std::max(AppData::GetPassengersNum(city), CountOf(flights)) - booked, free);
    std::vector<Character*> travellers = PickTravellers(city, wanted);
    std::vector<int32_t> shares = ShareOut(flights, wanted);
    for (size_t i = 0; i < flights.size(); i++) {
        // There may be fewer travellers than shares, so either can end the loop.
        for (; shares[i] > 0 && !travellers.empty(); shares[i]--)
            Book(*flights[i], *TakeAny(travellers));
        if (const Ref<Airplane>& plane = flights[i]->plane_) plane->lastCruiseCrewMax_ = plane->GetCapacity();
    }
    // Runs after all bookings, so that lodgers have the same chance of first class as the
    // travellers. Each passenger is drawn for separately.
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
        // GetPassengersNum contains chance, so this is a figure of its own and a later call for
        // the same city can give another one.
        const int32_t passengers = AppData::GetPassengersNum(CityData::Get(city));
        // With 10 passengers the draw is from 0 to 4. News can push the number below zero, and the
        // max keeps the argument of Random at 1 or more.
        const int32_t count =
            S::StayTest() == 1 ? passengers : VfUtil::Random(std::max(passengers, 0) * 40 / 100 + 1);
        for (Character* guest : Neighbours().PickMany(count, kRepeatPercent))
            guests.push_back(guest);
    }
    // Without this the guests would stand in the order of the city ids.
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
    // Counts over all arrivals that are linked to this departure. If 12 of 30 passengers are not
    // in transit, 12 seats are sold again.
    int64_t emptied = 0;
    for (const Ref<TimeTable>& arrival : app.arriveTimeTable_)
        if (arrival->departure_ == flight)
            emptied +=
                std::ranges::count_if(arrival->passengerList_, [](auto& one) { return !one->isTransit_; });

    Lottery<Character*> residents;
    // Only residents whom the player has found can be booked. One with a stayTouristNum_ of 0
    // weighs 50, one with 3 weighs 200.
    for (Character* resident : CityData::Get(airline.city_).residents_)
        if (IsFound(*resident)) residents.Add(resident, 50 + 50 * resident->stayTouristNum_);
    for (; emptied > 0; emptied--) {
        const auto lot = residents.Pick();
        if (!lot) return;
        Book(*flight, *lot->prize);
        lot->weight = lot->weight * kRepeatPercent / 100;
    }
}

int32_t WithNews(int32_t passengers, const GameEventData& event, const CityData& city) {
    const int32_t effect = event.effects_[GameEventData::EFFIDX_DEPATURE];
    const bool isLocal = event.target_ == GameEventData::Targets::City;
    if (!event.execute_ || effect == 0 || (isLocal && event.cityId_ != city.id_)) return passengers;
    // An event that isn't bound to one city counts double. With 20 passengers and an effect of 10,
    // a local event gives 20 + 2 + 1 = 23 and a general one 20 + 4 + 2 = 26. An effect of -10
    // gives 17 or 15. The result can fall below zero.
    const int32_t strength = isLocal ? 1 : 2;
    const int32_t percent = effect * strength;
    return percent > 0 ? passengers + passengers * percent / 100 + strength
                       : passengers * (percent + 100) / 100 - 1;
}

}  // namespace

// The order matters. Lodgers are booked after the lists are cleared, or they would be lost, and
// before the travellers, because BookTravellers subtracts them from the demand and from the free
// seats. The overnight guests are only returned and get no booking here.
std::vector<Character*> flights::BookPassengers(AppData& app) {
    BookTourMembers(app.depatureTimeTable_);
    const FlightsByCity today = OwnRegularFlights(app.depatureTimeTable_, kToday);
    for (const auto& [city, flights] : today)
        for (const Ref<TimeTable>& flight : flights)
            flight->passengerList_.clear();
    BookLodgers(app, today);
    for (const auto& [city, flights] : today)
        BookTravellers(CityData::Get(city), flights);
    const std::vector<Character*> guests =
        PickOvernightGuests(OwnRegularFlights(app.depatureTimeTable_, kTomorrow));
    if (app.map_().GetFinishedNum(data::ChipModel::ID_CHECKIN_COUNTER) > 0)
        for (const Ref<TimeTable>& flight : app.depatureTimeTable_)
            BookEmptiedSeats(app, flight);
    return guests;
}

// Each further passenger needs one point of appeal more than the one before. What is left gives a chance for
// one more.
int32_t AppData::GetPassengersNum(CityData& city) {
    const int32_t usual = city.GetTourismPopularity() + S::Popularity() * 90 / 100;
    // Varies the usual appeal between 90 and 110 percent.
    int32_t appeal = usual * (90 + VfUtil::Random(21)) / 100;
    // Three passengers come for nothing and the fourth costs 6. An appeal of 20 pays 6 and 7,
    // which makes five passengers with 7 left over. The next would cost 8, so a sixth comes with a
    // chance of 7 in 8.
    int32_t passengers = 3, price = 6;
    for (; appeal >= price; passengers++)
        appeal -= price++;
    if (appeal >= 1 && VfUtil::Random(price) < appeal) passengers++;

    // Each event works on the result of the one before, so several events at once add up like
    // compound interest.
    for (const GameEventData& event : GameEventData::data())
        passengers = WithNews(passengers, event, city);
    return CheckGW() ? passengers * 110 / 100 + 2 : passengers;
}

}  // namespace tarnwick::ui
