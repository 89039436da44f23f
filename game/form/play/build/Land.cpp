// New land: the view glides to a strip of wilderness beside the airport, which is cleared before the player's
// eyes. Meanwhile the screen lies over whatever windows were open, since only the top form is updated.
#include "base/teskel/graph/Graph.h"
#include "framework/form/FormManager.h"
#include "game/R.h"
#include "game/data/story/EventData.h"
#include "game/data/story/QuestData.h"
#include "game/form/play/Play.h"
#include "game/form/play/build/Screen.h"

namespace tarnwick::form {

using namespace build;
using data::EventData;
using data::QuestData;

namespace {

constexpr int32_t kGlideFrames = 8, kClearedAt = 20, kOverAt = 40;

// The next strip lies on the side where a larger part of the land for sale is left, and isn't wider than
// that.
Rect NextStrip(int32_t lines) {
    const Rect lot = Airport().Lot().Range();
    const Size left = Airport().GetLandSpace(), first = Airport().initialLandSpace_;
    const auto percent = [](int32_t part, int32_t all) { return part * 100 / std::max(all, 1); };
    const bool isOnTop =
        lot.X == 0 || (lot.Y > 0 && percent(left.Width, first.Width) < percent(left.Height, first.Height));
    const int32_t width = std::clamp(lines, 0, isOnTop ? lot.Y : lot.X);
    return isOnTop ? Rect(lot.X, lot.Y - width, lot.Width, width)
                   : Rect(lot.X - width, lot.Y, width, lot.Height);
}

void Glide(GameForm& screen, int32_t frame) {
    using velto::teskel::graph::Graph;
    const Point middle = screen.extentionRange_.Center();
    const Point to = Airport().GetMapchip(middle.X, middle.Y).GetCenter();
    screen.world_->SetCursor(Graph::Easing(screen.catchStartCursorX_, to.X, kGlideFrames, frame, 0),
                             Graph::Easing(screen.catchStartCursorY_, to.Y, kGlideFrames, frame, 0));
    screen.cursorHideWait_ = GameForm::CURSOR_HIDE_WAIT;
}

}  // namespace

// The last cells before the corner of the map are never sold.
bool GameForm::CanExtendLand() const {
    constexpr int32_t kLeast = 2;
    const Rect lot = Airport().Lot().Range();
    return (lot.X > kLeast || lot.Y > kLeast) && velto::framework::map::HasCells(NextStrip(1));
}

void GameForm::ExtentionMode(int32_t lines) {
    if (lines < 1 || !CanExtendLand()) return;
    auto& camera = world_->Camera();
    play::Follow(*this, nullptr);
    camera.SetTouchEnable(false);
    focus_ = nullptr;
    catchFrame_ = 0;
    catchStartCursorX_ = ToInt(camera.Center().X);
    catchStartCursorY_ = ToInt(camera.Center().Y);
    extentionRange_ = NextStrip(lines);
    ChangeState(STATE_EXTENTION);
    if (formMan_->GetForm(0).Get() != this) formMan_->ChangeCurrentForm(RefTo(this));
    formMan_->MoveToTop(RefTo(this));
}

// The ticket is used up before the scene begins, so the land is the player's even if the program ends
// meanwhile.
void play::EndExtention(GameForm& screen) {
    if (screen.catchFrame_ <= kClearedAt) ClearLand(screen.extentionRange_);
    screen.world_->Camera().SetTouchEnable(true);
    AppData::ExecEvent(EventData::ID_LAND_EXPAND);
    screen.formMan_->MoveToDown(RefTo(&screen));
    AppData::KillEvent(EventData::ID_GET_LANDTICKET);
    if (QuestData::Get(QuestData::ID_LANDOWNER).state_ == QuestData::STATE_COMPLETED)
        AppData::TryExecEvent(EventData::ID_LAND_EXPAND_FIRST);
}

// The frame is counted first, so that the scene ends even after an error in one of its steps.
void GameForm::UpdateExtention() {
    const int32_t frame = catchFrame_++;
    if (frame <= kGlideFrames + 1) Glide(*this, frame);
    if (frame == kClearedAt) {
        ClearLand(extentionRange_);
        AppData::PlaySe(R::Sound::REMOVED);
        world_->Refresh();
    }
    if (frame >= kOverAt) ChangeState(STATE_MAIN);
}

}  // namespace tarnwick::form
