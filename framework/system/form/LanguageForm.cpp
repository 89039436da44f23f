#include "framework/system/form/LanguageForm.h"

#include "base/teskel/surface/TouchEvent.h"
#include "base/teskel/ui/app/Dialog.h"
#include "framework/form/FormManager.h"

namespace tarnwick::velto::framework::system::form {

using framework::form::FormManager;

const TypeInfo& LanguageForm::Type() {
    static const TypeInfo type =
        TypeInfo::Class<LanguageForm>(u"velto.framework.system.form.LanguageForm", &VfFormBase::Type());
    return type;
}

LanguageForm::LanguageForm() : VfFormBase(FORMID_LANGUAGE, framework::form::FormStyles::Dialog) {}

void LanguageForm::DrawButton(Graphics& g, std::function<void()> callback, int32_t anchor,
                              const teskel::type::Point& offset) {
    const teskel::type::Point at = LanguageChoice::ButtonPlace(anchor);
    DrawButton(g, at.X + offset.X, at.Y + offset.Y, std::move(callback));
}

void LanguageForm::DrawButton(Graphics& g, int32_t x, int32_t y, std::function<void()> callback) {
    LanguageChoice::DrawButton(g, x, y, std::move(callback), true);
}

bool LanguageForm::OnTouchButton(const TouchEvent& e) {
    if (!LanguageChoice::IsButton(e)) return true;
    if (e.type == TouchEvent::TYPE_UP) FormManager::GetInstance().Push(New<LanguageForm>());
    return false;
}

bool LanguageForm::Init() {
    VfFormBase::Init();
    choice_.Init();
    return true;
}

bool LanguageForm::Update() {
    if (choice_.Update()) Pop();
    return true;
}

void LanguageForm::OpenAgain(const String& error) {
    const auto again = New<LanguageForm>();
    again->choice_.SetAfterFailure();
    FormManager::GetInstance().Push(again);
    teskel::ui::Dialog::TellError(error);
}

}  // namespace tarnwick::velto::framework::system::form
