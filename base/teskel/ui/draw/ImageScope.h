// For the context's own files: puts an image's render queue and position into force until the end of its
// draw.
#pragma once

#include "base/teskel/ui/draw/Graphics.h"

namespace tarnwick::velto::teskel::ui {

class Graphics::ImageScope {
public:
    ImageScope(Graphics& g, int32_t queue, float& x, float& y)
        : g_(g), hasQueue_(queue != 0), isLocal_(g.CheckLocalMatrix()) {
        if (hasQueue_) g_.PushRenderQueue(queue + g_.GetRenderQueue());
        if (isLocal_) g_.BeginRenderMatrix(x, y);
    }
    ~ImageScope() {
        if (isLocal_) g_.EndRenderMatrix();
        if (hasQueue_) g_.PopRenderQueue();
    }
    ImageScope(const ImageScope&) = delete;
    ImageScope& operator=(const ImageScope&) = delete;

private:
    Graphics& g_;
    const bool hasQueue_, isLocal_;
};

}  // namespace tarnwick::velto::teskel::ui
