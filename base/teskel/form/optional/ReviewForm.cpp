/*
 * Runs a small dialogue in which select opens the review page and then closes the form. A negative
 * fadeFrame_ means that the panel is up; from 0 on, Update just counts the fade, and Draw paints
 * nothing but the growing shade. result_ decides which words are shown, what select does and how
 * large the touch area is. Both answers go through Answer, which also tells ReviewManager that the
 * matter is finished.
 */
#include "base/teskel/form/optional/ReviewForm.h"

#include "base/R/Library/Veltolib.h"
#include "base/common/cfg/Config.h"
#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/app/ReviewManager.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "base/teskel/ui/text/TextLayout.h"

namespace tarnwick::velto::teskel::form {
namespace {

using R::Library::Veltolib;
using ui::ReviewManager;

constexpr float kReviewWidth = 200, kReviewHeight = 130;
constexpr int32_t kLineSpace = 6;
enum Layer : int32_t { kFigure = 12, kBalloon = 14, kPointer = 15 };  // the figure waves: 12 and 13 by turns

// Three tiles, the middle one stretched.
void DrawTileRow(ui::Graphics& g, float x, float y, float height, int32_t sourceY, int32_t sourceHeight) {
    constexpr int32_t kTilesImage = 34, kTile = 16;
    const Ref<ui::Image>& tiles = Veltolib::img()[kTilesImage];
    // The widths 16, 168 and 16 add up to kReviewWidth; the source moves on by one tile each time.
    for (int32_t i = 0; const float width : {float{kTile}, kReviewWidth - 2 * kTile, float{kTile}}) {
        g.DrawScaledImage(tiles, x, y, width, height, i++ * kTile, sourceY, kTile, sourceHeight);
        x += width;
    }
}

void DrawFrame(ui::Graphics& g, float x, float y) {
    DrawTileRow(g, x, y, 16, 0, 16);
    DrawTileRow(g, x, y + 16, kReviewHeight - 32, 16, 16);
    DrawTileRow(g, x, y + kReviewHeight - 16, 16, 32, 16);
    // Drawn last, because it covers the top row and 4 units of the middle one.
    DrawTileRow(g, x, y, 20, 48, 20);  // the title's
}

}  // namespace

const TypeInfo& ReviewForm::Type() {
    static const TypeInfo type = TypeInfo::Class<ReviewForm>(u"velto.teskel.form.ReviewForm");
    return type;
}

bool ReviewForm::Init() {
    OverlayForm::Init();
    // fadeFrame_ must be set before Init for this. Fade brings the back label when it is done.
    if (fadeFrame_ >= 0) SetSoftLabel(u"", u"");
    result_ = RESLUT_NONE;
    return true;
}

bool ReviewForm::Update() {
    OverlayForm::Update();
    if (fadeFrame_ >= 0) {
        // Keys are not looked at here, and frame_ stands still.
        Fade();
        return true;
    }
    frame_ = (frame_ + 1) % FRAME_MAX;
    if (Selects()) {
        // The second select: the answer was already given at the first, so nothing is reported
        // again.
        if (IsReviewed()) return Pop();
        // Opening the page is what counts as a review; the form stays to show its thanks.
        ui::Canvas::OpenBrowser(common::cfg::Config::URL_REVIEW);
        Answer(RESLUT_REVIEW);
    } else if (GoesBack()) {
        Answer(RESLUT_CANCEL);
        return Pop();
    }
    return true;
}

// After the fade, keys don't count for a moment: the player may still be pressing them for what he was doing.
void ReviewForm::Fade() {
    constexpr int32_t kGuardMillis = 100;
    // Starting from 0, the twentieth call gets past this line.
    if (++fadeFrame_ < FRAME_MAX) return;
    fadeFrame_ = -1;
    ui::Canvas::GetInstance().SetInputGuard(kGuardMillis);
    SetSoftLabel(u"", kBack);
}

void ReviewForm::Answer(int32_t result) {
    result_ = result;
    ReviewManager::ChangeState(ReviewManager::STATE_FINISH, 0);
}

bool ReviewForm::OnTouchEvent(const TouchEvent& e) {
    // The id is chosen by whoever creates the form, so it is compared here and handed on as a
    // dialog command. Other ids go to the base class.
    if (e.component->id != touchDlgCmd_) return OverlayForm::OnTouchEvent(e);
    OnTouchDlgCmd(e.type, e.component->value, e);
    return false;
}

void ReviewForm::Draw(Graphics& g) {
    constexpr int32_t kShade = 128, kFadeFrames = 10;
    OverlayForm::Draw(g);
    const auto corner = ui::pushed::NoOrigin(g);
    // The shade is to reach 128 over 10 frames, though the fade lasts 20. Returning here also
    // means that no touch area is added yet.
    if (fadeFrame_ >= 0) return Darken(g, graph::Graph::Easing(0, kShade, kFadeFrames, fadeFrame_, 0));
    Darken(g, kShade);
    // The view's halves are whole numbers: 240 gives x = 120 - 100 = 20, and so does 241.
    const float x = viewW_ / 2 - kReviewWidth / 2, y = viewH_ / 2 - kReviewHeight / 2;
    DrawFrame(g, x, y);
    g.DrawString(titleMessage_, x + kReviewWidth / 2, y + 4, Graphics::ANCHOR_CENTER, titleColor_);
    // Picture 12 for frames 0 to 9, 13 for frames 10 to 19.
    Veltolib::Review()->Draw(g, x + 10, y + 22, 0, kFigure + frame_ / (FRAME_MAX / 2));
    if (fukidashiVisible_) DrawBalloon(g, x + 10 + fukidashiOffsetX_, y + 31 + fukidashiOffsetY_);
    DrawButton(g, x + 40, y + 108);
    // After the review a touch anywhere in the view closes the form; before it, just the panel and
    // a strip of 16 units below count.
    if (IsReviewed()) return AddTouch(touchDlgCmd_, 0, 0, viewW_, viewH_, VALUE_SELECT, nullptr);
    AddTouch(touchDlgCmd_, x, y, kReviewWidth, kReviewHeight + 16, VALUE_SELECT, nullptr);
}

void ReviewForm::DrawBalloon(Graphics& g, float x, float y) const {
    Veltolib::Review()->Draw(g, x, y, 0, kBalloon);
    ui::TextLayout::Draw(g, IsReviewed() ? thanksMessage_ : fukidashiMessage_, x + 6, y + 4, 168, 14,
                         fukidashiColor_, kLineSpace, kCentred);
}

void ReviewForm::DrawButton(Graphics& g, float x, float y) const {
    constexpr float kButtonWidth = 120, kButtonHeight = 16;
    g.FillRect(x, y, kButtonWidth, kButtonHeight, selectColor_);
    ui::TextLayout::Draw(g, IsReviewed() ? endMessage_ : writeMessage_, x, y, kButtonWidth, kButtonHeight,
                         writeColor_, kLineSpace, kCentred);
    // The pointer moves one unit to the right and back, changing place every 5 frames.
    Veltolib::Review()->Draw(g, x - 14 + frame_ / 5 % 2, y + 3, 0, kPointer);
}

}  // namespace tarnwick::velto::teskel::form
