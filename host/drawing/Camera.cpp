#include "host/drawing/Camera.h"

#include <algorithm>
#include <exception>
#include <vector>

#include "host/Errors.h"
#include "host/drawing/Drawing.h"

namespace tarnwick::host {
namespace {

std::vector<Camera*> cameras;  // those that render every frame, in their order

// Cameras come and go while others lay themselves out or render: each one is called if it is still there. An
// error costs its camera this frame, not the others.
template <class Call>
void ForEachCamera(Call call) {
    for (Camera* camera : std::vector<Camera*>(cameras)) {
        if (std::find(cameras.begin(), cameras.end(), camera) == cameras.end()) continue;
        try {
            call(*camera);
        } catch (const std::exception& error) {
            Errors::Note("a camera", error.what());
        }
    }
}

}  // namespace

Camera::Camera(int32_t order, When when) : order_(order) {
    if (when == When::OnDemand) return;
    const auto isLater = [](int32_t mine, const Camera* other) { return mine < other->order_; };
    cameras.insert(std::upper_bound(cameras.begin(), cameras.end(), order, isLater), this);
}

Camera::~Camera() {
    std::erase(cameras, this);
}

void Camera::RenderNow() {
    if (!target || target->IsDestroyed()) return;
    const std::shared_ptr<void> owner = Owner();
    struct Pass {  // ends the pass after an error, too
        const Camera& camera;
        explicit Pass(const Camera& begun) : camera(begun) { Drawing::Current().BeginCamera(camera); }
        ~Pass() { Drawing::Current().EndCamera(camera); }
    } pass(*this);
    Render();
}

void Camera::LateUpdateAll() {
    ForEachCamera([](Camera& camera) { camera.LateUpdate(); });
}

void Camera::RenderAll() {
    ForEachCamera([](Camera& camera) { camera.RenderNow(); });
}

}  // namespace tarnwick::host
