/*
 * Packs map tasks into plain numbers when they are added and carries them out when their turn
 * comes. `DoTask` asks the caller's handler first and then `RunMapTask`, which picks the method
 * for the task's id. Each Add method and the Run method that reads its parameters share one layout
 * and have to change together. Only queueing goes on over several frames; the other tasks finish
 * in the call that runs them, and those for routes leave further tasks behind.
 */
#include "framework/map/script/MapTaskController.h"

#include <algorithm>

#include "base/Finally.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "framework/component/WorldComponent.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/VfMap.h"
#include "framework/map/objects/Queueing.h"
#include "framework/map/script/RouteLegs.h"

namespace tarnwick::velto::framework::map::script {

using objects::MapObject;
using teskel::task::Task;
using teskel::util::Log;

namespace {

// The parameters of a route task. One to a building has the model in place of the last, and then its anchor.
enum RouteParameter { kGoalX, kGoalY, kStrict, kDirectMove, kModelId = kDirectMove, kAnchorX, kAnchorY };

constexpr int32_t kTraceOffset = 5;

String Pair(int32_t x, int32_t y) {
    return String::Of(x) + u"," + String::Of(y);
}

}  // namespace

const teskel::ui::Id MapTaskController::ID_ROUTE{20000, kName, u"ID_ROUTE"};
const teskel::ui::Id MapTaskController::ID_QUEUE{20001, kName, u"ID_QUEUE"};
const teskel::ui::Id MapTaskController::ID_DIR{20002, kName, u"ID_DIR"};
const teskel::ui::Id MapTaskController::ID_ROUTE_GRID{20003, kName, u"ID_ROUTE_GRID"};
const teskel::ui::Id MapTaskController::ID_ROUTE_GROUP{20004, kName, u"ID_ROUTE_GROUP"};
const teskel::ui::Id MapTaskController::ID_TRACE{20005, kName, u"ID_TRACE"};

bool QueueTask::Names(const VfBuilding& building) const {
    return ModelId() == building.ModelId() && Anchor() == building.RightBottom();
}

const Ref<VfBuilding>& QueueTask::BuildingOn(const VfMap& map) const {
    return map.GetBuildingFromLocation(Anchor().Xi, Anchor().Yi);
}

// The base gets `DoTask` as its handler, while the caller's handler is kept for `DoTask` to ask
// first. The binding holds `this`, so the controller has to stay where it was built.
MapTaskController::MapTaskController(MapObject& agent, DoTaskDelegate handler)
    : WorldTaskController(agent, std::bind_front(&MapTaskController::DoTask, this)),
      obj_(agent),
      doTask_(std::move(handler)) {}

// ---- Adding

Ref<Task> MapTaskController::AddRoute(int32_t x, int32_t y, bool strict, bool directMove) {
    return AddTask(ID_ROUTE, {x, y, strict, directMove});
}

Ref<Task> MapTaskController::AddRoute(const Ref<VfBuilding>& building) {
    if (!building) throw ArgumentException(u"AddRoute で指定された target が null です");
    if (building->IsDisposed()) throw ArgumentException(u"AddRoute で指定された target は削除されてます");
    // The three zeros keep the places of goal and `strict`, which `AimAtBuilding` fills in when
    // the task runs. `RunRoute` knows this kind by its length of six; a route to a point has four
    // parameters, with `directMove` where the model is here.
    return AddTask(ID_ROUTE, {0, 0, 0, building->ModelId(), building->xi_, building->yi_});
}

Ref<Task> MapTaskController::AddQueue(const Ref<VfBuilding>& building, int32_t nodeGroup, int32_t nodeId) {
    if (!building) throw ArgumentException(u"AddQueue で指定された building が null です");
    if (building->IsDisposed()) throw ArgumentException(u"AddQueue で指定された building は削除されてます");
    // A new queue task makes the map's cached queue numbers stale. `Clear`, which takes such tasks
    // away, resets them too.
    obj_.Map->ResetQueueNumCache();
    return AddTask(ID_QUEUE, {building->ModelId(), building->xi_, building->yi_, nodeGroup, nodeId});
}

Ref<Task> MapTaskController::AddDir(int32_t dir) {
    return AddTask(ID_DIR, {dir});
}

Ref<Task> MapTaskController::AddRouteGroup(const Array<int32_t>& groups) {
    return AddTask(ID_ROUTE_GROUP, {route::RouteGroup(groups).ToInt()});
}

Ref<Task> MapTaskController::AddTrace(const Ref<world::objects::WorldObject>& object, int32_t) {
    const auto id = Array<int64_t>::Of({MapObject::GetId(object)});
    return Add(New<Task>(ID_TRACE, nullptr, id, nullptr, nullptr, nullptr));
}

Ref<Task> MapTaskController::AddRouteGrid(std::span<const Location> route, std::span<const Location> grids,
                                          const Point& goal, int32_t index, int32_t length, bool strict) {
    // The layout is goal, index, length, then each list behind its size, `grids` before `route`.
    // Goal (40, 20), leg 0 of 1, grid (1, 2) and cells (5, 6), (5, 7) give 40, 20, 0, 1, 1, 1, 2,
    // 2, 5, 6, 5, 7. `strict` travels apart, in the long values.
    std::vector<int32_t> parameters{goal.X, goal.Y, index, length};
    for (const std::span<const Location> list : {grids, route}) {
        parameters.push_back(static_cast<int32_t>(list.size()));
        for (const Location& entry : list)
            parameters.insert(parameters.end(), {entry.Xi, entry.Yi});
    }
    return Add(New<Task>(ID_ROUTE_GRID, Array<int32_t>::Of(parameters), Array<int64_t>::Of({strict}), nullptr,
                         nullptr, nullptr));
}

void MapTaskController::Clear() {
    WorldTaskController::Clear();
    obj_.ClearPassageHooks();
    obj_.Map->ResetQueueNumCache();
}

// ---- Questions

bool MapTaskController::SearchQueue(Ref<VfBuilding>& building, int32_t& nodeGroup) const {
    // Both results are reset first, so a caller that gets false finds null and -1 and nothing left
    // from before.
    building = nullptr;
    nodeGroup = -1;
    const Ref<Task> task = Search(ID_QUEUE);
    if (!task) return false;
    const QueueTask planned(*task);
    const Ref<VfBuilding>& standing = planned.BuildingOn(*obj_.Map);
    // The task names a place and a model. Since it was added the building may have gone or another
    // model may have taken its place, and neither counts as found.
    if (!standing || standing->ModelId() != planned.ModelId()) return false;
    building = standing;
    nodeGroup = planned.NodeGroup();
    return true;
}

bool MapTaskController::SearchQueue(const VfBuilding& building, int32_t nodeGroup) const {
    bool found = false;
    ForEachQueueTask([&](const QueueTask& planned) {
        // Compares the building itself, not its model, with what stands at the anchor now.
        found |= planned.BuildingOn(*obj_.Map).Get() == &building &&
                 (nodeGroup == -1 || planned.NodeGroup() == nodeGroup);
    });
    return found;
}

const Task* MapTaskController::GetParentTask(const Task* top, const Task& task) {
    const Task* parent = nullptr;
    Walk(top, [&](const Task& candidate) {
        for (const Ref<Task>& head : candidate.Childs)
            if (head.Get() == &task) parent = &candidate;
        return parent != nullptr;
    });
    return parent;
}

// ---- Running

bool MapTaskController::DoTask(TaskController& controller, Task& task, bool& finish) {
    if (doTask_ && doTask_(controller, task, finish)) return true;
    // The handler may have written to `finish` even though it declined the task, so it starts
    // again from false.
    finish = false;
    try {
        return RunMapTask(task, finish);
    } catch (const std::exception&) {
        // The log shows the chain of tasks as it was at the failure; the exception then goes on to
        // the caller.
        LogTasks();
        throw;
    }
}

bool MapTaskController::RunMapTask(Task& task, bool& finish) {
    if (task.Id == ID_QUEUE) {
        finish = RunQueue(task);
        return true;
    }
    if (task.Id == ID_ROUTE) {
        RunRoute(task);
    } else if (task.Id == ID_ROUTE_GRID) {
        RunRouteGrid(task);
    } else if (task.Id == ID_DIR) {
        // A damaged save may hold any number here.
        obj_.dir_ = std::clamp<int32_t>(task.I[0], -1, teskel::type::Dir::END - 1);
    } else if (task.Id == ID_ROUTE_GROUP) {
        obj_.routeGroup_ = route::RouteGroup::FromInt(task.I[0]);
    } else if (task.Id == ID_TRACE) {
        RunTrace(task);
    } else {
        // An id that isn't handled here. `finish` is still false, as `DoTask` set it.
        return false;
    }
    finish = true;
    return true;
}

bool MapTaskController::RunQueue(Task& task) {
    // The first frame only starts the queueing and returns false, which keeps the task alive. From
    // then on `Advance` decides when it ends.
    if (task.Frame > 0) return objects::Queueing::Advance(obj_, task);
    const QueueTask planned(task);
    obj_.StartQueue(*planned.BuildingOn(*obj_.Map), planned.NodeGroup(), &task, planned.NodeId(), false);
    return false;
}

void MapTaskController::RunRoute(Task& task) {
    const bool toBuilding = task.Length() > kAnchorY;
    // Has to come before the goal is read below, since it writes the goal into the task's
    // parameters.
    if (toBuilding) AimAtBuilding(task);
    const bool directMove = !toBuilding && task.Length() > kDirectMove && task.I[kDirectMove] == 1;
    const Point goal(task.I[kGoalX], task.I[kGoalY]);

    route::RouteMap& routes = *obj_.Map->Route();
    routes.SetOpenStart(directMove || LeavesLine(task));
    // The open start is a setting of the map's shared `RouteMap`. It is taken back even when the
    // search throws, or later searches would also leave their start by any side.
    const Finally close([&] { routes.SetOpenStart(false); });
    const std::vector<Leg> legs = CutIntoLegs(*obj_.Map, obj_.GetWholeRoute(goal.X, goal.Y));

    const auto count = static_cast<int32_t>(legs.size());
    // Each leg carries its index and the count, by which `RunRouteGrid` knows the first and the
    // last. Without legs nothing is added.
    for (int32_t i = 0; i < count; i++)
        AddRouteGrid(At(legs, i).Cells, At(legs, i).Goals, goal, i, count, task.I[kStrict] != 0);
}

void MapTaskController::AimAtBuilding(Task& task) const {
    const VfMap& map = *obj_.Map;
    const Location anchor(task.I[kAnchorX], task.I[kAnchorY]);
    const VfMapChip* chip = map.GetChipFromLocation(anchor.Xi, anchor.Yi);
    // The nearest cell is sought only while the named model still stands at the anchor. If it
    // doesn't, the goal is the anchor cell itself; if no way leads in, `chip` becomes null and the
    // goal falls back to the centre of that cell.
    if (chip && chip->Building() && chip->ModelId() == task.I[kModelId])
        chip = map.Route()->GetNearMapchip(obj_, *chip->Building());
    const Point goal = chip ? chip->GetCenter() : map.GetCellCenter(anchor);
    task.I[kGoalX] = goal.X;
    task.I[kGoalY] = goal.Y;
    task.I[kStrict] = 0;
}

// An agent that has waited and is called to a seat goes straight there, even out of the side of the line.
bool MapTaskController::LeavesLine(const Task& routeTask) const {
    // No longer bound for a place in the line, but arrived in it before. The parent has to be a
    // queue task as well, so that an ordinary route never gets the open start from here.
    if (obj_.targetQueueIndex_ != -1 || !obj_.targetQueueArrived_) return false;
    const Task* parent = GetParentTask(First().Get(), routeTask);
    return parent && parent->Id == ID_QUEUE;
}

void MapTaskController::RunRouteGrid(const Task& task) {
    int32_t next = 0;
    const auto take = [&]() -> int32_t { return task.I[next++]; };
    const auto takeList = [&] {
        std::vector<Location> list;
        for (int32_t left = take(); left > 0; left--)
            list.push_back({take(), take()});
        return list;
    };
    // The reads have to follow the order in which `AddRouteGrid` wrote. Braces guarantee
    // evaluation from left to right, which parentheses in a constructor call would not. The same
    // holds for the pairs in `takeList` and for `leg`, where `Goals` is read before `Cells`.
    const Point goal{take(), take()};
    const int32_t index = take(), length = take();
    const Leg leg{.Goals = takeList(), .Cells = takeList()};

    const bool isLast = index == length - 1;
    // The last leg of a route that isn't strict may stop early. Earlier legs get `Point::Null` for
    // the goal and always keep all their points.
    const bool endsInCell = isLast && task.L[0] == 0;
    for (const PointF& point : PointsOfLeg(obj_, leg, index == 0, isLast ? goal : Point::Null)) {
        AddMove(point.X, point.Y, 100);
        // Tested after the move is added, so the first point inside the goal's cell is still
        // walked to and only those behind it are dropped.
        if (endsInCell && obj_.Map->GetCellLocation(point) == obj_.Map->GetCellLocation(goal)) break;
    }
    obj_.HoldCrossedDoors();
}

void MapTaskController::RunTrace(const Task& task) {
    const int64_t id = task.L[0];
    const Ref<MapObject> leader = id == -1 ? nullptr : obj_.GetWorld().GetObject<MapObject>(id);
    // An id of -1 stands for no leader and ends the following. An id whose object can't be found
    // changes nothing, so that whatever the agent follows now stays.
    if (leader || id == -1) obj_.SetTrace(leader, kTraceOffset);
}

void MapTaskController::LogTasks() const {
    Log::Info(obj_.GetName() + u" , pos=" + obj_.Position.ToString());
    int32_t index = 0;
    // Follows only `Next`, so children of a task, such as a route within a queue task, get no line
    // of their own.
    for (const Task* task = First().Get(); task; task = task->Next.Get()) {
        String line = u"[" + String::Of(index++) + u"] " + task->ToString();
        if (task->Id == ID_QUEUE) {
            const QueueTask planned(*task);
            line = line + u" modelId=" + String::Of(planned.ModelId()) + u" , mapchip=" +
                   Pair(planned.Anchor().Xi, planned.Anchor().Yi) + u" , groupId=" +
                   String::Of(planned.NodeGroup());
        } else if (task->Id == ID_ROUTE) {
            line = line + u" to=" + Pair(task->I[kGoalX], task->I[kGoalY]);
        }
        Log::Info(line);
    }
}

}  // namespace tarnwick::velto::framework::map::script
