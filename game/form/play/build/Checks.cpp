// Whether a model fits a place: as a whole, cell by cell, and by what its walls would meet.
#include <optional>

#include "framework/map/data/ModelCore.h"
#include "game/form/play/build/Verdict.h"
#include "game/map/RunwayTemplate.h"

namespace tarnwick::form::build {
namespace {

using map::Size;
using enum Refusal;

// A cell of a footprint. Column and row count from its top left.
struct Piece {
    const Placing& whole;
    Size size;
    int32_t column, row;
    MapChip& chip;

    const ChipModel& Model() const { return whole.model; }
    Location Cell() const { return {chip.Xi(), chip.Yi()}; }
    bool IsInLastRow() const { return row == size.Height - 1; }
    bool IsInLastColumn() const { return column == size.Width - 1; }
};

int32_t ModelAt(const Location& cell) {
    return Airport().ModelAt(cell.Xi, cell.Yi);
}

int32_t Facing(const Placing& door) {
    return std::max(door.model.Core()->GetRotation(door.frame), Dir::UP);
}

Refusal Unless(bool fits, Refusal refusal) {
    return fits ? None : refusal;
}

// ---- On the street. Where these have no answer, the common rules hold.

bool IsBareTerminal(int32_t modelId) {
    return modelId == ChipModel::ID_WALL || modelId == ChipModel::ID_FLOOR;
}

// A car park replaces a piece of the fence along the street, and may cut into the terminal where that is
// empty.
std::optional<Refusal> CheckParking(const Piece& piece) {
    constexpr int32_t kRowsToRoad = 3, kKerb = 0;
    if (piece.IsInLastRow()) {
        const MapChip* road = ChipAt(piece.Cell() + Location(0, kRowsToRoad));
        return Unless(road && road->ModelId() == ChipModel::ID_ROAD && road->Frame() == kKerb &&
                          piece.chip.ModelId() == ChipModel::ID_FENCE,
                      WrongPlace);
    }
    if (!IsBareTerminal(piece.chip.ModelId())) return std::nullopt;
    for (const auto [x, y] : CellsOf(Grown({piece.chip.Xi(), piece.chip.Yi(), 1, 1}, 1))) {
        const MapChip* near = ChipAt({x, y});
        if (!near) return OutsideLand;
        if (!IsBareTerminal(near->ModelId()) && near->Check(ChipModel::FLAG_INDOOR)) return std::nullopt;
    }
    return None;
}

std::optional<Refusal> CheckEntrance(const Piece& piece) {
    const MapChip* below = ChipAt(piece.Cell() + Location(0, 1));
    if (!piece.IsInLastRow() || !below) return std::nullopt;
    const auto hasRoomAt = [&](int32_t side) {
        const Location cell = piece.Cell() + Location(side, 0);
        return Airport().CheckLot(cell.Xi, cell.Yi) && ModelAt(cell) != ChipModel::ID_PARKING;
    };
    if (below->ModelId() != ChipModel::ID_FENCE) return WrongPlace;
    if ((piece.column == 0 && !hasRoomAt(-1)) || (piece.IsInLastColumn() && !hasRoomAt(1)))
        return NoRoomForWalls;
    return Unless(IsOpenGround(piece.chip), Taken);
}

// ---- In the wall

// Flower beds that fill narrow gaps are frames of the wall's model, too. They don't count here.
bool IsPlainWall(const MapChip& chip) {
    constexpr int32_t kFirstBed = 12, kLastBed = 15;
    return chip.ModelId() == ChipModel::ID_WALL && (chip.Frame() < kFirstBed || chip.Frame() > kLastBed);
}

std::optional<Refusal> CheckDoor(const Piece& piece) {
    if (piece.Model().id_ == ChipModel::ID_BOARDING_EXIT) {
        const Location inside = piece.Cell() - Dir::GetCellOffset(Facing(piece.whole));
        return Unless(IsPlainWall(piece.chip) && ModelAt(inside) == ChipModel::ID_FLOOR, WrongPlace);
    }
    const int32_t depth = piece.size.Width == 1 ? piece.row : piece.column;
    if (piece.size.Width > 2 || depth > 1) return std::nullopt;
    return Unless(depth == 0 ? IsPlainWall(piece.chip) : piece.chip.ModelId() == ChipModel::ID_FLOOR,
                  WrongPlace);
}

bool HasRoomForWalls(const Piece& piece) {
    const auto isFree = [&](bool touchesEdge, int32_t dir) {
        return !touchesEdge || IsFreeForWall(piece.whole, piece.Cell() + Dir::GetCellOffset(dir), dir,
                                             piece.column, piece.row);
    };
    return isFree(piece.column == 0, Dir::LEFT) && isFree(piece.IsInLastColumn(), Dir::RIGHT) &&
           isFree(piece.row == 0, Dir::UP) && isFree(piece.IsInLastRow(), Dir::DOWN);
}

// ---- Anywhere

Refusal CheckGround(const ChipModel& model, const MapChip& chip) {
    const ChipModel& there = *chip.Model();
    const bool isIndoor = model.Check(ChipModel::FLAG_INDOOR);
    if (there.id_ == ChipModel::ID_WALL && isIndoor) return None;
    if (there.id_ == ChipModel::ID_RUNWAY || there.id_ == ChipModel::ID_TAXIWAY) return Taken;
    // Any other indoor facility can stand outdoors, since it brings its own floor.
    const bool keepsToItsSide = !isIndoor || model.Check(ChipModel::FLAG_GARDEN);
    if (keepsToItsSide && !model.CheckIndoorAndOutdoor() && isIndoor != there.Check(ChipModel::FLAG_INDOOR))
        return isIndoor ? OnlyIndoors : OnlyOutdoors;
    const bool isFree = !chip.Building() || there.id_ == ChipModel::ID_APRON;
    return Unless(isFree && data::TermsHold(there.removalTermScript_), Taken);
}

Refusal CheckPiece(const Piece& piece) {
    const ChipModel& model = piece.Model();
    const Location cell = piece.Cell();
    if (const auto answer = model.id_ == ChipModel::ID_PARKING ? CheckParking(piece) : std::nullopt)
        return *answer;
    if (const auto answer = model.id_ == ChipModel::ID_ENTRANCE ? CheckEntrance(piece) : std::nullopt)
        return *answer;

    if (!IsOwned(piece.chip)) return OutsideLand;
    if (Airport().runwayMap_[cell.Yi][cell.Xi]) return Taken;
    if (piece.chip.ModelId() == model.id_) return Unless(piece.whole.refills, Taken);
    if (model.Check(ChipModel::FLAG_INDOOR) && !HasRoomForWalls(piece)) return NoRoomForWalls;
    if (const auto answer = IsDoor(model.id_) ? CheckDoor(piece) : std::nullopt) return *answer;
    return CheckGround(model, piece.chip);
}

// ---- As a whole

bool IsAtSteps(const Location& pier) {
    const MapChip* stairs = ChipAt(pier - Location(2, 1));
    return stairs && stairs->ModelId() == ChipModel::ID_STAIRS && stairs->Frame() == 0;
}

// Walls will stand around an indoor facility, but they can't stand where aircraft do. In front of its door a
// gate or exit has no wall.
bool KeepsClearOfAircraft(const Placing& placing, const Rect& cells) {
    const GameMap& map = Airport();
    const int32_t open = IsDoor(placing.model.id_) ? placing.model.Core()->GetRotation(placing.frame) : -1;
    for (const auto [x, y] : CellsOf(Grown(cells, 1))) {
        if ((open == Dir::UP && y < cells.Y) || (open == Dir::LEFT && x < cells.X)) continue;
        if (map.CheckLot(x, y) && (map.runwayMap_[y][x] || HoldsAircraft(map.ModelAt(x, y)))) return false;
    }
    return true;
}

// The cell onto which people step when they come out of a gate or an exit.
bool IsBeforeDoor(const Location& cell) {
    return std::ranges::any_of(std::array{Dir::UP, Dir::LEFT}, [&](int32_t out) {
        const MapChip* door = ChipAt(cell - Dir::GetCellOffset(out));
        return door && IsDoor(door->ModelId()) && GameMap::Facing(*door->Building()) == out &&
               door->Building()->LeftTop() == Location(door->Xi(), door->Yi());
    });
}

// Whether a wall around these cells would close a gate or an exit.
bool ClosesDoor(const ChipModel& model, const Rect& cells) {
    if (IsDoor(model.id_)) return false;
    for (const auto [x, y] : CellsOf(Grown(cells, 1)))
        if (IsBeforeDoor({x, y})) return true;
    return false;
}

// If something stands on the cells, the player can see it. So this reason is told before any that has to do
// with walls.
bool IsOccupied(const Placing& placing, const Rect& cells) {
    for (const auto [x, y] : CellsOf(cells)) {
        const MapChip* chip = ChipAt({x, y});
        const Building* there = chip ? chip->Building().Get() : nullptr;
        if (there && there != placing.moved && chip->ModelId() != ChipModel::ID_WALL &&
            chip->ModelId() != ChipModel::ID_APRON)
            return true;
    }
    return false;
}

Refusal WhyNoWallsAround(const Placing& placing, const Rect& cells) {
    const Refusal refusal = !KeepsClearOfAircraft(placing, cells) ? NoRoomForWalls
                            : ClosesDoor(placing.model, cells)    ? BeforeDoor
                                                                  : None;
    return refusal != None && !placing.refills && IsOccupied(placing, cells) ? Taken : refusal;
}

// The cells that count as free because the facility that is being moved will leave them. A gate or exit has
// to go into a wall, which its old cells aren't, so they only count as free while it stays exactly as it is.
Rect CellsSetFree(const Placing& placing) {
    const Building* moved = placing.moved;
    if (!moved) return {};
    const bool stays = placing.at == moved->RightBottom() && moved->Frame() == placing.frame;
    return stays || !IsDoor(placing.model.id_) ? moved->GetFootprint() : Rect();
}

}  // namespace

// A wall's cell counts as indoors, unless it lies at the edge of the land, where the wall can't move further
// out.
ChipModel* FormAt(ChipModel* model, const Location& cell) {
    if (!model || model->outdoorModelId_ == -1) return model;
    const MapChip* chip = ChipAt(cell);
    const bool isIndoors = chip && (chip->ModelId() == ChipModel::ID_WALL
                                        ? IsInland(cell)
                                        : IsOwned(*chip) && chip->Check(ChipModel::FLAG_INDOOR));
    return isIndoors ? model : &ChipModel::Get(model->outdoorModelId_);
}

Refusal WhyNotOn(const Placing& placing, const Location& cell) {
    if (ModelAt(cell) == -1) return OutsideLand;
    const Size size = BlockSize(placing.model, placing.frame);
    const Rect cells = map::Footprint(placing.at.Xi, placing.at.Yi, size);
    return CheckPiece({placing, size, cell.Xi - cells.X, cell.Yi - cells.Y, *ChipAt(cell)});
}

bool IsShutTowards(const Placing& placing, const Location& cell) {
    const ChipModel& model = placing.model;
    if (!model.Check(ChipModel::FLAG_INDOOR) || model.id_ == ChipModel::ID_ENTRANCE || IsDoor(model.id_))
        return false;
    if (placing.moved && placing.moved->GetFootprint().Contains(cell.Xi, cell.Yi)) return false;
    const MapChip* chip = ChipAt(cell);
    if (!chip || !chip->Check(ChipModel::FLAG_INDOOR) || !chip->Core() || !chip->Core()->Passing())
        return true;
    const int32_t inwards = DirInto(placing.Cells(), cell);
    return inwards != -1 && !chip->GetNeighborCost(inwards, false).OK();  // a moving walkway has rails
}

bool IsFreeForWall(const Placing& placing, const Location& cell, int32_t dir, int32_t column, int32_t row) {
    if (!Airport().CheckLot(cell.Xi, cell.Yi) || ModelAt(cell) == -1) return false;
    const MapChip& chip = Airport().GetMapchip(cell.Xi, cell.Yi);
    const ChipModel& there = Real(*chip.Model());
    if (there.id_ == ChipModel::ID_FLOOR || IsOpenGround(chip)) return true;
    if (const Building* moved = placing.moved; moved && moved->GetFootprint().Contains(cell.Xi, cell.Yi))
        return true;
    if (!IsDoor(there.id_)) return there.id_ == ChipModel::ID_ENTRANCE || IsRemovable(there);

    // Nothing may stand in front of a gate or exit. Beside it, in the wall, only another one that faces the
    // same way may.
    const bool isExit = there.id_ == ChipModel::ID_BOARDING_EXIT;
    const bool facesUp = isExit ? chip.GetRotation() == Dir::UP : there.GetSize(chip.Frame()).Width == 1;
    const int32_t out = facesUp ? Dir::UP : Dir::LEFT, in = facesUp ? Dir::DOWN : Dir::RIGHT;
    if (dir == out || dir == in) return dir == out;
    if (!isExit && chip.Building()->LeftTop() != cell) return true;
    const bool isInWall = placing.model.id_ == ChipModel::ID_BOARDING_EXIT || (facesUp ? row : column) == 0;
    return IsDoor(placing.model.id_) && Facing(placing) == out && isInWall;
}

Refusal WhyNot(const Placing& placing) {
    const GameMap& map = Airport();
    const ChipModel& model = placing.model;
    const auto [xi, yi] = std::pair(placing.at.Xi, placing.at.Yi);
    if (!map.CheckDataRange(xi, yi)) return OutsideLand;
    if (model.id_ == ChipModel::ID_PIER) return Unless(IsAtSteps(placing.at), WrongPlace);
    if (map.runwayMap_[yi][xi]) return Taken;

    const Rect cells = map::Footprint(xi, yi, BlockSize(model, placing.frame));
    const bool hasWalls = model.wall_ != -1 || model.id_ == ChipModel::ID_BOARDING_EXIT;
    if (const Refusal refusal = hasWalls ? WhyNoWallsAround(placing, cells) : None; refusal != None)
        return refusal;
    if (model.Check(ChipModel::FLAG_ROAD)) {
        if (!IsOwned(*ChipAt(placing.at))) return OutsideLand;
        return Unless(IsInland(placing.at), NoRoomForWalls);
    }
    if (model.id_ == ChipModel::ID_PARKING && yi != map.Lot().Range().Bottom()) return WrongPlace;

    const Rect free = CellsSetFree(placing);
    for (const auto [x, y] : CellsOf(cells)) {
        if (free.Contains(x, y)) continue;
        if (const Refusal refusal = WhyNotOn(placing, {x, y}); refusal != None) return refusal;
        if (HoldsAircraft(model.id_) && map.ModelAt(x, y) != ChipModel::ID_GRASS) return WrongPlace;
    }
    return None;
}

}  // namespace tarnwick::form::build
