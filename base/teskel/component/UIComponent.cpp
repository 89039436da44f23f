#include "base/teskel/component/UIComponent.h"

#include "base/teskel/form/FormBase.h"

namespace tarnwick::velto::teskel::component {

void UIComponent::InvokeRemoveComponent() {
    if (!Form) return;
    const auto self = RefTo(this);  // the list may hold the last other reference
    std::erase(Form->Components(), self);
    Form = nullptr;
}

}  // namespace tarnwick::velto::teskel::component
