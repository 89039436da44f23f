// A customer who has nothing to do walks a few steps and stands for a while, preferably at a window. A thief
// keeps away from the police instead.
#include "base/teskel/graph/Graph.h"
#include "game/game/human/Walkers.h"
#include "game/ui/appdata/Lottery.h"

namespace tarnwick::game {

using namespace walkers;
using map::Rect;

namespace {

constexpr int32_t kStrollRange = 8;  // cells on foot
constexpr int32_t kNoWindow = -1;

// Cells to which other customers are strolling, or where they wait in line.
std::vector<Location> TakenCells(const Human& stroller) {
    std::vector<Location> taken;
    for (const auto* agent : stroller.GetWorld().Agents()) {
        const auto& other = static_cast<const Human&>(*agent);
        if (&other == &stroller || !IsCustomer(other) || other.IsDisposed()) continue;
        // The whole task list is looked through, because the stroll comes after the walk that
        // leads to it. A cell is thus taken from the moment it is chosen, not just on arrival.
        HumanTask::Walk(other.task_().First().Get(), [&](const auto& task) {
            if (task.Id == HumanTask::ID_STROLL) {
                const auto stroll = Unpack<parameters::Stroll>(task.I);
                taken.emplace_back(stroll.xi, stroll.yi);
            } else if (other.targetQueueArrived_ && task.Id == HumanTask::ID_QUEUE) {
                taken.push_back(other.GetLocation());
            }
            return false;
        });
    }
    return taken;
}

// The free cells of the area, row by row.
std::vector<map::MapChip*> FreeFloor(const map::GameMap& airport, Rect area,
                                     const std::vector<Location>& taken) {
    // Cuts the area down to the lot and the map, so that the loop below asks only for cells that
    // exist.
    area = map::Overlap(area, map::Overlap(airport.Lot().Range(), airport.Bounds()));
    map::CellGrid<uint8_t> isTaken(area.Width, area.Height);
    // The grid is counted from the corner of the area: if that is at X 12, a taken cell at 15 is
    // column 3. Cells outside it are skipped.
    for (const Location& cell : taken)
        if (isTaken.Contains(cell.Xi - area.X, cell.Yi - area.Y))
            isTaken[cell.Yi - area.Y][cell.Xi - area.X] = true;

    std::vector<map::MapChip*> floor;
    for (const auto [x, y] : map::CellsOf(area)) {
        map::MapChip& chip = airport.GetMapchip(x, y);
        if (chip.ModelId() == ChipModel::ID_FLOOR && !isTaken[y - area.Y][x - area.X] &&
            airport.CheckLot(x, y))
            floor.push_back(&chip);
    }
    return floor;
}

// The free cells within a few steps. If none can be reached, all free cells.
std::vector<map::MapChip*> Destinations(const Human& stroller) {
    const map::GameMap& airport = stroller.map_();
    const Location here = stroller.GetLocationOnMap();
    const std::vector<Location> taken = TakenCells(stroller);

    // The search counts the steps up to the cell before the last one, so one more is added.
    const Rect around = map::Grown({here.Xi, here.Yi, 1, 1}, kStrollRange + 1);
    std::vector<map::MapChip*> near = FreeFloor(airport, around, taken);
    // The corners of the square are further off than its sides. A cell 5 across and 5 down is 10
    // away, more than 9, and is dropped before the costlier search for ways.
    std::erase_if(near, [&](const map::MapChip* chip) {
        return CellsBetween(here, {chip->Xi(), chip->Yi()}) > kStrollRange + 1;
    });
    const RouteMap::NearList ways =
        airport.Route()->GetPassableMapchips(&stroller, here.Xi, here.Yi, kFootways, near, kStrollRange);
    if (ways.empty()) return FreeFloor(airport, airport.Bounds(), taken);

    near.clear();
    for (const RouteMap::RouteBuilding& way : ways)
        near.push_back(static_cast<map::MapChip*>(way.Chip));
    // Puts the cells back into the order in which FreeFloor lists them, whatever order the search
    // returned.
    std::ranges::sort(near, {}, [](const map::MapChip* chip) { return std::pair(chip->Yi(), chip->Xi()); });
    return near;
}

// Looks for a window in the wall cells directly in front and behind, and returns the direction to
// face. The front is asked first and wins if both have one. A cell without a wall, or off the map,
// gives -1, which is no window frame.
int32_t WindowAt(const map::GameMap& airport, const Location& cell) {
    const auto wallFrame = [&](int32_t yi) {
        const map::MapChip* chip = airport.GetMapChipFromLocation(cell.Xi, yi);
        return chip && chip->ModelId() == ChipModel::ID_WALL ? chip->Frame() : -1;
    };
    constexpr std::array kBackWindows{0, 9, 11};
    constexpr int32_t kFrontWindow = 2;
    if (wallFrame(cell.Yi + 1) == kFrontWindow) return Dir::DOWN;
    return std::ranges::count(kBackWindows, wallFrame(cell.Yi - 1)) > 0 ? Dir::UP : kNoWindow;
}

// Within the normal range only 100 and 50 matter: 5 cells give 100, 6 give 50. The lower weights
// are for the case in which the whole airport is on offer.
int32_t WeightByDistance(int32_t cells) {
    return cells < 6 ? 100 : cells < 11 ? 50 : cells < 16 ? 10 : 1;
}

// In percent: 0 up to three cells from a police box, 100 from nine cells on.
int32_t Safety(const Location& cell, const Facilities& boxes) {
    // The start value is also the upper limit, so with no police box at all every cell counts in
    // full.
    int32_t nearest = 9;
    for (const Ref<map::Building>& box : boxes)
        nearest = std::min(nearest, CellsBetween(cell, box->RightBottom()));
    return velto::teskel::graph::Graph::Easing(0, 100, 6, nearest - 3, -80);
}

std::optional<Location> PickDestination(const Human& stroller) {
    const map::GameMap& airport = stroller.map_();
    const Facilities boxes = stroller.thief_ ? airport.GetModelList(ChipModel::ID_POLICE) : Facilities();
    const Location here = stroller.GetLocation();
    ui::Lottery<Location> cells;
    for (const map::MapChip* chip : Destinations(stroller)) {
        const Location cell(chip->Xi(), chip->Yi());
        const int32_t weight = WeightByDistance(CellsBetween(here, cell));
        if (stroller.thief_) {
            // At least 1, so that a thief surrounded by police boxes still has somewhere to go.
            // Weight 50 with a safety of 0 becomes 1.
            cells.Add(cell, std::max(weight * Safety(cell, boxes) / 100, 1));
        } else {
            // The fixed 20 makes distant windows worth a walk: weight 100 becomes 320, but 1
            // becomes 23.
            cells.Add(cell, WindowAt(airport, cell) == kNoWindow ? weight : 3 * weight + 20);
        }
    }
    const auto lot = cells.Pick();
    return lot ? std::optional(lot->prize) : std::nullopt;
}

int32_t WanderGrade(const map::MapChip& chip) {
    if (chip.ModelId() == ChipModel::ID_FLOOR) return 4;
    if (!chip.Building() && chip.Check(ChipModel::FLAG_LOWEST)) return 3;
    return chip.Check(ChipModel::FLAG_GARDEN) ? 2 : 1;
}

}  // namespace

void Human::Stroll() {
    const std::optional<Location> cell = PickDestination(*this);
    // Without a free cell he stays where he is, but still gets tasks to do.
    if (!cell) return PauseAndLook(*this, true);

    const Point center = Map->GetCellCenter(*cell);
    if (const int32_t window = WindowAt(map_(), *cell); window == kNoWindow) {
        WalkTo(*this, center);
    } else {
        // He stands off the middle of the cell, closer to the window, and the direction is queued
        // after the walk because walking turns him.
        WalkTo(*this, center + Dir::GetIsometricOffset(window) * (window == Dir::UP ? 5 : 7));
        task_().AddDir(window);
    }
    if (!thief_) return task_().AddStroll(cell->Xi, cell->Yi, 80);
    // The stay is split in two by the look around. Both halves name the cell, so TakenCells finds
    // it as long as one of them is queued.
    task_().AddStroll(cell->Xi, cell->Yi, 20);
    task_().AddLookAround();
    task_().AddStroll(cell->Xi, cell->Yi, 40);
}

map::MapChip* Human::GetWanderChip() const {
    constexpr size_t kNearest = 20;
    const Location here = GetLocation();
    std::vector<map::MapChip*> best;
    for (const auto [x, y] : map::CellsOf(Map->Lot().Range())) {
        if (!Map->CheckLot(x, y) || Location(x, y) == here) continue;
        map::MapChip& chip = map_().GetMapchip(x, y);
        // Everything in best has the same grade, so comparing with its first entry is enough. A
        // better cell empties the list, an equal one joins it, and a worse one is passed over.
        const int32_t lead = best.empty() ? 0 : WanderGrade(chip) - WanderGrade(*best.front());
        if (lead > 0) best.clear();
        if (lead >= 0) best.push_back(&chip);
    }
    std::ranges::stable_sort(best, {}, [&](const map::MapChip* chip) {
        return CellsBetween(here, {chip->Xi(), chip->Yi()});
    });
    // Can only shorten the list, which is sorted by distance by now, so one of the 20 nearest is
    // drawn.
    best.resize(std::min(best.size(), kNearest));
    return best.empty() ? nullptr : ui::Any(best);
}

}  // namespace tarnwick::game
