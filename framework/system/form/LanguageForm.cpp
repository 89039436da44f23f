/*
 * Gives the title engine's language form its runtime type, as a child of the framework's form
 * base, and tells a failed download in an error dialog once the form has been pushed again.
 */
#include "framework/system/form/LanguageForm.h"

#include "base/teskel/ui/app/Dialog.h"

namespace tarnwick::velto::framework::system::form {

const TypeInfo& LanguageForm::Type() {
    static const TypeInfo type = TypeInfo::Class<LanguageForm>(u"velto.framework.system.form.LanguageForm",
                                                               &framework::form::VfFormBase::Type());
    return type;
}

void LanguageForm::Tell(const String& error) {
    teskel::ui::Dialog::TellError(error);
}

}  // namespace tarnwick::velto::framework::system::form
