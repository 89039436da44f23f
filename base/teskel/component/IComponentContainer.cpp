/*
 * Turns lookups by name, class or both into predicates for FindComponents, which each container
 * implements for its own components.
 */
#include "base/teskel/component/UIComponent.h"

namespace tarnwick::velto::teskel::component {

Ref<UIComponent> IComponentContainer::GetComponent(const String& name) {
    return First([&](const UIComponent& c) { return c.Name == name; });
}

Ref<UIComponent> IComponentContainer::GetComponent(const TypeInfo& type) {
    // Compares the addresses of the type objects, so a component of a derived class doesn't match,
    // unlike in the template lookups.
    return First([&](const UIComponent& c) { return c.GetType() == &type; });
}

Ref<UIComponent> IComponentContainer::GetComponent(const TypeInfo& type, const String& name) {
    return First([&](const UIComponent& c) { return c.GetType() == &type && c.Name == name; });
}

IComponentContainer::List IComponentContainer::GetComponents(const TypeInfo& type) {
    return FindComponents([&](const UIComponent& c) { return c.GetType() == &type; }, false);
}

// The search may stop at its first match; an empty result becomes null.
Ref<UIComponent> IComponentContainer::First(const Matches& matches) {
    const List found = FindComponents(matches, true);
    return found.empty() ? nullptr : found.front();
}

}  // namespace tarnwick::velto::teskel::component
