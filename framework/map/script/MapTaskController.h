// The queue of tasks of an agent on a map: besides those of any world object it walks routes, queues at
// buildings, turns and follows others.
//
// A route task moves nobody. In its one frame it searches the cells and puts a task for each leg behind
// itself; when its turn comes, a leg puts plain moves behind itself. So a save holds nothing but points, and
// the way round the furniture is found only for the stretch just ahead. RouteLegs.cpp has that geometry.
#pragma once

#include <span>

#include "framework/map/MapTypes.h"
#include "framework/world/script/WorldTaskController.h"

namespace tarnwick::velto::framework::map::script {

// The parameters of a task that queues at a building. They name it by model and anchor, as a save can.
class QueueTask {
public:
    explicit QueueTask(const teskel::task::Task& task) : task_(task) {}

    int32_t ModelId() const { return task_.I[0]; }
    Location Anchor() const { return {task_.I[1], task_.I[2]}; }
    int32_t NodeGroup() const { return task_.I[3]; }
    int32_t NodeId() const { return task_.I[4]; }
    void SetAnchor(int32_t xi, int32_t yi) const { task_.I[1] = xi, task_.I[2] = yi; }

    bool Names(const VfBuilding& building) const;
    const Ref<VfBuilding>& BuildingOn(const VfMap& map) const;  // whatever stands at the anchor now

private:
    const teskel::task::Task& task_;
};

class MapTaskController : public world::script::WorldTaskController {
public:
    static constexpr char16_t kName[] = u"velto.framework.map.script.MapTaskController";
    static const Id ID_ROUTE;
    static const Id ID_QUEUE;
    static const Id ID_DIR;
    static const Id ID_ROUTE_GRID;
    static const Id ID_ROUTE_GROUP;
    static const Id ID_TRACE;

    // The first parameters of every task with a point as its goal.
    struct Goal {
        int32_t x, y;

        operator Point() const { return {x, y}; }
    };

    // The handler, which may be null, is asked first about every task.
    MapTaskController(objects::MapObject& agent, DoTaskDelegate handler);

    // Without `strict` the walk may end anywhere in the point's cell. With `directMove` it may leave the cell
    // that it starts on by any side. Where there is no way the agent stays.
    Ref<Task> AddRoute(int32_t x, int32_t y, bool strict, bool directMove);
    Ref<Task> AddRoute(const Point& point, bool strict, bool directMove) {
        return AddRoute(point.X, point.Y, strict, directMove);
    }
    Ref<Task> AddRoute(const Ref<VfBuilding>& building);  // into the nearest of its cells
    // Ends at the usage node, after waiting for it if need be. Node -1 is any that is free.
    Ref<Task> AddQueue(const Ref<VfBuilding>& building, int32_t nodeGroup, int32_t nodeId);
    Ref<Task> AddDir(int32_t dir);
    Ref<Task> AddRouteGroup(const Array<int32_t>& groups);
    // Null ends the following. Whatever the offset, it follows five steps behind.
    Ref<Task> AddTrace(const Ref<world::objects::WorldObject>& object, int32_t offset);
    // Leg `index` of `length`: over the cells `route`, to one of the sub-cells `grids` of the last.
    Ref<Task> AddRouteGrid(std::span<const Location> route, std::span<const Location> grids,
                           const Point& goal, int32_t index, int32_t length, bool strict);

    void Clear() override;  // the agent's passage hooks too

    // The building of the first queue task, if that still stands.
    bool SearchQueue(Ref<VfBuilding>& building, int32_t& nodeGroup) const;
    bool SearchQueue(const VfBuilding& building, int32_t nodeGroup) const;  // of any; group -1 is any
    template <class Visit>
    void ForEachQueueTask(const Visit& visit) const {
        Walk(First().Get(), [&](const Task& task) {
            if (task.Id == ID_QUEUE) visit(QueueTask(task));
            return false;
        });
    }
    // Only finds the parent of a task that is the first of its chain, as a running one is; null at the top.
    static const Task* GetParentTask(const Task* top, const Task& task);

    bool DoTask(TaskController& controller, Task& task, bool& finish);

protected:
    objects::MapObject& obj_;

private:
    bool RunMapTask(Task& task, bool& finish);
    bool RunQueue(Task& task);
    void RunRoute(Task& task);
    void AimAtBuilding(Task& task) const;
    bool LeavesLine(const Task& routeTask) const;
    void RunRouteGrid(const Task& task);
    void RunTrace(const Task& task);
    void LogTasks() const;

    DoTaskDelegate doTask_;
};

}  // namespace tarnwick::velto::framework::map::script
