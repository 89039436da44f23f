#include "game/system/form/LanguageForm.h"

#include "base/teskel/surface/TouchEvent.h"
#include "framework/form/FormManager.h"
#include "game/form/SubForm.h"

namespace tarnwick::system::form {

using velto::framework::form::FormManager;
using velto::framework::system::form::LanguageChoice;

const TypeInfo& LanguageForm::Type() {
    static const TypeInfo type =
        TypeInfo::Class<LanguageForm>(u"system.form.LanguageForm", &MyFormBase::Type());
    return type;
}

void LanguageForm::DrawButton(Graphics& g, std::function<void()> callback, int32_t anchor) {
    const velto::teskel::type::Point at = LanguageChoice::ButtonPlace(anchor);
    DrawButton(g, at.X, at.Y, std::move(callback));
}

void LanguageForm::DrawButton(Graphics& g, int32_t x, int32_t y, std::function<void()> callback) {
    LanguageChoice::DrawButton(g, x, y, std::move(callback), false);
}

bool LanguageForm::OnTouchButton(const TouchEvent& e) {
    if (!LanguageChoice::IsButton(e)) return true;
    if (e.type == TouchEvent::TYPE_UP) FormManager::GetInstance().Push(New<LanguageForm>());
    return false;
}

bool LanguageForm::Init() {
    MyFormBase::Init();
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
    FormManager::GetInstance().Push(tarnwick::form::SubForm::MakeDialog(error));
}

}  // namespace tarnwick::system::form
