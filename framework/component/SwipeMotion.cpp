// How a strip follows the finger, and what it does when it is let go.
#include <algorithm>
#include <cmath>
#include <utility>

#include "base/teskel/surface/TouchEvent.h"
#include "framework/component/SwipeComponent.h"

namespace tarnwick::velto::framework::component {

// While a decision stands (decided_ is not -1), no touch begins or drags. Positions are turned
// into the coordinates of the last paint, in which the items' drawn corners are kept.
void SwipeComponent::OnTouchSwipe(const TouchEvent& e) {
    const Point at(ToInt(e.x * scale_) + offset_.X, ToInt(e.y * scale_) + offset_.Y);
    const bool undecided = decided_ == -1;
    switch (e.type) {
        case TouchEvent::TYPE_DOWN:
            if (undecided) BeginTouch(at);
            return Select(SingleTouch);
        case TouchEvent::TYPE_ON:
            if (undecided) dragPoints_[dragCount_++ % dragPoints_.size()] = at;
            return;
        case TouchEvent::TYPE_DRAG:
            if (Scollable) {
                if (undecided) Drag(Along(e.dx, e.dy));
                return;
            }
            [[fallthrough]];  // over a strip that stands still, the choice follows the finger
        case TouchEvent::TYPE_MOVE:
            if (undecided) BeginTouch(at);
            if (!Scollable) Select(false);
            return;
        case TouchEvent::TYPE_UP:
            touching_ = false;
            // With SingleTouch the choice was made on the way down. Dropping the focus first keeps
            // Select from deciding a second time.
            if (Selectable && SingleTouch) focusItem_ = nullptr;
            Select(true);
            return Release();
        case TouchEvent::TYPE_LOST:
            touching_ = false;
            if (Selectable) focusItem_ = nullptr;
            return;
    }
}

void SwipeComponent::BeginTouch(const Point& at) {
    touching_ = lock_ = true;
    flick_ = brake_ = false;
    scrollBegin_ = scrollValue_;
    scrollSpeed_ = 0;
    dragPoints_[0] = at;
    dragCount_ = 1;
    OnMarkingItem = std::exchange(MarkingItem, nullptr);

    focusItem_ = nullptr;
    if (!Selectable) return;
    // The edges count as inside, so where items touch or their ItemSpace overlaps, the first in
    // the list is taken.
    const auto hit = std::ranges::find_if(items_, [&](const auto& item) {
        const int32_t x = at.X - item->drawn.X, y = at.Y - item->drawn.Y;
        return item->Enable && item->drawn && x >= -ItemSpace.Left && x <= item->Width + ItemSpace.Right &&
               y >= -ItemSpace.Top && y <= item->Height + ItemSpace.Bottom;
    });
    if (hit == items_.end()) return;
    focusItem_ = *hit;
    focusFrame_ = 0;
}

// Beyond its ends, the strip follows the finger half as far.
void SwipeComponent::Drag(int32_t distance) {
    constexpr int32_t kTremble = 4;
    // Up to 4 units the touch stays a tap. Once past that, it scrolls even on the way back to its
    // start, and can no longer choose.
    if (lock_ && std::abs(distance) <= kTremble) return;
    lock_ = false;
    focusItem_ = nullptr;
    // The distance counts from the start of the touch. With a maximum of 100, a wanted 140 gives
    // 100 + 40 / 2 = 120, and a wanted -30 gives -15.
    const int32_t wanted = scrollBegin_ - distance, inside = std::clamp(wanted, 0, scrollMaximum_);
    scrollValue_ = inside + (wanted - inside) / 2;
}

void SwipeComponent::Select(bool decides) {
    if (!Selectable || !focusItem_) return;
    selected_ = focusItem_->Index;
    if (!decides) return;
    // BeginTouch has emptied MarkingItem, so the item marked before this touch is found in
    // OnMarkingItem.
    if (UserMarker && focusItem_ != OnMarkingItem) {
        MarkingItem = focusItem_;
    } else {
        decided_ = selected_;
        // Until this is counted down, DecidedIndex() still answers -1.
        decideDelay_ = 1;
    }
}

// The fastest of the last steps counts: a finger slows down as it is lifted.
void SwipeComponent::Release() {
    if (!Scollable) return;
    const auto ring = static_cast<int32_t>(dragPoints_.size());
    int32_t fastest = 0;
    // The ring holds four points, so there are three steps at most. After six points, i takes 5, 4
    // and 3; 2 would need point 1, which is overwritten. After a tap, lock_ skips the loop and
    // nothing flicks.
    for (int32_t i = dragCount_ - 1; !lock_ && i > std::max(dragCount_ - ring, 0); i--) {
        const Point &newer = dragPoints_[i % ring], &older = dragPoints_[(i - 1) % ring];
        const int32_t step = Along(newer.X - older.X, newer.Y - older.Y);
        if (std::abs(step) > std::abs(fastest)) fastest = step;
    }
    scrollSpeed_ = static_cast<float>(fastest);
    if (fastest != 0) flick_ = true;
}

void SwipeComponent::Move() {
    constexpr float kSlowing = 1.75f, kBraking = 5;
    const float next = scrollValue_ - scrollSpeed_;
    if (flick_ && !brake_ && (next < 0 || next > scrollMaximum_)) {
        // At full speed up to the end, and braked for the rest of the step.
        const float room = next < 0 ? scrollValue_ : scrollMaximum_ - scrollValue_;
        // From 90, with a maximum of 100 and a speed of -40, room is 10 and part a quarter: 10
        // units at full speed and 30 / 5 = 6 braked give 106, and the speed becomes -8. At the end
        // or beyond it, the whole step is braked.
        const float part = room > 0 ? room / std::abs(scrollSpeed_) : 0;
        scrollValue_ -= ToInt(part * scrollSpeed_) + ToInt((1 - part) * scrollSpeed_ / kBraking);
        scrollSpeed_ /= kBraking;
        brake_ = true;
        return;
    }
    scrollValue_ -= ToInt(scrollSpeed_);
    scrollSpeed_ /= kSlowing;
    if (!flick_ || brake_) PullBack(flick_ ? 3 : 2);
}

void SwipeComponent::PullBack(int32_t divisor) {
    if (scrollValue_ < 0) {
        // Near the end the division yields 0, so at least 1 is added, or the strip would stop
        // short. With a divisor of 2 it goes -5, -3, -2, -1, 0.
        scrollValue_ += std::max(-scrollValue_ / divisor, 1);
    } else if (scrollValue_ > scrollMaximum_) {
        scrollValue_ += std::min((scrollMaximum_ - scrollValue_) / divisor, -1);
    }
}

}  // namespace tarnwick::velto::framework::component
