/*
 * Combines what a tag asks for with the pictograph's own values, and from that picks a frame,
 * measures and draws. Read comes first, as FrameAt and Width work on the Use it returns; Draw
 * takes a frame already chosen and goes through its layers.
 */
#include "base/teskel/ui/text/Pictograph.h"

#include <algorithm>

#include "base/java/lang/JInteger.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/sprite/Seb.h"

namespace tarnwick::velto::teskel::ui {

Pictograph::Pictograph(String key, Ref<ui::Seb> seb, int32_t frame, int32_t wait, int32_t x, int32_t y,
                       int32_t margin, int32_t scale, bool enableColor)
    : Seb(std::move(seb)),
      Frame(frame),
      Wait(std::max(wait, 1)),
      X(x),
      Y(y),
      Margin(margin),
      Scale(scale),
      EnableColor(enableColor),
      key_(std::move(key)) {}

Pictograph::Use Pictograph::Read(const std::vector<String>& parameters) const {
    const auto number = [&](size_t index, int32_t own) {
        // An empty parameter keeps the own value too, so a tag can skip the frame and still give
        // the wait.
        const bool isGiven = index < parameters.size() && !parameters[index].IsNullOrEmpty();
        return isGiven ? java::lang::JInteger::ParseInt(parameters[index]) : own;
    };
    const bool isMoving = parameters.size() > 1 && parameters[1] == u"∞";
    return {isMoving ? kAllFrames : number(1, Frame), number(2, Wait), number(3, X), number(4, Y)};
}

int32_t Pictograph::FrameAt(const Use& use, int32_t draws) const {
    // With a wait of 4, draw 9 shows frame 2. The limit is needed again here, as a tag may bring a
    // wait of 0.
    if (use.frame == kAllFrames) return Mod(draws / std::max(use.wait, 1), Seb->Length());
    return std::max(std::min(use.frame, Seb->Length() - 1), 0);
}

int32_t Pictograph::Width(const Use& use, int32_t fontSize) const {
    // A moving one is measured by a box that is not tied to a frame, so its width stays the same
    // while the frames change.
    const type::Rect rect = use.frame == kAllFrames ? Seb->GetBRect() : Seb->GetBRect(FrameAt(use, 0));
    auto right = static_cast<float>(rect.Right()), bottom = static_cast<float>(rect.Bottom());
    Transform.MapPoints(right, bottom);
    const int32_t width = (use.x + Margin + ToInt(right + 0.9f)) * Scale / 100;
    return ToInt(static_cast<float>(fontSize) / 12 * static_cast<float>(width) + 0.01f);
}

void Pictograph::Draw(Graphics& g, float x, float y, int32_t frame, float unit) const {
    const auto transformed = pushed::Transform(g, Transform, !Transform.IsIdentity());
    for (int32_t layer = 0; layer < Seb->GetLayersNum(); layer++) {
        const Sprite sprite = Seb->GetSprite(frame, layer);
        if (sprite.TexId >= 0) DrawLayer(g, x, y, sprite, unit);
    }
}

void Pictograph::DrawLayer(Graphics& g, float x, float y, const Sprite& sprite, float unit) const {
    const auto mixed = pushed::Mix(g, sprite);
    // Layers whose Blend is not 0 are left out of the tinting.
    const auto tinted =
        pushed::BlendMode(g, Graphics::BLEND_LIGHT, g.GetColor(), sprite.Blend == 0 && EnableColor);

    const auto at = [&](int32_t pixels) { return unit * static_cast<float>(pixels); };
    const auto size = [&](int32_t pixels) {
        // Made whole before Scale applies: 8 pixels at a unit of 1.5 are 12, and at half scale 6.
        // The offsets below follow the unit but not Scale.
        return static_cast<float>(ToInt(at(pixels) + 0.01f) * Scale / 100);
    };
    g.DrawScaledImage(Seb->GetImage(sprite.TexId), x + at(sprite.X), y + at(sprite.Y), size(sprite.W),
                      size(sprite.H), sprite.U, sprite.V, sprite.W, sprite.H);
}

}  // namespace tarnwick::velto::teskel::ui
