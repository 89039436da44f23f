/*
 * Builds a grid of costs from a list of map cells and converts between places in it, cells with
 * their sub-cells, and points on the map. The constructor settles `area_` first, because the size
 * of the grid and each conversion depend on it, and then hands the costs to the finder. Rows come
 * first: costs are addressed by y, then x.
 */
#include "framework/map/route/SubCellGrid.h"

#include <algorithm>

#include "framework/map/CellArea.h"
#include "framework/map/VfMap.h"

namespace tarnwick::velto::framework::map::route {

namespace {
constexpr int32_t kSide = ViewMode::SUB_CELLS;
constexpr int32_t kBlocked = -1, kFree = 1, kObstacle = 100;
}

SubCellGrid::SubCellGrid(const VfMap& map, std::span<const Location> cells) : map_(map) {
    for (const Location& cell : cells)
        area_ = Joined(area_, {cell.Xi, cell.Yi, 1, 1});
    const Array<Array<int32_t>> costs(area_.Height * kSide);
    for (Array<int32_t>& row : costs) {
        row = Array<int32_t>(area_.Width * kSide);
        // `area_` is the rectangle round all the cells, so a bent route leaves cells in it that
        // aren't in the list. Those stay blocked.
        std::ranges::fill(row, kBlocked);
    }
    for (const Location& cell : cells) {
        const auto obstacles = ObstaclesAt(map, cell);
        for (const auto [x, y] : CellsOf({0, 0, kSide, kSide})) {
            const Location place = At(cell, {x, y});
            costs[place.Yi][place.Xi] = obstacles && map::At(map::At(*obstacles, y), x) ? kObstacle : kFree;
        }
    }
    finder_.Init(costs);
}

std::optional<VfMapChip::Obstacles> SubCellGrid::ObstaclesAt(const VfMap& map, const Location& cell) {
    const VfMapChip& chip = map.GetMapchip(cell.Xi, cell.Yi);
    return chip.GetFrameSet() ? chip.GetObstacle() : std::nullopt;
}

Location SubCellGrid::At(const Location& cell, const Location& sub) const {
    // With a side of 3 and an area that begins at Xi 10, sub-cell 1 of cell 12 is at (12 - 10) * 3
    // + 1 = 7. `CenterOf` goes back by 7 / 3 = 2 and 7 % 3 = 1.
    return {(cell.Xi - area_.X) * kSide + sub.Xi, (cell.Yi - area_.Y) * kSide + sub.Yi};
}

Rect SubCellGrid::BlockOf(const Location& cell) const {
    const Location first = At(cell, {});
    return {first.Xi, first.Yi, kSide, kSide};
}

Location SubCellGrid::Under(const PointF& point) const {
    Location cell, sub;
    map_.GetGridLocation(point, cell, sub);
    return NearestIn({0, 0, area_.Width * kSide, area_.Height * kSide}, At(cell, sub));
}

PointF SubCellGrid::CenterOf(const Location& place) const {
    return map_.GetGridCenter({area_.X + place.Xi / kSide, area_.Y + place.Yi / kSide},
                              {place.Xi % kSide, place.Yi % kSide});
}

void SubCellGrid::Clear(const Location& place) {
    finder_.graph_[place.Yi][place.Xi] = kFree;
}

std::vector<Location> SubCellGrid::Corners(const Array<Location>& way) {
    std::vector<Location> corners;
    const int32_t length = way.IsNull() ? 0 : way.Length();
    for (int32_t i = 0; i < length; i++) {
        const bool isEnd = i == 0 || i == length - 1;
        // `isEnd` is asked first and so keeps both neighbours within the way. (0,0), (1,0), (2,0),
        // (2,1) gives (0,0), (2,0), (2,1).
        if (isEnd || way[i] - way[i - 1] != way[i + 1] - way[i]) corners.push_back(way[i]);
    }
    return corners;
}

}  // namespace tarnwick::velto::framework::map::route
