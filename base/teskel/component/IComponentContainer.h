// What holds components: forms, and components themselves. Looks them up by class, by name, or by both.
#pragma once

#include <functional>
#include <vector>

#include "base/TypeInfo.h"
#include "base/teskel/component/UIComponent.h"

namespace tarnwick::velto::teskel::component {

class IComponentContainer {
public:
    using List = std::vector<Ref<UIComponent>>;
    using Matches = std::function<bool(const UIComponent&)>;

    virtual ~IComponentContainer() = default;

    virtual List& Components() = 0;  // in the order in which they were added
    virtual Ref<UIComponent> AddComponent(const Ref<UIComponent>& component, UIComponent::DisplayModes mode,
                                          int32_t layer) = 0;
    virtual void RemoveComponent(const Ref<UIComponent>& component) = 0;
    // All that match, or only the first.
    virtual List FindComponents(const Matches& matches, bool onlyFirst) = 0;

    template <class T>
    Ref<T> AddComponent(const Ref<T>& component) {
        AddComponent(component, component->DefaultDisplayMode, component->DefaultLayer);
        return component;
    }

    // Of a class or one derived from it; null when there is none.
    template <class T>
    Ref<T> GetComponent() {
        return As<T>(First([](const UIComponent& c) { return dynamic_cast<const T*>(&c) != nullptr; }));
    }
    template <class T>
    Ref<T> GetComponent(const String& name) {
        return As<T>(First(
            [&](const UIComponent& c) { return dynamic_cast<const T*>(&c) != nullptr && c.Name == name; }));
    }
    template <class T>
    std::vector<Ref<T>> GetComponents() {
        std::vector<Ref<T>> found;
        for (const auto& c : FindComponents(
                 [](const UIComponent& c) { return dynamic_cast<const T*>(&c) != nullptr; }, false))
            found.push_back(As<T>(c));
        return found;
    }

    Ref<UIComponent> GetComponent(const String& name) {
        return First([&](const UIComponent& c) { return c.Name == name; });
    }
    // Of exactly this class.
    Ref<UIComponent> GetComponent(const TypeInfo& type) {
        return First([&](const UIComponent& c) { return c.GetType() == &type; });
    }
    Ref<UIComponent> GetComponent(const TypeInfo& type, const String& name) {
        return First([&](const UIComponent& c) { return c.GetType() == &type && c.Name == name; });
    }
    List GetComponents(const TypeInfo& type) {
        return FindComponents([&](const UIComponent& c) { return c.GetType() == &type; }, false);
    }

private:
    Ref<UIComponent> First(const Matches& matches) {
        const List found = FindComponents(matches, true);
        return found.empty() ? Ref<UIComponent>() : found.front();
    }
};

}  // namespace tarnwick::velto::teskel::component
