// Triangles with colours and pictures of their own; slices and repetitions of images.
#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

#include "base/common/cfg/Config.h"
#include "base/teskel/graphics/MeshManager.h"
#include "base/teskel/math/VeltoMath.h"
#include "base/teskel/ui/draw/ImageScope.h"
#include "base/teskel/ui/draw/RenderPass.h"
#include "base/teskel/ui/image/ImageAtlas.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/diagnostics/Profiler.h"
#include "host/drawing/Drawing.h"

namespace tarnwick::velto::teskel::ui {

using common::cfg::Config;
using host::Drawing;
using m3d4::util3d::FastMath;
using util::Log;

namespace {

// Draws triangles with a picture or plain colours, and builds two shapes on top of that: a
// repeated image and a slice of an image. DrawImageRepeat and DrawImageArc compute corners, texels
// and indices and hand them to DrawPolygons. That checks the indices, finds the texture, which for
// a part of an atlas is the atlas's own image, and moves the vertices to the target. DrawTriangles
// then goes through the render passes and either adds the triangles to a mesh or draws them at
// once. The static vectors are work space refilled by each call, so two threads must not draw
// together.
type::PointF UpperLeft(std::span<const float> verticies, float margin) {
    float x = std::numeric_limits<float>::max(), y = x;
    for (size_t i = 0; i + 2 < verticies.size(); i += 3) {
        x = std::min(x, verticies[i]);
        y = std::min(y, verticies[i + 1]);
    }
    return {x + margin, y + margin};
}

// What decides about the material: nearly solid counts as solid.
float MeanAlpha(std::span<const host::Color> colors) {
    float sum = 0;
    for (const host::Color& color : colors)
        sum += color.a;
    // The list must hold at least one colour, because its size is the divisor; DrawPolygons
    // returns early when there are no vertices.
    const float alpha = sum / static_cast<float>(colors.size());
    // Alphas of 1, 1 and 0.9985 give about 0.9995 and count as 1, while 1, 1 and 0.4 give 0.8 and
    // stay as they are.
    return alpha >= 0.999f ? 1 : alpha;
}

// In pixels of the picture.
float CoveredArea(std::span<const float> texCoords, std::span<const int32_t> indicies) {
    float area = 0;
    for (size_t i = 0; i + 2 < indicies.size(); i += 3) {
        // Texels lie in pairs, so the vertex with index 3 has its x at place 6 and its y at place
        // 7.
        const auto at = [&](size_t corner, size_t axis) {
            return texCoords[2 * static_cast<size_t>(indicies[i + corner]) + axis];
        };
        area += math::VeltoMath::GetTriangleArea(at(0, 0), at(0, 1), at(1, 0), at(1, 1), at(2, 0), at(2, 1));
    }
    return area;
}

// The code after this check reads vertices and texels by these indices without looking again. With
// a count of 4, the indices 0 to 3 pass, and 4 or -1 do not.
void CheckIndices(std::span<const int32_t> indicies, size_t count) {
    for (const int32_t index : indicies)
        if (index < 0 || static_cast<size_t>(index) >= count)
            ThrowIndexOutOfRange(index, static_cast<int64_t>(count));
}

// From pixels of the image to the place in its texture.
void SetTexels(std::span<host::Vertex> vertices, std::span<const float> texCoords,
               const host::Texture& texture, const AtlasRegion* region) {
    // The divisor is the size of the whole texture even for a part of an atlas; the part only
    // shifts the texels by its corner.
    const auto width = static_cast<float>(texture.Width()), height = static_cast<float>(texture.Height());
    const float left = region ? static_cast<float>(region->X) : 0;
    const float top = region ? static_cast<float>(region->Y) : 0;
    for (size_t i = 0; i < vertices.size(); i++) {
        vertices[i].u = (texCoords[2 * i] + left) / width;
        // Texels count rows from the top, v counts them from the bottom. In a texture 256 high,
        // the top row of a region at Y 64 gets v = (256 - 64) / 256 = 0.75.
        vertices[i].v = (height - (texCoords[2 * i + 1] + top)) / height;
    }
}

}  // namespace

void Graphics::DrawPolygons(const Ref<Image>& image, std::span<const float> verticies,
                            std::span<const float> texCoords, std::span<const int32_t> colors,
                            std::span<const int32_t> indicies, const type::PointF& pivot) {
    const util::Profiler::Controller sample(util::Profiler::BeginSample(u"DrawPolygons"));
    const size_t count = verticies.size() / 3;
    // An image without texels still supplies the material, but the steps that need texels are
    // skipped.
    const bool isTextured = image && !texCoords.empty();
    if (count == 0) return;
    CheckIndices(indicies, count);
    if ((isTextured && texCoords.size() < 2 * count) || (!colors.empty() && colors.size() < count))
        throw ArgumentException(u"a polygon has fewer texels or colours than vertices");

    if (image) image->CheckUse();
    const AtlasRegion* region = image ? image->GetAtlasRegion() : nullptr;
    // For a part of an atlas everything below uses the atlas's image, while the size and place of
    // the part come from the region.
    const Ref<Image>& texture = region ? region->Atlas->GetImage() : image;
    // An image whose picture isn't there draws nothing; with no image at all the triangles are
    // drawn in their colours.
    if (texture && !texture->GetImage()) return;
    // The material is made from the atlas's image, so that has to take over the alpha type of the
    // part being drawn.
    if (region) texture->SetAlphaType(image->GetAlphaType());

    // The place is what the scope puts into the matrices; without a pivot it is the upper left
    // corner of the vertices, moved in by half the expansion.
    const type::PointF place = pivot.IsEmpty() ? UpperLeft(verticies, imageExpand_ * 0.5f) : pivot;
    float x = place.X, y = place.Y;
    const ImageScope scope(*this, isTextured ? image->renderQueue_ : 0, x, y);
    // If the scope turns a place of (10, 20) into (0, 0), the difference is (-10, -20), and a
    // vertex at (15, 25) is handed on as (5, 5).
    x -= place.X;  // how much of the place has gone into the matrices
    y -= place.Y;

    static std::vector<host::Vertex> vertices;
    static std::vector<host::Color> vertexColors;
    vertices.resize(count);
    // These are the colours for a call that brings none; colours of the call replace them one by
    // one below.
    vertexColors.assign(count, image ? host::kWhite : ArgbToColor(color_));
    for (size_t i = 0; i < count; i++) {
        const host::Point at = GetTransPointGL(verticies[3 * i] + x, verticies[3 * i + 1] + y);
        vertices[i] = {at.x, at.y, verticies[3 * i + 2]};
        if (!colors.empty()) vertexColors[i] = ArgbToColor(colors[i]);
    }
    if (isTextured) SetTexels(vertices, texCoords, *texture->GetImage(), region);
    DrawTriangles(texture, vertices, vertexColors, indicies);

    if (Config::COUNT_ENABLE && isTextured) CountImage(*image, CoveredArea(texCoords, indicies));
    if (Config::COUNT_ENABLE && !isTextured) Config::drawShapeCount_++;
    if (isTextured) image->checkCount_ = texture->checkCount_ = Config::checkCount_;
}

void Graphics::DrawTriangles(const Ref<Image>& texture, std::span<host::Vertex> vertices,
                             std::span<const host::Color> colors, std::span<const int32_t> indicies) {
    static std::vector<uint32_t> indices;
    // The change to unsigned numbers keeps the values, since CheckIndices has refused negative
    // ones.
    indices.assign(indicies.begin(), indicies.end());
    UpdateGLClip();
    for (RenderPass& pass : GetRenderPass(texture.Get(), colors)) {
        const RenderPass::Scope scope(pass);
        const std::span<const host::Color> passColors = texture ? pass.ImageColors() : pass.ShapeColors();
        // The vertices are shared by the passes, so each pass has to write its own colours over
        // those of the one before.
        for (size_t i = 0; i < vertices.size(); i++)
            vertices[i].color = passColors[i];
        const Ref<graphics::Material>& material =
            pass.GetMaterial(texture, MeanAlpha(passColors), passColors);
        // Outside GUI mode the triangles are only collected, by material, in the mesh builder.
        if (!IsRenderGUIMode()) {
            GetMeshManager().GetMeshBuilder(material).Add(vertices, indices);
            continue;
        }
        static std::vector<host::Vertex> corners;
        // The direct way takes no indices, so each corner is written out: the indices 0, 1, 2, 0,
        // 2, 3 turn four vertices into six corners.
        corners.clear();
        for (const uint32_t index : indices)
            corners.push_back(vertices[index]);
        material->SetPass();
        Drawing::Current().Draw(Drawing::List::Triangles, corners);
        if (Log::IsLoggingDrawCall) Log::AddLogDrawCallOfImage(texture ? texture->GetName() : nullptr, 1);
    }
}

void Graphics::DrawImageRepeat(const Ref<Image>& image, float x, float y, int32_t sx, int32_t sy,
                               int32_t width, int32_t height) {
    if (!image) return LogMissingImage();
    image->CheckUse();
    // Repetition comes from texels beyond the image's edge. With an image 32 wide and a width of
    // 96, u runs from 0 to 3 and shows the picture three times.
    image->SetWrapMode(true);
    const auto u = static_cast<float>(sx), v = static_cast<float>(sy);
    const auto w = static_cast<float>(width), h = static_cast<float>(height);
    DrawPolygons(image, std::array{x, y, 0.0f, x + w, y, 0.0f, x + w, y + h, 0.0f, x, y + h, 0.0f},
                 std::array{u, v, u + w, v, u + w, v + h, u, v + h}, {}, std::array{0, 1, 2, 0, 2, 3});
}

// ---- Slices of images

void Graphics::DrawImageArc(const Ref<Image>& image, float x, float y, float startAngle, float arcAngle) {
    if (!image) return LogMissingImage();
    image->CheckUse();
    DrawImageArc(image, x, y, 0, 0, image->GetWidth(), image->GetHeight(), startAngle, arcAngle);
}

void Graphics::DrawImageArc(const Ref<Image>& image, float x, float y, int32_t sx, int32_t sy, int32_t width,
                            int32_t height, float startAngle, float arcAngle) {
    if (!image) return LogMissingImage();
    constexpr float kLeastArc = 0.1f, kTurn = 360;
    const float span = std::min(std::abs(arcAngle), kTurn);
    // Written as a negation so that an angle that is not a number also ends here. The sizes must
    // be above zero because addRay divides by their halves.
    if (!(span >= kLeastArc) || width <= 0 || height <= 0) return;
    // An arc that runs backwards is started from its other end: start 30 with arc -90 becomes -60,
    // then 300, and runs on to 390.
    float start = std::fmod(arcAngle < 0 ? startAngle + arcAngle : startAngle, kTurn);
    if (start < 0) start += kTurn;

    // A fan from the centre along the border of the rectangle.
    const host::Point half{static_cast<float>(width) / 2, static_cast<float>(height) / 2};
    const float expand = imageExpand_ * 0.5f;
    static std::vector<float> vertices, texels;
    static std::vector<int32_t> indices;
    vertices.clear();
    texels.clear();
    indices.clear();
    const auto add = [&](float across, float down) {  // -1 … 1
        vertices.insert(vertices.end(),
                        {x + half.x + across * (half.x + expand), y + half.y + down * (half.y + expand), 0});
        texels.insert(texels.end(), {static_cast<float>(sx) + half.x + across * half.x,
                                     static_cast<float>(sy) + half.y + down * half.y});
        const auto last = static_cast<int32_t>(vertices.size() / 3) - 1;
        // Two points make no triangle yet; from the third on, each point closes one with the
        // centre and its predecessor.
        if (last >= 2) indices.insert(indices.end(), {0, last - 1, last});
    };
    const auto addRay = [&](float angle) {
        const float across = FastMath::Cos(angle) / half.x, down = -FastMath::Sin(angle) / half.y;
        // Dividing by the larger part puts the point on the border. In a 200 by 100 image, 45
        // degrees gives across 0.5 and down -1, halfway from the middle of the upper edge to its
        // right corner.
        const float length = std::max(std::abs(across), std::abs(down));
        add(across / length, down / length);
    };

    add(0, 0);
    addRay(start);
    const float corner = std::atan2(half.y, half.x) * 180 / std::numbers::pi_v<float>;
    const host::Point corners[] = {{1, -1}, {-1, -1}, {-1, 1}, {1, 1}};
    const float angles[] = {corner, 180 - corner, 180 + corner, kTurn - corner};
    // The end may lie past 360, so the corners are tried for a second turn. For 200 by 100 and an
    // arc from 300 to 390, the corners at about 333.4 and 386.6 are added, in this order.
    for (size_t i = 0; i < 8; i++) {
        const float angle = angles[i % 4] + (i < 4 ? 0 : kTurn);
        // Both comparisons are strict, so a corner that a ray already hits isn't added twice.
        if (angle > start && angle < start + span) add(corners[i % 4].x, corners[i % 4].y);
    }
    addRay(start + span);
    DrawPolygons(image, vertices, texels, {}, indices, {x, y});
}

}  // namespace tarnwick::velto::teskel::ui
