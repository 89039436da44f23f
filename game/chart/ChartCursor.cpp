#include "game/chart/ChartCursor.h"

#include "framework/map/VfBuilding.h"
#include "game/data/flights/ChartChip.h"

namespace tarnwick::chart {

bool ChartCursor::CheckFocusable(const Ref<velto::framework::map::VfBuilding>& building) const {
    return building && building->Check(data::ChartChip::FLAG_SELECT);
}

}  // namespace tarnwick::chart
