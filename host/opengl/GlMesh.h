#pragma once

#include <cstdint>
#include <memory>
#include <span>

#include "host/drawing/Drawing.h"
#include "host/opengl/GlPicture.h"

namespace tarnwick::host {

// Vertices and indices on the GPU: those of one Mesh, or the stream that all other draws go through.
class GlMesh final : public Texture::DeviceCopy {
public:
    explicit GlMesh(std::shared_ptr<GlContext> context);
    ~GlMesh() override;

    // The one a mesh has in this context, or null.
    static GlMesh* Of(const Mesh& mesh, const std::shared_ptr<GlContext>& context);

    void SetVertices(std::span<const Vertex> vertices);
    void SetIndices(std::span<const uint32_t> indices);
    GLsizei IndexCount() const { return indexCount_; }

    void Bind() const;
    void UseVertexColor(bool on) const;  // while bound; without it vertices are white

private:
    const std::shared_ptr<GlContext> context_;
    GLuint array_ = 0;
    GLuint vertices_ = 0;
    GLuint indices_ = 0;
    GLsizei indexCount_ = 0;
    mutable bool usesVertexColor_ = true;
};

}  // namespace tarnwick::host
