#pragma once

#include <array>

#include "host/Drawing.h"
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
    bool cut = false;  // to `box`
    GlBox box;
    bool operator==(const GlPaint&) const = default;
};

// Turns paints into the state of the GPU. The programs are few and made once, at the start; they go with the
// context.
class GlPainter {
public:
    // Where a vertex finds its values in a vertex array.
    enum Attribute : GLuint { kPosition, kTexturePoint, kColor };

    GlPainter();
    GlPainter(const GlPainter&) = delete;
    GlPainter& operator=(const GlPainter&) = delete;

    GLuint Sampler(Texture::Filter filter, Texture::Wrap wrap) const {
        return samplers_[filter != Texture::Filter::Point][wrap == Texture::Wrap::Repeat];
    }

    // `space` leads to the GPU's own. `before` is the paint applied last, if nothing else has touched the
    // state and the space since.
    void Apply(const GlPaint& paint, const Matrix& space, const GlPaint* before = nullptr);

    // Covers the target bound now with the picture, each pixel the mean of four that lie `distance` of the
    // picture's pixels away to both sides.
    void Soften(const GlPicture& picture, float distance);

private:
    struct Program {
        GLuint name = 0;
        GLint space = -1;
        GLint mix = -1;
    };

    const Program& ProgramFor(const GlPaint& paint) const;

    std::array<std::array<Program, 2>, 4> programs_;  // by Keep, without and with a mixed colour
    GLuint soften_ = 0;
    GLint softenStep_ = -1;
    std::array<std::array<GLuint, 2>, 2> samplers_{};  // smooth, repeating
};

}  // namespace tarnwick::host
