// The ground crew: it finds hangars, sends fuel and bags out to aircraft, and clears runways.
#include "game/data/flights/VehicleData.h"
#include "game/game/flights/Airplane.h"
#include "game/game/human/Baggage.h"
#include "game/ui/appdata/Flights.h"
#include "game/ui/appdata/step/Rules.h"

namespace tarnwick::ui::step {
namespace {

using data::VehicleData;
using game::baggage::Hatch;
using game::walkers::CellsBetween;
using Bags = TimeTable::Passenger::BaggageStates;
using RouteGroups = ChipModel::RouteGroups;

// The plan is tested for null before its type and time are read, because an aircraft may stand
// here without one. Arrivals don't count, nor do departures whose appear time is still ahead.
bool IsGettingReady(const Human& agent, int64_t now) {
    return agent.type_ == Human::TYPE_PLANE && agent.state_ == Human::STATE_HOME && agent.plan_ &&
           agent.plan_->type_ == TimeTable::Types::Departure && now >= agent.plan_->GetAppearTime();
}

// ---- Fuel

// The tanker comes from behind the aircraft, and drives backwards when it leaves.
void SendFuel(AppData& app, Human& plane) {
    constexpr float kFullSpeed = 100;
    const auto truck = New<Human>(plane.Map, Human::TYPE_VEHICLE, VehicleData::ID_FUEL);
    // Two steps further round the ring of directions; the remainder keeps the result below
    // Dir::END.
    const Point back = Dir::GetIsometricOffset((plane.dir_ + 2) % Dir::END);
    const map::PointF stop = plane.GetFuelPoint(), away = plane.GetFuelPoint() + back * 40;
    truck->routeGroup_ = Ways(RouteGroups::Apron);
    truck->dir_ = plane.dir_;
    // The truck starts 10 units behind the fuel point, drives up to it, and at the end backs off
    // to 40 units behind.
    truck->Position = plane.GetFuelPoint() + back * 10;
    truck->task_().AddMove(stop.X, stop.Y, kFullSpeed);
    truck->task_().AddDir(plane.dir_);
    truck->task_().AddRefuel(plane);
    truck->task_().AddMove(away.X, away.Y, kFullSpeed);
    // ServeAircraft sends a truck only while this is empty, so setting it here prevents a second
    // one on the next step.
    plane.fuelCar_ = app.world_->Add(truck);
}

// ---- Bags

// Whether all passengers have handed in their bags.
bool AreBagsWaiting(const TimeTable& flight) {
    const auto& passengers = flight.passengerList_;
    const auto state = [](const Ref<TimeTable::Passenger>& one) { return one->baggageState_; };
    // With two bags in stock and one still with its owner, this is false; once the third is handed
    // in, it is true. SendBags then marks all three as loading, the first count drops to 0, and no
    // second cart goes out.
    return std::ranges::count(passengers, Bags::Stock, state) > 0 &&
           std::ranges::count(passengers, Bags::Customer, state) == 0;
}

// Of the counters that have taken bags for this flight, the one nearest to the aircraft.
Location WhereBagsAre(const Human& plane) {
    const Location stand = plane.GetLocation();
    Location nearest = Location::Null;
    for (const Ref<TimeTable::Passenger>& passenger : plane.plan_->passengerList_) {
        const Location& counter = passenger->baggageCounter_;
        // Passengers without a counter are passed over. On a tie the counter found first stays,
        // and if there is none at all, the aircraft's own place is returned.
        if (!counter.IsEmpty() &&
            (nearest.IsEmpty() || CellsBetween(counter, stand) < CellsBetween(nearest, stand)))
            nearest = counter;
    }
    return nearest.IsEmpty() ? stand : nearest;
}

// The hatches from which the aircraft can be reached, or all of them if there is no such hatch.
std::vector<Hatch> HatchesFor(const Human& plane) {
    const std::vector<Hatch> all = game::baggage::Hatches(plane.map_());
    std::vector<Ref<Building>> walls;
    for (const Hatch& hatch : all)
        walls.push_back(hatch.wall);
    auto& routes = *plane.map_().Route();
    const Location stand = plane.GetLocationOnMap();
    std::vector<Hatch> reachable;
    // The search runs outward from the aircraft, over apron and taxiway, with no limit on
    // distance. It is asked only for walls from the list above, so each result can be matched to a
    // hatch again.
    for (const auto& way :
         routes.GetPassableBuildings(nullptr, stand.Xi, stand.Yi,
                                     Ways(RouteGroups::Apron, RouteGroups::Taxiway), walls, routes.kNoLimit))
        reachable.push_back(*std::ranges::find(all, game::walkers::FacilityOf(way.Building), &Hatch::wall));
    return reachable.empty() ? all : reachable;
}

// Best is a hatch on the airport's own land and near the bags.
int32_t Fitness(const Hatch& hatch, const Location& bags) {
    const bool isOurs = hatch.wall->map_().CheckLot(hatch.Outside().Xi, hatch.Outside().Yi);
    // A hatch on foreign land has its ground value divided by 100, so it is chosen only if the
    // others are very poor. The floor of 1 keeps the fitness positive after that division.
    return std::max(hatch.WeightFrom(bags, isOurs ? hatch.Ground() : hatch.Ground() / 100), 1);
}

void SendBags(AppData& app, const Human& plane) {
    const std::vector<Hatch> hatches = HatchesFor(plane);
    // Leaving here, before any bag is marked, keeps the bags in stock, so the next call tries
    // again.
    if (hatches.empty()) return;
    const Location bags = WhereBagsAre(plane);
    const Hatch hatch = std::ranges::max(hatches, {}, [&](const Hatch& one) { return Fitness(one, bags); });

    const Ref<Human> cart = game::baggage::MakeCarrier(plane);
    cart->dir_ = hatch.dir;
    cart->Position = hatch.Mouth();
    for (const Ref<TimeTable::Passenger>& passenger : plane.plan_->passengerList_) {
        if (passenger->baggageState_ != Bags::Stock) continue;
        cart->carry_.push_back(static_cast<Human::Baggages>(passenger->baggage_));
        // Marked in the same loop that puts the bag on the cart, so that each bag is carried once.
        passenger->baggageState_ = Bags::Loading;
    }
    // The tasks are queued in working order: go to the aircraft, wait, load, and return to the
    // same hatch.
    game::walkers::WalkTo(*cart, plane.GetBaggagePoint());
    cart->task_().AddWait(cart->type_ == Human::TYPE_VEHICLE ? 10 : 20);
    cart->task_().AddLoading();
    game::walkers::WalkTo(*cart, hatch.Mouth());
    app.world_->Add(cart);
}

}  // namespace

// An aircraft keeps the hangar in which it stands, or to which it is on its way.
void AssignHangars(AppData& app) {
    // Lost hangars are cleared for all aircraft first, so that the second loop gives each of them
    // a new one in the same call.
    for (const Ref<game::Airplane>& plane : app.airplanes_)
        if (plane->hangar_ &&
            (plane->hangar_->IsDisposed() || plane->hangar_->ModelId() != ChipModel::ID_HANGAR))
            plane->hangar_ = nullptr;
    for (const Ref<game::Airplane>& plane : app.airplanes_) {
        if (plane->hangar_) continue;
        // Asked again for each aircraft, because the assignment just made can change what is
        // vacant. When nothing is left, the remaining aircraft go without until a later call.
        const auto vacant = app.GetVacantHangars();
        if (vacant.empty()) return;
        const Ref<Human> agent = app.GetAirplaneObject(plane);
        plane->hangar_ =
            agent && std::ranges::count(vacant, agent->hangar_) > 0 ? agent->hangar_ : Any(vacant);
    }
}

void ServeAircraft(AppData& app) {
    const int64_t now = HotelTime::Time();
    std::vector<Ref<Human>> planes;
    for (const Ref<Human>& agent : app.world_->GetObjects<Human>())
        if (IsGettingReady(*agent, now)) planes.push_back(agent);
    // Fuel and bags don't wait for each other: both can set out in the same call.
    for (const Ref<Human>& plane : planes)
        if (!plane->fuelCar_ && plane->fuel_ < 100) SendFuel(app, *plane);
    for (const Ref<Human>& plane : planes)
        if (AreBagsWaiting(*plane->plan_)) SendBags(app, *plane);
}

void ReleaseRunways(AppData& app) {
    // A wait of 3 frees the runway on the third call. At 0 the countdown rests, so the runway is
    // freed once per wait.
    for (const Ref<map::RunWay>& runway : app.map_().runways_)
        if (runway->usingOffWait_ > 0 && --runway->usingOffWait_ == 0) ui::flights::FreeRunway(app, *runway);
}

}  // namespace tarnwick::ui::step
