// The end of a visit: back to one's room, or out of the airport, on foot or by car.
#include "game/game/human/Walkers.h"
#include "game/map/building/grounds/Parking.h"
#include "game/ui/appdata/Lottery.h"

namespace tarnwick::game {

using namespace walkers;
using map::building::Parking;

namespace {

// A room that someone else has reserved in the meantime stays his. No room at all is fine, too.
void GiveUpRoom(const Human& agent, map::Building* room) {
    if (room && room->reserver_.Get() == &agent) room->reserver_ = nullptr;
}

void LeaveWorkshop(Human& agent) {
    if (agent.workshop_) std::erase(agent.workshop_->humans_, RefTo(&agent));
    agent.workshop_ = nullptr;
}

void EndVisit(Human& agent) {
    // The local reference holds the room while the agent is struck off its list, although home_ is
    // already empty.
    if (const Ref<map::Building> home = std::exchange(agent.home_, nullptr)) {
        std::erase(home->humans_, RefTo(&agent));
        home->checkInOutFrame_ = 0;
    }
    LeaveWorkshop(agent);
    agent.visit_ = nullptr;
    agent.entered_ = false;
    // With this flag, a split party that finds no better meeting point settles for the place where
    // the agent stands.
    agent.flag_ |= Human::FLAG_EXIT;
}

// The car park has a footpath for each row of cars.
void WalkToCar(Human& driver, const map::Building& park, int32_t place) {
    constexpr int32_t kFirstFootpath = 2, kPlacesInRow = Parking::CAR_MAX / 2, kToDoor = 8, kGetsIn = 10;
    Point car;
    int32_t dir = 0;
    park.GetExtension<Parking>()->GetParkingPoint(place, car, dir);
    // Places in the first half of the car park use footpath 2, those in the second half footpath
    // 3.
    WalkTo(driver, park.GetUsagePosition(kFirstFootpath + place / kPlacesInRow, 0));
    // The driver stops a little way from the car, on the side that dir points to, and then turns
    // the opposite way to face it.
    WalkTo(driver, car + Dir::GetIsometricOffset(dir) * kToDoor);
    driver.task_().AddDir(Opposite(dir));
    driver.task_().AddWait(kGetsIn);
    driver.task_().AddParkingOut(0);
}

bool LeavesByCar(Human& agent) {
    if (!agent.Check(Human::FLAG_DRIVER)) return false;
    for (const Ref<map::Building>& park : agent.map_().GetModelList(ChipModel::ID_PARKING)) {
        const Array<Ref<Human>>& drivers = park->GetExtension<Parking>()->drivers_;
        const auto place = std::ranges::find(drivers, RefTo(&agent));
        if (place == drivers.end()) continue;
        // The index in the list of drivers is also the number of the parking place, so the order
        // of that list matters.
        WalkToCar(agent, *park, static_cast<int32_t>(place - drivers.begin()));
        return true;
    }
    // A driver who is in no car park's list has to walk, like the others.
    return false;
}

std::vector<Location> WalkingExits(const map::GameMap& airport) {
    std::vector<Location> exits;
    for (const Ref<map::EntryPointData>& marker : airport.entryPointData_[map::GameMap::kOnFoot])
        if (marker->modelId_ == ChipModel::ID_ENTRYPOINT_OUT) exits.push_back(marker->loc2_);
    return exits;
}

// If the map has no exit, the agent disappears where it stands.
void LeaveOnFoot(Human& agent, const auto& pick) {
    // The choice is made just when there is an exit, so pick may rely on a list that isn't empty.
    if (const std::vector<Location> exits = WalkingExits(agent.map_()); !exits.empty())
        WalkTo(agent, agent.Map->GetCellCenter(pick(exits)));
    agent.task_().AddRemove();
}

}  // namespace

void Human::SetReturnTime(const Ref<TimeTable>&) {
    // The flight plays no part in this: it is three game hours from now.
    returnTime_ = HotelTime::Time() + 3 * GameCalender::TIME_HOUR;
}

void Human::ReturnHome() {
    // A room that has been demolished counts as none, so the test further down sends the agent out
    // of the airport.
    if (home_ && home_->IsDisposed()) home_ = nullptr;
    if (Check(FLAG_CHECKOUT)) {
        // The room is given up here because EndVisit, which ReturnExit calls, leaves the
        // reservation as it is.
        GiveUpRoom(*this, std::exchange(home_, nullptr).Get());
        return ReturnExit();
    }
    visit_ = nullptr;
    ClearQueue();
    task_().Clear();
    LeaveWorkshop(*this);
    // The tasks have just been cleared, so there is no need to do it again.
    if (lodgingDaysMax_ == 0 || !home_) return ReturnExit(false);

    Point seat;
    int32_t facing = 0;
    home_->GetUsagePosition(0, 0, seat, facing);
    WalkTo(*this, seat);
    task_().AddDir(facing);
    // This is queued behind the way to the seat, so that the agent isn't at home before it gets
    // there.
    task_().AddState(STATE_HOME);
}

void Human::ReturnExit(bool clearTasks) {
    if (clearTasks) task_().Clear();
    // This has to come before the party gathers: without a home_, the meeting point is sought on
    // the way to the street and not to the room.
    EndVisit(*this);
    ClearQueue();
    routeGroup_ = kFootways;
    task_().AddState(STATE_NORMAL);
    trackVit_ = 0;
    // If the party is split up, meeting again is all that happens now. The reserved room, the
    // followers and the way out are left for a later call.
    if (GatherGroupAction()) return;

    GiveUpRoom(*this, std::exchange(reservedRoom_, nullptr).Get());
    // Followers lose their room and workshop as well, but they get no tasks of their own here.
    for (const Ref<Human>& follower : trackers_)
        EndVisit(*follower);
    if (customerType_ == CustomerTypes::Immigrator) {
        Character().stayTouristNum_++;
        Character().stayTouristTime_ = AppData::GetGameTime(1, 1, 0);
    }
    if (LeavesByCar(*this)) return;
    // The footpaths set above are widened just before the way out is planned. Someone who leaves
    // by car doesn't get here.
    AllowApron(*this);
    // The nearest exit is judged by the cells in between, from where the agent stands now, and not
    // by the length of the walk.
    LeaveOnFoot(*this, [here = GetLocation()](const std::vector<Location>& exits) {
        return std::ranges::min(exits, {}, [&](const Location& exit) { return CellsBetween(here, exit); });
    });
}

void Human::ReturnExitTask() {
    // Takes a random exit instead of the nearest, and leaves room, flags and earlier tasks alone.
    LeaveOnFoot(*this, ui::Any<Location>);
}

}  // namespace tarnwick::game
