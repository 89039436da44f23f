#include "base/teskel/form/GameoverForm.h"

#include "base/R/Library/Veltolib.h"
#include "base/teskel/ui/draw/Graphics.h"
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
    constexpr int32_t kShade = Graphics::GetColorOfRGB(0, 0, 0, 192);
    constexpr int32_t kTitle = Graphics::GetColorOfRGB(250, 250, 225),
                      kInk = Graphics::GetColorOfRGB(44, 21, 10);
    constexpr int32_t kWidth = 200, kHeight = 110, kFrame = 8, kTitleHeight = 21, kTitleLayer = 9;
    constexpr int32_t kLineSpace = 6;

    const type::SizeF screen = ScreenSize();
    const float x = screen.Width / 2 - kWidth / 2, y = screen.Height / 2 - kHeight / 2;
    g.PushOrigin(0, 0, false);
    g.FillRect(0, 0, screen.Width, screen.Height, kShade);
    const auto& window = R::Library::Veltolib::Window();
    window->DrawRectLayer(g, x - kFrame, y - kFrame, kWidth + 2 * kFrame, kHeight + 2 * kFrame, 0, 0);
    window->DrawHorizontalLayer(g, x, y, kWidth, 0, kTitleLayer);
    g.DrawString(u"メッセージ", screen.Width / 2, y + 5, Graphics::ANCHOR_CENTER, kTitle);
    ui::TextLayout::Draw(g, u"ゲームを再起動して下さい。", x, y + kTitleHeight, kWidth,
                         kHeight - kTitleHeight, kInk, kLineSpace,
                         Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);
    g.PopOrigin();
}

}  // namespace tarnwick::velto::teskel::form
