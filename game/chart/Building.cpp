/*
 * Gives the buildings and cells of the chart typed access to their ChartChip records, which the
 * map library only knows as general ones.
 */
#include "game/chart/Building.h"

#include "framework/map/data/ModelCore.h"
#include "game/chart/ChartMap.h"
#include "game/data/flights/ChartChip.h"

namespace tarnwick::chart {
namespace {

using velto::teskel::type::Point;

// The cast isn't checked: it relies on the chart's model cores holding ChartChip records and
// nothing else.
data::ChartChip* RecordOf(const Ref<velto::framework::map::data::ModelCore>& core) {
    return core ? &static_cast<data::ChartChip&>(core->Record()) : nullptr;
}

}  // namespace

data::ChartChip* Building::Model() const {
    return RecordOf(Core());
}

bool Building::SetModelId(int32_t id, int32_t frame) {
    VfBuilding::SetModelId(id, frame);
    return true;
}

// Half a step below the centre: with a STEP_Y of 16, 8 further down.
Point Building::GetCityPoint() const {
    return GetCenter() + Point(0, ChartMap::STEP_Y / 2);
}

Ref<Building> MapChip::Building() const {
    return Cast<chart::Building>(VfMapChip::Building());
}

data::ChartChip* MapChip::Model() const {
    return RecordOf(Core());
}

bool MapChip::Check(int64_t flag) const {
    return Model() && Model()->Check(flag);
}

}  // namespace tarnwick::chart
