// What the files about people on foot share: the words they all use, and the small steps that several of
// their rules take.
#pragma once

#include "framework/util/VfUtil.h"
#include "game/S.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/people/Character.h"
#include "game/game/HumanTask.h"
#include "game/game/flights/TimeTable.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/ui/AppData.h"
#include "game/ui/HotelTime.h"

namespace tarnwick::data {
class QuestData;
}

namespace tarnwick::game::walkers {

using data::ChipModel;
using main::GameCalender;
using map::Dir;
using map::Location;
using map::Point;
using map::PointF;
using ui::AppData;
using ui::HotelTime;
using velto::framework::map::route::RouteGroup;
using velto::framework::map::route::RouteMap;
using velto::framework::util::VfUtil;
using velto::teskel::task::Unpack;

using CustomerTypes = Human::CustomerTypes;
using Facilities = std::vector<Ref<map::Building>>;

constexpr int32_t kAnyNode = -1, kAnyGroup = -1;
constexpr int32_t kCameraCatchFrames = 6;
constexpr char16_t kThiefPopup[] = u"thief";  // the key of the warning

// ---- Ways

constexpr RouteGroup Ways(std::same_as<ChipModel::RouteGroups> auto... groups) {
    return RouteGroup::FromInt((RouteGroup::Only(static_cast<int32_t>(groups)).ToInt() | ...));
}
constexpr RouteGroup kFootways = Ways(ChipModel::RouteGroups::Human);

inline void AllowApron(Human& agent) {
    const RouteGroup apron = Ways(ChipModel::RouteGroups::Apron);
    agent.routeGroup_ = RouteGroup::FromInt(agent.routeGroup_.ToInt() | apron.ToInt());
}

constexpr int32_t Opposite(int32_t dir) {
    return (dir + 2) % Dir::END;
}

inline int32_t CellsBetween(const Location& a, const Location& b) {
    return std::abs(a.Xi - b.Xi) + std::abs(a.Yi - b.Yi);
}

inline void WalkTo(Human& agent, const Point& point) {
    agent.task_().AddRoute(point, true, false);
}

inline void PauseAndLook(Human& agent, bool looks) {
    constexpr int32_t kPause = 10;
    agent.task_().AddWait(kPause);
    if (looks) agent.task_().AddLookAround();
    agent.task_().AddWait(kPause);
}

// Somebody has been searched: a thief is arrested, and anybody else is offended. See tasks/Thief.cpp.
void ConcludeSearch(Human& suspect);

// ---- Where it is, and how it is

// All buildings of the airport are facilities.
inline map::Building& FacilityOf(map::VfBuilding& building) {
    return static_cast<map::Building&>(building);
}
inline Ref<map::Building> FacilityOf(const Ref<map::VfBuilding>& building) {
    return building ? RefTo(&FacilityOf(*building)) : nullptr;
}

inline map::MapChip* ChipUnder(const Human& agent) {
    return static_cast<map::MapChip*>(agent.GetMapchip());
}
inline int32_t ModelUnder(const Human& agent) {
    const map::MapChip* chip = ChipUnder(agent);
    return chip ? chip->ModelId() : -1;
}
inline bool IsRunningWalkway(const map::MapChip* chip) {
    return chip && chip->ModelId() == ChipModel::ID_MOVE_WALK && !chip->IsConstructing();
}

inline bool IsCustomer(const Human& agent) {
    return agent.type_ == Human::TYPE_CUSTOMER;
}
inline bool IsSettled(const Human& agent) {
    return agent.state_ == Human::STATE_HOME || agent.state_ == Human::STATE_REST ||
           agent.state_ == Human::STATE_SLEEP;
}
inline bool IsBench(const ChipModel& model) {
    return model.type_ == ChipModel::TYPE_BENCH;
}
inline bool IsPlaceToRest(const ChipModel& model) {
    return IsBench(model) || model.id_ == ChipModel::ID_NAP_ROOM;
}

// ---- Flights

inline bool HasFlightToCatch(const Human& agent) {
    return agent.plan_ && !agent.plan_->IsOver();
}
// Whether the customer came only to fly, and can't any more.
inline bool HasMissedFlight(const Human& agent) {
    const CustomerTypes type = agent.customerType_;
    return (type == CustomerTypes::Departure || type == CustomerTypes::Transit) && !HasFlightToCatch(agent);
}
void TakeConnectingFlight(Human& arrived);  // or stays without one, if there is none (Gates.cpp)
bool IsInternational(const TimeTable& flight);

// ---- Arrival.cpp

Fair* RunningFair();
// The request, if the agent belongs to a tour that was asked for.
data::QuestData* InvitedTour(const Human& agent);
// The same, if the tour is back and hasn't been asked yet how it was.
data::QuestData* ReturnedTour(const Human& agent);
// Everybody who is here for the same request, including vehicles that have some of them aboard.
std::vector<Ref<Human>> PartyOf(const Human& guest);
void BecomeGuest(Human& visitor);  // who doesn't fly
void CountLodger();
void Introduce(Human& customer);  // tells the player about the customer, if it is the first of its kind
Ref<map::Building> NearestEntrance(const Human& agent, const Location& from);
Ref<map::Building> ChooseCheckInCounter(Human& passenger);
void GoToCheckIn(Human& passenger, const Ref<map::Building>& counter);

// ---- Choice.cpp

// Sorted by their distance on foot. If none can be reached, all of them, sorted by their distance in a
// straight line.
RouteMap::NearList ReachableOrAll(const Human& agent, const Facilities& facilities);
// Chosen among those with the shortest way and queue; null for an empty list.
Ref<map::Building> QuickestOf(const RouteMap::NearList& counters, const Human* guided);
void Visit(Human& agent, const Human::ChoiceData& choice);

// ---- Leisure.cpp

// Returns whether it has found something and set out.
bool PursueInterests(Human& customer, const ChipModel* lastVisited);

// ---- Rest.cpp

int32_t SeatsNotSleptOn(const map::Building& bench);

}  // namespace tarnwick::game::walkers
