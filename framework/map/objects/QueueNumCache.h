// The part of a map that counts, in one pass over the agents, how many are bound for each building. The
// counts hold for one question and until an agent moves on; BuildingQueues::GetQueueNum reads them.
#pragma once

#include <cstdint>

namespace tarnwick::velto::framework::map {

class VfMap;

namespace objects {

class QueueNumCache {
public:
    // Group -1 is any. With `searchTask`, also those that have only planned to come.
    void UpdateQueueNumCache(int32_t nodeGroup, bool includingStay, bool searchTask);
    void ResetQueueNumCache() { queueNumCached_ = false; }
    bool IsQueueNumCached() const { return queueNumCached_; }

private:
    friend class map::VfMap;
    QueueNumCache() = default;

    int32_t queueNumCacheGroup_ = 0;
    bool queueNumCacheIncludingStay_ = false;
    bool queueNumCacheSearchTask_ = false;
    bool queueNumCached_ = false;
};

}  // namespace objects
}  // namespace tarnwick::velto::framework::map
