/*
 * Answers for the size, scale and orientation of the screen and can run it at a lower resolution.
 * resolutionScaleRatio_ is a percentage, with 100 for full size, and resolution_ remembers the
 * last size that was set. KeepResolution compares that with the actual size and lowers it again
 * when the two have drifted apart.
 */
#include "base/teskel/ui/app/ApplicationScreen.h"

#include <algorithm>
#include <cmath>

#include "base/Number.h"
#include "base/common/cfg/Config.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/surface/SurfaceManagerBase.h"
#include "base/teskel/ui/app/UiThread.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/diagnostics/DisplayMetrics.h"
#include "host/drawing/Screen.h"

namespace tarnwick::velto::teskel::ui {

using common::cfg::Config;
using native::VeltoPlugin;
using type::Size;

namespace {

constexpr int32_t kDesignSize = 240;
constexpr float kRounding = 0.01f;  // what a product of ratios may lose of a whole pixel

// 1080 lines at two thirds may come out slightly below 720, and cutting the fraction would then
// give 719; the small addition prevents that.
int32_t Percent(int32_t length, float ratio) {
    return ToInt(static_cast<float>(length) * ratio / 100 + kRounding);
}

}  // namespace

int32_t ApplicationScreen::GetWidth() {
    return VeltoPlugin::GetAppWidth();
}

int32_t ApplicationScreen::GetHeight() {
    return VeltoPlugin::GetAppHeight();
}

// The reverse of Percent: 540 at a ratio of 50 gives 1080.
int32_t ApplicationScreen::AtFullResolution(int32_t length) const {
    return ToInt(static_cast<float>(length) * 100 / resolutionScaleRatio_ + kRounding);
}

float ApplicationScreen::GetScaleRatio(bool forceAuto) const {
    // NaN means that no ratio is fixed. A fixed one shrinks with the resolution: 4 at 50 percent
    // becomes 2.
    if (!forceAuto && !std::isnan(fixedScaleRatio_)) return fixedScaleRatio_ * resolutionScaleRatio_ / 100;
    return VeltoPlugin::GetScaleRatio(kDesignSize, kDesignSize);
}

void ApplicationScreen::SetScreenLimit(bool enable) {
    screenLimit_ = enable;
    surface::SurfaceManagerBase* manager = Canvas::GetInstance().surfaceManager_;
    // With no surface manager yet, only the flag is kept.
    if (manager) manager->DoAdjustSurfaceLayout();
}

type::Point ApplicationScreen::GetMouseCursor() {
    const bool points = Config::APPLI_TYPE == Config::APPLITYPE_STEAM &&
                        Canvas::GetCurrentInputDevice() == Canvas::InputDevices::Mouse;
    return points ? mouseCursor_ : type::Point::Null;
}

int32_t ApplicationScreen::GetOrientation() const {
    const int32_t shape = GetWidth() < GetHeight() ? 0 : 1;
    // Even codes are upright and odd ones wide. A stored 2 on a wide screen contradicts its shape,
    // so 1 is returned instead.
    return orientation_ % 2 == shape ? orientation_ : shape;
}

// Takes quarter turns or degrees, and stores 0 for any other code.
void ApplicationScreen::SetOrientation(int32_t code) {
    switch (code) {
        case 1:
        case 90:
            orientation_ = 1;
            break;
        case 2:
        case 180:
            orientation_ = 2;
            break;
        case 3:
        case 270:
            orientation_ = 3;
            break;
        default:
            orientation_ = 0;
    }
}

void ApplicationScreen::SetResolutionScaleRatio(float ratio) {
    if (ratio == resolutionScaleRatio_) return;
    UiThread::RunOnUiThread([&] {
        const Size full{GetWidth2(), GetHeight2()};
        // LowerResolution reads the ratio from this member, so it must be set before the call.
        resolutionScaleRatio_ = ratio;
        LowerResolution(full);
    });
}

void ApplicationScreen::KeepResolution() {
    const Size screen{GetWidth(), GetHeight()};
    // At 50 percent, a screen that has gone from 960 by 540 back to 1920 by 1080 counts as full
    // size and is halved again.
    if (resolutionScaleRatio_ != 100 && screen != resolution_) LowerResolution(screen);
}

void ApplicationScreen::LowerResolution(const Size& full) {
    resolution_ = {Percent(full.Width, resolutionScaleRatio_), Percent(full.Height, resolutionScaleRatio_)};
    host::Screen::SetSize(resolution_.Width, resolution_.Height);
    util::DisplayMetrics::Update();
}

float ApplicationScreen::GetHalfResolutionScaleRatio() const {
    const int32_t lines = std::min(GetWidth2(), GetHeight2());
    // For 1080 lines this is 108000 / 480 = 225, rounded up to the multiple 3; 3 * 240 = 720 lines
    // are 66.7 percent. 480 lines give exactly 100, so 1 and 50 percent. At 240 or fewer the
    // result is 100.
    const int32_t percent = lines * 100 / (2 * kDesignSize);
    const int32_t multiple = percent / 100 + (percent % 100 < 1 ? 0 : 1);
    return std::min(100.0f, static_cast<float>(multiple * kDesignSize) * 100 / static_cast<float>(lines));
}

}  // namespace tarnwick::velto::teskel::ui
