/*
 * Shows a picture that grows a little and fades, then disposes of itself. Painting adds the
 * elapsed time to time_ and the update compares it with Length, so the effect ages by being
 * painted. The static helpers for measuring and drawing use no state of the effect.
 */
#include "framework/component/EffectComponent.h"

#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/draw/Pushed.h"

namespace tarnwick::velto::framework::component {

namespace pushed = teskel::ui::pushed;
using teskel::ui::Graphics;
using teskel::ui::RenderContents;

Ref<EffectComponent> EffectComponent::MakeDiffusion(String name, const teskel::type::PointF& position,
                                                    const Picture& image, float scale, int32_t layer) {
    const auto effect = New<EffectComponent>(std::move(name), image, scale);
    effect->Layer = layer;
    effect->SetPosition(position);
    return effect;
}

EffectComponent::EffectComponent(String name, const Picture& image, float scale)
    : ComponentBase(std::move(name)), Image(image), scale_(scale) {
    SetSize(SizeOf(*image, scale));
}

teskel::type::Size EffectComponent::SizeOf(const RenderContents& image, float scale) {
    return {ToInt(scale * image.Rectangle.Width), ToInt(scale * image.Rectangle.Height)};
}

void EffectComponent::DrawCentred(Graphics& g, const RenderContents& image, float x, float y) {
    const teskel::type::Point middle = image.Rectangle.Center();
    // Moves the picture back by its own centre, so that its middle and not its corner lands on x,
    // y.
    const auto centred = pushed::Transform(g, teskel::ui::Matrix::Translate(-middle.X, -middle.Y));
    image.Draw(g, x, y);
}

void EffectComponent::OnUpdate() {
    if (time_ > Length) Dispose();
}

void EffectComponent::OnDraw(Graphics& g, float x, float y, float width, float height) {
    constexpr float kGrowth = 2;
    time_ += stopwatch_.Lap();
    // At least 1, because the growth below divides by it. A side of 40 ends at 42 / 40 = 1.05.
    const float side = std::max(std::max(width, height) * scale_, 1.0f);
    const float grown = teskel::graph::Graph::Easing(
        1.0f, (side + kGrowth) / side, static_cast<float>(Length), static_cast<float>(time_), 0.0f);
    const auto scaled = pushed::Scale(g, scale_ * grown);
    // Falls from 160 by 18 every 50 ms, to 16 at 400 ms. The lower limit matters when a paint
    // comes late, after about 444 ms.
    const auto fading = pushed::Opacity(g, std::max(ToInt(160 - 18 * static_cast<float>(time_) / 50), 0));
    DrawCentred(g, *Image, x, y);
}

}  // namespace tarnwick::velto::framework::component
