// Size and density of the display, as last asked for. The application refreshes them now and then.
#pragma once

#include <cstdint>

namespace tarnwick::velto::teskel::util {

class DisplayMetrics {
public:
    static void Update();

    static int32_t WidthPixels() { return widthPixels_; }
    static int32_t HeightPixels() { return heightPixels_; }

    // Those of the phone that the game's window stands for.
    static float Density() { return 1.6f; }  // relative to 160 dots per inch
    static int32_t DensityDPI() { return 240; }
    static float ScaledDensity() { return 1.6f; }  // for fonts
    static float XDPI() { return 1.6f; }
    static float YDPI() { return 1.6f; }

private:
    static inline int32_t widthPixels_ = 0, heightPixels_ = 0;
};

}  // namespace tarnwick::velto::teskel::util
