// A passage that a building opens on the map. Agents whose way leads through it tell the map so in each frame
// in which they stand in its area (VfMap::OnDoorEnter), and the game opens its sliding doors and gates then.
#pragma once

#include <array>

#include "base/teskel/util/stream/ISerializable.h"
#include "framework/map/MapTypes.h"

namespace tarnwick::velto::framework::map {

class Door : public Object, public teskel::util::ISerializable {
public:
    explicit Door(VfMap& map) : map_(&map) {}

    VfMap* map_;
    int64_t id_ = 0;
    PointF p1_, p2_;
    String arg_;
    Ref<VfBuilding> build_;
    float range_ = 0;  // how far the area reaches to each side
    PointF center_;
    float radius_ = 0;  // agents that are further from the centre needn't look at the area
    std::array<PointF, 4> area_;
    bool IsDispose = false;  // no longer on the map

    // Two equal points are an error.
    void Place(const PointF& p1, const PointF& p2, float range);

    void Serialize(OutputStream& stream) const override;
    // Finds its building when the whole load is done.
    void Deserialize(InputStream& stream) override;
};

}  // namespace tarnwick::velto::framework::map
