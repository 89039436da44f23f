// One part of the screen, with the touch areas that were registered on it while it was drawn. So far what
// forms ask of it.
#pragma once

#include <functional>

#include "base/teskel/surface/TouchEvent.h"

namespace tarnwick::velto::teskel::form {
class FormBase;
}

namespace tarnwick::velto::teskel::surface {

class SurfaceBase {
public:
    // Sees the events of its form first; false when it used one up.
    using TouchEventHook = std::function<bool(const TouchEvent&)>;

    virtual ~SurfaceBase() = default;

    float x_ = 0, y_ = 0, width_ = 0, height_ = 0;  // pixels of the screen

    virtual String GetTypeName() const { return u"SurfaceBase"; }
    virtual bool IsGameSurface() const { return false; }
    virtual int32_t GetGameWidth() const { return 0; }  // in units of the design
    virtual int32_t GetGameHeight() const { return 0; }

    // ---- Touch areas
    bool registTouch = false;  // whether drawing registers them now
    virtual void SetTouchRegistEnable(bool enable) { registTouch = enable; }
    virtual bool CanForceRegistTouch(const form::FormBase&) const {
        return false;
    }  // also below the top form
    virtual void ClearTouchComponent() {}
    // Whether the area is touched now, or was in the last touch.
    virtual bool CheckTouch(int32_t /*id*/, int32_t /*value*/) const { return false; }
    virtual void AddTouchComponent(int32_t /*id*/, float /*x*/, float /*y*/, float /*width*/,
                                   float /*height*/, int32_t /*value*/,
                                   std::shared_ptr<TouchOption> /*option*/) {}

    virtual void RegistTouchEventHook(const form::FormBase&, TouchEventHook) {}
    virtual void UnregistTouchEventHook(const form::FormBase&) {}
};

}  // namespace tarnwick::velto::teskel::surface
