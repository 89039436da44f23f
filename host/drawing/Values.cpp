#include "host/drawing/Values.h"

#include <algorithm>

namespace tarnwick::host {

int32_t ToArgb(const Color& color) {
    const auto channel = [](float value) {
        // The small addition lets each of the 256 values survive the way to float and back.
        return static_cast<uint32_t>(std::clamp(value * 255.0f + 0.001f, 0.0f, 255.0f));
    };
    return static_cast<int32_t>(channel(color.a) << 24 | channel(color.r) << 16 | channel(color.g) << 8 |
                                channel(color.b));
}

Color FromArgb(int32_t argb) {
    const auto channel = [argb](int shift) { return static_cast<float>(argb >> shift & 0xFF) / 255.0f; };
    return {channel(16), channel(8), channel(0), channel(24)};
}

}  // namespace tarnwick::host
