// A world: it owns the objects that live in it, runs them once a frame, shows them through its camera and
// saves them as one record. The game has two, the airport and the route chart.
//
//     WorldComponent.cpp       the lists and one frame
//     WorldComponentView.cpp   border, cursor, coordinates and drawing
//     WorldComponentSave.cpp   the record
#pragma once

#include <functional>
#include <memory>
#include <typeindex>
#include <vector>

#include "base/teskel/graphics/Rectangle.h"
#include "framework/component/ComponentBase.h"
#include "framework/world/objects/WorldObject.h"

namespace tarnwick::velto::framework {

namespace map {
class Cursor;
class VfMap;
namespace objects {
class MapObject;
}
}  // namespace map

namespace world {
class Camera;
}

namespace component {

class WorldComponent : public ComponentBase {
    using Graphics = teskel::ui::Graphics;
    using Point = teskel::type::Point;
    using PointF = teskel::type::PointF;
    using Rect = teskel::type::Rect;
    using RectF = teskel::type::RectF;
    using WorldObject = world::objects::WorldObject;

public:
    enum class Border { Left, Top, Right, Bottom };
    using RenderMethodDelegate = std::function<bool(Graphics& g)>;  // the result isn't used

    // A world that is kept from one form to the next; one that is only constructed ends with its form.
    static Ref<WorldComponent> Make(const String& name, int32_t density = DefaultDensity());
    explicit WorldComponent(const String& name, int32_t density = DefaultDensity());
    ~WorldComponent() override;
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    // The kind of the area on which the camera is dragged; -1 until start-up has made it.
    static inline int32_t TID_CAMERA = -1;
    static void CreateTouchKind();

    // ---- Objects

    template <class T>
    Ref<T> Add(const Ref<T>& object) {
        AddObject(object);
        return object;
    }
    void Remove(WorldObject& object);  // disposes it
    // In the order in which they were added. Disposed objects stay in the list until the end of the update.
    const std::vector<Ref<WorldObject>>& Objects() const { return objects_; }
    const std::vector<map::objects::MapObject*>& Agents() const { return agents_; }  // those among them

    // These pass over disposed objects; null when there is none.
    template <class T = WorldObject>
    Ref<T> GetObject(int64_t id) const;
    template <class T>
    Ref<T> GetObject();
    // Shared by all callers, who must not change it. Objects that come or go leave it as it is.
    template <class T>
    Array<Ref<T>> GetObjects();
    map::VfMap* GetMap();

    // A world that doesn't play still moves its camera and is drawn.
    bool IsPlaying() const { return isPlaying_; }
    void SetIsPlaying(bool playing) { isPlaying_ = playing; }
    // Its objects are being disposed only because the world itself ends.
    bool IsEnding() const { return isEnding_; }

    // ---- The view

    world::Camera& Camera() const { return *camera_; }
    void SetCamera(const Ref<world::Camera>& camera) { camera_ = camera; }
    // Camera, cursor and moving objects stay inside; NaN opens the side.
    void SetBorder(Border side, float position);
    const teskel::graphics::RectangleF& GetBorder() const { return border_; }
    const PointF& Offset() const { return offset_; }  // of the picture on the screen
    void SetOffset(const PointF& offset) { offset_ = offset; }
    int32_t ZScale() const { return zScale_; }
    void SetZScale(int32_t scale) { zScale_ = scale; }
    int32_t Density() const { return 1; }
    static int32_t DefaultDensity() { return defaultDensity_; }
    static void SetDefaultDensity(int32_t density) { defaultDensity_ = density; }
    // More to draw, after the objects.
    void SetStaticRender(RenderMethodDelegate hook) { staticRender_ = std::move(hook); }
    void SetDynamicRender(RenderMethodDelegate hook) { dynamicRender_ = std::move(hook); }

    // ---- The cursor, in the world's units

    Point Cursor();  // under the mouse while that leads it
    void SetCursor(const Point& cursor);
    void SetCursor(int32_t x, int32_t y);  // and the view goes there
    void ResetCursor();                    // to the middle of the view
    map::Cursor* CursorObject();           // null without a map

    // ---- Coordinates

    virtual PointF GetScreenPosition(float x, float y) const;
    virtual RectF GetScreenPosition(const RectF& rect) const;
    virtual PointF GetWorldPosition(float x, float y) const;
    // In the picture of the world, before it is zoomed.
    Point PointToScreen(const PointF& point) const;
    Rect RectToScreen(const RectF& rect) const;
    float DepthMethod(float x, float y);

    // ---- The record. It is read into a new world, inside a StreamUtil::LoadScope. The classes in it must be
    //      registered, and those of agents named to VeltoEngine::Types::AddConstructor<Agent, Ref<VfMap>>.

    virtual void Serialize(java::io::OutputStream& stream) const;
    virtual void Deserialize(java::io::InputStream& stream);

protected:
    virtual void OnPreControl() {}
    virtual void OnPreCollision() {}

    void OnUpdate() override;
    void OnDispose() override;
    void PositionChanged() override { FitViewport(); }
    void SizeChanged() override { FitViewport(); }
    void OnDraw(Graphics& g, float x, float y, float width, float height) override;
    void OnOffscreenLayout(teskel::graphics::OffscreenLayout& layout) override;
    void OnStaticRender(Graphics& g, teskel::graphics::Offscreen& offscreen) override;
    void OnPreDynamicRender(Graphics& g, teskel::graphics::Offscreen& offscreen) override;
    void OnDynamicRender(Graphics& g, teskel::graphics::Offscreen& offscreen) override;

private:
    friend class world::Camera;
    friend class world::objects::WorldObject;

    using Role = std::vector<WorldObject*>;

    // The objects of a role as they were when a pass over them began. None of them ends while it runs.
    class Pass {
    public:
        Pass(WorldComponent& world, const Role& role);
        ~Pass();
        Pass(const Pass&) = delete;
        Pass& operator=(const Pass&) = delete;

        template <class Visit>
        void ForEach(const Visit& visit) const {
            for (WorldObject* object : objects_)
                if (!object->IsDisposed()) visit(*object);
        }

    private:
        WorldComponent& world_;
        Role objects_;
    };

    // An answer that is kept for one class.
    template <class Answer>
    struct Cache {
        std::type_index Type;
        bool (*Concerns)(const WorldObject&);  // whether the object is of the class
        Answer Found;
    };
    template <class T, class Answer>
    static Answer& Cached(std::vector<Cache<Answer>>& caches);

    void AddObject(const Ref<WorldObject>& object);
    void Enter(const Ref<WorldObject>& object);
    void Leave(size_t index);
    void RegistBuffer(WorldObject& object);
    template <class Visit>
    void ForEachRole(const Visit& visit);
    void OnObjectDisposed(const WorldObject& object);
    void ForgetListsWith(const WorldObject& object);
    void RemoveDisposedObjects();
    void ReleaseDeparted();
    void DropAll();

    void Play();
    void RunPhase(const Role& role, void (WorldObject::*phase)(), int32_t WorldObject::*lastFrame,
                  bool newcomersOnly);

    void FitViewport();
    Point InsideBorder(const Point& cursor) const;
    void Render(Graphics& g, const Role& role, void (WorldObject::*render)(Graphics&),
                const RenderMethodDelegate& hook);
    void DrawObjects(Graphics& g, const Pass& pass, const RectF& view);
    void AddCameraTouch(Graphics& g, const RectF& view);
    float CameraDepth();

    void ReadGroup(java::io::InputStream& stream, Ref<map::VfMap>& lastMap);

    static inline int32_t defaultDensity_ = 1;

    int64_t nextObjectId_ = 0;
    int64_t nextListOrder_ = 0;
    Ref<world::Camera> camera_;
    teskel::graphics::RectangleF border_;
    Point cursor_;
    PointF offset_;
    int32_t zScale_ = 100;
    bool isPlaying_ = true;
    bool isEnding_ = false;
    RenderMethodDelegate staticRender_, dynamicRender_;

    std::vector<Ref<WorldObject>> objects_;
    std::vector<map::objects::MapObject*> agents_;
    Role updatableObjects_, drawableObjects_, renderableStaticObjects_, renderableDynamicObjects_,
        collisionableObjects_, controlableObjects_;
    Role buffer_;                             // the memory that one pass hands on to the next
    int32_t passes_ = 0;                      // that are running
    std::vector<Ref<WorldObject>> departed_;  // out of the lists, but a pass may still be at them
    // Objects that were removed but are still referenced somewhere, and point to this world.
    std::vector<std::weak_ptr<WorldObject>> formers_;
    int32_t disposeCount_ = 0;

    std::vector<Cache<Ref<WorldObject>>> objectCache_;
    std::vector<Cache<std::shared_ptr<void>>> caches_;  // each an Array<Ref<T>>
    Ref<map::VfMap> cacheMap_;
};

template <class T, class Answer>
Answer& WorldComponent::Cached(std::vector<Cache<Answer>>& caches) {
    for (Cache<Answer>& cache : caches)
        if (cache.Type == typeid(T)) return cache.Found;
    const auto concerns = [](const WorldObject& object) {
        return dynamic_cast<const T*>(&object) != nullptr;
    };
    caches.push_back({typeid(T), concerns, {}});
    return caches.back().Found;
}

template <class T>
Ref<T> WorldComponent::GetObject(int64_t id) const {
    if (id == -1) return nullptr;
    for (const Ref<WorldObject>& object : objects_) {
        if (object->Id() != id || object->IsDisposed()) continue;
        if (Ref<T> found = As<T>(object)) return found;
    }
    return nullptr;
}

template <class T>
Ref<T> WorldComponent::GetObject() {
    Ref<WorldObject>& first = Cached<T>(objectCache_);
    if (first && !first->IsDisposed()) return As<T>(first);
    first = nullptr;
    for (const Ref<WorldObject>& object : objects_) {
        if (object->IsDisposed() || !dynamic_cast<T*>(object.Get())) continue;
        first = object;
        break;
    }
    return As<T>(first);
}

template <class T>
Array<Ref<T>> WorldComponent::GetObjects() {
    using List = Array<Ref<T>>;
    std::shared_ptr<void>& list = Cached<T>(caches_);
    if (!list) {
        std::vector<Ref<T>> found;
        for (const Ref<WorldObject>& object : objects_) {
            if (object->IsDisposed()) continue;
            if (Ref<T> typed = As<T>(object)) found.push_back(std::move(typed));
        }
        list = std::make_shared<List>(List::Of(found));
    }
    return *static_cast<const List*>(list.get());
}

}  // namespace component
}  // namespace tarnwick::velto::framework
