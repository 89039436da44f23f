// How sprite sets are drawn: whole, one layer, placed by an anchor, or in parts with depths of their own.
#include <cmath>

#include "base/common/cfg/Config.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/ui/resource/ResourceManager.h"
#include "base/teskel/util/diagnostics/Log.h"

namespace tarnwick::velto::teskel::ui {

using type::PointF;
using type::Rect;

namespace {

// For references to what isn't there.
template <class T>
const T& None() {
    static const T none;
    return none;
}

}  // namespace

// ---- Images

Seb::Source::Source(const Seb& seb)
    : folder(seb.Resource()),
      images(folder ? folder->img : None<Images>()),
      custom(folder ? folder->CustomImages : None<CustomImages>()) {}

// The folder's custom images replace pictures of its own array by number, so they are left out
// when other images are given.
Seb::Source::Source(const Seb& seb, const Images& given)
    : folder(seb.Resource()),
      images(given),
      custom(folder && folder->img == given ? folder->CustomImages : None<CustomImages>()) {}

// Custom images go before the array, and an empty one falls through to it. What comes back is a
// reference, possibly into the source, so the source has to last as long as it is used.
const Ref<Image>& Seb::FindImage(const Source& source, int32_t texId) const {
    if (texId < 0) return None<Ref<Image>>();
    if (!source.custom.empty()) {
        const auto found = source.custom.find(texId);
        if (found != source.custom.end() && found->second) return found->second;
    }
    const int32_t count = source.images.IsNull() ? 0 : source.images.Length();
    if (texId < count) return source.images[texId];
    if (common::cfg::Config::PRINT)
        util::Log::Info(name_ + u" のテクスチャIDが画像配列の範囲外を指しています。" + String::Of(texId) +
                        u"/" + String::Of(count));
    return None<Ref<Image>>();
}

// Returns a Ref of its own, since the Source made here ends with the statement.
Ref<Image> Seb::GetImage(const Images& images, int32_t texId) const {
    return FindImage(Source(*this, images), texId);
}

// ---- One sprite

void Seb::DrawSprite(Graphics& g, float x, float y, const Source& source, const Sprite& sprite,
                     const PointF& offset) const {
    if (!sprite.IsVisible()) return;
    const float dx = offset.X + static_cast<float>(sprite.X), dy = offset.Y + static_cast<float>(sprite.Y);
    const bool isTurned = g.CheckLocalMatrix();  // about the position of the whole set
    if (isTurned) {
        // In the turned case the offset goes into the matrix while x and y stay, so that the
        // sprites of a set turn together and not each about its own corner.
        g.PushMatrix(Matrix::TranslateTemporary(dx, dy));
    } else {
        x += dx;
        y += dy;
    }
    const pushed::Pop popMatrix(g, &Graphics::PopMatrix, isTurned);
    const auto mixed = pushed::Mix(g, sprite);

    if (sprite.TexId >= 0) {
        // A sprite that isn't mirrored itself follows the mode that the caller has set.
        const int32_t flip = (sprite.ReverseU ? Graphics::FLIP_HORIZONTAL : 0) |
                             (sprite.ReverseV ? Graphics::FLIP_VERTICAL : 0);
        if (flip != Graphics::FLIP_NONE) g.SetFlipMode(flip);
        const Finally unflip([&] {
            if (flip != Graphics::FLIP_NONE) g.SetFlipMode(Graphics::FLIP_NONE);
        });
        g.DrawImage(FindImage(source, sprite.TexId), x, y, sprite.U, sprite.V, sprite.W, sprite.H);
        return;
    }
    const auto w = static_cast<float>(sprite.W), h = static_cast<float>(sprite.H);
    g.SetColor(OpaqueColor(static_cast<uint32_t>(sprite.Color)));
    if (sprite.TexId == Sprite::TEXID_FRECT) g.FillRect(x, y, w, h);
    if (sprite.TexId == Sprite::TEXID_RECT) g.DrawRect(x, y, w, h);
    // W and H are the way to the end point here, not a size: from 10, 10 with 5 and -3 the line
    // runs to 15, 7.
    if (sprite.TexId == Sprite::TEXID_LINE) g.DrawLine(x, y, x + w, y + h, 1);
}

void Seb::Draw(Graphics& g, float x, float y, const Images& images, const Sprite& sprite) {
    DrawSprite(g, x, y, Source(*this, images), sprite, offset_);
}

void Seb::Draw(Graphics& g, float x, float y, const Images& images, const CustomImages& custom,
               const Sprite& sprite) {
    DrawSprite(g, x, y, Source(images, custom), sprite, offset_);
}

// ---- Frames and layers

int32_t Seb::WrapFrame(int32_t frame) const {
    // Takes off whole multiples of the length: with 8 frames, a plain 19 becomes 19 - 2 * 8 = 3.
    // The multiple is found without what GetRemoveFlipFrame removes, which stays in the result. A
    // set without frames has no length to divide by.
    return Length() > 0 ? frame - GetRemoveFlipFrame(frame) / Length() * Length() : frame;
}

// A layer of -1 means all of them, drawn in rising order so that later ones cover earlier ones.
// The frame is taken as it comes; callers that want it wrapped do so first.
void Seb::_draw(Graphics& g, float x, float y, const Source& source, int32_t frame, int32_t layer,
                const PointF& offset) const {
    if (layer != -1) return DrawSprite(g, x, y, source, GetSprite(frame, layer), offset);
    for (int32_t each = 0; each < GetLayersNum(); each++)
        DrawSprite(g, x, y, source, GetSprite(frame, each), offset);
}

void Seb::Draw(Graphics& g, float x, float y) {
    PushThisFrameRender();
    _draw(g, x, y, Source(*this), currentFrame_, -1, offset_);
}

void Seb::Draw(Graphics& g, float x, float y, int32_t frame, int32_t layer) {
    _draw(g, x, y, Source(*this), WrapFrame(frame), layer, offset_);
}

// The offset takes the place of offset_ and isn't added to it.
void Seb::DrawOffset(Graphics& g, float x, float y, const PointF& offset, int32_t frame, int32_t layer) {
    _draw(g, x, y, Source(*this), WrapFrame(frame), layer, offset);
}

void Seb::Draw(Graphics& g, float x, float y, const Images& images, int32_t layer) {
    PushThisFrameRender();
    _draw(g, x, y, Source(*this, images), currentFrame_, layer, offset_);
}

void Seb::Draw(Graphics& g, float x, float y, const Images& images, const CustomImages& custom,
               int32_t layer) {
    PushThisFrameRender();
    _draw(g, x, y, Source(images, custom), currentFrame_, layer, offset_);
}

void Seb::DrawFrame(Graphics& g, float x, float y, const Images& images, int32_t frame, int32_t layer) {
    _draw(g, x, y, Source(*this, images), frame, layer, offset_);
}

void Seb::DrawFrame(Graphics& g, float x, float y, const Images& images, const CustomImages& custom,
                    int32_t frame, int32_t layer) {
    _draw(g, x, y, Source(images, custom), frame, layer, offset_);
}

// ---- Anchors

PointF Seb::GetAnchorPosition(float x, float y, int32_t frame, int32_t anchor) const {
    const Rect rect = GetBRect(frame);
    // The rect needn't begin at the set's origin. If it begins at -10, x grows by 10, so that the
    // left edge of the picture, not the origin, counts as its place before the size comes in. A
    // direction that the anchor doesn't name is not shifted here.
    if (anchor & Graphics::kAnchorsAcross) x -= static_cast<float>(rect.X);
    if (anchor & Graphics::kAnchorsDown) y -= static_cast<float>(rect.Y);
    return Graphics::GetAnchorPositionF(x, y, static_cast<float>(rect.Width), static_cast<float>(rect.Height),
                                        anchor);
}

void Seb::DrawAnchor(Graphics& g, float x, float y, int32_t anchor) {
    PushThisFrameRender();
    DrawAnchor(g, x, y, currentFrame_, -1, anchor);
}

void Seb::DrawAnchor(Graphics& g, float x, float y, int32_t frame, int32_t anchor) {
    DrawAnchor(g, x, y, frame, -1, anchor);
}

void Seb::DrawAnchor(Graphics& g, float x, float y, int32_t frame, int32_t layer, int32_t anchor) {
    if (Length() == 0) return;
    // The anchor goes in as the offset, which DrawSprite puts into the matrix when turned, so the
    // set turns about the anchored point.
    DrawOffset(g, x, y, GetAnchorPosition(0, 0, WrapFrame(frame), anchor), frame, layer);
}

// ---- Parts with depths of their own

template <class Action>
void Seb::ForParts(Graphics& g, const PointF& pos, float depth, int32_t frame, Action draw) {
    const Array<Ref<DepthInfo>> parts = GetDepthInfo(frame, 1);
    if (parts.IsNull()) return;
    const bool isGiven = !std::isnan(depth);
    // With a DepthMethod the parts keep their distances while the set as a whole moves to the
    // given depth. If the method gives 30 at the position and 50 is asked for, the shift is 20,
    // and a part whose place gives 34 gets 54.
    const float shift = DepthMethod && isGiven ? depth - DepthMethod(pos.X, pos.Y) : 0;
    for (const Ref<DepthInfo>& part : parts) {
        // Without a method the part's own depth is added to the given one, or to pos.Y if that is
        // NaN: 200 and 5 give 205.
        g.SetDepth(DepthMethod ? shift + DepthMethod(pos.X + static_cast<float>(part->x),
                                                     pos.Y + static_cast<float>(part->y))
                               : (isGiven ? depth : pos.Y) + static_cast<float>(part->depth));
        for (int32_t layer = part->start; layer <= part->GetLast(); layer++)
            draw(layer);
    }
}

void Seb::RenderLayer(Graphics& g, const PointF& pos, float depth, int32_t frame, int32_t layer) {
    // H lifts the picture on the screen but not its depth, as ForParts reckons with the unlifted
    // pos.Y.
    const float y = pos.Y - pos.H;
    if (layer == -1)
        return ForParts(g, pos, depth, frame, [&](int32_t each) { Draw(g, pos.X, y, frame, each); });
    // For a single layer NaN leaves the depth that g already has.
    if (!std::isnan(depth)) g.SetDepth(depth);
    Draw(g, pos.X, y, frame, layer);
}

void Seb::Render(Graphics& g, const PointF& pos, float depth, int32_t frame, const DepthInfo& part) {
    // With a DepthMethod the place of the part alone decides, and the depth given doesn't count.
    // Without one it must be a number, as pos.Y doesn't stand in for NaN here.
    g.SetDepth(DepthMethod
                   ? DepthMethod(pos.X + static_cast<float>(part.x), pos.Y + static_cast<float>(part.y))
                   : depth + static_cast<float>(part.depth));
    for (int32_t layer = part.start; layer <= part.GetLast(); layer++)
        Draw(g, pos.X, pos.Y - pos.H, frame, layer);
}

void Seb::RenderAnchor(Graphics& g, const PointF& pos, float depth, int32_t anchor) {
    PushThisFrameRender();
    RenderAnchor(g, pos, depth, currentFrame_, -1, anchor);
}

void Seb::RenderAnchor(Graphics& g, const PointF& pos, float depth, int32_t frame, int32_t anchor) {
    RenderAnchor(g, pos, depth, frame, -1, anchor);
}

void Seb::RenderAnchor(Graphics& g, const PointF& pos, float depth, int32_t frame, int32_t layer,
                       int32_t anchor) {
    const float y = pos.Y - pos.H;
    // Layers are drawn one at a time here, yet they fit together, because DrawAnchor places each
    // by the rect of the whole frame.
    if (layer == -1)
        return ForParts(g, pos, depth, frame,
                        [&](int32_t each) { DrawAnchor(g, pos.X, y, frame, each, anchor); });
    g.SetDepth(depth);
    DrawAnchor(g, pos.X, y, frame, layer, anchor);
}

}  // namespace tarnwick::velto::teskel::ui
