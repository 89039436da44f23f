// The player lays floors, and the walls come by themselves. They stand on the cells around the terminal, and
// the frame of each depends on which of its neighbours belong to the terminal. Gaps that are too narrow for
// two walls are filled with flower beds.
#include <algorithm>
#include <string_view>

#include "framework/map/data/ModelCore.h"
#include "game/data/facilities/ChipModel.h"
#include "game/map/Building.h"
#include "game/map/Demolition.h"
#include "game/map/GameMap.h"
#include "game/map/Walls.h"

namespace tarnwick::map {
namespace {

using data::ChipModel;

enum WallFrame : int32_t {
    kNoWall = -1,
    kBelow = 2,    // below the terminal
    kRightOf = 3,  // to the right of the terminal
    kBedTopEnd = 12,
    kBedLeftEnd,
    kBed,
    kBedCorner,
    kBelowBed,
    kRightOfBed,
};

// By frame, the cell in the middle and those around it, row by row: "#" is terminal, "." isn't, "?" may be.
constexpr std::string_view WALL_TEMPLATE[] = {
    "??? ?.? ?#?", "??? ?.# ???", "?#? ?.? ???", "??? #.? ???",  // sides
    "#.? ..? ???", "??? ?.. ?.#", "?.# ?.. ???", "??? ..? #.?",  // outer corners
    "?## ?.# ???", "??? #.? ##?", "##? #.? ???", "??? ?.# ?##",  // inner corners
};
// Templates with the most conditions come first.
constexpr int32_t wallTemplateIndicies_[] = {8, 9, 10, 11, 4, 5, 6, 7, 0, 1, 2, 3};

constexpr int32_t kAround = 9;

constexpr bool Fits(std::string_view pattern, uint32_t terminal) {
    for (int32_t cell = 0; cell < kAround; cell++) {
        const char wanted = pattern[cell + cell / 3];
        if (wanted != '?' && (wanted == '#') != (terminal >> cell & 1)) return false;
    }
    return true;
}

// The frame for each combination of terminal cells: one bit for each of the nine cells.
constexpr auto kFrameFor = [] {
    std::array<int8_t, 1 << kAround> frames{};
    for (uint32_t terminal = 0; terminal < frames.size(); terminal++) {
        const auto fitting = std::ranges::find_if(
            wallTemplateIndicies_, [&](int32_t frame) { return Fits(WALL_TEMPLATE[frame], terminal); });
        frames[terminal] = static_cast<int8_t>(fitting == std::end(wallTemplateIndicies_) ? -1 : *fitting);
    }
    return frames;
}();

constexpr bool IsBed(int32_t frame) {
    return frame >= kBedTopEnd && frame <= kBedCorner;
}

bool NeedsWalls(const ChipModel* model) {
    return model && model->wall_ != -1;
}

// A gate, an exit or an entrance.
struct Door {
    int32_t modelId;
    Rect cells;
    int32_t facing;
};

bool IsDoor(int32_t modelId) {
    return modelId == ChipModel::ID_BOARDING_GATE || modelId == ChipModel::ID_BOARDING_EXIT ||
           modelId == ChipModel::ID_ENTRANCE;
}

// Where walls belong on a map as it is, or as it would be with something that is only planned.
class WallPlan {
public:
    explicit WallPlan(const GameMap& map, const Planned* planned = nullptr)
        : map_(map), indoor_(map.Width(), map.Height()), frames_(map.Width(), map.Height(), kNoWall) {
        std::ranges::transform(map.Mapchips(), indoor_.begin(), [](const VfMapChip* chip) {
            return NeedsWalls(static_cast<const MapChip*>(chip)->Model());
        });
        CollectDoors(planned ? planned->moved : nullptr);
        if (planned) Add(*planned);
        terminal_ = indoor_;
        FitDoors();
        while (FillGaps()) {
        }
        Match();
        ShapeBeds();
    }

    int32_t FrameAt(int32_t x, int32_t y) const { return frames_.Contains(x, y) ? frames_[y][x] : kNoWall; }

private:
    bool IsTerminal(int32_t x, int32_t y) const { return terminal_.Contains(x, y) && terminal_[y][x]; }
    bool IsTerminal(const Location& cell) const { return IsTerminal(cell.Xi, cell.Yi); }
    void SetTerminal(const Location& cell, bool terminal) {
        if (terminal_.Contains(cell.Xi, cell.Yi)) terminal_[cell.Yi][cell.Xi] = terminal;
    }

    void CollectDoors(const Building* except) {
        for (const Ref<VfBuilding>& facility : map_.VfMap::GetBuildings())
            if (IsDoor(facility->ModelId()) && facility.Get() != except)
                doors_.push_back({facility->ModelId(), facility->GetFootprint(), GameMap::Facing(*facility)});
    }

    void Add(const Planned& planned) {
        if (planned.moved)
            for (const VfMapChip* left : planned.moved->Mapchips())
                indoor_[left->Yi()][left->Xi()] = NeedsWalls(&ChipModel::Get(left->Item(0).ModelId()));
        for (const Rect& site : planned.sites) {
            for (const auto [x, y] : CellsOf(Overlap(site, map_.Bounds())))
                indoor_[y][x] = NeedsWalls(&planned.model);
            if (IsDoor(planned.model.id_))
                doors_.push_back({planned.model.id_, site,
                                  std::max(planned.model.Core()->GetRotation(planned.frame), Dir::UP)});
        }
    }

    // A door stands in the line of the wall, so the wall must not go around it.
    void FitDoors() {
        const auto each = [&](int32_t modelId, const auto& fit) {
            for (const Door& door : doors_)
                if (door.modelId == modelId)
                    fit(door, Location(door.cells.Right() - 1, door.cells.Bottom() - 1));
        };
        each(ChipModel::ID_BOARDING_GATE, [&](const Door& gate, const Location& anchor) {
            SetTerminal(anchor + Dir::GetCellOffset(gate.facing), false);
        });
        each(ChipModel::ID_ENTRANCE, [&](const Door& entrance, const Location&) {
            for (const auto [x, y] : CellsOf(entrance.cells))
                SetTerminal({x, y}, false);
        });
        each(ChipModel::ID_BOARDING_EXIT,
             [&](const Door& exit, const Location& anchor) { JoinIfOvertaken(anchor, exit.facing); });
        each(ChipModel::ID_BOARDING_GATE, [&](const Door& gate, const Location&) {
            JoinIfOvertaken({gate.cells.X, gate.cells.Y}, gate.facing);
        });
    }

    // If there is floor beside a door, the door belongs to the terminal.
    void JoinIfOvertaken(const Location& door, int32_t facing) {
        const Location side = Dir::GetCellOffset((facing + 1) % Dir::END);
        if (IsTerminal(door + Dir::GetCellOffset(facing))) return;
        if (IsTerminal(door + side) || IsTerminal(door - side)) SetTerminal(door, true);
    }

    bool IsGap(int32_t x, int32_t y) const {
        const bool above = IsTerminal(x, y - 1), below = IsTerminal(x, y + 1);
        const bool left = IsTerminal(x - 1, y), right = IsTerminal(x + 1, y);
        return (above && below) || (left && right) || (right && below && IsTerminal(x, y - 2));
    }

    bool FillGaps() {
        bool filled = false;
        for (const auto [x, y] : CellsOf(Grown(map_.Bounds(), -1))) {
            if (frames_[y][x] != kNoWall || indoor_[y][x] || !IsGap(x, y)) continue;
            frames_[y][x] = kBed;
            terminal_[y][x] = filled = true;
        }
        return filled;
    }

    void Match() {
        for (const auto [x, y] : CellsOf(map_.Bounds())) {
            if (indoor_[y][x]) continue;
            uint32_t terminal = 0;
            for (int32_t cell = 0; cell < kAround; cell++)
                terminal |= uint32_t{IsTerminal(x - 1 + cell % 3, y - 1 + cell / 3)} << cell;
            if (kFrameFor[terminal] != kNoWall) frames_[y][x] = kFrameFor[terminal];
        }
    }

    void ShapeBeds() {
        for (const auto [x, y] : CellsOf(map_.Bounds())) {
            int32_t& frame = frames_[y][x];
            if (frame == kNoWall) continue;
            const int32_t above = FrameAt(x, y - 1), left = FrameAt(x - 1, y);
            if (frame == kBelow && IsBed(above)) frame = kBelowBed;
            if (frame == kRightOf && IsBed(left)) frame = kRightOfBed;
            if (frame != kBed) continue;
            if (above == kNoWall) {
                frame = left == kNoWall ? kBedCorner : kBedTopEnd;
            } else if (left == kNoWall) {
                frame = kBedLeftEnd;
            }
        }
    }

    const GameMap& map_;
    std::vector<Door> doors_;
    CellGrid<uint8_t> indoor_;    // what stands there asks for walls
    CellGrid<uint8_t> terminal_;  // the walls go around it
    CellGrid<int32_t> frames_;
};

// What may be removed for a wall. Doors are part of the wall, and where an aircraft may stand nothing is
// removed.
bool GivesWay(const MapChip& chip) {
    constexpr int32_t kFirm[] = {ChipModel::ID_BOARDING_GATE, ChipModel::ID_BOARDING_EXIT,
                                 ChipModel::ID_ENTRANCE, ChipModel::ID_HANGAR, ChipModel::ID_SPOT};
    return chip.Check(ChipModel::FLAG_DESTRUCT) && std::ranges::count(kFirm, chip.ModelId()) == 0;
}

bool NeedsWork(const MapChip& chip, int32_t frame) {
    if (chip.ModelId() == ChipModel::ID_WALL) return chip.Frame() != frame;
    return frame != kNoWall && (GivesWay(chip) || chip.ModelId() == ChipModel::ID_GRASS);
}

}  // namespace

std::vector<Ref<Building>> LostToWalls(const GameMap& map, const Planned& planned) {
    const WallPlan plan(map, &planned);
    std::vector<Ref<Building>> lost;
    for (const auto [x, y] : CellsOf(map.Bounds())) {
        const MapChip& chip = map.GetMapchip(x, y);
        const Ref<Building> facility = chip.Building();
        if (!facility || facility.Get() == planned.moved) continue;
        if (plan.FrameAt(x, y) != kNoWall && GivesWay(chip) && std::ranges::count(lost, facility) == 0)
            lost.push_back(facility);
    }
    return lost;
}

void GameMap::UpdateWalls() {
    const WallPlan plan(*this);
    const auto needsWork = [&](const VfMapChip* chip) {
        return NeedsWork(static_cast<const MapChip&>(*chip), plan.FrameAt(chip->Xi(), chip->Yi()));
    };
    if (std::ranges::none_of(Mapchips(), needsWork)) return;

    const Batch batch(*this);
    for (const auto [x, y] : CellsOf(Bounds())) {
        MapChip& chip = GetMapchip(x, y);
        const int32_t frame = plan.FrameAt(x, y);
        if (!NeedsWork(chip, frame)) continue;
        if (chip.ModelId() != ChipModel::ID_WALL) {
            if (GivesWay(chip)) Demolish(chip);
            if (chip.ModelId() == ChipModel::ID_GRASS) Build(ChipModel::ID_WALL, x, y, frame);
        } else if (frame == kNoWall) {
            Destruct(chip);
        } else {
            Reshape(chip, ChipModel::ID_WALL, frame);
        }
    }
}

}  // namespace tarnwick::map
