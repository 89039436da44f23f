// An agent: a world object that stands and walks on a chip map, queues at its buildings, follows others and
// holds doors open. What it does is a queue of tasks (script::MapTaskController), which the subclass runs
// from its OnUpdate.
//
//     MapObject.cpp         place, routes, following, and one frame
//     MapObjectTarget.cpp   the building that it is bound for; Queueing.cpp has the rules of the line
//     MapObjectDoors.cpp    doors
//     MapObjectRecord.cpp   its record
//     RenderPartition.cpp   its sprite in slices of different depths
#pragma once

#include <limits>
#include <optional>
#include <vector>

#include "framework/map/route/RouteMap.h"
#include "framework/map/script/MapTaskController.h"
#include "framework/world/objects/WorldObject.h"

namespace tarnwick::velto::framework::map::objects {

// An upright slice of a sprite, in the world's units.
struct RenderPartition {
    RenderPartition(float depth, float left, float top, float right, float bottom)
        : Depth(depth), Clip(left, top, right - left, bottom - top) {}

    float Depth;
    teskel::type::RectF Clip;
};

class MapObject : public world::objects::WorldObject {
    Ref<VfBuilding> target_;

protected:
    using Task = teskel::task::Task;
    using TaskController = teskel::task::TaskController;

public:
    // Makes the agent's queue of tasks; QueueOf<Controller> for a subclass of MapTaskController.
    using TaskQueueType = Ref<script::MapTaskController> (*)(MapObject&, TaskController::DoTaskDelegate);
    template <class Controller>
    static Ref<script::MapTaskController> QueueOf(MapObject& agent, TaskController::DoTaskDelegate handler) {
        return New<Controller>(agent, std::move(handler));
    }

    // With a null type it has no tasks at all.
    explicit MapObject(Ref<VfMap> map, TaskQueueType taskQueueType = QueueOf<script::MapTaskController>,
                       int32_t flags = Flags::All);
    ~MapObject() override;
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }
    String ToString() const override;
    void Dispose() override;

    static inline float DEFAULT_MOVE_SPEED = 2.23f;  // a frame

    Ref<VfMap> Map;
    Ref<script::MapTaskController> task_;
    int32_t dir_ = 0;
    route::RouteGroup routeGroup_ = route::RouteGroup::Only(0);

    // ---- Where it is

    Location GetLocation() const;
    // Where its searches begin. It may walk just beside the map, in a lane along the edge; then this is the
    // nearest cell.
    Location GetLocationOnMap() const;
    VfMapChip* GetMapchip() const;  // null outside the map
    Ref<VfBuilding> GetBuilding() const;
    int32_t GetFloorHeight() const;  // with that of its seat
    float GetDepth() const override;
    PointF GetScreenPosition() const override;
    PointF GetFukidashiPosition() const override;

    // ---- Walking

    bool Move(float x, float y, float step) override;  // it faces the way it goes
    float GetMoveSpeed() const override { return DEFAULT_MOVE_SPEED; }
    int32_t GetDirect(float vx, float vy) const override;

    // The centres of the cells from its own to the point's, then the point; without a way, only the point.
    std::vector<Point> GetWholeRoute(int32_t x, int32_t y) const;
    std::vector<Point> GetRoute(int32_t x, int32_t y) const;  // the same, smoothed
    std::vector<Point> GetRoute(const VfMapChip& chip) const;
    static void Smooth(std::vector<Point>& route);
    float GetRouteDistance(const std::vector<Point>& route) const;
    float GetRouteDistance(int32_t x, int32_t y) const;
    PointF GetTargetPoint() const;  // where it will be after its tasks

    template <class List>
    route::RouteMap::NearList GetNearBuildings(const List& buildings, int32_t seekMax) const {
        const Location cell = GetLocationOnMap();
        return Routes().GetNearBuildings(this, cell.Xi, cell.Yi, buildings, seekMax);
    }
    template <class List>
    route::RouteMap::NearList GetPassableBuildings(const List& buildings, int32_t seekMax) const {
        const Location cell = GetLocationOnMap();
        return Routes().GetPassableBuildings(this, cell.Xi, cell.Yi, buildings, seekMax);
    }

    // ---- Its target: a node group of a building, at which it waits, or stays at a usage node

    const Ref<VfBuilding>& targetBuild_ = target_;  // null while it is free
    int32_t targetNodeGroup_ = 0;
    int32_t targetNodeId_ = 0;
    int32_t targetQueueIndex_ = -1;  // its turn among all who wait; -1 when it doesn't
    // The cell beside the building at which it waits; -1 if it waits in the line itself.
    int32_t targetOuterQueueLocation_ = -1;
    int32_t targetOuterQueueIndex_ = 0;  // its place at that cell
    bool targetNodeArrived_ = false;
    bool targetQueueArrived_ = false;  // it has reached a place to wait, and may have left it since
    int64_t targetQueueTime_ = -1;     // when it took the target

    // Goes there before all its other tasks. Node -1 is any that is free. With `forceHead` it passes those
    // who wait, if there is a seat.
    void StartQueue(VfBuilding& building, int32_t nodeGroup, int32_t nodeId, bool forceHead);
    // For a queue task that exists already.
    void StartQueue(VfBuilding& building, int32_t nodeGroup, Task* queueTask, int32_t nodeId, bool forceHead);
    // Puts the agent at the node at once. Without a node it takes the first free one, and answers false if
    // there is none.
    void SetStay(VfBuilding& building, int32_t nodeGroup, int32_t nodeId);
    bool SetStay(VfBuilding& building, int32_t nodeGroup);
    virtual void ClearQueue();  // takes its target away
    virtual int32_t GetRequiredSeats(const VfBuilding&, int32_t /*nodeGroup*/) const { return 1; }

    struct QueueInfo {
        Ref<VfBuilding> Target;
        int32_t GroupId = 0;

        explicit operator bool() const { return bool{Target}; }
    };
    // Its target, or else that of its first queue task.
    QueueInfo GetQueue() const;
    // The same if it is this building, and one of these groups if any are named.
    QueueInfo GetQueue(const VfBuilding& target, const Array<int32_t>& nodeGroups = nullptr) const;
    std::optional<std::vector<QueueInfo>> GetQueues() const;  // both of these

    // ---- OnPassageHook is called once, `delay` frames after it has first stood on one of the chips

    void AddPassageHook(const std::vector<VfMapChip*>& chips, int32_t delay, const Array<int32_t>& args);
    void ClearPassageHooks();

    // ---- Following: without tasks, it walks where the other one was some steps ago

    Ref<MapObject> trace_;
    int32_t traceOffset_ = 5;
    void SetTrace(const Ref<MapObject>& other, int32_t offset);  // null ends it
    void StartRecordPosition();
    void RecordPosition();
    // Those who follow this one.
    Ref<MapObject> GetTracer() const;
    std::vector<Ref<MapObject>> GetTracers() const;
    int32_t GetTracersNum() const;

    // ---- Doors. It holds open those near it that its moves will cross.

    bool CheckMoveDoor(const Door& door) const;
    bool CheckMoveDoor(const Door& door, PointF point, const Task* task) const;
    void HoldCrossedDoors();  // after new moves were planned

    // ---- A sprite that is wider than its cell, cut so that walls hide the right parts: left, right, middle

    std::vector<RenderPartition> GetRenderPartition(RectF rect) const;  // relative to its position
    std::vector<RenderPartition> GetRenderPartition(float radius) const;
    std::vector<RenderPartition> GetRenderPartition(const teskel::ui::Seb& seb, int32_t frame) const;

protected:
    // Asked about each task before the queue itself; true when it has dealt with it.
    virtual bool DoTask(TaskController&, Task&, bool& finish) {
        finish = true;
        return false;
    }
    virtual void OnPassageHook(const Array<int32_t>& /*args*/) {}

    void PreControl() override { ForgetQueueCounts(); }
    void PostControl() override { ForgetQueueCounts(); }
    void PreUpdate() override;
    void PostUpdate() override;
    void ReleaseLinks() override;
    void SerializeLocal(OutputStream& stream) const override;
    void DeserializeLocal(InputStream& stream) override;

private:
    friend class Queueing;

    struct PassageHook {
        std::vector<Location> cells_;
        int32_t delay_;
        Array<int32_t> args_;
        bool run_ = false;
    };
    struct OpenDoor {
        Ref<Door> door_;
        int32_t frame_ = 0;  // in its area without a break
    };

    // A point's cell and depth, worked out only when the point is another than before: in a frame an agent
    // asks a dozen times where it stands.
    class CellFinder {
    public:
        const Location& Find(const VfMap& map, float x, float y);
        float FindDepth(const VfMap& map, const PointF& at);

    private:
        float x_ = std::numeric_limits<float>::quiet_NaN(), y_ = 0;
        Location cell_;
        std::optional<float> depth_;
    };

    route::RouteMap& Routes() const;
    void RunPassageHooks();
    void FollowTrace();

    void ForgetQueueCounts() const;
    void SetTarget(Ref<VfBuilding> building);
    void OnListOrderChanged() override;
    void SignIn();
    void SignOut();
    QueueInfo PlannedQueue() const;

    void EnterDoors();
    void LeaveDoors();
    void KeepDoorsOpen();

    void ReadTarget(InputStream& stream);
    void ReadDoors(InputStream& stream);

    mutable CellFinder cell_;
    // Where in its building's list it has last found the one just ahead of it, by turn and by place.
    size_t turnAheadHint_ = 0, placeAheadHint_ = 0;
    int64_t allAheadArrivedAt_ = -1;  // the building's lineEntries_ when all ahead had last arrived
    std::vector<PassageHook> passageHooks_;
    std::vector<Ref<Door>> insideDoors_;  // within whose radius it stands
    std::vector<OpenDoor> moveDoors_;
    std::optional<std::vector<PointF>> positionRecord_;  // newest first; none until somebody follows
    PointF lastRecorded_;
};

}  // namespace tarnwick::velto::framework::map::objects
