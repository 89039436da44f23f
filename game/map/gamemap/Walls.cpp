// The player lays floors, and the walls come by themselves. They stand in the cells around the terminal, and
// each has the frame that fits the cells of the terminal beside it. Gaps that are too narrow for two walls
// are filled with flower beds.
#include <algorithm>
#include <string_view>

#include "base/teskel/util/time/TimeUtil.h"
#include "game/data/facilities/ChipModel.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"

namespace tarnwick::map {
namespace {

using data::ChipModel;

enum WallFrame : int32_t {
    kNoWall = -1,
    kBelow = 2,    // the terminal
    kRightOf = 3,  // of it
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
// Templates that ask the most come first.
constexpr int32_t wallTemplateIndicies_[] = {8, 9, 10, 11, 4, 5, 6, 7, 0, 1, 2, 3};

constexpr int32_t kAround = 9;

constexpr bool Fits(std::string_view pattern, uint32_t terminal) {
    for (int32_t cell = 0; cell < kAround; cell++) {
        const char wanted = pattern[cell + cell / 3];
        if (wanted != '?' && (wanted == '#') != (terminal >> cell & 1)) return false;
    }
    return true;
}

// The frame for each set of cells that are terminal, with a bit for each of the nine.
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

// Where walls belong on a map as it is.
class WallPlan {
public:
    explicit WallPlan(const GameMap& map)
        : map_(map), indoor_(map.Width(), map.Height()), frames_(map.Width(), map.Height(), kNoWall) {
        std::ranges::transform(map.Mapchips(), indoor_.begin(), [](const VfMapChip* chip) {
            const ChipModel* model = static_cast<const MapChip*>(chip)->Model();
            return model && model->wall_ != -1;
        });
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

    // A door stands in the line of the wall, so the wall must not bulge around it.
    void FitDoors() {
        const auto gates = map_.GetModelList(ChipModel::ID_BOARDING_GATE, false);
        for (const auto& gate : gates)
            SetTerminal(gate->RightBottom() + Dir::GetCellOffset(GameMap::Facing(*gate)), false);
        for (const auto& entrance : map_.GetModelList(ChipModel::ID_ENTRANCE, false)) {
            for (const auto [x, y] : CellsOf(entrance->GetFootprint()))
                SetTerminal({x, y}, false);
        }
        for (const auto& exit : map_.GetModelList(ChipModel::ID_BOARDING_EXIT, false))
            JoinIfOvertaken(exit->RightBottom(), GameMap::Facing(*exit));
        for (const auto& gate : gates)
            JoinIfOvertaken(gate->LeftTop(), GameMap::Facing(*gate));
    }

    // Where the floor has grown up beside a door, the door is part of it.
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
    CellGrid<uint8_t> indoor_;    // what stands there asks for walls
    CellGrid<uint8_t> terminal_;  // the walls go around it
    CellGrid<int32_t> frames_;
};

// Doors are part of the wall, and what an aircraft may stand in is never pulled down for one.
bool GivesWay(const MapChip& chip) {
    constexpr int32_t kFirm[] = {ChipModel::ID_BOARDING_GATE, ChipModel::ID_BOARDING_EXIT,
                                 ChipModel::ID_ENTRANCE, ChipModel::ID_HANGAR, ChipModel::ID_SPOT};
    return chip.Check(ChipModel::FLAG_DESTRUCT, false) && std::ranges::count(kFirm, chip.ModelId()) == 0;
}

void MakeWay(GameMap& map, MapChip& chip) {
    ChipModel& model = *chip.Model();
    ChipModel& real = model.realModel_ ? *model.realModel_ : model;
    if (const auto facility = chip.Building(); facility && real.IsStock())
        real.PushStock(facility->number_, velto::teskel::util::TimeUtil::GetTimeMillis(), facility->name_);
    if (model.id_ == ChipModel::ID_PARKING) {
        map.DestructParking(chip);
    } else {
        map.Destruct(chip);
    }
}

bool NeedsWork(const MapChip& chip, int32_t frame) {
    if (chip.ModelId() == ChipModel::ID_WALL) return chip.Frame() != frame;
    return frame != kNoWall && (GivesWay(chip) || chip.ModelId() == ChipModel::ID_GRASS);
}

}  // namespace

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
            if (GivesWay(chip)) MakeWay(*this, chip);
            if (chip.ModelId() == ChipModel::ID_GRASS) Build(ChipModel::ID_WALL, x, y, frame, false);
        } else if (frame == kNoWall) {
            Destruct(chip);
        } else {
            Reshape(chip, ChipModel::ID_WALL, frame);
        }
    }
}

}  // namespace tarnwick::map
