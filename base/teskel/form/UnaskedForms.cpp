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
    form->deafUpdates_--;
    Canvas& canvas = Canvas::GetInstance();
    if (!form->CheckMainWindow()) canvas.touchCancel_ = true;
    canvas.CheckKeyPulse(Canvas::KEY_SELECT);  // who asks for a press takes it away from the form
    if (!canvas.CheckInputGuard()) return;
    canvas.ClearKeyBuffer();
    canvas.GetFocusKeypad()->ClearKeyBuffer();  // a key that is still held would move its cursor later
    host::Input::Current().ForgetWaiting();
    if (IsDeaf(form)) return;
    canvas.SetInputGuard(*form, false);
    canvas.SetInputGuardJoystick();  // a button that is held now would count when it is released
}

}  // namespace tarnwick::velto::teskel::form
