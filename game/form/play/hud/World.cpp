// What the play screen adds to the picture of the world, after its objects.
#include "game/form/play/hud/Hud.h"
#include "game/game/Human.h"
#include "game/surface/GamePad.h"
#include "game/ui/GUtil.h"

namespace tarnwick::form {
namespace {

using namespace hud;

// Both counters run from 0 to kBlinkRound - 1 and stand still outside the build states. They
// advance once per rendered picture, not per step of the game. In STATE_DESTRUCT,
// constructBlinkWait_ keeps its value too.
void CountBlinks(GameForm& s) {
    if (!s.IsBuildState()) return;
    s.buildTouchFrame_ = (s.buildTouchFrame_ + 1) % kBlinkRound;
    if (s.state_ != s.STATE_DESTRUCT) s.constructBlinkWait_ = (s.constructBlinkWait_ + 1) % kBlinkRound;
}

// Shown while the player places a garden, or chooses what a guest is shown.
void DrawQualities(const GameForm& s, Graphics& g) {
    // buildModel_ is read only once IsPlacing holds, so the order of these two tests matters.
    const bool placesGarden = IsPlacing(s) && s.buildModel_->Check(ChipModel::FLAG_GARDEN);
    if (!placesGarden && s.state_ != s.STATE_GUIDE_SPOT) return;
    const GameMap& airport = s.apdat_->map_();
    for (const Ref<map::Building>& facility : airport.GetBuildings()) {
        const MapChip& anchor = airport.GetMapchip(facility->xi_, facility->yi_);
        if (!facility->Check(ChipModel::FLAG_VISIT) || RunwayOn(anchor)) continue;
        const Point middle = facility->GetCenter();
        g.SetDepth(anchor.GetDepth(DepthLayer::Top) + 50);
        // The floor's height lifts the number along with the building: on a floor 10 high it is
        // drawn 33.5 above the centre.
        ui::GUtil::DrawNumQuality(g, facility->GetTotalQuality(), middle.X,
                                  middle.Y - 24 - anchor.GetFloorHeight() + 0.5f, kAround, 1);
    }
}

// Later tests override earlier ones. With a touch, a camera that has moved ends the frame for
// good. In key mode cursorHideWait_ alone decides, so a wait of 5 shows the frame even after the
// camera has moved. A camera that follows somebody hides it in both cases.
void ExpireSelection(GameForm& s) {
    auto& camera = s.world_->Camera();
    if (camera.Position() != s.selectTouchCamera_) s.drawSelectFrame_ = false;
    if (s.pad_->IsKeyMode()) s.drawSelectFrame_ = s.cursorHideWait_ > 0;
    if (camera.FollowTarget()) s.drawSelectFrame_ = false;
    if (s.onTouchHuman_ && (s.onTouchHuman_->IsDisposed() || !s.onTouchHuman_->Visible()))
        s.onTouchHuman_ = nullptr;
}

void DrawLandGrowing(const GameForm& s, Graphics& g) {
    constexpr int32_t kAfterGlide = 12;
    // Negative until catchFrame_ reaches 12. If the animation were 20 frames long, it would be
    // drawn while catchFrame_ is 12 to 31.
    const int32_t frame = s.catchFrame_ - kAfterGlide;
    if (s.state_ != s.STATE_EXTENTION || frame < 0 || frame >= R::Game::LotExpandRun()->Length()) return;
    const GameMap& airport = s.apdat_->map_();
    const Rect& strip = s.extentionRange_;
    const Point middle = airport.GetCellCenter(strip.X + strip.Width / 2, strip.Y + strip.Height / 2);
    g.SetDepth(airport.GetDepthPosition(middle.X, middle.Y, 0));
    R::Game::LotExpandRun()->Draw(g, middle.X, middle.Y, frame, -1);
}

// Everything that the player builds must lie within this border.
void DrawBorderOfLand(const GameForm& s, Graphics& g) {
    if (!s.IsBuildState() || s.state_ == s.STATE_DESTRUCT) return;
    const Rect land = s.apdat_->map_().Lot().Range();
    s.DrawMapChipRange(g, {land.X, land.Y}, 0, {land.Width, land.Height}, *R::Game::GreenRange());
}

void DrawCursor(const GameForm& s, Graphics& g, const Verdict& verdict) {
    constexpr int32_t kPointer = 0, kRefusal = 1;
    const bool isMovedByKeys =
        s.IsMainState() && s.pad_->IsKeyMode() && s.cursorHideWait_ > 0 && !s.world_->Camera().FollowTarget();
    if (!isMovedByKeys && !s.IsBuildState()) return;
    const MapChip* chip = s.GetCursorChip();
    // The cursor may lie where there is no chip. The depth then comes from the bare location, so
    // the pointer can still be drawn.
    const float ground = chip ? chip->GetDepth(DepthLayer::Normal)
                              : s.apdat_->map_().GetDepthLocation(s.GetCursorLocation(), DepthLayer::Normal);
    const Point at = s.GetCursorPoint();
    g.SetDepth(ground + 1000);
    // The refusal mark lies one depth below the pointer, which stays visible on top of it. Moving
    // the cursor by keys never shows the mark.
    if (!isMovedByKeys && !build::IsPermitted(verdict.refusal))
        map::DrawAt(g, *R::Com::Cursor(), at, kRefusal);
    g.SetDepth(ground + 1001);
    map::DrawAt(g, *R::Com::Cursor(), at, kPointer);
}

void DrawApronMarks(const GameMap& airport, Graphics& g) {
    const auto& marks = airport.debugApronMap_;
    for (const auto [x, y] : map::CellsOf({0, 0, marks.Width(), marks.Height()})) {
        if (!marks[y][x]) continue;
        // One STEP_Y above the cell's centre. The square of 3 by 3 pixels is centred on that
        // point.
        const Point corner = airport.GetCellCenter(x, y) - Point(0, GameMap::STEP_Y);
        g.SetDepth(airport.GetDepthPosition(corner) + 10);
        g.FillRect(corner.X - 1, corner.Y - 1, 3, 3, Graphics::RED);
    }
}

}  // namespace

// While a finger drags something, the cell is the one whose ground lies under the cursor. Otherwise it may
// also be a raised cell that hides that ground.
map::Location GameForm::GetCursorLocation() const {
    // The end of a drag still counts as dragging until the cursor leaves the place where it ended,
    // so letting go doesn't make the cell jump to a raised one.
    const bool isDragged = touchBuildDrag_ || (touchBuildDragEnd_ && touchBuildDragEnd_ == world_->Cursor());
    return apdat_->map_().GetCellLocation(GetCursorPoint(), !isDragged);
}

// ExpireSelection comes before DrawSelection, which thus finds the frame and the touched person
// already settled for this picture. draft_ is read in every state, not only while building, so it
// must exist whenever this runs.
bool GameForm::OnDynamicRender(Graphics& g) {
    CountBlinks(*this);
    DrawQualities(*this, g);
    ExpireSelection(*this);
    DrawSelection(*this, g);
    DrawBorderOfLand(*this, g);
    const Verdict& verdict = draft_->verdict;
    DrawTarget(*this, g, verdict);
    if (IsPlacing(*this)) {
        DrawPlacingAids(*this, g);
        DrawGhost(*this, g, verdict);
    }
    DrawRunwayGhost(*this, g, verdict);
    DrawPending(*this, g, verdict);
    DrawLandGrowing(*this, g);
    DrawCursor(*this, g, verdict);
    DrawDragArrows(*this, g);
    DrawApronMarks(apdat_->map_(), g);
    return true;
}

}  // namespace tarnwick::form
