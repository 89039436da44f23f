/*
 * Breaks a text into pages of equal height and shows one by drawing a single long layout from a
 * lower starting point. The first OnDraw makes that layout, since the text width depends on the
 * measured window box, and later draws use it again. OnUpdate changes the page and, once select is
 * pressed on the last one, sets finished_ for good.
 */
#include "framework/component/NewsDialogComponent.h"

#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "base/teskel/util/text/Language.h"
#include "framework/surface/VfGameView.h"
#include "framework/ui/Window.h"

namespace tarnwick::velto::framework::component {

using surface::VfGameView;
using teskel::surface::TouchOption;
using teskel::ui::Canvas;
using ui::Window;

namespace {

constexpr int32_t kNewsSide = 8, kNewsHeader = 26, kNewsFooter = 8;
constexpr int32_t kIndent = 9, kLineSpace = 6;

bool IsThai() {
    return teskel::util::Language::GetLanguageCode() == u"th";
}

int32_t LinesPerPage() {
    return NewsDialogComponent::NEWS_LINES + (IsThai() ? 1 : 0);
}

}  // namespace

NewsDialogComponent::NewsDialogComponent(String name)
    : DialogComponent(std::move(name), u"メッセージ", kNewsHeader, kNewsFooter) {
    KeyInputMode = KeyInputModes::Modeless;
    SetSize(DefaultWindowSize);
}

void NewsDialogComponent::OnUpdate() {
    // Until the first paint pagesNum_ is 0, and the remainders below would divide by zero.
    if (!textLay_) return;
    Canvas& canvas = Canvas::GetInstance();
    if (canvas.CheckKeyRepeat(Canvas::KEY_LEFT)) {
        page_ = (page_ + pagesNum_ - 1) % pagesNum_;
    } else if (canvas.CheckKeyRepeat(Canvas::KEY_RIGHT)) {
        page_ = (page_ + 1) % pagesNum_;
    } else if (canvas.CheckKeyPulse(Canvas::KEY_SELECT)) {
        // The last page stays visible until the form is closed.
        if (page_ + 1 == pagesNum_) finished_ = true;
        page_ = std::min(page_ + 1, pagesNum_ - 1);
    }
}

void NewsDialogComponent::LayOut(int32_t boxWidth) {
    const int32_t lines = LinesPerPage();
    textLay_ = New<teskel::ui::TextLayout>(false, false);
    textLay_->SetRubyEnable(true);
    textLay_->SetTextFormat(true);
    textLay_->SetColor(kTextColor);
    textLay_->SetLineSpace(kLineSpace);
    const int32_t step = textLay_->GetLineStep();
    // The last line needs no space beneath it: six lines with a step of 20 take 6 * 20 - 6 = 114.
    textLay_->SetSize(boxWidth - Margin.Width - 2 * kIndent, lines * step - kLineSpace + (IsThai() ? 2 : 0));
    textLay_->SetText(Text);
    textLay_->Flush();
    // Rounds up to whole pages. With a step of 20, 13 lines are 254 high, so (254 + 6) / 20 = 13
    // and (13 + 5) / 6 = 3 pages. An empty text still counts as one.
    pagesNum_ = std::max(((textLay_->GetHeight() + kLineSpace) / step + lines - 1) / lines, 1);
}

void NewsDialogComponent::OnDraw(Graphics& g, float x, float y, float width, float height) {
    const auto window = [&](Window::Flags flags) {
        return Window::Draw(
            &g, {ToInt(x), ToInt(y)}, ToInt(width) + Margin.Width,
            ToInt(height) + HeaderSize + FooterSize - (kNewsHeader + kNewsFooter) + Margin.Height, Title,
            kNewsSide, HeaderSize, FooterSize, flags, page_, pagesNum_);
    };
    // Measures first, so that the window drawn next already gets the right number of pages.
    if (!textLay_) LayOut(window(Window::Flags::HideAll).Box.Width());
    WindowInfo = window(Window::Flags::Default);

    const ui::Edges& box = WindowInfo.Box;
    const int32_t lines = LinesPerPage(), step = textLay_->GetLineStep();
    // Measured for a full page, so a shorter last page starts at the same height as the others.
    const int32_t textHeight = (lines - 1) * step + textLay_->GetFont().GetHeight();
    textLay_->Draw(g, box.Left + Margin.Width / 2 + kIndent, box.Top + (box.Height() - textHeight) / 2,
                   lines * page_ * step);
    VfGameView::AddTouch(VfGameView::ID_DLGCMD, TouchOption::Create(TouchOption::FLAG_MIN_PRIORITY));
}

}  // namespace tarnwick::velto::framework::component
