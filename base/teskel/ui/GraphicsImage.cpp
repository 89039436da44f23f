// Images, and what limits them.
#include <cmath>
#include <limits>

#include "base/common/cfg/Config.h"
#include "base/teskel/ui/Graphics.h"
#include "base/teskel/ui/Image.h"

namespace tarnwick::velto::teskel::ui {

// ---- The clip of images

void Graphics::SetImageClip(float x, float y, float width, float height) {
    imageClip_ = {x, y, width, height};
}

void Graphics::PushImageClip() {
    imageClipStack_.push_back(imageClip_);
}

void Graphics::PushImageClip(float x, float y, float width, float height) {
    // Saves the old clip before setting the new one, so the matching PopImageClip brings the old
    // one back.
    PushImageClip();
    SetImageClip(x, y, width, height);
}

void Graphics::PopImageClip() {
    // A pop without a push changes nothing.
    if (imageClipStack_.empty()) return;
    imageClip_ = imageClipStack_.back();
    imageClipStack_.pop_back();
}

type::RectF Graphics::GetImageClip() const {
    const auto [x, y, width, height] = imageClip_;
    // A NaN in x stands for no clip and comes back as an empty rectangle. Its components are then
    // NaN too, so test the mark and not the numbers.
    return type::RectF(x, y, width, height).Marked(std::isnan(x));
}

void Graphics::ClearImageClip() {
    // NaN can't be mistaken for a real clip, not even one of zero size at 0,0.
    imageClip_.fill(std::numeric_limits<float>::quiet_NaN());
}

// ---- Culling

void Graphics::SetCulling(float x, float y, float width, float height) {
    // The new rectangle is full, which also ends the empty state left by ClearCulling.
    culling_ = {x, y, width, height};
}

void Graphics::PushCulling() {
    cullingStack_.push_back(culling_);
}

void Graphics::PushCulling(float x, float y, float width, float height) {
    PushCulling();
    SetCulling(x, y, width, height);
}

void Graphics::PopCulling() {
    if (cullingStack_.empty()) return;
    culling_ = cullingStack_.back();
    cullingStack_.pop_back();
}

void Graphics::ClearCulling() {
    // Culling keeps its state as a RectF, so the empty mark says there is none, where the clip
    // uses NaN.
    culling_ = type::RectF::Null;
}

// ---- The little by which images are drawn larger

void Graphics::SetImageExpand(float expand) {
    constexpr float kInEditor = 0.2f;
    // In the editor only the default value is exchanged, for 0.2; any other value is kept as
    // given.
    imageExpand_ = common::cfg::Config::TESKEL_EDITOR && expand == DefaultImageExpand ? kInEditor : expand;
}

void Graphics::PushImageExpand() {
    imageExpandStack_.push_back(imageExpand_);
}

void Graphics::PushImageExpand(float expand) {
    PushImageExpand();
    // Assigned directly, so the editor's exchange in SetImageExpand doesn't apply to a pushed
    // value.
    imageExpand_ = expand;
}

void Graphics::PopImageExpand() {
    if (imageExpandStack_.empty()) return;
    imageExpand_ = imageExpandStack_.back();
    imageExpandStack_.pop_back();
}

}  // namespace tarnwick::velto::teskel::ui
