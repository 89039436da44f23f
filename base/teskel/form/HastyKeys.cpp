#include "base/teskel/form/HastyKeys.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/teskel/form/UnaskedForms.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/input/Keypad.h"
#include "host/Clock.h"
#include "host/Input.h"

namespace tarnwick::velto::teskel::form {

using host::Clock;
using ui::Canvas;

// A click on one spot goes on with the last; one anywhere else is meant for what lies there. The first in a
// list often only marks what the next one chooses.
bool HastyKeys::IsClicked() {
    constexpr float kSpot = 16;  // pixels
    const auto touches = host::Input::Current().Touches();
    if (touches.empty()) return false;
    const host::Point at = touches.front().at, last = std::exchange(spot_, at);
    if (std::abs(at.x - last.x) > kSpot || std::abs(at.y - last.y) > kSpot) areForgotten_ = false;
    return true;
}

void HastyKeys::ForgetOn(FormBase& form) {
    std::erase_if(guarded_, [](const auto& other) { return other.expired(); });
    guarded_.insert(Ref<FormBase>(RefTo(&form)).Shared());
}

void HastyKeys::BeforeUpdate(const Ref<FormBase>& form) {
    constexpr int64_t kPause = Clock::kTicksPerSecond / 2, kPage = 3 * kPause, kAgain = kPause * 7 / 10;
    constexpr int32_t kMoves = Canvas::KEY_LEFT | Canvas::KEY_RIGHT | Canvas::KEY_UP | Canvas::KEY_DOWN |
                               Canvas::KEY_SOFT1 | Canvas::KEY_SOFT2;
    if (Clock::IsFrameTime() && !UnaskedForms::ProgramsAreSlowToo) return;
    const int64_t now = Clock::Ticks();
    // A new form is one that the player has just opened, perhaps on his quick way through known menus. What
    // comes up by itself is another matter, unless it is only read, page by page: that has no soft keys.
    const bool isUnasked = UnaskedForms::Contains(form);
    const bool isOnlyRead = isUnasked && form->GetRightSoftLabel().IsNullOrEmpty();
    if (std::exchange(top_, form.Shared()).lock() != form.Shared()) {
        areForgotten_ = form->IsUpdated() || isUnasked || guarded_.contains(form.Shared());
        isSurprised_ = std::exchange(wasOnlyRead_, isOnlyRead) || isUnasked;
    }

    // A modal component only closes the frame of its keys when it is updated itself.
    const Ref<ui::Keypad> keypad = Canvas::GetInstance().GetFocusKeypad();
    const bool isModal = keypad != Canvas::GetInstance().CurrentKeypad();
    const auto isPressed = [&](int32_t keys) {
        return isModal ? (keypad->GetComingPulse() & keys) != 0 : keypad->GetKeyPulse(keys);
    };
    if (isPressed(kMoves)) {
        areForgotten_ = false;
        forgottenUntil_ = 0;
    }
    const bool isClicked = IsClicked(), isSelected = isPressed(Canvas::KEY_SELECT);

    // Who reads page by page pauses longer, and may go on when there is no page left. But where his own keys
    // have led him, he presses again because nothing has happened, and means it.
    const bool isAware = areForgotten_ && !isSurprised_;
    const int64_t pause = isOnlyRead ? kPage : isAware ? kAgain : kPause;
    if (isSelected || (isClicked && !isAware)) forgottenUntil_ = std::max(forgottenUntil_, now + pause);
    if (isSelected && areForgotten_ && !isOnlyRead) {
        keypad->CheckKeyPulse(Canvas::KEY_SELECT);
        if (isModal) keypad->ForgetComingPulse(Canvas::KEY_SELECT);
    }
    // Last, since a key may have waited for a slow frame to end.
    if (now >= forgottenUntil_) areForgotten_ = false;
}

}  // namespace tarnwick::velto::teskel::form
