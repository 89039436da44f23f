/*
 * Keeps a scroll position and moves it by drag or by scroll bar, depending on the style. OnDraw
 * registers the touch areas, and the touches come back through OnTouchScroll or, for the bar,
 * through GetTouchValue and SetTouchValue. The position may lie outside its range for a moment: a
 * drag or SetValue can push it there, Value() reports it clamped, and the next OnUpdate brings it
 * back. A drag also leaves a speed in friction_, which OnUpdate spends after the finger is gone.
 */
#include "framework/component/ScrollComponent.h"

#include <algorithm>
#include <cmath>

#include "base/teskel/graph/Graph.h"
#include "framework/surface/VfGameView.h"

namespace tarnwick::velto::framework::component {

using surface::VfGameView;
using teskel::surface::TouchEvent;
using teskel::surface::TouchOption;
using teskel::surface::TouchValue;
using teskel::ui::Graphics;

ScrollComponent::ScrollComponent(String name, Orientations orientation, ScrollStyles style, int32_t minimum,
                                 int32_t maximum, int32_t largeChange)
    : ComponentBase(std::move(name)),
      Orientation(orientation),
      Style(style),
      Minimum(minimum),
      LargeChange(largeChange),
      maximum_(maximum),
      scroll_(static_cast<float>(minimum)) {}

int32_t ScrollComponent::Maximum() const {
    // Keeps Last() from falling below Minimum when the content is shorter than a page: with
    // minimum 0, page 100 and maximum 60 the result is 100, and Last() is 0.
    return std::max(maximum_, Minimum + LargeChange);
}

float ScrollComponent::Clamped() const {
    return std::max(std::min(scroll_, Last()), static_cast<float>(Minimum));
}

void ScrollComponent::Reset() {
    // Without this, a list still running on would leave the minimum again at the next update.
    friction_ = 0;
    SetValue(Minimum);
}

void ScrollComponent::OnUpdate() {
    constexpr float kSlowing = 0.78f;
    scroll_ = Clamped();
    if (friction_ == 0) return;
    if (!VfGameView::Instance().CheckTouch(TID_SCROLL)) {
        // The speed is cut to the way that is left: at 95 with the end at 100, a speed of 20
        // becomes 5 and the list stops at the end.
        friction_ = std::max(std::min(friction_, Last() - scroll_), Minimum - scroll_);
        scroll_ += friction_;
    }
    // Fades under a resting finger too, so a list held still before release hardly runs on. Left
    // free with a speed of 10, it goes 10, 7.8, 6.1 and so on, about 45 in all.
    friction_ *= kSlowing;
}

// ---- Its areas

void ScrollComponent::OnDraw(Graphics& g, float x, float y, float width, float height) {
    if (Style == ScrollStyles::Swipe) {
        AddSwipeArea(g, x, y, width, height);
    } else {
        AddBarAreas(g, x + width, y, height);
    }
}

// A drag continues over the whole view. Until the finger has moved, what lies below gets the touch, too.
void ScrollComponent::AddSwipeArea(Graphics& g, float x, float y, float width, float height) const {
    const VfGameView& view = VfGameView::Instance();
    const bool held = view.CheckTouch(TID_SCROLL);
    const auto option = TouchOption::Drag(1, 1, held && !scrollLock_ ? 0 : TouchOption::FLAG_THROUGH);
    if (held) {
        VfGameView::AddTouch(nullptr, TID_SCROLL, 0, 0, view.GetGameWidth(), view.GetGameHeight(), 0, option);
    } else {
        // A width or height of 0 or less stands for the rest of the view.
        VfGameView::AddTouch(&g, TID_SCROLL, x, y, width > 0 ? width : view.GetGameWidth() - x,
                             height > 0 ? height : view.GetGameHeight() - y, 0, option);
    }
}

void ScrollComponent::AddBarAreas(Graphics& g, float right, float y, float height) const {
    constexpr float kWidth = 6;
    const auto range =
        Array<int32_t>::Of({maximum_ - Minimum, LargeChange, AutoSelection ? VfGameView::VALUE_SELECT : -1});
    VfGameView::AddTouch(&g, VfGameView::ID_VSCROLLBAR, right - kWidth, y + 1, kWidth, height - 2,
                         VfGameView::VALUE_SCROLL,
                         TouchOption::Create(range)->Margin(reduceTouchMargin ? 7 : 20, 40, 0, 0));
    VfGameView::AddTouch(&g, VfGameView::ID_SCROLLBG, right - kWidth, y + 1, kWidth, height - 2, 0);
}

bool ScrollComponent::IsBarValue(int32_t type) const {
    return Style == ScrollStyles::ScrollBar && type == VfGameView::VALUE_SCROLL;
}

TouchValue ScrollComponent::GetTouchValue(int32_t type, int32_t) {
    return IsBarValue(type) ? TouchValue(ToInt(scroll_)) : TouchValue::Empty;
}

bool ScrollComponent::SetTouchValue(int32_t type, int32_t value) {
    // The value is stored unclamped. The result tells whether the type belonged to the bar.
    if (IsBarValue(type)) SetValue(value);
    return IsBarValue(type);
}

// ---- Dragging

void ScrollComponent::OnTouchScroll(const TouchEvent& e) {
    constexpr int32_t kTremble = 3;
    if (e.type == TouchEvent::TYPE_DOWN) {
        scrollLock_ = true;
        friction_ = 0;
        downPoint_ = {e.x, e.y};
    } else if (e.type == TouchEvent::TYPE_LEAVE || e.type == TouchEvent::TYPE_CANCEL) {
        // The speed is left alone here, since OnUpdate needs it for running on.
        isScrolling_ = false;
    } else if (e.type == TouchEvent::TYPE_GRID_DRAG) {
        const bool across = Orientation == Orientations::Horizontal;
        // After a touch down at 100, positions up to 103 are ignored and 104 starts the drag. The
        // lock then stays off until the next touch down, so moving back near the start still
        // scrolls.
        if (scrollLock_ && std::abs(across ? e.x - downPoint_.X : e.y - downPoint_.Y) <= kTremble) return;
        scrollLock_ = false;
        Drag(across ? -e.dx : -e.dy);
    }
}

void ScrollComponent::Drag(int32_t step) {
    const auto speed = static_cast<float>(step);
    // A turn or a faster step replaces the speed, a slower one doesn't: 8 stays 8 after a step of
    // 3, but becomes -3 after a step of -3.
    if (friction_ * speed < 0 || std::abs(friction_) < std::abs(speed)) friction_ = speed;
    if (step == 0) return;
    isScrolling_ = true;

    const float way = step < 0 ? -1 : 1, end = step < 0 ? static_cast<float>(Minimum) : Last();
    // The part of the step that fits before the end: from 95 towards 100, a step of 12 has 5 free
    // units and 7 for the loop below. It is 0 when the position is already beyond that end.
    const float free = std::clamp((end - scroll_) * way, 0.0f, std::abs(speed));
    scroll_ += free * way;
    // Beyond the end each unit counts less than the one before.
    for (int32_t left = ToInt(std::abs(speed) - free); left > 0; left--)
        scroll_ += way * teskel::graph::Graph::Easing(1.0f, 0.0f, static_cast<float>(LargeChange / 2),
                                                      (scroll_ - end) * way, 80.0f);
}

}  // namespace tarnwick::velto::framework::component
