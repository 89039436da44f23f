// A piece of a screen that draws itself and takes touches: a button, a menu, a scroll bar. So far what forms
// ask of it.
#pragma once

#include "base/Ref.h"

namespace tarnwick::velto::teskel::ui {
class Graphics;
}
namespace tarnwick::velto::teskel::form {
class FormBase;
}

namespace tarnwick::velto::teskel::component {

class UIComponent : public Object {
public:
    enum class DisplayModes : int32_t {
        Form,   // drawn and updated with its form
        Float,  // drawn above all forms
        Manual  // updated with its form, and drawn when its owner says so
    };

    explicit UIComponent(String name) : Name(std::move(name)) {}

    String Name;
    DisplayModes DisplayMode = DisplayModes::Form;
    DisplayModes DefaultDisplayMode = DisplayModes::Form;
    int32_t Layer = 0;
    int32_t DefaultLayer = 0;
    form::FormBase* Form = nullptr;

    virtual void Update() {}
    virtual void Draw(ui::Graphics&) {}

    // Called by the container: it was added, and it shall leave.
    virtual void InvokeAddComponent() {}
    virtual void InvokeRemoveComponent();
};

}  // namespace tarnwick::velto::teskel::component
