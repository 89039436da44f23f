// An aircraft in the air and on the runway. Those on wheels need the runway's length; helicopters and
// balloons rise and sink where they are.
#include "base/teskel/graph/Graph.h"
#include "framework/world/Camera.h"
#include "game/R.h"
#include "game/data/story/EventData.h"
#include "game/game/human/Airside.h"
#include "game/game/human/tasks/Tasks.h"

namespace tarnwick::game::tasks {

using namespace airside;
using velto::teskel::graph::Graph;

namespace {

// The ceiling for both ways of taking off: helicopters hover there before they leave, and other
// aircraft stop climbing there.
constexpr float kAltitude = Human::PLANE_ALTITUDE;

// The length is 1, so multiplying by a speed gives the same way per frame in each direction.
PointF HeadingOf(const Human& plane) {
    return Dir::GetIsometricOffset(plane.dir_).Normalize();
}

void GoAhead(Human& plane) {
    Advance(plane, HeadingOf(plane) * plane.rapid_);
}

// The aircraft rises more and more slowly. True when it has reached the altitude.
bool RiseTo(Human& plane, float altitude) {
    float& height = plane.Position.H;
    // A tenth of what is left, within limits. On the way to 25, the step is 2 at height 0, 1 at
    // height 15 and 0.2 at height 24.
    height += std::clamp((altitude - height) / 10, 0.2f, 2.0f);
    // Setting the exact value makes the comparison below reliable, and takes back the small
    // overshoot that the least step of 0.2 can cause.
    if (height >= altitude - 0.1f) height = altitude;
    return height == altitude;
}

// ---- Taking off

// Turns towards the farther end of the runway; true if it had to turn. An aircraft that breaks off its
// landing flies on as it is.
bool LineUp(Human& plane) {
    const Ref<RunWay> runway = plane.map_().GetRunway(plane);
    if (!runway || plane.Position.H > 0) return false;
    const Location cell = plane.GetLocation();
    // On a horizontal runway that starts at column 10 and is 12 wide, columns below 16 count as
    // the near half and give the runway's own direction. From 16 on, the aircraft faces the
    // opposite way.
    const bool nearFirstCell = runway->IsHorizontal() ? cell.Xi < runway->start_.Xi + runway->Width() / 2
                                                      : cell.Yi < runway->start_.Yi + runway->Height() / 2;
    const int32_t dir = nearFirstCell ? runway->GetDirect() : Opposite(runway->GetDirect());
    return std::exchange(plane.dir_, dir) != dir;
}

// Three stages in one task: rise to the altitude, hover, then go ahead in every later frame.
void HoverAndLeave(Human& plane, Task& task) {
    constexpr int32_t kHoverFrames = 20;
    if (plane.Position.H < kAltitude && !RiseTo(plane, kAltitude)) return;
    const auto [hovered] = Unpack<parameters::Takeoff>(task.I);
    // The count is kept in the task's own numbers, so a saved game goes on hovering where it
    // stopped. It starts only at full height, and the 20th hovering frame is the first that moves
    // ahead.
    Repack(task.I, parameters::Takeoff{hovered + 1});
    if (hovered + 1 < kHoverFrames) return;
    plane.rapid_ = ModelOf(plane).GetBaseSpeed();
    GoAhead(plane);
}

void RunAndClimb(Human& plane, float frame) {
    constexpr float kTopSpeed = 30, kLiftSpeed = 18, kSpinUpFrames = 20, kLevelOffHeight = 30;
    // The limit is tested before the gain is added, so the speed can end slightly above 30. After
    // that it stays as it is.
    if (plane.rapid_ < kTopSpeed) {
        plane.rapid_ += frame < kSpinUpFrames
                            ? Graph::Easing(0.0f, 1.6f, kSpinUpFrames, frame, 0.0f)
                            : Graph::Easing(1.6f, 0.9f, 10.0f, frame - kSpinUpFrames, -80.0f);
    }
    GoAhead(plane);
    // Below this speed the aircraft only rolls.
    if (plane.rapid_ < kLiftSpeed) return;
    float& height = plane.Position.H;
    const float lift = Graph::Easing(0.5f, 4.0f, 10.0f, plane.rapid_ - kLiftSpeed, -80.0f);
    const float levelling = Graph::Easing(4.0f, 0.1f, 20.0f, height - kLevelOffHeight, 0.0f);
    // The smaller value decides: lack of speed holds the climb back at first, and the height does
    // so later. The altitude is never exceeded.
    height = std::min(height + std::min(lift, levelling), kAltitude);
}

// If the aircraft takes off in the usual direction, the runway is free as soon as it is in the air. In the
// other direction, it must have left the runway first.
void ReleaseRunwayBehind(const Human& plane) {
    const GameMap& airport = plane.map_();
    const Ref<RunWay> runway = airport.GetRunway(plane);
    if (!runway) return;
    // In the usual direction height alone decides. In the other, the runway under the aircraft's
    // present position must no longer be this one.
    const bool isClear = plane.dir_ == runway->GetDirect()
                             ? plane.Position.H > 2
                             : airport.GetRunway(ToInt(plane.Position.X), ToInt(plane.Position.Y)) != runway;
    if (isClear) AppData::GetInstance().UsingOffRunway(plane, 0);
}

// ---- Landing

constexpr float kOnGround = 0.1f;

// Without a runway, as can happen with a vertical landing, the fee bonus stays as it was. Arrivals
// are counted only for airlines with FLAG_RANDOM.
void CountLanding(Human& plane, const Ref<RunWay>& runway) {
    if (runway) plane.landingFeeBonus_ = runway->GetLandingFeeBonus();
    AirlineData* airline = plane.airlineCompany_;
    if (airline && airline->Check(AirlineData::FLAG_RANDOM)) airline->comingCount_++;
}

Outcome Sink(Human& plane, const Ref<RunWay>& runway) {
    constexpr float kAlmostDown = 18;
    float& height = plane.Position.H;
    // From height 60 the step is 2, from 20 it is 1, and from 10 down it is 0.5. The outer limit
    // keeps the aircraft from sinking below the ground.
    height = std::max(height - std::clamp(height / 20, 0.5f, 2.0f), 0.0f);
    // The marshaller gives the stop sign shortly before touchdown. The state is compared first, so
    // that the sign isn't set anew each frame.
    const Ref<Spot> stand = StandOf(plane);
    if (height < kAlmostDown && stand && stand->marshallerState_ != Marshaller::Stop)
        stand->ChangeMarshallerState(Marshaller::Stop);
    if (height > kOnGround) return Outcome::Stays;

    plane.beaconFrame_ = kBeaconOff;
    CountLanding(plane, runway);
    return Outcome::Ends;
}

// comingEvent_ makes this happen once per airline. Aircraft without an airline, or with one that
// is no company, land without a welcome.
void WelcomeAirline(Human& plane) {
    AirlineData* airline = plane.airlineCompany_;
    if (!airline || !airline->IsCompany() || airline->comingEvent_) return;
    AppData::ExecEvent(data::EventData::ID_NEW_AIRLINE_COMING, airline->name_);
    airline->comingEvent_ = true;
    plane.GetWorld().Camera().SetFollowTarget(RefTo(&plane), 1, kCameraCatchFrames, 0);
}

// Slows down to taxiing speed, and further before the exit. False when it has reached the exit.
bool Brake(Human& plane, const RunWay& runway) {
    constexpr float kBraking = 0.978f, kLastStretch = 30;
    const float taxiSpeed = plane.GetMoveSpeed();
    plane.rapid_ *= kBraking;
    // From here on the way left sets the speed, replacing the braked value each frame. The exit is
    // looked at only below taxiing speed, so a faster aircraft rolls on past it.
    if (plane.rapid_ < taxiSpeed) {
        const Point exit = runway.exit_ + (runway.IsHorizontal() ? Point() : Point(-4, 2));
        // Only the distance along the heading counts, not the one to the side. It turns negative
        // behind the exit, so an aircraft that has rolled too far also ends its braking.
        const float left = HeadingOf(plane).Dot(WayTo(plane.Position, exit));
        plane.rapid_ = Graph::Easing(plane.isDelivery_ ? 4.0f : 2.0f, taxiSpeed, kLastStretch, left, 40.0f);
        if (left <= 1) return false;
    }
    plane.SetPropellerSpeed(kIdling);
    return true;
}

void Glide(Human& plane) {
    constexpr float kHalfSize = 20;
    GoAhead(plane);
    PointF& at = plane.Position;
    // Noted before the height changes, so touchdown is the one frame that goes from above
    // kOnGround to at or below it. The sound is thus played once, and only if the camera sees the
    // aircraft.
    const bool wasFlying = at.H > kOnGround;
    at.H = std::max(at.H - std::clamp(at.H / 10, 0.5f, 1.0f), 0.0f);
    if (!wasFlying || at.H > kOnGround) return;
    if (plane.GetWorld().Camera().CheckHitRect(at.X - kHalfSize, at.Y - at.H - kHalfSize, 2 * kHalfSize,
                                               2 * kHalfSize))
        AppData::PlaySe(R::Sound::JET);
}

}  // namespace

Outcome Takeoff(Human& plane, Task& task) {
    constexpr int32_t kTurnFrames = 20;
    // After a turn, a wait is put in front and the takeoff stays on the list. When it resumes, the
    // direction already fits, so LineUp returns false and the turn isn't repeated.
    if (task.Count == 0 && LineUp(plane)) {
        plane.task_().BeginInsert();
        plane.task_().AddWait(kTurnFrames);
        return Outcome::Stays;
    }
    if (FliesVertically(plane)) {
        HoverAndLeave(plane, task);
    } else {
        RunAndClimb(plane, static_cast<float>(task.Count));
        ReleaseRunwayBehind(plane);
    }
    const Location cell = plane.GetLocation();
    // The aircraft flies on until its cell is off the map. FlyAway still needs it, so disposing
    // comes last.
    if (plane.map_().CheckDataRange(cell.Xi, cell.Yi)) return Outcome::Stays;
    FlyAway(plane);
    plane.Dispose();
    return Outcome::Ends;
}

Outcome Landing(Human& plane, Task& task) {
    constexpr float kDrag = 0.99f;
    const Ref<RunWay> runway = plane.map_().GetRunway(Unpack<parameters::Landing>(task.I).runwayId);
    if (FliesVertically(plane)) return Sink(plane, runway);
    // The runway may have been removed during the approach. The plan is marked for another try and
    // the aircraft climbs away; being in the air, it isn't turned by LineUp.
    if (!runway) {
        if (plane.plan_) plane.plan_->retry_ = plane.plan_->holding_ = true;
        plane.task_().AddTakeoff();
        return Outcome::Ends;
    }
    if (task.Count == 0) {
        plane.rapid_ = ModelOf(plane).GetBaseSpeed();
        plane.SetPropellerSpeed(kHalfPower);
        WelcomeAirline(plane);
    }
    // The last bit above the ground already counts as rolling. Braking thus begins below height 1,
    // while Glide brings the aircraft down the rest.
    if (plane.Position.H >= 1) {
        plane.rapid_ *= kDrag;
    } else if (!Brake(plane, *runway)) {
        plane.isDelivery_ ? plane.task_().AddGoHangar() : plane.task_().AddGoSpot();
        CountLanding(plane, runway);
        return Outcome::Ends;
    }
    Glide(plane);
    return Outcome::Stays;
}

Outcome Fly(Human& plane, Task& task) {
    constexpr float kCrawl = 0.2f, kBrakingWay = 40;
    const float speed = ModelOf(plane).GetBaseSpeed();
    if (task.Count == 0) plane.rapid_ = speed;
    const PointF way = WayTo(plane.Position, TargetOf(task));
    const float left = way.Length();
    // This also keeps the direction below from being worked out for a way of no length.
    if (left < 1) return Outcome::Ends;

    if (Unpack<parameters::Fly>(task.I).brakes)
        plane.rapid_ = Graph::Easing(kCrawl, speed, kBrakingWay, left, 0.0f);
    // Never further than the target: with a speed of 6 and 4.5 left, the step is 4.5.
    const PointF step = way.Normalize() * std::min(plane.rapid_, left);
    Advance(plane, step);
    plane.dir_ = Human::GetHumanDirect(step.X, step.Y);
    return EndsIf(WayTo(plane.Position, TargetOf(task)).Length2() < 1);
}

// The speed is set only at full height, so that the next step starts from the base speed.
Outcome Ascend(Human& plane, Task&) {
    constexpr float kHoverHeight = 25;
    if (!RiseTo(plane, kHoverHeight)) return Outcome::Stays;
    plane.rapid_ = ModelOf(plane).GetBaseSpeed();
    return Outcome::Ends;
}

// The balloon turns its front to the player.
Outcome BalloonDir(Human& plane, Task&) {
    // An aircraft facing RIGHT or DOWN stays as it is, and neither line undoes the other.
    if (plane.dir_ == Dir::UP) plane.dir_ = Dir::RIGHT;
    if (plane.dir_ == Dir::LEFT) plane.dir_ = Dir::DOWN;
    return Outcome::Ends;
}

}  // namespace tarnwick::game::tasks
