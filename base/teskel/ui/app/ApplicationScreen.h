// What the application object knows of its screen: the usable size, the scale that fits the game's 240 × 240
// design into it, the orientation, and a lowered resolution that the game may ask for.
#pragma once

#include <cstdint>
#include <limits>

#include "base/teskel/type/Point.h"
#include "base/teskel/type/Size.h"

namespace tarnwick::velto::teskel::ui {

class ApplicationScreen {
public:
    // In pixels. The second pair is the size at full resolution.
    static int32_t GetWidth();
    static int32_t GetHeight();
    int32_t GetWidth2() const { return AtFullResolution(GetWidth()); }
    int32_t GetHeight2() const { return AtFullResolution(GetHeight()); }

    // In percent: at 100 one unit of the design is one pixel.
    float GetScaleRatio(bool forceAuto = false) const;
    void SetScaleRatio(float ratio) { fixedScaleRatio_ = ratio; }  // NaN: whatever fits the screen

    // What the game's view keeps at least, in units of the design.
    type::Size GetViewport() const { return viewport_; }
    void SetViewport(int32_t width, int32_t height) { viewport_ = {width, height}; }

    // The part of a wide screen that the game uses has a limit.
    static void SetScreenLimit(bool enable);
    static bool ScreenLimit() { return screenLimit_; }

    // Where the mouse points. Only the desktop store's edition knows a pointer beside the fingers; elsewhere
    // it is empty.
    static type::Point GetMouseCursor();
    static void SetMouseCursor(const type::Point& point) { mouseCursor_ = point; }

    // ---- Orientation: 0 portrait, 1 landscape, 2 and 3 the same upside down
    int32_t GetOrientation() const;
    bool IsSide() const { return GetOrientation() % 2 == 1; }
    // Also takes 90, 180 and 270; anything else counts as 0. A window can't be turned: a wish that doesn't
    // fit its shape changes nothing.
    void SetOrientation(int32_t code);
    void ResetOrientation() { SetOrientation(0); }
    static bool IsAutoOrientation() { return true; }  // the player may make a window upright at any time

    // ---- Resolution, in percent of the full one
    float GetResolutionScaleRatio() const { return resolutionScaleRatio_; }
    void SetResolutionScaleRatio(float ratio);
    // The ratio that leaves the shorter side half of its lines, rounded up to a multiple of 240.
    float GetHalfResolutionScaleRatio() const;

protected:
    void KeepResolution();  // after the window has changed its size

private:
    int32_t AtFullResolution(int32_t length) const;
    void LowerResolution(const type::Size& full);

    static inline bool screenLimit_ = false;
    static inline type::Point mouseCursor_ = type::Point::Null;

    float fixedScaleRatio_ = std::numeric_limits<float>::quiet_NaN();
    float resolutionScaleRatio_ = 100;
    type::Size resolution_;  // what the screen was set to
    type::Size viewport_{240, 240};
    int32_t orientation_ = 0;
};

}  // namespace tarnwick::velto::teskel::ui
