// The stack of forms, as the rules of the game reach it.
#include "framework/form/FormManager.h"
#include "game/ui/AppData.h"

namespace tarnwick::ui {

using velto::framework::form::FormManager;
using velto::teskel::form::FormBase;

bool AppData::IsTopForm(const FormBase& form) {
    return FormManager::GetInstance().GetTopForm().Get() == &form;
}

bool AppData::Push(const Ref<FormBase>& form) {
    FormManager& forms = FormManager::GetInstance();
    return forms.Push(forms.GetCurrentForm(), form, false);
}

}  // namespace tarnwick::ui
