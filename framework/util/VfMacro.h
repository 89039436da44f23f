// Shorthands for drawing code.
#pragma once

#include "base/teskel/ui/draw/Graphics.h"

namespace tarnwick::velto::framework::util {

// Forwards to Graphics::GetColorOfRGB at compile time or run time; a colour without alpha gets
// 255.
struct VfMacro {
    static constexpr int32_t RGB(int32_t r, int32_t g, int32_t b, int32_t a = 255) {
        return teskel::ui::Graphics::GetColorOfRGB(r, g, b, a);
    }
};

}  // namespace tarnwick::velto::framework::util
