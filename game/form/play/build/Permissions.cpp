// Where the state's action is allowed. The answers for the whole map are worked out when the choice changes,
// so that moving the cursor costs one look into a grid.
#include "game/data/facilities/ChipArea.h"
#include "game/form/play/build/Screen.h"

namespace tarnwick::form {

using namespace build;

namespace {

CellGrid<uint8_t> GridOf(const auto& holds) {
    CellGrid<uint8_t> grid(Airport().Width(), Airport().Height());
    for (const auto [x, y] : CellsOf(Airport().Bounds()))
        grid[y][x] = holds(x, y);
    return grid;
}

bool MayDemolish(int32_t xi, int32_t yi) {
    const MapChip& chip = Airport().GetMapchip(xi, yi);
    if (!chip.Model()) return false;
    const ChipModel& model = Real(*chip.Model());
    if (model.id_ != ChipModel::ID_PARKING && !IsOwned(chip)) return false;
    if (Airport().runwayMap_[yi][xi]) return RunWay::Area().state_ == ChipArea::STATE_FINDED;
    return IsRemovable(model) && data::TermsHold(model.removalTermScript_);
}

// A stand or hangar fits on any grass, but aircraft only reach one that lies flush with a piece of apron.
bool IsFlushWithApron(const Rect& cells, const Location& at) {
    for (const auto [x, y] : CellsOf(cells))
        if (Airport().ModelAt(x, y) != ChipModel::ID_GRASS) return false;
    return std::ranges::any_of(Dir::VECTOR, [&](const auto& step) {
        const MapChip* near = ChipAt(at + Location(2 * step[0], 2 * step[1]));
        return near && near->ModelId() == ChipModel::ID_APRON && near->IsSubstantialBuilding();
    });
}

CellGrid<uint8_t> SuggestedCells(const CellGrid<uint8_t>& permitted, const ChipModel& model, int32_t frame) {
    CellGrid<uint8_t> grid(permitted.Width(), permitted.Height());
    for (const auto [xi, yi] : CellsOf(Airport().Bounds())) {
        if (!permitted[yi][xi]) continue;
        const Rect cells = Footprint(xi, yi, model.GetSize(frame));
        if (HoldsAircraft(model.id_)) {
            grid[yi][xi] = IsFlushWithApron(cells, {xi, yi});
            continue;
        }
        for (const auto [x, y] : CellsOf(Overlap(cells, Airport().Bounds())))
            grid[y][x] = true;
    }
    return grid;
}

bool MayBeginRange(const GameForm& screen, int32_t xi, int32_t yi) {
    const ChipModel& model = *screen.buildModel_;
    if (model.Check(ChipModel::FLAG_ROAD) && !screen.IsBuildPossible(&model, nullptr, xi, yi, -1))
        return false;
    const Size size = model.Check(ChipModel::FLAG_LARGE_BUILD) ? kLargeBlock : Size(1, 1);
    for (const auto [x, y] : CellsOf(Footprint(xi, yi, size))) {
        const MapChip* chip = ChipAt({x, y});
        if (chip && IsOwned(*chip) && (!chip->Building() || chip->ModelId() == ChipModel::ID_WALL))
            return true;
    }
    return false;
}

}  // namespace

void GameForm::UpdateBuildPermission() {
    permissionBuildModel_ = nullptr;
    if (state_ == STATE_DESTRUCT) {
        buildPermissions_ = GridOf(MayDemolish);
        return;
    }
    ChipModel* model = permissionBuildModel_ = GetBuildModel();
    buildPermissions_ =
        GridOf([&](int32_t x, int32_t y) { return IsBuildPossible(model, buildArea_, x, y, buildFrame_); });
    const ChipModel* asked = state_ == STATE_BUILD ? model : HasPicked(*this) ? buildModel_ : nullptr;
    if (asked && asked->Check(ChipModel::FLAG_BUILD_GRID))
        buildGrid_ = SuggestedCells(buildPermissions_, *model, buildFrame_);
}

bool GameForm::CheckBuildPermission(int32_t xi, int32_t yi) const {
    const MapChip* chip = ChipAt({xi, yi});
    if (!chip) return false;
    const int32_t placed = buildModel_ ? buildModel_->id_ : -1;
    if (placed == ChipModel::ID_PIER) return IsBuildPossible(buildModel_, nullptr, xi, yi, -1);

    const bool parksOnFence = placed == ChipModel::ID_PARKING &&
                              (state_ == STATE_BUILD || HasPicked(*this)) &&
                              (chip->ModelId() == placed || chip->ModelId() == ChipModel::ID_FENCE);
    if (!IsOwned(*chip) && !parksOnFence) return false;
    if (state_ == STATE_REPLACE && !HasPicked(*this)) return CanReplace(chip);
    if (state_ == STATE_BUILD_RANGE && buildRoadStart_.IsEmpty()) return MayBeginRange(*this, xi, yi);
    return buildPermissions_.Contains(xi, yi) && buildPermissions_[yi][xi];
}

bool GameForm::CheckBuildPermission() const {
    const Location at = GetCursorLocation();
    return CheckBuildPermission(at.Xi, at.Yi);
}

bool GameForm::CanReplace(const MapChip* chip) const {
    if (!chip) return false;
    if (Airport().runwayMap_[chip->Yi()][chip->Xi()] || chip->ModelId() == ChipModel::ID_PARKING) return true;
    if (!chip->Building() || !IsOwned(*chip)) return false;
    const ChipModel& real = Real(*chip->Model());
    const ChipModel& model = real.designGroup_ ? *real.designGroup_ : real;
    return IsDoor(model.id_) || (model.state_ == ChipModel::STATE_FINDED && model.IsBuildEnable() &&
                                 data::TermsHold(model.removalTermScript_));
}

bool GameForm::CanDestruct(const MapChip* chip) const {
    if (!chip) return false;
    if (chip->ModelId() == ChipModel::ID_PARKING) return true;
    if (!IsOwned(*chip) || !chip->Check(ChipModel::FLAG_DESTRUCT, false)) return false;
    const ChipModel& model = Real(*chip->Model());
    return model.state_ == ChipModel::STATE_FINDED && data::TermsHold(model.removalTermScript_);
}

bool GameForm::CanInvite(const MapChip& chip) const {
    return IsOwned(chip);
}

void GameForm::Fill(CellGrid<uint8_t>& grid, int32_t xi, int32_t yi, bool value) {
    grid[yi][xi] = value;
    for (std::vector<Location> open{{xi, yi}}; !open.empty();) {
        const Location cell = open.back();
        open.pop_back();
        for (int32_t dir = 0; dir < Dir::END; dir++) {
            const Location near = cell + Dir::GetCellOffset(dir);
            if (grid.Contains(near.Xi, near.Yi) && std::exchange(grid[near.Yi][near.Xi], value) != value)
                open.push_back(near);
        }
    }
}

}  // namespace tarnwick::form
