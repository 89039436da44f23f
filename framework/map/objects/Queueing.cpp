#include "framework/map/objects/Queueing.h"

#include <algorithm>
#include <utility>

#include "base/teskel/util/time/TimeUtil.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/VfMap.h"
#include "framework/map/data/ChipStructure.h"
#include "framework/map/data/ModelCore.h"
#include "framework/util/VfUtil.h"

namespace tarnwick::velto::framework::map::objects {

namespace {

constexpr int32_t kNone = -1;

// An agent may only overtake if it is clearly nearer. Otherwise two would change places again and again.
constexpr float kNearer = 1.1f;
constexpr float kSeatLead = 10;

bool Waits(const MapObject& agent) {
    return agent.targetQueueIndex_ != kNone;
}

bool HasTasks(const MapObject& agent) {
    return agent.task_ && !agent.task_->Empty();
}

// Where the walk of its first task ends, or else where it stands.
BuildingQueues::Place GoalOf(const MapObject& agent) {
    using script::MapTaskController;
    BuildingQueues::Place goal{Point(agent.Position), agent.dir_};
    const auto follow = [&](const teskel::task::Task& step) {
        if (step.Id == MapTaskController::ID_MOVE) goal.Pos = Point(MapTaskController::GoalOfMove(step));
        if (step.Id == MapTaskController::ID_ROUTE || step.Id == MapTaskController::ID_ROUTE_GRID)
            goal.Pos = teskel::task::Unpack<MapTaskController::Goal>(step.I);
        if (step.Id == MapTaskController::ID_DIR)
            goal.Dir = std::clamp<int32_t>(step.I[0], -1, teskel::type::Dir::END - 1);
        return false;
    };
    if (HasTasks(agent))
        for (const Ref<teskel::task::Task>& walk : agent.task_->First()->Childs)
            MapTaskController::Walk(walk.Get(), follow);
    return goal;
}

float DistanceSq(const MapObject& agent, const Point& point) {
    return (agent.Position - point).Length2();
}

}  // namespace

// ---- Arriving

void Queueing::Join(MapObject& agent, VfBuilding& building, int32_t nodeGroup, Task* queueTask,
                    int32_t nodeId, bool forceHead) {
    agent.ClearQueue();
    const Ref<VfBuilding> target = building.Mapchip().Building();
    Queueing line(agent, *target, nodeGroup);
    agent.targetNodeId_ = 0;
    agent.targetQueueTime_ = teskel::util::TimeUtil::GetTimeMillis();
    if (line.MustWait(forceHead)) {
        line.TakePlace();
    } else {
        agent.targetNodeId_ = nodeId == kNone ? line.PickFreeNode() : nodeId;
    }
    agent.targetNodeGroup_ = nodeGroup;
    agent.SetTarget(target);

    const Spot spot = line.Destination();
    if (!agent.task_) return;
    if (!queueTask) {
        agent.task_->BeginInsert();
        queueTask = agent.task_->AddQueue(RefTo(&building), nodeGroup, nodeId).Get();
        queueTask->Frame = 1;  // it has joined
    }
    // Between the building and a place just outside of it, the agent can go straight and needn't go through
    // the entrance.
    const VfMapChip *beside = line.AdjoiningChip(spot.Pos), *here = agent.GetMapchip();
    const bool isAtHand = beside && here &&
                          (here == beside || here->Building() == target ||
                           (here->Building() && here->Building() == beside->Building()));
    Walk(agent, *queueTask, spot, isAtHand);
}

int32_t Queueing::Capacity() const {
    if (!capacity_) capacity_ = building_.GetUsageCapacity(group_);
    return *capacity_;
}

// How many seats the groups of the model share; null if each has its own.
std::optional<int32_t> Queueing::SharedCapacity() const {
    const data::ChipStructure* structure = building_.Core()->Structure();
    if (!structure || structure->UsageCapacity == kNone) return std::nullopt;
    return structure->UsageCapacity;
}

// Alone, an agent gets in however many seats it needs. One that needs none never waits.
bool Queueing::MustWait(bool forceHead) const {
    int32_t demand;
    if (SharedCapacity()) {
        demand = forceHead ? building_.GetStayNum({.seats = true})
                           : building_.GetQueueNum({.staying = true, .seats = true});
    } else {
        demand = forceHead ? building_.GetStayNum(group_, {.seats = true})
                           : building_.GetQueueNum(group_, {.staying = true, .seats = true});
    }
    return OwnSeats() != 0 && demand != 0 && demand + OwnSeats() > Capacity();
}

int32_t Queueing::PickFreeNode() const {
    std::vector<int32_t> free;
    for (int32_t node = 0; node < building_.GetUsageNodeNum(group_); node++)
        if (!building_.GetStayObject(group_, node, false)) free.push_back(node);
    return free.empty() ? 0 : At(free, util::VfUtil::Random(static_cast<int32_t>(free.size())));
}

void Queueing::TakePlace() {
    const int32_t turn = std::max(building_.GetLastQueueIndex(group_), 0);
    const int32_t nodes = building_.GetQueueNodeNum(group_);
    const data::QueueData* queue = building_.GetQueueData(group_);
    const bool growsInLine = queue && queue->Point == data::QueuePoints::Node;
    if (nodes != 0 && turn >= nodes && !growsInLine) return TakePlaceOutside(turn);
    RecallPlaces();
    building_.RemoveQueuePositions(group_, turn);
    agent_.targetQueueIndex_ = agent_.targetOuterQueueIndex_ = turn;
}

// The agent waits at the nearest cell around the building. If it can't reach any, it doesn't wait at all.
void Queueing::TakePlaceOutside(int32_t turn) {
    std::vector<Location> cells;
    for (const auto& location : building_.OuterQueueLocations())
        cells.emplace_back(location.Xi, location.Yi);
    const Location start = agent_.GetLocationOnMap();
    const route::RouteNode* reached =
        agent_.Routes().Update(&agent_, start.Xi, start.Yi, cells, kNone, false);
    if (!reached) return;
    const auto location =
        static_cast<int32_t>(std::ranges::find(cells, Location(reached->Xi, reached->Yi)) - cells.begin());
    agent_.targetOuterQueueLocation_ = location;
    agent_.targetOuterQueueIndex_ = std::max(building_.GetLastOuterQueueIndex(group_, location), 0);
    agent_.targetQueueIndex_ = turn;
}

// ---- Waiting

// Saves don't hold the places of a line. After a load they are where people stand or are going to, before
// anybody takes a step; else the next agent would begin another line, across theirs.
void Queueing::RecallPlaces() const {
    if (!building_.queuePositions_.empty()) return;
    for (int32_t group = 0; group < building_.GetNodeGroupNum(); group++) {
        for (int32_t index = 0; index < building_.GetLastOuterQueueIndex(group, kNone); index++) {
            if (const Ref<MapObject> waiting = building_.GetOuterQueueObject(group, kNone, index))
                building_.queuePositions_[group].push_back(GoalOf(*waiting));
            else
                building_.MakeQueuePosition(agent_, Point(agent_.Position), group, index);
        }
    }
}

bool Queueing::Advance(MapObject& agent, Task& queueTask) {
    if (agent.target_ && Waits(agent)) {
        const int32_t location = agent.targetOuterQueueLocation_, place = agent.targetOuterQueueIndex_;
        Queueing line(agent, *agent.target_, agent.targetNodeGroup_);
        line.Wait();
        if (agent.targetOuterQueueLocation_ == location && agent.targetOuterQueueIndex_ == place &&
            Waits(agent))
            return false;
        const Spot spot = line.Destination();
        queueTask.Childs.clear();
        Walk(agent, queueTask, spot, line.AdjoiningChip(spot.Pos));
        return false;
    }
    if (!queueTask.Childs.empty()) return false;
    agent.targetNodeArrived_ = true;
    agent.ForgetQueueCounts();
    return true;
}

void Queueing::Wait() {
    RecallPlaces();
    if (OwnSeats() == 0) return GoToSeat(PickFreeNode());
    CloseUp();
    if (HasTasks(agent_) && agent_.task_->First()->Childs.empty()) {
        agent_.targetQueueArrived_ = true;
        OvertakeForSeat();
        if (Waits(agent_)) OvertakeInLine();
    }
    if (agent_.targetOuterQueueIndex_ == 0) LeaveFront();
}

// Somebody of this group who passes the test. It is usually the same one as in the last frame. `hint` has
// that one's index, so agents in a long line needn't search all of it.
template <class Test>
const MapObject* Queueing::Find(size_t& hint, const Test& test) const {
    const std::vector<MapObject*>& visitors = building_.Visitors();
    const auto fits = [&](const MapObject* other) {
        return other->targetNodeGroup_ == group_ && test(*other);
    };
    if (hint >= visitors.size() || !fits(visitors[hint]))
        hint = static_cast<size_t>(std::ranges::find_if(visitors, fits) - visitors.begin());
    return hint < visitors.size() ? visitors[hint] : nullptr;
}

void Queueing::CloseUp() {
    int32_t &place = agent_.targetOuterQueueIndex_, &turn = agent_.targetQueueIndex_;
    const auto standsAhead = [&](const MapObject& other) {
        return other.targetOuterQueueIndex_ == place - 1 &&
               other.targetOuterQueueLocation_ == agent_.targetOuterQueueLocation_;
    };
    const auto comesBefore = [&](const MapObject& other) { return other.targetQueueIndex_ == turn - 1; };
    while (place > 0 && !Find(agent_.placeAheadHint_, standsAhead))
        place--;
    while (turn > 0 && !Find(agent_.turnAheadHint_, comesBefore))
        turn--;
}

// Whether all whose turn comes earlier are still on their way.
bool Queueing::IsFirstPresent() const {
    size_t hint = agent_.turnAheadHint_;
    return !Find(hint, [&](const MapObject& other) {
        return Waits(other) && other.targetQueueIndex_ < agent_.targetQueueIndex_ &&
               other.targetQueueArrived_;
    });
}

// The first who stands in line takes the seat of somebody who has never stood there and is still far away.
void Queueing::OvertakeForSeat() {
    if (!IsFirstPresent()) return;
    const int32_t capacity = Capacity();
    const int32_t taken = building_.GetStayNum(group_, {.onlyArrived = true, .seats = true});
    const int32_t promised = building_.GetStayNum(group_, {.seats = true});
    if ((taken != 0 && capacity < taken + OwnSeats()) || promised < capacity) return;

    for (MapObject* other : building_.Visitors()) {
        if (other->targetNodeGroup_ != group_ || Waits(*other) || !HasTasks(*other)) continue;
        if (other->targetNodeArrived_ || other->targetQueueArrived_ || other->IsDisposed()) continue;
        if (other->GetRequiredSeats(building_, group_) == 0) continue;  // it has none to give
        const Point seat = SeatOf(*other).Pos;
        if (!(DistanceSq(*other, seat) > DistanceSq(agent_, seat) * kNearer + kSeatLead * kSeatLead))
            continue;
        if (!(agent_.GetRouteDistance(seat.X, seat.Y) * kNearer + kSeatLead <
              other->GetRouteDistance(seat.X, seat.Y)))
            continue;

        other->targetQueueIndex_ = agent_.targetQueueIndex_;
        other->targetOuterQueueLocation_ = agent_.targetOuterQueueLocation_;
        other->targetOuterQueueIndex_ = agent_.targetOuterQueueIndex_;
        building_.lineEntries_++;
        SendToPlace(*other);
        return GoToSeat(std::exchange(other->targetNodeId_, kNone));
    }
}

// The same for a place further ahead in the line. When everybody ahead has arrived, this needn't be checked
// again until somebody new joins the line.
void Queueing::OvertakeInLine() {
    if (std::exchange(agent_.allAheadArrivedAt_, building_.lineEntries_) == building_.lineEntries_) return;
    MapObject* best = &agent_;
    for (MapObject* other : building_.Visitors()) {
        if (other->targetQueueArrived_ || other->targetNodeGroup_ != group_ || !Waits(*other)) continue;
        if (other->targetOuterQueueLocation_ != agent_.targetOuterQueueLocation_) continue;
        if (other->targetOuterQueueIndex_ >= best->targetOuterQueueIndex_) continue;
        agent_.allAheadArrivedAt_ = -1;
        if (!HasTasks(*other) || other->IsDisposed()) continue;
        const Point place = PlaceOf(*other).Pos;
        if (DistanceSq(*other, place) > DistanceSq(agent_, place) * kNearer) best = other;
    }
    if (best == &agent_) return;
    std::swap(best->targetQueueIndex_, agent_.targetQueueIndex_);
    std::swap(best->targetOuterQueueIndex_, agent_.targetOuterQueueIndex_);
    SendToPlace(*best);
}

// The other is sent to the place that its turn has now, and not to where this agent stands, because the line
// may just have moved.
void Queueing::SendToPlace(MapObject& other) const {
    Task& queueTask = *other.task_->First();
    queueTask.Childs.clear();
    Walk(other, queueTask, PlaceOf(other), false);
}

void Queueing::LeaveFront() {
    const int32_t free = FreeSeats();
    if (agent_.targetOuterQueueLocation_ == kNone) {  // it is in the line itself
        if (AreEnough(free)) GoToSeat(PickFreeNode());
        return;
    }
    const int32_t nodes = building_.GetQueueNodeNum(group_);
    if (nodes == 0 && agent_.targetQueueIndex_ < free) {
        GoToSeat(PickFreeNode());
    } else if (agent_.targetQueueIndex_ < nodes) {
        agent_.targetOuterQueueLocation_ = kNone;
        agent_.targetOuterQueueIndex_ = agent_.targetQueueIndex_;
        building_.lineEntries_++;
    }
}

int32_t Queueing::FreeSeats() const {
    const int32_t promised = building_.GetStayNum(group_, {.seats = true});
    const int32_t free = Capacity() - promised;
    const std::optional<int32_t> shared = SharedCapacity();
    if (!shared || (promised != 0 && free < OwnSeats())) return free;
    return *shared - building_.GetStayNum({.seats = true});
}

// A party that needs more seats than there are goes in when all are free, or it would hold up the line for
// good.
bool Queueing::AreEnough(int32_t freeSeats) const {
    return freeSeats >= OwnSeats() || freeSeats == Capacity() || freeSeats == SharedCapacity();
}

void Queueing::GoToSeat(int32_t nodeId) {
    agent_.targetNodeId_ = nodeId;
    agent_.targetQueueIndex_ = agent_.targetOuterQueueLocation_ = agent_.targetOuterQueueIndex_ = kNone;
    agent_.ForgetQueueCounts();
}

// ---- Walking there

Queueing::Spot Queueing::SeatOf(const MapObject& agent) const {
    Point pos;
    int32_t dir;
    building_.GetUsagePosition(group_, agent.targetNodeId_, pos, dir);
    const bool exists = building_.Core()->GetUsageNode(building_.Frame(), group_, agent.targetNodeId_);
    return {pos, exists ? std::optional(dir) : std::nullopt};
}

Queueing::Spot Queueing::PlaceOf(const MapObject& agent) const {
    const auto [pos, dir] =
        building_.GetOuterQueuePosition(agent_, Point(agent_.Position), group_,
                                        agent.targetOuterQueueLocation_, agent.targetOuterQueueIndex_);
    return {pos, dir};
}

Queueing::Spot Queueing::Destination() const {
    return Waits(agent_) ? PlaceOf(agent_) : SeatOf(agent_);
}

// The chip under the point, if that lies next to the building; else null.
const VfMapChip* Queueing::AdjoiningChip(const Point& point) const {
    const VfMapChip* chip = agent_.Map->GetCell(point);
    return chip && chip->Building().Get() != &building_ && building_.CheckNeighbor(*chip) ? chip : nullptr;
}

void Queueing::Walk(MapObject& agent, Task& parent, const Spot& spot, bool directMove) {
    script::MapTaskController& tasks = *agent.task_;
    tasks.BeginChilds(parent);
    tasks.AddRoute(spot.Pos, true, directMove);
    if (spot.Facing) tasks.AddDir(*spot.Facing);
    tasks.EndChilds();
}

}  // namespace tarnwick::velto::framework::map::objects
