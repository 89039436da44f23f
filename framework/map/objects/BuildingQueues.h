// The part of a building that agents deal with: where they stand to use it, where they wait, and who is
// there. A building serves through node groups, each with its usage nodes and one line. The state of a line
// lies in the agents (MapObject); the building only keeps a list of those whose target it is.
//
// An agent "stays" when it is at a usage node or on its way there, and is "queued" while it waits for one.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "base/Ref.h"
#include "base/teskel/type/Point.h"

namespace tarnwick::velto::framework::map {

class VfBuilding;

namespace data {
struct ChipNode;
}

namespace objects {

class MapObject;

class BuildingQueues {
public:
    // A point of the screen, and where one looks from there.
    struct Place {
        teskel::type::Point Pos;
        int32_t Dir = 0;
    };
    // A cell along the building's sides, which may lie outside the map, and the way to the building.
    struct OuterLocation {
        int32_t Xi, Yi, Dir;
    };

    // ---- The nodes of the present frame

    int32_t GetNodeGroupNum() const;
    int32_t GetUsageNodeNum(int32_t nodeGroup) const;
    int32_t GetQueueNodeNum(int32_t nodeGroup) const;
    int32_t GetUsageCapacity(int32_t nodeGroup) const;
    // On the ground; the building's centre for a node that doesn't exist.
    void GetUsagePosition(int32_t nodeGroup, int32_t nodeId, teskel::type::Point& pos, int32_t& dir) const;
    teskel::type::Point GetUsagePosition(int32_t nodeGroup, int32_t nodeId) const;
    int32_t GetUsageHeight(int32_t nodeGroup, int32_t nodeId) const;

    // ---- Places in the line (QueuePlaces.cpp). Behind the designed ones it grows towards `start`, where the
    //      agent comes from that first asks for a place.

    Place GetQueuePosition(const MapObject& agent, const teskel::type::Point& start, int32_t nodeGroup,
                           int32_t index);
    // Location -1 is the line itself; at any other, all get the same place.
    Place GetOuterQueuePosition(const MapObject& agent, const teskel::type::Point& start, int32_t nodeGroup,
                                int32_t outerLocation, int32_t outerIndex);
    void MakeQueuePosition(const MapObject& agent, const teskel::type::Point& start, int32_t nodeGroup,
                           int32_t index);
    void RemoveQueuePositions(int32_t nodeGroup, int32_t beginIndex);
    const std::vector<OuterLocation>& OuterQueueLocations() const { return outerQueueLocations_; }

    // ---- Counts: `building.GetQueueNum(group, {.staying = true, .seats = true})`

    struct Stayers {
        bool onlyArrived = false;
        bool seats = false;  // counts the seats that they need, not heads
    };
    struct Comers {
        bool staying = false;  // also those who don't wait
        bool planned = false;  // also those who have only a task to come
        bool seats = false;
    };
    int32_t GetStayNum(const Stayers& who) const;
    int32_t GetStayNum(int32_t nodeGroup, const Stayers& who) const;
    int32_t GetQueueNum(const Comers& who) const;
    int32_t GetQueueNum(int32_t nodeGroup, const Comers& who) const;
    int32_t GetQueueArrivedNum(const Comers& who) const;
    int32_t GetQueueArrivedNum(int32_t nodeGroup, const Comers& who) const;
    int32_t GetOuterQueueNum(int32_t nodeGroup, int32_t outerLocation) const;
    // One past the highest turn, or place; -1 when nobody is there.
    int32_t GetLastQueueIndex(int32_t nodeGroup) const;
    int32_t GetLastOuterQueueIndex(int32_t nodeGroup, int32_t outerLocation) const;

    // ---- Who

    // All whose target this is, in the order of the world.
    const std::vector<MapObject*>& Visitors() const { return visitors_; }
    // By their turn; those that stay come first.
    std::vector<Ref<MapObject>> GetQueueObjects(bool includingStay) const;
    std::vector<Ref<MapObject>> GetQueueObjects(int32_t nodeGroup, bool includingStay) const;
    Ref<MapObject> GetQueueObject(int32_t nodeGroup) const;
    Ref<MapObject> GetQueueObject(int32_t nodeGroup, int32_t index) const;
    Ref<MapObject> GetOuterQueueObject(int32_t nodeGroup, int32_t outerLocation, int32_t index) const;
    Ref<MapObject> GetStayObject(int32_t nodeGroup, bool onlyArrived) const;
    Ref<MapObject> GetStayObject(int32_t nodeGroup, int32_t nodeId, bool onlyArrived) const;
    std::vector<Ref<MapObject>> GetStayObjects(int32_t nodeGroup, bool onlyArrived) const;

    void ClearQueue();  // all of them are free again, and without tasks

protected:
    // For a new model, frame or anchor: finds the cells around the building, and drops the places in line.
    void LayOutQueues();
    // For agents that have a task to queue here: they lose all their tasks, or learn of the new anchor.
    void DismissQueueTasks();
    void RedirectQueueTasks(int32_t xi, int32_t yi);

private:
    friend class map::VfBuilding;
    friend class MapObject;
    friend class Queueing;
    friend class QueueNumCache;
    BuildingQueues() = default;

    class LinePlanner;

    const VfBuilding& Self() const;
    Place PlaceOf(const data::ChipNode& node) const;
    Place UsagePlace(int32_t nodeGroup, int32_t nodeId) const;
    int32_t CountPlanned(int32_t nodeGroup, bool seats) const;

    std::vector<MapObject*> visitors_;                      // they enter and leave it themselves
    std::map<int32_t, std::vector<Place>> queuePositions_;  // by node group
    std::vector<OuterLocation> outerQueueLocations_;
    int64_t lineEntries_ = 0;  // how often somebody has stepped into one of its lines
    int32_t queueNumCache_ = 0;
};

}  // namespace objects
}  // namespace tarnwick::velto::framework::map
