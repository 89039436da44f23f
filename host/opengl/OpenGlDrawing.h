#pragma once

#include <cstdint>
#include <memory>

#include "host/drawing/Drawing.h"

namespace tarnwick::host {

// The device that draws with OpenGL 3.1, the same for the window and for headless runs. Whoever opens a
// display makes a core context, keeps it current, and installs a device made for it. The device goes before
// its context.
class OpenGlDrawing : public Drawing {
public:
    static std::unique_ptr<OpenGlDrawing> Make();

    // Stretches the screen's picture over the context's own framebuffer, that of the window.
    virtual void Show(int32_t windowWidth, int32_t windowHeight) = 0;
};

}  // namespace tarnwick::host
