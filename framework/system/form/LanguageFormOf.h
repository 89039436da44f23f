// The form behind the title's language button: it hands the packs that can be chosen to the language panel,
// waits, acts on the answer and leaves. It shows nothing of its own. Each floor derives its form from it,
// says in kShowsGlyph whether the button names a controller's key, and tells an error in its own way:
//
//     class LanguageForm : public LanguageFormOf<LanguageForm, VfFormBase> { … static void Tell(…); };
#pragma once

#include "base/teskel/surface/TouchEvent.h"
#include "framework/form/FormManager.h"
#include "framework/system/form/LanguageChoice.h"

namespace tarnwick::velto::framework::system::form {

template <class Form, class Base>
class LanguageFormOf : public Base {
public:
    using Graphics = teskel::ui::Graphics;
    using TouchEvent = teskel::surface::TouchEvent;

    static constexpr int32_t FORMID_LANGUAGE = 908;

    String ToString() const override { return u"LanguageForm"; }

    // Draws nothing where the language can't be changed. `callback` runs after each change.
    static void DrawButton(Graphics& g, std::function<void()> callback, int32_t anchor,
                           const teskel::type::Point& offset = {}) {
        const teskel::type::Point at = LanguageChoice::ButtonPlace(anchor);
        DrawButton(g, at.X + offset.X, at.Y + offset.Y, std::move(callback));
    }
    static void DrawButton(Graphics& g, int32_t x, int32_t y, std::function<void()> callback) {
        LanguageChoice::DrawButton(g, x, y, std::move(callback), Form::kShowsGlyph);
    }
    // False when the touch was for the button.
    static bool OnTouchButton(const TouchEvent& e) {
        if (!LanguageChoice::IsButton(e)) return true;
        if (e.type == TouchEvent::TYPE_UP) framework::form::FormManager::GetInstance().Push(New<Form>());
        return false;
    }

    LanguageFormOf() : Base(FORMID_LANGUAGE, framework::form::FormStyles::Dialog) {}

    bool Init() override {
        Base::Init();
        choice_.Init();
        return true;
    }
    bool Update() override {
        if (choice_.Update()) this->Pop();
        return true;
    }

private:
    static void OpenAgain(const String& error) {
        const auto again = New<Form>();
        again->choice_.SetAfterFailure();
        framework::form::FormManager::GetInstance().Push(again);
        Form::Tell(error);
    }

    LanguageChoice choice_{*this, OpenAgain};
};

}  // namespace tarnwick::velto::framework::system::form
