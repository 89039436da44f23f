/*
 * Holds a picture as a GPU texture, with a framebuffer and a depth and stencil buffer if it is a
 * render target. Pixels go in and come out as packed ARGB. GlContext remembers the bound texture
 * and vertex array to save repeated calls, so binding and deleting must go through it, or its
 * memory no longer agrees with GL.
 */
#include "host/opengl/GlPicture.h"

#include <stdexcept>
#include <string>
#include <typeinfo>
#include <utility>

namespace tarnwick::host {
namespace {

// The value 0xFF204060 is opaque, with red 0x20, green 0x40 and blue 0x60.
constexpr GLenum kArgb = GL_UNSIGNED_INT_8_8_8_8_REV;  // together with GL_BGRA: packed ARGB

}  // namespace

void GlContext::BindTexture(GLuint name) {
    if (std::exchange(texture_, name) != name) glBindTexture(GL_TEXTURE_2D, name);
}

void GlContext::BindArray(GLuint name) {
    if (std::exchange(array_, name) != name) glBindVertexArray(name);
}

// GL may give the same name to the next texture, which would then count as bound.
void GlContext::DeleteTexture(GLuint name) {
    // GL itself goes back to 0 when the bound texture is deleted.
    if (texture_ == name) texture_ = 0;
    glDeleteTextures(1, &name);
}

void GlContext::DeleteArray(GLuint name) {
    if (array_ == name) array_ = 0;
    glDeleteVertexArrays(1, &name);
}

GlPicture::GlPicture(std::shared_ptr<GlContext> context, Kind kind, int32_t width, int32_t height,
                     bool hasAlpha)
    : context_(std::move(context)), width_(width), height_(height) {
    glGenTextures(1, &texture_);
    context_->BindTexture(texture_);
    // Null only reserves the storage; the pixels are undefined until they are written or drawn.
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_BGRA, kArgb, nullptr);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, 0);
    // Shaders then read alpha as 1, whatever the pixels hold.
    if (!hasAlpha) glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, GL_ONE);
    if (kind == Kind::Target) AddFramebuffer();
}

GlPicture::~GlPicture() {
    if (!context_->alive) return;
    // This comes before the release because a GlPaint holds its texture as a bare name, which
    // doesn't keep the picture alive.
    context_->flush();
    Release();
    glFlush();  // without it, a software driver frees nothing until something is drawn
}

void GlPicture::Release() {
    glDeleteFramebuffers(1, &framebuffer_);
    glDeleteRenderbuffers(1, &depthStencil_);
    context_->DeleteTexture(texture_);
}

void GlPicture::AddFramebuffer() {
    glGenRenderbuffers(1, &depthStencil_);
    glBindRenderbuffer(GL_RENDERBUFFER, depthStencil_);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, width_, height_);

    glGenFramebuffers(1, &framebuffer_);
    // The read binding is enough for attaching, and the target that is being drawn to stays bound.
    glBindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer_);
    glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture_, 0);
    glFramebufferRenderbuffer(GL_READ_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER,
                              depthStencil_);
    if (glCheckFramebufferStatus(GL_READ_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE) return;
    // The constructor is about to fail, so the destructor won't run and the names must be freed
    // here.
    Release();
    throw std::runtime_error("no render target of " + std::to_string(width_) + " x " +
                             std::to_string(height_) + " pixels");
}

GlPicture* GlPicture::Of(const Texture& texture, const std::shared_ptr<GlContext>& context) {
    const Texture::DeviceCopy* copy = texture.deviceCopy.get();
    if (!copy || typeid(*copy) != typeid(GlPicture)) return nullptr;
    GlPicture* picture = static_cast<GlPicture*>(texture.deviceCopy.get());
    return picture->context_ == context ? picture : nullptr;
}

// Moves ownership from the texture to the caller. A copy of another kind or context stays where it
// is.
std::unique_ptr<GlPicture> GlPicture::Take(Texture& texture, const std::shared_ptr<GlContext>& context) {
    if (!Of(texture, context)) return nullptr;
    return std::unique_ptr<GlPicture>(static_cast<GlPicture*>(texture.deviceCopy.release()));
}

void GlPicture::Write(int32_t width, int32_t height, std::span<const int32_t> argb) {
    context_->BindTexture(texture_);
    // The same size reuses the storage; another size allocates it anew. In both cases GL gets a
    // bare pointer, so `argb` must hold width times height pixels.
    if (width == width_ && height == height_) return WriteRows(0, height, argb);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_BGRA, kArgb, argb.data());
    width_ = width;
    height_ = height;
}

// Rows are always as wide as the picture, so `argb` needs width_ times `height` pixels.
void GlPicture::WriteRows(int32_t y, int32_t height, std::span<const int32_t> argb) {
    context_->BindTexture(texture_);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, y, width_, height, GL_BGRA, kArgb, argb.data());
}

// Reads through the framebuffer, so the picture must be a target. The row at `y` comes first in
// the result.
std::vector<int32_t> GlPicture::Read(int32_t x, int32_t y, int32_t width, int32_t height) const {
    std::vector<int32_t> argb(static_cast<size_t>(width) * static_cast<size_t>(height));
    glBindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer_);
    glReadPixels(x, y, width, height, GL_BGRA, kArgb, argb.data());
    return argb;
}

}  // namespace tarnwick::host
