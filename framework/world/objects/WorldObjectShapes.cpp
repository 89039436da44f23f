/*
 * Gives a world object its collision shapes and keeps one rectangle around them. Shapes added by
 * code and shapes read from a stream both pass through AddBounding, which ties them to the object.
 * UpdateBoundings hands the object's placement on to them and measures them anew. CheckCollision
 * doesn't do that itself, so an update has to come first after the object has moved.
 */
#include <algorithm>
#include <limits>

#include "base/teskel/graphics/Rectangle.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "framework/world/collision/BoundingBase.h"
#include "framework/world/objects/WorldObject.h"

namespace tarnwick::velto::framework::world::objects {

using collision::BoundingBase;
using collision::BoundingCylinder;
using collision::BoundingLine;
using teskel::util::StreamUtil;

namespace {

constexpr int32_t kNoId = -1;
constexpr int32_t kCylinder = 0, kLine = 1;  // in records

Ref<BoundingBase> MakeShape(int32_t kind) {
    if (kind == kCylinder) return New<BoundingCylinder>(kNoId);
    if (kind == kLine) return New<BoundingLine>(kNoId);
    throw FormatException(u"illegal bounding type : " + String::Of(kind));
}

}  // namespace

void WorldObject::AddBoundingCylinder(const PointF& offset, float radius, float height) {
    const auto shape = New<BoundingCylinder>(kNoId);
    shape->cylinder_ = {offset.X, offset.Y, offset.H, radius, height};
    AddBounding(shape);
}

void WorldObject::AddBoundingLine(const PointF& p1, const PointF& p2) {
    AddBoundingLines(Array<PointF>::Of({p1, p2}));
}

void WorldObject::AddBoundingLines(const Array<PointF>& points) {
    const auto shape = New<BoundingLine>(kNoId);
    shape->lines_ = points;
    AddBounding(shape);
}

void WorldObject::AddBounding(const Ref<BoundingBase>& shape) {
    // A shape refers to one object, so the same shape must not be added to two.
    shape->object_ = this;
    boundings_.push_back(shape);
}

void WorldObject::UpdateBoundings() {
    // Without shapes, boundingRect stays as it was.
    if (boundings_.empty()) return;
    constexpr float kFar = std::numeric_limits<float>::max();
    // Starts inside out, so that the first point included replaces all four sides. A cylinder of
    // radius 5 at (10, 20) and a point at (30, 8) give the sides 5, 8, 30 and 25, stored as a
    // width of 25 and a height of 17.
    teskel::graphics::RectangleF box(kFar, kFar, -kFar, -kFar);
    const auto include = [&](float x, float y, float radius) {
        box = {std::min(box.left, x - radius), std::min(box.top, y - radius), std::max(box.right, x + radius),
               std::max(box.bottom, y + radius)};
    };
    for (const Ref<BoundingBase>& shape : boundings_) {
        shape->position_ = Position;
        shape->vector_ = Speed;
        shape->rotate_ = Rotate;
        shape->scale_ = Scale;
        if (const auto cylinder = As<BoundingCylinder>(shape)) {
            include(cylinder->X(), cylinder->Y(), cylinder->Radius());
        } else if (const auto line = As<BoundingLine>(shape)) {
            for (const PointF& point : line->Lines())
                include(point.X, point.Y, 0);
        }
    }
    boundingRect = {box.left, box.top, box.Width(), box.Height()};
}

std::optional<std::vector<collision::Collision>> WorldObject::CheckCollision(const WorldObject& target,
                                                                             float deltaTime) const {
    std::vector<collision::Collision> collisions;
    for (const Ref<BoundingBase>& from : boundings_) {
        for (const Ref<BoundingBase>& to : target.boundings_)
            if (const auto hit = from->IsHit(to.Get(), deltaTime)) collisions.emplace_back(hit, from, to);
    }
    if (collisions.empty()) return std::nullopt;
    return collisions;
}

void WorldObject::WriteShapes(OutputStream& stream) const {
    StreamUtil::WriteInt(stream, static_cast<int32_t>(boundings_.size()));
    for (const Ref<BoundingBase>& shape : boundings_) {
        // ReadShapes relies on the kind coming before the data. Whatever isn't a cylinder is
        // marked as a line, so a new kind needs a number here and in MakeShape.
        StreamUtil::WriteByte(stream, As<BoundingCylinder>(shape) ? kCylinder : kLine);
        shape->Serialize(stream);
    }
}

void WorldObject::ReadShapes(InputStream& stream) {
    boundings_.clear();
    for (int32_t left = StreamUtil::ReadCount(stream, 1); left > 0; left--) {
        // An unknown kind throws when the former shapes are already gone. The new shape has its
        // object before it reads its data.
        AddBounding(MakeShape(StreamUtil::ReadByte(stream)));
        boundings_.back()->Deserialize(stream);
    }
}

}  // namespace tarnwick::velto::framework::world::objects
