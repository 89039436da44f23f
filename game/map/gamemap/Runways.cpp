// The list of runways: building them, removing them, and finding one.
#include <algorithm>

#include "game/data/facilities/ChipModel.h"
#include "game/game/Human.h"
#include "game/map/GameMap.h"
#include "game/map/RunwayTemplate.h"
#include "game/map/effect/MyEffect.h"
#include "game/ui/AppData.h"
#include "game/ui/appdata/Lottery.h"

namespace tarnwick::map {

using ui::FirstOf;

namespace {

// Keeps runways_ in step with the chips on the ground. A runway is either laid from a template by
// BuildRunway or worked out by InitRunWays from chips that already lie there, and both end in
// AddRunway, which sets the pattern and the corners before Setup runs; end_ is the last cell
// inside, not one past it. Destruct goes the other way and removes only cells that runwayMap_
// assigns to the runway.
Ref<RunWay> AddRunway(GameMap& map, int32_t pattern, const Rect& cells) {
    const auto runway = map.runways_.emplace_back(New<RunWay>(map));
    runway->start_ = {cells.X, cells.Y};
    runway->end_ = {cells.Right() - 1, cells.Bottom() - 1};
    runway->pattern_ = pattern;
    runway->Setup();
    return runway;
}

bool Holds(const GameMap& map, const RunWay& runway, int32_t xi, int32_t yi) {
    return map.runwayMap_.Contains(xi, yi) && map.runwayMap_[yi][xi].Get() == &runway;
}

// One cloud for each block of four cells, if at least three of them belong to the runway.
void RaiseDust(const GameMap& map, const RunWay& runway) {
    for (int32_t top = runway.start_.Yi; top <= runway.end_.Yi; top += 2) {
        for (int32_t left = runway.start_.Xi; left <= runway.end_.Xi; left += 2) {
            int32_t cells = 0;
            for (const auto [x, y] : CellsOf({left, top, 2, 2}))
                cells += Holds(map, runway, x, y);
            // On a strip three cells wide, the second column of blocks holds two cells at most and
            // raises no dust.
            if (cells < 3) continue;
            const Point at = map.GetCellCenter(left, top);
            effect::MyEffect::AddDestruct(
                at.X, at.Y + GameMap::STEP_Y,
                map.GetGroundHeight(static_cast<float>(at.X), static_cast<float>(at.Y)));
        }
    }
}

}  // namespace

void GameMap::InitRunWays() {
    runways_.clear();
    std::ranges::fill(runwayMap_, Ref<RunWay>());
    // All runway and taxiway cells are joined into one rectangle, so at most one runway comes out
    // of this.
    Rect cells;
    for (const auto [x, y] : CellsOf(Bounds())) {
        if (ModelAt(x, y) == ChipModel::ID_RUNWAY || ModelAt(x, y) == ChipModel::ID_TAXIWAY)
            cells = velto::framework::map::Joined(cells, {x, y, 1, 1});
    }
    if (cells.Width == 0) return;

    // The top left cell tells which part comes first. If it is runway, the taxiway lies below in a
    // rectangle of 20 by 4 cells, and to the right in one of 4 by 20. A square counts as upright.
    const bool taxiwayLast = ModelAt(cells.X, cells.Y) == ChipModel::ID_RUNWAY;
    if (cells.Width > cells.Height) {
        AddRunway(*this, taxiwayLast ? RunWay::kTaxiwayBelow : RunWay::kTaxiwayAbove, cells);
    } else {
        AddRunway(*this, taxiwayLast ? RunWay::kTaxiwayRight : RunWay::kTaxiwayLeft, cells);
    }
}

Ref<RunWay> GameMap::BuildRunway(int32_t pattern, const Location& end) {
    const Batch batch(*this);
    const RunwayTemplate& layout = *At(ui::AppData::GetInstance().runwayTemplate_, pattern);
    const Rect cells = Footprint(end.Xi, end.Yi, {layout.Width(), layout.Height()});
    updateApron_ = true;
    for (const auto [x, y] : CellsOf(cells)) {
        const RunwayTemplate::Chip& chip = layout.chips_[0][y - cells.Y][x - cells.X];
        if (chip.modelId_ != -1) BuildAtOnce(chip.modelId_, x, y, chip.frame_);
    }
    return AddRunway(*this, pattern, cells);
}

// Part of the runway's rectangle is empty, and another runway may lie there.
void GameMap::Destruct(RunWay& runway) {
    // Keeps the runway alive to the end, because the steps below drop the references in runwayMap_
    // and in the list while it is still being read.
    const Ref<RunWay> kept = RefTo(&runway);
    const Batch batch(*this);
    updateApron_ = true;
    // Has to come before the loop, which clears the entries of runwayMap_ that the dust is counted
    // from.
    RaiseDust(*this, runway);
    for (const auto [x, y] : CellsOf(runway.Cells())) {
        if (!Holds(*this, runway, x, y)) continue;
        Destruct(GetMapchip(x, y), false);
        runwayMap_[y][x] = nullptr;
    }
    std::erase(runways_, kept);
}

Ref<RunWay> GameMap::GetRunway(int32_t x, int32_t y) const {
    const Location cell = GetCellLocation(Point(x, y));
    // Takes the whole rectangle, including cells that the template left empty.
    return FirstOf(runways_, [&](const RunWay& runway) { return runway.Cells().Contains(cell.Xi, cell.Yi); });
}

Ref<RunWay> GameMap::GetRunway(const Location& loc) const {
    return FirstOf(runways_, [&](const RunWay& runway) { return runway.Covers(loc); });
}

Ref<RunWay> GameMap::GetRunway(int32_t id) const {
    return FirstOf(runways_, [&](const RunWay& runway) { return runway.GetId() == id; });
}

Ref<RunWay> GameMap::GetRunway(const game::Human& plane) const {
    return FirstOf(runways_, [&](const RunWay& runway) { return runway.usingPlane_.Get() == &plane; });
}

}  // namespace tarnwick::map
