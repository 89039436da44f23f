/*
 * Registers the language form under MyFormBase and, since Tell is static and has no form to push
 * from, shows errors through the FormManager.
 */
#include "game/system/form/LanguageForm.h"

#include "game/form/SubForm.h"

namespace tarnwick::system::form {

const TypeInfo& LanguageForm::Type() {
    static const TypeInfo type =
        TypeInfo::Class<LanguageForm>(u"system.form.LanguageForm", &MyFormBase::Type());
    return type;
}

void LanguageForm::Tell(const String& error) {
    velto::framework::form::FormManager::GetInstance().Push(tarnwick::form::SubForm::MakeDialog(error));
}

}  // namespace tarnwick::system::form
