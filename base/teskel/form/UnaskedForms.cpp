#include "base/teskel/form/UnaskedForms.h"

#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/input/Keypad.h"
#include "host/Clock.h"
#include "host/input/Input.h"

namespace tarnwick::velto::teskel::form {

using ui::Canvas;

void UnaskedForms::Add(FormBase& form, bool isAsked) {
    constexpr int32_t kHalfASecond = 11;  // the first update comes before the first picture
    const bool isForPeople = !host::Clock::IsFrameTime() || AlsoForPrograms;
    form.deafUpdates_ = isForPeople ? kHalfASecond : 0;
    Canvas::GetInstance().SetInputGuard(form, isForPeople && !isAsked);
}

void UnaskedForms::BeforeUpdate(const Ref<FormBase>& form) {
    if (!IsDeaf(form)) return;
    Canvas& canvas = Canvas::GetInstance();
    // Who asks for a press takes it away from the form. Z presses a second key along with select.
    const bool selects = canvas.CheckKeyPulse(Canvas::KEY_SELECT);
    form->deafUpdates_ = !selects && canvas.GetKeyPulse(~Canvas::KEY_SELECT) ? 0 : form->deafUpdates_ - 1;
    if (!canvas.CheckInputGuard()) return;
    canvas.ClearKeyBuffer();
    canvas.GetFocusKeypad()->ClearKeyBuffer();  // a key that is still held would move its cursor later
    host::Input::Current().ForgetWaiting();
    if (IsDeaf(form)) return;
    canvas.SetInputGuard(*form, false);
    canvas.SetInputGuardJoystick();  // a button that is held now would count when it is released
}

}  // namespace tarnwick::velto::teskel::form
