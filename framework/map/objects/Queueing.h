// The rules of the line at a node group of a building: who goes directly to a seat, who waits where, how the
// line moves on, and when somebody who is nearer goes first. There is no object for a line. Each agent looks
// at the others in its own update, and changes its own target fields.
#pragma once

#include <optional>

#include "framework/map/objects/MapObject.h"

namespace tarnwick::velto::framework::map::objects {

class Queueing {
    using Task = teskel::task::Task;

public:
    // Takes a seat or a place, and hangs the walk there under the task; without one, under a new first task.
    static void Join(MapObject& agent, VfBuilding& building, int32_t nodeGroup, Task* queueTask,
                     int32_t nodeId, bool forceHead);
    // A later frame of that task; true when the agent stands at its usage node.
    static bool Advance(MapObject& agent, Task& queueTask);

private:
    struct Spot {
        Point Pos;
        std::optional<int32_t> Facing;
    };

    Queueing(MapObject& agent, VfBuilding& building, int32_t nodeGroup)
        : agent_(agent), building_(building), group_(nodeGroup) {}

    int32_t Capacity() const;
    int32_t OwnSeats() const { return agent_.GetRequiredSeats(building_, group_); }
    std::optional<int32_t> SharedCapacity() const;
    bool MustWait(bool forceHead) const;
    int32_t PickFreeNode() const;
    void TakePlace();
    void TakePlaceOutside(int32_t turn);

    void RecallPlaces() const;
    void Wait();
    void CloseUp();
    template <class Test>
    const MapObject* Find(size_t& hint, const Test& test) const;
    bool IsFirstPresent() const;
    void OvertakeForSeat();
    void OvertakeInLine();
    void SendToPlace(MapObject& other) const;
    void LeaveFront();
    int32_t FreeSeats() const;
    bool AreEnough(int32_t freeSeats) const;
    void GoToSeat(int32_t nodeId);

    Spot SeatOf(const MapObject& agent) const;
    Spot PlaceOf(const MapObject& agent) const;
    Spot Destination() const;
    const VfMapChip* AdjoiningChip(const Point& point) const;
    static void Walk(MapObject& agent, Task& parent, const Spot& spot, bool directMove);

    MapObject& agent_;
    VfBuilding& building_;
    const int32_t group_;
    mutable std::optional<int32_t> capacity_;  // set when it is first needed
};

}  // namespace tarnwick::velto::framework::map::objects
