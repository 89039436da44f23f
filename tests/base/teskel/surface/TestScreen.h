// Surfaces that draw what a test says and write down their events. The canvas has them while they live.
#pragma once

#include <functional>
#include <string>

#include "base/teskel/surface/SurfaceManagerBase.h"
#include "base/teskel/ui/input/Canvas.h"

namespace tarnwick::velto::teskel::surface {

// A callback that is left empty is skipped, so a test sets only the one it wants to watch.
class TestSurface : public SurfaceBase {
public:
    void Draw(ui::Graphics& g) override {
        if (onDraw) onDraw(g);
    }
    void OnTouchEvent(const TouchEvent& e) override {
        if (onTouch) onTouch(e);
    }
    bool IsGameSurface() const override { return true; }
    void RotateClear() override {}

    std::function<void(ui::Graphics&)> onDraw;
    std::function<void(const TouchEvent&)> onTouch;
};

class TestScreen : public SurfaceManagerBase {
public:
    // The canvas is one shared instance, so a screen built later takes the place of the one before
    // it.
    TestScreen() { ui::Canvas::GetInstance().SetSurfaceManager(this); }

    template <class Surface = TestSurface>
    Surface& Add(int32_t x, int32_t y, int32_t width, int32_t height) {
        const Ref<Surface> surface = New<Surface>();
        surface->SetLocation(x, y);
        surface->SetSize(width, height);
        // The list holds a reference of its own, which is why a plain reference can be returned:
        // it stays good for as long as the surface is in surfaceList_.
        surfaceList_.push_back(surface);
        return *surface;
    }
    // Without a stack of forms.
    void Paint(ui::Graphics& g) {
        // Draw has to run between the begin and the end of the touch registration, and after the
        // touch component of the last paint is cleared.
        ClearTouchComponent();
        BeginTouchRegist(g);
        Draw(g);
        EndTouchRegist(g);
    }
    void DrawComponents(ui::Graphics&) override {}

protected:
    void AdjustSurfaceLayout() override {}
};

}  // namespace tarnwick::velto::teskel::surface
