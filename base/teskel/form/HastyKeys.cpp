#include "base/teskel/form/HastyKeys.h"

#include <utility>

#include "base/teskel/form/UnaskedForms.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/input/Keypad.h"
#include "host/Clock.h"

namespace tarnwick::velto::teskel::form {

using host::Clock;
using ui::Canvas;

void HastyKeys::BeforeUpdate(const Ref<FormBase>& form) {
    constexpr int64_t kPause = Clock::kTicksPerSecond * 3 / 10;
    if (Clock::IsFrameTime() && !UnaskedForms::ProgramsAreSlowToo) return;
    const int64_t now = Clock::Ticks();
    // A new form is one that the player has just opened, perhaps on his quick way through known menus.
    if (std::exchange(top_, form.Shared()).lock() != form.Shared()) areForgotten_ = form->IsUpdated();
    if (now - pressed_ >= kPause) areForgotten_ = false;

    const Ref<ui::Keypad> keypad = Canvas::GetInstance().GetFocusKeypad();
    if (!keypad->GetKeyPulse(Canvas::KEY_SELECT)) return;
    pressed_ = now;
    if (areForgotten_) keypad->CheckKeyPulse(Canvas::KEY_SELECT);
}

}  // namespace tarnwick::velto::teskel::form
