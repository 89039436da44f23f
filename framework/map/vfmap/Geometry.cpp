// Which chip lies at a point of the screen. The projection itself is ViewMode's.
#include "framework/map/VfMap.h"

namespace tarnwick::velto::framework::map {

VfMapChip* VfMap::GetCell(float x, float y, bool touch) const {
    const Location cell = GetCellLocation(x, y, touch);
    return GetChipFromLocation(cell.Xi, cell.Yi);
}

VfMapChip* VfMap::GetMapChip(float x, float y) const {
    // Both coordinates go through ToInt first, so the lookup works with whole numbers.
    return GetChip(static_cast<float>(ToInt(x)), static_cast<float>(ToInt(y)));
}

// A raised floor covers cells behind it. For each front cell the point is looked up again, lowered
// by that cell's floor height: with y 100 and height 16, at y 116. The first result that differs
// from the flat cell wins, so the order of CHECK matters. Front cells that fail CheckLot are
// skipped.
Location VfMap::GetTouchedCell(float x, float y) const {
    static constexpr Location CHECK[] = {{0, 1}, {1, 0}, {1, 1}};  // the cells in front
    const Location flat = _getCellLocation(x, y);
    for (const Location& offset : CHECK) {
        const Location front = flat + offset;
        if (!CheckLot(front.Xi, front.Yi)) continue;
        const Location raised = _getCellLocation(x, y + GetMapchip(front.Xi, front.Yi).GetFloorHeight());
        if (raised != flat) return raised;
    }
    return flat;
}

void VfMap::GetGridLocation(const PointF& pos, Location& loc, Location& grid) const {
    loc = GetCellLocation(pos);
    grid = ViewMode().GetSubCell(pos, loc);
}

}  // namespace tarnwick::velto::framework::map
