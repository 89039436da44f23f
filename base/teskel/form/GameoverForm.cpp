/*
 * Draws a window of fixed size in the middle of the paint, with a message that asks the player to
 * restart the game.
 */
#include "base/teskel/form/GameoverForm.h"

#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/text/TextLayout.h"

namespace tarnwick::velto::teskel::form {

using ui::Graphics;

const TypeInfo& GameoverForm::Type() {
    static const TypeInfo type = TypeInfo::Class<GameoverForm>(u"velto.teskel.form.GameoverForm");
    return type;
}

bool GameoverForm::Init() {
    LibraryFormBase::Init();
    SetSoftLabel(u"", u"");
    return true;
}

void GameoverForm::Draw(Graphics& g) {
    constexpr int32_t kWidth = 200, kHeight = 110, kTitleHeight = 21, kLineSpace = 6;
    // The window is placed without regard to any origin that was set before.
    const auto absolute = ui::pushed::NoOrigin(g);
    const type::PointF corner = DrawWindow(g, u"メッセージ", kWidth, kHeight, true);
    // The text gets what the title leaves free, 110 - 21 = 89 pixels in height, and is centred in
    // it both ways.
    ui::TextLayout::Draw(g, u"ゲームを再起動して下さい。", corner.X, corner.Y + kTitleHeight, kWidth,
                         kHeight - kTitleHeight, kInk, kLineSpace,
                         Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);
}

}  // namespace tarnwick::velto::teskel::form
