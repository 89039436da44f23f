// The parts of the screen together: draws them in their order, and offers a touch to the areas of all of them
// in one order of priority. The framework's subclass lays them out; the canvas holds the one manager, and the
// form stack calls it in every update and every paint. UI thread only.
#pragma once

#include <vector>

#include "base/teskel/surface/PaintRects.h"
#include "base/teskel/surface/SurfaceBase.h"
#include "base/teskel/type/Rect.h"

namespace tarnwick::velto::teskel::surface {

class SurfaceManagerBase {
public:
    std::vector<Ref<SurfaceBase>> surfaceList_;            // a later one is drawn over an earlier one
    static inline SurfaceBase* currentSurface_ = nullptr;  // the one being drawn

    SurfaceManagerBase() = default;
    virtual ~SurfaceManagerBase();  // the canvas forgets it
    SurfaceManagerBase(const SurfaceManagerBase&) = delete;
    SurfaceManagerBase& operator=(const SurfaceManagerBase&) = delete;

    static SurfaceBase* CurrentSurface() { return currentSurface_; }
    const std::vector<Ref<SurfaceBase>>& GetSurfaceList() const { return surfaceList_; }
    type::Rect GetBoundingRect() const;  // around all of them

    // ---- One paint, in this order
    void ClearTouchComponent();
    void DoAdjustSurfaceLayout();
    void BeginTouchRegist(ui::Graphics& g);
    virtual void Draw(ui::Graphics& g);
    void EndTouchRegist(ui::Graphics& g);
    virtual void DrawComponents(ui::Graphics& g);  // shows developers where the touch areas are

    // ---- The update: what the fingers did since the last one becomes events of the last paint's areas
    void DoEvents();
    bool CheckTouchRightComponent(float x, float y) const;  // an area there answers the right mouse button

    // ---- Keys, which every surface hears of
    void OnKeyDown(int32_t key);
    void OnKeyUp(int32_t /*key*/) {}
    void OnKeyDown(int32_t keyCode, const ui::KeyEvent& event);
    void OnKeyUp(int32_t keyCode, const ui::KeyEvent& event);

    // ---- The strip at the bottom that some phones keep for themselves
    static bool IsDrawAutoSafeArea();
    static void UpdateAutoSafeArea();
    static int32_t GetAutoSafeArea(int32_t index);  // left, top, right, bottom, in pixels

    // ---- Whether what forms draw is collected and drawn in one go, and clipped then
    static inline bool autoGLRender_ = false, autoGLRenderClipEnable_ = false;
    static void SetAutoGLRender(bool use, bool clipEnable) {
        autoGLRender_ = use, autoGLRenderClipEnable_ = clipEnable;
    }
    static bool IsAutoGLRender() { return autoGLRender_; }

    // ---- The device turns the screen by itself
    void CheckScreenRotation(bool /*skip*/ = false) {}
    void DisposeRotatingBuffer() {}
    bool CheckRotatingBuffer() const { return false; }
    bool CheckNativeRotation() const { return true; }
    bool IsRotating() const { return false; }

protected:
    virtual void AdjustSurfaceLayout() = 0;

private:
    void OfferTouch();
    static void DrawSurface(ui::Graphics& g, SurfaceBase& surface);

    static inline Array<int32_t> safeArea_;

    std::vector<Ref<TouchComponent>> components_;  // of all surfaces, during a touch frame
    PaintRects paintRects_;
};

}  // namespace tarnwick::velto::teskel::surface
