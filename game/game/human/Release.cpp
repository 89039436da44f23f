// An agent leaves, whatever it was doing. Everything that it held must be free again afterwards.
#include "framework/component/WorldComponent.h"
#include "framework/map/data/ChipObject.h"
#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/flights/VehicleData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/data/story/GameEventData.h"
#include "game/data/story/QuestData.h"
#include "game/game/human/Airside.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/map/building/grounds/Parking.h"
#include "game/map/building/terminal/BeltConveyor.h"
#include "game/ui/AppData.h"

namespace tarnwick::game {

using data::ChipModel;
using map::building::BeltConveyor;
using Passenger = TimeTable::Passenger;

namespace {

constexpr int32_t kRunwayWait = 40;  // steps until the next aircraft may have it

bool Is(const Human& agent, int32_t type, int32_t id) {
    return agent.type_ == type && agent.charaId_ == id;
}

void MoveOut(const Ref<Human>& agent, Ref<map::Building>& place) {
    if (const Ref<map::Building> building = std::exchange(place, nullptr))
        std::erase(building->humans_, agent);
}

void FreeParkingPlaces(const Ref<Human>& driver) {
    for (const Ref<map::Building>& park : driver->map_().GetModelList(ChipModel::ID_PARKING))
        std::ranges::replace(park->GetExtension<map::building::Parking>()->drivers_, driver, Ref<Human>());
}

// A car may have locked a barrier, and then have been turned away, or the car park may have been moved.
void FreeBarriers(const Human& leaving) {
    for (const Ref<map::Building>& park : leaving.map_().GetModelList(ChipModel::ID_PARKING)) {
        map::building::Parking& lot = *park->GetExtension<map::building::Parking>();
        lot.enterLock_ = lot.enterLock_ && airside::IsBarrierInUse(HumanTask::ID_PARKING_IN, &leaving);
        lot.exitLock_ = lot.exitLock_ && airside::IsBarrierInUse(HumanTask::ID_PARKING_OUT, &leaving);
    }
}

BeltConveyor::Baggage* LockedBagOf(const Ref<Passenger>& passenger, BeltConveyor& belt) {
    for (BeltConveyor::Baggage& bag : belt.baggageList_) {
        const bool owned = bag.passenger_ == passenger || (bag.owner_ && bag.owner_ == passenger->human_);
        if (bag.unloadLock_ && owned) return &bag;
    }
    return nullptr;
}

// Bags for a belt come out on it one after the other. The others wait at the counter.
void DeliverBags(const map::GameMap& map, const TimeTable& flight) {
    constexpr int32_t kFramesApart = 10;
    int32_t wait = 0;
    for (const Ref<Passenger>& passenger : flight.passengerList_) {
        if (passenger->baggageState_ != Passenger::BaggageStates::Unloading) continue;
        passenger->baggageState_ = Passenger::BaggageStates::Stock;
        for (const Ref<map::Building>& belt : map.GetModelList(ChipModel::ID_BELT_CONVEYOR)) {
            BeltConveyor::Baggage* bag = LockedBagOf(passenger, *belt->GetExtension<BeltConveyor>());
            if (!bag) continue;
            bag->unloadLock_ = false;
            bag->wait_ = std::exchange(wait, wait + kFramesApart);
            passenger->baggageState_ = Passenger::BaggageStates::Belt;
        }
    }
}

// If the thief got away, it is in the news tomorrow.
void EndTheft(bool arrested) {
    S::SetThiefFrame(-1);
    if (!arrested) {
        S::SetGameEventId(data::GameEventData::ID_THIEF_TROUBLE);
        S::SetGameEventLast(data::GameEventData::ID_THIEF_TROUBLE);
        S::SetGameEventEmptyMonth(0);
    }
    data::StopTelling(walkers::kThiefPopup);
}

void ManPoliceBoxes(const map::GameMap& map) {
    for (const Ref<map::Building>& box : map.GetFinishedList(ChipModel::ID_POLICE))
        if (!box->Objects().empty()) box->Objects().front()->Show = true;
}

// Whether the request fails because this agent leaves. If a requested tour has come back, those who are still
// here can tell how it was, so it only fails with the last of them.
bool FailsItsRequest(const Human& leaving) {
    if (!leaving.IsInvited()) return false;
    if (walkers::ReturnedTour(leaving))
        return std::ranges::all_of(walkers::PartyOf(leaving),
                                   [&](const Ref<Human>& other) { return other.Get() == &leaving; });
    return walkers::IsCustomer(leaving) && !leaving.groupParent_ && !leaving.Check(Human::FLAG_BOARDING);
}

// The player has paid for an aircraft that was lost on its delivery. Another one is delivered when there is a
// runway for it.
void OrderAgain(int32_t model) {
    if (model != S::DeliverPlane()) return;
    S::SetBuyPlaneReserved(model);
    S::SetDeliverPlane(-1);
}

}  // namespace

void Human::OnDispose() {
    // When the whole airport is closed, requests and saved values may already belong to the next game, so
    // nothing is changed.
    if (disposing_ || (World() && World()->IsEnding())) return;
    disposing_ = true;
    const Ref<Human> self = RefTo(this);

    MapObject::OnDispose();
    ClearQueue();
    if (FailsItsRequest(*this)) data::QuestData::Get(inviteQuestId_).CallOff(data::EventData::ID_GUESTS_LOST);
    MoveOut(self, home_);
    if (Check(FLAG_DRIVER)) FreeParkingPlaces(self);
    if (type_ == TYPE_VEHICLE) FreeBarriers(*this);
    if (type_ == TYPE_PLANE) ui::AppData::GetInstance().UsingOffRunway(*this, kRunwayWait);
    MoveOut(self, hangar_);
    for (const Ref<Human>& follower : std::vector(trackers_))
        if (!follower->disposing_) follower->Dispose();

    const bool carrier = Is(*this, TYPE_VEHICLE, data::VehicleData::ID_TOWING_TRACK) ||
                         Is(*this, TYPE_WORKER, data::Character::ID_PORTER);
    if (carrier && !carry_.empty() && plan_) DeliverBags(map_(), *plan_);
    if (type_ == TYPE_CUSTOMER && thief_) EndTheft(Check(FLAG_ARREST));
    if (Is(*this, TYPE_WORKER, data::Character::ID_GUARDMAN)) ManPoliceBoxes(map_());
    if (type_ == TYPE_PLANE && isDelivery_ && planeId_ == -1) OrderAgain(charaId_);
}

void Human::ReleaseLinks() {
    MapObject::ReleaseLinks();
    plan_ = nullptr;
    track_ = groupParent_ = charter_ = fuelCar_ = towingPlane_ = nullptr;
    home_ = hangar_ = workshop_ = visit_ = reservedRoom_ = stayPayFacility_ = addSatisfactionBuild_ = nullptr;
    trackers_.clear();
    groupChildren_.clear();
    voteBuffer_.clear();
}

}  // namespace tarnwick::game
