// How aircraft, vehicles and followers keep their distance, and where an aircraft is served. Routes.cpp has
// where aircraft go, tasks/Boarding.cpp and tasks/Unloading.cpp how their passengers get in and out.
#include <cmath>

#include "base/teskel/graph/Graph.h"
#include "base/teskel/math/VeltoMath.h"
#include "base/teskel/type/Circle.h"
#include "game/S.h"
#include "game/game/human/Airside.h"

namespace tarnwick::game {

using namespace airside;
using velto::teskel::graph::Graph;
using velto::teskel::math::VeltoMath;
using velto::teskel::type::CircleF;

// ---- Aircraft

namespace {

// The way that an aircraft taxies in one frame, and the room that it needs.
struct TaxiStep {
    PointF from, to;
    float radius;

    bool Touches(const PointF& at, const PointF& other) const {
        return VeltoMath::CheckHitCircle(CircleF(at, radius), CircleF(other, radius));
    }
    bool Nears(const PointF& other) const {
        return Touches(from, other) || Touches(to, other) ||
               VeltoMath::CheckHitLineCircle(from, to, CircleF(other, 2 * radius));
    }
    bool EntersLane(const PointF& begin, const PointF& end) const {
        const PointF along = WayTo(begin, end).Normalize();
        const PointF aside = PointF(-along.Y, along.X) * (2 * radius);
        return Nears(begin) || Nears(end) || VeltoMath::CheckHitLine(from, to, begin + aside, end + aside) ||
               VeltoMath::CheckHitLine(from, to, begin - aside, end - aside);
    }
    bool Hinders(const Human& other) const {
        PointF corner(other.Position.X, other.Position.Y);
        if (Touches(from, corner)) return true;
        for (auto task = other.task_().First(); task; task = task->Next) {
            if (task->Id != HumanTask::ID_TAXING) continue;
            const PointF next = TargetOf(*task);
            if (EntersLane(std::exchange(corner, next), next)) return true;
        }
        return false;
    }
};

// A point beside the aircraft, in steps along the screen's diagonals. A positive `aside` is the side that the
// player sees.
Point Beside(const Human& plane, int32_t aside, int32_t ahead) {
    const int32_t front = plane.dir_ == Dir::RIGHT || plane.dir_ == Dir::LEFT ? Dir::DOWN : Dir::RIGHT;
    return Point(plane.Position) + Dir::GetIsometricOffset(front) * aside +
           Dir::GetIsometricOffset(plane.dir_) * ahead;
}

}  // namespace

void Human::ResetTaxingOrder(int32_t offset) {
    taxingOrder_ = offset + S::TaxingOrder();
    S::SetTaxingOrder(S::TaxingOrder() + 1);
}

// Whether this step would come too near to an aircraft that set out earlier, or to the way that it still has
// to go.
bool Human::CheckTaxingBlock(const PointF& to, bool useRapid, float scale) const {
    constexpr int32_t kUsualRadius = 30;
    if (map_().GetRunway(*this)) return false;

    const AirplaneData* model = GetPlaneData();
    const PointF here(Position.X, Position.Y), way = WayTo(here, to);
    const TaxiStep step{here, here + way.Normalize() * (useRapid ? rapid_ : way.Length()),
                        scale * static_cast<float>(model ? model->radius_ : kUsualRadius)};
    return std::ranges::any_of(Everybody(*this), [&](const Ref<Human>& other) {
        return other->type_ == TYPE_PLANE && other.Get() != this && other->Position.H < 1 &&
               other->state_ == STATE_NORMAL && other->taxingOrder_ <= taxingOrder_ && step.Hinders(*other);
    });
}

// In frame 0 the propeller stands still. A rotor has two frames for slow turning and two for fast.
void Human::SetPropellerSpeed(int32_t speed) {
    propSpeed_ = speed;
    if (speed < kIdling) {
        propFrame_ = 0;
    } else if (type_ == TYPE_PLANE && FliesVertically(*this)) {
        const int32_t pair = speed <= kHalfPower ? 1 : 3;
        if (propFrame_ != pair + 1) propFrame_ = pair;
    } else if (propFrame_ == 0) {
        propFrame_ = 1;
    }
}

Point Human::GetTowingPoint() const {
    return Beside(*this, 0, 5);
}

Point Human::GetFuelPoint() const {
    return Beside(*this, -9, 5);
}

Point Human::GetBaggagePoint() const {
    return Beside(*this, 9, -2);
}

Point Human::GetBusPoint() const {
    return Beside(*this, 12, -2);
}

// ---- The road

namespace {

// A car only waits for cars that drive the same way, not for those that come towards it or cross the road.
bool GoesAnotherWay(const Human& car, const PointF& heading) {
    const auto& task = car.task_().First();
    if (!task || task->Id != HumanTask::ID_MOVE) return false;
    return !(WayTo(car.Position, HumanTask::GoalOfMove(*task)).Normalize().Dot(heading) >= 0.9f);
}

// The speed of the next frame, if there is this much room before the car has to stop.
float NextSpeed(const Human& car, float room) {
    constexpr float kBrakingWay = 100, kAcceleration = 0.2f, kBraking = 0.95f;
    if (room >= kBrakingWay) return std::min(car.carSpeed_ + kAcceleration, car.GetMoveSpeed());
    if (room <= 0) return 0;
    return std::max(kBraking * car.carSpeed_, Graph::Easing(1.0f, 3.0f, kBrakingWay, room, 0.0f));
}

}  // namespace

bool Human::CarMove(const PointF& to, bool stop, bool enforce) {
    constexpr float kGap = 60;  // to the one ahead
    const PointF way = WayTo(Position, to), heading = way.Normalize();
    float room = stop ? heading.Dot(way) : std::numeric_limits<float>::infinity();
    if (float ahead = 0; !enforce && CheckHitCar(this, Position, Position + heading, ahead))
        room = std::min(room, ahead - kGap);
    carSpeed_ = NextSpeed(*this, room);

    const PointF step = heading * carSpeed_;
    if (Reaches(*this, step, to)) return true;
    if (step.Length2() > 0.1f) dir_ = GetHumanDirect(step.X, step.Y);
    Advance(*this, step);
    return false;
}

bool Human::CheckHitCar(const Human* myCar, const PointF& pos, const PointF& to, float& dist) {
    constexpr float kHalfLane = 10;
    const PointF heading = WayTo(pos, to).Normalize();
    dist = std::numeric_limits<float>::quiet_NaN();
    for (const Ref<Human>& car : AppData::GetInstance().map_().vehicles_) {
        if (car.Get() == myCar || car->IsDisposed()) continue;
        const PointF offset = WayTo(pos, car->Position);
        const float ahead = offset.Dot(heading);
        if (std::abs(heading.Cross(offset)) > kHalfLane || !(ahead > 0) || ahead >= dist) continue;
        if (!myCar || !GoesAnotherWay(*car, heading)) dist = ahead;
    }
    return !std::isnan(dist);
}

// ---- Following

void Human::SetTrack(const Ref<Human>& target, TrackPurposes purpose) {
    if (target == track_) return;
    const Ref<Human> self = RefTo(this);
    if (const Ref<Human> former = std::exchange(track_, target)) {
        std::erase(former->trackers_, self);
        for (int32_t place = 0; const Ref<Human>& follower : former->trackers_)
            follower->trackIndex_ = place++;
    }
    if (!target) return;

    trackPurpose_ = purpose;
    trackIndex_ = static_cast<int32_t>(target->trackers_.size());
    target->trackers_.push_back(self);
    for (const Ref<Human>& follower : std::vector(trackers_))
        follower->SetTrack(target, purpose);
}

// The trail has one point for each step. A fast leader makes longer steps, so fewer points back keep the same
// distance.
PointF Human::GetTrackPoint() const {
    constexpr int32_t kStepsApart = 10;
    constexpr float kFast = 5;
    const std::vector<PositionRecord>& trail = track_->positionRecord_;
    if (trail.empty()) return PointF::Null;
    const auto steps = static_cast<float>(kStepsApart * (trackIndex_ + 1));
    const int32_t back = ToInt(Graph::Easing(0.0f, steps, track_->GetMoveSpeed(), kFast, 0.0f));
    const PositionRecord& then = map::At(trail, std::clamp(back, 0, static_cast<int32_t>(trail.size()) - 1));
    return {then.x_, then.y_};
}

}  // namespace tarnwick::game
