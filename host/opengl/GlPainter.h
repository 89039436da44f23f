#pragma once

#include <array>
#include <memory>
#include <optional>

#include "host/drawing/Drawing.h"
#include "host/opengl/GlPicture.h"

namespace tarnwick::host {

// A rectangle of whole pixels, origin bottom left.
struct GlBox {
    GLint x = 0, y = 0;
    GLsizei width = 0, height = 0;
    bool operator==(const GlBox&) const = default;
};

// All that decides how triangles become pixels. Draws that agree in it go to the GPU together.
struct GlPaint {
    DrawState state;
    Color mix{0, 0, 0, 0};
    GLuint texture = 0;
    GLuint sampler = 0;
    std::optional<GlBox> cut;  // to this box
    bool operator==(const GlPaint&) const = default;
};

// Turns paints into the state of the GPU, and remembers it, because one paint hardly differs from the next.
// The programs are few and made once, at the start; they go with the context.
class GlPainter {
public:
    // Where a vertex finds its values in a vertex array.
    enum Attribute : GLuint { kPosition, kTexturePoint, kColor };

    explicit GlPainter(std::shared_ptr<GlContext> context);
    GlPainter(const GlPainter&) = delete;
    GlPainter& operator=(const GlPainter&) = delete;

    GLuint Sampler(Texture::Filter filter, Texture::Wrap wrap) const {
        return samplers_[filter != Texture::Filter::Point][wrap == Texture::Wrap::Repeat];
    }

    // `space` turns positions of vertices into those of the GPU.
    void Apply(const GlPaint& paint, const Matrix& space);
    // Makes colour and depth writable, which a clear needs too, and limits it to the box.
    void PrepareToClear(const std::optional<GlBox>& box);

    // Covers the target bound now with the picture, each pixel the mean of four that lie `distance` of the
    // picture's pixels away to both sides.
    void Soften(const GlPicture& picture, float distance);

private:
    // A piece of the GPU's state. Its value isn't known before it is set for the first time.
    template <class T>
    class Known {
    public:
        bool Change(const T& value) {
            if (value_ == value) return false;
            value_ = value;
            return true;
        }

    private:
        std::optional<T> value_;
    };
    struct Program {
        GLuint name = 0;
        GLint spacePlace = -1, mixPlace = -1;
        Known<Matrix> space;
        Known<Color> mix;
    };

    void SetState(const DrawState& state);
    void WriteColor(bool on);
    void WriteDepth(bool on);
    void Cut(const std::optional<GlBox>& box);
    void Bind(GLuint program, GLuint texture, GLuint sampler);

    const std::shared_ptr<GlContext> context_;
    std::array<std::array<Program, 2>, 4> programs_;  // by Keep, without and with a mixed colour
    GLuint soften_ = 0;
    GLint softenStep_ = -1;
    std::array<std::array<GLuint, 2>, 2> samplers_{};  // smooth, repeating

    Known<DrawState::Blend> blend_;
    Known<DrawState::Stencil> stencil_;
    Known<bool> blends_, usesDepth_, depthTest_, depthWrite_, colorWrite_, isCut_;
    Known<GlBox> box_;
    Known<GLuint> program_, sampler_;
};

}  // namespace tarnwick::host
