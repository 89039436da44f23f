/*
 * Keeps vertices and indices in two GPU buffers that one vertex array ties together, so that
 * binding the array is enough for a draw to find them. The layout is fixed once, in the
 * constructor; later uploads replace only the buffers' contents. Arrays are bound and deleted
 * through the shared GlContext, which remembers the bound one.
 */
#include "host/opengl/GlMesh.h"

#include <cstddef>
#include <typeinfo>
#include <utility>

#include "host/opengl/GlPainter.h"

namespace tarnwick::host {
namespace {

void Describe(GLuint attribute, GLint floats, size_t offset) {
    glEnableVertexAttribArray(attribute);
    glVertexAttribPointer(attribute, floats, GL_FLOAT, GL_FALSE, sizeof(Vertex),
                          reinterpret_cast<const void*>(offset));
}

}  // namespace

GlMesh::GlMesh(std::shared_ptr<GlContext> context) : context_(std::move(context)) {
    glGenVertexArrays(1, &array_);
    glGenBuffers(1, &vertices_);
    glGenBuffers(1, &indices_);
    Bind();
    glBindBuffer(GL_ARRAY_BUFFER, vertices_);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices_);
    Describe(GlPainter::kPosition, 3, offsetof(Vertex, x));
    Describe(GlPainter::kTexturePoint, 2, offsetof(Vertex, u));
    Describe(GlPainter::kColor, 4, offsetof(Vertex, color));
    glVertexAttrib4f(GlPainter::kColor, 1, 1, 1, 1);  // white, for draws that leave out the vertices' colours
}

GlMesh::~GlMesh() {
    if (!context_->alive) return;
    context_->DeleteArray(array_);
    glDeleteBuffers(1, &vertices_);
    glDeleteBuffers(1, &indices_);
}

GlMesh* GlMesh::Of(const Mesh& mesh, const std::shared_ptr<GlContext>& context) {
    Texture::DeviceCopy* copy = mesh.deviceCopy.get();
    // The exact type is compared, which makes the cast below valid. A copy from another context is
    // refused too, because its names mean nothing here.
    if (!copy || typeid(*copy) != typeid(GlMesh)) return nullptr;
    GlMesh* mine = static_cast<GlMesh*>(copy);
    return mine->context_ == context ? mine : nullptr;
}

void GlMesh::SetVertices(std::span<const Vertex> vertices) {
    // No Bind() is needed: each attribute remembers its buffer since Describe, and this binding
    // isn't part of the array.
    glBindBuffer(GL_ARRAY_BUFFER, vertices_);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(vertices.size_bytes()), vertices.data(),
                 GL_STREAM_DRAW);
}

void GlMesh::SetIndices(std::span<const uint32_t> indices) {
    Bind();  // the binding of indices belongs to the array
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size_bytes()), indices.data(),
                 GL_STREAM_DRAW);
    indexCount_ = static_cast<GLsizei>(indices.size());
}

void GlMesh::Bind() const {
    context_->BindArray(array_);
}

void GlMesh::UseVertexColor(bool on) const {
    // Whether an attribute is enabled belongs to the array, so each mesh remembers it. It starts
    // as true because the constructor enables the colour.
    if (std::exchange(usesVertexColor_, on) == on) return;
    on ? glEnableVertexAttribArray(GlPainter::kColor) : glDisableVertexAttribArray(GlPainter::kColor);
}

}  // namespace tarnwick::host
