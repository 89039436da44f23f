// For components that are drawn by one static call in every paint, as if they had no state. The first call
// makes the component and gives it to whoever is drawing; later calls find it there by its name.
#pragma once

#include "base/teskel/form/FormBase.h"
#include "base/teskel/form/FormManagerBase.h"

namespace tarnwick::velto::framework::component {

// The component that is drawn or updated at this moment, else the form; null without any.
inline teskel::component::IComponentContainer* CurrentContainer() {
    if (const auto& current = teskel::component::UIComponent::Current) return current.Get();
    return teskel::form::FormManagerBase::Current().Get();
}

template <class T, class Make>
Ref<T> FindOrAdd(teskel::component::IComponentContainer& container, const String& name, Make make) {
    if (const Ref<T> found = container.GetComponent<T>(name)) return found;
    const Ref<T> made = make();
    container.AddComponent(made, teskel::component::DisplayModes::Manual, 0);
    return made;
}

template <class T, class Make>
Ref<T> FindOrAdd(const String& name, Make make) {
    teskel::component::IComponentContainer* container = CurrentContainer();
    if (!container) ThrowNullReference();
    return FindOrAdd<T>(*container, name, make);
}

}  // namespace tarnwick::velto::framework::component
