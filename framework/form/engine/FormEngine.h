// Behaviour that is attached to a form: it is called before and after each of the form's own calls, and is
// asked first about touches and soft keys. The framework's ready-made screens are engines, so that a game's
// form can have one without deriving from it. Engines are made through their roles, see VeltoEngine.
#pragma once

#include <optional>

#include "base/teskel/surface/TouchValue.h"
#include "framework/form/FormStyles.h"
#include "framework/form/ThreadController.h"
#include "framework/ui/VfSoftLabel.h"

namespace tarnwick::velto::teskel::surface {
struct TouchEvent;
}
namespace tarnwick::velto::teskel::ui {
class Graphics;
}

namespace tarnwick::velto::framework::form {

class VfFormBase;

namespace engine {

class FormEngine : public Object {
public:
    using Graphics = teskel::ui::Graphics;
    using TouchEvent = teskel::surface::TouchEvent;
    using TouchValue = teskel::surface::TouchValue;

    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    VfFormBase* Form = nullptr;    // while it is attached to one
    Ref<ThreadController> Thread;  // null unless the engine has jobs
    int32_t Frame = 0;             // updates that ran to their end
    bool OwnerDraw = false;        // it is drawn inside its form's own drawing
    bool CustomSoft = false;       // the form chooses the soft keys alone

    ThreadController::States ThreadState() const;
    void ShowForm(FormStyles style);  // in a plain form of its own, on top of the stack

    // False from PreUpdate or PreDraw skips the form's call and the engine's after it.
    virtual void PreInit() {}
    virtual void PostInit() {}
    virtual bool PreUpdate() { return true; }
    virtual void PostUpdate() {}
    virtual bool PreDraw(Graphics&) { return true; }
    virtual void PostDraw(Graphics&) {}
    virtual void PreFinish() {}
    virtual void PostFinish() {}

    // Values that the engine doesn't know are passed on to the form.
    virtual TouchValue GetTouchValue(int32_t /*type*/, int32_t /*index*/) { return TouchValue::Empty; }
    virtual bool SetTouchValue(int32_t /*type*/, int32_t /*value*/) { return false; }  // true: taken
    virtual bool OnTouchEvent(const TouchEvent&) { return true; }                      // false: taken
    virtual void GetSoftLabels(std::optional<ui::SoftButton>& /*left*/,
                               std::optional<ui::SoftButton>& /*right*/) {}

protected:
    FormEngine() = default;

private:
    friend class form::VfFormBase;

    bool updated_ = false;  // the last update ran to its end and is not counted yet
};

}  // namespace engine
}  // namespace tarnwick::velto::framework::form
