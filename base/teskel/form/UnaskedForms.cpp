#include "base/teskel/form/UnaskedForms.h"

#include <utility>

#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/input/Keypad.h"
#include "host/Clock.h"
#include "host/input/Input.h"

namespace tarnwick::velto::teskel::form {

using host::Clock;
using ui::Canvas;

namespace {

void ForgetAllInput() {
    Canvas& canvas = Canvas::GetInstance();
    canvas.ClearKeyBuffer();
    canvas.GetFocusKeypad()->ClearKeyBuffer();  // a key that is still held would move its cursor later
    host::Input::Current().ForgetWaiting();
}

}  // namespace

void UnaskedForms::Add(FormBase& form) {
    Watch(form, false);
}

void UnaskedForms::AddQuestion(FormBase& form) {
    Watch(form, true);
}

void UnaskedForms::Watch(FormBase& form, bool isQuestion) {
    std::erase_if(forms_, [](const auto& entry) { return entry.first.expired(); });
    const bool isNoticed = Clock::IsFrameTime() && !ProgramsAreSlowToo;
    forms_[Ref<FormBase>(RefTo(&form)).Shared()] = {.isNoticed = isNoticed, .isQuestion = isQuestion};
    if (!isNoticed) Canvas::GetInstance().SetInputGuard(form, true);
}

bool UnaskedForms::Contains(const Ref<FormBase>& form) {
    const auto entry = forms_.find(form.Shared());
    return entry != forms_.end() && !entry->second.isQuestion;
}

bool UnaskedForms::IsUnnoticed(const Ref<FormBase>& form) {
    const auto entry = forms_.find(form.Shared());
    return entry != forms_.end() && !entry->second.isNoticed;
}

void UnaskedForms::BeforeUpdate(const Ref<FormBase>& form) {
    constexpr int64_t kHalfASecond = Clock::kTicksPerSecond / 2;
    const bool wasCovered = std::exchange(top_, form.Shared()).lock() != form.Shared();
    if (!IsUnnoticed(form)) return;
    ForgetAllInput();
    Sight& sight = forms_[form.Shared()];
    if (wasCovered) sight = {.isQuestion = sight.isQuestion};
    if (!std::exchange(sight.isPainted, true)) return;
    const int64_t now = Clock::Ticks();
    if (sight.since == 0) sight.since = sight.wentOnAt = now;
    // Who is still laying a row hasn't looked up yet, but he will soon. Who clicks looks where he points.
    const bool isKeyHeld = Canvas::GetInstance().IsAnyInput() && !Canvas::GetTouchInGameView();
    if (sight.isQuestion && isKeyHeld && now - sight.since < 3 * kHalfASecond) sight.wentOnAt = now;
    if (now - sight.wentOnAt < kHalfASecond) return;
    sight.isNoticed = true;
    Canvas& canvas = Canvas::GetInstance();
    canvas.SetInputGuard(*form, false);
    canvas.SetInputGuardJoystick();  // its buttons count when they are released
}

void UnaskedForms::StayHidden(FormBase& form) {
    const auto entry = forms_.find(Ref<FormBase>(RefTo(&form)).Shared());
    if (entry != forms_.end()) entry->second.isPainted = false;
}

}  // namespace tarnwick::velto::teskel::form
