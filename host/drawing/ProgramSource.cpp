/*
 * Composes the GLSL text of one program from two fixed shaders. The vertex shader is the same for
 * each program; the fragment shader varies by two defines, and tests DROP on the colour after
 * mixing and tint.
 */
#include "host/drawing/ProgramSource.h"

namespace tarnwick::host {
namespace {

constexpr const char* kVertexShader = R"(
    layout(location = 0) in vec3 position;
    layout(location = 1) in vec2 texturePoint;
    layout(location = 2) in vec4 vertexColor;
    uniform mat4 space;
    out vec2 at;
    out vec4 tint;
    void main() {
        gl_Position = space * vec4(position, 1.0);
        at = texturePoint;
        tint = vertexColor;
    }
)";

// MIX and DROP are set for each program.
constexpr const char* kFragmentShader = R"(
    uniform sampler2D picture;
    uniform vec4 mixed;
    in vec2 at;
    in vec4 tint;
    out vec4 color;
    void main() {
        color = texture(picture, at);
        if (MIX) color.rgb = mix(color.rgb, mixed.rgb * color.a, mixed.a);
        color *= tint;
        if (DROP) discard;
    }
)";

// When a pixel is dropped, in the order of DrawState::Keep.
constexpr const char* kDropFor[] = {"false", "color.a < 0.01", "color.a <= 0.99", "color.a > 0.99"};

}  // namespace

// The defines have to stand before the code that uses them. A Keep of value 1 without mixing gives
// "#define MIX false" and "#define DROP color.a < 0.01".
ProgramSource::ProgramSource(DrawState::Keep keep, bool mixes)
    : vertex(kVertexShader),
      fragment(std::string("#define MIX ") + (mixes ? "true" : "false") + "\n#define DROP " +
               kDropFor[static_cast<size_t>(keep)] + "\n" + kFragmentShader) {}

}  // namespace tarnwick::host
