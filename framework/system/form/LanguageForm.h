// The title screen's button for the language, and what happens behind it: this form hands the packs that can
// be chosen to the language panel, waits, acts on the answer and leaves. It shows nothing of its own.
//
//     LanguageForm::DrawButton(g, [this] { Reload(); }, Graphics::ANCHOR_RIGHT);     when the title draws
//     if (!LanguageForm::OnTouchButton(e)) return false;                             when it is touched
#pragma once

#include "framework/system/form/LanguageChoice.h"

namespace tarnwick::velto::framework::system::form {

class LanguageForm : public framework::form::VfFormBase {
public:
    static constexpr int32_t FORMID_LANGUAGE = 908;

    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }
    String ToString() const override { return u"LanguageForm"; }

    // Nothing where the language can't be changed. `callback` runs each time that it was.
    static void DrawButton(Graphics& g, std::function<void()> callback, int32_t anchor,
                           const teskel::type::Point& offset = {});
    static void DrawButton(Graphics& g, int32_t x, int32_t y, std::function<void()> callback);
    static bool OnTouchButton(const TouchEvent& e);  // false when the touch was for the button

    LanguageForm();

    bool Init() override;
    bool Update() override;

private:
    static void OpenAgain(const String& error);

    LanguageChoice choice_{*this, OpenAgain};
};

}  // namespace tarnwick::velto::framework::system::form
