#include "base/teskel/form/HastyKeys.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/teskel/form/UnaskedForms.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/input/Keypad.h"
#include "host/Clock.h"

namespace tarnwick::velto::teskel::form {

using host::Clock;
using ui::Canvas;

namespace {

// The keys that the form is about to hear. A modal component closes the frame of its keys only when it is
// updated itself.
class Keys {
public:
    bool ArePressed(int32_t keys) const {
        return isModal_ ? (keypad_->GetComingPulse() & keys) != 0 : keypad_->GetKeyPulse(keys);
    }
    void Forget(int32_t key) const { keypad_->ForgetPress(key); }

private:
    const Ref<ui::Keypad> keypad_ = Canvas::GetInstance().GetFocusKeypad();
    const bool isModal_ = keypad_ != Canvas::GetInstance().CurrentKeypad();
};

bool IsForPeople() {
    return !Clock::IsFrameTime() || UnaskedForms::ProgramsAreSlowToo;
}

}  // namespace

void HastyKeys::Add(Forms& forms, FormBase& form) {
    std::erase_if(forms, [](const auto& other) { return other.expired(); });
    forms.insert(Ref<FormBase>(RefTo(&form)).Shared());
}

void HastyKeys::ForgetOn(FormBase& form) {
    Add(guarded_, form);
}

bool HastyKeys::IsForgottenOn(const Ref<FormBase>& form) {
    return IsForPeople() && guarded_.contains(form.Shared());
}

void HastyKeys::AddPages(FormBase& form) {
    Add(paged_, form);
}

// A click on one spot goes on with the last; one anywhere else is meant for what lies there. The first in a
// list often only marks what the next one chooses.
bool HastyKeys::FollowClick() {
    constexpr float kSpot = 16;  // pixels
    const std::optional<host::Point> at = Canvas::GetTouchInGameView();
    if (!at) return false;
    const host::Point last = std::exchange(spot_, *at);
    if (std::abs(at->x - last.x) > kSpot || std::abs(at->y - last.y) > kSpot) areForgotten_ = false;
    return true;
}

// Who reads page by page takes his time, and may go on when there is no page left. But where his own keys
// have led him, he presses again because nothing has happened, and means it.
int64_t HastyKeys::Pause(bool isClicked) {
    constexpr int64_t kUsual = Clock::kTicksPerSecond / 2;
    const bool isAware = areForgotten_ && !isSurprised_ && !isClicked;
    return isOnlyRead_ ? 3 * kUsual : isAware ? kUsual * 7 / 10 : kUsual;
}

void HastyKeys::BeforeUpdate(const Ref<FormBase>& form) {
    constexpr int32_t kMoves = Canvas::KEY_LEFT | Canvas::KEY_RIGHT | Canvas::KEY_UP | Canvas::KEY_DOWN |
                               Canvas::KEY_SOFT1 | Canvas::KEY_SOFT2;
    if (!IsForPeople()) return;
    const bool isUnasked = UnaskedForms::Contains(form);
    if (std::exchange(top_, form.Shared()).lock() != form.Shared()) {
        isSurprised_ = isUnasked || isOnlyRead_;
        // A new form is one that he has just opened, perhaps on his quick way through known menus.
        areForgotten_ = form->IsUpdated() || isUnasked || guarded_.contains(form.Shared());
    }
    isOnlyRead_ = isUnasked && form->IsUpdated() &&
                  (form->GetRightSoftLabel().IsNullOrEmpty() || paged_.contains(form.Shared()));

    const Keys keys;
    if (keys.ArePressed(kMoves)) {
        areForgotten_ = false;
        forgottenUntil_ = 0;
    }
    const bool isClicked = FollowClick(), isSelected = keys.ArePressed(Canvas::KEY_SELECT);
    const int64_t now = Clock::Ticks();
    if (isSelected || isClicked) forgottenUntil_ = std::max(forgottenUntil_, now + Pause(isClicked));
    if (isSelected && areForgotten_ && !isOnlyRead_) keys.Forget(Canvas::KEY_SELECT);
    // Last, since a key may have waited for a slow frame to end.
    if (now >= forgottenUntil_) areForgotten_ = false;
}

}  // namespace tarnwick::velto::teskel::form
