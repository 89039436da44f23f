/*
 * Finds a window size for a message, then turns keys and touches into a chosen button. SetText
 * lays the text out in larger and larger windows and keeps that layout, which OnDraw paints inside
 * the frame. Arrow keys and touches both write SelectionIndex, which DrawButtons highlights, and
 * the select key copies it to DecidedIndex. OnDraw must fill WindowInfo before DrawButtons, which
 * takes the place of the row from it.
 */
#include "framework/component/MessageDialogComponent.h"

#include "base/teskel/form/FormBase.h"
#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "framework/surface/VfGameView.h"
#include "framework/ui/VfSoftLabel.h"
#include "framework/ui/Window.h"

namespace tarnwick::velto::framework::component {

using surface::VfGameView;
using teskel::graph::Graph;
using teskel::surface::TouchValue;
using teskel::ui::Canvas;
using ui::Window;

namespace {

constexpr int32_t kMessageSide = 12, kMessageHeader = 8, kMessageFooter = 27;

}  // namespace

MessageDialogComponent::MessageDialogComponent(String name)
    : DialogComponent(std::move(name), u"メッセージ", kMessageHeader, kMessageFooter) {
    KeyInputMode = KeyInputModes::Modal;
    // The size is unknown until SetText has a text to measure. Before that, textLay_ is null and
    // OnDraw paints a frame without text.
    SetSize({0, 0});
}

void MessageDialogComponent::SetText(const String& text, std::vector<String> buttons, int32_t selection) {
    Text = text;
    // AutoScaleFont and ForeColor are read here, so a later change to them needs another SetText.
    textLay_ = New<teskel::ui::TextLayout>(AutoScaleFont, AutoScaleFont);
    textLay_->SetColor(ForeColor);
    textLay_->SetLineSpace(6);
    textLay_->SetAnchor(Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);

    const VfGameView& view = VfGameView::Instance();
    teskel::type::Size window;
    // Tries at most eleven sizes, from the default to the game view less 10 by 30. If none fits,
    // the last and largest stays.
    for (int32_t percent = 0; percent <= 100; percent += 10) {
        window = {Graph::Easing(DefaultWindowSize.Width, view.GetGameWidth() - 10, 100, percent, 0),
                  Graph::Easing(DefaultWindowSize.Height, view.GetGameHeight() - 30, 100, percent, 0)};
        if (FitsInto(window)) break;
    }
    SetSize(window);
    SetButton(std::move(buttons), selection);
}

// Lays the text out for such a window.
bool MessageDialogComponent::FitsInto(const teskel::type::Size& window) {
    constexpr int32_t kTooSmallFont = 7;
    const ui::WindowInfo info = Window::Draw(nullptr, window.Width, window.Height, u"", kMessageSide,
                                             kMessageHeader, kMessageFooter, Window::Flags::HideAll);
    textLay_->SetSize(info.Box.Width() - 6, info.Area.Height + 9);
    textLay_->SetText(Text);
    textLay_->Flush();
    const int32_t font = textLay_->GetRenderingFontSize();
    // A font that wasn't scaled down fits at once. A reduced one passes above 7: a request of 14
    // drawn at 8 is accepted, but at 7 the next window is tried.
    return font >= textLay_->GetRenderingRequestFontSize() || font > kTooSmallFont;
}

void MessageDialogComponent::SetButton(std::vector<String> buttons, int32_t selection) {
    Buttons = std::move(buttons);
    if (Buttons.empty()) Buttons = {u"了解"};
    // The index isn't checked, so the caller must keep it within the captions.
    SelectionIndex = selection;
}

void MessageDialogComponent::OnUpdate() {
    Canvas& canvas = Canvas::GetInstance();
    if (const auto count = static_cast<int32_t>(Buttons.size()); ShowButtons && count > 0) {
        if (canvas.CheckKeyRepeat(Canvas::KEY_LEFT)) {
            // Adding count - 1 keeps the sum from going below zero: with three buttons, 0 goes to
            // (0 + 2) % 3 = 2.
            SelectionIndex = (SelectionIndex + count - 1) % count;
        } else if (canvas.CheckKeyRepeat(Canvas::KEY_RIGHT)) {
            SelectionIndex = (SelectionIndex + 1) % count;
        }
        // Read after the arrows, so that a select in the same update decides the button just moved
        // to.
        if (canvas.CheckKeyPulse(Canvas::KEY_SELECT)) DecidedIndex = SelectionIndex;
    }
    if (ui::VfSoftLabel::MODORU && Form()) Form()->Pop();
}

void MessageDialogComponent::OnDraw(Graphics& g, float x, float y, float width, float height) {
    WindowInfo = Window::Draw(&g, {ToInt(x), ToInt(y)}, ToInt(width),
                              ToInt(height) + HeaderSize + FooterSize - (kMessageHeader + kMessageFooter),
                              Title, kMessageSide, HeaderSize, FooterSize);
    if (textLay_) textLay_->Draw(g, WindowInfo.Box.Left + 3, WindowInfo.Area.Y - 4);
    if (ShowButtons && !Buttons.empty()) DrawButtons(g);
}

void MessageDialogComponent::DrawButtons(Graphics& g) const {
    constexpr int32_t kLeastStep = 65, kMargin = 10;
    const auto count = static_cast<int32_t>(Buttons.size());
    int32_t widest = 0;
    for (const String& caption : Buttons)
        widest = std::max(widest, g.StringWidth(caption));
    // With captions up to 20 wide, 50 is raised to 65, but four buttons in a window of 217 get
    // (217 - 6) / 4 = 52. The division relies on OnDraw, which skips this method when there are no
    // buttons.
    const int32_t step =
        std::min(std::max(kLeastStep, widest + 3 * kMargin), (WindowInfo.Width() - 6) / count);
    const int32_t left = WindowInfo.Footer.X - (count - 1) * step / 2 - widest / 2 - kMargin;

    for (int32_t i = 0; i < count; i++) {
        g.SetColor(Graphics::BLACK);
        WindowInfo.DrawCommandBox(Buttons[i], left + i * step, WindowInfo.Footer.Y + 2, widest + 2 * kMargin,
                                  i == SelectionIndex, true, count == 1 ? -1 : VfGameView::VALUE_SELECT | i);
    }
    if (count == 1) VfGameView::AddTouch(VfGameView::ID_DLGCMD);  // pressed by a touch anywhere
}

TouchValue MessageDialogComponent::GetTouchValue(int32_t type, int32_t) {
    return type == VfGameView::VALUE_SELECT ? TouchValue(SelectionIndex) : TouchValue::Empty;
}

// A touch moves the selection just as an arrow key does; DecidedIndex is left to OnUpdate.
bool MessageDialogComponent::SetTouchValue(int32_t type, int32_t value) {
    if (type != VfGameView::VALUE_SELECT) return false;
    SelectionIndex = value;
    return true;
}

}  // namespace tarnwick::velto::framework::component
