// Whether a model fits a place: as a whole, cell by cell, and by what its walls would meet.
#include <optional>

#include "framework/map/data/ModelCore.h"
#include "game/form/play/build/Screen.h"
#include "game/map/RunwayTemplate.h"

namespace tarnwick::form {

using namespace build;

namespace {

// A cell of a footprint. Column and row count from its top left.
struct Piece {
    const ChipModel& model;
    int32_t frame;
    Size size;
    int32_t column, row;
    MapChip& chip;

    Location Cell() const { return {chip.Xi(), chip.Yi()}; }
    bool IsInLastRow() const { return row == size.Height - 1; }
    bool IsInLastColumn() const { return column == size.Width - 1; }
};

int32_t ModelAt(const Location& cell) {
    return Airport().ModelAt(cell.Xi, cell.Yi);
}

int32_t Facing(const ChipModel& door, int32_t frame) {
    return std::max(door.Core()->GetRotation(frame), Dir::UP);
}

// ---- On the street. Where these have no answer, the common rules hold.

bool IsBareTerminal(int32_t modelId) {
    return modelId == ChipModel::ID_WALL || modelId == ChipModel::ID_FLOOR;
}

// A car park takes the place of the fence, and may cut into the terminal where that is empty.
std::optional<bool> FitsParking(const Piece& piece) {
    constexpr int32_t kRowsToRoad = 3, kKerb = 0;
    if (piece.IsInLastRow()) {
        const MapChip* road = ChipAt(piece.Cell() + Location(0, kRowsToRoad));
        return road && road->ModelId() == ChipModel::ID_ROAD && road->Frame() == kKerb &&
               piece.chip.ModelId() == ChipModel::ID_FENCE;
    }
    if (!IsBareTerminal(piece.chip.ModelId())) return std::nullopt;
    for (const auto [x, y] : CellsOf(Grown({piece.chip.Xi(), piece.chip.Yi(), 1, 1}, 1))) {
        const MapChip* near = ChipAt({x, y});
        if (!near) return false;
        if (!IsBareTerminal(near->ModelId()) && near->Check(ChipModel::FLAG_INDOOR, false))
            return std::nullopt;
    }
    return true;
}

std::optional<bool> FitsEntrance(const Piece& piece) {
    const MapChip* below = ChipAt(piece.Cell() + Location(0, 1));
    if (!piece.IsInLastRow() || !below) return std::nullopt;
    const auto hasRoomAt = [&](int32_t side) {
        const Location cell = piece.Cell() + Location(side, 0);
        return Airport().CheckLot(cell.Xi, cell.Yi) && ModelAt(cell) != ChipModel::ID_PARKING;
    };
    return below->ModelId() == ChipModel::ID_FENCE && (piece.column != 0 || hasRoomAt(-1)) &&
           (!piece.IsInLastColumn() || hasRoomAt(1)) && IsOpenGround(piece.chip);
}

// ---- In the wall

// The flower beds that fill narrow gaps are frames of the wall too.
bool IsPlainWall(const MapChip& chip) {
    constexpr int32_t kFirstBed = 12, kLastBed = 15;
    return chip.ModelId() == ChipModel::ID_WALL && (chip.Frame() < kFirstBed || chip.Frame() > kLastBed);
}

std::optional<bool> FitsDoor(const Piece& piece) {
    if (piece.model.id_ == ChipModel::ID_BOARDING_EXIT) {
        const Location inside = piece.Cell() - Dir::GetCellOffset(Facing(piece.model, piece.frame));
        return IsPlainWall(piece.chip) && ModelAt(inside) == ChipModel::ID_FLOOR;
    }
    const int32_t depth = piece.size.Width == 1 ? piece.row : piece.column;
    if (piece.size.Width > 2 || depth > 1) return std::nullopt;
    return depth == 0 ? IsPlainWall(piece.chip) : piece.chip.ModelId() == ChipModel::ID_FLOOR;
}

bool HasRoomForWalls(const GameForm& screen, const Piece& piece) {
    const std::pair<bool, int32_t> edges[] = {{piece.column == 0, Dir::LEFT},
                                              {piece.IsInLastColumn(), Dir::RIGHT},
                                              {piece.row == 0, Dir::UP},
                                              {piece.IsInLastRow(), Dir::DOWN}};
    return std::ranges::all_of(edges, [&](const auto& edge) {
        const auto [touches, dir] = edge;
        const Location near = piece.Cell() + Dir::GetCellOffset(dir);
        return !touches || screen.CheckBuildWallPossible(near.Xi, near.Yi, dir, piece.model, piece.frame,
                                                         piece.column, piece.row);
    });
}

// ---- Anywhere

bool FitsGround(const ChipModel& model, const MapChip& chip) {
    const ChipModel& there = *chip.Model();
    const bool isIndoor = model.Check(ChipModel::FLAG_INDOOR);
    if (there.id_ == ChipModel::ID_WALL && isIndoor) return true;
    if (there.id_ == ChipModel::ID_RUNWAY || there.id_ == ChipModel::ID_TAXIWAY) return false;
    // Any other indoor facility brings its own floor into the open.
    const bool keepsToItsSide = !isIndoor || model.Check(ChipModel::FLAG_GARDEN);
    if (keepsToItsSide && !model.CheckIndoorAndOutdoor() && isIndoor != there.Check(ChipModel::FLAG_INDOOR))
        return false;
    return (!chip.Building() || there.id_ == ChipModel::ID_APRON) &&
           data::TermsHold(there.removalTermScript_);
}

// ---- As a whole

bool FitsRunway(const GameForm& screen, const Location& end) {
    const GameMap& map = Airport();
    const map::RunwayTemplate& layout = *map::At(data::Game().runwayTemplate_, screen.buildFrame_);
    const RunWay* moved = HasPicked(screen) ? screen.replaceRunway_.Get() : nullptr;
    const Rect cells = Footprint(end.Xi, end.Yi, {layout.Width(), layout.Height()});
    for (const auto [x, y] : CellsOf(cells)) {
        if (layout.chips_[0][y - cells.Y][x - cells.X].modelId_ == -1) continue;
        if (!map.CheckLot(x, y) || map.ModelAt(x, y) == -1) return false;
        if (moved && map.runwayMap_[y][x].Get() == moved) continue;
        if (map.runwayMap_[y][x] || map.GetMapchip(x, y).Building()) return false;
    }
    return true;
}

bool FitsPier(const Location& at) {
    const MapChip* stairs = ChipAt(at - Location(2, 1));
    return stairs && stairs->ModelId() == ChipModel::ID_STAIRS && stairs->Frame() == 0;
}

// Walls will stand around it, and they can't where aircraft do. Before a door there is none.
bool KeepsClearOfAircraft(const ChipModel& model, int32_t frame, const Rect& cells) {
    const GameMap& map = Airport();
    const int32_t open = IsDoor(model.id_) ? model.Core()->GetRotation(frame) : -1;
    for (const auto [x, y] : CellsOf(Grown(cells, 1))) {
        if ((open == Dir::UP && y < cells.Y) || (open == Dir::LEFT && x < cells.X)) continue;
        if (map.CheckLot(x, y) && (map.runwayMap_[y][x] || HoldsAircraft(map.ModelAt(x, y)))) return false;
    }
    return true;
}

// The cells that count as free because the facility that is being moved will leave them. A door needs a wall
// wherever it goes, unless it stays as it is.
Rect CellsSetFree(const GameForm& screen, const ChipModel& model, const Location& at) {
    const Ref<Building> moved = MovedFacility(screen);
    if (!moved) return {};
    const bool stays = at == screen.replaceFrom_ && moved->Frame() == screen.buildFrame_;
    return stays || !IsDoor(model.id_) ? moved->GetFootprint() : Rect();
}

}  // namespace

Size GameForm::GetSize(const ChipModel& model, int32_t frame) const {
    const bool isPlacing = IsBuildState() && state_ != STATE_DESTRUCT;
    return isPlacing && model.Check(ChipModel::FLAG_LARGE_BUILD) ? kLargeBlock : model.GetSize(frame);
}

// A wall counts as indoors, unless there is no land for it to move out to.
ChipModel* GameForm::GetBuildModel() const {
    if (!buildModel_ || buildModel_->outdoorModelId_ == -1) return buildModel_;
    const Location at = GetCursorLocation();
    const bool isIndoors =
        ModelAt(at) == ChipModel::ID_WALL
            ? IsInland(at)
            : Airport().CheckLot(at.Xi, at.Yi) && ChipAt(at)->Check(ChipModel::FLAG_INDOOR, false);
    return isIndoors ? buildModel_ : &ChipModel::Get(buildModel_->outdoorModelId_);
}

bool GameForm::IsBuildPossible(const ChipModel* model, const ChipArea* area, int32_t xi, int32_t yi,
                               int32_t frame) const {
    const GameMap& map = Airport();
    if (!map.CheckDataRange(xi, yi)) return false;
    if (area) return FitsRunway(*this, {xi, yi});
    if (!model) return false;
    if (model->id_ == ChipModel::ID_PIER) return FitsPier({xi, yi});
    if (map.runwayMap_[yi][xi]) return false;

    if (frame == -1) frame = buildFrame_;
    const Rect cells = Footprint(xi, yi, GetSize(*model, frame));
    const bool hasWalls = model->wall_ != -1 || model->id_ == ChipModel::ID_BOARDING_EXIT;
    if (hasWalls && !KeepsClearOfAircraft(*model, frame, cells)) return false;
    if (model->Check(ChipModel::FLAG_ROAD)) return IsInland({xi, yi});
    if (model->id_ == ChipModel::ID_PARKING && yi != map.Lot().Range().Bottom()) return false;

    const Rect free = CellsSetFree(*this, *model, {xi, yi});
    for (const auto [x, y] : CellsOf(cells)) {
        if (free.Contains(x, y)) continue;
        if (!_isBuildPossible(*model, x, y, x - cells.X, y - cells.Y, frame)) return false;
        if (HoldsAircraft(model->id_) && map.ModelAt(x, y) != ChipModel::ID_GRASS) return false;
    }
    return true;
}

bool GameForm::_isBuildPossible(const ChipModel& model, int32_t xi, int32_t yi, int32_t idxX, int32_t idxY,
                                int32_t frame) const {
    const GameMap& map = Airport();
    if (map.ModelAt(xi, yi) == -1) return false;
    const Piece piece{model, frame, GetSize(model, frame), idxX, idxY, map.GetMapchip(xi, yi)};
    if (const auto fits = model.id_ == ChipModel::ID_PARKING ? FitsParking(piece) : std::nullopt)
        return *fits;
    if (const auto fits = model.id_ == ChipModel::ID_ENTRANCE ? FitsEntrance(piece) : std::nullopt)
        return *fits;

    if (!map.CheckLot(xi, yi) || map.runwayMap_[yi][xi]) return false;
    if (piece.chip.ModelId() == model.id_) return state_ == STATE_BUILD_RANGE;
    if (model.Check(ChipModel::FLAG_INDOOR) && !HasRoomForWalls(*this, piece)) return false;
    if (const auto fits = IsDoor(model.id_) ? FitsDoor(piece) : std::nullopt) return *fits;
    return FitsGround(model, piece.chip);
}

bool GameForm::CheckBuildWallPossible(int32_t xi, int32_t yi, int32_t dir, const ChipModel& model,
                                      int32_t frame, int32_t idxX, int32_t idxY) const {
    if (!Airport().CheckLot(xi, yi) || Airport().ModelAt(xi, yi) == -1) return false;
    const MapChip& chip = Airport().GetMapchip(xi, yi);
    const ChipModel& there = Real(*chip.Model());
    if (there.id_ == ChipModel::ID_FLOOR || IsOpenGround(chip)) return true;
    if (const auto moved = MovedFacility(*this); moved && moved->GetFootprint().Contains(xi, yi)) return true;
    if (!IsDoor(there.id_)) return there.id_ == ChipModel::ID_ENTRANCE || IsRemovable(there);

    // Nothing stands before a door, and in the wall beside it only another that faces the same way.
    const bool isExit = there.id_ == ChipModel::ID_BOARDING_EXIT;
    const bool facesUp = isExit ? chip.GetRotation() == Dir::UP : there.GetSize(chip.Frame()).Width == 1;
    const int32_t out = facesUp ? Dir::UP : Dir::LEFT, in = facesUp ? Dir::DOWN : Dir::RIGHT;
    if (dir == out || dir == in) return dir == out;
    if (!isExit && chip.Building()->LeftTop() != Location(xi, yi)) return true;
    const bool isInWall = model.id_ == ChipModel::ID_BOARDING_EXIT || (facesUp ? idxY : idxX) == 0;
    return IsDoor(model.id_) && Facing(model, frame) == out && isInWall;
}

}  // namespace tarnwick::form
