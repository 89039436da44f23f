/*
 * Gives the behaviours typed access to their facility and one way to save themselves. Serialize
 * and Deserialize are final and both go through game::saved, so a behaviour names its fields once,
 * in Describe, for both directions.
 */
#include "game/map/building/Behaviour.h"

#include "base/teskel/ui/draw/Graphics.h"
#include "framework/map/VfMap.h"
#include "framework/map/data/ChipObject.h"
#include "game/game/Fields.h"
#include "game/game/Human.h"
#include "game/map/Building.h"

namespace tarnwick::map::building {

map::Building& Behaviour::Facility() const {
    return static_cast<map::Building&>(Building());
}

Point Behaviour::AnchorPosition() const {
    const VfMapChip& anchor = Facility().Mapchip();
    return {anchor.X(), anchor.Y()};
}

velto::framework::map::data::ChipObject* Behaviour::Part(int32_t index) const {
    const auto& objects = Facility().Objects();
    return index < std::ssize(objects) ? At(objects, index).Get() : nullptr;
}

// The depth belongs to a place on the map. `nearer` shifts it for things that share a place, such
// as food on its plate.
void Behaviour::SetDepth(Graphics& g, const PointF& at, float nearer) const {
    g.SetDepth(Facility().Map().GetDepthPosition(at) + nearer);
}

void Behaviour::Serialize(OutputStream& stream) const {
    game::saved::Write(stream, *this);
}

void Behaviour::Deserialize(InputStream& stream) {
    game::saved::Read(stream, *this);
}

// Values are checked only when they are read. With a count of 2, 0 and 1 stay and 2 becomes -1.
void Behaviour::IndexOrNone(Fields& fields, int32_t& index, int32_t count) {
    fields(index);
    if (fields.AreRead() && (index < 0 || index >= count)) index = -1;
}

bool Behaviour::IsGone(const Ref<Human>& agent) {
    return !agent || agent->IsDisposed();
}

}  // namespace tarnwick::map::building
