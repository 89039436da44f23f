/*
 * Redirects the map cursor's focus to the ChartFocus of the screen, so that the cursor keeps no
 * focus of its own. Aircraft pass through as ChartObject wrappers and cities as Buildings.
 */
#include "game/chart/ChartCursor.h"

#include "game/chart/Building.h"
#include "game/data/flights/ChartChip.h"

namespace tarnwick::chart {

using velto::framework::map::VfBuilding;
using velto::framework::world::objects::WorldObject;

Ref<WorldObject> ChartCursor::FocusObject() const {
    return focus_.focusPlane_;
}

void ChartCursor::SetFocusObject(const Ref<WorldObject>& object) {
    focus_.focusPlane_ = As<ChartObject>(object);
}

Ref<VfBuilding> ChartCursor::FocusBuilding() const {
    return focus_.focusChip_;
}

void ChartCursor::SetFocusBuilding(const Ref<VfBuilding>& building) {
    focus_.focusChip_ = As<Building>(building);
}

// The wrapper alone isn't enough: the screen is asked about the aircraft inside, which may have
// left the chart.
bool ChartCursor::CheckFocusable(const Ref<WorldObject>& object) const {
    const Ref<ChartObject> plane = As<ChartObject>(object);
    return plane && focus_.CheckPlane(plane->obj_);
}

bool ChartCursor::CheckFocusable(const Ref<VfBuilding>& building) const {
    return building && building->Check(data::ChartChip::FLAG_SELECT);
}

}  // namespace tarnwick::chart
