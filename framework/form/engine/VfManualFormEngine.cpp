/*
 * Lays out one page of the manual at a time and paints it in a window sized to the text. PostInit
 * builds the single TextLayout that serves every page, Turn puts the page's text into it, and
 * PreDraw reads its measured size, so Turn must have run before the first paint. On the last page
 * DrawAbout uses the height of the undrawn text to place its own lines.
 */
#include "framework/form/engine/VfManualFormEngine.h"

#include "base/common/cfg/Config.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "base/teskel/util/text/Language.h"
#include "framework/form/VfFormBase.h"
#include "framework/ui/Window.h"

namespace tarnwick::velto::framework::form::engine {

using teskel::ui::Canvas;
using teskel::util::Language;

namespace {

// Taken off the size in PostInit and added again in PreDraw: a Width of 186 leaves 146 for the
// text, and text that fills it gives a window of 186 again.
constexpr teskel::type::Size kAroundText{40, 50};
constexpr int32_t kTextColor = teskel::ui::Graphics::GetColorOfRGB(30, 30, 30);

}  // namespace

VfManualFormEngine::VfManualFormEngine(Array<String> manual)
    : Width(Language::IsShortWords() ? 186 : 226),
      LineSpace(Language::IsShortWords() ? 6 : 8),
      // A language pack may have left it empty.
      manual_(manual.IsNullOrEmpty() ? Array<String>::Of({u""}) : std::move(manual)) {}

void VfManualFormEngine::PostInit() {
    textLay_ = New<teskel::ui::TextLayout>();
    textLay_->SetRubyEnable(true);
    textLay_->SetSize(Width - kAroundText.Width, Height - kAroundText.Height);
    textLay_->SetLineSpace(LineSpace);
    if (!Language::Japanese()) textLay_->SetFontSize(10);
    textLay_->SetTextCheckSize(0);
    textLay_->SetColor(kTextColor);
    Turn(0);
}

void VfManualFormEngine::Turn(int32_t pages) {
    // The length is added first so that the sum isn't negative: from page 0 of 5, Turn(-1) gives
    // Mod(4, 5), the last page.
    page_ = Mod(page_ + manual_.Length() + pages, manual_.Length());
    textLay_->SetText(manual_[page_]);
    textLay_->Flush();
}

void VfManualFormEngine::PostUpdate() {
    Canvas& canvas = Canvas::GetInstance();
    if (canvas.CheckKeyPulse(Canvas::KEY_SELECT) || canvas.CheckKeyRepeat(Canvas::KEY_RIGHT)) {
        Turn(1);
    } else if (canvas.CheckKeyRepeat(Canvas::KEY_LEFT)) {
        Turn(-1);
    }
    if (ui::VfSoftLabel::MODORU) Form->Pop();
}

bool VfManualFormEngine::PreDraw(Graphics& g) {
    constexpr int32_t kMargin = 8;
    const int32_t width = textLay_->GetRenderingWidth(), height = textLay_->GetRenderingHeight();
    WndInfo = ui::Window::Draw(&g, width + kAroundText.Width, height + kAroundText.Height, u"遊び方", kMargin,
                               kMargin, kMargin, page_, manual_.Length());
    const int32_t top = WndInfo.Box.Top + WndInfo.Box.Height() / 2 - height / 2;
    if (IsLastPage()) {
        DrawAbout(g, top);
    } else {
        textLay_->Draw(g, WndInfo.Box.Center() - width / 2, top);
    }
    return true;
}

void VfManualFormEngine::DrawAbout(Graphics& g, int32_t top) const {
    const auto line = [&](const String& text, int32_t y) {
        g.DrawString(Language::LT(text), WndInfo.Center(), y, Graphics::ANCHOR_CENTER);
    };
    // The top of the text's bottom line, so the thanks stand where the page's own last line would.
    const int32_t lastLine = top + textLay_->GetRenderingHeight() - textLay_->GetLineHeight();
    g.SetColor(kTextColor);
    line(u"このゲームについて", top);
    line(common::cfg::Config::APPLI_TITLE, lastLine - textLay_->GetLineStep());
    line(u"遊んでくれてありがとう", lastLine);
}

}  // namespace tarnwick::velto::framework::form::engine
