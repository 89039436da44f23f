/*
 * Draws the face of a button and animates how far it is pushed in. OnPreDraw records whether a
 * touch holds the button, and DrawFace moves touchTime_ forwards or backwards accordingly and
 * derives the scale from it. Latch and Diffuse are for derived classes to call when a press
 * happens.
 */
#include "framework/component/PictureButton.h"

#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "framework/surface/VfGameView.h"

namespace tarnwick::velto::framework::component {

namespace pushed = teskel::ui::pushed;
using teskel::type::PointF;

PictureButton::PictureButton(String name, Picture image, Picture pushingImage, float scale,
                             PreUpdateDelegate preUpdate, PreDrawDelegate preDraw, PressedDelegate onPressed)
    : ComponentBase(std::move(name)),
      OnPressed(std::move(onPressed)),
      image_(std::move(image)),
      pushingImage_(std::move(pushingImage)),
      scale_(scale) {
    PreUpdate = std::move(preUpdate);
    PreDraw = std::move(preDraw);
    Resize();
}

PictureButton::Picture PictureButton::PushingPicture(const Ref<teskel::ui::Seb>& seb, int32_t frame,
                                                     int32_t pushingFrame) {
    // Null makes DrawFace and Diffuse fall back to the normal picture.
    return pushingFrame == frame || pushingFrame == -1 ? nullptr
                                                       : New<teskel::ui::RenderContents>(seb, pushingFrame);
}

void PictureButton::Resize() {
    // The pushed picture has no influence on the size, and without a normal picture the old size
    // stays.
    if (image_) SetSize(EffectComponent::SizeOf(*image_, scale_));
}

void PictureButton::Latch() {
    // Set before the call, so the handler sees the button as pressed. If it returns true, the
    // press is taken back and TakePress won't report it.
    IsPressed = true;
    if (OnPressed && OnPressed(*this)) IsPressed = false;
}

// The copy floats above all forms, where the origin of the button's owner doesn't hold.
void PictureButton::Diffuse(const teskel::type::Point& origin) {
    if (!Form()) return;
    const PointF middle(Position().X + Size().Width / 2 + origin.X,
                        Position().Y + Size().Height / 2 + origin.Y);
    const Picture& image = pushingImage_ ? pushingImage_ : image_;
    Form()->AddComponent(EffectComponent::MakeDiffusion(Name, middle, image, scale_, 0), DisplayModes::Float,
                         0);
}

void PictureButton::OnPreDraw(Graphics&, teskel::surface::SurfaceBase* surface) {
    isPushing_ = Enable && surface && surface->CheckTouch(surface::VfGameView::ID_BUTTON);
}

void PictureButton::DrawFace(Graphics& g, const teskel::type::RectF& box, bool shrinks, bool lights) {
    constexpr float kShrink = 3;
    constexpr int32_t kDimmed = Graphics::GetColorOfRGB(255, 255, 255, 128);
    const int64_t lap = stopwatch_.Lap();
    // Held for 120 ms and then released for 50, the button stands at 70. A release halfway
    // therefore grows back from there without a jump.
    touchTime_ = std::clamp<int64_t>(touchTime_ + (isPushing_ ? lap : -lap), 0, LENGTH);
    // The button loses about 3 pixels whatever its size: a side of 60 ends at 57 / 60 = 0.95. The
    // lower limit keeps the scale from turning negative and the divisor from being zero.
    const float side = std::max((box.Width + box.Height) / 2, kShrink);
    const float shrunk =
        teskel::graph::Graph::Easing(1.0f, (side - kShrink) / side, float{LENGTH},
                                     static_cast<float>(touchTime_), isPushing_ ? 80.0f : -80.0f);

    // The normal picture must be set by now, for it is used without a check.
    const teskel::ui::RenderContents& image = *(isPushing_ && pushingImage_ ? pushingImage_ : image_);
    const PointF middle(box.X + box.Width / 2, box.Y + box.Height / 2);
    const auto scaled = pushed::Scale(g, shrinks ? scale_ * shrunk : scale_);
    {
        const auto dimmed = pushed::BlendMode(g, Graphics::BLEND_LIGHT, kDimmed, !Enable);
        EffectComponent::DrawCentred(g, image, middle.X, middle.Y);
        if (!Text.Text.IsNullOrEmpty())
            Text.Draw(g, middle.X, middle.Y, Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);
    }
    // The light is the same picture drawn once more at the same scale, so it also covers the
    // caption.
    if (!isPushing_ || !lights) return;
    const auto lit = pushed::Highlight(g);
    EffectComponent::DrawCentred(g, image, middle.X, middle.Y);
}

}  // namespace tarnwick::velto::framework::component
