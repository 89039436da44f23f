/*
 * Puts a help panel with a moving finger over the game while the screen cursor is in use. Start
 * pushes the panel, Update turns its animation and pops it, and Draw paints it from the frame that
 * Update left. When the cursor mode ends, or the player presses select or back, the panel goes.
 */
#include "base/teskel/form/optional/ControllerForm.h"

#include "base/R/Library/Veltolib.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "base/teskel/ui/text/TextLayout.h"

namespace tarnwick::velto::teskel::form {

using R::Library::Veltolib;

const TypeInfo& ControllerForm::Type() {
    static const TypeInfo type = TypeInfo::Class<ControllerForm>(u"velto.teskel.form.ControllerForm");
    return type;
}

void ControllerForm::Start() {
    // The flag is set before the push and stays set when the panel closes, so later calls do
    // nothing.
    if (!std::exchange(disp, true)) FormManagerBase::GetInstance()->Push(New<ControllerForm>());
}

bool ControllerForm::Update() {
    OverlayForm::Update();
    frame_ = (frame_ + 1) % FRAME_MAX;
    if (!ui::Canvas::GetInstance().IsScreenCursor() || Selects() || GoesBack()) Pop();
    return true;
}

void ControllerForm::Draw(Graphics& g) {
    constexpr float kWidth = 310, kHeight = 170;
    OverlayForm::Draw(g);
    const auto corner = ui::pushed::NoOrigin(g);
    Darken(g, 128);
    AddTouch(ID_DLGCMD, nullptr);

    // An upright screen is narrower than the panel.
    const type::SizeF view = ViewSize(g);
    // A view 240 wide gives 240 / 310 = 0.77, and the panel becomes about 132 high. It is never
    // enlarged.
    const float fit = std::min(view.Width / kWidth, 1.0f);
    float x = (view.Width - kWidth * fit) / 2, y = (view.Height - kHeight * fit) / 2;
    const auto fitted = ui::pushed::Scale(g, fit);
    const auto panel = ui::pushed::LocalCoordinates(g, x, y);

    ui::Seb& pictures = *Veltolib::ScreenCursor();
    pictures.Draw(g, x, y, 0, Veltolib::SCREEN_CURSOR_WINDOW);
    ui::TextLayout::Draw(
        g,
        u"<btn=10>ボタンを押すとカーソルモードになります。<br><btn=16,1>/"
        u"<btn=29,0>でカーソルを移動して<br><btn=3>/"
        u"<btn=0>ボタンでタッチしたのと同じ動きをするよ<br>もう一度、<btn=10>ボタンを押すと元に戻ります。",
        x + 24, y + 16, 263, 80, kDark, 6, Graphics::ANCHOR_DEFAULT);
    pictures.Draw(g, x + 171, y + 102, 0, Veltolib::SCREEN_CURSOR_DOREVEVA);
    const auto half = ui::pushed::Scale(g, 0.5f);
    // Frames 0 to 11 show picture 0, frames 12 to 23 picture 1.
    pictures.Draw(g, x + 100, y + 120, frame_ / (FRAME_MAX / 2), Veltolib::SCREEN_CURSOR_FINGER);
}

}  // namespace tarnwick::velto::teskel::form
