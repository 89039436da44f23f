// What is about to be built, as it would stand there, and all that helps to find its place.
#include "framework/map/Cursor.h"
#include "framework/map/data/ChipStructure.h"
#include "game/data/facilities/CombinationData.h"
#include "game/form/play/hud/Hud.h"
#include "game/map/PlaneSearch.h"
#include "game/map/RunwayTemplate.h"
#include "game/ui/Fukidashi.h"

namespace tarnwick::form {

using namespace hud;

namespace {

using data::CombinationData;
using map::Dir;
using velto::framework::map::RouteKind;

// The arrows point inwards from each cell through which the facility can be entered. They are red where
// nobody will get to it.
void DrawEntranceArrows(const GameForm& s, Graphics& g) {
    constexpr int32_t kShutRed = Graphics::GetColorOfRGB(225, 30, 40, 210);
    const ChipModel& model = *s.buildModel_;
    const auto* plan = model.Core()->GetFrameSet(s.buildFrame_);
    // Roads, and frames without a frame set, get no arrows; plan is read without a further test
    // below.
    if (!plan || model.Check(ChipModel::FLAG_ROAD)) return;
    const Location at = s.GetCursorLocation();
    const build::Placing placing = build::PlacingAt(s, *s.GetBuildModel(), at);
    const Rect cells = map::Footprint(at.Xi, at.Yi, model.GetSize(s.buildFrame_));
    const auto draw = [&](int32_t x, int32_t y, int32_t dir) {
        // The route table has a border of one cell around the facility, hence the added 1. For a
        // width of 2, x runs from -1 to 2 and the index from 0 to 3. The direction is that of
        // somebody stepping inwards from the border cell.
        const RouteKind way = plan->Route[y + 1][x + 1][dir];
        const MapChip* chip = s.apdat_->map_().GetMapChipFromLocation(cells.X + x, cells.Y + y);
        // Cells beyond the map have no chip, and Stop and None mean that nobody gets in from
        // there.
        if (!chip || way == RouteKind::Stop || way == RouteKind::None) return;
        g.SetDepth(chip->GetDepth(DepthLayer::Top) + 1);
        // The tint is bound to this one call of draw, so a red arrow does not colour the next.
        const auto red = pushed::BlendMode(g, Graphics::BLEND_COLOR, kShutRed,
                                           build::IsShutTowards(placing, {chip->Xi(), chip->Yi()}));
        R::Com::DirArrow()->DrawAnchor(g, chip->GetCenter().X, chip->GetCenter().Y, dir, kCentred);
    };
    // Walks the ring of cells around the footprint without its corners, from which no straight
    // step leads inside. A facility of 2 by 1 cells has six such neighbours.
    for (int32_t y = 0; y < cells.Height; y++) {
        draw(-1, y, Dir::RIGHT);
        draw(cells.Width, y, Dir::LEFT);
    }
    for (int32_t x = 0; x < cells.Width; x++) {
        draw(x, -1, Dir::DOWN);
        draw(x, cells.Height, Dir::UP);
    }
}

void DrawAprons(const GameForm& s, Graphics& g) {
    // Existing aprons matter only while another apron, or something that holds aircraft, is being
    // placed.
    if (s.buildModel_->id_ != ChipModel::ID_APRON && !map::HoldsAircraft(s.buildModel_->id_)) return;
    const auto nearer = map::Nearer(g, 1);
    for (const Ref<map::Building>& apron : s.apdat_->map_().GetModelList(ChipModel::ID_APRON))
        s.DrawMapChipRange(g, apron->xi_, apron->yi_, ChipModel::Get(ChipModel::ID_APRON), apron->Frame(),
                           *R::Game::GreenRange());
}

// Marks the cell, with a line on each side where the area ends.
void DrawSuggestedCell(const GameForm& s, Graphics& g, int32_t x, int32_t y) {
    // Indexed by direction, so its order must match Dir and it needs an entry for every value
    // below Dir::END.
    constexpr int32_t kLineTowards[] = {1, 2, 3, 0};  // up, right, down, left
    const MapChip& chip = s.apdat_->map_().GetMapchip(x, y);
    const float depth = chip.GetDepth(DepthLayer::Top);
    R::Game::BuildEnable()->Render(g, chip.X(), chip.Y(), depth, 0);
    for (int32_t dir = 0; dir < Dir::END; dir++) {
        const Location next = Location(x, y) + Dir::GetCellOffset(dir);
        // The edge of the grid counts as the end of the area, and Contains must come first because
        // it guards the lookup. Two suggested cells side by side get three lines each and none
        // between them.
        if (!s.buildGrid_.Contains(next.Xi, next.Yi) || !s.buildGrid_[next.Yi][next.Xi])
            R::Game::BlueRange()->Render(g, chip.X(), chip.Y(), depth + 1, kLineTowards[dir]);
    }
}

// For a model that fits only in a few places, these are shown.
void DrawBuildGrid(const GameForm& s, Graphics& g) {
    if (!s.buildModel_->Check(ChipModel::FLAG_BUILD_GRID)) return;
    const auto draw = [&](const auto& drawAt) {
        for (const auto [x, y] : map::CellsOf({0, 0, s.buildGrid_.Width(), s.buildGrid_.Height()}))
            if (s.buildGrid_[y][x]) drawAt(x, y);
    };
    // Here a suggested cell stands for a square of 2 by 2 cells of which it is the last: (5, 7)
    // outlines columns 4 to 5 and rows 6 to 7.
    if (map::HoldsAircraft(s.buildModel_->id_))
        return draw([&](int32_t x, int32_t y) {
            s.DrawMapChipRange(g, {x - 1, y - 1}, 0, {2, 2}, *R::Game::BlueRange());
        });
    // Places in a wall are often hidden by what stands beside it, so they also shine through.
    Tinted(g, [&] { draw([&](int32_t x, int32_t y) { DrawSuggestedCell(s, g, x, y); }); });
}

// A combination that the player knows, if possible a good one; null without any.
const CombinationData* CombinationWith(const ChipModel& model, int32_t partner) {
    const CombinationData* found = nullptr;
    // The first entry of a row is the number of the combination, and the rest are the models that
    // take part. A row must therefore have at least one entry.
    for (const Array<int32_t>& row : model.combinations2_) {
        const CombinationData& combination = CombinationData::Get(row[0]);
        // Combinations still to be discovered are passed over, so the bubbles do not give them
        // away.
        if (combination.state_ == CombinationData::STATE_UNFINDED) continue;
        if (std::find(row.begin() + 1, row.end(), partner) == row.end()) continue;
        // A good one ends the search at once. A bad one is only remembered, so a good one in a
        // later row still wins; if there is none, the last bad one is returned.
        if (combination.IsGood()) return &combination;
        found = &combination;
    }
    return found;
}

}  // namespace

// Shows a heart, up or down, over whatever near the anchor would combine with the model. A model
// without combinations returns early, before any cell is searched.
void GameForm::RenderBuildAffinity(Graphics& g, const Location& anchor, const ChipModel& model,
                                   int32_t frame) const {
    constexpr int32_t kReach = 2, kHeight = 30;
    if (model.combinations2_.IsNull() || model.combinations2_.Length() == 0) return;
    const GameMap& airport = apdat_->map_();
    const Rect around = map::Grown(map::Footprint(anchor.Xi, anchor.Yi, model.GetSize(frame)), kReach);
    // A facility of one cell at (10, 10) looks at columns and rows 8 to 12. The overlap with the
    // map's bounds keeps GetMapchip within the map when the facility stands near the edge.
    for (const auto [x, y] : map::CellsOf(map::Overlap(around, airport.Bounds()))) {
        const MapChip& chip = airport.GetMapchip(x, y);
        const CombinationData* combination = CombinationWith(model, chip.ModelId());
        if (!combination) continue;
        // A facility of several cells is met once for each cell in reach. Using its centre puts
        // all those bubbles on the same spot instead of scattering them.
        const Point at = chip.Building() ? chip.Building()->GetCenter() : chip.GetCenter();
        ui::Fukidashi::Show(g, at.X, at.Y, kHeight,
                            combination->IsGood() ? ui::Fukidashi::HEART_UP : ui::Fukidashi::HEART_DOWN, 0);
    }
}

// Needs a model at the cursor: the helpers dereference buildModel_ without testing it.
void hud::DrawPlacingAids(const GameForm& s, Graphics& g) {
    DrawEntranceArrows(s, g);
    DrawAprons(s, g);
    DrawBuildGrid(s, g);
    s.RenderBuildAffinity(g, s.GetCursorLocation(), *s.GetBuildModel(), s.buildFrame_);
}

void hud::DrawGhost(const GameForm& s, Graphics& g, const Verdict& verdict) {
    if (!ShowsGhost(s)) return;
    const GameMap& airport = s.apdat_->map_();
    const ChipModel& model = *s.GetBuildModel();
    const Location cell = s.GetCursorLocation();
    const Point at = airport.GetCellPosition(cell);
    const MapChip* chip = s.GetCursorChip();
    // Beyond the map there is no chip, and the ghost is then drawn at height 0.
    int32_t height = chip ? chip->GetFloorHeight() : 0;

    // Lives until the end of the function, so the sample ground is tinted along with the model.
    const auto red = pushed::BlendMode(g, Graphics::BLEND_COLOR, Graphics::GetColorOfRGB(255, 0, 0, 128),
                                       !verdict.IsAllowed());
    const auto nearer = map::Nearer(g, 50);
    if (model.sampleGround_ != -1) {
        const ChipModel& ground = ChipModel::Get(model.sampleGround_);
        const int32_t frame = ground.Core()->GetFrame();
        ground.Render(g, at.X, at.Y, height, frame, airport, true);
        // The model stands on the sample ground, so the ground must be drawn first and its height
        // added: a floor at 10 and a ground 4 high put the model at 14.
        height += ground.Core()->GetFrameSet(frame)->Height[0][0];
    }
    model.Render(g, at.X, at.Y, height, s.buildFrame_, airport, true);
}

// Shows the runway's own picture and its outline in turn.
void hud::DrawRunwayGhost(const GameForm& s, Graphics& g, const Verdict& verdict) {
    const bool laysRunway =
        s.state_ == s.STATE_BUILD_AREA || (s.state_ == s.STATE_REPLACE && s.replaceRunway_);
    // Null stands both for a state that lays no runway and for a cursor off the map, so one test
    // covers the two.
    const MapChip* end = laysRunway ? s.GetCursorChip() : nullptr;
    if (!end) return;
    const GameMap& airport = end->Map();
    const map::RunwayTemplate& pattern = *map::At(s.apdat_->runwayTemplate_, s.buildFrame_);
    const Size size(pattern.Width(), pattern.Height());
    const Rect cells = map::Footprint(end->Xi(), end->Yi(), size);
    // In the half of the round in which DrawGhost would show nothing, the outline takes the
    // picture's place. It alone tells by its colour whether the runway is allowed, since the
    // picture is not tinted.
    if (!ShowsGhost(s)) {
        Seb& range = RangeIn(verdict.IsAllowed());
        return Tinted(
            g,
            [&] {
                s.DrawMapChipRange(g, {cells.X, cells.Y}, end->GetGroundHeight(), size, range);
            },
            0);
    }
    for (const auto [x, y] : map::CellsOf(cells)) {
        // Map cells are turned back into places in the template: with cells.X at 10, column 12
        // reads the template's column 2. Places without a model are gaps and are skipped.
        const auto& piece = pattern.chips_[0][y - cells.Y][x - cells.X];
        const ChipModel* model = piece.Model();
        if (!model) continue;
        const Point at = airport.GetCellPosition(x, y);
        // The lowest pieces get the smaller offset, so that the others of the same cell lie in
        // front of them.
        g.SetDepth(airport.GetDepthLocation(x, y, DepthLayer::Normal) +
                   (model->Check(ChipModel::FLAG_LOWEST) ? 50 : 100));
        model->Draw(g, at.X, at.Y, 0, piece.Frame(), airport, 0, nullptr);
    }
}

// Arrows beside each edge of what a finger has taken hold of show for a moment that it can be dragged.
void hud::DrawDragArrows(GameForm& s, Graphics& g) {
    constexpr int32_t kShown = 20, kFading = 20;
    if (!IsDragging(s)) return;
    // The count goes up with each draw during a drag. The arrows are opaque up to 20, about half
    // faded at 30 and gone at 40.
    const int32_t opacity = Graph::Easing(255, 0, kFading, ++s.touchBuildDragFrame_ - kShown, 0);
    const MapChip* chip = s.GetCursorChip();
    if (opacity < 1 || !chip) return;

    const GameMap& airport = chip->Map();
    // Without a model in hand the arrows surround the single cell at the cursor.
    const Size size = s.buildModel_ ? s.GetSize(*s.buildModel_, s.buildFrame_) : Size(1, 1);
    const Rect cells = map::Footprint(chip->Xi(), chip->Yi(), size);
    const auto top = [&](int32_t x, int32_t y) {
        return airport.GetCellPosition(x, y) + Point(GameMap::STEP_X, 0);
    };
    // The corners run clockwise on the screen from the top one. Right and Bottom lie one past the
    // last cell, so the top of the cell there is the outer corner of the footprint.
    const std::array corners{top(cells.X, cells.Y), top(cells.Right(), cells.Y),
                             top(cells.Right(), cells.Bottom()), top(cells.X, cells.Bottom())};
    // One offset for each edge, in the order of the corners: edge 0 leads from the top to the
    // right corner, and its arrow is pushed up and to the right.
    constexpr Point kOutwards[] = {{30, -15}, {30, 15}, {-30, 15}, {-30, -15}};
    const auto fading = pushed::Opacity(g, opacity);
    g.SetDepth(chip->GetDepth(DepthLayer::Normal) + 100);
    for (int32_t edge = 0; edge < 4; edge++) {
        // The remainder joins the last corner to the first. An edge from (0, 0) to (40, 20) has
        // its middle at (20, 10), and edge 0 then puts the arrow at (50, -5).
        const Point from = corners[edge], to = corners[(edge + 1) % 4];
        map::DrawAt(g, *R::Game::TouchArrow(), from + (to - from) / 2 + kOutwards[edge], edge);
    }
}

}  // namespace tarnwick::form
