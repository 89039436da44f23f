#include "base/teskel/form/DialogForm.h"

#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/ui/app/Dialog.h"
#include "base/teskel/ui/app/IApplication.h"

namespace tarnwick::velto::teskel::form {

using ui::Dialog;
using ui::IApplication;

const TypeInfo& DialogForm::Type() {
    static const TypeInfo type = TypeInfo::Class<DialogForm>(u"velto.teskel.form.DialogForm");
    return type;
}

void DialogForm::Start(int32_t type, const String& title, const String& message, const String& cmds) {
    if (FormManagerBase* forms = FormManagerBase::GetInstance())
        forms->Push(New<DialogForm>(type, title, message, cmds));
}

DialogForm::DialogForm(int32_t type, String title, String message, String cmds)
    : FormBase(FORMID_DIALOG),
      type_(type),
      title_(std::move(title)),
      message_(std::move(message)),
      cmds_(std::move(cmds)) {
    dialogResult_ = kOpen;
}

bool DialogForm::Init() {
    if (IApplication* application = IApplication::GetCurrentApp())
        application->StartGUI_Dialog(type_, title_, message_, cmds_);
    return true;
}

bool DialogForm::Update() {
    IApplication* application = IApplication::GetCurrentApp();
    if (!application || !application->IsEndGUI()) return true;
    dialogResult_ = application->GetGUI_Result();
    return Pop();
}

bool DialogForm::Finish() {
    if (const Ref<Dialog> dialog = Dialog::Current()) dialog->Finish(dialogResult_);
    return true;
}

}  // namespace tarnwick::velto::teskel::form
