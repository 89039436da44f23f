// A screen that has a back key, and runs the components that a test shows on it.
#pragma once

#include "framework/component/TouchKinds.h"
#include "tests/framework/ScreenFixture.h"

namespace tarnwick::velto::framework {

// Whoever replaces onUpdate or onDraw of the screen in a test also replaces the running of the
// components, and has to call them again if they are still needed.
class ComponentFixture : public ScreenFixture {
protected:
    ComponentFixture() {
        component::CreateTouchKinds();
        canvas().RegistBackSoftLabel(ui::VfSoftLabel::MODORU.Name);
        RunComponents(*screen);
    }
    // An error logged on purpose has to be cleared by the test itself, or it fails here.
    ~ComponentFixture() override { EXPECT_THAT(errors(), testing::IsEmpty()); }

    // The handlers hold the form by reference and are stored in that same form, so they add no
    // ownership.
    static void RunComponents(PlayedForm& form) {
        form.captions[1] = ui::VfSoftLabel::MODORU.Id;
        form.onUpdate = [&form] { form.UpdateComponents(); };
        form.onDraw = [&form](Graphics& g) { form.DrawComponents(g); };
    }

    template <class Component>
    Ref<Component> Show(const Ref<Component>& component) {
        screen->AddComponent(component);
        Frames(2);
        return component;
    }
    // The release between two keys makes the same key count twice in a row.
    void Keys(const std::vector<std::string>& keys) {
        for (const std::string& key : keys) {
            Play("hold " + key);
            Play("release " + key);
        }
    }
};

}  // namespace tarnwick::velto::framework
