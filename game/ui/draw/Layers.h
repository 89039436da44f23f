// For the files of this folder, which draw the layers of a sprite set themselves, with images of their
// choice.
#pragma once

#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/sprite/Seb.h"

namespace tarnwick::ui::draw {

using velto::teskel::ui::Graphics;
using velto::teskel::ui::Image;
using velto::teskel::ui::Matrix;
using velto::teskel::ui::Seb;
using velto::teskel::ui::Sprite;
namespace pushed = velto::teskel::ui::pushed;

// As long as the result lives, images are mirrored as the layer says.
[[nodiscard]] inline auto Mirrored(Graphics& g, const Sprite& layer) {
    g.SetFlipMode(layer.ReverseU * Graphics::FLIP_HORIZONTAL + layer.ReverseV * Graphics::FLIP_VERTICAL);
    return Finally([&g] { g.SetFlipMode(Graphics::FLIP_NONE); });
}

// If the context has a matrix, all layers of a figure are turned and scaled around the same point.
inline void DrawLayer(Graphics& g, const Ref<Image>& image, float x, float y, const Sprite& layer) {
    const auto mirrored = Mirrored(g, layer);
    if (!g.CheckLocalMatrix())
        return g.DrawImage(image, x + layer.X, y + layer.Y, layer.U, layer.V, layer.W, layer.H);
    const auto moved = pushed::Transform(g, Matrix::Translate(layer.X, layer.Y));
    g.DrawImage(image, x, y, layer.U, layer.V, layer.W, layer.H);
}

// Gives the parts of a figure the depths that its markers have on the airport's map. At the end, the context
// has its old depth again.
class MarkedDepth {
public:
    explicit MarkedDepth(Graphics& g) : g_(g), before_(g.GetDepth()) {}
    ~MarkedDepth() {
        if (changed_) g_.SetDepth(before_);
    }
    MarkedDepth(const MarkedDepth&) = delete;
    MarkedDepth& operator=(const MarkedDepth&) = delete;

    void Follow(float x, float y, const Sprite& marker);

private:
    Graphics& g_;
    const float before_;
    bool changed_ = false;
};

}  // namespace tarnwick::ui::draw
