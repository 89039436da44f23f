// The vehicles that serve an aircraft at its stand: the fuel truck, the baggage cart and the tug. Each fades
// away when its work is done.
#include "game/game/human/Airside.h"
#include "game/game/human/tasks/Tasks.h"

namespace tarnwick::game::tasks {

using namespace airside;

namespace {

void PayFuel(Human& plane) {
    const Ref<TimeTable>& flight = plane.plan_;
    const Ref<Airplane> record = plane.GetPlane();
    // Fuel is charged only to the player's own airline, and only for a departure that hasn't been
    // canceled. Refuel gets here once, as its task ends right after.
    if (plane.airlineCompany_ != &AirlineData::My() || !flight || !record) return;
    if (flight->type_ == TimeTable::Types::Departure && flight->state_ != TimeTable::States::Canceled)
        plane.SubMoney(record->GetFuelCost(*flight->city_), AppData::REPORT_ETC);
}

Outcome HandOverBags(Human& carrier, BaggageStates from, BaggageStates to) {
    if (carrier.plan_) {
        // Only bags in the state `from` move on, so those at another stage of their way keep their
        // state.
        for (const Ref<Passenger>& passenger : carrier.plan_->passengerList_)
            if (passenger->baggageState_ == from) passenger->baggageState_ = to;
    }
    carrier.delaySleep_ = kSlowFade;
    return Outcome::Ends;
}

void Couple(Human& tug, const Human& plane) {
    const PointF way = WayTo(tug.Position, plane.GetTowingPoint());
    if (way.X == 0 || way.Y == 0) return;
    const float left = way.Length();
    // Slows down towards the towing point: 10 away gives a step of 1, and 3 away a step of 0.6.
    // Below 0.5 the rest is covered in one step, as fifths alone would never arrive.
    Advance(tug, way.Normalize() * (left < 0.5f ? left : std::min(left / 5, 1.0f)));
}

// The last step goes exactly to the goal, because the task ends when the aircraft is there.
void Push(Human& tug, Human& plane, const PointF& goal) {
    constexpr float kAcceleration = 0.1f, kRoomNeeded = 0.5f;
    tug.rapid_ = std::min(tug.rapid_ + kAcceleration, Human::DEFAULT_MOVE_SPEED);
    const PointF way = WayTo(plane.Position, goal);
    const float left = way.Length();
    const PointF next =
        left < 1 ? goal : plane.Position + way.Normalize() * std::min(left / 5, tug.GetMoveSpeed());
    // If the way is blocked, neither of the two moves in this frame, but the speed gained above is
    // kept.
    if (plane.CheckTaxingBlock(next, false, kRoomNeeded)) return;
    plane.Position = next;
    // Set after the aircraft has moved, so that the tug is placed by the new position and doesn't
    // lag a frame behind.
    tug.Position = plane.GetTowingPoint();
}

Outcome Uncouple(Human& tug) {
    constexpr int32_t kPause = 5, kBackOff = 20;
    // The tug pauses, then begins to fade and backs off. This also serves as the way out when the
    // aircraft is gone, so nothing here may use towingPlane_.
    tug.task_().AddWait(kPause);
    tug.task_().AddDelaySleep(kSlowFade);
    MoveTo(tug, tug.Position + PointF(Dir::GetIsometricOffset(Opposite(tug.dir_)) * kBackOff));
    tug.towingPlane_ = nullptr;
    return Outcome::Ends;
}

}  // namespace

// An aircraft with a longer range takes longer to refuel.
Outcome Refuel(Human& truck, Task& task) {
    constexpr int32_t kFull = 100;
    const Ref<Human> plane = truck.GetWorld().GetObject<Human>(task.L[0]);
    if (plane && !plane->IsDisposed()) {
        if (plane->state_ == Human::STATE_HOME && plane->fuel_.Integer() < kFull) {
            // Adds 2 / distance_ per frame. A range of 4 gives 0.5, so an empty tank needs about
            // 200 frames.
            plane->fuel_ += 10 / static_cast<float>(ModelOf(*plane).distance_ * 5);
            return Outcome::Stays;
        }
        // Also reached when the aircraft leaves STATE_HOME before its tank is full. The cost comes
        // from the flight, not from the fuel filled in.
        PayFuel(*plane);
    }
    truck.delaySleep_ = kSlowFade;
    return Outcome::Ends;
}

// A cart is emptied bag by bag. A porter hands over all bags at once.
Outcome Loading(Human& carrier, Task& task) {
    constexpr int32_t kFramesEach = 3, kRoundsAfterLast = 3;
    if (carrier.type_ == Human::TYPE_VEHICLE) {
        const int32_t bags = static_cast<int32_t>(carrier.carry_.size()), loaded = task.Frame / kFramesEach;
        // Bags are blanked and not erased, since the size of carry_ is needed in each frame. With
        // 4 bags the last one goes at frame 12, and the cart leaves at frame 24.
        std::fill_n(carrier.carry_.begin(), std::min(loaded, bags), Human::Baggages::None);
        if (loaded <= bags + kRoundsAfterLast) return Outcome::Stays;
    } else {
        carrier.carry_.clear();
    }
    return HandOverBags(carrier, BaggageStates::Loading, BaggageStates::Airplane);
}

Outcome Unloading(Human& carrier, Task& task) {
    constexpr int32_t kFramesEach = 4, kPause = 20;
    // The bags stay in carry_ until the end, which keeps this limit constant: 4 bags give 4 * 4 +
    // 20 = 36 frames.
    if (task.Frame < kFramesEach * static_cast<int32_t>(carrier.carry_.size()) + kPause)
        return Outcome::Stays;
    carrier.carry_.clear();
    return HandOverBags(carrier, BaggageStates::Unloading, BaggageStates::Stock);
}

Outcome PushBack(Human& tug, Task& task) {
    constexpr int32_t kCouplingFrames = 10;
    const Ref<Human> plane = tug.towingPlane_;
    if (!plane || plane->IsDisposed()) return Uncouple(tug);
    if (task.Frame == 0) {
        auto way = Unpack<parameters::PushBack>(task.I);
        // The start is known only once the tug has arrived, so it is written into the task's
        // parameters in its first frame. The other parameters are kept.
        way.from = {ToInt(tug.Position.X), ToInt(tug.Position.Y)};
        Repack(task.I, way);
    }
    const PointF goal = TargetOf(task);
    if (task.Frame < kCouplingFrames) {
        Couple(tug, *plane);
    } else if (plane->Position.X != goal.X && plane->Position.Y != goal.Y) {
        Push(tug, *plane, goal);
    } else if (plane->task_().FirstId() == HumanTask::ID_PUSHBACK_WAIT) {
        // The aircraft's own waiting task holds this flag, so it is set only while that task is
        // first in line. Until then the tug stays coupled.
        Repack(plane->task_().First()->I, parameters::PushBackWait{true});
        return Uncouple(tug);
    }
    return Outcome::Stays;
}

}  // namespace tarnwick::game::tasks
