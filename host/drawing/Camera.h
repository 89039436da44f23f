#pragma once

#include <cstdint>
#include <memory>

#include "host/drawing/Texture.h"
#include "host/drawing/Values.h"

namespace tarnwick::host {

// Renders into a target once a frame, before the screen is painted. Offscreen pictures of the game derive
// from it: they lay themselves out in LateUpdate() and draw in Render(). A camera takes part from its
// construction on, unless it was made for single renders. UI thread only.
class Camera {
public:
    enum class When { EveryFrame, OnDemand };

    explicit Camera(int32_t order, When when = When::EveryFrame);  // lower orders render first
    virtual ~Camera();
    Camera(const Camera&) = delete;
    Camera& operator=(const Camera&) = delete;

    std::shared_ptr<RenderTarget> target;  // none: the camera rests
    float halfHeight = 0;                  // of the part it sees, in pixels
    Point position;                        // the middle of that part
    bool clearAll = false;  // to transparent black before each render; else only depth and stencil
    // The part that will be shown, from the target's top left corner. Nothing beyond is cleared or drawn.
    int32_t usedWidth = INT32_MAX, usedHeight = INT32_MAX;

    struct Blur {
        bool enabled = false;
        int32_t iterations = 1;
        float spread = 1;
    } blur;  // softens the target after each render

    void RenderNow();

    // One frame of all cameras, for the frame loop.
    static void LateUpdateAll();
    static void RenderAll();

protected:
    // What holds this camera. It is kept until a render has ended, even if the render lets go of it.
    virtual std::shared_ptr<void> Owner() { return nullptr; }
    virtual void LateUpdate() {}
    virtual void Render() = 0;  // draws go to the target, in the camera's space

private:
    const int32_t order_;
};

}  // namespace tarnwick::host
