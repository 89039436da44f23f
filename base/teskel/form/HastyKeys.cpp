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
void HastyKeys::FollowClicks(int64_t now) {
    constexpr int64_t kPause = Clock::kTicksPerSecond / 2;
    constexpr float kSpot = 16;  // pixels
    const auto touches = host::Input::Current().Touches();
    if (touches.empty()) return;
    const host::Point at = touches.front().at, last = std::exchange(spot_, at);
    if (std::abs(at.x - last.x) > kSpot || std::abs(at.y - last.y) > kSpot) areForgotten_ = false;
    forgottenUntil_ = now + kPause;
}

void HastyKeys::BeforeUpdate(const Ref<FormBase>& form) {
    constexpr int64_t kPause = Clock::kTicksPerSecond * 3 / 10;
    constexpr int32_t kMoves = Canvas::KEY_LEFT | Canvas::KEY_RIGHT | Canvas::KEY_UP | Canvas::KEY_DOWN |
                               Canvas::KEY_SOFT1 | Canvas::KEY_SOFT2;
    if (Clock::IsFrameTime() && !UnaskedForms::ProgramsAreSlowToo) return;
    const int64_t now = Clock::Ticks();
    // A new form is one that the player has just opened, perhaps on his quick way through known menus. What
    // comes up by itself is another matter, unless it is only read, page by page: that has no soft keys.
    const bool isUnasked = UnaskedForms::Contains(form);
    if (std::exchange(top_, form.Shared()).lock() != form.Shared())
        areForgotten_ = form->IsUpdated() || isUnasked;

    const Ref<ui::Keypad> keypad = Canvas::GetInstance().GetFocusKeypad();
    if (keypad->GetKeyPulse(kMoves)) forgottenUntil_ = 0;
    if (now >= forgottenUntil_) areForgotten_ = false;
    FollowClicks(now);

    if (!keypad->GetKeyPulse(Canvas::KEY_SELECT)) return;
    forgottenUntil_ = std::max(forgottenUntil_, now + kPause);
    const bool isOnlyRead = isUnasked && form->GetRightSoftLabel().IsNullOrEmpty();
    if (areForgotten_ && !isOnlyRead) keypad->CheckKeyPulse(Canvas::KEY_SELECT);
}

}  // namespace tarnwick::velto::teskel::form
