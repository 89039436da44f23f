// The play screen's questions about the map, as views of the verdict. The answers for the whole map are
// worked out when the choice changes, to show where the model fits.
#include "game/data/facilities/ChipArea.h"
#include "game/form/play/build/Screen.h"

namespace tarnwick::form {

using namespace build;

namespace {

// The player demolishes a range: all cells of the same model, from the first corner to this cell.
Verdict JudgeDemolition(const GameForm& screen, const Location& cell) {
    if (!screen.buildRoadStart_)
        return {.at = cell, .refusal = WhyNotDemolish(*ChipAt(cell)), .cells = {ChipAt(cell)}};
    Verdict verdict{.at = cell, .cells = screen.GetBuildRange()};
    // Cells of another model and cells that can't be demolished drop out silently, without
    // refusing the rest: of five cells with one of another model, four remain.
    std::erase_if(verdict.cells, [&](const MapChip* chip) {
        return chip->ModelId() != screen.destructRoadModel_ || WhyNotDemolish(*chip) != Refusal::None;
    });
    return verdict;
}

// A stand or hangar fits on any grass, but aircraft only reach one that lies flush with a piece of apron.
bool IsFlushWithApron(const Rect& cells, const Location& at) {
    for (const auto [x, y] : CellsOf(cells))
        if (Airport().ModelAt(x, y) != ChipModel::ID_GRASS) return false;
    return std::ranges::any_of(Dir::VECTOR, [&](const auto& step) {
        // The step is doubled, so from an anchor at (10, 10) the step (1, 0) asks about (12, 10).
        // An apron cell right beside the anchor isn't enough, and neither is one that is shifted
        // sideways.
        const MapChip* near = ChipAt(at + Location(2 * step[0], 2 * step[1]));
        return near && near->ModelId() == ChipModel::ID_APRON && near->IsSubstantialBuilding();
    });
}

// The grid has two meanings. For a model that holds aircraft only anchors are marked, namely the
// permitted ones that are flush with apron, and PlaceAround picks from them. For other models each
// cell that some permitted footprint covers is marked, so a marked cell needn't be an anchor.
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

}  // namespace

// ---- What select would do

Placing build::PlacingAt(const GameForm& screen, const ChipModel& model, const Location& cell) {
    return {model, screen.buildFrame_, cell, MovedFacility(screen).Get(),
            screen.state_ == GameForm::STATE_BUILD_RANGE};
}

RunwayPlan build::RunwayAt(const GameForm& screen, const Location& cell) {
    return {screen.buildFrame_, cell, HasPicked(screen) ? screen.replaceRunway_.Get() : nullptr};
}

// The order matters. The questions about demolishing and moving use the cell, so a place without
// one is refused first. Those two come before the rest because no model is held then.
Verdict build::VerdictAt(const GameForm& screen, const Location& cell) {
    const MapChip* chip = ChipAt(cell);
    if (!chip) return {.at = cell, .refusal = Refusal::OutsideLand};
    if (screen.state_ == GameForm::STATE_DESTRUCT) return JudgeDemolition(screen, cell);
    if (screen.state_ == GameForm::STATE_REPLACE && !HasPicked(screen))
        return {.at = cell, .refusal = WhyNotMove(*chip)};
    // The area is set for a runway that is being moved as well as for a new one, so the state
    // needn't be asked.
    if (screen.buildArea_) return Judge(RunwayAt(screen, cell));
    ChipModel* model = FormAt(screen.buildModel_, cell);
    if (!model) return {.at = cell};
    if (screen.state_ == GameForm::STATE_BUILD_RANGE)
        return Judge(Filling{*model, screen.buildFrame_, screen.buildRoadStart_, cell});
    return Judge(PlacingAt(screen, *model, cell));
}

// Of the places around the tap where the model fits, it means the one whose middle is nearest. The
// touched cell is the anchor unless another place is clearly nearer.
Location build::PlaceAround(const GameForm& screen, const Point& point) {
    const ChipModel* model = screen.permissionBuildModel_;
    const bool places = screen.state_ == GameForm::STATE_BUILD || HasPicked(screen);
    if (!places || !model) return Location::Null;
    const CellGrid<uint8_t>& anchors =
        HoldsAircraft(model->id_) ? screen.buildGrid_ : screen.buildPermissions_;
    const Size size = screen.GetSize(*model, screen.buildFrame_);
    const Location touched = Airport().GetCellLocation(map::PointF(point), true);
    Location place = Location::Null;
    int32_t nearest = std::numeric_limits<int32_t>::max();
    // These are the anchors whose footprint covers the touched cell. As the anchor is the right
    // bottom cell, they lie to the right and below: for a 2 by 2 model and a tap on (5, 7),
    // columns 5 and 6 in rows 7 and 8.
    for (const auto [x, y] : CellsOf({touched.Xi, touched.Yi, size.Width, size.Height})) {
        if (!anchors.Contains(x, y) || !anchors[y][x]) continue;
        const Point first = Airport().GetCellCenter(x - size.Width + 1, y - size.Height + 1);
        const Point way = (first + Airport().GetCellCenter(x, y)) / 2 - point;
        int32_t distance = way.X * way.X + 4 * way.Y * way.Y;  // a cell is half as high as it is wide
        // Halving favours the touched cell: with a distance of 200 it counts as 100, so another
        // place with 150 loses and one with 80 wins.
        if (touched == Location(x, y)) distance /= 2;
        // std::exchange stores the smaller value and returns the old one, so the place changes
        // only when this distance is strictly smaller, and a tie keeps the earlier place.
        if (std::exchange(nearest, std::min(nearest, distance)) > distance) place = {x, y};
    }
    return place;
}

// ---- The form's own questions

Size GameForm::GetSize(const ChipModel& model, int32_t frame) const {
    return IsBuildState() && state_ != STATE_DESTRUCT ? BlockSize(model, frame) : model.GetSize(frame);
}

ChipModel* GameForm::GetBuildModel() const {
    return FormAt(buildModel_, GetCursorLocation());
}

bool GameForm::IsBuildPossible(const ChipModel* model, const ChipArea* area, int32_t xi, int32_t yi,
                               int32_t frame) const {
    if (!ChipAt({xi, yi})) return false;
    if (area) return WhyNot(RunwayAt(*this, {xi, yi})) == Refusal::None;
    if (!model) return false;
    Placing placing = PlacingAt(*this, *model, {xi, yi});
    // A frame of -1 stands for the one the player has chosen, which PlacingAt has filled in.
    if (frame != -1) placing.frame = frame;
    return WhyNot(placing) == Refusal::None;
}

bool GameForm::_isBuildPossible(const ChipModel& model, int32_t xi, int32_t yi, int32_t idxX, int32_t idxY,
                                int32_t frame) const {
    const Size size = BlockSize(model, frame);
    // Only one cell of the block is judged, and the anchor follows from its index in the block:
    // for a 3 by 2 block, the cell (10, 10) at index (1, 1) gives (10 - 1 + 3 - 1, 10 - 1 + 2 - 1)
    // = (11, 10).
    Placing placing = PlacingAt(*this, model, {xi - idxX + size.Width - 1, yi - idxY + size.Height - 1});
    placing.frame = frame;
    return WhyNotOn(placing, {xi, yi}) == Refusal::None;
}

bool GameForm::CheckBuildWallPossible(int32_t xi, int32_t yi, int32_t dir, const ChipModel& model,
                                      int32_t frame, int32_t idxX, int32_t idxY) const {
    Placing placing = PlacingAt(*this, model, {xi, yi});
    placing.frame = frame;
    return IsFreeForWall(placing, {xi, yi}, dir, idxX, idxY);
}

// Tests the whole map against one rule, which depends on the state and on what is held. When
// GetBuildModel returns null in the last case, no branch applies and the grids keep their former
// content.
void GameForm::UpdateBuildPermission() {
    const auto gridOf = [](const auto& refusalAt) {
        CellGrid<uint8_t> grid(Airport().Width(), Airport().Height());
        for (const auto [x, y] : CellsOf(Airport().Bounds()))
            grid[y][x] = IsPermitted(refusalAt(Location(x, y)));
        return grid;
    };
    permissionBuildModel_ = nullptr;
    if (state_ == STATE_DESTRUCT) {
        buildPermissions_ = gridOf([](const Location& cell) { return WhyNotDemolish(*ChipAt(cell)); });
    } else if (buildArea_) {
        buildPermissions_ = gridOf([&](const Location& cell) { return WhyNot(RunwayAt(*this, cell)); });
    } else if (ChipModel* model = permissionBuildModel_ = GetBuildModel()) {
        buildPermissions_ =
            gridOf([&](const Location& cell) { return WhyNot(PlacingAt(*this, *model, cell)); });
        const ChipModel* asked = state_ == STATE_BUILD ? model : HasPicked(*this) ? buildModel_ : nullptr;
        if (asked && asked->Check(ChipModel::FLAG_BUILD_GRID))
            buildGrid_ = SuggestedCells(buildPermissions_, *model, buildFrame_);
    }
    // The stored verdict depends on the state, the model and the frame, so it is made again along
    // with the permissions.
    draft_->verdict = VerdictAtCursor(*this);
}

bool GameForm::CheckBuildPermission(int32_t xi, int32_t yi) const {
    return IsPermitted(VerdictAt(*this, {xi, yi}).refusal);
}

bool GameForm::CheckBuildPermission() const {
    const Location at = GetCursorLocation();
    return CheckBuildPermission(at.Xi, at.Yi);
}

bool GameForm::CanReplace(const MapChip* chip) const {
    return chip && WhyNotMove(*chip) == Refusal::None;
}

bool GameForm::CanDestruct(const MapChip* chip) const {
    return chip && IsPermitted(WhyNotDemolish(*chip));
}

bool GameForm::CanInvite(const MapChip& chip) const {
    return IsOwned(chip);
}

std::vector<MapChip*> GameForm::GetBuildRange() const {
    return buildRoadStart_ ? CellsBetween(buildModel_, buildRoadStart_, GetCursorLocation())
                           : std::vector<MapChip*>();
}

std::vector<Ref<Building>> GameForm::GetBuildDestruction() const {
    return VerdictAtCursor(*this).lost;
}

int32_t GameForm::GetBuildPrice(const ChipModel& model) const {
    return buildRoadStart_ ? VerdictAtCursor(*this).price : Real(model).GetBuildPrice();
}

// Spreads the value from a start cell, which must lie in the grid, through connected neighbours
// that don't have it yet. In a single row 0 0 1 0, filling with 1 from the left sets the first two
// cells and stops at the 1, so the last stays 0.
void GameForm::Fill(CellGrid<uint8_t>& grid, int32_t xi, int32_t yi, bool value) {
    grid[yi][xi] = value;
    for (std::vector<Location> open{{xi, yi}}; !open.empty();) {
        const Location cell = open.back();
        open.pop_back();
        for (int32_t dir = 0; dir < Dir::END; dir++) {
            const Location near = cell + Dir::GetCellOffset(dir);
            // The cell is written before it is put on the list, so it can't be added twice.
            if (grid.Contains(near.Xi, near.Yi) && std::exchange(grid[near.Yi][near.Xi], value) != value)
                open.push_back(near);
        }
    }
}

}  // namespace tarnwick::form
