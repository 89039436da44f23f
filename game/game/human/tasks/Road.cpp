// Cars on the road and in a car park. A parked car is no agent: the car park draws it while its driver walks
// about, and makes it anew when the driver is back.
#include "base/teskel/math/VeltoMath.h"
#include "framework/map/data/ChipObject.h"
#include "game/Macro.h"
#include "game/data/Rules.h"
#include "game/game/human/Airside.h"
#include "game/game/human/tasks/Tasks.h"
#include "game/map/building/grounds/Parking.h"

namespace tarnwick::game::tasks {

using namespace airside;
using map::building::Parking;

namespace {

// ParkingIn, ParkingOut and Park send cars and drivers to these by number, so the order must fit
// the car park's data.
enum : int32_t { kWayIn, kWayOut, kFirstFootpath, kSecondFootpath };  // a car park's node groups
enum : int32_t { kExitBarrier, kEntryBarrier };                       // and its objects
constexpr float kParkingSpeed = 2, kUsualSpeed = 0;
// LiftBarrier has the barrier fully open after 10 + 2 + 2 + 2 = 16 frames, so a car that starts at
// 20 doesn't drive through it.
constexpr int32_t kBarrierUp = 20;  // frames

// A barrier has five frames, from closed to open.
void LiftBarrier(const map::Building& park, int32_t which) {
    using Motion = velto::framework::map::data::ChipObject::Task;
    // Pairs of frames to wait and the opening to show next. The barrier is open from frame 16 to
    // 56 and closed again at 62.
    constexpr std::pair<int32_t, int32_t> kWaitThenShow[] = {{10, 1}, {2, 2}, {2, 3}, {2, 4},
                                                             {40, 3}, {2, 2}, {2, 1}, {2, 0}};
    // Both barriers share one row of pictures: the exit uses 1 to 5, the entry 6 to 10. The fully
    // open entry is 6 + 4 = 10.
    const int32_t closed = which == kExitBarrier ? 1 : 6;
    auto& barrier = *map::At(park.Objects(), which);
    barrier.Reset();
    for (const auto& [wait, opening] : kWaitThenShow) {
        barrier.AddTask(Motion::Wait(wait));
        barrier.AddTask(Motion::SetFrame(closed + opening));
    }
}

const map::EntryPointInfo& MainRoad(const Human& car) {
    return *map::At(car.map_().entryPoints_[GameMap::kByRoad], 0);
}

// The parking speed is lifted first, then the car heads for the road's exit and is removed there.
// The running task ends, so that these steps can follow.
Outcome DriveAway(Human& car) {
    car.carSpeedMax_ = kUsualSpeed;
    WalkTo(car, MainRoad(car).GetExitPosition(&car));
    car.task_().AddRemove();
    return Outcome::Ends;
}

Outcome Vanish(Human& agent) {
    agent.Dispose();
    return Outcome::Ends;
}

// ---- In

// The first row is nearer to the terminal. -1 if there is no free place.
int32_t PickPlace(const Parking& lot) {
    std::vector<int32_t> weights;
    // Taken places weigh nothing. A free place in the first row is five times as likely as a free
    // one in the second, 100 to 20.
    for (int32_t place = 0; place < Parking::CAR_MAX; place++)
        weights.push_back(lot.drivers_[place] ? 0 : place < Parking::CAR_MAX / 2 ? 100 : 20);
    return VfUtil::RandomChoice(weights);
}

void Park(const Human& car, const map::Building& park, Parking& lot) {
    constexpr int32_t kBeforeBonnet = 8, kPause = 10;
    const int32_t place = PickPlace(lot);
    // Nothing in the car park has changed up to here. PassEntry still opens the way for the next
    // car and removes this one.
    if (place < 0 || car.crew_.empty()) return;
    Point at;
    int32_t facing = 0;
    lot.GetParkingPoint(place, at, facing);

    const Ref<Human> driver = MakeAgent(car, Human::TYPE_CUSTOMER, car.crew_.front().charaId, kFootways);
    BecomeGuest(*driver);
    // The driver appears in front of the parked car instead of inside it, and pauses there before
    // walking off.
    driver->Position = at + Dir::GetIsometricOffset(facing) * kBeforeBonnet;
    driver->forceGuest_ = driver->longVisitGuest_ = true;
    driver->flag_ |= Human::FLAG_DRIVER;
    driver->task_().AddWait(kPause);
    // Each row has its own footpath, so the half of the places that was chosen above decides here
    // too.
    WalkTo(*driver,
           park.GetUsagePosition(place < Parking::CAR_MAX / 2 ? kFirstFootpath : kSecondFootpath, 0));
    car.GetWorld().Add(driver);
    // The two arrays belong together: the same index tells StartCar whose car it is and which
    // vehicle to make again.
    lot.drivers_[place] = driver;
    lot.vehicles_[place] = car.charaId_;
}

// One car at a time uses the entry. Others keep this task and ask again each frame until the lock
// is gone; the lock is taken before the car leaves the road.
Outcome TurnIn(Human& car, const map::Building& park, Parking& lot) {
    if (lot.enterLock_) return Outcome::Stays;
    lot.enterLock_ = true;
    car.carSpeedMax_ = kParkingSpeed;
    WalkTo(car, park.GetUsagePosition(kWayIn, 0));
    car.task_().AddDir(Dir::UP);
    // The next stage is queued behind the drive and the turn, so the barrier isn't moved before
    // the car faces it.
    car.task_().AddParkingIn(kAtBarrier);
    return Outcome::Ends;
}

Outcome PassEntry(Human& car, const Task& task, const map::Building& park, Parking& lot) {
    constexpr int32_t kParked = 80;
    constexpr Point kUpTheAisle(56, -28);
    if (task.Frame == 0) LiftBarrier(park, kEntryBarrier);
    // The car moves up the aisle from frame 20 to 80, asked anew each frame because this task
    // itself does the driving.
    if (task.Frame >= kBarrierUp) car.CarMove(park.GetUsagePosition(kWayIn, 0) + kUpTheAisle, true, false);
    if (task.Frame < kParked) return Outcome::Stays;
    Park(car, park, lot);
    // The entry is unlocked only when this car is about to vanish, so the next one doesn't run
    // into it.
    lot.enterLock_ = false;
    return Vanish(car);
}

// ---- Out

Outcome StartCar(Human& driver, const map::Building& park, Parking& lot) {
    if (lot.exitLock_) return Outcome::Stays;
    for (int32_t place = 0; place < Parking::CAR_MAX; place++) {
        // The driver's place is found by comparing the agent itself. If there is none, or its
        // vehicle is unknown, no car is made and the driver simply vanishes.
        if (lot.drivers_[place].Get() != &driver || !VehicleData::Find(lot.vehicles_[place])) continue;
        const Ref<Human> car = MakeAgent(driver, Human::TYPE_VEHICLE, lot.vehicles_[place], kRoads);
        Point at;
        // The car's direction is filled in here together with the place, so it starts as it was
        // parked.
        lot.GetParkingPoint(place, at, car->dir_);
        car->Position = at;
        car->carSpeedMax_ = kParkingSpeed;
        WalkTo(*car, park.GetUsagePosition(kWayOut, 0));
        car->task_().AddDir(Dir::DOWN);
        car->task_().AddParkingOut(kAtBarrier);
        // Locked only when a car really sets out, so a driver without one doesn't block the exit
        // for the others.
        lot.exitLock_ = true;
        driver.GetWorld().Add(car);
    }
    return Vanish(driver);
}

// The car drives straight on until it reaches the line that runs along the road through this point.
void RollDownTo(Human& car, const PointF& onLine) {
    // One line runs along the road, the other straight ahead from the car. Where they cross, the
    // car has reached the lane without moving sideways.
    const Point stop(velto::teskel::math::VeltoMath::GetCrossLine(
        onLine, onLine + PointF(Dir::GetIsometricOffset(Dir::RIGHT)), car.Position,
        car.Position + PointF(Dir::GetIsometricOffset(Dir::DOWN))));
    car.task_().AddCarMove(stop.X, stop.Y, false);
}

Outcome PassExitBarrier(Human& car, const Task& task, const map::Building& park, Parking& lot) {
    if (task.Frame == 0) LiftBarrier(park, kExitBarrier);
    if (task.Frame < kBarrierUp) return Outcome::Stays;
    // The exit is free for the next driver as soon as the barrier is up and this car rolls on.
    lot.exitLock_ = false;
    const GameMap& airport = car.map_();
    // Searches downwards for the last cell before the road. From row 10 with the road in row 13,
    // the kerb is row 12. If the map ends without a road, the car vanishes.
    for (Location kerb = car.GetLocation(); kerb.Yi + 1 < airport.Height(); kerb.Yi++) {
        if (airport.ModelAt(kerb.Xi, kerb.Yi + 1) != ChipModel::ID_ROAD) continue;
        RollDownTo(car, airport.GetCellCenter(kerb));
        car.task_().AddParkingOut(kAtKerb);
        return Outcome::Ends;
    }
    return Vanish(car);
}

// Whether another car on the road comes from the left and won't stop before this cell.
bool IsApproaching(const Human& other, const Location& kerb) {
    constexpr int32_t kSight = 6;
    const auto& task = other.task_().First();
    if (other.IsDisposed() || !task) return false;
    const Location offset = other.GetLocation() - kerb;
    // Seen are the two rows below the kerb, from six columns to the left up to the kerb's own.
    // With the kerb at 20, 12, a car at 15, 13 counts, while one at 21, 13 has already passed.
    if (offset.Xi < -kSight || offset.Xi > 0 || offset.Yi < 1 || offset.Yi > 2) return false;
    // A car on an ordinary move counts as coming in any case. A CarMove counts only if its target
    // reaches the kerb's column, and other tasks don't count.
    if (task->Id != HumanTask::ID_CAR_MOVE) return task->Id == HumanTask::ID_MOVE;
    return other.map_().GetCellLocation(TargetOf(*task)).Xi >= kerb.Xi;
}

Outcome JoinTraffic(Human& car) {
    const Location kerb = car.GetLocation();
    // One approaching car is enough to wait another frame. The waiting car doesn't block itself,
    // because it is in the kerb's own row and not below it.
    for (const Ref<Human>& other : car.map_().vehicles_)
        if (IsApproaching(*other, kerb)) return Outcome::Stays;
    RollDownTo(car, MainRoad(car).GetEnterPosition(&car));
    car.task_().AddDir(Dir::RIGHT);
    return DriveAway(car);
}

}  // namespace

// A car that is on its way into a car park doesn't wait for others.
Outcome MoveVehicle(Human& car, Task& task) {
    // Vehicles that are no cars are left to the usual handling of a move.
    if (!car.GetVehicle()->Check(VehicleData::FLAG_CAR)) return Outcome::PassesOn;
    return EndsIf(
        car.CarMove(HumanTask::GoalOfMove(task), false, HeadsForBarrier(car, HumanTask::ID_PARKING_IN)));
}

Outcome CarMove(Human& car, Task& task) {
    return EndsIf(car.CarMove(TargetOf(task), Unpack<parameters::CarMove>(task.I).stops, false));
}

Outcome ArrivedBus(Human&, Task&) {
    data::Tell(data::Character::ID_TAVISA, form::Macro::LT(u"終点、<0>前です", S::strName()));
    S::SetBusCount(S::BusCount() + 1);
    return Outcome::Ends;
}

Outcome ParkingIn(Human& car, Task& task) {
    constexpr int32_t kRowsFromRoad = 4;
    // On the road the car park lies four rows up: from cell 8, 20 the building is looked for at 8,
    // 16. At the barrier the car is already on it.
    const bool isOnRoad = Unpack<parameters::Parking>(task.I).stage == kSettingOut;
    const Location cell = car.GetLocation();
    const Ref<map::Building> park =
        car.map_().GetBuildingFromLocation(cell.Xi, cell.Yi - (isOnRoad ? kRowsFromRoad : 0));
    if (!park || park->ModelId() != ChipModel::ID_PARKING) return DriveAway(car);
    Parking& lot = *park->GetExtension<Parking>();
    if (lot.GetFullRatio() >= 100) return DriveAway(car);
    return isOnRoad ? TurnIn(car, *park, lot) : PassEntry(car, task, *park, lot);
}

Outcome ParkingOut(Human& agent, Task& task) {
    const auto [stage] = Unpack<parameters::Parking>(task.I);
    // Asked first because at the kerb the car has left the car park, and the search for the
    // building below would fail.
    if (stage == kAtKerb) return JoinTraffic(agent);
    if (stage != kSettingOut && stage != kAtBarrier) return Outcome::Stays;
    const Ref<map::Building> park = Under(agent, ChipModel::ID_PARKING);
    // If the car park has been removed meanwhile, there is no way out to follow, so the driver or
    // the car disappears.
    if (!park) return Vanish(agent);
    Parking& lot = *park->GetExtension<Parking>();
    // The same task serves two kinds of agent: the driver who comes back, and then the car made
    // for him.
    return stage == kSettingOut ? StartCar(agent, *park, lot) : PassExitBarrier(agent, task, *park, lot);
}

}  // namespace tarnwick::game::tasks
