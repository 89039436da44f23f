// The sheets of `demo kit`. Each is a form that its index opens, and has a row in the table of Kit.cpp. They
// run in the game's own application after its boot, so all pictures and records are there.
#pragma once

#include "framework/form/VfFormBase.h"
#include "tools/demo/FormsDemo.h"

namespace tarnwick::data {
class Character;
}

namespace tarnwick::demo::kit {

using Form = velto::framework::form::VfFormBase;
using velto::framework::form::FormStyles;

// In the language of the run, which TARNWICK_LANGUAGE chooses.
String Say(const String& japanese, const String& english);

data::Character& Somebody(int32_t place);  // in the table, whose ids have gaps

// Has a back key, and runs its components. A whole screen is painted sky blue first.
class Sheet : public Form {
public:
    explicit Sheet(FormStyles style = FormStyles::Action) : Form(style) {}

    bool Update() final;
    void Draw(Graphics& g) final;

protected:
    virtual void Step() {}
    virtual void Paint(Graphics&) {}  // below the components

    static bool Pressed(int32_t key);
    void OnUpdateSoftLabel(int32_t& left, int32_t& right) override;
};

// ---- Windows.cpp
Ref<Form> OpenWindow();
Ref<Form> OpenMenus();
Ref<Form> OpenQuestion();
Ref<Form> OpenLongMessage();
Ref<Form> OpenNews();
Ref<Form> OpenEvents();
Ref<Form> OpenTalk();
Ref<Form> OpenGift();
Ref<Form> OpenMainMenu();
Ref<Form> OpenManual();
Ref<Form> OpenNameEntry();

// ---- Widgets.cpp
Ref<Form> OpenPopups();
Ref<Form> OpenButtons();

// ---- Drawings.cpp
Ref<Form> OpenDrawings();

}  // namespace tarnwick::demo::kit
