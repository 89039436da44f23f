// The choice of the language as a form of the game: its button has no mark for a controller, and what went
// wrong is told in one of the game's own windows.
#pragma once

#include "framework/system/form/LanguageFormOf.h"
#include "game/form/MyFormBase.h"

namespace tarnwick::system::form {

class LanguageForm
    : public velto::framework::system::form::LanguageFormOf<LanguageForm, tarnwick::form::MyFormBase> {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    static constexpr bool kShowsGlyph = false;
    static void Tell(const String& error);
};

}  // namespace tarnwick::system::form
