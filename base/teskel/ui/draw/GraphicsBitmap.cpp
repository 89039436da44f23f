// The one place where pictures reach the screen: a part of a texture becomes a rectangle in each pass of the
// render mode. Thousands come here each frame, most of them from the texture of the one before, so that what
// they share is kept in the render cache.
#include <algorithm>
#include <cmath>
#include <utility>

#include "base/common/cfg/Config.h"
#include "base/teskel/graphics/MeshManager.h"
#include "base/teskel/surface/SurfaceBase.h"
#include "base/teskel/ui/draw/ImageScope.h"
#include "base/teskel/ui/draw/RenderPass.h"
#include "base/teskel/ui/draw/Unseen.h"
#include "base/teskel/ui/image/ImageAtlas.h"
#include "base/teskel/ui/image/ImageParts.h"
#include "base/teskel/util/diagnostics/Blemishes.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "host/drawing/Drawing.h"

namespace tarnwick::velto::teskel::ui {

using common::cfg::Config;
using graphics::RectangleF;
using host::Drawing;
using util::Log;

namespace {

constexpr int32_t kAlpha = static_cast<int32_t>(0xFF000000);

// Cuts a part of the texture to what there is of it.
void Clamp(float& from, float& length, int32_t size) {
    if (from < 0) {
        length += from;
        from = 0;
    }
    length = std::min(length, static_cast<float>(size) - from);
}

// From the standard size, in which parts are given, to pixels.
void ToPixels(float& from, float& length, int32_t pixels, int32_t standard) {
    if (standard < 1 || standard == pixels) return;
    const float scale = static_cast<float>(pixels) / static_cast<float>(standard);
    from *= scale;
    length *= scale;
}

// Whether texts, balloons or touch areas go with the image.
bool CarriesMore(const Image& image) {
    return !image.textRenderTasks_.empty() || !image.balloonRenderTasks_.empty() ||
           !image.touchTasks_.empty();
}

// An image that was drawn recently keeps its texture.
void KeepInUse(Image& image) {
    image.checkCount_ = Config::checkCount_;
    if (const AtlasRegion* region = image.GetAtlasRegion())
        region->Atlas->GetImage()->checkCount_ = Config::checkCount_;
}

// The picture stays where it is, and shows its left side at the right, or its top at the bottom.
void Mirror(Graphics::Corners& corners, int32_t flipmode) {
    auto& [leftTop, rightTop, rightBottom, leftBottom] = corners;
    if (flipmode & Graphics::FLIP_HORIZONTAL) {
        std::swap(leftTop, rightTop);
        std::swap(leftBottom, rightBottom);
    }
    if (flipmode & Graphics::FLIP_VERTICAL) {
        std::swap(leftTop, leftBottom);
        std::swap(rightTop, rightBottom);
    }
}

// The areas that a picture carries, with its corner at (x, y).
void RegistTouchTasks(const Image& image, float x, float y) {
    for (const auto& task : image.touchTasks_) {
        if (task->surface_->ExistTouchComponent(*task)) continue;
        const auto area = surface::TouchComponent::Copy(*task);
        area->x = ToInt(x + static_cast<float>(task->x));
        area->y = ToInt(y + static_cast<float>(task->y));
        task->surface_->AddTouchComponent(area);
    }
}

}  // namespace

void Graphics::_drawBitmap(const Ref<Image>& image, float dx, float dy, float width, float height, float sx,
                           float sy, float swidth, float sheight, int32_t flipmode) {
    image->CheckUse();
    if (auto* watcher = util::Blemishes::Watcher()) watcher->SeePicture(*image);
    if (IsUnseen(*this) && !CarriesMore(*image)) return KeepInUse(*image);
    host::Rect part{sx, sy, swidth, sheight};
    const Ref<Image>& texture = FindTexture(image, part);
    if (!texture || !texture->GetImage()) return;

    const RectangleF asked{dx, dy, dx + width, dy + height};
    const ImageScope scope(*this, image->renderQueue_, dx, dy);

    const host::Rect shown = part;
    const bool isKnown = FindInCache(*texture);
    if (!FindTexels(*texture, part, isKnown)) return;
    const float grow = imageExpand_ * 0.5f;
    const RectangleF quad{dx - grow, dy - grow, dx + width + grow, dy + height + grow};
    if (IsPlainImage()) {
        DrawPlainImage(*texture, quad, image->GetAlphaType() != Image::ALPHATYPE_OPAQUE);
    } else {
        Corners corners = GetTransRectGL(quad);
        if (beginFillCount_ > 0) Weld(corners, asked);
        if (flipmode != FLIP_NONE) Mirror(corners, flipmode);
        isKnown && !IsRenderGUIMode() ? AddToMeshes(corners) : DrawPasses(texture, corners);
    }
    if (Config::COUNT_ENABLE) CountImage(*image, part.width * part.height);
    image->checkCount_ = texture->checkCount_ = Config::checkCount_;

    // After this, `texture` may no longer be valid, because drawing can require new grey copies.
    if (!isGUI_) return;
    if (!image->textRenderTasks_.empty() || !image->balloonRenderTasks_.empty())
        DrawKept(*image, {dx, dy, dx + width, dy + height}, shown);
    RegistTouchTasks(*image, asked.left - shown.x, asked.top - shown.y);
}

void Graphics::CountImage(const Image& image, float area) {
    Config::drawImageCount_++;
    Config::drawImageArea_ += ToInt(area);
    if (image.checkCount_ != Config::checkCount_)
        Config::drawSourceImageArea_ += image.GetWidth() * image.GetHeight();
}

// ---- What the device draws: the image's own texture, its atlas, or a grey copy

const Ref<Image>& Graphics::FindTexture(const Ref<Image>& image, host::Rect& part) {
    const ImageParts* parts = image->GetParts();
    if (!parts || parts->IsSprites()) {
        ToPixels(part.x, part.width, image->GetWidth(), image->standardWidth_);
        ToPixels(part.y, part.height, image->GetHeight(), image->standardHeight_);
    }
    const AtlasRegion* region = image->GetAtlasRegion();
    const Ref<Image>& texture = region ? region->Atlas->GetImage() : image;
    if (blendMode_.mode == BLEND_GRAYSCALE && texture->GetImage() && !texture->GetImage()->IsTarget())
        return FindGrayscale(image, part);
    if (region) {
        texture->SetAlphaType(image->GetAlphaType());
        part.x += static_cast<float>(region->X);
        part.y += static_cast<float>(region->Y);
    }
    return texture;
}

const Ref<Image>& Graphics::FindGrayscale(const Ref<Image>& image, host::Rect& part) {
    constexpr int32_t kValidFrames = 20;
    const auto whole = [](float value) { return ToInt(value + 0.1f); };
    const type::Rect key(whole(part.x), whole(part.y), whole(part.width), whole(part.height));
    part.x = part.y = 0;
    for (const GrayscaleImage& each : grayscaleImages_)
        if (each.source == image && each.part == key && !each.image->IsDisposed()) return each.image;

    std::erase_if(grayscaleImages_, [](const GrayscaleImage& each) {
        return each.image->IsDisposed() || each.source->IsDisposed();
    });
    const int32_t width = std::min(key.Width, image->GetWidth() - key.X);
    const int32_t height = std::min(key.Height, image->GetHeight() - key.Y);
    static const Ref<Image> none;
    if (key.X < 0 || key.Y < 0 || width <= 0 || height <= 0) return none;

    std::vector<int32_t> pixels = image->GetNativePixels(key.X, key.Y, width, height);
    for (int32_t& pixel : pixels) {
        const int32_t gray = ((pixel >> 16 & 255) + (pixel >> 8 & 255) + (pixel & 255) + 1) / 3;
        pixel = (pixel & kAlpha) | gray * 0x010101;
    }
    const Ref<Image> copy = Image::CreateImage(width, height, Image::Format::ARGB32);
    copy->SetNativePixels(0, 0, width, height, pixels);
    copy->Apply();
    copy->SetExpiration(true, kValidFrames);
    const String& name = image->GetName();
    const int32_t dot = name.LastIndexOf(u'.');
    copy->SetName((dot < 0 ? name : name.Substring(0, dot)) + u"_grayscale");
    return grayscaleImages_.emplace_back(GrayscaleImage{image, copy, key}).image;
}

// ---- The cache

// Whether the last image was drawn from the same texture in the same way.
bool Graphics::FindInCache(const Image& texture) {
    RenderCache& cache = renderCache_;
    const int32_t alphaType = texture.GetAlphaType();
    const bool isKnown = !cache.empty && cache.image == &texture && cache.alphaType == alphaType &&
                         cache.renderMode == renderMode_ && cache.blendMode == blendMode_ &&
                         cache.epoch == GetMeshManager().GetEpoch();
    cache.image = &texture;
    cache.alphaType = alphaType;
    cache.renderMode = renderMode_;
    cache.blendMode = blendMode_;
    cache.empty = !isKnown;
    return isKnown;
}

// Cuts the part to the texture and finds its place there; false when nothing is left of it.
bool Graphics::FindTexels(const Image& texture, host::Rect& part, bool isKnown) {
    constexpr float kInset = 0.005f;  // keeps neighbours in the texture out
    RenderCache& cache = renderCache_;
    if (isKnown && cache.source == part) return cache.valid;
    cache.source = part;
    Clamp(part.x, part.width, texture.GetWidth());
    Clamp(part.y, part.height, texture.GetHeight());
    cache.valid = part.width > 0 && part.height > 0;

    const auto width = static_cast<float>(texture.GetImage()->Width());
    const auto height = static_cast<float>(texture.GetImage()->Height());
    const float rows = part.height - 3 * kInset;
    cache.texels = {(part.x + kInset) / width, (height - rows - (part.y + kInset)) / height,
                    (part.width - 3 * kInset) / width, rows / height};
    return cache.valid;
}

void Graphics::AddToMeshes(const Corners& corners) {
    const RenderCache& cache = renderCache_;
    const auto& [u, v, width, height] = cache.texels;
    for (size_t i = 0; i < cache.count; i++)
        cache.meshes[i]->AddQuad(corners, u, v, width, height, cache.colors[i]);
}

// ---- Drawing

void Graphics::DrawPasses(const Ref<Image>& texture, const Corners& corners) {
    RenderCache& cache = renderCache_;
    UpdateGLClip();
    cache.count = 0;
    for (RenderPass& pass : GetRenderPass(texture.Get())) {
        const RenderPass::Scope scope(pass);
        const host::Color color = pass.ImageColors()[0];
        const Ref<graphics::Material>& material = pass.GetMaterial(texture, color.a);
        if (IsRenderGUIMode()) {
            DrawNow(*material, corners, color);
            if (Log::IsLoggingDrawCall) Log::AddLogDrawCallOfImage(texture->GetName(), 1);
            continue;
        }
        cache.meshes[cache.count] = &GetMeshManager().GetMeshBuilder(material);
        cache.colors[cache.count++] = color;
    }
    if (IsRenderGUIMode()) return;
    AddToMeshes(corners);
    cache.epoch = GetMeshManager().GetEpoch();
    cache.empty = false;
}

void Graphics::DrawNow(graphics::Material& material, const Corners& corners, const host::Color& color) const {
    const auto& [u, v, width, height] = renderCache_.texels;
    const host::Vertex vertices[] = {{corners[0].x, corners[0].y, 0, u, v + height, color},
                                     {corners[1].x, corners[1].y, 0, u + width, v + height, color},
                                     {corners[2].x, corners[2].y, 0, u + width, v, color},
                                     {corners[3].x, corners[3].y, 0, u, v, color}};
    material.SetPass();
    Drawing::Current().Draw(Drawing::List::Quads, vertices);
}

// The device draws these by itself, without materials.
bool Graphics::IsPlainImage() const {
    return IsRenderGUIMode() && renderIsReplace_ && !renderForceMaterial_ && localMatrixStack_.empty() &&
           (blendMode_.mode == BLEND_NONE || blendMode_.mode == BLEND_GRAYSCALE) && !IsFigureClip();
}

void Graphics::DrawPlainImage(const Image& texture, const RectangleF& quad, bool blend) {
    UpdateGUIGroup();
    Drawing::Current().DrawTexture(GetTransRectGUI(quad).ToRect(), texture.GetImage(), renderCache_.texels,
                                   blend);
    if (Log::IsLoggingDrawCall) Log::AddLogDrawCallOfImage(texture.GetName(), 1);
}

// ---- Filling areas without gaps

void Graphics::BeginFill() {
    if (beginFillCount_++ > 0) return;
    gravityPoints_.clear();
    BeginGLRender();
}

void Graphics::EndFill() {
    if (beginFillCount_ == 0 || --beginFillCount_ > 0) return;
    EndGLRender();
}

// Corners that were asked for at the same place lie at the same place, wherever rounding would put them.
void Graphics::Weld(Corners& corners, const RectangleF& asked) {
    const Corners points{{{asked.left, asked.top},
                          {asked.right, asked.top},
                          {asked.right, asked.bottom},
                          {asked.left, asked.bottom}}};
    for (size_t i = 0; i < points.size(); i++) {
        const auto found = std::find_if(gravityPoints_.begin(), gravityPoints_.end(), [&](const auto& each) {
            return std::abs(each.point.x - points[i].x) <= 1 && std::abs(each.point.y - points[i].y) <= 1;
        });
        if (found != gravityPoints_.end())
            corners[i] = found->to;
        else
            gravityPoints_.push_back({points[i], corners[i]});
    }
}

}  // namespace tarnwick::velto::teskel::ui
