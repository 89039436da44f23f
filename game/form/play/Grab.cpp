// While something is being placed, a finger that comes down on it drags it, and a tap on it confirms.
// Anywhere else the finger scrolls, and a tap brings the cursor there.
#include "game/form/play/Play.h"
#include "game/form/play/build/Screen.h"

namespace tarnwick::form::play {
namespace {

// What is to be demolished, moved or visited is chosen by its picture, and a place for something new by the
// ground.
bool ChoosesPlace(const GameForm& screen) {
    return screen.IsBuildState() && (screen.buildModel_ || screen.buildArea_ || screen.buildRoadStart_);
}

Location Meant(const GameForm& screen, const Point& finger) {
    const MapChip* seen = ChoosesPlace(screen) ? nullptr : screen.GetTouchCell(finger.X, finger.Y);
    return seen ? Location(seen->Xi(), seen->Yi())
                : screen.apdat_->map_().GetCellLocation(PointF(finger), true);
}

// The cells that a finger can take hold of: those of what is being placed, or of what is marked.
Rect Held(const GameForm& screen, const Location& touched) {
    const GameMap& map = screen.apdat_->map_();
    if (screen.IsBuildState() && screen.buildArea_)
        return build::RunwayAt(screen, screen.GetCursorLocation()).Cells();
    const Location cell = screen.GetBuildRoadLastLocation();
    if (screen.buildModel_)
        return map::Footprint(cell.Xi, cell.Yi, screen.GetSize(*screen.buildModel_, screen.buildFrame_));

    const Rect marked(cell.Xi, cell.Yi, 1, 1);
    // A guest is shown one cell, and a range ends in one.
    if (!screen.IsBuildState() || screen.buildRoadStart_) return marked;
    if (const Ref<map::RunWay> runway = map.GetRunway(cell))
        return runway->Covers(touched) ? Rect(touched.Xi, touched.Yi, 1, 1) : marked;
    const Ref<Building> facility = map.GetBuildingFromLocation(cell.Xi, cell.Yi);
    return facility ? facility->GetFootprint() : marked;
}

// The cross, and the sign above what would be demolished, moved or visited, lie over all pictures.
bool IsOnMark(const GameForm& screen, const Rect& held, const Point& finger) {
    constexpr Rect kCross(-8, -8, 16, 16), kSign(-13, -43, 26, 26);
    const GameMap& map = screen.apdat_->map_();
    const Point middle =
        (map.GetCellCenter(held.X, held.Y) + map.GetCellCenter(held.Right() - 1, held.Bottom() - 1)) / 2;
    const Point fromCross = finger - screen.world_->Cursor(), fromMiddle = finger - middle;
    return kCross.Contains(fromCross.X, fromCross.Y) ||
           (!ChoosesPlace(screen) && kSign.Contains(fromMiddle.X, fromMiddle.Y));
}

}  // namespace

void GrabOrScroll(GameForm& screen, const Point& finger) {
    Camera& camera = screen.world_->Camera();
    const bool marksNothing = std::exchange(screen.draft_->marksNothing, false);
    const Location touched = Meant(screen, finger);
    const Rect held = Held(screen, touched);
    screen.touchBuildDrag_ = !screen.forceTouch_ && !marksNothing &&
                             (held.Contains(touched.Xi, touched.Yi) || IsOnMark(screen, held, finger));
    if (!screen.touchBuildDrag_) return camera.SetClickEnable(false);
    camera.SetSwipeEnable(false);
    screen.buildDragOffset_ =
        screen.apdat_->map_().GetCellCenter(held.Right() - 1, held.Bottom() - 1) - finger;
}

// A tap brings the cursor to the middle of the cell, so that the next one confirms it there, also at another
// zoom. Where the facility fits around the tap it means that place. On what is held it confirms, unless that
// isn't allowed there.
void GlideToTap(GameForm& screen, const Point& finger) {
    Camera& camera = screen.world_->Camera();
    const bool isChoosing = screen.IsBuildState() || screen.state_ == GameForm::STATE_GUIDE_SPOT;
    if (!isChoosing || screen.forceTouch_ || camera.HasDragged()) return;
    const GameMap& map = screen.apdat_->map_();
    const Location place = build::PlaceAround(screen, finger);
    if (screen.touchBuildDrag_ && (!place || build::IsPermitted(screen.draft_->verdict.refusal))) return;
    const Location goal = place ? place : Meant(screen, finger);
    if (!place && !map.CheckLot(goal.Xi, goal.Yi)) return;
    screen.touchBuildDrag_ = false;
    screen.buildDragOffset_ = {};
    camera.SetClickEnable(false);
    camera.GlideTo(map.GetCellCenter(goal));
}

// While the player dragged, the cursor was under his finger. Now it goes to the anchor of what he placed.
void LetGo(GameForm& screen) {
    if (screen.touchBuildDrag_) screen.world_->SetCursor(screen.world_->Cursor() + screen.buildDragOffset_);
    screen.touchBuildDrag_ = false;
    screen.buildDragOffset_ = {};
    screen.touchBuildDragEnd_ = screen.world_->Cursor();
}

}  // namespace tarnwick::form::play
