/*
 * Stores and loads the shapes and picks the BoundingMath test that fits the types of two of them.
 * Each shape writes the common part first and its own form behind it, and reading must keep that
 * order. The stream holds neither the kind of shape nor object_, so the caller must create the
 * right class before loading and set the object itself.
 */
#include "framework/world/collision/BoundingBase.h"

#include "base/teskel/util/stream/StreamUtil.h"
#include "framework/world/collision/BoundingMath.h"

namespace tarnwick::velto::framework::world::collision {

using java::io::InputStream;
using java::io::OutputStream;
using teskel::math::Hit;
using teskel::util::StreamUtil;

void BoundingBase::Serialize(OutputStream& stream) const {
    StreamUtil::WriteInt(stream, id_);
    StreamUtil::WritePointF(stream, position_);
    StreamUtil::WritePointF(stream, vector_);
    StreamUtil::WriteFloat(stream, rotate_);
    StreamUtil::WritePointF(stream, scale_);
}

void BoundingBase::Deserialize(InputStream& stream) {
    id_ = StreamUtil::ReadInt(stream);
    position_ = StreamUtil::ReadPointF(stream);
    vector_ = StreamUtil::ReadPointF(stream);
    rotate_ = StreamUtil::ReadFloat(stream);
    scale_ = StreamUtil::ReadPointF(stream);
}

// ---- BoundingCylinder

Hit BoundingCylinder::IsHit(const BoundingBase* target, float deltaTime) const {
    // A null target or another kind of shape fails both casts and gives an empty hit.
    if (const auto* cylinder = dynamic_cast<const BoundingCylinder*>(target))
        return BoundingMath::IsHit(*this, *cylinder, deltaTime);
    if (const auto* line = dynamic_cast<const BoundingLine*>(target))
        return BoundingMath::IsHit(*this, *line, deltaTime);
    return {};
}

void BoundingCylinder::Serialize(OutputStream& stream) const {
    BoundingBase::Serialize(stream);
    StreamUtil::WriteCylinderF(stream, cylinder_);
}

void BoundingCylinder::Deserialize(InputStream& stream) {
    BoundingBase::Deserialize(stream);
    cylinder_ = StreamUtil::ReadCylinderF(stream);
}

// ---- BoundingLine

Hit BoundingLine::IsHit(const BoundingBase* target, float deltaTime) const {
    if (const auto* line = dynamic_cast<const BoundingLine*>(target))
        return BoundingMath::IsHit(*this, *line, deltaTime);
    // The cylinder goes first here too, so a pair gets the same answer whichever shape asks.
    const auto* cylinder = dynamic_cast<const BoundingCylinder*>(target);
    return cylinder ? BoundingMath::IsHit(*cylinder, *this, deltaTime) : Hit();
}

void BoundingLine::Serialize(OutputStream& stream) const {
    BoundingBase::Serialize(stream);
    StreamUtil::WriteInt(stream, lines_.Length());
    for (const PointF& point : lines_)
        StreamUtil::WritePointF(stream, point);
}

void BoundingLine::Deserialize(InputStream& stream) {
    BoundingBase::Deserialize(stream);
    // The 12 bytes of three floats stand for one stored point and must change along with its form
    // in the stream. The new array replaces all earlier points.
    lines_ = Array<PointF>(StreamUtil::ReadCount(stream, 3 * sizeof(float)));
    for (PointF& point : lines_)
        point = StreamUtil::ReadPointF(stream);
}

}  // namespace tarnwick::velto::framework::world::collision
