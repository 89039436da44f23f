// While something is being placed, a finger that comes down on it drags it, and a tap on it confirms.
// Anywhere else the finger scrolls, and a tap brings the cursor there.
#include "game/form/play/Play.h"
#include "game/form/play/build/Screen.h"
#include "game/map/RunwayTemplate.h"

namespace tarnwick::form::play {
namespace {

// The cells that a finger can take hold of: those of what is being placed or picked up at the cursor.
Rect Held(const GameForm& screen, const Point& finger) {
    const GameMap& map = screen.apdat_->map_();
    const bool moves = screen.state_ == GameForm::STATE_REPLACE;
    if (screen.state_ == GameForm::STATE_BUILD_AREA || (moves && screen.replaceRunway_)) {
        const Location cell = screen.GetCursorLocation();
        const map::RunwayTemplate& runway = *map::At(screen.apdat_->runwayTemplate_, screen.buildFrame_);
        return map::Footprint(cell.Xi, cell.Yi, {runway.Width(), runway.Height()});
    }
    const Location cell = screen.GetBuildRoadLastLocation();
    if (screen.buildModel_)
        return map::Footprint(cell.Xi, cell.Yi, screen.GetSize(*screen.buildModel_, screen.buildFrame_));

    // A facility or runway that is about to be picked up can be taken by any of its cells.
    if (const MapChip* chip = moves ? screen.GetBuildRoadLast() : nullptr) {
        const Ref<map::RunWay>& runway = map.runwayMap_[cell.Yi][cell.Xi];
        const MapChip* touched = map.GetCell(PointF(finger), true);
        if (runway && touched && map.runwayMap_[touched->Yi()][touched->Xi()] == runway)
            return {touched->Xi(), touched->Yi(), 1, 1};
        if (chip->Building()) return chip->Building()->GetFootprint();
    }
    return {cell.Xi, cell.Yi, 1, 1};
}

}  // namespace

void GrabOrScroll(GameForm& screen, const Point& finger) {
    const GameMap& map = screen.apdat_->map_();
    Camera& camera = screen.world_->Camera();
    screen.touchBuildDrag_ = false;
    const Point at = finger + screen.replaceOffset_;
    const Rect held = Held(screen, at);
    const PointF point(at);

    if (!screen.forceTouch_ &&
        map.CheckCellTouch(held.X, held.Y, held.Width, held.Height, point.X, point.Y)) {
        camera.SetSwipeEnable(false);
        screen.touchBuildDrag_ = true;
        screen.buildDragOffset_ = map.GetCellCenter(held.Right() - 1, held.Bottom() - 1) - at;
    } else {
        const MapChip* chip = map.GetCell(PointF(finger), true);
        camera.SetClickEnable(false);
        camera.SetMoveToTouchEnable(!screen.forceTouch_ && chip && map.CheckLot(chip->Xi(), chip->Yi()));
    }
}

// A tap within one of the frames that show where the facility fits means that place, unless it confirms a
// place that is already good.
void GlideToTap(GameForm& screen, const Point& finger) {
    constexpr int32_t kFrames = 6;
    if (!screen.IsBuildState() || screen.forceTouch_) return;
    const GameMap& map = screen.apdat_->map_();
    const Point at = finger + screen.replaceOffset_;
    const Location touched = map.GetCellLocation(PointF(at), true), place = build::PlaceAround(screen, at);
    const bool isOnHeld = Held(screen, at).Contains(touched.Xi, touched.Yi);
    if (!place || (isOnHeld && build::IsPermitted(screen.draft_->verdict.refusal))) return;
    const Point middle = map.GetCellCenter(place);
    Camera& camera = screen.world_->Camera();
    screen.touchBuildDrag_ = false;
    screen.buildDragOffset_ = {};
    camera.SetClickEnable(false);
    camera.SetMoveToTouchEnable(false);
    camera.SetTrackPoint(middle.X, middle.Y, kFrames, 0);
}

// While the player dragged, the cursor was under his finger. Now it goes to the anchor of what he placed.
void LetGo(GameForm& screen) {
    if (screen.touchBuildDrag_) screen.world_->SetCursor(screen.world_->Cursor() + screen.buildDragOffset_);
    screen.touchBuildDrag_ = false;
    screen.buildDragOffset_ = {};
    screen.touchBuildDragEnd_ = screen.world_->Cursor();
}

}  // namespace tarnwick::form::play
