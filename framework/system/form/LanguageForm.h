// The choice of the language as the framework's title engine offers it.
//
//     LanguageForm::DrawButton(g, [this] { Reload(); }, Graphics::ANCHOR_RIGHT);     when the title draws
//     if (!LanguageForm::OnTouchButton(e)) return false;                             when it is touched
#pragma once

#include "framework/system/form/LanguageFormOf.h"

namespace tarnwick::velto::framework::system::form {

class LanguageForm : public LanguageFormOf<LanguageForm, framework::form::VfFormBase> {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    static constexpr bool kShowsGlyph = true;
    static void Tell(const String& error);
};

}  // namespace tarnwick::velto::framework::system::form
