#include "host/opengl/GlPainter.h"

#include <stdexcept>
#include <string>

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

constexpr const char* kDropFor[] = {"false", "color.a < 0.01", "color.a <= 0.99",
                                    "color.a > 0.99"};  // by Keep

// One triangle that covers everything, made from the vertices' numbers alone.
constexpr const char* kCoverShader = R"(
    out vec2 at;
    void main() {
        at = vec2(gl_VertexID == 1 ? 2.0 : 0.0, gl_VertexID == 2 ? 2.0 : 0.0);
        gl_Position = vec4(at * 2.0 - 1.0, 0.0, 1.0);
    }
)";

constexpr const char* kSoftenShader = R"(
    uniform sampler2D picture;
    uniform vec2 step;
    in vec2 at;
    out vec4 color;
    void main() {
        color = (texture(picture, at + step) + texture(picture, at - step) +
                 texture(picture, at + vec2(step.x, -step.y)) + texture(picture, at + vec2(-step.x, step.y))) / 4.0;
    }
)";

void AddShader(GLuint program, GLenum kind, const std::string& source) {
    const std::string text = "#version 330 core\n" + source;
    const char* start = text.c_str();
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &start, nullptr);
    glCompileShader(shader);
    glAttachShader(program, shader);
    glDeleteShader(shader);  // goes with its program
}

GLuint MakeProgram(const std::string& vertexShader, const std::string& fragmentShader) {
    const GLuint program = glCreateProgram();
    AddShader(program, GL_VERTEX_SHADER, vertexShader);
    AddShader(program, GL_FRAGMENT_SHADER, fragmentShader);
    glLinkProgram(program);
    GLint linked = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &linked);
    if (linked) return program;
    std::string log(1000, '\0');
    GLsizei length = 0;
    glGetProgramInfoLog(program, static_cast<GLsizei>(log.size()), &length, log.data());
    log.resize(static_cast<size_t>(length));
    throw std::runtime_error("the GPU refuses a program: " + log);
}

struct BlendRule {
    GLenum equation, color, colorThere, alpha, alphaThere;
};

constexpr BlendRule kBlendRules[] = {
    {GL_FUNC_ADD, GL_ONE, GL_ZERO, GL_ONE, GL_ZERO},                                      // Replace
    {GL_FUNC_ADD, GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA},  // Over
    {GL_FUNC_ADD, GL_SRC_ALPHA, GL_ONE, GL_SRC_ALPHA, GL_ONE},                            // Add
    {GL_FUNC_ADD, GL_ZERO, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA},       // Dim
    {GL_FUNC_REVERSE_SUBTRACT, GL_SRC_ALPHA, GL_ONE, GL_ONE, GL_ONE_MINUS_SRC_ALPHA},     // SubtractOver
    {GL_FUNC_REVERSE_SUBTRACT, GL_SRC_ALPHA, GL_ONE, GL_SRC_ALPHA, GL_ONE},               // Subtract
};

void Switch(GLenum ability, bool on) {
    on ? glEnable(ability) : glDisable(ability);
}

void ApplyState(const DrawState& state) {
    const BlendRule& rule = kBlendRules[static_cast<size_t>(state.blend)];
    Switch(GL_BLEND, state.blend != DrawState::Blend::Replace);
    glBlendEquation(rule.equation);
    glBlendFuncSeparate(rule.color, rule.colorThere, rule.alpha, rule.alphaThere);

    Switch(GL_DEPTH_TEST, state.depthTest || state.depthWrite);  // without it depth isn't written either
    glDepthFunc(state.depthTest ? GL_LEQUAL : GL_ALWAYS);
    glDepthMask(state.depthWrite);

    const bool draws = state.colorWrite;
    glColorMask(draws, draws, draws, draws);

    Switch(GL_STENCIL_TEST, state.stencil != DrawState::Stencil::Ignore);
    if (state.stencil == DrawState::Stencil::Inside) {
        glStencilFunc(GL_NOTEQUAL, 0, ~0U);
        glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
    } else {
        glStencilFunc(GL_ALWAYS, state.stencil == DrawState::Stencil::Mark, ~0U);
        glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
    }
}

}  // namespace

GlPainter::GlPainter() {
    for (size_t keep = 0; keep < programs_.size(); keep++) {
        for (const bool mixes : {false, true}) {
            const std::string choices = std::string("#define MIX ") + (mixes ? "true" : "false") +
                                        "\n#define DROP " + kDropFor[keep] + "\n";
            const GLuint name = MakeProgram(kVertexShader, choices + kFragmentShader);
            programs_[keep][mixes] = {name, glGetUniformLocation(name, "space"),
                                      glGetUniformLocation(name, "mixed")};
        }
    }
    soften_ = MakeProgram(kCoverShader, kSoftenShader);
    softenStep_ = glGetUniformLocation(soften_, "step");

    for (const bool smooth : {false, true}) {
        for (const bool repeats : {false, true}) {
            GLuint& sampler = samplers_[smooth][repeats];
            glGenSamplers(1, &sampler);
            glSamplerParameteri(sampler, GL_TEXTURE_MIN_FILTER, smooth ? GL_LINEAR : GL_NEAREST);
            glSamplerParameteri(sampler, GL_TEXTURE_MAG_FILTER, smooth ? GL_LINEAR : GL_NEAREST);
            glSamplerParameteri(sampler, GL_TEXTURE_WRAP_S, repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE);
            glSamplerParameteri(sampler, GL_TEXTURE_WRAP_T, repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE);
        }
    }
}

const GlPainter::Program& GlPainter::ProgramFor(const GlPaint& paint) const {
    return programs_[static_cast<size_t>(paint.state.keep)][paint.mix.a != 0];
}

void GlPainter::Apply(const GlPaint& paint, const Matrix& space, const GlPaint* before) {
    if (!before || before->state != paint.state) ApplyState(paint.state);
    if (!before || before->cut != paint.cut) Switch(GL_SCISSOR_TEST, paint.cut);
    if (paint.cut) glScissor(paint.box.x, paint.box.y, paint.box.width, paint.box.height);

    const Program& program = ProgramFor(paint);
    if (!before || &ProgramFor(*before) != &program) {
        glUseProgram(program.name);
        glUniformMatrix4fv(program.space, 1, GL_FALSE, space.values.data());
    }
    if (paint.mix.a != 0) glUniform4f(program.mix, paint.mix.r, paint.mix.g, paint.mix.b, paint.mix.a);

    glBindTexture(GL_TEXTURE_2D, paint.texture);
    if (!before || before->sampler != paint.sampler) glBindSampler(0, paint.sampler);
}

void GlPainter::Soften(const GlPicture& picture, float distance) {
    ApplyState({.blend = DrawState::Blend::Replace, .depthTest = false});
    glDisable(GL_SCISSOR_TEST);
    glUseProgram(soften_);
    glUniform2f(softenStep_, distance / static_cast<float>(picture.Width()),
                distance / static_cast<float>(picture.Height()));
    glBindTexture(GL_TEXTURE_2D, picture.Name());
    glBindSampler(0, Sampler(Texture::Filter::Bilinear, Texture::Wrap::Clamp));
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

}  // namespace tarnwick::host
