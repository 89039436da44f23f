// The world's cursor: where it is, how keys move it, whom it points at, and how it glides by itself.
#include "framework/map/Cursor.h"

#include "game/form/play/Play.h"
#include "game/form/play/build/Screen.h"
#include "game/surface/GameView.h"

namespace tarnwick::form {

using namespace play;

namespace {

// Moves the cursor in two ways: MoveCursor takes the player's input through the camera, and Glide
// carries the cursor to a person or a cell. BeginGlide stores the target, the starting point and a
// frame counter on the screen, and Glide reads them at each call, so a glide has to be started
// before it is run. The focus goes to whoever is under the cursor and lingers while focusWait_
// counts down in MoveCursor.
void BeginGlide(GameForm& screen, const Ref<Human>& agent, MapChip* chip) {
    const Point cursor = screen.world_->Cursor();
    screen.catchHuman_ = agent;
    screen.catchMapChip_ = chip;
    screen.catchFrame_ = 0;
    screen.catchStartCursorX_ = cursor.X;
    screen.catchStartCursorY_ = cursor.Y;
}

// A person's position is read anew at each call, so the goal moves along with him: at Y 200 and H
// 30 it is 200 - 10 - 30 = 160. With neither person nor cell the cursor stays where it began.
Point GlideTarget(const GameForm& screen) {
    constexpr float kChestHeight = 10;
    if (const Ref<Human>& agent = screen.catchHuman_)
        return Point(PointF(agent->Position.X, agent->Position.Y - kChestHeight - agent->Position.H));
    const MapChip* chip = screen.catchMapChip_;
    if (!chip) return {screen.catchStartCursorX_, screen.catchStartCursorY_};
    return {chip->X() + GameMap::STEP_X, chip->Y() + GameMap::STEP_Y};
}

// Gives the focus to whoever is under the cursor. False if nobody is.
bool FocusUnderCursor(GameForm& screen) {
    constexpr int32_t kLingers = 6;
    const Point cursor = screen.world_->Cursor();
    const Ref<Human> agent = screen.GetHuman(cursor.X, cursor.Y);
    if (!agent) return false;
    screen.focus_ = agent;
    screen.focusWait_ = kLingers;
    return true;
}

// When the cursor and somebody part, he stays in focus for a moment, unless the cursor now stands on
// something else that can be chosen.
void UpdateFocus(GameForm& screen) {
    if (FocusUnderCursor(screen) || !screen.focus_) return;
    const MapChip* chip = screen.GetCursorChip();
    // focusWait_ starts at 6 and falls by one in each MoveCursor before this test, so the wait
    // runs out in the sixth update after he was last found under the cursor.
    if (screen.focus_->IsDisposed() || screen.focusWait_ < 1 || (chip && chip->Check(ChipModel::FLAG_SELECT)))
        screen.focus_ = nullptr;
}

}  // namespace

// ---- Where it is

Point GameForm::GetCursorPoint() const {
    return world_->Cursor() + (touchBuildDrag_ ? buildDragOffset_ : Point());
}

MapChip* GameForm::GetCursorChip() const {
    // Callers have to expect null here. The next move of the cursor or the next grab clears the
    // flag.
    if (draft_->marksNothing) return nullptr;
    const Location cell = GetCursorLocation();
    return apdat_->map_().GetMapChipFromLocation(cell.Xi, cell.Yi);
}

Location GameForm::GetBuildRoadLastLocation() const {
    return lastCursorLocation_.IsEmpty() ? GetCursorLocation() : lastCursorLocation_;
}

MapChip* GameForm::GetBuildRoadLast() const {
    const Location cell = GetBuildRoadLastLocation();
    return apdat_->map_().GetMapChipFromLocation(cell.Xi, cell.Yi);
}

int32_t GameForm::GetGameWidth() const {
    return world_->Camera().ToWorld(view_->GetGameWidth() - VIEW_X);
}

int32_t GameForm::GetGameHeight() const {
    return world_->Camera().ToWorld(view_->GetGameHeight() - VIEW_Y);
}

// ---- Moved by the player

void play::MoveCursor(GameForm& screen) {
    constexpr int32_t kTopBar = 20, kBottomBar = 18;
    const Rect free(0, kTopBar, screen.view_->GetGameWidth(),
                    screen.view_->GetGameHeight() - kTopBar - kBottomBar);
    velto::framework::map::Cursor& cursor = *screen.apdat_->map_().Cursor();
    // Paired with EndMouse below under the same test, so nothing in between may change the state.
    if (screen.IsMainState()) cursor.BeginMouse();

    screen.moveCursor_ = screen.world_->Camera().MoveCursor(free, true);
    if (screen.focusWait_ > 0) screen.focusWait_--;
    if (screen.moveCursor_.IsMove()) {
        screen.draft_->marksNothing = false;
        screen.cursorHideWait_ = GameForm::CURSOR_HIDE_WAIT;
        screen.touchChoiceOn_ = false;
        screen.onTouchHuman_ = nullptr;
        screen.onTouchChip_ = nullptr;
        UpdateFocus(screen);
    } else {
        if (screen.cursorHideWait_ > 0) screen.cursorHideWait_--;
        const bool isInUse = screen.cursorHideWait_ > 0 || screen.focus_;
        // People can walk under a resting cursor, so the focus is renewed without a move too, but
        // only with keys, while the cursor is in use and nobody is followed.
        if (isInUse && !Followed(screen) && GameForm::IsKeyMode()) UpdateFocus(screen);
    }

    if (screen.IsMainState()) cursor.EndMouse();
}

// ---- Moving by itself

void play::Follow(GameForm& screen, const Ref<Human>& agent) {
    constexpr int32_t kCaptureFrames = 6;
    screen.world_->Camera().SetFollowTarget(agent, 1, kCaptureFrames, 0);
}

Ref<Human> play::Followed(const GameForm& screen) {
    return As<Human>(screen.world_->Camera().FollowTarget());
}

void GameForm::StartCatch(const Ref<Human>& agent) {
    BeginGlide(*this, agent, nullptr);
    focus_ = nullptr;
    // Null for anyone but a plane, so that an earlier plane isn't remembered.
    followPlane_ = agent->type_ == Human::TYPE_PLANE ? agent : nullptr;
    Follow(*this, agent);
}

void GameForm::StartCatch(MapChip& chip) {
    BeginGlide(*this, nullptr, &chip);
    focus_ = followPlane_ = nullptr;
    Follow(*this, nullptr);  // first, or the camera would go straight back to him
    ChangeState(STATE_CATCH);
}

// Unlike StartCatch this leaves state, focus and camera target alone; isBuildTrack_ stays set
// until Glide finishes.
void GameForm::StartCatch2(MapChip& chip) {
    BeginGlide(*this, nullptr, &chip);
    isBuildTrack_ = true;
}

void play::Glide(GameForm& screen, bool first) {
    constexpr int32_t kFrames = 5;
    const Point target = GlideTarget(screen);
    screen.world_->SetCursor(
        Graph::Easing(screen.catchStartCursorX_, target.X, kFrames, screen.catchFrame_, 0),
        Graph::Easing(screen.catchStartCursorY_, target.Y, kFrames, screen.catchFrame_, 0));
    screen.cursorHideWait_ = GameForm::CURSOR_HIDE_WAIT;
    // Only calls with first set advance the counter, so further calls don't shorten the glide. It
    // runs through frames 0 to 5: the sixth such call puts the cursor on the target, and the
    // counter, now 6, ends it.
    if (!first || ++screen.catchFrame_ <= kFrames) return;

    if (screen.state_ == GameForm::STATE_CATCH) screen.ChangeState(GameForm::STATE_MAIN);
    screen.isBuildTrack_ = false;
    screen.cursorHideWait_ = 0;
    FrameCell(screen);
}

}  // namespace tarnwick::form
