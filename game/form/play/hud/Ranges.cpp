// Outlines on the ground: blue around what is chosen or allowed, red around what is refused.
#include "game/form/play/hud/Hud.h"
#include "game/map/draw/Outline.h"

namespace tarnwick::form {

using namespace hud;

namespace {

constexpr int32_t kMark = 1;  // the frame of Change and of Destruct that is drawn above the target

// A car park reaches one row beyond the land, to the street.
bool IsOutlined(const GameForm& s, int32_t x, int32_t y) {
    const GameMap& airport = s.apdat_->map_();
    // Demolishing may be outlined anywhere on the map, everything else only on the airport's own
    // lot.
    if (s.state_ == s.STATE_DESTRUCT || airport.CheckLot(x, y)) return true;
    const Rect land = airport.Lot().Range();
    // Right is excluded but Bottom is included, which adds the one row. If the land covers rows 4
    // to 9, Bottom is 10 and row 10 still passes.
    return IsPlacing(s) && s.buildModel_->id_ == ChipModel::ID_PARKING && x >= land.X && x < land.Right() &&
           y >= land.Y && y <= land.Bottom();
}

// The depth of 102 puts the mark in front of the outlines. DrawOnCell uses 1, and the second pass
// of Tinted brings that nearer by 100.
void DrawMark(Graphics& g, Seb& seb, int32_t frame, const MapChip& chip, const Point& at, int32_t lift) {
    seb.Render(g, at.X, at.Y - chip.GetFloorHeight() - lift, chip.GetDepth(DepthLayer::Normal) + 102, frame);
}

// The height comes from the caller, not from the cell: an outline keeps one height for all its
// cells, whereas DrawPending passes each cell's own.
void DrawOnCell(Graphics& g, Seb& seb, int32_t frame, const map::VfMapChip& chip, int32_t height) {
    seb.Render(g, chip.X(), chip.Y() - height, chip.GetDepth(DepthLayer::Normal) + 1, frame);
}

void DrawPieceRange(const GameForm& s, Graphics& g, bool allowed) {
    // While the ghost is visible in its blink it hides the outline, so the two alternate. A frame
    // for which CheckSpace holds keeps its outline throughout.
    const bool ghostCoversIt =
        IsPlacing(s) && ShowsGhost(s) && !s.buildModel_->Core()->CheckSpace(s.buildFrame_);
    if (ghostCoversIt || !s.GetCursorChip()) return;
    const Location at = s.GetCursorLocation();
    const auto draw = [&] {
        s.DrawMapChipRange(g, at.Xi, at.Yi, *s.GetBuildModel(), s.buildFrame_, RangeIn(allowed));
    };
    // Floor laid over a range is outlined once, at ground level, without the faint second pass
    // over what stands in front.
    if (s.state_ != s.STATE_BUILD_RANGE || s.buildModel_->id_ != ChipModel::ID_FLOOR) return Tinted(g, draw);
    const auto nearer = map::Nearer(g, 1);
    draw();
}

void DrawRunwayCells(const GameForm& s, Graphics& g, const Ref<map::RunWay>& runway, Seb& seb) {
    const GameMap& airport = s.apdat_->map_();
    Tinted(g, [&] {
        // Cells is the rectangle around the runway, and the map of runways then picks the cells
        // that really belong to it. Each is drawn as a range of its own, at its own floor height.
        for (const auto [x, y] : map::CellsOf(map::Overlap(runway->Cells(), airport.Bounds())))
            if (airport.runwayMap_[y][x] == runway)
                s.DrawMapChipRange(g, {x, y}, airport.GetMapchip(x, y).GetFloorHeight(), {1, 1}, seb);
    });
}

// Outlines what a press would pick up or demolish.
void DrawTargetOutline(const GameForm& s, Graphics& g, const MapChip& pointed, Seb& range) {
    const bool demolishes = s.state_ == s.STATE_DESTRUCT;
    Seb& mark = demolishes ? *R::Game::Destruct() : *R::Game::Change();
    const int32_t lift = demolishes ? 0 : 10;
    // Runways are handled first, since they are outlined cell by cell and not by the size of a
    // model.
    if (const Ref<map::RunWay> runway = RunwayOn(pointed)) {
        DrawRunwayCells(s, g, runway, range);
        return DrawMark(g, mark, kMark, pointed, pointed.GetCenter(), lift);
    }
    const Ref<map::Building> facility = pointed.Building();
    // Whichever cell of a facility is pointed at, the outline starts from the facility's anchor
    // cell. Taking the pointed cell instead would shift the footprint.
    const MapChip& chip = facility ? pointed.Map().GetMapchip(facility->xi_, facility->yi_) : pointed;
    if (const ChipModel* model = chip.Model())
        Tinted(g, [&] { s.DrawMapChipRange(g, chip.Xi(), chip.Yi(), *model, chip.Frame(), range); });
    DrawMark(g, mark, kMark, chip, facility ? facility->GetCenter() : chip.GetCenter(), lift);
}

void DrawGuideSpot(const GameForm& s, Graphics& g, const MapChip& chip) {
    // Blue where the guest can be invited and red elsewhere.
    Tinted(g, [&] { s.DrawMapChipRange(g, {chip.Xi(), chip.Yi()}, 0, {1, 1}, RangeIn(s.CanInvite(chip))); });
    Seb& flag = *R::Game::Flag();
    // Halving the frame count holds each picture of the flag for two frames.
    DrawMark(g, flag, flag.WrapFrame(IApplication::TotalFrames() / 2 % Seb::FLIP_FRAME), chip,
             chip.GetCenter(), 0);
}

// Empty if there is only bare ground.
Rect SelectedCells(const MapChip& chip) {
    // Any cell of a runway or taxiway selects the whole runway. If none is found there, the cell
    // is judged like an ordinary one below.
    if (chip.ModelId() == ChipModel::ID_RUNWAY || chip.ModelId() == ChipModel::ID_TAXIWAY)
        if (const auto runway = chip.Map().GetRunway(Location(chip.Xi(), chip.Yi()))) return runway->Cells();
    if (!chip.Check(ChipModel::FLAG_SELECT)) return {};
    return chip.Building() ? chip.Building()->GetFootprint() : Rect(chip.Xi(), chip.Yi(), 1, 1);
}

}  // namespace

// The other ranges of this form come down to this. Clipping to the map happens after the size is
// fixed, so the frame still depends on the place in the whole range. For 3 by 3 cells from (-1,
// -1), cell (0, 0) counts as the middle one and gets no false border.
void GameForm::DrawMapChipRange(Graphics& g, const Location& corner, int32_t height, const Size& size,
                                Seb& seb) const {
    const GameMap& airport = apdat_->map_();
    const Rect cells(corner.Xi, corner.Yi, size.Width, size.Height);
    for (const auto [x, y] : map::CellsOf(map::Overlap(cells, airport.Bounds()))) {
        const int32_t frame = map::OutlineFrame(x - corner.Xi, y - corner.Yi, size);
        // A frame of -1 means that this cell has nothing to draw.
        if (frame != -1 && IsOutlined(*this, x, y))
            DrawOnCell(g, seb, frame, airport.GetMapchip(x, y), height);
    }
}

// Turns an anchor cell and a model into a corner and a size. The floor height of the anchor serves
// for the whole range, or 0 if the anchor lies off the map.
void GameForm::DrawMapChipRange(Graphics& g, int32_t xi, int32_t yi, const ChipModel& model, int32_t frame,
                                Seb& seb) const {
    const MapChip* anchor = apdat_->map_().GetMapChipFromLocation(xi, yi);
    const Size size = GetSize(model, frame);
    const Rect cells = map::Footprint(xi, yi, size);
    DrawMapChipRange(g, {cells.X, cells.Y}, anchor ? anchor->GetFloorHeight() : 0, size, seb);
}

// Requires a model to build, because GetBuildModel is dereferenced untested.
void GameForm::DrawMapChipRange(Graphics& g) const {
    const Location at = GetCursorLocation();
    DrawMapChipRange(g, at.Xi, at.Yi, *GetBuildModel(), buildFrame_, RangeIn(CheckBuildPermission()));
}

void hud::DrawSelection(const GameForm& s, Graphics& g) {
    // Either the selection frame is switched on or a cell is being touched; PointedChip then
    // prefers the touched one.
    if (!s.IsMainState() || !(s.drawSelectFrame_ || s.onTouchChip_)) return;
    const MapChip* chip = PointedChip(s);
    if (!chip) return;
    const Rect cells = SelectedCells(*chip);
    Tinted(g, [&] {
        s.DrawMapChipRange(g, {cells.X, cells.Y}, chip->GetFloorHeight(), {cells.Width, cells.Height},
                           *R::Game::BlueRange());
    });
}

void hud::DrawTarget(const GameForm& s, Graphics& g, const Verdict& verdict) {
    // A runway being moved is left to DrawRunwayGhost, which draws its own outline.
    if (IsWatching(s) || s.replaceRunway_) return;
    if (IsPlacing(s) || (s.state_ == s.STATE_BUILD_RANGE && s.buildModel_))
        return DrawPieceRange(s, g, verdict.IsAllowed());
    const MapChip* chip = PointedChip(s);
    if (!chip) return;
    // In STATE_REPLACE this is reached only before something is picked up, as IsPlacing has caught
    // the rest above.
    if (IsIn(s, s.STATE_REPLACE, s.STATE_DESTRUCT))
        DrawTargetOutline(s, g, *chip, RangeIn(build::IsPermitted(verdict.refusal)));
    if (s.state_ == s.STATE_GUIDE_SPOT) DrawGuideSpot(s, g, *chip);
}

// The cells of a range that has been begun, and the facilities that would have to go.
void hud::DrawPending(const GameForm& s, Graphics& g, const Verdict& verdict) {
    constexpr int32_t kWholeCell = 4, kDoomed = 0;
    if (!s.IsBuildState()) return;
    // Demolishing has a range only once its start is set, while building over a range shows its
    // cells from the beginning.
    if (s.state_ == s.STATE_BUILD_RANGE || (s.state_ == s.STATE_DESTRUCT && s.buildRoadStart_))
        for (const MapChip* chip : s.GetBuildRange())
            DrawOnCell(g, *R::Game::Range(), kWholeCell, *chip, chip->GetFloorHeight());
    // What would be lost comes from the verdict, so these marks appear in every build state in
    // which it names something.
    for (const Ref<map::Building>& facility : verdict.lost)
        for (const map::VfMapChip* chip : facility->Mapchips())
            DrawOnCell(g, *R::Game::Destruct(), kDoomed, *chip, chip->GetFloorHeight());
    for (const MapChip* chip : verdict.floor)
        DrawOnCell(g, *R::Game::Destruct(), kDoomed, *chip, chip->GetFloorHeight());
}

}  // namespace tarnwick::form
