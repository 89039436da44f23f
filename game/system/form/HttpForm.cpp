/*
 * Registers the game's form under the framework's HttpForm and turns an error text into a dialog
 * that the form pushes.
 */
#include "game/system/form/HttpForm.h"

#include "game/form/SubForm.h"

namespace tarnwick::system::form {

const TypeInfo& HttpForm::Type() {
    static const TypeInfo type =
        TypeInfo::Class<HttpForm>(u"system.form.HttpForm", &velto::framework::system::form::HttpForm::Type());
    return type;
}

void HttpForm::ShowError(const String& text) {
    Push(tarnwick::form::SubForm::MakeDialog(text));
}

}  // namespace tarnwick::system::form
