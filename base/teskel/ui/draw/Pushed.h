// State of a drawing context for the rest of a block: each of these pushes it, and its result pops it again,
// also when an error leaves the block. With `when` false nothing is pushed.
//
//     const auto small = pushed::Scale(g, 0.5f);
//     const auto fading = pushed::Opacity(g, alpha, alpha < 255);
#pragma once

#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/sprite/Sprite.h"

namespace tarnwick::velto::teskel::ui::pushed {

class [[nodiscard]] Pop {
public:
    Pop(Graphics& g, void (Graphics::*pop)(), bool when = true) : g_(g), pop_(when ? pop : nullptr) {}
    ~Pop() {
        if (pop_) (g_.*pop_)();
    }
    Pop(const Pop&) = delete;
    Pop& operator=(const Pop&) = delete;

private:
    Graphics& g_;
    void (Graphics::*const pop_)();
};

inline Pop Transform(Graphics& g, const Matrix& matrix, bool when = true) {
    if (when) g.PushMatrix(matrix);
    return {g, &Graphics::PopMatrix, when};
}

inline Pop Scale(Graphics& g, float scale, bool when = true) {
    return Transform(g, Matrix::Scale(scale, scale, 0, 0), when);
}

// While there is a matrix, what follows is turned and scaled as one about the position, which becomes 0.
template <class Number>
Pop LocalCoordinates(Graphics& g, Number& x, Number& y, bool when = true) {
    when = when && g.CheckLocalMatrix();
    if (when) g.BeginLocalCoordination(x, y);
    return {g, &Graphics::EndLocalCoordination, when};
}

// Positions count from the corner of the surface, wherever the owner draws.
inline Pop NoOrigin(Graphics& g, bool when = true) {
    if (when) g.PushOrigin(0, 0, false);
    return {g, &Graphics::PopOrigin, when};
}

// With `concat` the point counts from the last origin, else from the corner of the surface.
inline Pop Origin(Graphics& g, float x, float y, bool concat) {
    g.PushOrigin(x, y, concat);
    return {g, &Graphics::PopOrigin};
}

inline Pop Clip(Graphics& g, float x, float y, float width, float height, bool when = true) {
    if (when) g.PushClip(x, y, width, height);
    return {g, &Graphics::PopClip, when};
}

inline Pop FontSize(Graphics& g, int32_t size) {
    g.PushFont(size);
    return {g, &Graphics::PopFont};
}

inline Pop Font(Graphics& g, const ui::Font& font) {
    g.PushFont(font);
    return {g, &Graphics::PopFont};
}

inline Pop RenderMode(Graphics& g, int32_t op, int32_t src, int32_t dst, bool when = true) {
    if (when) g.PushRenderMode(op, src, dst);
    return {g, &Graphics::PopRenderMode, when};
}

inline Pop Opacity(Graphics& g, int32_t alpha, bool when = true) {
    return RenderMode(g, Graphics::OP_ADD, alpha, 255 - alpha, when);
}

// A sprite is mixed with what lies below it, as strongly as the alpha of its colour says.
inline Pop Mix(Graphics& g, const Sprite& sprite) {
    if (sprite.Blend < Sprite::BLEND_MIX || sprite.Blend > Sprite::BLEND_SUB)
        return {g, &Graphics::PopRenderMode, false};
    int32_t alpha = Graphics::GetColorElements(sprite.Color).A;
    if (g.GetRenderModeOperator() == Graphics::OP_REPL) alpha = alpha * g.GetRenderModeSrcRatio() / 255;
    const int32_t op = sprite.Blend == Sprite::BLEND_SUB ? Graphics::OP_SUB : Graphics::OP_ADD;
    return RenderMode(g, op, alpha, sprite.Blend == Sprite::BLEND_MIX ? 255 - alpha : 255);
}

// What is drawn a second time under this lights up.
inline Pop Highlight(Graphics& g) {
    return RenderMode(g, Graphics::OP_ADD, 128, 255);
}

inline Pop BlendMode(Graphics& g, int32_t mode, int32_t argb, bool when = true) {
    if (when) g.PushBlendMode(mode, argb);
    return {g, &Graphics::PopBlendMode, when};
}

inline Pop DepthOffset(Graphics& g, float offset) {
    g.PushDepthOffset(offset);
    return {g, &Graphics::PopDepthOffset};
}

}  // namespace tarnwick::velto::teskel::ui::pushed
