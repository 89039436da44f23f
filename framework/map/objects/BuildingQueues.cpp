/*
 * Answers who uses a building and who waits at it, from the target fields that the agents carry.
 * Group runs through the building's visitors and keeps those of one node group that pass a test;
 * the counts and lists under "Counts" and "Who" are built from such tests. Agents that have only a
 * task to come aren't among the visitors, so they are found through the agents of the world. The
 * last three methods set agents free, or give their tasks a new anchor.
 */
#include "framework/map/objects/BuildingQueues.h"

#include <algorithm>

#include "framework/component/WorldComponent.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/VfMap.h"
#include "framework/map/data/FrameSet.h"
#include "framework/map/data/ModelCore.h"
#include "framework/map/objects/MapObject.h"

namespace tarnwick::velto::framework::map::objects {

using script::QueueTask;

namespace {

using Agents = std::vector<Ref<MapObject>>;

// Passed on as the group by the overloads that take none. SearchQueue, GetRequiredSeats and
// UpdateQueueNumCache receive it as well, so they have to cope with -1.
constexpr int32_t kAnyGroup = -1;

// A free agent also has the turn -1, so this means something only for agents that have a target.
bool Stays(const MapObject& agent) {
    return agent.targetQueueIndex_ == -1;
}

bool Stays(const MapObject& agent, bool onlyArrived) {
    return Stays(agent) && (!onlyArrived || agent.targetNodeArrived_);
}

// GetStayNum asks only Stays, so an agent that stays without a node is counted there but isn't
// found by GetStayObject or GetStayObjects.
bool IsSeated(const MapObject& agent, bool onlyArrived) {
    return Stays(agent, onlyArrived) && agent.targetNodeId_ != -1;
}

// With -1 it finds those who wait in the line itself. An agent that stays can have the location -1
// too, so the turn has to be tested as well.
bool WaitsAt(const MapObject& agent, int32_t outerLocation) {
    return !Stays(agent) && agent.targetOuterQueueLocation_ == outerLocation;
}

// The visitors of a building that belong to one node group, or to any.
class Group {
public:
    Group(const VfBuilding& building, int32_t nodeGroup) : building_(building), nodeGroup_(nodeGroup) {}

    bool Holds(const MapObject& agent) const {
        return nodeGroup_ == kAnyGroup || agent.targetNodeGroup_ == nodeGroup_;
    }
    // The agent is asked about the group of the question, not its own: with kAnyGroup it gets -1.
    int32_t Weight(const MapObject& agent, bool seats) const {
        return seats ? agent.GetRequiredSeats(building_, nodeGroup_) : 1;
    }

    // If two agents pass that need 1 and 3 seats, the result is 2 by heads and 4 by seats.
    int32_t Count(bool seats, const auto& test) const {
        int32_t count = 0;
        for (const MapObject* agent : building_.Visitors())
            if (Holds(*agent) && test(*agent)) count += Weight(*agent, seats);
        return count;
    }
    Ref<MapObject> First(const auto& test) const {
        for (MapObject* agent : building_.Visitors())
            if (Holds(*agent) && test(*agent)) return RefTo(agent);
        return nullptr;
    }
    // The result is a list of its own, so a caller may make agents leave the building while it
    // loops over them, as ClearQueue does.
    Agents All(const auto& test) const {
        Agents agents;
        for (MapObject* agent : building_.Visitors())
            if (Holds(*agent) && test(*agent)) agents.push_back(RefTo(agent));
        return agents;
    }
    // -1 when nobody passes the test.
    int32_t PastHighest(int32_t MapObject::*index, const auto& test) const {
        // The turns 0, 1 and 4 give 5. A visitor whose index is -1 gives 0, which differs from the
        // -1 for nobody.
        int32_t past = -1;
        for (const MapObject* agent : building_.Visitors())
            if (Holds(*agent) && test(*agent)) past = std::max(past, agent->*index + 1);
        return past;
    }

private:
    const VfBuilding& building_;
    const int32_t nodeGroup_;
};

// A copy of the list: what is done to them may bring others into the world.
Agents AgentsWithTasks(const VfMap& map) {
    // Each agent returned has a task_ that isn't null; both callers use it without a test.
    Agents agents;
    if (!map.World()) return agents;
    for (MapObject* agent : map.World()->Agents())
        if (agent->task_ && !agent->task_->Empty()) agents.push_back(RefTo(agent));
    return agents;
}

}  // namespace

// The cast holds only because the object is the base part of a VfBuilding. A BuildingQueues that
// stands alone must not get here.
const VfBuilding& BuildingQueues::Self() const {
    return static_cast<const VfBuilding&>(*this);
}

// ---- Nodes

int32_t BuildingQueues::GetNodeGroupNum() const {
    // Nodes belong to a frame of the model, so this and the next three answers can change with the
    // building's frame.
    return Self().Core()->GetNodeGroupNum(Self().Frame());
}

int32_t BuildingQueues::GetUsageNodeNum(int32_t nodeGroup) const {
    return Self().Core()->GetUsageNodeNum(Self().Frame(), nodeGroup);
}

int32_t BuildingQueues::GetQueueNodeNum(int32_t nodeGroup) const {
    return Self().Core()->GetQueueNodeNum(Self().Frame(), nodeGroup);
}

int32_t BuildingQueues::GetUsageCapacity(int32_t nodeGroup) const {
    return Self().Core()->GetUsageCapacity(Self().Frame(), nodeGroup);
}

// A node's position is an offset from the position of the building's right bottom cell.
BuildingQueues::Place BuildingQueues::PlaceOf(const data::ChipNode& node) const {
    return {Self().Map().GetCellPosition(Self().RightBottom()) + node.Pos, node.Dir};
}

BuildingQueues::Place BuildingQueues::UsagePlace(int32_t nodeGroup, int32_t nodeId) const {
    const data::ChipNode* node = Self().Core()->GetUsageNode(Self().Frame(), nodeGroup, nodeId);
    return node ? PlaceOf(*node) : Place{Self().GetCenter(), Dir::UP};
}

// Only X and Y are handed on. The node's height has to be asked for with GetUsageHeight, as
// MapObject::GetFloorHeight does.
void BuildingQueues::GetUsagePosition(int32_t nodeGroup, int32_t nodeId, Point& pos, int32_t& dir) const {
    const Place place = UsagePlace(nodeGroup, nodeId);
    pos = {place.Pos.X, place.Pos.Y};
    dir = place.Dir;
}

Point BuildingQueues::GetUsagePosition(int32_t nodeGroup, int32_t nodeId) const {
    const Point pos = UsagePlace(nodeGroup, nodeId).Pos;
    return {pos.X, pos.Y};
}

int32_t BuildingQueues::GetUsageHeight(int32_t nodeGroup, int32_t nodeId) const {
    const data::ChipNode* node = Self().Core()->GetUsageNode(Self().Frame(), nodeGroup, nodeId);
    return node ? node->Pos.H : 0;
}

// ---- Counts

int32_t BuildingQueues::GetStayNum(const Stayers& who) const {
    return GetStayNum(kAnyGroup, who);
}

int32_t BuildingQueues::GetStayNum(int32_t nodeGroup, const Stayers& who) const {
    return Group(Self(), nodeGroup).Count(who.seats, [&](const MapObject& agent) {
        return Stays(agent, who.onlyArrived);
    });
}

int32_t BuildingQueues::GetQueueNum(const Comers& who) const {
    return GetQueueNum(kAnyGroup, who);
}

int32_t BuildingQueues::GetQueueNum(int32_t nodeGroup, const Comers& who) const {
    // Plans can only be found by asking every agent, which the map does once for all its buildings.
    if (who.planned && !who.seats) {
        // queueNumCache_ has room for one answer, whatever the group and `staying` were, so it is
        // read right after the update.
        Self().Map().UpdateQueueNumCache(nodeGroup, who.staying, true);
        return queueNumCache_;
    }
    const auto counts = [&](const MapObject& agent) { return who.staying || !Stays(agent); };
    // If `planned` is set here, `seats` is too, since the other case has returned above. That is
    // why CountPlanned can be told true.
    return Group(Self(), nodeGroup).Count(who.seats, counts) +
           (who.planned ? CountPlanned(nodeGroup, true) : 0);
}

int32_t BuildingQueues::GetQueueArrivedNum(const Comers& who) const {
    return GetQueueArrivedNum(kAnyGroup, who);
}

int32_t BuildingQueues::GetQueueArrivedNum(int32_t nodeGroup, const Comers& who) const {
    // An agent with both flags set counts once. Without `staying` the turn is tested too, because
    // targetQueueArrived_ doesn't tell whether the agent still waits.
    const auto counts = [&](const MapObject& agent) {
        return who.staying ? agent.targetNodeArrived_ || agent.targetQueueArrived_
                           : !Stays(agent) && agent.targetQueueArrived_;
    };
    return Group(Self(), nodeGroup).Count(who.seats, counts) +
           (who.planned ? CountPlanned(nodeGroup, who.seats) : 0);
}

int32_t BuildingQueues::CountPlanned(int32_t nodeGroup, bool seats) const {
    const Group group(Self(), nodeGroup);
    int32_t count = 0;
    for (const MapObject* agent : Self().Map().GetWorld().Agents()) {
        // Visitors of this group are left out, as the callers have counted them already. One that
        // is at group 1 and has a task for group 2 is counted when group 2 is asked for, but not
        // for kAnyGroup, where Holds accepts it as present.
        const bool isHere = agent->targetBuild_.Get() == &Self() && group.Holds(*agent);
        if (!isHere && agent->task_ && agent->task_->SearchQueue(Self(), nodeGroup))
            count += group.Weight(*agent, seats);
    }
    return count;
}

int32_t BuildingQueues::GetOuterQueueNum(int32_t nodeGroup, int32_t outerLocation) const {
    return Group(Self(), nodeGroup).Count(false, [&](const MapObject& agent) {
        return WaitsAt(agent, outerLocation);
    });
}

// Those who stay take part with their turn of -1. A group where agents only stay gives 0, one with
// the turns 0 and 1 gives 2, and an empty one -1.
int32_t BuildingQueues::GetLastQueueIndex(int32_t nodeGroup) const {
    return Group(Self(), nodeGroup).PastHighest(&MapObject::targetQueueIndex_, [](const MapObject&) {
        return true;
    });
}

int32_t BuildingQueues::GetLastOuterQueueIndex(int32_t nodeGroup, int32_t outerLocation) const {
    return Group(Self(), nodeGroup)
        .PastHighest(&MapObject::targetOuterQueueIndex_,
                     [&](const MapObject& agent) { return WaitsAt(agent, outerLocation); });
}

// ---- Who

Agents BuildingQueues::GetQueueObjects(bool includingStay) const {
    return GetQueueObjects(kAnyGroup, includingStay);
}

Agents BuildingQueues::GetQueueObjects(int32_t nodeGroup, bool includingStay) const {
    Agents agents =
        Group(Self(), nodeGroup).All([&](const MapObject& agent) { return includingStay || !Stays(agent); });
    // All who stay share the turn -1, so they come first; the stable sort leaves them in the order
    // of the visitors.
    std::ranges::stable_sort(agents, {},
                             [](const Ref<MapObject>& agent) { return agent->targetQueueIndex_; });
    return agents;
}

// Somebody who stays, if there is one, or else the one with the lowest turn.
Ref<MapObject> BuildingQueues::GetQueueObject(int32_t nodeGroup) const {
    const Agents agents = GetQueueObjects(nodeGroup, true);
    return agents.empty() ? nullptr : agents.front();
}

// The index -1 finds the first visitor that stays.
Ref<MapObject> BuildingQueues::GetQueueObject(int32_t nodeGroup, int32_t index) const {
    return Group(Self(), nodeGroup).First([&](const MapObject& agent) {
        return agent.targetQueueIndex_ == index;
    });
}

Ref<MapObject> BuildingQueues::GetOuterQueueObject(int32_t nodeGroup, int32_t outerLocation,
                                                   int32_t index) const {
    return Group(Self(), nodeGroup).First([&](const MapObject& agent) {
        return agent.targetOuterQueueLocation_ == outerLocation && agent.targetOuterQueueIndex_ == index;
    });
}

// Without `onlyArrived`, one that is still on its way to its node is found as well.
Ref<MapObject> BuildingQueues::GetStayObject(int32_t nodeGroup, bool onlyArrived) const {
    return Group(Self(), nodeGroup).First([&](const MapObject& agent) {
        return IsSeated(agent, onlyArrived);
    });
}

Ref<MapObject> BuildingQueues::GetStayObject(int32_t nodeGroup, int32_t nodeId, bool onlyArrived) const {
    return Group(Self(), nodeGroup).First([&](const MapObject& agent) {
        return IsSeated(agent, onlyArrived) && agent.targetNodeId_ == nodeId;
    });
}

Agents BuildingQueues::GetStayObjects(int32_t nodeGroup, bool onlyArrived) const {
    return Group(Self(), nodeGroup).All([&](const MapObject& agent) { return IsSeated(agent, onlyArrived); });
}

// ---- When the building moves or goes

void BuildingQueues::ClearQueue() {
    // Reaches only agents whose target is this building. Those that merely have a task to come are
    // left to DismissQueueTasks.
    for (const Ref<MapObject>& agent : GetQueueObjects(true)) {
        if (agent->task_) agent->task_->Clear();
        agent->ClearQueue();
    }
}

// One task that names this building is enough for the agent to lose all its tasks and its target,
// even if that target is another building.
void BuildingQueues::DismissQueueTasks() {
    for (const Ref<MapObject>& agent : AgentsWithTasks(Self().Map())) {
        bool isComing = false;
        // This only looks. The tasks are cleared after the walk is over, so the queue doesn't
        // change under it.
        agent->task_->ForEachQueueTask([&](const QueueTask& planned) { isComing |= planned.Names(Self()); });
        if (!isComing) continue;
        agent->ClearQueue();
        agent->task_->Clear();
    }
}

// Only tasks that name this building get the new anchor. The agent's other tasks, their order and
// its present target stay as they are.
void BuildingQueues::RedirectQueueTasks(int32_t xi, int32_t yi) {
    for (const Ref<MapObject>& agent : AgentsWithTasks(Self().Map())) {
        agent->task_->ForEachQueueTask([&](const QueueTask& planned) {
            if (planned.Names(Self())) planned.SetAnchor(xi, yi);
        });
    }
}

}  // namespace tarnwick::velto::framework::map::objects
