// The base of every screen and window of the game. It has at hand what they all work with and how they word
// their texts, opens dialogs, and lets touch areas read and change the settings.
#pragma once

#include "framework/form/VfFormBase.h"
#include "game/Wording.h"

namespace tarnwick {

namespace velto::framework::form {
class FormManager;
}
namespace surface {
class GamePad;
class GameView;
}  // namespace surface
namespace ui {
class AppData;
}

namespace form {

class SubForm;

class MyFormBase : public velto::framework::form::VfFormBase, public Wording {
public:
    using FormStyles = velto::framework::form::FormStyles;

    explicit MyFormBase(FormStyles style) : VfFormBase(style) {}
    MyFormBase(int32_t id, FormStyles style) : VfFormBase(id, style) {}

    bool Init() override;  // subclasses begin their own with it

    // Set by Init.
    ui::AppData* apdat_ = nullptr;
    velto::framework::form::FormManager* formMan_ = nullptr;
    surface::GameView* view_ = nullptr;
    surface::GamePad* pad_ = nullptr;

    // ---- Dialogs over this form. The texts of the choices are separated by tabs; a dialog with choices is
    // kept in dialog_.
    using VfFormBase::Push;
    bool Push(const String& text, OnDialogResultDelegate onResult = {});
    bool Push(const String& text, const String& choices, int32_t select,
              OnDialogResultDelegate onResult = {});
    bool Push(const String& text, const String& choices, OnDialogResultDelegate onResult) {
        return Push(text, choices, 0, std::move(onResult));
    }
    static constexpr int32_t kYes = 0, kNo = 1;
    // Asks a question with these two answers. `onCancel` runs if the player backs out.
    bool Ask(const String& question, int32_t select, std::function<void()> onYes,
             std::function<void()> onCancel = {});
    Ref<SubForm> sub_() const;  // dialog_, if that is a window
    void SetSub(const Ref<SubForm>& window);

    static bool HasSite();  // whether there is a page for the key "ｻｲﾄ" to open

    // ---- Touches. They read and write a field of the form, or one of the settings.
    int32_t GetTouchValue(int32_t type, int32_t index) override;
    void SetTouchValue(int32_t type, int32_t value) override;

protected:
    // The field for that kind of touch value; null for the settings.
    virtual int32_t* TouchedField(int32_t /*kind*/) { return nullptr; }
};

}  // namespace form
}  // namespace tarnwick
