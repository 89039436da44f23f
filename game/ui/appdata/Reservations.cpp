// The morning's reservations: when and where each of today's passengers and guests appears on the map.
#include "game/S.h"
#include "game/data/flights/TourData.h"
#include "game/data/story/QuestData.h"
#include "game/game/flights/Reserver.h"
#include "game/map/GameMap.h"
#include "game/ui/appdata/Flights.h"

namespace tarnwick::ui {

using namespace flights;
using data::QuestData;
using data::TourData;
using game::Reserver;

namespace {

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
    // Those of an earlier day have been here, though a save no longer knows who has left.
    if (flight->questId_ != -1 || flight->IsOver() || DaysAhead(*flight) < kToday) return;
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

}  // namespace

void AppData::MakeReservers() {
    constexpr int32_t kLodgersFrom = 16, kLodgersUntil = 19;
    const std::vector<Character*> guests = BookPassengers(*this);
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

}  // namespace tarnwick::ui
