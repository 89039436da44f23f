/*
 * Turns a GlPaint into GL calls and leaves out those that would change nothing. Apply goes through
 * state, box, program, texture and sampler, and then the program's uniforms; Soften takes the same
 * path with a program of its own. What was set last is remembered in Known values, so whoever
 * changes this state must do it through the painter, or later calls are left out wrongly.
 */
#include "host/opengl/GlPainter.h"

#include <stdexcept>
#include <string>

#include "host/drawing/ProgramSource.h"

namespace tarnwick::host {
namespace {

// One triangle that covers everything, made from the vertices' numbers alone.
constexpr const char* kCoverShader = R"(
    out vec2 at;
    void main() {
        at = vec2(gl_VertexID == 1 ? 2.0 : 0.0, gl_VertexID == 2 ? 2.0 : 0.0);
        gl_Position = vec4(at * 2.0 - 1.0, 0.0, 1.0);
    }
)";

// The four points are the corners of a rectangle around the pixel: `step` is added to both
// coordinates, taken from both, and added to one while taken from the other.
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

// The version line has to come first in a shader, so the sources passed in must not bring their
// own. A shader that doesn't compile isn't noticed here: the link in MakeProgram then fails and
// throws.
void AddShader(GLuint program, GLenum kind, const std::string& source) {
    const std::string text = "#version 140\n#extension GL_ARB_explicit_attrib_location : require\n" + source;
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
    // Longer logs are cut off. GL reports the length without the closing zero, and the resize
    // drops the unused rest.
    std::string log(1000, '\0');
    GLsizei length = 0;
    glGetProgramInfoLog(program, static_cast<GLsizei>(log.size()), &length, log.data());
    log.resize(static_cast<size_t>(length));
    throw std::runtime_error("the GPU refuses a program: " + log);
}

// The source is multiplied by the first factor of a pair and what is there by the second; the
// equation then joins both products.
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

}  // namespace

GlPainter::GlPainter(std::shared_ptr<GlContext> context) : context_(std::move(context)) {
    for (size_t keep = 0; keep < programs_.size(); keep++) {
        for (const bool mixes : {false, true}) {
            const ProgramSource source(static_cast<DrawState::Keep>(keep), mixes);
            const GLuint name = MakeProgram(source.vertex, source.fragment);
            // The empty values at the end are unknown ones, so the first Apply with this program
            // sends its uniforms.
            programs_[keep][mixes] = {
                name, glGetUniformLocation(name, "space"), glGetUniformLocation(name, "mixed"), {}, {}};
        }
    }
    soften_ = MakeProgram(kCoverShader, kSoftenShader);
    softenStep_ = glGetUniformLocation(soften_, "step");

    // A bound sampler overrides the filter and wrap settings of the texture itself, so one texture
    // can be drawn in different ways. The indices must match those in Sampler().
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

// ---- State

void GlPainter::SetState(const DrawState& state) {
    const bool blends = state.blend != DrawState::Blend::Replace;
    if (blends_.Change(blends)) Switch(GL_BLEND, blends);
    // Change also records the value, so it may only be asked when the GL calls follow. While
    // blending is off the old rule stays remembered: Over, Replace, Over sets the factors once.
    if (blends && blend_.Change(state.blend)) {
        const BlendRule& rule = kBlendRules[static_cast<size_t>(state.blend)];
        glBlendEquation(rule.equation);
        glBlendFuncSeparate(rule.color, rule.colorThere, rule.alpha, rule.alphaThere);
    }
    const bool usesDepth = state.depthTest || state.depthWrite;  // without the test it isn't written either
    if (usesDepth_.Change(usesDepth)) Switch(GL_DEPTH_TEST, usesDepth);
    if (usesDepth) {
        // GL writes no depth while the test is off. To write without testing, the test is
        // therefore on and lets everything pass.
        if (depthTest_.Change(state.depthTest)) glDepthFunc(state.depthTest ? GL_LEQUAL : GL_ALWAYS);
        WriteDepth(state.depthWrite);
    }
    WriteColor(state.colorWrite);
    // The stencil has to stay last, because an unchanged one ends the method here.
    if (!stencil_.Change(state.stencil)) return;
    Switch(GL_STENCIL_TEST, state.stencil != DrawState::Stencil::Ignore);
    if (state.stencil == DrawState::Stencil::Inside) {
        // Draws only where the stencil isn't 0, and leaves it as it is.
        glStencilFunc(GL_NOTEQUAL, 0, ~0U);
        glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
    } else {
        // Mark writes 1 wherever a pixel also passes the depth test. Other states get 0 as the
        // value, which has no effect for Ignore, where the test is off.
        glStencilFunc(GL_ALWAYS, state.stencil == DrawState::Stencil::Mark, ~0U);
        glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
    }
}

void GlPainter::WriteColor(bool on) {
    if (colorWrite_.Change(on)) glColorMask(on, on, on, on);
}

void GlPainter::WriteDepth(bool on) {
    if (depthWrite_.Change(on)) glDepthMask(on);
}

// The last box stays remembered while cutting is off, so the same box later needs only the switch.
void GlPainter::Cut(const std::optional<GlBox>& box) {
    if (isCut_.Change(box.has_value())) Switch(GL_SCISSOR_TEST, box.has_value());
    if (box && box_.Change(*box)) glScissor(box->x, box->y, box->width, box->height);
}

// The masks are changed through the remembered state, so the next Apply notices when its paint
// needs them otherwise.
void GlPainter::PrepareToClear(const std::optional<GlBox>& box) {
    Cut(box);
    WriteColor(true);
    WriteDepth(true);
}

void GlPainter::Bind(GLuint program, GLuint texture, GLuint sampler) {
    if (program_.Change(program)) glUseProgram(program);
    // The context remembers the texture, since GlPicture binds textures too, for its uploads.
    context_->BindTexture(texture);
    if (sampler_.Change(sampler)) glBindSampler(0, sampler);
}

// ---- Paints

void GlPainter::Apply(const GlPaint& paint, const Matrix& space) {
    SetState(paint.state);
    Cut(paint.cut);
    // A mixed colour with alpha 0 counts as none and takes the program without it.
    Program& program = programs_[static_cast<size_t>(paint.state.keep)][paint.mix.a != 0];
    Bind(program.name, paint.texture, paint.sampler);
    // Uniforms are written to the program in use, so this must follow Bind. Each program keeps its
    // own values, which is why they are remembered per program.
    if (program.space.Change(space)) glUniformMatrix4fv(program.spacePlace, 1, GL_FALSE, space.values.data());
    if (paint.mix.a != 0 && program.mix.Change(paint.mix))
        glUniform4f(program.mixPlace, paint.mix.r, paint.mix.g, paint.mix.b, paint.mix.a);
}

void GlPainter::Soften(const GlPicture& picture, float distance) {
    SetState({.blend = DrawState::Blend::Replace, .depthTest = false});
    Cut(std::nullopt);
    // Clamping repeats the edge pixels for points outside the picture; otherwise the opposite edge
    // would bleed in.
    Bind(soften_, picture.Name(), Sampler(Texture::Filter::Bilinear, Texture::Wrap::Clamp));
    // Texture coordinates run from 0 to 1, so pixels are divided by the size: a distance of 1.5 in
    // a picture of 300 x 150 gives a step of (0.005, 0.01).
    glUniform2f(softenStep_, distance / static_cast<float>(picture.Width()),
                distance / static_cast<float>(picture.Height()));
    // The corners come out at (-1, -1), (3, -1) and (-1, 3), and the visible square from -1 to 1
    // lies within them.
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

}  // namespace tarnwick::host
