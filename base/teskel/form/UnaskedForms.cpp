#include "base/teskel/form/UnaskedForms.h"

#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/input/Keypad.h"
#include "host/Clock.h"
#include "host/input/Input.h"

namespace tarnwick::velto::teskel::form {

using ui::Canvas;

int32_t UnaskedForms::HalfASecond() {
    constexpr int32_t kUpdates = 11;  // the first comes before the first picture
    return !host::Clock::IsFrameTime() || AlsoForPrograms ? kUpdates : 0;
}

void UnaskedForms::Add(FormBase& form) {
    std::erase_if(deafUpdates_, [](const auto& entry) { return entry.first.expired(); });
    deafUpdates_[Ref<FormBase>(RefTo(&form)).Shared()] = HalfASecond();
    Canvas::GetInstance().SetInputGuard(form, HalfASecond() > 0);
}

bool UnaskedForms::Contains(const Ref<FormBase>& form) {
    return deafUpdates_.contains(form.Shared());
}

bool UnaskedForms::IsDeaf(const Ref<FormBase>& form) {
    const auto entry = deafUpdates_.find(form.Shared());
    return entry != deafUpdates_.end() && entry->second > 0;
}

void UnaskedForms::BeforeUpdate(const Ref<FormBase>& form) {
    if (!IsDeaf(form)) return;
    Canvas& canvas = Canvas::GetInstance();
    canvas.ClearKeyBuffer();
    canvas.GetFocusKeypad()->ClearKeyBuffer();  // a key that is still held would move its cursor later
    host::Input::Current().ForgetWaiting();
    if (--deafUpdates_[form.Shared()] > 0) return;
    canvas.SetInputGuard(*form, false);
    canvas.SetInputGuardJoystick();  // a button that is held now would count when it is released
}

}  // namespace tarnwick::velto::teskel::form
