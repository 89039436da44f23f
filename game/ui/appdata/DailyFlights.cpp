// Who flies in today: the airlines that hold a landing slot, companies of friendly cities that look in, and
// now and then one of the three guests.
#include <deque>
#include <set>

#include "base/teskel/util/collections/ArrayUtil.h"
#include "game/S.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/story/GameEventData.h"
#include "game/map/GameMap.h"
#include "game/ui/appdata/Flights.h"

namespace tarnwick::ui::flights {
namespace {

using data::ChipModel;
using velto::teskel::util::ArrayUtil;

bool HasWayOut(AppData& app) {
    return app.GetArrivalCounters() > 0 || app.GetBeltConveyors() > 0;
}

// Foreign passengers need an immigration counter in addition to a way out, domestic ones only the
// way out.
bool CanLeaveAircraft(AppData& app, const CityData& from) {
    return HasWayOut(app) && (IsDomestic(from) || app.GetImmigrationCounters() > 0);
}

// ---- The airlines with a landing slot

bool IsKnownAtHome(const Character* resident) {
    return IsFound(*resident) || resident->Check(Character::FLAG_CITY_FIND);
}

bool IsTravelBoom() {
    return data::GameEventData::data().FirstWhere([](const data::GameEventData& event) {
        return event.execute_ && event.Check(data::GameEventData::FLAG_TOURISM);
    });
}

// First everybody once. If that isn't enough, some again, and fans more often than others.
std::vector<Character*> Travellers(const CityData& city, int32_t count) {
    std::vector<Character*> all;
    Lottery<Character*> again;
    // Residents the player hasn't heard of stay at home unless stealthCome_ is set.
    for (Character* resident : city.residents_) {
        if (!IsKnownAtHome(resident) && !resident->stealthCome_) continue;
        all.push_back(resident);
        // The weight 0 keeps a mayor from being chosen a second time.
        again.Add(resident, resident->Check(Character::FLAG_MAYOR) ? 0 : resident->repeater_ + 100);
    }
    for (Character* resident : again.PickMany(count - CountOf(all), 75))
        all.push_back(resident);
    // Mixes the repeated travellers with the rest, since Fill takes people from the front. The
    // list can be longer than count; those for whom no seat is left simply don't fly.
    ArrayUtil::Shuffle(all);
    return all;
}

// Works in three rounds: plan the flights of all airlines, fill them, then decide who ends his
// journey here. Plan must be through with every airline before Fill begins, because Spread can
// still add passengers to flights planned earlier. Make adds to the members and never empties
// them, so an object serves for one call.
class ContractFlights {
public:
    explicit ContractFlights(AppData& app) : app_(app) {}

    Flights Make() {
        // An id of -1 is a slot without an airline. Airlines without a city are passed over too,
        // as Plan needs their city.
        for (const int32_t id : app_.OpenSlots())
            if (id != -1 && AirlineData::Get(id).city_ != -1) Plan(AirlineData::Get(id));
        ArrayUtil::Shuffle(planned_);
        Flights arrivals;
        for (const Planned& flight : planned_)
            arrivals.push_back(Fill(flight));
        // Waits until all flights are filled, because the people aboard are collected over all
        // flights of an airline.
        for (Contract& contract : contracts_)
            LetSomeLeave(contract);
        return arrivals;
    }

private:
    struct Contract {
        AirlineData& airline;
        CityData& city;
        std::vector<Character*> waiting = {};
        std::vector<Ref<TimeTable::Passenger>> aboard = {};
        int32_t leavingMin = 0, leavingMax = 0;  // passengers who end their journey here
    };
    struct Planned {
        Contract* contract;
        int32_t passengers;
    };

    void Plan(AirlineData& airline) {
        Contract& contract = contracts_.emplace_back(Contract{airline, CityData::Get(airline.city_)});
        // This airline makes a single flight with every resident the player has found. Its
        // leavingMax stays 0, so LetSomeLeave does nothing for it.
        if (airline.id_ == AirlineData::ID_VELTO) {
            for (Character* resident : contract.city.residents_)
                if (IsFound(*resident)) contract.waiting.push_back(resident);
            planned_.push_back({&contract, CountOf(contract.waiting)});
            return;
        }
        const int32_t extra =
            app_.map_().GetFinishedNum(ChipModel::ID_CONTROL_TOWER) + (S::PublictyValue() > 0);
        const int32_t demand = contract.city.GetPassengerNum();
        // Rounds up, so that everybody finds a seat, and adds the extra flights. A demand of 25
        // with 10 seats and one extra makes 3 + 1 = 4 flights for 27 passengers.
        const int32_t flights = Div(demand + airline.seatNum_ - 1, airline.seatNum_) + extra;
        const int32_t passengers = demand + 2 * extra;
        // If nobody can leave the aircraft, both limits stay 0. Otherwise, of 27 passengers, from
        // 0 to 27 end their journey here, and during a boom from 21 to 27.
        if (CanLeaveAircraft(app_, contract.city)) {
            contract.leavingMin = IsTravelBoom() ? passengers * 80 / 100 : 0;
            contract.leavingMax = passengers;
        }
        // Each flight starts with one passenger, which is why Spread gets only the remainder: 27 -
        // 4 = 23 in the example above.
        for (int32_t i = 0; i < flights; i++)
            planned_.push_back({&contract, 1});
        Spread(passengers - flights, airline.seatNum_);
        contract.waiting = Travellers(contract.city, passengers);
    }

    // Distributes passengers over all flights that are planned so far, also those of other airlines.
    // Passengers who find no seat don't come.
    void Spread(int32_t passengers, int32_t seats) {
        for (; passengers > 0; passengers--) {
            std::vector<Planned*> withRoom;
            for (Planned& flight : planned_)
                if (flight.passengers < seats) withRoom.push_back(&flight);
            if (withRoom.empty()) return;
            Any(withRoom)->passengers++;
        }
    }

    Ref<TimeTable> Fill(const Planned& flight) {
        Contract& contract = *flight.contract;
        // If the player knows only one person in that city, the same face would fill the aircraft. So half of
        // the seats stay empty.
        const bool isHalved = contract.airline.id_ != AirlineData::ID_VELTO &&
                              std::ranges::count_if(contract.city.residents_, IsKnownAtHome) <= 1;
        const Ref<TimeTable> arrival = app_.AddFlightPlan(&contract.airline);
        // Halving rounds up, so 7 become 4 and a single passenger stays. The loop also ends when
        // nobody is waiting any more, even if seats are left.
        for (int32_t seats = isHalved ? (flight.passengers + 1) / 2 : flight.passengers;
             seats > 0 && !contract.waiting.empty(); seats--) {
            arrival->AddCrewPassenger(contract.waiting.front()->id_);
            contract.waiting.erase(contract.waiting.begin());
            // Keeps hold of the passenger just added. It is the same object as on the flight's
            // list, so a change in LetSomeLeave takes effect on the flight.
            contract.aboard.push_back(arrival->passengerList_.back());
        }
        return arrival;
    }

    static void LetSomeLeave(Contract& contract) {
        if (contract.leavingMax <= 0) return;
        // Both limits are included: 21 and 27 give 21 + Random(7). Those chosen are taken out of
        // aboard, and the loop ends early if fewer people got a seat.
        int32_t leaving = contract.leavingMin + VfUtil::Random(contract.leavingMax - contract.leavingMin + 1);
        for (; leaving > 0 && !contract.aboard.empty(); leaving--)
            TakeAny(contract.aboard)->isTransit_ = false;
    }

    AppData& app_;
    // Planned holds pointers to these elements. A deque leaves them valid when another contract is
    // added at the end, a vector could move them.
    std::deque<Contract> contracts_;
    std::vector<Planned> planned_;
};

// ---- Companies without a slot

int32_t ChanceOfVisit(const CityData& city) {
    // Friendship in percent of its maximum: 45 of 150 is 30 percent and gives a chance of 10, full
    // friendship gives 40, and below 30 percent nobody comes.
    const int32_t friendship = Div(city.friendship_ * 100, city.friendshipMax_);
    return friendship >= 100 ? 40 : friendship >= 30 ? 10 : 0;
}

std::vector<AirlineData*> PickVisitors() {
    return AirlineData::data().Where([](const AirlineData& airline) {
        return IsFound(airline) && airline.IsCompany() && airline.city_ != -1 &&
               airline.id_ != AirlineData::ID_VELTO && !airline.CheckLandingSlot() &&
               VfUtil::Random(100) < ChanceOfVisit(CityData::Get(airline.city_));
    });
}

// Null if the airport has no regular customers in the airline's city.
Ref<TimeTable> AddVisit(AppData& app, AirlineData& airline) {
    const CityData& city = CityData::Get(airline.city_);
    Lottery<Character*> regulars;
    for (Character* resident : city.residents_)
        if (IsRegular(*resident)) regulars.Add(resident);

    // The flight is created with its first passenger, so an airline without regulars leaves no
    // empty flight behind.
    Ref<TimeTable> arrival;
    for (int32_t seat = 0; seat < airline.seatNum_; seat++) {
        const auto lot = regulars.Pick();
        if (!lot) break;
        if (!arrival) arrival = app.AddFlightPlan(&airline);
        // If passengers can't leave the aircraft, all fly on, otherwise about half. A mayor always
        // flies on and comes once only, while others lose half their weight each time.
        const bool fliesOn = !CanLeaveAircraft(app, city) || VfUtil::Random(2) == 0;
        const bool isMayor = lot->prize->Check(Character::FLAG_MAYOR);
        arrival->AddCrewPassenger(lot->prize->id_, fliesOn || isMayor);
        lot->weight = isMayor ? 0 : lot->weight / 2;
    }
    return arrival;
}

// An airline that has never been here before comes first in the day, so that the player is there to see it.
void SpreadOverDay(Flights& arrivals) {
    constexpr int32_t kFirstHour = 9, kMinutes = 9 * 60;
    ArrayUtil::Shuffle(arrivals);
    std::set<int32_t> met;
    for (auto flight = arrivals.begin(); flight != arrivals.end(); ++flight) {
        const AirlineData& airline = *(*flight)->airlineCompany_;
        if (airline.comingEvent_ && airline.id_ != AirlineData::ID_VELTO) continue;
        // Only the first flight of an airline moves. The rotation pushes the flights before it
        // back by one place, and these have been looked at already, so the loop misses none.
        if (met.insert(airline.id_).second) std::rotate(arrivals.begin(), flight, flight + 1);
    }
    int32_t minute = 0;
    // Four flights land 0, 135, 270 and 405 minutes after nine. Rounding down keeps the last one
    // before 18:00, and with no flights the division isn't reached.
    for (const Ref<TimeTable>& flight : arrivals) {
        flight->time_ = HotelTime::Calender().At(kFirstHour, minute);
        minute += kMinutes / CountOf(arrivals);
    }
}

// ---- The guests

bool IsOnTrial(int32_t id) {
    // A test switch brings its airline every day, whatever the date and the waiting time.
    return (id == AirlineData::ID_ZENTRIK && S::ZentrikTest() == 1) ||
           (id == AirlineData::ID_GORREL && S::GorrelTest() == 1) ||
           (id == AirlineData::ID_AIRSHIP && S::AirshipTest() == 1);
}

// Each of the three comes on a fixed first day, and later by chance: the longer it was away, the more likely.
// Null if none comes today.
AirlineData* ChooseGuest() {
    if (S::RandomAirlineWait() > 0) S::SetRandomAirlineWait(S::RandomAirlineWait() - 1);
    AirlineData* chosen = nullptr;
    Lottery<AirlineData*> known;
    for (const auto& [id, year, month] : AirlineData::RANDOM_AIRLINES) {
        AirlineData& guest = AirlineData::Get(id);
        if (IsFound(guest)) {
            // The days are counted even while the common waiting time runs. The first day away
            // gives a weight of 110, the fifth 150, and AddGuest sets the count back to 0.
            known.Add(&guest, static_cast<int32_t>(++guest.notComingDays_ * 10 + 100));
        } else if (HotelTime::Calender().CheckTime(year, month, 0)) {
            guest.ChangeState(AirlineData::STATE_FINDED);
            chosen = &guest;
        }
        if (IsOnTrial(id)) chosen = &guest;
    }
    // A first visit or a trial goes ahead at once. The others need the waiting time to be over and
    // then a chance of one in six.
    if (chosen || S::RandomAirlineWait() > 0 || VfUtil::Random(6) != 0) return chosen;
    const auto lot = known.Pick();
    return lot ? lot->prize : nullptr;
}

// Regular customers from everywhere. Neighbours of the airport come seldom, and hardly anybody is chosen
// twice.
void FillWithRegulars(AppData& app, TimeTable& arrival) {
    Lottery<Character*> regulars;
    for (Character& chara : Character::data()) {
        if (!IsRegular(chara) || !TravelsFreely(chara)) continue;
        const CityData* home = CityData::Find(chara.city_);
        // Everybody on this flight ends his journey here, so foreigners can come only if there is
        // an immigration counter. A character without a known home city is let through.
        if (home && !IsDomestic(*home) && app.GetImmigrationCounters() == 0) continue;
        regulars.Add(&chara, chara.Check(Character::FLAG_RESIDENT) ? 10 : 100);
    }
    for (const Character* chara : regulars.PickMany(arrival.airlineCompany_->seatNum_, 0))
        arrival.AddCrewPassenger(chara->id_, false);
}

void AddGuest(AppData& app, AirlineData& guest) {
    const bool hasCounters = HasWayOut(app) && app.map_().GetFinishedNum(ChipModel::ID_CHECKIN_COUNTER) > 0;
    // Leaves before a flight is planned and before the days are reset, so the airship's weight
    // keeps growing until it can be received.
    if (guest.id_ == AirlineData::ID_AIRSHIP && !hasCounters) return;
    const Ref<TimeTable> arrival = app.AddFlightPlan(&guest, HotelTime::Calender().At(8, 50));
    if (guest.id_ == AirlineData::ID_GORREL) {
        arrival->AddCrewPassenger(Character::ID_GORREL);
    } else if (guest.id_ == AirlineData::ID_ZENTRIK) {
        arrival->AddCrewPassenger(Character::ID_ZENTRIK);
    } else {
        FillWithRegulars(app, *arrival);
    }
    guest.notComingDays_ = 0;
}

}  // namespace

void AddDailyArrivals(AppData& app) {
    Flights arrivals = ContractFlights(app).Make();
    std::vector<AirlineData*> visitors = PickVisitors();
    // A second try if nobody came. For a single airline with a chance of 10 percent this makes 19
    // percent in all.
    if (visitors.empty()) visitors = PickVisitors();
    for (AirlineData* airline : visitors)
        if (const Ref<TimeTable> visit = AddVisit(app, *airline)) arrivals.push_back(visit);
    // The guest is added afterwards, since SpreadOverDay would replace the fixed time of 8:50.
    SpreadOverDay(arrivals);
    if (AirlineData* guest = ChooseGuest()) AddGuest(app, *guest);
}

}  // namespace tarnwick::ui::flights
