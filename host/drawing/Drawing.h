#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "host/drawing/Text.h"
#include "host/drawing/Texture.h"
#include "host/drawing/Values.h"

namespace tarnwick::host {

class Camera;

// How a draw changes the pixels it covers. These are all the ways there are: no shader is ever made from
// text.
struct DrawState {
    // C and A are the new colour and alpha, D and DA those already there. Results are cut to 0..1.
    enum class Blend {
        Replace,       // C                   A
        Over,          // C·A + D·(1 - A)     A + DA·(1 - A)
        Add,           // D + C·A             DA + A·A
        Dim,           // D·(1 - A)           A + DA·(1 - A)
        SubtractOver,  // D - C·A             DA·(1 - A) - A
        Subtract,      // D - C·A             DA - A·A
    };
    enum class Keep { All, Visible, Solid, Translucent };  // any alpha; from 0.01; above 0.99; up to 0.99
    enum class Stencil { Ignore, Inside, Mark, Clear };    // Inside draws only where something was marked

    Blend blend = Blend::Over;
    Keep keep = Keep::All;
    Stencil stencil = Stencil::Ignore;
    bool depthTest = true;  // passes at equal depth; without it a draw still writes depth if asked to
    bool depthWrite = false;
    bool colorWrite = true;
    bool vertexColor = true;  // false: the texture's own colour

    bool operator==(const DrawState&) const = default;
};

// What the next draws look like: state, texture, and a colour that the texture is mixed with.
struct Material {
    DrawState state;
    std::shared_ptr<Texture> texture;  // null: plain colour
    // Moves the texture's colour by `mix.a` towards (r, g, b) times the texture's alpha; its alpha stays.
    Color mix{0, 0, 0, 0};
};

// Triangles that are kept and drawn again, such as the layers of a map. Call Changed() after changing the
// lists.
class Mesh {
public:
    std::vector<Vertex> vertices;   // may be longer than what the indices use
    std::vector<uint32_t> indices;  // three a triangle

    void Changed() { isCopied = wasDrawn = false; }

    // ---- Only devices touch these
    mutable std::unique_ptr<Texture::DeviceCopy> deviceCopy;
    mutable bool isCopied = false;  // the copy has the lists as they are now
    mutable bool wasDrawn = false;  // since the lists were changed last
};

// The one device that draws, always in call order. Three spaces occur, all in pixels:
//   screen and lists   origin bottom left, y up, z from -100 to 1, larger is nearer
//   a camera's target  origin bottom left, y up, z from -24,576 to 1,548,288, smaller is nearer
//   groups             origin at the group's top left corner, y down, no depth
// The GPU's device and the recording one stand behind it. UI thread only.
class Drawing {
public:
    enum class List { Lines, Triangles, Quads };

    static Drawing& Current();  // before any device is installed: one that draws nothing
    static void Install(Drawing* device);

    virtual ~Drawing() = default;

    // Whether what is drawn now leaves no trace: nobody will see this frame.
    virtual bool Discards() const { return false; }

    // ---- Triangles and lines with the material in use
    virtual void Use(const Material& material) = 0;
    virtual void Draw(List kind, std::span<const Vertex> vertices) = 0;  // in the space of lists
    virtual void Draw(const Mesh& mesh, const Matrix& matrix) = 0;       // in the space of screen or camera

    // ---- Clearing the screen, or the target while a camera renders. Each leaves the other values alone.
    virtual void ClearColor(const Color& color) = 0;
    virtual void ClearDepth() = 0;

    // ---- Groups: flat drawing, cut to a rectangle of the screen. A new group replaces the open one.
    virtual void BeginGroup(const Rect& area) = 0;
    virtual void EndGroup() = 0;  // no error without a group
    virtual void DrawTexture(const Rect& at, const std::shared_ptr<Texture>& texture, const Rect& part,
                             bool blend) = 0;  // part: u, v from the bottom, width and height
    virtual void DrawLabel(const Rect& at, std::u16string_view text, const TextStyle& style) = 0;

    // ---- Targets. Camera calls the first two; they nest and bring the outer state back.
    virtual void BeginCamera(const Camera& camera) = 0;
    virtual void EndCamera(const Camera& camera) = 0;
    virtual int32_t LargestTarget() const { return 8192; }  // its longer side, in pixels
    // Copies a block of a target, x and y from the bottom left, into the texture's lower left corner.
    virtual void ReadTarget(const RenderTarget& target, int32_t x, int32_t y, int32_t width, int32_t height,
                            Texture& into) = 0;

    // ---- The screen's frame. Colour stays from the last one, depth and stencil start cleared.
    virtual void BeginFrame() = 0;
    virtual void EndFrame() = 0;                 // what was drawn can be shown
    virtual void ReadScreen(Texture& into) = 0;  // takes the screen's size

    // ---- Called by Texture
    virtual void Upload(Texture& texture, std::span<const int32_t> argb) = 0;
    virtual void BeforeDestroy(const Texture&) {}
};

}  // namespace tarnwick::host
