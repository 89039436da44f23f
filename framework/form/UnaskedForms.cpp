#include "framework/form/UnaskedForms.h"

#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/input/Keypad.h"
#include "host/Clock.h"

namespace tarnwick::velto::framework::form {

using teskel::form::FormBase;
using teskel::ui::Canvas;

void UnaskedForms::Add(VfFormBase& form) {
    constexpr int32_t kHalfASecond = 10;
    if (host::Clock::IsFrameTime() && !ProgramsAreSlowToo) return;
    std::erase_if(unnoticed_, [](const auto& entry) { return entry.first.expired(); });
    unnoticed_[Ref<FormBase>(RefTo(&form)).Shared()] = kHalfASecond;
    Canvas::GetInstance().SetInputGuard(form, true);
}

bool UnaskedForms::IsUnnoticed(const Ref<FormBase>& form) {
    return !unnoticed_.empty() && unnoticed_.contains(form.Shared());
}

void UnaskedForms::BeforeUpdate(VfFormBase& form) {
    if (unnoticed_.empty()) return;
    const auto entry = unnoticed_.find(Ref<FormBase>(RefTo(&form)).Shared());
    if (entry == unnoticed_.end()) return;
    Canvas& canvas = Canvas::GetInstance();
    canvas.ClearKeyBuffer();
    canvas.GetFocusKeypad()->ClearKeyBuffer();  // a key that is still held would move its cursor later
    if (--entry->second > 0) return;
    canvas.SetInputGuard(form, false);
    unnoticed_.erase(entry);
}

}  // namespace tarnwick::velto::framework::form
