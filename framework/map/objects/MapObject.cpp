/*
 * Keeps track of where an agent stands, finds its ways over the map, and does what surrounds its
 * tasks in each frame. Questions about its place go through cell_, which works out cell and depth
 * again only after a move. Routes are searched from cell to cell and then turned into points.
 * PreUpdate lets go of a building that is gone; PostUpdate fires passage hooks, follows another
 * agent, records the position and sees to the doors, in that order. A follower reads the record
 * that the other agent keeps of itself.
 */
#include "framework/map/objects/MapObject.h"

#include <algorithm>
#include <utility>

#include "base/Finally.h"
#include "base/TypeInfo.h"
#include "framework/component/WorldComponent.h"
#include "framework/map/CellArea.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/VfMap.h"
#include "framework/ui/Debug.h"

namespace tarnwick::velto::framework::map::objects {

using script::MapTaskController;

MapObject::MapObject(Ref<VfMap> map, TaskQueueType taskQueueType, int32_t flags)
    : WorldObject(flags), Map(std::move(map)) {
    // Without a type task_ stays null, so the other methods test it first. DoTask is virtual, so
    // the bound call reaches a subclass's version. It holds a bare `this`, so the queue must not
    // run tasks after the agent is gone.
    if (taskQueueType) task_ = taskQueueType(*this, std::bind_front(&MapObject::DoTask, this));
}

MapObject::~MapObject() {
    SignOut();
}

const TypeInfo& MapObject::Type() {
    static const TypeInfo type =
        TypeInfo::Class<MapObject>(u"velto.framework.map.objects.MapObject", &WorldObject::Type());
    return type;
}

String MapObject::ToString() const {
    const bool hasTask = task_ && !task_->Empty();
    return WorldObject::ToString() + u" task=" + (hasTask ? task_->First()->ToString() : String(u"null"));
}

void MapObject::Dispose() {
    if (Map && !IsDisposed()) ForgetQueueCounts();
    WorldObject::Dispose();
}

void MapObject::ReleaseLinks() {
    SetTarget(nullptr);
    trace_ = nullptr;
    insideDoors_.clear();
    moveDoors_.clear();
    // The qualified name runs the base class's Clear, passing over one that a subclass may have of
    // its own.
    if (task_) task_->TaskController::Clear();
}

// ---- Where it is

const Location& MapObject::CellFinder::Find(const VfMap& map, float x, float y) {
    // x_ starts as NaN, which is unequal to everything, so the first call does the work. The depth
    // belongs to the point and is dropped with it.
    if (x != x_ || y != y_) {
        cell_ = map.GetCellLocation(x, y);
        x_ = x;
        y_ = y;
        depth_.reset();
    }
    return cell_;
}

float MapObject::CellFinder::FindDepth(const VfMap& map, const PointF& at) {
    // Find has to come first: it throws away a depth that was kept for another point.
    const Location& cell = Find(map, at.X, at.Y);
    if (!depth_) depth_ = map.GetDepthPosition(at, cell);
    return *depth_;
}

Location MapObject::GetLocation() const {
    return cell_.Find(*Map, Position.X, Position.Y);
}

// On a map whose cells run from 0 to 9, -1 becomes 0 and 10 becomes 9, while -2 lies beyond the
// lane and is returned as it is.
Location MapObject::GetLocationOnMap() const {
    const Location cell = GetLocation();
    return Grown(Map->Bounds(), 1).Contains(cell.Xi, cell.Yi) ? NearestIn(Map->Bounds(), cell) : cell;
}

VfMapChip* MapObject::GetMapchip() const {
    const Location cell = GetLocation();
    return Map->GetChipFromLocation(cell.Xi, cell.Yi);
}

Ref<VfBuilding> MapObject::GetBuilding() const {
    const Location cell = GetLocation();
    return Map->GetBuildingFromLocation(cell.Xi, cell.Yi);
}

// The seat's height counts only once the agent has arrived at its node; on the way there it has
// just that of the floor, or 0 outside the map.
int32_t MapObject::GetFloorHeight() const {
    const bool isSeated = target_ && targetNodeArrived_;
    const VfMapChip* chip = GetMapchip();
    return (chip ? chip->GetFloorHeight() : 0) +
           (isSeated ? target_->GetUsageHeight(targetNodeGroup_, targetNodeId_) : 0);
}

float MapObject::GetDepth() const {
    return cell_.FindDepth(*Map, Position);
}

PointF MapObject::GetFukidashiPosition() const {
    return Position + Point(0, 0, GetFloorHeight());
}

PointF MapObject::GetScreenPosition() const {
    // Height moves it up the screen, towards smaller y: Y 100, H 10 and a floor of 4 give 86.
    const float y = Position.Y - Position.H - static_cast<float>(GetFloorHeight());
    return GetWorld().WorldComponent::GetScreenPosition(Position.X, y);
}

// ---- Walking

int32_t MapObject::GetDirect(float vx, float vy) const {
    return Map->GetDirect(vx, vy);
}

bool MapObject::Move(float x, float y, float step) {
    // -1 means no direction, and then the agent goes on facing as before.
    if (const int32_t dir = GetDirect(x - Position.X, y - Position.Y); dir != -1) dir_ = dir;
    return WorldObject::Move(x, y, step);
}

route::RouteMap& MapObject::Routes() const {
    return *Map->Route();
}

std::vector<Point> MapObject::GetWholeRoute(int32_t x, int32_t y) const {
    const bool logsAll = ui::Debug::Route;
    // Debug::Route is shared by all agents. It is switched on for this search alone, and `restore`
    // puts the old value back however the method is left.
    const Finally restore([&] { ui::Debug::Route = logsAll; });
    if (ui::Debug::DebugObject.Get() == this) ui::Debug::Route = true;

    const Location from = GetLocationOnMap(), to = Map->GetCellLocation(Point(x, y));
    std::vector<Point> route;
    for (const Location& cell : Routes().GetRoute(this, from.Xi, from.Yi, to.Xi, to.Yi, dir_))
        route.push_back(Map->GetCellCenter(cell));
    // The cells give only their centres, so the exact goal is added last. The route therefore has
    // at least one point.
    route.emplace_back(x, y);
    return route;
}

std::vector<Point> MapObject::GetRoute(int32_t x, int32_t y) const {
    std::vector<Point> route = GetWholeRoute(x, y);
    // The agent's own position takes part in the smoothing, so that the first cell centre can be
    // dropped too. Smooth keeps the first and last points, so what is erased afterwards is that
    // position again.
    route.insert(route.begin(), Point(Position));
    Smooth(route);
    route.erase(route.begin());
    return route;
}

std::vector<Point> MapObject::GetRoute(const VfMapChip& chip) const {
    const Point center = Map->GetCellCenter(chip.Xi(), chip.Yi());
    return GetRoute(center.X, center.Y);
}

// Drops the middle one of three points that lie in line. It goes by how the points lie from the origin of the
// map, not from each other, so it only ever finds any near there.
void MapObject::Smooth(std::vector<Point>& route) {
    constexpr float kInLine = 0.999f;
    if (route.size() <= 2) return;
    PointF first = route[0].Normalize(), second = route[1].Normalize();
    for (size_t i = 2; i < route.size();) {
        const PointF third = route[i].Normalize();
        if ((second - first).Dot(third - first) >= kInLine) {
            // The next point moves up to i, so i stays. Of A, B, C, D with B dropped, i = 2 now
            // means D, and the next round compares A, C and D.
            route.erase(route.begin() + static_cast<std::ptrdiff_t>(i - 1));
        } else {
            first = second;
            i++;
        }
        second = third;
    }
}

float MapObject::GetRouteDistance(int32_t x, int32_t y) const {
    return GetRouteDistance(GetRoute(x, y));
}

float MapObject::GetRouteDistance(const std::vector<Point>& route) const {
    float distance = 0;
    PointF at = Position;
    // `at` takes each point in turn and hands out the one before. From (0, 0) over (3, 4) to (3,
    // 10), all at one height, that is 5 + 6 = 11.
    for (const PointF point : route)
        distance += (point - std::exchange(at, point)).Length();
    return distance;
}

PointF MapObject::GetTargetPoint() const {
    PointF point = Position;
    if (!task_) return point;
    // Each move or route task overwrites the point, so the last one decides. The height remains
    // the agent's present one.
    TaskController::Walk(task_->First().Get(), [&](const Task& task) {
        const auto goTo = [&](const PointF& goal) { point.Set(goal.X, goal.Y, point.H); };
        if (task.Id == MapTaskController::ID_MOVE) goTo(MapTaskController::GoalOfMove(task));
        if (task.Id == MapTaskController::ID_ROUTE || task.Id == MapTaskController::ID_ROUTE_GRID)
            goTo(Point(teskel::task::Unpack<MapTaskController::Goal>(task.I)));
        return false;
    });
    return point;
}

// ---- One frame

void MapObject::PreUpdate() {
    // A disposed building can't be queued at any more, so the target and all tasks go before the
    // frame's work begins.
    if (target_ && target_->IsDisposed()) {
        ClearQueue();
        if (task_) task_->Clear();
    }
    ForgetQueueCounts();
}

// FollowTrace comes before RecordPosition, so that the step it takes is in the record for this
// agent's own followers. The doors come after both, when the agent has moved.
void MapObject::PostUpdate() {
    RunPassageHooks();
    FollowTrace();
    RecordPosition();
    EnterDoors();
    LeaveDoors();
    KeepDoorsOpen();
    ForgetQueueCounts();
}

// ---- Passage hooks

void MapObject::ClearPassageHooks() {
    passageHooks_.clear();
}

// Only the cells are kept, not the chips. Null chips are passed over, and a hook left without a
// cell never fires.
void MapObject::AddPassageHook(const std::vector<VfMapChip*>& chips, int32_t delay,
                               const Array<int32_t>& args) {
    PassageHook& hook = passageHooks_.emplace_back(PassageHook{.delay_ = delay, .args_ = args});
    for (const VfMapChip* chip : chips)
        if (chip) hook.cells_.emplace_back(chip->Xi(), chip->Yi());
}

// A hook that fires may add hooks, or clear them all.
void MapObject::RunPassageHooks() {
    for (size_t i = 0; i < passageHooks_.size();) {
        PassageHook& hook = passageHooks_[i];
        // Once set, run_ stays set, so the agent may walk on while the delay runs.
        if (!hook.run_) hook.run_ = std::ranges::count(hook.cells_, GetLocation()) > 0;
        // The delay counts down only after the cell was reached. With a delay of 2, the hook waits
        // in that frame and the next, and fires in the third; with 0 it fires at once.
        if (!hook.run_ || hook.delay_-- > 0) {
            i++;
            continue;
        }
        // The arguments are taken out and the hook is erased before the call, because `hook` may
        // dangle once the list changes. i stays, as the next hook has moved into its place.
        const Array<int32_t> args = hook.args_;
        passageHooks_.erase(passageHooks_.begin() + static_cast<std::ptrdiff_t>(i));
        OnPassageHook(args);
    }
}

// ---- Following

void MapObject::SetTrace(const Ref<MapObject>& other, int32_t offset) {
    trace_ = other;
    traceOffset_ = offset;
    if (other) other->StartRecordPosition();
}

void MapObject::StartRecordPosition() {
    // A record that exists is kept, so a second follower doesn't wipe what the first one goes by.
    if (!positionRecord_) positionRecord_.emplace();
}

void MapObject::RecordPosition() {
    constexpr size_t kLongest = 21;
    // A stop adds no records, so an offset counts moves, not frames, and followers keep their
    // distance when the other stands still.
    if (!positionRecord_ || Position == lastRecorded_) return;
    // With 21 records the largest offset that can be reached is 20. A follower with a larger one
    // heads for the oldest record and stops there.
    if (positionRecord_->size() >= kLongest) positionRecord_->pop_back();
    positionRecord_->insert(positionRecord_->begin(), Position);
    lastRecorded_ = Position;
}

// Goes to where the other was `traceOffset_` records ago, and hurries when that is far. As long as the other
// has left fewer records, it goes to the first of them and stops there.
void MapObject::FollowTrace() {
    constexpr float kFramesToCatchUp = 5;
    if (!trace_ || (task_ && !task_->Empty())) return;
    const auto& record = trace_->positionRecord_;
    if (!record || record->empty()) return;
    const bool isBehind = traceOffset_ < std::ssize(*record);
    const PointF point = isBehind ? At(*record, traceOffset_) : record->back();
    const float step = (point - Position).Length() / kFramesToCatchUp;
    // At a speed of 2.23, a distance of 30 gives a step of 6, and one of 5 gives 2.23 instead of
    // 1. Without enough records, the distance of 5 gives 1, so it slows down as it gets there.
    Move(point.X, point.Y, isBehind ? std::max(step, GetMoveSpeed()) : std::min(step, GetMoveSpeed()));
}

// An agent doesn't know its followers, so the whole world is searched on each call, also for
// GetTracersNum and GetTracer.
std::vector<Ref<MapObject>> MapObject::GetTracers() const {
    std::vector<Ref<MapObject>> tracers;
    for (MapObject* agent : GetWorld().Agents())
        if (agent->trace_.Get() == this && !agent->IsDisposed()) tracers.push_back(RefTo(agent));
    return tracers;
}

int32_t MapObject::GetTracersNum() const {
    return static_cast<int32_t>(GetTracers().size());
}

// With several followers, it is the first in the order of the world's agents, not the nearest.
Ref<MapObject> MapObject::GetTracer() const {
    const std::vector<Ref<MapObject>> tracers = GetTracers();
    return tracers.empty() ? nullptr : tracers.front();
}

}  // namespace tarnwick::velto::framework::map::objects
