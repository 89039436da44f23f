// The stack of forms and what lies over them, as the rules of the game reach it.
#include "framework/component/ToastComponent.h"
#include "framework/form/FormManager.h"
#include "game/Announcements.h"
#include "game/ui/AppData.h"
#include "game/ui/TouchGuide.h"

namespace tarnwick::ui {

using velto::framework::form::FormManager;
using velto::teskel::form::FormBase;

// Gives the game's rules their way to the form stack: asking for the top form, pushing a form
// above the current one, and closing the menus. A refused action ends in AbortDialog, which shows
// a red toast and opens no form. The touch guide lies in the base class under a more general type,
// hence the cast when it is read.
Ref<TouchGuide> AppData::touchGuide_() const {
    return Cast<TouchGuide>(VfAppData::touchGuide_);
}

void AppData::SetTouchGuide(const Ref<TouchGuide>& guide) {
    VfAppData::touchGuide_ = guide;
}

// Compares addresses, so another form of the same kind doesn't count.
bool AppData::IsTopForm(const FormBase& form) {
    return FormManager::GetInstance().GetTopForm().Get() == &form;
}

bool AppData::Push(const Ref<FormBase>& form) {
    FormManager& forms = FormManager::GetInstance();
    return forms.Push(forms.GetCurrentForm(), form, false);
}

bool AppData::RemoveAllMenuForms() {
    Screens().CloseMenus();
    return true;
}

bool AppData::AbortDialog(const String& text) {
    using velto::framework::component::ToastComponent;
    ToastComponent::Add(text, ToastComponent::Colors::Red);
    return true;
}

// The amount is ignored; only a null text is replaced by the default wording.
bool AppData::LackMoney(int64_t, const String& text) {
    return AbortDialog(text.IsNull() ? String(u"お金が足りません") : text);
}

bool AppData::LackPoint(int64_t, const String& text) {
    return AbortDialog(text.IsNull() ? String(u"研究ポイントが足りません") : text);
}

}  // namespace tarnwick::ui
