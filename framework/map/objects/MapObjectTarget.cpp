/*
 * Manages which building an agent is bound for and answers questions about it. Changes of target
 * go through SetTarget, which keeps the building's sorted list of visitors in step and makes the
 * map forget its queue counts. A target that has been taken is told apart from one that is only
 * planned in the agent's tasks; the queries at the end look at the first before the second.
 */
#include <algorithm>

#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/time/TimeUtil.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/VfMap.h"
#include "framework/map/data/ModelCore.h"
#include "framework/map/objects/MapObject.h"
#include "framework/map/objects/Queueing.h"

namespace tarnwick::velto::framework::map::objects {

// ---- In the building's list, for as long as it has the target and is in a world

void MapObject::SetTarget(Ref<VfBuilding> building) {
    // This needs the old target, so it must come before the assignment, and signing in after it.
    SignOut();
    target_ = std::move(building);
    SignIn();
}

void MapObject::OnListOrderChanged() {
    // The agent is removed by pointer, which works although its order has changed, and put in
    // again at its new position. Otherwise the list would no longer be sorted for the search in
    // SignIn.
    SetTarget(target_);
}

void MapObject::SignIn() {
    if (!target_ || ListOrder() < 0) return;
    // Together with the raised lineEntries_, this makes OvertakeInLine look at the line afresh,
    // for this agent and for those already waiting.
    allAheadArrivedAt_ = -1;
    target_->lineEntries_++;
    std::vector<MapObject*>& visitors = target_->visitors_;
    const auto orderOf = [](const MapObject* agent) { return agent->ListOrder(); };
    // Equals go behind those already there: with orders 2, 5, 5, 9, a new 5 lands just before the
    // 9.
    visitors.insert(std::ranges::upper_bound(visitors, ListOrder(), {}, orderOf), this);
}

void MapObject::SignOut() {
    if (target_) std::erase(target_->visitors_, this);
    if (Map) ForgetQueueCounts();
}

void MapObject::ForgetQueueCounts() const {
    Map->ResetQueueNumCache();
}

// ---- Taking and leaving a target

void MapObject::StartQueue(VfBuilding& building, int32_t nodeGroup, int32_t nodeId, bool forceHead) {
    StartQueue(building, nodeGroup, nullptr, nodeId, forceHead);
}

void MapObject::StartQueue(VfBuilding& building, int32_t nodeGroup, Task* queueTask, int32_t nodeId,
                           bool forceHead) {
    try {
        Queueing::Join(*this, building, nodeGroup, queueTask, nodeId, forceHead);
    } catch (const std::exception&) {
        teskel::util::Log::Info(u"[ERR] (" + String::Of(building.xi_) + u"," + String::Of(building.yi_) +
                                u") " + (building.Core() ? building.Core()->Name() : String(u"")));
        throw;
    }
}

bool MapObject::SetStay(VfBuilding& building, int32_t nodeGroup) {
    // Takes the lowest node nobody stays at. If all are occupied, the agent keeps its old target
    // and position.
    for (int32_t node = 0; node < building.GetUsageNodeNum(nodeGroup); node++) {
        if (building.GetStayObject(nodeGroup, node, false)) continue;
        SetStay(building, nodeGroup, node);
        return true;
    }
    return false;
}

void MapObject::SetStay(VfBuilding& building, int32_t nodeGroup, int32_t nodeId) {
    SetTarget(RefTo(&building));
    targetNodeGroup_ = nodeGroup;
    targetNodeId_ = nodeId;
    // Without a queue index the agent doesn't count as waiting. It is put right on the seat, so
    // both arrival flags are set at once.
    targetQueueIndex_ = targetOuterQueueLocation_ = targetOuterQueueIndex_ = -1;
    targetQueueTime_ = teskel::util::TimeUtil::GetTimeMillis();
    targetNodeArrived_ = targetQueueArrived_ = true;
    Point seat;
    building.GetUsagePosition(nodeGroup, nodeId, seat, dir_);
    Position = seat;
}

void MapObject::ClearQueue() {
    // The tasks are left alone, so PlannedQueue can still name a building after this.
    SetTarget(nullptr);
    targetNodeGroup_ = targetNodeId_ = -1;
    targetQueueIndex_ = targetOuterQueueLocation_ = targetOuterQueueIndex_ = -1;
    targetQueueTime_ = -1;
    targetNodeArrived_ = targetQueueArrived_ = false;
}

// ---- Where it is bound for

MapObject::QueueInfo MapObject::PlannedQueue() const {
    QueueInfo planned;
    // A failed search gives a fresh, empty entry, whatever it may have written into this one.
    return task_ && task_->SearchQueue(planned.Target, planned.GroupId) ? planned : QueueInfo();
}

MapObject::QueueInfo MapObject::GetQueue() const {
    return target_ ? QueueInfo{target_, targetNodeGroup_} : PlannedQueue();
}

MapObject::QueueInfo MapObject::GetQueue(const VfBuilding& target, const Array<int32_t>& nodeGroups) const {
    // With a target in group 0 and a plan for group 2 of the same building, asking for group 2
    // skips the first and returns the plan. No groups means any group.
    for (const QueueInfo& entry : {QueueInfo{target_, targetNodeGroup_}, PlannedQueue()}) {
        if (entry.Target.Get() != &target) continue;
        if (nodeGroups.IsNullOrEmpty() || std::ranges::count(nodeGroups, entry.GroupId) > 0) return entry;
    }
    return {};
}

std::optional<std::vector<MapObject::QueueInfo>> MapObject::GetQueues() const {
    std::vector<QueueInfo> entries{{target_, targetNodeGroup_}, PlannedQueue()};
    std::erase_if(entries, [](const QueueInfo& entry) { return !entry; });
    if (entries.empty()) return std::nullopt;
    return entries;
}

}  // namespace tarnwick::velto::framework::map::objects
