// Where a building stands, what lies around it, and whom it hides.
#include <algorithm>

#include "base/teskel/math/VeltoMath.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "framework/map/CellArea.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/VfMap.h"
#include "framework/map/data/ChipStructure.h"
#include "framework/map/data/MapFolder.h"
#include "framework/map/data/ModelCore.h"

namespace tarnwick::velto::framework::map {
namespace {

using teskel::math::VeltoMath;
using teskel::ui::Seb;

// Of a rectangle on the ground, as the screen shows it.
struct Corners {
    Point Top, Right, Bottom, Left;
};

// The last column and row are inclusive here. With the step (24, 12), a footprint of two cells
// along x from (0, 0) has its top at (24, 0), right at (72, 24), bottom at (48, 36) and left at
// (0, 12).
Corners CornersOf(const Rect& cells, const VfMap& map) {
    const Point step = map.ViewMode().XStep;
    const int32_t right = cells.Right() - 1, bottom = cells.Bottom() - 1;
    return {map.GetCellPosition(cells.X, cells.Y) + Point(step.X, 0),
            map.GetCellPosition(right, cells.Y) + Point(2 * step.X, step.Y),
            map.GetCellPosition(right, bottom) + Point(step.X, 2 * step.Y),
            map.GetCellPosition(cells.X, bottom) + Point(0, step.Y)};
}

// Shortens a line to the stretch between two percentages of it.
void Trim(Point& from, Point& to, int32_t begin, int32_t end) {
    // Taken before either end moves, so that both percentages refer to the full line. From 0 to
    // 200 with 25 and 75, the ends become 50 and 150.
    const Point line = to - from;
    from += line * begin / 100;
    to -= line * (100 - end) / 100;
}

}  // namespace

Size VfBuilding::GetSize() const {
    return core_->GetSize(frame_);
}

Location VfBuilding::LeftTop() const {
    const Rect cells = GetFootprint();
    return {cells.X, cells.Y};
}

VfMapChip& VfBuilding::Mapchip() const {
    // The chip in the last row and column. The grid must not be empty.
    return *mapchips_[mapchips_.Height() - 1][mapchips_.Width() - 1];
}

// Counted from the first chip that the building really has: if that is (4, 7), the chip at (5, 9)
// yields (1, 2).
Location VfBuilding::OffsetOf(const VfMapChip& chip) const {
    const VfMapChip& first = *mapchips_[0][0];
    return {chip.Xi() - first.Xi(), chip.Yi() - first.Yi()};
}

Point VfBuilding::GetCenter() const {
    Point sum;
    for (const VfMapChip* chip : mapchips_)
        sum += chip->GetCenter();
    // The mean of the chips' centres, which needs at least one chip.
    return sum / static_cast<int32_t>(mapchips_.Cells().size());
}

PointF VfBuilding::GetRotatePoint(const PointF& pos) const {
    // Mirrors x within the map's SIZE_W: if that were 64, an x of 10 would become 54. Height and y
    // stay. A vector has no place, so GetRotateVector changes only the sign.
    return Seb::IsFlipFrame(frame_) ? PointF(Map().SIZE_W() - pos.X, pos.Y, pos.H) : pos;
}

PointF VfBuilding::GetRotateVector(const PointF& vec) const {
    return Seb::IsFlipFrame(frame_) ? PointF(-vec.X, vec.Y, vec.H) : vec;
}

bool VfBuilding::CheckNeighbor(const VfMapChip& chip) const {
    // A direction from one of the building's own chips is enough. The chip must also be the very
    // object that this map holds at its location, so a chip of another map with fitting
    // coordinates doesn't count.
    return std::ranges::any_of(mapchips_, [&](const VfMapChip* own) {
        return Dir::GetDirect(own->Xi(), own->Yi(), chip.Xi(), chip.Yi(), true) != -1 &&
               Map().GetChipFromLocation(chip.Xi(), chip.Yi()) == &chip;
    });
}

Rect VfBuilding::GetAroundRect(int32_t range) const {
    return Map().GetAroundRect(*core_, frame_, xi_, yi_, range);
}

std::vector<int32_t> VfBuilding::GetAroundChips(int32_t range) const {
    // One counter for each model of the folder, indexed by model id.
    std::vector<int32_t> counts(Map().Folder().Cores.size());
    std::vector<const VfBuilding*> counted;
    const Rect own = GetFootprint();
    for (const auto [x, y] : CellsOf(GetAroundRect(range))) {
        const VfMapChip& chip = Map().GetMapchip(x, y);
        if (own.Contains(x, y) || chip.IsConstructing() || !chip.Core()) continue;
        if (const VfBuilding* other = chip.Building().Get()) {
            // A building that covers several of the cells counts once, while a chip without a
            // building counts for each cell. So a building of two by two cells adds 1, and four
            // bare chips of one model add 4.
            if (std::ranges::count(counted, other) > 0) continue;
            counted.push_back(other);
        }
        At(counts, chip.ModelId())++;
    }
    return counts;
}

bool VfBuilding::CheckBlindArea(float x, float y) const {
    using Styles = data::ChipStructure::BlindStyles;
    const data::ChipStructure* structure = core_->Structure();
    // A model without a structure hides nobody.
    const Styles style = structure ? structure->BlindStyle : Styles::None;
    if (style == Styles::All) {
        const Location cell = Map().GetCellLocation(x, y);
        return GetFootprint().Contains(cell.Xi, cell.Yi);
    }
    if (style != Styles::Half && style != Styles::Custom) return false;

    auto [top, right, bottom, left] = CornersOf(GetFootprint(), Map());
    if (style == Styles::Half)
        return VeltoMath::IsContainPoint(std::array<PointF, 3>{top, right, left}, x, y);

    int32_t endX = structure->BlindW, endY = structure->BlindH;
    // Turned away from its base rotation, a building with two rotations has its sides exchanged,
    // so the two end percentages change places.
    if (GetRotation() != -1 && GetRotation() != GetRotationBase() && core_->GetRotationNum() == 2) {
        std::swap(endX, endY);
    }
    // BlindW and BlindH serve as end percentages, not as widths. The two sides along x are cut
    // first, and the two along y then run between the corners already moved. For one cell with the
    // step (24, 12), 0 to 50 along x moves right from (48, 12) to (36, 6) and bottom from (24, 24)
    // to (12, 18), which leaves the half towards the left corner.
    Trim(top, right, structure->BlindX, endX);
    Trim(left, bottom, structure->BlindX, endX);
    Trim(top, left, structure->BlindY, endY);
    Trim(right, bottom, structure->BlindY, endY);
    return VeltoMath::IsContainPoint(std::array<PointF, 4>{top, right, bottom, left}, x, y);
}

}  // namespace tarnwick::velto::framework::map
