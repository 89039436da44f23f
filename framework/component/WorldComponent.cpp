/*
 * Owns the objects of a world and runs their control and update phases once per update. objects_
 * holds the references, in rising listOrder_; the role lists and agents_ only hold raw pointers
 * into it. A phase walks a copy of its role list, so objects may come and go during it. Whatever
 * leaves waits in departed_ until no pass runs, and only then gives up its links. Play handles
 * newcomers and sweeps out disposed objects before the frame ends.
 */
#include "framework/component/WorldComponent.h"

#include <algorithm>
#include <limits>
#include <ranges>
#include <utility>

#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "framework/main/ErrorInfo.h"
#include "framework/map/VfMap.h"
#include "framework/map/objects/MapObject.h"
#include "framework/world/Camera.h"
#include "framework/world/objects/BalloonObject.h"

namespace tarnwick::velto::framework::component {

using map::objects::MapObject;
using world::objects::WorldObject;

namespace {

constexpr float kOpen = std::numeric_limits<float>::quiet_NaN();

// Adds the object's text and, for a map object with a task, one entry for each task along the
// chain. The caller throws the exception on.
void ReportFailureOf(const WorldObject& object) {
    main::ErrorInfo::Add(object.ToString());
    const auto* agent = dynamic_cast<const MapObject*>(&object);
    if (!agent || !agent->task_) return;
    int32_t index = 0;
    for (const auto* task = agent->task_->First().Get(); task; task = task->Next.Get()) {
        main::ErrorInfo::Add(u"[" + String::Of(index++) + u"] " + task->Id.ToString() + u"," +
                             String::Of(task->Frame));
    }
}

}  // namespace

// The camera gets this world while it is still being built: members declared after camera_, such
// as objects_, don't exist yet in its constructor.
WorldComponent::WorldComponent(const String& name, int32_t density)
    : ComponentBase(name), camera_(New<world::Camera>(*this)), border_(kOpen, kOpen, kOpen, kOpen) {
    Offscreen.SetDensity(density);
    Offscreen.SetEnable(true);
}

Ref<WorldComponent> WorldComponent::Make(const String& name, int32_t density) {
    const auto world = New<WorldComponent>(name, density);
    world->SetKeep(true);
    return world;
}

WorldComponent::~WorldComponent() {
    // Objects aren't disposed here, only cut off from the world. After OnDispose the lists are
    // empty already.
    DropAll();
}

const TypeInfo& WorldComponent::Type() {
    static const TypeInfo type = TypeInfo::Class<WorldComponent>(u"velto.framework.component.WorldComponent");
    return type;
}

// ---- Coming

template <class Visit>
void WorldComponent::ForEachRole(const Visit& visit) {
    using Flags = WorldObject::Flags;
    // The one place that pairs flags with lists. Entering, leaving and dropping all go through it,
    // so a new role needs its line here.
    visit(Flags::Draw, drawableObjects_);
    visit(Flags::DynamicRender, renderableDynamicObjects_);
    visit(Flags::StaticRender, renderableStaticObjects_);
    visit(Flags::Update, updatableObjects_);
    visit(Flags::Collision, collisionableObjects_);
    visit(Flags::Control, controlableObjects_);
}

void WorldComponent::AddObject(const Ref<WorldObject>& object) {
    // An order of 0 or more marks an object that is in a world; Leave and DropAll set it back to
    // -1.
    if (object->listOrder_ >= 0)
        throw InvalidOperationException(object->ToString() + u" is in a world already");
    object->SetWorld(this);
    if (object->Id() == -1) object->SetId(nextObjectId_++);
    Enter(object);
    // Comes last, so that the object finds itself in the lists and may add others.
    object->OnWorldAdded();
}

void WorldComponent::Enter(const Ref<WorldObject>& object) {
    objects_.push_back(object);
    RegistBuffer(*object);
    ForgetListsWith(*object);
    // Numbers only rise and objects are appended, which keeps objects_ sorted for the binary
    // search in Remove. An object that comes back gets a new number.
    object->listOrder_ = nextListOrder_++;
    object->OnListOrderChanged();
}

void WorldComponent::RegistBuffer(WorldObject& object) {
    ForEachRole([&](int32_t flag, Role& role) {
        if (object.Check(flag)) role.push_back(&object);
    });
    if (auto* agent = dynamic_cast<MapObject*>(&object)) agents_.push_back(agent);
}

map::VfMap* WorldComponent::GetMap() {
    if (!cacheMap_ || cacheMap_->IsDisposed()) cacheMap_ = GetObject<map::VfMap>();
    return cacheMap_.Get();
}

// ---- Going

void WorldComponent::Remove(WorldObject& object) {
    // Disposing may change the list, so the place is looked up afterwards. For an object that has
    // left, the order -1 leads to the first entry, and the comparison of pointers turns it down.
    object.Dispose();
    const auto place = std::ranges::lower_bound(
        objects_, object.listOrder_, {}, [](const Ref<WorldObject>& entry) { return entry->listOrder_; });
    if (place != objects_.end() && place->Get() == &object)
        Leave(static_cast<size_t>(place - objects_.begin()));
}

void WorldComponent::Leave(size_t index) {
    // The reference goes to departed_ before the erasure, or the object could end here while a
    // pass still points to it.
    WorldObject& object = *departed_.emplace_back(objects_[index]);
    objects_.erase(objects_.begin() + static_cast<std::ptrdiff_t>(index));
    ForEachRole([&](int32_t flag, Role& role) {
        // The flags must still match the lists the object is in, or a raw pointer would stay
        // behind.
        if (object.Check(flag)) std::erase(role, &object);
    });
    if (auto* agent = dynamic_cast<MapObject*>(&object)) std::erase(agents_, agent);
    ForgetListsWith(object);
    // Set before OnWorldRemoved, so that the object may be added again from there.
    object.listOrder_ = -1;
    object.OnListOrderChanged();
    object.OnWorldRemoved();
}

void WorldComponent::OnObjectDisposed(const WorldObject& object) {
    ForgetListsWith(object);
    // Makes Play sweep the list at the end of the update.
    disposeCount_++;
}

// Only the lists that may hold the object. Coins and sparks come and go all the time, and the lists of agents
// needn't be made anew for them.
void WorldComponent::ForgetListsWith(const WorldObject& object) {
    // objectCache_ needs no such care: newcomers join at the end, so the first object stays the
    // first, and GetObject checks whether it is disposed.
    for (auto& cache : caches_)
        if (cache.Found && cache.Concerns(object)) cache.Found = nullptr;
}

// An object that leaves may take others along, at once or by disposing them.
void WorldComponent::RemoveDisposedObjects() {
    // If the last of five takes two others along, two remain and end becomes min(4, 2) = 2.
    // Removal only moves unvisited objects down, so none is passed over.
    for (size_t end = objects_.size(); end > 0; end = std::min(end - 1, objects_.size())) {
        if (objects_[end - 1]->IsDisposed()) Leave(end - 1);
    }
}

void WorldComponent::ReleaseDeparted() {
    if (passes_ > 0 || departed_.empty()) return;
    // The list is taken out first, since releasing links may let further objects depart.
    for (const Ref<WorldObject>& object : std::exchange(departed_, {})) {
        // It was added to a world again in the meantime and keeps its links.
        if (object->listOrder_ >= 0) continue;
        object->ReleaseLinks();
        formers_.push_back(object.Shared());
    }
    // The list above is gone by now, so objects that nobody else holds have expired.
    std::erase_if(formers_, [](const auto& former) { return former.expired(); });
}

void WorldComponent::OnDispose() {
    ComponentBase::OnDispose();
    isEnding_ = true;
    // A copy, because disposing may change objects_. The last added go first, and a failure in one
    // doesn't keep the others from being disposed.
    const std::vector<Ref<WorldObject>> objects = objects_;
    for (const Ref<WorldObject>& object : objects | std::views::reverse) {
        try {
            object->Dispose();
        } catch (const std::exception& e) {
            teskel::util::Log::Survived(u"disposing " + object->ToString(), e);
        }
    }
    camera_->SetFollowTarget(nullptr, 1, 0, 0);
    DropAll();
}

void WorldComponent::DropAll() {
    for (const Ref<WorldObject>& object : std::exchange(objects_, {})) {
        object->listOrder_ = -1;
        object->OnListOrderChanged();
        departed_.push_back(object);
    }
    // Objects with an order have joined another world, and that link must stay.
    for (const Ref<WorldObject>& object : departed_)
        if (object->listOrder_ < 0) object->SetWorld(nullptr);
    for (const auto& former : std::exchange(formers_, {}))
        if (const auto object = former.lock(); object && object->World() == this) object->SetWorld(nullptr);
    ForEachRole([](int32_t, Role& role) { role.clear(); });
    agents_.clear();
    caches_.clear();
    objectCache_.clear();
    cacheMap_ = nullptr;
    ReleaseDeparted();
}

// ---- One frame

WorldComponent::Pass::Pass(WorldComponent& world, const Role& role)
    : world_(world), objects_(std::move(world.buffer_)) {
    // The copy reuses the memory of buffer_. A pass within a pass finds that empty and allocates
    // its own.
    objects_.assign(role.begin(), role.end());
    world_.passes_++;
}

WorldComponent::Pass::~Pass() {
    world_.passes_--;
    world_.buffer_ = std::move(objects_);
}

namespace {

// While the world doesn't play, time only passes for balloons.
void LiveThroughPause(WorldObject& object) {
    if (auto* balloon = dynamic_cast<world::objects::BalloonObject*>(&object)) balloon->LiveThroughPause();
}

}  // namespace

void WorldComponent::OnUpdate() {
    if (isPlaying_)
        Play();
    else
        Pass(*this, updatableObjects_).ForEach(LiveThroughPause);
    ReleaseDeparted();
    camera_->Update();
}

void WorldComponent::Play() {
    int64_t served = nextListOrder_;
    OnPreControl();
    RunPhase(controlableObjects_, &WorldObject::Control, &WorldObject::lastControlFrame_, false);
    OnPreUpdate();
    RunPhase(updatableObjects_, &WorldObject::Update, &WorldObject::lastUpdateFrame_, false);

    // Objects that were added meanwhile also live through this frame, and may add others.
    while (std::exchange(served, nextListOrder_) != nextListOrder_) {
        RunPhase(controlableObjects_, &WorldObject::Control, &WorldObject::lastControlFrame_, true);
        RunPhase(updatableObjects_, &WorldObject::Update, &WorldObject::lastUpdateFrame_, true);
    }
    // Leaving objects may dispose others, which raises the count again and calls for another
    // sweep.
    while (std::exchange(disposeCount_, 0) > 0)
        RemoveDisposedObjects();
}

void WorldComponent::RunPhase(const Role& role, void (WorldObject::*phase)(), int32_t WorldObject::*lastFrame,
                              bool newcomersOnly) {
    const int32_t frame = teskel::ui::IApplication::TotalFrames();
    Pass(*this, role).ForEach([&](WorldObject& object) {
        // The first passes don't ask this, so a second update within one application frame still
        // reaches all objects.
        if (newcomersOnly && object.*lastFrame == frame) return;
        try {
            (object.*phase)();
        } catch (const std::exception&) {
            ReportFailureOf(object);
            throw;
        }
        // Noted only after success; a failure has left through the throw.
        object.*lastFrame = frame;
    });
}

}  // namespace tarnwick::velto::framework::component
