// What the framework's components derive from: one that is enabled, and as large as the game's view.
#pragma once

#include "base/teskel/component/UIComponent.h"

namespace tarnwick::velto::framework::component {

class ComponentBase : public teskel::component::UIComponent {
protected:
    explicit ComponentBase(String name);
};

}  // namespace tarnwick::velto::framework::component
