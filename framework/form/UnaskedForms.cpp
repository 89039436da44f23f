/*
 * Keeps a countdown of updates for forms that come up unasked, during which typed keys are thrown
 * away. Add starts it and may raise the input guard, each BeforeUpdate takes one off, and the call
 * that reaches 0 lowers the guard.
 */
#include "framework/form/UnaskedForms.h"

#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/input/Keypad.h"
#include "host/Clock.h"

namespace tarnwick::velto::framework::form {

using teskel::form::FormBase;
using teskel::ui::Canvas;

void UnaskedForms::Add(VfFormBase& form) {
    constexpr int32_t kHalfASecond = 10;
    const bool isNoticed = host::Clock::IsFrameTime() && !ProgramsAreSlowToo;
    // The keys are weak, so an entry can outlast its form; such entries are dropped here.
    std::erase_if(forms_, [](const auto& entry) { return entry.first.expired(); });
    forms_[Ref<FormBase>(RefTo(&form)).Shared()] = isNoticed ? 0 : kHalfASecond;
    if (!isNoticed) Canvas::GetInstance().SetInputGuard(form, true);
}

bool UnaskedForms::Contains(const Ref<FormBase>& form) {
    return forms_.contains(form.Shared());
}

bool UnaskedForms::IsUnnoticed(const Ref<FormBase>& form) {
    const auto entry = forms_.find(form.Shared());
    return entry != forms_.end() && entry->second > 0;
}

void UnaskedForms::BeforeUpdate(VfFormBase& form) {
    const auto entry = forms_.find(Ref<FormBase>(RefTo(&form)).Shared());
    if (entry == forms_.end() || entry->second == 0) return;
    Canvas& canvas = Canvas::GetInstance();
    canvas.ClearKeyBuffer();
    canvas.GetFocusKeypad()->ClearKeyBuffer();  // a key that is still held would move its cursor later
    // From 10, the tenth call gets here with 0. The entry stays, so Contains is still true.
    if (--entry->second == 0) canvas.SetInputGuard(form, false);
}

}  // namespace tarnwick::velto::framework::form
