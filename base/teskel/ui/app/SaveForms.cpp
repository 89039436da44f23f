/*
 * Remembers the living forms of the stack by weak pointers, which don't keep them alive, and later
 * compares them with the form on top.
 */
#include "base/teskel/ui/app/SaveForms.h"

#include <algorithm>

#include "base/teskel/form/FormManagerBase.h"

namespace tarnwick::velto::teskel::ui {

using form::FormManagerBase;

void SaveForms::Capture() {
    forms_.clear();
    const FormManagerBase* const manager = FormManagerBase::GetInstance();
    for (int32_t i = 0; manager && i < manager->GetFormsNum(); ++i) {
        const auto form = manager->GetForm(i);
        if (form->IsAlive()) forms_.push_back(form.Shared());
    }
}

bool SaveForms::IsOnTop() const {
    const FormManagerBase* const manager = FormManagerBase::GetInstance();
    if (!manager) return true;
    const auto top = manager->GetTopForm();
    // An expired pointer locks to null, so a missing top is ruled out first.
    return top && std::any_of(forms_.begin(), forms_.end(),
                              [&](const auto& form) { return form.lock() == top.Shared(); });
}

bool SaveForms::HaveLeft() const {
    const FormManagerBase* const manager = FormManagerBase::GetInstance();
    // Two forms may be a remembered one under a window; a single unknown form means they have
    // left.
    return manager && manager->GetFormsNum() < 2 && !IsOnTop();
}

}  // namespace tarnwick::velto::teskel::ui
