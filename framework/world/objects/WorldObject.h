// The base of everything that lives in a world (component::WorldComponent): the chip map, agents, effects and
// balloons. The world runs the fixed phases, control, update, render, draw and save; a subclass fills in the
// hooks that they call, and its flags say in which phases it takes part.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "base/teskel/type/RectF.h"
#include "framework/world/objects/BalloonHolder.h"

namespace tarnwick::velto {

namespace teskel::ui {
class Graphics;
}

namespace framework::world::collision {
class BoundingBase;
class Collision;
}  // namespace framework::world::collision

namespace framework::world::objects {

class WorldObject : public Object, public BalloonHolder {
protected:
    using Graphics = teskel::ui::Graphics;
    using InputStream = java::io::InputStream;
    using OutputStream = java::io::OutputStream;
    using Point = teskel::type::Point;
    using PointF = teskel::type::PointF;
    using RectF = teskel::type::RectF;
    using WorldComponent = component::WorldComponent;

public:
    struct Flags {
        static constexpr int32_t Draw = 1;  // flat, over the finished picture of the world
        static constexpr int32_t Update = 2;
        static constexpr int32_t Collision = 4;
        static constexpr int32_t Control = 8;
        static constexpr int32_t StaticRender = 16;   // only after the world was refreshed
        static constexpr int32_t DynamicRender = 32;  // every frame, from back to front
        static constexpr int32_t Render = StaticRender | DynamicRender;
        static constexpr int32_t Serialize = 64;
        static constexpr int32_t All = 65535;
    };

    explicit WorldObject(int32_t flags = Flags::All);
    WorldObject(const WorldObject&) = delete;
    WorldObject& operator=(const WorldObject&) = delete;
    ~WorldObject() override;

    // A class that is saved needs a type of its own, and that must be registered.
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }
    String ToString() const override;
    virtual String GetName() const { return nullptr; }

    // ---- In its world

    int64_t Id() const { return id_; }  // -1 until the world gives one
    void SetId(int64_t id) { id_ = id; }
    static int64_t GetId(const WorldObject* object) { return object ? object->id_ : -1; }
    template <class T>
    static int64_t GetId(const Ref<T>& object) {
        return GetId(object.Get());
    }
    WorldComponent* World() const { return world_; }  // null until it is added
    void SetWorld(WorldComponent* world) { world_ = world; }
    WorldComponent& GetWorld() const;  // an error without one
    int32_t Flag() const { return flag_; }
    bool Check(int32_t flags) const { return (flag_ & flags) != 0; }

    // Marks the object: all passes skip it, and the world drops it at the end of its update.
    virtual void Dispose();
    void Destroy();  // leaves the world at once
    bool IsDisposed() const { return isDisposed_; }
    void SetIsDisposed(bool disposed) { isDisposed_ = disposed; }

    // ---- Place and movement

    PointF Position;  // on the ground; H lifts it
    PointF Speed;     // a frame
    float Rotate = 0;
    PointF Scale{1, 1, 1};

    // As they were when the last update began.
    const PointF& LastPosition() const { return lastPosition_; }
    const PointF& LastSpeed() const { return lastSpeed_; }
    float LastRotate() const { return lastRotate_; }
    void SetLastPosition(const PointF& position) { lastPosition_ = position; }
    void SetLastSpeed(const PointF& speed) { lastSpeed_ = speed; }
    void SetLastRotate(float rotate) { lastRotate_ = rotate; }
    float MoveDistance() const { return moveDistance_; }  // since then
    void SetMoveDistance(float distance) { moveDistance_ = distance; }

    // One step towards the point; true when it is there. A negative step jumps, NaN is the object's own
    // speed.
    virtual bool Move(float x, float y, float step);
    virtual float GetMoveSpeed() const { return 1; }
    virtual float GetFriction() const { return 1; }  // the part of Speed that a frame takes away
    virtual int32_t GetDirect(float /*vx*/, float /*vy*/) const { return -1; }
    virtual float GetDepth() const { return Position.Y; }
    virtual PointF GetScreenPosition() const;
    PointF GetFukidashiPosition() const override { return Position; }

    // ---- The phases, run by the world

    void Control();
    void Update();
    void StaticRender(Graphics& g);
    void DynamicRender(Graphics& g);
    void Draw(Graphics& g);
    bool Visible() const { return visible_; }
    void SetVisible(bool visible);  // hiding ends the balloon

    // ---- Shapes, relative to Position (WorldObjectShapes.cpp). The world tests none of them by itself.

    void AddBoundingCylinder(const PointF& offset, float radius, float height);
    void AddBoundingLine(const PointF& p1, const PointF& p2);
    void AddBoundingLines(const Array<PointF>& points);
    void AddBounding(const Ref<collision::BoundingBase>& shape);
    void UpdateBoundings();  // the shapes follow the object, and boundingRect the shapes
    std::optional<std::vector<collision::Collision>> CheckCollision(const WorldObject& target,
                                                                    float deltaTime) const;
    virtual bool OnCollisionEnter(WorldObject& /*target*/, const collision::Collision&) { return true; }
    virtual void OnCollisionExit(WorldObject& /*target*/, const collision::Collision&) {}

    RectF boundingRect;  // this stays inside the world's border

    // ---- The record: what SerializeLocal writes, then what OnSerialize writes as a block with its length

    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);

protected:
    virtual void PreControl() {}
    virtual void OnControl() {}
    virtual void PostControl() {}
    virtual void PreUpdate() {}
    virtual void OnUpdate() {}
    virtual void PostUpdate() {}
    virtual void OnStaticRender(Graphics&) {}
    virtual void OnDynamicRender(Graphics&) {}
    virtual void OnDraw(Graphics&) {}

    virtual void OnWorldAdded() {}  // not after loading
    virtual void OnDispose() {}
    virtual void OnWorldRemoved() {}
    // Lets go of whatever may hold this object in turn. The world calls it once the object has left and no
    // pass is running, and for all that is left when the world itself ends.
    virtual void ReleaseLinks() {}

    virtual void SerializeLocal(OutputStream& stream) const;
    virtual void DeserializeLocal(InputStream& stream);
    virtual void OnSerialize(OutputStream&) const {}
    virtual void OnDeserialize(InputStream&) {}

    bool BeginSample(const char16_t* phase) const;  // for the profiler, under the name of the class
    // Rises along the world's list of objects; -1 while the object isn't in it.
    int64_t ListOrder() const { return listOrder_; }

private:
    friend class component::WorldComponent;

    virtual void OnListOrderChanged() {}
    void KeepInsideBorder();
    void MoveBySpeed();

    WorldComponent* FukidashiWorld() const override { return world_; }
    bool HidesFukidashiErrors() const override;

    void WriteShapes(OutputStream& stream) const;
    void ReadShapes(InputStream& stream);

    PointF lastPosition_;
    bool visible_ = true;
    bool isDisposed_ = false;
    int32_t flag_;
    PointF lastSpeed_;
    float lastRotate_ = 0;
    float moveDistance_ = 0;
    int32_t lastControlFrame_ = -1;
    int32_t lastUpdateFrame_ = -1;
    int64_t id_ = -1;
    int64_t listOrder_ = -1;
    WorldComponent* world_ = nullptr;
    std::vector<Ref<collision::BoundingBase>> boundings_;
};

}  // namespace framework::world::objects
}  // namespace tarnwick::velto
