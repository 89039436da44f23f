/*
 * Works out a door's centre, radius and four-cornered area from its two end points, and stores and
 * reads them. The record holds the derived values too, so loading doesn't go through Place. The
 * building is stored as its index in the map and looked up only at the end of the load.
 */
#include "framework/map/Door.h"

#include <algorithm>

#include "framework/map/Records.h"
#include "framework/map/VfMap.h"

namespace tarnwick::velto::framework::map {

void Door::Place(const PointF& p1, const PointF& p2, float range) {
    constexpr float kLeastRadius = 10;
    const PointF along = p2 - p1;
    const float length = along.Length();
    // Thrown before any field changes, so the door keeps its old place. The divisions by the
    // length below rely on it.
    if (!(length > 0)) throw ArgumentException(u"a door needs two different points");
    p1_ = p1;
    p2_ = p2;
    range_ = range;
    center_ = p1 + along / 2.0f;
    radius_ = std::max(std::max(length, range) * 1.5f, kLeastRadius);
    // At a right angle on the ground. The screen shows the ground twice as wide as deep.
    const PointF across = PointF(-along.Y / length * 2, along.X / length * 0.5f) * range;
    // The corners follow the outline. From (0,0) to (40,0) with range 10, across is (0,5), and the
    // area runs (0,-5), (0,5), (40,5), (40,-5).
    area_ = {p1 - across, p1 + across, p2 + across, p2 - across};
}

void Door::Serialize(OutputStream& stream) const {
    StreamUtil::WriteLong(stream, id_);
    StreamUtil::WritePointF(stream, p1_);
    StreamUtil::WritePointF(stream, p2_);
    StreamUtil::WriteString(stream, arg_);
    StreamUtil::WriteFloat(stream, range_);
    StreamUtil::WritePointF(stream, center_);
    StreamUtil::WriteFloat(stream, radius_);
    StreamUtil::WriteBoolean(stream, IsDispose);
    for (const PointF& corner : area_)
        StreamUtil::WritePointF(stream, corner);
    StreamUtil::WriteInt(stream, map_->IndexOf(build_.Get()));
}

void Door::Deserialize(InputStream& stream) {
    id_ = StreamUtil::ReadLong(stream);
    p1_ = StreamUtil::ReadPointF(stream);
    p2_ = StreamUtil::ReadPointF(stream);
    arg_ = StreamUtil::ReadString(stream);
    range_ = StreamUtil::ReadFloat(stream);
    center_ = StreamUtil::ReadPointF(stream);
    radius_ = StreamUtil::ReadFloat(stream);
    IsDispose = StreamUtil::ReadBoolean(stream);
    for (PointF& corner : area_)
        corner = StreamUtil::ReadPointF(stream);
    build_ = nullptr;
    // The index is read at once, to keep the stream in step; only the lookup waits, until the
    // buildings can be found.
    StreamUtil::AddFinalDeserialize(
        [door = RefTo(this), map = RefTo(map_), index = StreamUtil::ReadInt(stream)] {
            door->build_ = map->GetBuilding(index);
        });
}

}  // namespace tarnwick::velto::framework::map
