// The choice of the language as a form of the game: its button has no mark for a controller, and what went
// wrong is told in one of the game's own windows.
#pragma once

#include "framework/system/form/LanguageChoice.h"
#include "game/form/MyFormBase.h"

namespace tarnwick::system::form {

class LanguageForm : public tarnwick::form::MyFormBase {
public:
    static constexpr int32_t FORMID_LANGUAGE = 908;

    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }
    String ToString() const override { return u"LanguageForm"; }

    // Nothing where the language can't be changed. `callback` runs each time that it was.
    static void DrawButton(Graphics& g, std::function<void()> callback, int32_t anchor);
    static void DrawButton(Graphics& g, int32_t x, int32_t y, std::function<void()> callback);
    static bool OnTouchButton(const TouchEvent& e);  // false when the touch was for the button

    LanguageForm() : MyFormBase(FORMID_LANGUAGE, FormStyles::Dialog) {}

    bool Init() override;
    bool Update() override;

private:
    static void OpenAgain(const String& error);

    velto::framework::system::form::LanguageChoice choice_{*this, OpenAgain};
};

}  // namespace tarnwick::system::form
