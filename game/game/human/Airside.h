// What the files about aircraft and vehicles share.
#pragma once

#include "framework/component/WorldComponent.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/VehicleData.h"
#include "game/game/flights/Airplane.h"
#include "game/game/human/Walkers.h"
#include "game/map/building/grounds/Spot.h"

namespace tarnwick::game::airside {

using namespace walkers;

using data::AirlineData;
using data::AirplaneData;
using data::VehicleData;
using map::GameMap;
using map::RunWay;
using map::building::Spot;
using Marshaller = Spot::MarshallerStates;
using Passenger = TimeTable::Passenger;
using BaggageStates = Passenger::BaggageStates;

constexpr RouteGroup kApron = Ways(ChipModel::RouteGroups::Apron);
constexpr RouteGroup kRoads = Ways(ChipModel::RouteGroups::Road);

constexpr int32_t kStopped = 0, kIdling = 1, kHalfPower = 50, kFullPower = 100;  // of the propellers
constexpr int32_t kBeaconOff = -1, kBeaconOn = 0;
constexpr int32_t kSlowFade = 1, kQuickFade = 20;  // for Human::delaySleep_
constexpr float kFullSpeed = 100;                  // of a straight move
constexpr char16_t kNoStandPopup[] = u"spot";      // the key of the warning

// ---- Geometry

// The heights are ignored.
inline PointF WayTo(const PointF& from, const PointF& to) {
    return {to.X - from.X, to.Y - from.Y};
}

inline void Advance(Human& agent, const PointF& step) {
    agent.Position.X += step.X;
    agent.Position.Y += step.Y;
}

// Whether this step is long enough to reach the point.
inline bool Reaches(const Human& agent, const PointF& step, const PointF& to) {
    return WayTo(to, agent.Position).Dot(WayTo(to, agent.Position + step)) <= 0;
}

inline void MoveTo(Human& agent, const PointF& point) {
    agent.task_().AddMove(point.X, point.Y, kFullSpeed);
}

// Queued as a task: from there on, the agent only uses ways of this group.
inline void KeepTo(Human& agent, ChipModel::RouteGroups group) {
    agent.task_().AddRouteGroup(Array<int32_t>::Of({static_cast<int32_t>(group)}));
}

// The goal of a task that goes to a point.
inline Point TargetOf(const velto::teskel::task::Task& task) {
    return velto::teskel::task::Unpack<parameters::Goal>(task.I);
}

// ---- Aircraft

inline const AirplaneData& ModelOf(const Human& plane) {
    return AirplaneData::Get(plane.charaId_);
}

inline bool FliesVertically(const Human& plane) {
    return ModelOf(plane).FliesVertically();
}

inline bool Stands(const Ref<map::Building>& building) {
    return building && !building->IsDisposed();
}

// Null if it has no stand, for example because its home is a hangar.
inline Ref<Spot> StandOf(const Human& plane) {
    const bool hasOne = Stands(plane.home_) && plane.home_->ModelId() == ChipModel::ID_SPOT;
    return hasOne ? plane.home_->GetExtension<Spot>() : nullptr;
}

// The building on which the agent is, if it has this model.
inline Ref<map::Building> Under(const Human& agent, int32_t modelId) {
    const Ref<map::Building> building = FacilityOf(agent.GetBuilding());
    return building && building->ModelId() == modelId ? building : nullptr;
}

// In Routes.cpp.
Ref<map::Building> NearestHangar(const Human& plane, const Facilities& hangars);  // null for an empty list
void TaxiTo(Human& plane, const Point& goal);                                     // and stops there
void ShutDown(Human& plane);
bool LeaveIfSold(Human& plane);

// ---- Vehicles

inline bool IsVehicle(const Human& agent, int32_t id) {
    return agent.type_ == Human::TYPE_VEHICLE && agent.charaId_ == id;
}

inline Ref<Human> MakeAgent(const Human& beside, int32_t type, int32_t id, RouteGroup ways) {
    const Ref<Human> agent = New<Human>(beside.Map, type, id);
    agent->routeGroup_ = ways;
    return agent;
}

inline Array<Ref<Human>> Everybody(const Human& beside) {
    return beside.GetWorld().GetObjects<Human>();
}

enum : int32_t { kSettingOut, kAtBarrier, kAtKerb };  // the stages of the way into a car park, or out

// Whether the car has locked the barrier on its way in or out.
inline bool HeadsForBarrier(const Human& car, const velto::teskel::ui::Id& way) {
    return HumanTask::Walk(car.task_().First().Get(), [&](const auto& task) {
        return task.Id == way && Unpack<parameters::Parking>(task.I).stage == kAtBarrier;
    });
}

// Whether any car but the one that leaves has done so.
inline bool IsBarrierInUse(const velto::teskel::ui::Id& way, const Human* leaving = nullptr) {
    return std::ranges::any_of(AppData::GetInstance().map_().vehicles_, [&](const Ref<Human>& car) {
        return car.Get() != leaving && !car->IsDisposed() && HeadsForBarrier(*car, way);
    });
}

// In Cruising.cpp.
void FlyAway(Human& plane);

// In tasks/Boarding.cpp.
std::vector<data::Character*> PassengersAboard(const TimeTable& flight);
Ref<Human> SendBus(const Human& plane, Spot& stand, const Point& at);
Ref<Human> BusOf(const Human& traveller);  // of the same flight, or null
Point BusStop(const map::Building& gate);
void SendAboard(Human& bus);  // lets the next of its passengers walk to the aircraft

void GoAshore(Human& ship);  // lets one passenger step onto the pier (tasks/Ship.cpp)

}  // namespace tarnwick::game::airside
