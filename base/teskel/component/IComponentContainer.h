// What holds components: forms, and components themselves. Looks them up by class, by name, or by both.
// Include UIComponent.h to use it.
#pragma once

#include <functional>
#include <vector>

#include "base/TypeInfo.h"

namespace tarnwick::velto::teskel::component {

class UIComponent;

enum class DisplayModes : int32_t {
    Form,   // drawn and updated with its form or parent
    Float,  // drawn above all forms, and updated whichever is on top
    Manual  // updated with its form or parent, and drawn when its owner says so
};

class IComponentContainer {
public:
    using List = std::vector<Ref<UIComponent>>;
    using Matches = std::function<bool(const UIComponent&)>;

    virtual ~IComponentContainer() = default;

    virtual List& Components() = 0;  // in the order in which they were added
    virtual Ref<UIComponent> AddComponent(const Ref<UIComponent>& component, DisplayModes mode,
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
        return As<T>(First([](const auto& c) { return dynamic_cast<const T*>(&c) != nullptr; }));
    }
    template <class T>
    Ref<T> GetComponent(const String& name) {
        return As<T>(
            First([&](const auto& c) { return dynamic_cast<const T*>(&c) != nullptr && c.Name == name; }));
    }
    template <class T>
    std::vector<Ref<T>> GetComponents() {
        std::vector<Ref<T>> found;
        for (const auto& c :
             FindComponents([](const auto& c) { return dynamic_cast<const T*>(&c) != nullptr; }, false))
            found.push_back(As<T>(c));
        return found;
    }

    Ref<UIComponent> GetComponent(const String& name);
    // Of exactly this class.
    Ref<UIComponent> GetComponent(const TypeInfo& type);
    Ref<UIComponent> GetComponent(const TypeInfo& type, const String& name);
    List GetComponents(const TypeInfo& type);

private:
    Ref<UIComponent> First(const Matches& matches);
};

}  // namespace tarnwick::velto::teskel::component
