// A demonstration whose screens are forms of the framework, with the view and the pad of the game.
#pragma once

#include "base/teskel/ui/app/IApplication.h"
#include "framework/component/WorldComponent.h"
#include "framework/form/FormManager.h"

namespace tarnwick::demo {

class FormsDemo : public velto::teskel::ui::IApplication {
public:
    using Form = velto::framework::form::VfFormBase;

    template <class FirstForm>
    static std::shared_ptr<host::Application> Make() {
        const auto demo = std::make_shared<FormsDemo>([] { return Ref<Form>(New<FirstForm>()); });
        return {demo, &demo->Callbacks()};
    }

    explicit FormsDemo(Ref<Form> (*makeFirst)()) : makeFirst_(makeFirst) {}
    ~FormsDemo() override;

private:
    void OnAwake() override;
    void OnCreate() override;
    void OnLoadResources() override;
    void OnUpdate() override;
    void OnDraw() override { forms_.OnDraw(); }

    Ref<Form> (*const makeFirst_)();
    velto::framework::form::FormManager forms_;
};

// ---- What screens share, also those in a running game

void Tell(const String& what);  // on the terminal, where tests read it
void FillView(velto::framework::component::WorldComponent& world);
void MoveByKeys(velto::framework::world::Camera& camera);  // the arrows, and 1 and 3 for the zoom

}  // namespace tarnwick::demo
