// A component's own picture, for those that take too long to draw straight onto the screen, like a world. The
// target exists while this is enabled and the component is in a container; it calls the component to paint.
#pragma once

#include "base/Ref.h"

namespace tarnwick::velto::teskel::graphics {
class Offscreen;
}
namespace tarnwick::velto::teskel::ui {
class Image;
}

namespace tarnwick::velto::teskel::component {

class UIComponent;

class UIOffscreen {
public:
    explicit UIOffscreen(UIComponent& component) : component_(component) {}
    ~UIOffscreen() { Release(); }
    UIOffscreen(const UIOffscreen&) = delete;
    UIOffscreen& operator=(const UIOffscreen&) = delete;

    // A change makes a new target.
    bool Enable() const { return enable_; }
    int32_t Order() const { return order_; }
    int32_t Density() const { return density_; }
    void SetEnable(bool enable) { Change(enable_, enable); }
    void SetOrder(int32_t order) { Change(order_, order); }
    void SetDensity(int32_t density) { Change(density_, density); }

    // Null without a target.
    const Ref<graphics::Offscreen>& Object() const { return object_; }
    Ref<ui::Image> Image() const;

private:
    friend class UIComponent;

    template <class T>
    void Change(T& setting, T value) {
        if (setting == value) return;
        setting = value;
        Reset();
    }
    void Reset();
    void Release();

    UIComponent& component_;
    bool enable_ = false;
    int32_t order_ = 0;
    int32_t density_ = 1;
    Ref<graphics::Offscreen> object_;
};

}  // namespace tarnwick::velto::teskel::component
