// The shapes that a world object may carry, to be tested against those of another: upright cylinders and
// chains of lines. A shape works on its own copy of its object's place and speed
// (WorldObject::UpdateBoundings).
#pragma once

#include "base/Array.h"
#include "base/Ref.h"
#include "base/teskel/math/Hit.h"
#include "base/teskel/type/Cylinder.h"
#include "base/teskel/util/stream/ISerializable.h"

namespace tarnwick::velto::framework::world {

namespace objects {
class WorldObject;
}

namespace collision {

class BoundingBase : public Object, public teskel::util::ISerializable {
protected:
    using Hit = teskel::math::Hit;
    using PointF = teskel::type::PointF;

public:
    explicit BoundingBase(int32_t id) : id_(id) {}

    int32_t Id() const { return id_; }
    objects::WorldObject* Object() const { return object_; }
    // Within `deltaTime` frames of both shapes' movement.
    virtual Hit IsHit(const BoundingBase* target, float deltaTime) const = 0;

    // What all shapes have; each writes its own form behind it.
    void Serialize(java::io::OutputStream& stream) const override;
    void Deserialize(java::io::InputStream& stream) override;

    objects::WorldObject* object_ = nullptr;
    PointF position_;
    PointF vector_;
    float rotate_ = 0;
    PointF scale_{1, 1, 1};

private:
    int32_t id_;
};

class BoundingCylinder : public BoundingBase {
public:
    using BoundingBase::BoundingBase;

    // The circle's centre counts for the object's boundingRect; hit tests put the cylinder at position_.
    teskel::type::CylinderF cylinder_;
    float X() const { return cylinder_.X(); }
    float Y() const { return cylinder_.Y(); }
    float H() const { return cylinder_.H(); }
    float Radius() const { return cylinder_.Radius(); }
    float Height() const { return cylinder_.Height; }

    Hit IsHit(const BoundingBase* target, float deltaTime) const override;
    void Serialize(java::io::OutputStream& stream) const override;
    void Deserialize(java::io::InputStream& stream) override;
};

class BoundingLine : public BoundingBase {
public:
    using BoundingBase::BoundingBase;

    Array<PointF> lines_ = Array<PointF>(0);  // each joined to the next, relative to position_
    const Array<PointF>& Lines() const { return lines_; }

    Hit IsHit(const BoundingBase* target, float deltaTime) const override;
    void Serialize(java::io::OutputStream& stream) const override;
    void Deserialize(java::io::InputStream& stream) override;
};

// Two shapes that met.
class Collision {
public:
    Collision(const teskel::math::Hit& hit, Ref<BoundingBase> from, Ref<BoundingBase> to)
        : hit_(hit), from_(std::move(from)), to_(std::move(to)) {}

    const teskel::math::Hit& Hit() const { return hit_; }
    const Ref<BoundingBase>& From() const { return from_; }
    const Ref<BoundingBase>& To() const { return to_; }
    objects::WorldObject* FromObject() const { return from_->Object(); }
    objects::WorldObject* ToObject() const { return to_->Object(); }

private:
    teskel::math::Hit hit_;
    Ref<BoundingBase> from_, to_;
};

}  // namespace collision
}  // namespace tarnwick::velto::framework::world
