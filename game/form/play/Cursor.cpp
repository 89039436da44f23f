// The world's cursor: where it is, how keys move it, whom it points at, and how it glides by itself.
#include "framework/map/Cursor.h"

#include "base/java/lang/JSystem.h"
#include "game/form/play/Play.h"
#include "game/surface/GameView.h"

namespace tarnwick::form {

using namespace play;

namespace {

void BeginGlide(GameForm& screen, const Ref<Human>& agent, MapChip* chip) {
    const Point cursor = screen.world_->Cursor();
    screen.catchHuman_ = agent;
    screen.catchMapChip_ = chip;
    screen.catchFrame_ = 0;
    screen.catchStartCursorX_ = cursor.X;
    screen.catchStartCursorY_ = cursor.Y;
}

Point GlideTarget(const GameForm& screen) {
    constexpr float kChestHeight = 10;
    if (const Ref<Human>& agent = screen.catchHuman_)
        return Point(PointF(agent->Position.X, agent->Position.Y - kChestHeight - agent->Position.H));
    const MapChip* chip = screen.catchMapChip_;
    if (!chip) return {screen.catchStartCursorX_, screen.catchStartCursorY_};
    return {chip->X() + GameMap::STEP_X, chip->Y() + GameMap::STEP_Y};
}

// Whether there is anybody.
bool FocusUnderCursor(GameForm& screen) {
    constexpr int32_t kLingers = 6;
    const Point cursor = screen.world_->Cursor();
    const Ref<Human> agent = screen.GetHuman(cursor.X, cursor.Y);
    if (!agent) return false;
    screen.focus_ = agent;
    screen.focusWait_ = kLingers;
    return true;
}

// The focus stays a moment with whom the cursor has just left, unless there is something else to choose.
void FocusAfterMove(GameForm& screen) {
    screen.touchChoiceOn_ = false;
    screen.onTouchHuman_ = nullptr;
    screen.onTouchChip_ = nullptr;
    if (FocusUnderCursor(screen) || !screen.focus_) return;
    const MapChip* chip = screen.GetCursorChip();
    if (screen.focus_->IsDisposed() || screen.focusWait_ < 1 || (chip && chip->Check(ChipModel::FLAG_SELECT)))
        screen.focus_ = nullptr;
}

// ---- Cell by cell

bool ChoosesCell(const GameForm& screen) {
    return screen.IsBuildState() || screen.state_ == GameForm::STATE_GUIDE_SPOT;
}

// Along the axes of the map, or there would be cells that no key leads to: the neighbour that lies clockwise
// of the arrow. Two arrows together mean the one between them, as they do while they are held.
Location NextCell(const GameForm::ArrowPress& press) {
    using map::Dir;
    const bool right = press.keys & Canvas::KEY_RIGHT, left = press.keys & Canvas::KEY_LEFT;
    const int32_t dir = press.keys & Canvas::KEY_UP     ? (left ? Dir::LEFT : Dir::UP)
                        : press.keys & Canvas::KEY_DOWN ? (right ? Dir::RIGHT : Dir::DOWN)
                                                        : (right ? Dir::RIGHT : Dir::LEFT);
    return press.from + Dir::GetCellOffset(dir);
}

// Of a cell behind a raised one, only the upper part can be pointed at.
void PointAt(GameForm& screen, const Location& cell) {
    const Point middle = screen.apdat_->map_().GetCellCenter(cell);
    for (int32_t up = 0; up < GameMap::STEP_Y; up++) {
        screen.world_->SetCursor(middle.X, middle.Y - up);
        if (screen.GetCursorLocation() == cell) return;
    }
}

// The cursor glides over the screen while an arrow is held, and in a moment that takes it nowhere. So a tap
// brings it to the next cell, however far it got in a slow frame, and so does any press that would end where
// it has begun.
void Complete(GameForm& screen, GameForm::ArrowPress& press) {
    constexpr int64_t kTap = 150;  // milliseconds, for which the cursor is slow
    const bool isTap = press.lastHeld - press.begun <= kTap;
    if (std::exchange(press.isDone, true) || (!isTap && screen.GetCursorLocation() != press.from)) return;
    const Location cell = NextCell(press);
    const GameMap& map = screen.apdat_->map_();
    if (!map.CheckDataRange(cell.Xi, cell.Yi)) return;
    PointAt(screen, cell);
}

// Two arrows that go down together mean one cell. On a quick way around a corner the second goes down while
// the first is still held: they mean one each.
bool IsNextTap(const GameForm::ArrowPress& press, int64_t now) {
    constexpr int64_t kTogether = 75;  // milliseconds
    return press.keys != 0 && now - press.begun > kTogether;
}

void StepToCell(GameForm& screen, Location cell) {
    Canvas& keys = Canvas::GetInstance();
    int32_t held = 0, pressed = 0;
    for (const int32_t key : {Canvas::KEY_UP, Canvas::KEY_RIGHT, Canvas::KEY_DOWN, Canvas::KEY_LEFT}) {
        if (keys.CheckKeyState(key)) held |= key;
        if (keys.GetKeyPulse(key)) pressed |= key;
    }
    const int64_t now = java::lang::JSystem::CurrentTimeMillis();
    GameForm::ArrowPress& press = screen.arrowPress_;
    if (press.keys != 0 && ((press.keys & held) == 0 || (pressed != 0 && IsNextTap(press, now)))) {
        Complete(screen, press);
        press = {};
        cell = screen.GetCursorLocation();
    }
    if (press.keys == 0) {  // what was pressed for a window means no cell
        if (pressed != 0) press = {.keys = pressed, .from = cell, .begun = now, .lastHeld = now};
        return;
    }
    press.keys |= pressed;
    press.lastHeld = now;
    // Also meant for the cell to which the arrow is to lead.
    if (keys.GetKeyPulse(Canvas::KEY_SELECT)) Complete(screen, press);
}

}  // namespace

// ---- Where it is

Point GameForm::GetCursorPoint() const {
    return world_->Cursor() + replaceOffset_ + (touchBuildDrag_ ? buildDragOffset_ : Point());
}

MapChip* GameForm::GetCursorChip() const {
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

// ---- Choosing where it is

void GameForm::SpeakOver(int32_t event, const String& text) {
    isSpokenOver_ = true;
    AppData::ExecEvent(event, text);
}

bool GameForm::IsPlaceChosen() const {
    constexpr int32_t kTwoSeconds = 40;  // frames, after which he knows where the cursor is
    return (!isSpokenOver_ || frame_ > kTwoSeconds) && Pulses(Canvas::KEY_SELECT);
}

// ---- Moved by the player

void play::MoveCursor(GameForm& screen) {
    constexpr int32_t kTopBar = 20, kBottomBar = 18;
    const Rect free(0, kTopBar, screen.view_->GetGameWidth(),
                    screen.view_->GetGameHeight() - kTopBar - kBottomBar);
    velto::framework::map::Cursor& cursor = *screen.apdat_->map_().Cursor();
    if (screen.IsMainState()) cursor.BeginMouse();

    const Point before = screen.world_->Cursor();
    const Location cell = ChoosesCell(screen) ? screen.GetCursorLocation() : Location::Null;
    screen.moveCursor_ = screen.world_->Camera().MoveCursor(free, true);
    if (cell) {
        StepToCell(screen, cell);
    } else {
        screen.arrowPress_ = {};
    }
    if (screen.world_->Cursor() != before) screen.isSpokenOver_ = false;
    if (screen.focusWait_ > 0) screen.focusWait_--;
    if (screen.moveCursor_.IsMove()) {
        screen.cursorHideWait_ = GameForm::CURSOR_HIDE_WAIT;
        FocusAfterMove(screen);
    } else {
        if (screen.cursorHideWait_ > 0) screen.cursorHideWait_--;
        if (screen.cursorHideWait_ > 0 && !Followed(screen) && GameForm::IsKeyMode())
            FocusUnderCursor(screen);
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
    followPlane_ = agent->type_ == Human::TYPE_PLANE ? agent : nullptr;
    Follow(*this, agent);
}

void GameForm::StartCatch(MapChip& chip) {
    BeginGlide(*this, nullptr, &chip);
    focus_ = followPlane_ = nullptr;
    Follow(*this, nullptr);  // or the camera would go straight back
    ChangeState(STATE_CATCH);
}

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
    if (!first || ++screen.catchFrame_ <= kFrames) return;

    if (screen.state_ == GameForm::STATE_CATCH) screen.ChangeState(GameForm::STATE_MAIN);
    screen.isBuildTrack_ = false;
    screen.cursorHideWait_ = 0;
    FrameCell(screen);
}

}  // namespace tarnwick::form
