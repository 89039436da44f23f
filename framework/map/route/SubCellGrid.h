// Some cells of a map, each cut into three by three, as a grid for the path finder: the way round the
// furniture on a stretch of a route. An obstacle can be crossed where there is no other way; other cells
// can't be entered.
#pragma once

#include <optional>
#include <span>
#include <vector>

#include "base/teskel/graph/PassFinder.h"
#include "framework/map/VfMapChip.h"

namespace tarnwick::velto::framework::map::route {

class SubCellGrid {
public:
    SubCellGrid(const VfMap& map, std::span<const Location> cells);  // at least one, all on the map

    // None for a chip without any, and for one that is bare.
    static std::optional<VfMapChip::Obstacles> ObstaclesAt(const VfMap& map, const Location& cell);

    // Places in the grid count from its first sub-cell.
    Location At(const Location& cell, const Location& sub) const;
    Rect BlockOf(const Location& cell) const;
    Location Under(const PointF& point) const;  // the nearest, for a point beside the grid
    PointF CenterOf(const Location& place) const;

    void Clear(const Location& place);  // of its obstacle
    // Null when there is no way.
    Array<Location> Search(const Location& start, const teskel::graph::Goals& goals,
                           int32_t priorityDir) const {
        return finder_.Search(start, goals, priorityDir);
    }
    // The ends of a way, and the places between at which it turns.
    static std::vector<Location> Corners(const Array<Location>& way);

private:
    const VfMap& map_;
    Rect area_;  // in cells
    teskel::graph::PassFinder finder_;
};

}  // namespace tarnwick::velto::framework::map::route
