#include "host/opengl/OpenGlDrawing.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <stdexcept>
#include <utility>
#include <vector>

#include "host/Memory.h"
#include "host/drawing/Camera.h"
#include "host/drawing/GlyphAtlas.h"
#include "host/drawing/Screen.h"
#include "host/opengl/GlMesh.h"
#include "host/opengl/GlPainter.h"
#include "host/opengl/GlPicture.h"

namespace tarnwick::host {
namespace {

// Depths of the screen and of cameras, nearest first. What lies beyond is drawn too, but no longer in order.
// The game layers a camera's pictures by steps of 0.1575. In 24 bits they stay in order over these limits;
// most others, even closer ones, lose some to rounding on the way through the GPU.
constexpr float kScreenNear = 1, kScreenFar = -100;
constexpr float kCameraNear = -24 * 1024, kCameraFar = 1512 * 1024;

constexpr size_t kStreamVertices = 65'520;    // whole lines, triangles and quads
constexpr size_t kVerticesPer[] = {2, 3, 4};  // by Drawing::List
constexpr uint32_t kQuad[] = {0, 1, 2, 0, 2, 3};

// What the GPU needs: x and y from -1 to 1, z from -1 (near) to 1.
Matrix View(const Rect& seen, float nearZ, float farZ) {
    const float x = 2 / seen.width, y = 2 / seen.height, z = 2 / (farZ - nearZ);
    return {{x, 0, 0, 0, 0, y, 0, 0, 0, 0, z, 0, -1 - seen.x * x, -1 - seen.y * y, -1 - nearZ * z, 1}};
}

Matrix Multiply(const Matrix& left, const Matrix& right) {
    Matrix result;
    for (size_t column = 0; column < 4; column++) {
        for (size_t row = 0; row < 4; row++) {
            float sum = 0;
            for (size_t i = 0; i < 4; i++)
                sum += left.values[i * 4 + row] * right.values[column * 4 + i];
            result.values[column * 4 + row] = sum;
        }
    }
    return result;
}

GlBox PixelsOf(const Rect& area, int32_t pictureHeight) {
    const auto round = [](float value) { return static_cast<GLint>(std::lround(value)); };
    const GLint left = round(area.x), right = round(area.x + area.width);
    const GLint top = round(area.y), bottom = round(area.y + area.height);
    return {left, pictureHeight - bottom, std::max(right - left, 0), std::max(bottom - top, 0)};
}

GlBox Overlap(const GlBox& a, const GlBox& b) {
    const GLint left = std::max(a.x, b.x), right = std::min(a.x + a.width, b.x + b.width);
    const GLint bottom = std::max(a.y, b.y), top = std::min(a.y + a.height, b.y + b.height);
    return {left, bottom, std::max(right - left, 0), std::max(top - bottom, 0)};
}

// The pixels that a level quad covers exactly; null if its sides don't run along the edges of pixels.
std::optional<GlBox> AsBox(std::span<const Vertex> quad) {
    if (quad.size() != 4) return std::nullopt;
    const Vertex &a = quad[0], &b = quad[1], &c = quad[2], &d = quad[3];
    const bool isUpright = (a.x == b.x && b.y == c.y && c.x == d.x && d.y == a.y) ||
                           (a.y == b.y && b.x == c.x && c.y == d.y && d.x == a.x);
    const auto isOnGrid = [&](const Vertex& corner) {
        constexpr float kFarthest = 1 << 20;
        return corner.z == a.z && corner.x == std::trunc(corner.x) && corner.y == std::trunc(corner.y) &&
               std::abs(corner.x) < kFarthest && std::abs(corner.y) < kFarthest;
    };
    if (!isUpright || !std::ranges::all_of(quad, isOnGrid)) return std::nullopt;
    return GlBox{static_cast<GLint>(std::min(a.x, c.x)), static_cast<GLint>(std::min(a.y, c.y)),
                 static_cast<GLsizei>(std::abs(a.x - c.x)), static_cast<GLsizei>(std::abs(a.y - c.y))};
}

// Whether the triangles are quads that use the vertices in their order, four at a time, as lists do.
bool HasOnlyQuads(const Mesh& mesh) {
    const std::vector<uint32_t>& indices = mesh.indices;
    if (indices.size() % std::size(kQuad) != 0 ||
        indices.size() / std::size(kQuad) * 4 > mesh.vertices.size())
        return false;
    uint32_t differences = 0, corner = 0;
    for (size_t i = 0; i < indices.size(); i += std::size(kQuad), corner += 4)
        for (size_t k = 0; k < std::size(kQuad); k++)
            differences |= indices[i + k] ^ (corner + kQuad[k]);
    return differences == 0;
}

bool IsOpaque(const Vertex& vertex) {
    return vertex.color.a == 1;
}

GLint Limit(GLenum name) {
    GLint limit = 0;
    glGetIntegerv(name, &limit);
    return limit;
}

void MakeOpaque(std::vector<int32_t>& argb) {
    for (int32_t& pixel : argb)
        pixel |= static_cast<int32_t>(0xFF000000);
}

// Draws wait in one stream of vertices and go to the GPU together, in their order, when something happens
// that they must come before.
class GlDrawing final : public OpenGlDrawing {
public:
    GlDrawing();
    ~GlDrawing() override;

    void Use(const Material& material) override { Now().material = material; }
    void Draw(List kind, std::span<const Vertex> vertices) override;
    void Draw(const Mesh& mesh, const Matrix& matrix) override;
    void ClearColor(const Color& color) override { Clear(GL_COLOR_BUFFER_BIT, color); }
    void ClearDepth() override { Clear(GL_DEPTH_BUFFER_BIT); }
    void BeginGroup(const Rect& area) override { Now().group = area; }
    void EndGroup() override { Now().group = Now().Whole(); }
    void DrawTexture(const Rect& at, const std::shared_ptr<Texture>& texture, const Rect& part,
                     bool blend) override;
    void DrawLabel(const Rect& at, std::u16string_view text, const TextStyle& style) override;
    void BeginCamera(const Camera& camera) override;
    void EndCamera(const Camera& camera) override;
    int32_t LargestTarget() const override { return largestTarget_; }
    void ReadTarget(const RenderTarget& target, int32_t x, int32_t y, int32_t width, int32_t height,
                    Texture& into) override;
    void BeginFrame() override;
    void EndFrame() override;
    void ReadScreen(Texture& into) override;
    void Upload(Texture& texture, std::span<const int32_t> argb) override;
    void Show(int32_t windowWidth, int32_t windowHeight) override;

private:
    // What is being drawn into: the screen, and above it the targets of cameras that render inside each
    // other. A target's picture is taken out of it until its camera is done: drawing a target into itself
    // draws nothing, and destroying it meanwhile does no harm.
    struct Pass {
        explicit Pass(std::unique_ptr<GlPicture> into);
        Rect Whole() const;

        std::unique_ptr<GlPicture> picture;
        std::shared_ptr<RenderTarget> target;  // none for the screen
        Matrix lists;
        Matrix meshes;
        Material material;
        Rect group;                   // gives flat drawing its origin and its limits
        std::optional<GlBox> used;    // where less than the whole picture will be shown
        std::optional<GlBox> marked;  // the remembered clip, see "Clipping"; none: the stencil counts
        bool hasDepths = true;        // any but the farthest may have been written
    };

    struct Batch {
        GlPaint paint;
        List kind;
        Matrix space;
        size_t count;  // of vertices
    };

    Pass& Now() { return passes_.back(); }
    void BeginPass(std::unique_ptr<GlPicture> into);
    void Bind();  // what is being drawn into now
    void Clear(GLbitfield buffers, const Color& color = {0, 0, 0, 0});
    void Stretch(const GlPicture& picture, GLuint framebuffer, int32_t width, int32_t height);
    void Soften(const Camera::Blur& blur);
    std::optional<GlPaint> PaintWith(const DrawState& state, Texture* texture);
    const GlPicture* CopyOf(Texture& texture);
    bool RememberClip(std::span<const Vertex> quad);
    void WriteRememberedClip();
    void Add(const GlPaint& paint, List kind, std::span<const Vertex> vertices, const Matrix& space);
    const GlMesh& CopyOf(const Mesh& mesh);
    void AddFlat(GlPaint paint, const Rect& at, const Rect& part, const Color& color);
    void Flush();

    const std::shared_ptr<GlContext> context_ = std::make_shared<GlContext>();
    const int32_t largestTarget_ = std::min(Limit(GL_MAX_TEXTURE_SIZE), Limit(GL_MAX_RENDERBUFFER_SIZE));
    GlPainter painter_{context_};
    GlPicture white_;  // what plain colours are drawn with
    GlMesh stream_;
    std::vector<Pass> passes_;
    std::vector<Vertex> vertices_;
    std::vector<Batch> batches_;
};

GlDrawing::Pass::Pass(std::unique_ptr<GlPicture> into)
    : picture(std::move(into)),
      lists(View(Whole(), kScreenNear, kScreenFar)),
      meshes(lists),
      group(Whole()) {}

Rect GlDrawing::Pass::Whole() const {
    return {0, 0, static_cast<float>(picture->Width()), static_cast<float>(picture->Height())};
}

GlDrawing::GlDrawing() : white_(context_, GlPicture::Kind::Texture, 1, 1), stream_(context_) {
    // A driver that draws in software frees tens of megabytes after each frame and wants them back in the
    // next.
    KeepFreedMemory();
    context_->flush = [this] { Flush(); };
    white_.Write(1, 1, std::array<int32_t, 1>{-1});

    std::vector<uint32_t> quads;
    for (uint32_t corner = 0; corner < kStreamVertices; corner += 4) {
        for (const uint32_t index : kQuad)
            quads.push_back(corner + index);
    }
    stream_.SetIndices(quads);
    vertices_.reserve(kStreamVertices);

    glEnable(GL_DEPTH_CLAMP);
    BeginPass(
        std::make_unique<GlPicture>(context_, GlPicture::Kind::Target, Screen::Width(), Screen::Height()));
    ClearColor({0, 0, 0, 1});
}

GlDrawing::~GlDrawing() {
    context_->alive = false;
}

// ---- What is drawn into

void GlDrawing::BeginPass(std::unique_ptr<GlPicture> into) {
    passes_.emplace_back(std::move(into));
    Bind();
}

void GlDrawing::Bind() {
    const GlPicture& picture = *Now().picture;
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, picture.Framebuffer());
    glViewport(0, 0, picture.Width(), picture.Height());
}

void GlDrawing::Clear(GLbitfield buffers, const Color& color) {
    Flush();
    painter_.PrepareToClear(Now().used);
    if (buffers & GL_COLOR_BUFFER_BIT) glClearColor(color.r, color.g, color.b, color.a);
    glClear(buffers);
    if (buffers & GL_DEPTH_BUFFER_BIT) Now().hasDepths = false;
    if (buffers & GL_STENCIL_BUFFER_BIT) Now().marked.reset();
}

void GlDrawing::BeginCamera(const Camera& camera) {
    Flush();
    const std::shared_ptr<RenderTarget> target = camera.target;
    std::unique_ptr<GlPicture> picture = GlPicture::Take(*target, context_);
    const bool isNew = !picture;
    if (isNew) {
        picture = std::make_unique<GlPicture>(context_, GlPicture::Kind::Target, target->Width(),
                                              target->Height(), target->HasAlpha());
    }
    const float height = std::max(camera.halfHeight * 2, 1.0f);
    const float width = height * static_cast<float>(target->Width()) / static_cast<float>(target->Height());
    const Rect seen{camera.position.x - width / 2, camera.position.y - height / 2, width, height};

    BeginPass(std::move(picture));
    Now().target = target;
    Now().meshes = View(seen, kCameraNear, kCameraFar);
    if (isNew) Clear(GL_COLOR_BUFFER_BIT);
    if (camera.usedWidth < target->Width() || camera.usedHeight < target->Height()) {
        const int32_t rows = std::min(camera.usedHeight, target->Height());
        Now().used = {0, target->Height() - rows, std::min(camera.usedWidth, target->Width()), rows};
    }
    Clear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT | (camera.clearAll ? GL_COLOR_BUFFER_BIT : 0));
}

void GlDrawing::EndCamera(const Camera& camera) {
    Flush();
    if (camera.blur.enabled) Soften(camera.blur);
    const std::shared_ptr<RenderTarget> target = std::move(Now().target);
    if (!target->IsDestroyed()) target->deviceCopy = std::move(Now().picture);
    passes_.pop_back();
    Bind();
}

// Drawn at a quarter of the size, where a few samples are enough for a wide blur.
void GlDrawing::Soften(const Camera::Blur& blur) {
    Pass& pass = Now();
    const int32_t width = std::max(pass.picture->Width() / 4, 1),
                  height = std::max(pass.picture->Height() / 4, 1);
    auto soft = std::make_unique<GlPicture>(context_, GlPicture::Kind::Target, width, height);
    auto softer = std::make_unique<GlPicture>(context_, GlPicture::Kind::Target, width, height);
    const auto draw = [this](const GlPicture& from, const GlPicture& into, float distance) {
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, into.Framebuffer());
        glViewport(0, 0, into.Width(), into.Height());
        painter_.Soften(from, distance);
    };
    draw(*pass.picture, *soft, 1);
    for (int32_t i = 0; i < blur.iterations; i++) {
        draw(*soft, *softer, 0.5f + static_cast<float>(i) * blur.spread);
        std::swap(soft, softer);
    }
    draw(*soft, *pass.picture, 0);
}

void GlDrawing::ReadTarget(const RenderTarget& target, int32_t x, int32_t y, int32_t width, int32_t height,
                           Texture& into) {
    if (x < 0 || y < 0 || width < 0 || height < 0 || x > target.Width() - width ||
        y > target.Height() - height) {
        throw std::out_of_range("a block outside of its render target");
    }
    Flush();
    const GlPicture* picture = GlPicture::Of(target, context_);
    for (const Pass& pass : passes_) {
        if (pass.target.get() == &target) picture = pass.picture.get();
    }
    if (!picture) return;
    std::vector<int32_t> argb = picture->Read(x, y, width, height);
    if (!target.HasAlpha()) MakeOpaque(argb);
    into.WriteBlock(0, 0, width, height, argb);
}

// ---- The screen

void GlDrawing::BeginFrame() {
    Flush();
    const int32_t width = Screen::Width(), height = Screen::Height();
    if (Now().picture->Width() != width || Now().picture->Height() != height) {
        auto picture = std::make_unique<GlPicture>(context_, GlPicture::Kind::Target, width, height);
        Stretch(*Now().picture, picture->Framebuffer(), width, height);
        passes_.clear();
        BeginPass(std::move(picture));
    }
    Clear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

void GlDrawing::EndFrame() {
    Flush();
    Now().material = {};
    EndGroup();
}

void GlDrawing::ReadScreen(Texture& into) {
    Flush();
    const GlPicture& screen = *passes_.front().picture;
    std::vector<int32_t> argb = screen.Read(0, 0, screen.Width(), screen.Height());
    MakeOpaque(argb);  // as it is shown
    into.Resize(screen.Width(), screen.Height());
    into.WriteBlock(0, 0, screen.Width(), screen.Height(), argb);
}

void GlDrawing::Show(int32_t windowWidth, int32_t windowHeight) {
    Flush();
    Stretch(*passes_.front().picture, 0, windowWidth, windowHeight);
}

void GlDrawing::Stretch(const GlPicture& picture, GLuint framebuffer, int32_t width, int32_t height) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, picture.Framebuffer());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, framebuffer);
    painter_.PrepareToClear(std::nullopt);  // a clip would also cut the copy
    glBlitFramebuffer(0, 0, picture.Width(), picture.Height(), 0, 0, width, height, GL_COLOR_BUFFER_BIT,
                      GL_LINEAR);
    Bind();
}

// ---- Clipping
//
// A frame changes its clip rectangle some twenty times, each time by drawing over all of the stencil and the
// depths, and then marking the rectangle. On a software driver that takes far longer than the picture. So as
// long as the screen's stencil would hold one rectangle, it is only remembered, and draws are cut to it.

// True when it was enough to remember the clip, so that the quad needn't be drawn.
bool GlDrawing::RememberClip(std::span<const Vertex> quad) {
    Pass& pass = Now();
    const DrawState& state = pass.material.state;
    if (state.colorWrite || pass.material.texture || pass.target) return false;
    const std::optional<GlBox> box = AsBox(quad);
    const bool dropsNothing = state.keep == DrawState::Keep::All ||
                              (state.keep == DrawState::Keep::Visible && std::ranges::all_of(quad, IsOpaque));
    if (!box || !dropsNothing || (state.depthTest && pass.hasDepths)) return false;

    const GlBox whole{0, 0, pass.picture->Width(), pass.picture->Height()}, covered = Overlap(*box, whole);
    if (state.stencil == DrawState::Stencil::Mark) {
        if (pass.marked != GlBox() || state.depthWrite) return false;
        pass.marked = covered;
        return true;
    }
    const bool wipes = covered == whole && state.stencil != DrawState::Stencil::Inside;
    if (!wipes || (state.depthWrite && quad[0].z != kScreenFar)) return false;
    if (state.depthWrite && pass.hasDepths) ClearDepth();
    if (state.stencil == DrawState::Stencil::Clear) pass.marked = GlBox();
    return true;
}

void GlDrawing::WriteRememberedClip() {
    const GlBox marked = *Now().marked;
    Clear(GL_STENCIL_BUFFER_BIT);
    painter_.PrepareToClear(marked);
    glClearStencil(1);
    glClear(GL_STENCIL_BUFFER_BIT);
    glClearStencil(0);
}

// ---- Drawing

void GlDrawing::Upload(Texture& texture, std::span<const int32_t> argb) {
    if (texture.IsTarget()) return;
    Flush();
    GlPicture* picture = GlPicture::Of(texture, context_);
    if (!picture) {
        auto made = std::make_unique<GlPicture>(context_, GlPicture::Kind::Texture, texture.Width(),
                                                texture.Height(), texture.HasAlpha());
        picture = made.get();
        texture.deviceCopy = std::move(made);
    }
    picture->Write(texture.Width(), texture.Height(), argb);
}

// A picture of a file comes to the GPU when it is first drawn, and leaves the memory.
const GlPicture* GlDrawing::CopyOf(Texture& texture) {
    const GlPicture* copy = GlPicture::Of(texture, context_);
    if (copy || texture.FilePixels().empty()) return copy;
    Upload(texture, texture.FilePixels());
    texture.ForgetPixels();
    return GlPicture::Of(texture, context_);
}

// None when there is a texture, but nothing of it on the GPU: then nothing is drawn.
std::optional<GlPaint> GlDrawing::PaintWith(const DrawState& state, Texture* texture) {
    GlPaint paint;
    paint.state = state;
    paint.texture = white_.Name();
    paint.cut = Now().used;
    if (Now().marked && state.stencil == DrawState::Stencil::Inside) {
        paint.state.stencil = DrawState::Stencil::Ignore;
        paint.cut = Now().marked;
    } else if (Now().marked && state.stencil != DrawState::Stencil::Ignore) {
        WriteRememberedClip();
    }
    Now().hasDepths |= state.depthWrite;
    if (texture) {
        const GlPicture* picture = CopyOf(*texture);
        if (!picture) return std::nullopt;
        paint.texture = picture->Name();
        paint.sampler = painter_.Sampler(texture->Filtering(), texture->Wrapping());
    }
    return paint;
}

void GlDrawing::Draw(List kind, std::span<const Vertex> vertices) {
    if (kind == List::Quads && RememberClip(vertices)) return;
    const Material& material = Now().material;
    std::optional<GlPaint> paint = PaintWith(material.state, material.texture.get());
    if (!paint) return;
    paint->mix = material.mix;
    Add(*paint, kind, vertices, Now().lists);
}

void GlDrawing::Add(const GlPaint& paint, List kind, std::span<const Vertex> vertices, const Matrix& space) {
    const size_t per = kVerticesPer[static_cast<size_t>(kind)];
    while (vertices.size() >= per) {
        if (kStreamVertices - vertices_.size() < per) Flush();
        const size_t most = std::min(vertices.size(), kStreamVertices - vertices_.size());
        const size_t count = most - most % per;
        if (batches_.empty() || batches_.back().kind != kind || batches_.back().paint != paint ||
            batches_.back().space != space) {
            batches_.push_back({paint, kind, space, 0});
        }
        batches_.back().count += count;
        vertices_.insert(vertices_.end(), vertices.begin(), vertices.begin() + static_cast<ptrdiff_t>(count));
        vertices = vertices.subspan(count);
    }
}

void GlDrawing::Flush() {
    if (batches_.empty()) return;
    GlyphAtlas::TakeNewRows([this](const Texture& letters, int32_t y, int32_t height) {
        if (GlPicture* picture = GlPicture::Of(letters, context_))
            picture->WriteRows(y, height, letters.ReadBlock(0, y, letters.Width(), height));
    });
    stream_.Bind();
    stream_.SetVertices(vertices_);
    GLint first = 0;
    for (const Batch& batch : batches_) {
        const GLsizei count = static_cast<GLsizei>(batch.count);
        painter_.Apply(batch.paint, batch.space);
        stream_.UseVertexColor(batch.paint.state.vertexColor);
        if (batch.kind == List::Quads) {
            glDrawElementsBaseVertex(GL_TRIANGLES, count / 4 * 6, GL_UNSIGNED_INT, nullptr, first);
        } else {
            glDrawArrays(batch.kind == List::Lines ? GL_LINES : GL_TRIANGLES, first, count);
        }
        first += count;
    }
    vertices_.clear();
    batches_.clear();
}

// Most meshes change in every frame, so one gets buffers of its own only when it comes again as it was.
void GlDrawing::Draw(const Mesh& mesh, const Matrix& matrix) {
    const Material& material = Now().material;
    std::optional<GlPaint> paint = PaintWith(material.state, material.texture.get());
    if (!paint || mesh.indices.empty()) return;
    paint->mix = material.mix;
    const Matrix space = Multiply(Now().meshes, matrix);
    if (!std::exchange(mesh.wasDrawn, true) && HasOnlyQuads(mesh))
        return Add(*paint, List::Quads,
                   std::span(mesh.vertices).first(mesh.indices.size() / std::size(kQuad) * 4), space);

    Flush();
    const GlMesh& copy = CopyOf(mesh);
    copy.Bind();
    copy.UseVertexColor(material.state.vertexColor);
    painter_.Apply(*paint, space);
    glDrawElements(GL_TRIANGLES, copy.IndexCount(), GL_UNSIGNED_INT, nullptr);
}

const GlMesh& GlDrawing::CopyOf(const Mesh& mesh) {
    GlMesh* copy = GlMesh::Of(mesh, context_);
    if (copy && mesh.isCopied) return *copy;
    if (*std::max_element(mesh.indices.begin(), mesh.indices.end()) >= mesh.vertices.size()) {
        throw std::out_of_range("a mesh without all its vertices");
    }
    if (!copy) {
        auto made = std::make_unique<GlMesh>(context_);
        copy = made.get();
        mesh.deviceCopy = std::move(made);
    }
    copy->SetVertices(mesh.vertices);
    copy->SetIndices(mesh.indices);
    mesh.isCopied = true;
    return *copy;
}

// ---- Flat drawing in groups

void GlDrawing::AddFlat(GlPaint paint, const Rect& at, const Rect& part, const Color& color) {
    const Pass& pass = Now();
    const GlBox group = PixelsOf(pass.group, pass.picture->Height());
    paint.cut = paint.cut ? Overlap(*paint.cut, group) : group;
    const float left = pass.group.x + at.x, right = left + at.width;
    const float top = pass.Whole().height - pass.group.y - at.y, bottom = top - at.height;
    const float u = part.x + part.width, v = part.y + part.height;
    Add(paint, List::Quads,
        std::array<Vertex, 4>{{{left, bottom, 0, part.x, part.y, color},
                               {right, bottom, 0, u, part.y, color},
                               {right, top, 0, u, v, color},
                               {left, top, 0, part.x, v, color}}},
        Now().lists);
}

void GlDrawing::DrawTexture(const Rect& at, const std::shared_ptr<Texture>& texture, const Rect& part,
                            bool blend) {
    if (!texture) return;
    const DrawState state{.blend = blend ? DrawState::Blend::Over : DrawState::Blend::Replace,
                          .depthTest = false};
    if (const auto paint = PaintWith(state, texture.get())) AddFlat(*paint, at, part, kWhite);
}

// Letters are sharp only on whole pixels of the screen, wherever the group begins.
void GlDrawing::DrawLabel(const Rect& at, std::u16string_view text, const TextStyle& style) {
    const Rect group = Now().group;
    const Rect label{group.x + at.x, group.y + at.y, at.width, at.height};
    for (const GlyphAtlas::Letter& letter : GlyphAtlas::Place(label, text, style)) {
        if (!GlPicture::Of(*letter.texture, context_)) letter.texture->Upload();
        const Rect place{letter.at.x - group.x, letter.at.y - group.y, letter.at.width, letter.at.height};
        if (const auto paint = PaintWith({.depthTest = false}, letter.texture.get())) {
            AddFlat(*paint, place, letter.part, style.color);
        }
    }
}

}  // namespace

std::unique_ptr<OpenGlDrawing> OpenGlDrawing::Make() {
    return std::make_unique<GlDrawing>();
}

}  // namespace tarnwick::host
