// Images: from a picture, or a part of it, to the rectangles that make it up; and what limits them.
#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "base/common/cfg/Config.h"
#include "base/teskel/math/VeltoMath.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/ui/image/ImageParts.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/diagnostics/Profiler.h"

namespace tarnwick::velto::teskel::ui {

// What a draw covers along x or y, and the part of the image that it shows there.
struct Graphics::Extent {
    // at and size count in units of the drawing, from and length in pixels of the image. One
    // Extent serves each axis, so clipping and scaling are written once.
    float at, size;
    int32_t from;
    float length;

    // One pixel of the image to one unit of the drawing.
    bool IsFullSize() const { return size == length; }
    bool Clip(float clip, float clipSize, bool isMirrored);
    void ScaleSource(int32_t pixels, int32_t standard);
};

void Graphics::LogMissingImage() {
    util::Log::Info(u"[drawImage] image=null");
}

namespace {

void WarnOfImageClip() {
    static bool warned = false;
    // PRINT is tested first, so without it the one warning is not used up.
    if (common::cfg::Config::PRINT && !std::exchange(warned, true))
        native::VeltoPlugin::ShowToast(u"sebを使って最適化した画像に ImageClip は使えません。", 0);
}

Matrix FlipMatrix(int32_t flipmode, float width, float height) {
    // Modes above FLIP_ROTATE are a quarter turn about the middle; the others are read as bits,
    // one for each axis.
    if (flipmode > Graphics::FLIP_ROTATE) return Matrix::Rotate(-90, width / 2, height / 2);
    const bool mirrorsX = flipmode & Graphics::FLIP_HORIZONTAL;
    const bool mirrorsY = flipmode & Graphics::FLIP_VERTICAL;
    // Mirroring alone would throw the image to the other side of its corner, so the last row moves
    // it back by its size. At a width of 40, x = 10 becomes -10 + 40 = 30.
    return Matrix({mirrorsX ? -1.f : 1.f, 0, 0,  //
                   0, mirrorsY ? -1.f : 1.f, 0,  //
                   mirrorsX ? width : 0, mirrorsY ? height : 0, 1});
}

}  // namespace

void Graphics::DrawImage(const Ref<Image>& image, float x, float y) {
    if (!image) return LogMissingImage();
    image->CheckUse();
    const ImageParts* parts = image->GetParts();
    if (!parts) {
        // A standard size, where there is one, takes the place of the real size in pixels, both
        // for the area covered and for the part asked for.
        const int32_t width = image->standardWidth_ >= 1 ? image->standardWidth_ : image->GetWidth();
        const int32_t height = image->standardHeight_ >= 1 ? image->standardHeight_ : image->GetHeight();
        return DrawImage(image, x, y, 0, 0, width, height);
    }
    // DrawParts draws one block per call, so a whole picture takes a call for each block. With
    // blocks 64 wide and three in a row, left runs through 0, 64 and 128. A block size of 0 ends
    // the loops at once.
    const int32_t width = parts->BlockWidth(), height = parts->BlockHeight();
    for (int32_t top = 0; top < height * parts->HeightNum(); top += height)
        for (int32_t left = 0; left < width * parts->WidthNum(); left += width)
            DrawImage(image, x + static_cast<float>(left), y + static_cast<float>(top), left, top, width,
                      height);
}

void Graphics::DrawImage(const Ref<Image>& image, float dx, float dy, int32_t sx, int32_t sy, int32_t width,
                         int32_t height) {
    DrawScaledImage(image, dx, dy, static_cast<float>(width), static_cast<float>(height), sx, sy, width,
                    height);
}

void Graphics::DrawScaledImage(const Ref<Image>& image, float dx, float dy, float width, float height,
                               int32_t sx, int32_t sy, int32_t swidth, int32_t sheight) {
    if (!image) return LogMissingImage();
    _drawImage(image, dx, dy, width, height, sx, sy, static_cast<float>(swidth), static_cast<float>(sheight));
}

void Graphics::_drawImage(const Ref<Image>& image, float dx, float dy, float width, float height, int32_t sx,
                          int32_t sy, float swidth, float sheight) {
    // Culling compares plain coordinates, so it is left out when local matrices could carry the
    // image elsewhere. An empty rectangle means no culling.
    if (!culling_.IsEmpty() && !CheckLocalMatrix() &&
        !math::VeltoMath::CheckHitRect(type::RectF(dx, dy, width, height), culling_))
        return;
    const util::Profiler::Controller sample(util::Profiler::Enabled() &&
                                            util::Profiler::BeginSample(u"DrawImage"));
    image->CheckUse();

    const ImageParts* parts = image->GetParts();
    const auto [clipX, clipY, clipWidth, clipHeight] = imageClip_;
    // NaN marks an axis without a clip, and a sum is NaN as soon as one of its terms is. So each
    // axis can be limited alone.
    const bool isClipped = !std::isnan(clipX + clipWidth) || !std::isnan(clipY + clipHeight);
    Extent x{dx, width, sx, swidth}, y{dy, height, sy, sheight};
    // Sprites are looked up by their exact source rectangle, which a clip would change. They are
    // drawn whole, with a warning.
    if (isClipped && parts && parts->IsSprites()) {
        WarnOfImageClip();
    } else if (isClipped && (!x.Clip(clipX, clipWidth, flipmode_ & FLIP_HORIZONTAL) ||
                             !y.Clip(clipY, clipHeight, flipmode_ & FLIP_VERTICAL))) {
        return;
    }

    // Half of a crowd is mirrored, so a plain picture at its own size is mirrored the fast way, by swapping
    // its corners. All others take a matrix.
    const bool swapsCorners =
        !isGUI_ && !parts && flipmode_ <= FLIP_ROTATE && x.IsFullSize() && y.IsFullSize();
    const bool takesMatrix = flipmode_ != FLIP_NONE && !swapsCorners;
    if (takesMatrix) PushMatrix(FlipMatrix(flipmode_, x.length, y.length));
    // Pops on both ways out below, and only if a matrix was pushed.
    const pushed::Pop popMatrix(*this, &Graphics::PopMatrix, takesMatrix);
    if (parts) return DrawParts(image, *parts, x, y);
    _drawBitmap(image, x.at, y.at, x.size, y.size, static_cast<float>(x.from), static_cast<float>(y.from),
                x.length, y.length, swapsCorners ? flipmode_ : FLIP_NONE);
}

// Leaves what lies inside the clip; false when that is nothing. A mirrored image shows its other side there.
bool Graphics::Extent::Clip(float clip, float clipSize, bool isMirrored) {
    // An axis without a clip stays as it is and counts as visible.
    if (std::isnan(clip + clipSize)) return true;
    const float start = std::max(at, clip), end = std::min(at + size, clip + clipSize);
    const float origin = static_cast<float>(from);
    // The visible ends are carried over to pixels of the image. Take 100 pixels drawn over 50
    // units from 100 on, with a clip from 110 to 130: first is 20, last is 60, and 40 pixels are
    // kept.
    const float first = (start - at) / size * length + origin;
    const float last = (end - at) / size * length + origin;
    const float kept = last - first;
    from = ToInt(first);
    // Counted from the other end, because the mirror comes after the cut. In the example above,
    // from becomes 100 - (40 + 20) = 40, and pixels 40 to 80 land mirrored where 20 to 60 would
    // have been.
    if (isMirrored) from = ToInt(2 * origin + length - (kept + static_cast<float>(from)));
    at = start;
    size = end - start;
    length = kept;
    // When image and clip do not meet, end lies before start and the size is negative.
    return size > 0 && length > 0;
}

// ---- Pictures that are put together from pieces

namespace {

// A piece along x or y: where it is drawn, and the part of its holder.
struct Piece {
    // start and end lie in the drawing, from and length in the holder. The constructor starts with
    // the whole wished area and cuts off what this piece does not cover.
    float start, end;
    float from, length;

    // The wished part begins at `offset` in the piece, which lies in its holder from `begin` on.
    Piece(float at, float size, float wished, int32_t offset, int32_t begin, int32_t pieceLength)
        : start(at), end(at + size), from(static_cast<float>(offset)), length(wished) {
        // Units of the drawing for each pixel. Every pixel cut off below moves an edge by this
        // much, so the piece keeps its scale.
        const float scale = size / wished;
        // The wished part begins before the piece. With 20 pixels drawn from 100 to 140 and an
        // offset of -5, the scale is 2, start moves to 110, and 15 pixels remain from 0 on.
        if (from < 0) {
            start -= scale * from;
            length += from;
            from = 0;
        }
        const float beyond = from + length - static_cast<float>(pieceLength);
        // The wished part ends after the piece. If the piece of the example is 10 pixels long, 5
        // are too many: end moves back to 130 and 10 pixels remain.
        if (beyond > 0) {
            end -= scale * beyond;
            length -= beyond;
        }
        // Comes last, since the cuts above count from the start of the piece and not of its
        // holder.
        from += static_cast<float>(begin);
    }
};

}  // namespace

void Graphics::Extent::ScaleSource(int32_t pixels, int32_t standard) {
    // Callers count in the standard size, if the image has one. With 256 pixels for a standard of
    // 128, a part from 10 with a length of 30 becomes one from 20 with a length of 60.
    if (standard < 1) return;
    const float scale = static_cast<float>(pixels) / static_cast<float>(standard);
    from = ToInt(scale * static_cast<float>(from));
    length = static_cast<float>(ToInt(length * scale));
}

// Of blocks, only the one in which the wished part begins is drawn.
void Graphics::DrawParts(const Ref<Image>& image, const ImageParts& parts, Extent x, Extent y) {
    std::span<const ImageParts::Part> found;
    int32_t left = 0, top = 0;  // of the wished part in its block or sprite
    if (parts.IsSprites()) {
        // left and top stay 0 here, so the pieces are placed from the corner of the sprite.
        found = parts.GetSprite(x.from, y.from, x.length, y.length);
    } else {
        const int32_t width = parts.BlockWidth(), height = parts.BlockHeight();
        // Block sizes are divisors below.
        if (width == 0 || height == 0) return;
        x.ScaleSource(width * parts.WidthNum(), image->standardWidth_);
        y.ScaleSource(height * parts.HeightNum(), image->standardHeight_);
        // Needs the scaled values from above, as blocks are counted in real pixels. At a width of
        // 64, from = 150 lies in block 2, and left is 22.
        found = parts.GetBlock(x.from / width, y.from / height);
        left = x.from % width;
        top = y.from % height;
    }

    for (const ImageParts::Part& part : found) {
        // A holder of -1 means that the pixels are in the image itself. A piece whose holder is
        // missing is skipped, and the others are still drawn.
        const Ref<Image> holder = part.Holder == -1 ? image : parts.GetImage(part);
        if (!holder) continue;
        const Piece across(x.at, x.size, x.length, left - part.X, part.SrcX, part.SrcW);
        const Piece down(y.at, y.size, y.length, top - part.Y, part.SrcY, part.SrcH);

        // Local matrices turn all pieces about the same point.
        const bool isLocal = CheckLocalMatrix();
        // The distance between the piece and the image's corner goes into a matrix, so that the
        // position handed on is the same for all pieces. The matrix is popped at the end of each
        // round.
        if (isLocal) PushMatrix(Matrix::Translate(across.start - x.at, down.start - y.at));
        const pushed::Pop popMatrix(*this, &Graphics::PopMatrix, isLocal);
        _drawBitmap(holder, isLocal ? x.at : across.start, isLocal ? y.at : down.start,
                    across.end - across.start, down.end - down.start, across.from, down.from, across.length,
                    down.length);
    }
}

// Null for an image without image_, so callers have to check; the context belongs to the caller.
std::unique_ptr<Graphics> Image::GetGraphics() {
    return image_ ? std::make_unique<Graphics>(RefTo(this)) : nullptr;
}

// ---- The clip of images

void Graphics::SetImageClip(float x, float y, float width, float height) {
    imageClip_ = {x, y, width, height};
}

void Graphics::PushImageClip() {
    imageClipStack_.push_back(imageClip_);
}

void Graphics::PushImageClip(float x, float y, float width, float height) {
    PushImageClip();
    SetImageClip(x, y, width, height);
}

void Graphics::PopImageClip() {
    TakeTop(imageClipStack_, imageClip_);
}

// A NaN in x alone decides how the rectangle is marked.
type::RectF Graphics::GetImageClip() const {
    const auto [x, y, width, height] = imageClip_;
    return type::RectF(x, y, width, height).Marked(std::isnan(x));
}

void Graphics::ClearImageClip() {
    // Zeros would not do: a clip without size makes Extent::Clip report that nothing is visible.
    imageClip_.fill(std::numeric_limits<float>::quiet_NaN());
}

// ---- Culling

void Graphics::SetCulling(float x, float y, float width, float height) {
    culling_ = {x, y, width, height};
}

void Graphics::PushCulling() {
    cullingStack_.push_back(culling_);
}

void Graphics::PushCulling(float x, float y, float width, float height) {
    PushCulling();
    SetCulling(x, y, width, height);
}

void Graphics::PopCulling() {
    TakeTop(cullingStack_, culling_);
}

void Graphics::ClearCulling() {
    culling_ = type::RectF::Null;
}

// ---- The little by which images are drawn larger

void Graphics::SetImageExpand(float expand) {
    constexpr float kInEditor = 0.2f;
    // Only the default value is replaced in the editor; any other wish is taken as it is.
    imageExpand_ = common::cfg::Config::TESKEL_EDITOR && expand == DefaultImageExpand ? kInEditor : expand;
}

void Graphics::PushImageExpand() {
    imageExpandStack_.push_back(imageExpand_);
}

void Graphics::PushImageExpand(float expand) {
    PushImageExpand();
    // Set directly, so the editor's replacement in SetImageExpand does not apply to pushed values.
    imageExpand_ = expand;
}

void Graphics::PopImageExpand() {
    TakeTop(imageExpandStack_, imageExpand_);
}

}  // namespace tarnwick::velto::teskel::ui
