// The tasks of people on their way: along the pavement, across road and apron, to each other, and home.
#include "base/teskel/math/VeltoMath.h"
#include "game/game/human/Walkers.h"
#include "game/game/human/tasks/Tasks.h"
#include "game/ui/appdata/Lottery.h"

namespace tarnwick::game::tasks {

using namespace walkers;

namespace {

// ---- Looking before crossing

class Step {
public:
    // Works out where the walker will be after one frame. From (0, 0) with the goal (100, 0) and a
    // speed of 2, way_ is (1, 0) and to_ is (2, 0).
    Step(const Human& walker, const PointF& goal)
        : from_(walker.Position),
          way_((goal - from_).Normalize()),
          to_(from_ + way_ * walker.GetMoveSpeed()) {}

    // True if the step would end within the radius, would bring the walker nearer, and the mover
    // has moved since its last position. With a radius of 30, a step from 31 to 29 away counts, as
    // 841 is below both 900 and 961. A step that leads away never counts, so a walker who is
    // already too close can still leave, and a parked aircraft holds nobody up.
    bool ClosesInOn(const Human& mover, float radius) const {
        const float after = (mover.Position - to_).Length2();
        return after < radius * radius && after < (mover.Position - from_).Length2() &&
               mover.LastPosition() != mover.Position;
    }

    // Tests whether the walker's line, 200 ahead of him, cuts the vehicle's line, which runs from
    // 10 behind it to 200 ahead. The heading comes from the vehicle's last movement, so it means
    // something only for a vehicle that has moved.
    bool CrossesPathOf(const Human& vehicle) const {
        constexpr float kAhead = 200, kBehind = 10;
        const PointF heading = (vehicle.Position - vehicle.LastPosition()).Normalize();
        return static_cast<bool>(velto::teskel::math::VeltoMath::CheckHitLine(
            from_, from_ + way_ * kAhead, vehicle.Position - heading * kBehind,
            vehicle.Position + heading * kAhead));
    }

private:
    // The order of declaration matters: members are initialised in this order, way_ is computed
    // from from_, and to_ from both.
    const PointF from_, way_, to_;
};

bool GivesWayToAircraft(const Human& walker, const Step& step) {
    constexpr float kClearance = 30;
    return std::ranges::any_of(walker.GetWorld().GetObjects<Human>(), [&](const Ref<Human>& other) {
        // Anything at a height of 1 or more counts as well, whatever its type.
        return (other->type_ == Human::TYPE_PLANE || other->Position.H >= 1) &&
               step.ClosesInOn(*other, kClearance);
    });
}

bool GivesWayToTraffic(const Human& walker, const Step& step) {
    constexpr float kClearance = 35;
    return std::ranges::any_of(walker.map_().vehicles_, [&](const Ref<Human>& vehicle) {
        // ClosesInOn has to come first: it rules out vehicles at rest, for which CrossesPathOf
        // would have no heading.
        return step.ClosesInOn(*vehicle, kClearance) && step.CrossesPathOf(*vehicle);
    });
}

// A cell of his route from which an entrance lies straight ahead. There he decides whether to come in.
std::optional<Location> PickPlaceToDecide(const Human& passer, const Location& goal) {
    const Location start = passer.GetLocationOnMap();
    const map::GameMap& airport = passer.map_();
    ui::Lottery<Location> cells;
    // Only the columns are compared, so a cell counts however far the entrance lies up or down
    // from it. A cell is added once for each entrance in its column. If no cell of the route fits,
    // the draw is empty and the caller gets nullopt.
    for (const Location& cell :
         airport.Route()->GetRoute(&passer, start.Xi, start.Yi, goal.Xi, goal.Yi, passer.dir_)) {
        for (const Location& entrance : airport.entranceGatePoints_)
            if (entrance.Xi == cell.Xi) cells.Add(cell);
    }
    const auto lot = cells.Pick();
    return lot ? std::optional(lot->prize) : std::nullopt;
}

// If the leader isn't ready yet, the member asks again in the next frame. If there is no leader any more, the
// member leaves, too.
Outcome JoinLeader(Human& member) {
    // Gather calls this only for an agent with a groupParent_, so the pointer can be followed
    // here. Whether the leader is disposed is asked before his tasks are looked at.
    Human& leader = *member.groupParent_;
    if (leader.IsDisposed()) {
        member.Dispose();
    } else if (leader.task_().FirstId() == HumanTask::ID_GATHER || IsSettled(leader)) {
        member.GatherGroup(leader);
    }
    return Outcome::Ends;
}

Outcome AwaitMembers(Human& leader) {
    // Disposed members go first, so that an empty list means nobody is left and front() below is a
    // member who still exists.
    std::erase_if(leader.groupChildren_, [](const Ref<Human>& member) { return member->IsDisposed(); });
    if (leader.groupChildren_.empty()) {
        if (leader.CheckDisbandGroup()) leader.ResetGroup();
        return Outcome::Ends;
    }
    // Only the first member is looked at in a frame. While he isn't settled, or merely naps, the
    // leader goes on waiting or not as CheckDisbandGroup decides; once he is settled for longer,
    // the leader goes home as well.
    const Human& member = *leader.groupChildren_.front();
    const bool onlyNaps = !leader.home_ && !member.CheckSleepTime();  // so it will soon be back
    if (!IsSettled(member) || onlyNaps) return EndsIf(!leader.CheckDisbandGroup());
    leader.ReturnHome();
    return Outcome::Stays;
}

}  // namespace

// Holds a customer back for a frame if his next step would bring him too close to something that
// moves. Aircraft matter on apron, taxiway and stand, vehicles on pavement and road; on other
// ground, and for agents who aren't customers, nothing is checked. As the answer is worked out
// anew on each call, he goes on as soon as the way is clear.
Outcome MoveOnFoot(Human& agent, Task& task) {
    if (!IsCustomer(agent)) return Outcome::PassesOn;
    const int32_t ground = ModelUnder(agent);
    const bool isAirside =
        ground == ChipModel::ID_APRON || ground == ChipModel::ID_TAXIWAY || ground == ChipModel::ID_SPOT;
    if (!isAirside && ground != ChipModel::ID_SIDEWAY && ground != ChipModel::ID_ROAD)
        return Outcome::PassesOn;

    const Step step(agent, HumanTask::GoalOfMove(task));
    const bool waits = isAirside ? GivesWayToAircraft(agent, step) : GivesWayToTraffic(agent, step);
    return waits ? Outcome::Stays : Outcome::PassesOn;
}

Outcome PasserRoute(Human& agent, Task& task) {
    constexpr int32_t kStandsAtEntrance = 20;
    const auto route = Unpack<parameters::PasserRoute>(task.I);
    const Location exit(route.exitXi, route.exitYi);
    const Point exitPoint = route.exitPoint;

    // The check is prepared before the walk is added below. A route without a suitable cell leaves
    // the guestCheck fields as they were, and he just walks to the exit.
    if (const std::optional<Location> cell = PickPlaceToDecide(agent, exit)) {
        agent.guestCheckChip_ = &agent.map_().GetMapchip(cell->Xi, cell->Yi);
        agent.guestChecked_ = false;
        agent.guestCheckForce_ = route.comesIn || route.atEntrance;
        if (route.atEntrance) {
            agent.Position = agent.guestCheckChip_->GetCenter();
            agent.dir_ = Dir::UP;
        }
        // Or his first step might take him past it.
        if (agent.GetLocation() == *cell) agent.task_().AddWait(kStandsAtEntrance);
    }
    // Somebody placed at the entrance gets no walk from here. For the others, an exit point of (0,
    // 0) stands for none given, and the centre of the exit cell is used instead.
    if (!route.atEntrance)
        WalkTo(agent, exitPoint == Point(0, 0) ? agent.Map->GetCellCenter(exit) : exitPoint);
    return Outcome::Ends;
}

// Once the time is up, the agent either picks one of the facilities within range at random, or
// idles for another spell and looks again after it.
Outcome Idle(Human& agent, Task& task) {
    constexpr int32_t kRange = 20;
    PaintOf(task);
    const auto [frames] = Unpack<parameters::Idle>(task.I);
    if (task.Frame < frames) return Outcome::Stays;

    Facilities open = agent.map_().GetBuildings();
    std::erase_if(open, [](const Ref<map::Building>& facility) {
        return facility->IsWorking() || !facility->Check(ChipModel::FLAG_VISIT) ||
               facility->Model().type_ == ChipModel::TYPE_GUEST_ROOM;
    });
    if (const RouteMap::NearList near = agent.GetPassableBuildings(open, kRange); near.empty()) {
        // At least one frame, because a task without any would never end this one.
        agent.task_().AddIdle(std::max(frames, 1));
    } else {
        // Any needs a list with something in it, which this branch guarantees. The queue is added
        // before the stay, as he has to get in before he can spend time there.
        const Ref<map::Building> facility = FacilityOf(ui::Any(near).Building);
        agent.task_().AddQueue(facility, 0, kAnyNode);
        agent.task_().AddStay(facility, 0, 0, 0);
    }
    return Outcome::Ends;
}

Outcome ReturnExit(Human& agent, Task&) {
    agent.ReturnExit();
    return Outcome::Ends;
}

Outcome Action(Human& agent, Task&) {
    agent.Action();
    return Outcome::Ends;
}

// The task stays after the call, just as AwaitMembers stays when it sends the leader home.
Outcome ReturnHome(Human& agent, Task&) {
    agent.ReturnHome();
    return Outcome::Stays;
}

// A member has a groupParent_ and looks for his leader; an agent without one is taken for the
// leader and waits for the others.
Outcome Gather(Human& agent, Task&) {
    return agent.groupParent_ ? JoinLeader(agent) : AwaitMembers(agent);
}

Outcome Stroll(Human&, Task& task) {
    return EndsIf(task.Frame >= Unpack<parameters::Stroll>(task.I).frames);
}

// The queue before a fair may be so long that it reaches beyond the edge of the map.
Outcome OpenWait(Human& agent, Task& task) {
    // L[0] holds the time to wait for. At exactly that time he still waits, and becomes a guest
    // only after it.
    if (HotelTime::Time() <= task.L[0]) return Outcome::Stays;
    BecomeGuest(agent);
    // A negative column lies beyond the left edge. He is moved to column 0 of the same row before
    // the search for an entrance and the walk, which both start from where he stands.
    if (const Location cell = agent.GetLocation(); cell.Xi < 0)
        agent.Position = agent.Map->GetCellCenter(0, cell.Yi);
    agent.dir_ = Dir::RIGHT;

    if (const Ref<map::Building> entrance = NearestEntrance(agent, agent.GetLocationOnMap())) {
        // The goal is drawn at random along the width of the entrance and in the rows before it,
        // so that a crowd released together doesn't make for a single cell. A draw of 0 for the
        // row gives yi_ - 1, the one next to the building.
        const int32_t xi = entrance->xi_ - VfUtil::Random(entrance->GetSize().Width);
        const int32_t yi = entrance->yi_ - 1 - VfUtil::Random(2);
        WalkTo(agent, agent.Map->GetCellCenter(xi, yi));
    }
    return Outcome::Ends;
}

}  // namespace tarnwick::game::tasks
