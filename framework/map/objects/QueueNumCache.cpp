/*
 * Sets the counts of all buildings to zero and then adds up the agents, storing each count in the
 * building itself. Since there is one count per building, a different question overwrites the last
 * answer.
 */
#include "framework/map/objects/QueueNumCache.h"

#include "framework/component/WorldComponent.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/VfMap.h"
#include "framework/map/objects/MapObject.h"

namespace tarnwick::velto::framework::map::objects {

void QueueNumCache::UpdateQueueNumCache(int32_t nodeGroup, bool includingStay, bool searchTask) {
    if (queueNumCached_ && queueNumCacheGroup_ == nodeGroup && queueNumCacheIncludingStay_ == includingStay &&
        queueNumCacheSearchTask_ == searchTask) {
        return;
    }
    // Stays false until the pass is complete, so counts left half done by an exception aren't
    // taken for an answer.
    queueNumCached_ = false;
    queueNumCacheGroup_ = nodeGroup;
    queueNumCacheIncludingStay_ = includingStay;
    queueNumCacheSearchTask_ = searchTask;

    const auto& map = static_cast<const VfMap&>(*this);
    for (const Ref<VfBuilding>& building : map.GetBuildings())
        building->queueNumCache_ = 0;
    const auto isAsked = [&](int32_t group) { return nodeGroup == -1 || group == nodeGroup; };
    for (const MapObject* agent : map.GetWorld().Agents()) {
        if (agent->targetBuild_ && isAsked(agent->targetNodeGroup_)) {
            // Someone seated has index -1 and counts only with includingStay. Either way, a target
            // in the asked group keeps the agent's plans from being counted too.
            if (includingStay || agent->targetQueueIndex_ != -1) agent->targetBuild_->queueNumCache_++;
        } else if (searchTask && agent->task_) {
            // An agent counts once per planned queue task, so two plans for one building add 2.
            agent->task_->ForEachQueueTask([&](const script::QueueTask& planned) {
                const Ref<VfBuilding>& building = planned.BuildingOn(map);
                if (building && isAsked(planned.NodeGroup())) building->queueNumCache_++;
            });
        }
    }
    queueNumCached_ = true;
}

}  // namespace tarnwick::velto::framework::map::objects
