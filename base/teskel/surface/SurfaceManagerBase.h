// The parts of the screen, such as the game's view and the pad below it: where they lie, what is drawn on
// them, and which of their touch areas a finger meets. The canvas holds the one manager.
#pragma once

#include <memory>
#include <vector>

#include "base/teskel/surface/SurfaceBase.h"

namespace tarnwick::velto::teskel::ui {
class Graphics;
}

namespace tarnwick::velto::teskel::surface {

class SurfaceManagerBase {
public:
    std::vector<std::unique_ptr<SurfaceBase>> surfaceList_;  // a later one is drawn over an earlier one
    static inline SurfaceBase* currentSurface_ = nullptr;    // the one being drawn
    // Whether what forms draw is collected and drawn in one go, and clipped then.
    static inline bool autoGLRender_ = false, autoGLRenderClipEnable_ = false;

    virtual ~SurfaceManagerBase() = default;

    virtual void DoAdjustSurfaceLayout() {}
    virtual void DoEvents() {}  // offers the queued touches to the areas of the last paint

    // ---- One paint, in this order
    virtual void ClearTouchComponent() {}
    virtual void BeginTouchRegist(ui::Graphics&) {}
    virtual void Draw(ui::Graphics&) {}
    virtual void EndTouchRegist(ui::Graphics&) {}
    virtual void DrawComponents(ui::Graphics&) {}
};

}  // namespace tarnwick::velto::teskel::surface
