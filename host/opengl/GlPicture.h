#pragma once

#define GL_GLEXT_PROTOTYPES
#include <GL/glcorearb.h>

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "host/drawing/Texture.h"

namespace tarnwick::host {

// Shared by the drawing device and all it keeps on the GPU. What outlives the device leaves GL alone.
struct GlContext {
    bool alive = true;
    std::function<void()> flush = [] {};  // draws that still wait may use what is about to change

    // All textures and vertex arrays are bound and deleted here, so that none is bound twice in a row.
    void BindTexture(GLuint name);
    void BindArray(GLuint name);
    void DeleteTexture(GLuint name);
    void DeleteArray(GLuint name);

private:
    GLuint texture_ = 0, array_ = 0;
};

// A picture on the GPU: the copy of a texture, a target with depth and stencil, or the screen itself.
class GlPicture final : public Texture::DeviceCopy {
public:
    enum class Kind { Texture, Target };

    // Its pixels are undefined. Without alpha it is drawn as opaque, whatever its alpha becomes. Throws
    // std::runtime_error when the GPU makes no such target.
    GlPicture(std::shared_ptr<GlContext> context, Kind kind, int32_t width, int32_t height,
              bool hasAlpha = true);
    ~GlPicture() override;

    // The picture that a texture has in this context, or null. Whoever calls Take() puts it back later.
    static GlPicture* Of(const Texture& texture, const std::shared_ptr<GlContext>& context);
    static std::unique_ptr<GlPicture> Take(Texture& texture, const std::shared_ptr<GlContext>& context);

    int32_t Width() const { return width_; }
    int32_t Height() const { return height_; }
    GLuint Name() const { return texture_; }
    GLuint Framebuffer() const { return framebuffer_; }  // of targets

    void Write(int32_t width, int32_t height, std::span<const int32_t> argb);
    void WriteRows(int32_t y, int32_t height, std::span<const int32_t> argb);
    std::vector<int32_t> Read(int32_t x, int32_t y, int32_t width, int32_t height) const;  // of targets

private:
    void AddFramebuffer();
    void Release();

    const std::shared_ptr<GlContext> context_;
    int32_t width_;
    int32_t height_;
    GLuint texture_ = 0;
    GLuint framebuffer_ = 0;
    GLuint depthStencil_ = 0;
};

}  // namespace tarnwick::host
