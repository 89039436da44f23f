/*
 * Shows a row of buttons that rises from the bottom edge and sinks again when closed. One clock,
 * openTime_, drives it: OnDraw runs it forwards while open_ is set and backwards otherwise, and
 * both State and the height of the buttons follow from it. The swipe strip that displays the row
 * is built by OnDraw when needed and dropped once the clock is back at zero, while buttons_ stays.
 * Strip items and buttons are matched by index, so the two lists must keep the same order.
 */
#include "framework/component/PopupButtonComponent.h"

#include <algorithm>
#include <utility>

#include "base/java/lang/JSystem.h"
#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "framework/R/Framework/Component.h"
#include "framework/surface/VfGameView.h"

namespace tarnwick::velto::framework::component {

namespace pushed = teskel::ui::pushed;
using java::lang::JSystem;
using R::Framework::Component;
using surface::VfGameView;
using teskel::graph::Graph;
using teskel::surface::TouchOption;
using teskel::type::Rect;
using teskel::ui::TextContents;
using Button = PopupButtonComponent::Button;

namespace {

Rect BoundsOf(const Button& button) {
    return Component::PopupBtn()->GetBRect(button.Image());
}

}  // namespace

// ---- Buttons

int32_t PopupButtonComponent::Regist(const TextContents& text, int32_t image) {
    // The id is the position in buttonModels_, where Model looks it up, so entries must not be
    // moved or removed.
    buttonModels_.push_back({static_cast<int32_t>(buttonModels_.size()), text, image});
    return buttonModels_.back().Id;
}

const PopupButtonComponent::ButtonModel* Button::Model() const {
    // An unknown id gives null, and ItemRender then draws the picture without a caption.
    return Id >= 0 && Id < std::ssize(buttonModels_) ? &buttonModels_[Id] : nullptr;
}

void Button::SetEnable(bool enable) {
    enable_ = enable;
    // Without a strip the flag simply waits in the button, and MakeStrip copies it into the new
    // item.
    if (!parent_.swipeBox_) return;
    for (const auto& item : parent_.swipeBox_->Items())
        item->Enable = parent_.buttons_[item->Index]->enable_;
}

PopupButtonComponent::PopupButtonComponent(String name, tarnwick::Value option)
    : ComponentBase(std::move(name)) {
    Option = std::move(option);
}

Ref<Button> PopupButtonComponent::Add(int32_t id) {
    // An existing strip gets its item here. Otherwise MakeStrip makes items for the whole list
    // later.
    if (swipeBox_) swipeBox_->AddItems(1);
    return buttons_.emplace_back(New<Button>(*this, id));
}

void PopupButtonComponent::Clear() {
    buttons_.clear();
    // The items of the old strip point to indices that are gone; the next draw builds a new one.
    DropStrip();
    CancelDecide();
}

Ref<Button> PopupButtonComponent::DecidedButton() const {
    return DecidedIndex >= 0 && DecidedIndex < Count() ? buttons_[DecidedIndex] : nullptr;
}

bool PopupButtonComponent::OnSwipeDecided(int32_t index) {
    // Set first, because DecidedButton reads it on the next line.
    DecidedIndex = index;
    if (OnDecided(*DecidedButton())) Close();
    return false;  // the strip stays until it has sunk
}

// ---- Opening and closing

void PopupButtonComponent::Turn(bool open) {
    open_ = open;
    // Otherwise the next draw would count the time since the last one as part of the movement.
    lastTime_ = JSystem::CurrentTimeMillis();
    CancelDecide();
    if (swipeBox_) swipeBox_->Selectable = open;
}

void PopupButtonComponent::Open(bool skip) {
    Turn(true);
    // Without skip the clock goes on from where it is, so a row that is still sinking turns round
    // midway.
    if (skip) openTime_ = WholeTime();
}

void PopupButtonComponent::Close(bool skip) {
    constexpr int64_t kRest = 300;  // the last milliseconds of the opening, when nothing moves
    Turn(false);
    // The clock has no upper limit while the row is open. After a minute on the screen it would
    // take about a minute before anything moved, so the excess is cut off here.
    openTime_ = skip ? 0 : std::min(openTime_, WholeTime() - kRest);
}

PopupButtonComponent::States PopupButtonComponent::State() const {
    // A clock at zero means hidden only for a closed row; right after Open it is the start of the
    // opening.
    if (open_) return openTime_ < WholeTime() ? States::Open : States::Show;
    return openTime_ < 1 ? States::Hide : States::Close;
}

void PopupButtonComponent::CallOnTouchBack(const teskel::surface::TouchEvent& e) {
    if (AutoClose && e.type == teskel::surface::TouchEvent::TYPE_DOWN) Close();
}

// ---- Drawing

void PopupButtonComponent::MakeStrip(int32_t margin, bool scrolls) {
    constexpr int32_t kItemSide = 50;
    const auto render = [this](Graphics& g, int32_t x, int32_t y, int32_t w, int32_t h,
                               SwipeComponent::Item& item) {
        ItemRender(g, x, y, w, h, *buttons_.at(item.Index));
    };
    swipeBox_ = New<SwipeComponent>(Name + u"_swipe", kItemSide, kItemSide, margin, render,
                                    SwipeComponent::Directions::Horizontal);
    swipeBox_->OnDecided = [this](SwipeComponent&, SwipeComponent::Item& item) {
        return OnSwipeDecided(item.Index);
    };
    swipeBox_->Scollable = scrolls;
    // Adding the items in the order of buttons_ makes item->Index valid for both lists.
    for (const auto& button : buttons_)
        swipeBox_->AddItem({}, BoundsOf(*button).Width, BoundsOf(*button).Height)->Enable = button->Enable();
    AddComponent(swipeBox_, DisplayModes::Manual, 0);
}

void PopupButtonComponent::DropStrip() {
    // The member is emptied before the strip is disposed of, so a second call does nothing.
    if (const auto strip = std::exchange(swipeBox_, nullptr)) strip->Dispose();
}

// Each button rises by its whole height, and then goes down again a little.
void PopupButtonComponent::RaiseButtons() {
    constexpr int32_t kRise = 325, kSettle = 100;
    for (const auto& item : swipeBox_->Items()) {
        // Later buttons start later by SHIFT_TIME per place, and stay invisible while their time
        // is not above zero. On closing, the falling clock plays the same curve backwards.
        const int64_t since = openTime_ - SHIFT_TIME * item->Index;
        // The cap stops the second movement after 100 of its 325 ms, which leaves the button just
        // a little lower.
        const auto time = static_cast<int32_t>(std::min<int64_t>(since, kRise + kSettle));
        const int32_t height = BoundsOf(*buttons_[item->Index]).Height;
        item->Visible = time > 0;
        item->OffsetY = time < kRise ? Graph::Easing(height, 0, kRise, time, 80)
                                     : Graph::Easing(0, height, kRise, time - kRise, -80);
    }
}

void PopupButtonComponent::OnDraw(Graphics& g, float x, float y, float width, float height) {
    if (buttons_.empty()) return;
    const int64_t now = JSystem::CurrentTimeMillis();
    // If the system clock is set back, the step counts as zero.
    const int64_t elapsed = std::max<int64_t>(now - std::exchange(lastTime_, now), 0);
    openTime_ = std::max<int64_t>(openTime_ + (open_ ? elapsed : -elapsed), 0);
    if (State() == States::Hide) return DropStrip();

    int32_t row = 0;
    for (const auto& button : buttons_)
        row += BoundsOf(*button).Width;
    // Five buttons of 60 with gaps of 1 need 304. In a width of 300 they get -3 instead and take
    // 300 - 12 = 288.
    const int32_t gaps = Count() - 1, margin = width < row + gaps ? -3 : 1;  // crowded ones overlap
    row += margin * gaps;
    if (!swipeBox_) MakeStrip(margin, VfGameView::Instance().GetGameWidth() < row);
    RaiseButtons();

    const float rowHeight = swipeBox_->ItemArea().Height;
    const bool fits = row <= width;
    // Centred on the component but kept inside 0 to width - row: with x 20, width 320 and row 288,
    // 36 becomes 32. Testing fits first also keeps the upper limit of the clamp from dropping
    // below the lower.
    swipeBox_->SetPosition(fits ? std::clamp(x + width * 0.5f - row / 2, 0.0f, width - row) : 0,
                           y + height - rowHeight, fits ? row : swipeBox_->Size().Width, rowHeight);
    {
        const auto absolute = pushed::NoOrigin(g);
        swipeBox_->Draw(g);
    }
    VfGameView::AddTouch(TOUCH_BACK, TouchOption::Create(TouchOption::FLAG_THROUGH));
}

void PopupButtonComponent::ItemRender(Graphics& g, int32_t x, int32_t y, int32_t width, int32_t height,
                                      Button& button) {
    constexpr int32_t kFontSize = 14, kMargins = 13;
    {
        const auto grey = pushed::BlendMode(g, Graphics::BLEND_GRAYSCALE, 0, !button.Enable());
        Component::PopupBtn()->Draw(g, x, y, button.Image(), -1);
    }
    if (const ButtonModel* model = button.Model(); model && !model->Text.Text.IsNullOrEmpty()) {
        // A copy, since buttons with the same id share the model and the width set below belongs
        // to this one. The defaults fill in just what the text left open.
        TextContents caption = model->Text;
        if (caption.IsSizeDefault) caption.SetFontSize(kFontSize);
        if (caption.IsColorDefault) caption.SetColor(Graphics::WHITE);
        if (caption.IsStyleDefault) caption.SetStyle(TextContents::Styles::Shadow);
        caption.WidthMax = width - kMargins;
        caption.Draw(g, x + caption.WidthMax / 2 + TextOffset.X, y + TextOffset.Y, Graphics::ANCHOR_CENTER);
    }
    // Called last, so whatever it draws lies over the picture and the caption.
    OnItemRender(g, x, y, width, height, button);
}

}  // namespace tarnwick::velto::framework::component
