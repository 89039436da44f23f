// Customers come onto the map: on foot at one end of the pavement, as passers-by who are bound for the other,
// or in a car that looks for a place to park.
#include "base/teskel/graph/Graph.h"
#include "base/teskel/math/VeltoMath.h"
#include "game/data/story/EventData.h"
#include "game/data/story/QuestData.h"
#include "game/game/flights/Reserver.h"
#include "game/game/human/Walkers.h"
#include "game/map/building/grounds/Parking.h"
#include "game/ui/Fukidashi.h"
#include "game/ui/appdata/Lottery.h"

namespace tarnwick::ui {

using namespace game::walkers;
using data::Character;
using data::QuestData;
using game::Human;
using game::Reserver;
using map::EntryPointInfo;
using map::GameMap;

namespace {

constexpr int32_t kStepsToNext = 20;  // at one entry point

// Mascots and mayors come only when the story sends them.
Character* PickResident() {
    // Candidates must be normal customers and residents who have been found already. Those who
    // belong to a group customer are left out here.
    Lottery<Character*> residents;
    for (Character& chara : Character::data()) {
        if (chara.CheckNormalCustomer() && chara.Check(Character::FLAG_RESIDENT) &&
            chara.state_ != Character::STATE_UNFINDED && !chara.CheckGroupCustomer() &&
            !chara.Check(Character::FLAG_VFAMILY | Character::FLAG_MAYOR))
            residents.Add(&chara);
    }
    // If nobody qualifies there is no lot, and the null makes AppearCustomer give up without
    // bringing anyone.
    const auto lot = residents.Pick();
    return lot ? lot->prize : nullptr;
}

// A tour can't take place without a flight. If the booking belongs to a tour quest but has no
// plan, the quest is called off, and true tells AppearCustomer to stop. Bookings without a quest,
// or with another type of quest, pass untouched.
bool CancelsTour(const Reserver& booking) {
    QuestData* quest = QuestData::Find(booking.questId_);
    if (!quest || quest->type_ != QuestData::Types::Tour || booking.plan_) return false;
    quest->CallOff(data::EventData::ID_GUESTS_LOST);
    return true;
}

// ---- The way along the pavement

struct Passage {
    // Cells, not positions on the screen. The gate stays Null if the drawn route has none to
    // offer.
    Location enter, exit, gate = Location::Null;
};

// Both the model and the cell have to match, so an exit marker that now stands where the entrance
// was doesn't count.
bool HasMarker(const GameMap& airport, int32_t modelId, const Location& cell) {
    return std::ranges::any_of(airport.entryPointData_[GameMap::kOnFoot], [&](const auto& marker) {
        return marker->modelId_ == modelId && marker->loc2_ == cell;
    });
}

// The route that was booked; none if the airport has changed so much that it no longer exists.
std::optional<Passage> BookedPassage(const GameMap& airport, const Reserver& booking) {
    // A booking that lacks one of the three cells has no route of its own, and AppearCustomer then
    // draws one with PickPassage.
    if (booking.enter_.IsEmpty() || booking.exit_.IsEmpty() || booking.gate_.IsEmpty()) return std::nullopt;
    if (!HasMarker(airport, ChipModel::ID_ENTRYPOINT_IN, booking.enter_) ||
        !HasMarker(airport, ChipModel::ID_ENTRYPOINT_OUT, booking.exit_) || !airport.GetGate(booking.gate_))
        return std::nullopt;
    return Passage{booking.enter_, booking.exit_, booking.gate_};
}

// How likely a route is. Few people come along the quay, and even fewer go from the quay to the street or
// back.
int32_t WeightOf(const GameMap& airport, const EntryPointInfo& route) {
    // Street to street weighs 100, quay to quay 100 / 3 = 33, and a route with just one end at the
    // quay 100 / 10 = 10.
    constexpr int32_t kUsual = 100;
    const bool fromQuay = airport.CheckPort(route.enter_.Xi, route.enter_.Yi);
    const bool toQuay = airport.CheckPort(route.exit_.Xi, route.exit_.Yi);
    return fromQuay != toQuay ? kUsual / 10 : fromQuay ? kUsual / 3 : kUsual;
}

// For someone who comes in, only gates marked in `gateIsSide_` are drawn. That list runs parallel
// to `gates_`, so index i must mean the same gate in both.
Location PickGate(const EntryPointInfo& route, bool comesIn) {
    Lottery<const map::Gate*> gates;
    for (size_t i = 0; i < route.gates_.size(); i++)
        if (!comesIn || route.gateIsSide_[i]) gates.Add(route.gates_[i].Get());
    const auto lot = gates.Pick();
    return lot ? Location(lot->prize->xi_, lot->prize->yi_) : Location::Null;
}

// Draws one of the pedestrian routes by its weight, then a gate on it. `comesIn` demands a route
// with a usable gate, and `atOnce` passes over the waiting time of the entry points. Without a
// suitable route the result is empty, and nobody appears.
std::optional<Passage> PickPassage(const GameMap& airport, const Character& chara, bool comesIn,
                                   bool atOnce) {
    Lottery<EntryPointInfo*> routes;
    for (const Ref<EntryPointInfo>& route : airport.entryPoints_[GameMap::kOnFoot]) {
        // Without a gate on the side, PickGate would have nothing to draw for someone who comes
        // in, so such a route is dropped beforehand.
        if (comesIn && std::ranges::count(route->gateIsSide_, true) == 0) continue;
        if (chara.type_ == Character::TYPE_BICYCLE && route->CheckRoutePort()) continue;
        if (atOnce || route->CheckAppearPossible()) routes.Add(route.Get(), WeightOf(airport, *route));
    }
    const auto lot = routes.Pick();
    if (!lot) return std::nullopt;
    EntryPointInfo& route = *lot->prize;
    // The wait starts anew even if `atOnce` ignored the old one, so that the next ordinary
    // passer-by keeps his distance.
    route.appearWait_ = kStepsToNext;
    return Passage{route.enter_, route.exit_, PickGate(route, comesIn)};
}

// The pointer to member chooses which end is compared: PlaceAtStart searches by entry, SendAlong
// by exit. If several routes share the cell, the first one is taken.
const EntryPointInfo* RouteWith(const GameMap& airport, Location EntryPointInfo::*end, const Location& cell) {
    for (const Ref<EntryPointInfo>& route : airport.entryPoints_[GameMap::kOnFoot])
        if ((*route).*end == cell) return route.Get();
    return nullptr;
}

// A booked passage holds only cells, so the route is looked up again for its exact position. If
// none starts there, the centre of the cell serves, and the direction is -1.
void PlaceAtStart(Human& passer, const Passage& passage) {
    const EntryPointInfo* route = RouteWith(passer.map_(), &EntryPointInfo::enter_, passage.enter);
    passer.Position = route ? route->GetEnterPosition(&passer) : passer.Map->GetCellCenter(passage.enter);
    passer.dir_ = route ? route->enterData_->dir_ : -1;
}

// Moves the passer-by to the place where he would be if he had been walking towards his entrance for this
// time.
void SkipAhead(Human& passer, const Location& gate, int64_t time) {
    // Must run after PlaceAtStart, since the first leg is measured from the current position.
    const Ref<map::Building> door = passer.map_().GetBuildingFromLocation(gate.Xi, gate.Yi);
    const bool isEntrance = door && door->ModelId() == ChipModel::ID_ENTRANCE;
    const Point goal = isEntrance ? door->GetCenter() : passer.Map->GetCellCenter(gate);
    // The time becomes a number of frames, which the legs of the route use up one after another.
    // With 50 frames and legs that need 30 and 40, the first is passed whole, and the 20 left lead
    // half way along the second. If time remains after the last leg, the passer-by stands at its
    // end.
    int64_t steps = time / AppData::FRAME_TIME;
    for (const Point& point : passer.GetRoute(goal.X, goal.Y)) {
        if (steps < 1) return;
        const PointF leg = PointF(point) - passer.Position;
        const int32_t needed = ToInt(leg.Length() / passer.GetMoveSpeed());
        // At least one step is left here, so a leg too short to need any goes to the second branch
        // and there is no division by zero.
        passer.Position =
            needed > steps ? passer.Position + leg * (static_cast<float>(steps) / static_cast<float>(needed))
                           : PointF(point);
        steps -= needed;
    }
}

// A cyclist never stops.
void SendAlong(Human& passer, const Passage& passage, bool atGate, bool isGuest) {
    // The exact end comes from the route. If no route ends in the cell any more, a cyclist heads
    // for its centre instead.
    const EntryPointInfo* route = RouteWith(passer.map_(), &EntryPointInfo::exit_, passage.exit);
    const Point end = route ? route->GetExitPosition(&passer) : Point(0, 0);
    if (passer.Character().type_ == Character::TYPE_BICYCLE) {
        WalkTo(passer, route ? end : passer.Map->GetCellCenter(passage.exit));
    } else {
        passer.task_().AddPasserRoute(passage.exit.Xi, passage.exit.Yi, passage.gate, atGate, isGuest, end.X,
                                      end.Y);
    }
    // Added after the walk, so that the passer-by vanishes only once he has come to the end of it.
    passer.task_().AddRemove();
}

// ---- What the booking says

void TakeSeat(Human& passenger) {
    // Links the person to the first entry of the flight's passenger list that names his character,
    // isn't in transit and has nobody yet. If a character is listed twice, a second person
    // therefore gets the second entry. Without a flight or a fitting entry nothing changes.
    if (!passenger.plan_) return;
    for (const Ref<game::TimeTable::Passenger>& entry : passenger.plan_->passengerList_) {
        if (entry->isTransit_ || entry->human_ || entry->chara_ != &passenger.Character()) continue;
        entry->human_ = RefTo(&passenger);
        return;
    }
}

void ApplyBooking(Human& customer, const Reserver& booking) {
    constexpr int32_t kSwagBag = 2;
    customer.thief_ = booking.thief_;
    if (booking.thief_) customer.backpack_ = kSwagBag;
    customer.reserved_ = !booking.guest_;
    customer.reservedStay_ = booking.stay_;
    customer.plan_ = booking.plan_;
    customer.inviteQuestId_ = booking.questId_;
    // The link goes both ways: the customer knows the quest's id, and the quest now knows the
    // person who came for it.
    if (customer.IsInvited()) QuestData::Get(booking.questId_).human_ = RefTo(&customer);

    if (customer.reserved_) {
        // The second kind of suitcase is for those who fly with one of the airport's own flights.
        // A booking without a plan, or with another's plane, gets the first kind.
        const bool fliesWithUs = customer.plan_ && !customer.plan_->IsOtherPlane();
        customer.baggage_ = fliesWithUs ? Human::Baggages::SuitCase2 : Human::Baggages::SuitCase;
        customer.backpack_ = customer.Character().gender_;
        customer.Character().notComeCount_ = 0;
    }
    // Has to follow the assignment of `plan_`, in whose list the seat is searched.
    TakeSeat(customer);
}

// Brings one more member of the booking, who copies the leader's place, route group, flight and
// quest. He gets no route of his own but tracks the leader. The leader must be in the world
// already, because the companion is added through it.
void AddCompanion(const Ref<Human>& leader, int32_t charaId) {
    const auto companion = New<Human>(leader->Map, Human::TYPE_CUSTOMER, charaId);
    companion->customerType_ = CustomerTypes::Departure;
    companion->Position = leader->Position;
    companion->routeGroup_ = leader->routeGroup_;
    companion->reserved_ = leader->reserved_;
    companion->forceGuest_ = leader->forceGuest_;
    companion->plan_ = leader->plan_;
    companion->inviteQuestId_ = leader->inviteQuestId_;
    companion->baggage_ = Human::Baggages::SuitCase2;
    companion->backpack_ = leader->Character().gender_;
    TakeSeat(*companion);
    // Companions on an international flight are marked for the security check, unless the leader
    // was invited by a quest.
    if (leader->plan_ && IsInternational(*leader->plan_) && !leader->IsInvited())
        companion->flag_ |= Human::FLAG_NEED_SECURTYCHECK;
    leader->GetWorld().Add(companion);
    companion->SetTrack(leader, Human::TrackPurposes::Group);
}

// Only one customer in an hour says how much he looks forward to it.
void ShowExcitement(AppData& app, Human& customer) {
    constexpr int32_t kFrames = 30;
    if (HotelTime::Time() - app.lastBoomCustomer_ <= GameCalender::TIME_HOUR) return;
    customer.SetFukidashi(Fukidashi::TANOSIMI, kFrames, 0);
    app.lastBoomCustomer_ = HotelTime::Time();
}

void CountThief() {
    constexpr int32_t kUntilPoliceAreOffered = 3;
    // The count is kept in S and goes on rising, so from the third thief on, each one tries the
    // event again.
    S::SetThiefAppearCount(S::ThiefAppearCount() + 1);
    if (S::ThiefAppearCount() >= kUntilPoliceAreOffered)
        AppData::TryExecEvent(data::EventData::ID_SECURITY_ROOM);
}

// ---- By car

// A car park that is more than half full is chosen less often, the less the fuller it is.
Ref<map::Building> PickCarPark(const GameMap& airport) {
    Lottery<Ref<map::Building>> parks;
    for (const Ref<map::Building>& park : airport.GetModelList(ChipModel::ID_PARKING)) {
        const int32_t full = park->GetExtension<map::building::Parking>()->GetFullRatio();
        // Easing runs from 100 to 0 over the 50 points above half full: a park at 50 percent still
        // has the full weight, one at 100 percent has none.
        parks.Add(park, velto::teskel::graph::Graph::Easing(100, 0, 50, full - 50, 0));
    }
    const auto lot = parks.Pick();
    return lot ? lot->prize : nullptr;
}

// The point where the car's lane meets the drive of the car park.
Point TurningFor(const Human& car, const map::Building& park) {
    const PointF barrier = park.GetUsagePosition(0, 0);
    // Two points give each line: one runs through the car to the RIGHT, the other through the
    // barrier DOWN. The car must therefore have its position before this is called.
    return Point(velto::teskel::math::VeltoMath::GetCrossLine(
        car.Position, car.Position + Dir::GetIsometricOffset(Dir::RIGHT), barrier,
        barrier + Dir::GetIsometricOffset(Dir::DOWN)));
}

Ref<Human> AppearCar(GameMap& airport, const Reserver& booking, bool forceGuest) {
    // Without a way in by road no car can come. If there are several, the first is used, and its
    // wait is set without being asked about.
    if (airport.entryPoints_[GameMap::kByRoad].empty()) return nullptr;
    EntryPointInfo& road = *airport.entryPoints_[GameMap::kByRoad].front();
    road.appearWait_ = kStepsToNext;

    const auto car = New<Human>(RefTo(&airport), Human::TYPE_VEHICLE, booking.vehicleId_);
    car->Position = road.GetEnterPosition(car.Get());
    car->dir_ = road.enterData_->dir_;
    car->routeGroup_ = Ways(ChipModel::RouteGroups::Road);
    car->forceGuest_ = forceGuest;
    // The booked people ride as crew entries of the car and aren't made into persons of their own
    // here.
    for (const int32_t charaId : booking.charas_)
        car->crew_.push_back({charaId, 1});

    // With a car park the car drives to the turning and parks. Without one it just passes through
    // to the exit and is removed there.
    if (const Ref<map::Building> park = PickCarPark(airport)) {
        const Point turning = TurningFor(*car, *park);
        car->carSpeed_ = car->GetMoveSpeed();
        car->task_().AddCarMove(turning.X, turning.Y, true);
        car->task_().AddParkingIn(0);
    } else {
        WalkTo(*car, road.GetExitPosition(car.Get()));
        car->task_().AddRemove();
    }
    airport.GetWorld().Add(car);
    return car;
}

}  // namespace

// The path of everyone who appears: choose the character, settle the passage, create the person,
// apply the booking, then give the tasks. A booking with a vehicle branches off to AppearCar. The
// result is null if there is no character, no passage or no road, or if a tour was called off.
Ref<Human> AppData::AppearCustomer(Character* chara, const Ref<Reserver>& reserver, bool gate,
                                   bool forceGuest) {
    // A copy, because `reserver` may be the entry of the list that is removed here.
    const Ref<Reserver> booking = reserver;
    // Taken out before any of the early returns, so a booking is used up even if nobody appears.
    std::erase(reservers_, booking);
    // A character that is passed in takes precedence over the first one of the booking, which must
    // name at least one.
    if (!chara) chara = booking ? &Character::Get(booking->charas_[0]) : PickResident();
    if (!chara) return nullptr;
    if (booking && booking->vehicleId_ != -1) return AppearCar(map_(), *booking, forceGuest);
    if (booking && CancelsTour(*booking)) return nullptr;

    // Whoever is to start at the gate gets a newly drawn route, even if one was booked.
    std::optional<Passage> passage = booking && !gate ? BookedPassage(map_(), *booking) : std::nullopt;
    // A customer with `forceGuest` alone needs a route with a gate too, but still has to wait
    // until an entry point is ready.
    if (!passage) passage = PickPassage(map_(), *chara, booking || gate || forceGuest, gate || booking);
    if (!passage) return nullptr;

    const auto customer = New<Human>(RefTo(&map_()), Human::TYPE_CUSTOMER, chara->id_);
    customer->forceGuest_ = forceGuest;
    PlaceAtStart(*customer, *passage);
    if (booking) ApplyBooking(*customer, *booking);
    // Between placing and sending: it needs the starting position, and the tasks are to begin
    // where the skipped time ends.
    if (booking && booking->skipTime_ > 0) SkipAhead(*customer, passage->gate, booking->skipTime_);
    SendAlong(*customer, *passage, gate, forceGuest || (booking && booking->guest_));
    world_->Add(customer);
    if (!booking) return customer;

    // Entry 0 is the customer himself. The others come only now, because they copy his position
    // after the skip and need him in the world.
    for (int32_t i = 1; i < booking->charas_.Length(); i++)
        AddCompanion(customer, booking->charas_[i]);
    if (booking->boom_) ShowExcitement(*this, *customer);
    if (booking->thief_) CountThief();
    return customer;
}

// The booking must not be null here, since its own wish to start at the gate is read.
Ref<Human> AppData::AppearCustomer(const Ref<Reserver>& reserver, bool gate) {
    return AppearCustomer(nullptr, reserver, gate || reserver->apeearGate_, false);
}

Ref<Human> AppData::AppearCustomer(Character* chara, bool gate, bool forceGuest) {
    return AppearCustomer(chara, nullptr, gate, forceGuest);
}

}  // namespace tarnwick::ui
