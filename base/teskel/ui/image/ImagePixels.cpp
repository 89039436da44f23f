// Reading and writing the pixels of images. Textures keep packed ARGB with the lowest row first.
#include <algorithm>
#include <thread>

#include "base/Number.h"
#include "base/java/lang/JThread.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/image/Image.h"

namespace tarnwick::velto::teskel::ui {
namespace {

// The alpha bits alone; used both to set them and, inverted, to clear them.
constexpr int32_t kOpaque = static_cast<int32_t>(0xFF000000);

int32_t Same(int32_t argb) {
    return argb;
}
int32_t Solid(int32_t argb) {
    return argb | kOpaque;
}

// The rows of a block come in the other order.
template <class T, class Convert>
Array<T> FromNative(std::span<const int32_t> native, int32_t w, int32_t h, Array<T> pixels, int32_t off,
                    Convert convert) {
    // Without a texture there are no pixels, and the caller's array comes back as it was, even if
    // null.
    if (native.empty()) return pixels;
    // A new array also has room for the offset, so the pixels start at off in either case.
    if (pixels.IsNull()) pixels = Array<T>(off + w * h);
    for (int32_t row = 0; row < h; row++) {
        // Of three rows, the first one wanted is the last one stored: h - 1 - row is 2, 1, 0.
        const auto from = native.subspan(static_cast<size_t>((h - 1 - row) * w), static_cast<size_t>(w));
        std::transform(from.begin(), from.end(), pixels.Span(off + row * w, w).begin(), convert);
    }
    return pixels;
}

// The reverse of FromNative: the same turning of rows, from the caller's array into a block with
// its lowest row first.
template <class T, class Convert>
std::vector<int32_t> ToNative(const Array<T>& pixels, int32_t off, int32_t w, int32_t h, Convert convert) {
    std::vector<int32_t> native(pixels.Span(off, w * h).size());
    for (int32_t row = 0; row < h; row++) {
        const auto from = pixels.Span(off + row * w, w);
        // The top row, row 0, goes to the end of the block.
        std::transform(from.begin(), from.end(), native.begin() + (h - 1 - row) * w, convert);
    }
    return native;
}

}  // namespace

// ---- Single pixels

host::Color Image::GetPixel(int32_t x, int32_t y) const {
    // Image and texture may differ in origin, so the place found is added to the coordinates. y
    // counts from the top and the texture from the bottom: in a texture 64 high, without an
    // offset, y = 0 is row 63. Where there is no texture the pixel is white.
    const Place at = FindPixels();
    if (!at.texture) return host::kWhite;
    return at.texture->Pixel(x + at.x, at.texture->Height() - 1 - (y + at.y));
}

host::Color Image::GetPixelBilinear(float fx, float fy) const {
    const Place at = FindPixels();
    if (!at.texture) return host::kWhite;
    const float width = static_cast<float>(at.texture->Width());
    const float height = static_cast<float>(at.texture->Height());
    // Sampling takes fractions of the whole texture, so in one 64 wide fx = 16 becomes 0.25. The
    // height is turned over as in GetPixel, before the division.
    return at.texture->Sample((fx + static_cast<float>(at.x)) / width,
                              (height - 1 - (fy + static_cast<float>(at.y))) / height);
}

// The stored alpha is overwritten with 255; the ARGB variants keep it.
int32_t Image::GetRGBPixel(int32_t x, int32_t y) const {
    return Solid(GetARGBPixel(x, y));
}
int32_t Image::GetARGBPixel(int32_t x, int32_t y) const {
    return host::ToArgb(GetPixel(x, y));
}
int32_t Image::GetRGBPixelBilinear(float fx, float fy) const {
    return Solid(GetARGBPixelBilinear(fx, fy));
}
int32_t Image::GetARGBPixelBilinear(float fx, float fy) const {
    return host::ToArgb(GetPixelBilinear(fx, fy));
}

void Image::SetPixel(int32_t x, int32_t y, const host::Color& color) {
    SetARGBPixel(x, y, host::ToArgb(color));
}
void Image::SetRGBPixel(int32_t x, int32_t y, int32_t rgb) {
    SetARGBPixel(x, y, Solid(rgb));
}
void Image::SetARGBPixel(int32_t x, int32_t y, int32_t argb) {
    // A single pixel is a block of one, and Clear uploads the texture each time. To change many
    // pixels, SetARGBPixels writes them together and uploads once.
    Clear(x, y, 1, 1, argb);
}

// ---- Blocks

std::vector<int32_t> Image::GetNativePixels(int32_t x, int32_t y, int32_t w, int32_t h) const {
    // Runs on the UI thread and hands the block back to the caller. Its rows stay in the texture's
    // order; FromNative turns them where a caller wants the top row first.
    return IApplication::RunOnUiThread([&] {
        const Place at = FindPixels();
        if (!at.texture) return std::vector<int32_t>();
        // The block's lowest row is where reading starts: with height 64, y = 10 and h = 4 it is
        // 64 - 4 - 10 = 50, and the rows 50 to 53 are read.
        return at.texture->ReadBlock(x + at.x, at.texture->Height() - h - (y + at.y), w, h);
    });
}

// Expects w * h values with the lowest row first. It writes without uploading, so Apply has to
// follow; this lets a caller write several blocks and upload once.
void Image::SetNativePixels(int32_t x, int32_t y, int32_t w, int32_t h, std::span<const int32_t> argb) {
    IApplication::RunOnUiThread([&] {
        const std::shared_ptr<host::Texture> texture = GetTexture2D();
        if (texture) texture->WriteBlock(x, texture->Height() - h - y, w, h, argb);
    });
}

// Does nothing for an image without a texture.
void Image::Apply() {
    IApplication::RunOnUiThread([this] {
        if (image_) GetTexture2D()->Upload();
    });
}

Array<host::Color> Image::GetPixels(int32_t x, int32_t y, int32_t w, int32_t h,
                                    const Array<host::Color>& pixels, int32_t off) const {
    // A null array makes FromNative create one. The result has to be taken from the return value,
    // as the parameter itself isn't changed.
    return FromNative(GetNativePixels(x, y, w, h), w, h, pixels, off, host::FromArgb);
}
Array<int32_t> Image::GetARGBPixels(int32_t x, int32_t y, int32_t w, int32_t h, const Array<int32_t>& pixels,
                                    int32_t off) const {
    return FromNative(GetNativePixels(x, y, w, h), w, h, pixels, off, Same);
}
Array<int32_t> Image::GetRGBPixels(int32_t x, int32_t y, int32_t w, int32_t h, const Array<int32_t>& pixels,
                                   int32_t off) const {
    return FromNative(GetNativePixels(x, y, w, h), w, h, pixels, off, Solid);
}

void Image::SetPixels(int32_t x, int32_t y, int32_t w, int32_t h, const Array<host::Color>& pixels,
                      int32_t off) {
    // Converts and turns the rows first, then writes, then uploads. The other two block setters
    // differ in the conversion alone.
    SetNativePixels(x, y, w, h, ToNative(pixels, off, w, h, host::ToArgb));
    Apply();
}
void Image::SetARGBPixels(int32_t x, int32_t y, int32_t w, int32_t h, const Array<int32_t>& pixels,
                          int32_t off) {
    SetNativePixels(x, y, w, h, ToNative(pixels, off, w, h, Same));
    Apply();
}
void Image::SetRGBPixels(int32_t x, int32_t y, int32_t w, int32_t h, const Array<int32_t>& pixels,
                         int32_t off) {
    SetNativePixels(x, y, w, h, ToNative(pixels, off, w, h, Solid));
    Apply();
}

void Image::Clear(int32_t x, int32_t y, int32_t w, int32_t h, int32_t argb) {
    // Tested before the block is built, so an image without a texture costs no memory.
    if (!image_) return;
    // Each pixel has the same colour, so there are no rows to turn. The sides are widened before
    // they are multiplied, so a large area doesn't overflow 32 bits.
    SetNativePixels(x, y, w, h, std::vector<int32_t>(static_cast<size_t>(w) * static_cast<size_t>(h), argb));
    Apply();
}

void Image::EraseColor(int32_t r, int32_t g, int32_t b, int32_t a) {
    // Channels run from 0 to 255 and colours from 0 to 1: 51 becomes 0.2.
    const auto part = [](int32_t channel) { return static_cast<float>(channel) / 255; };
    Clear(host::ToArgb({part(r), part(g), part(b), part(a)}));
}

// ---- What the pixels are like

int32_t Image::FindAlphaType() const {
    constexpr int32_t kLowestVisible = 3;  // of 255
    constexpr int32_t kRows = 120;
    // Render targets are taken as opaque without reading them. This answer isn't kept in
    // alphaType_, unlike the one counted below.
    if (!image_ || image_->IsTarget()) return ALPHATYPE_OPAQUE;
    size_t invisible = 0, solid = 0, all = 0;
    for (int32_t y = 0; y < height_; y += kRows) {  // never all of a large picture at once
        for (const int32_t pixel : GetNativePixels(0, y, width_, std::min(kRows, height_ - y))) {
            // The shift carries the sign along, so the mask is needed: 0xFF000000 would give -1
            // instead of 255.
            const int32_t alpha = pixel >> 24 & 255;
            // Alpha from 0 to 2 counts as invisible, so faint remains in the background don't make
            // a picture translucent.
            invisible += alpha < kLowestVisible;
            solid += alpha == 255;
            all++;
        }
    }
    // True as soon as one pixel has an alpha from 3 to 254. Of 10 pixels, 4 invisible and 5 solid
    // leave one over, and as there are solid ones the type is ALPHATYPE_OPATRANS.
    const bool isTranslucent = invisible + solid < all;
    if (isTranslucent) {
        alphaType_ = solid == 0 ? ALPHATYPE_TRANSPARENT : ALPHATYPE_OPATRANS;
    } else {
        // Each pixel is either solid or invisible here. A picture without pixels ends up as
        // opaque.
        alphaType_ = invisible == 0 ? ALPHATYPE_OPAQUE : ALPHATYPE_ALPHATEST;
    }
    return alphaType_;
}

void Image::SetTransparentEnabled(bool enabled) {
    const std::shared_ptr<host::Texture> old = GetTexture2D();
    if (!old) return;
    // Read before the texture is exchanged, since ReplaceTexture destroys the old one.
    const Array<int32_t> pixels = GetARGBPixels(0, 0, width_, height_);
    // The texture is exchanged only where its format has alpha and shouldn't, or the other way
    // round.
    if (IsAlphaFormat(static_cast<Format>(old->PixelFormat())) != enabled)
        ReplaceTexture(width_, height_, enabled ? Format::ARGB32 : Format::RGB24);
    if (enabled) {
        // Colours are compared with alpha set on both sides, so alpha doesn't matter: with a
        // transparent colour of 0x00FF00FF, the pixel 0xFFFF00FF matches and becomes 0x00FF00FF.
        // Red, green and blue stay as they were.
        for (int32_t& pixel : pixels)
            if (Solid(pixel) == Solid(transparentColor_)) pixel &= ~kOpaque;
        // An opaque picture may now have holes. A type that already stands for transparency is
        // kept.
        if (alphaType_ == ALPHATYPE_OPAQUE) alphaType_ = ALPHATYPE_ALPHATEST;
    } else {
        alphaType_ = ALPHATYPE_OPAQUE;
    }
    // Needed even if no pixel changed, because a new texture starts without the picture.
    SetARGBPixels(0, 0, width_, height_, pixels);
}

void Image::SetFilterMode(Filter filter) {
    if (image_) image_->SetFilter(static_cast<host::Texture::Filter>(filter));
}

void Image::SetWrapMode(bool repeat) {
    if (image_) image_->SetWrap(repeat ? host::Texture::Wrap::Repeat : host::Texture::Wrap::Clamp);
}

// ---- Other sizes

void Image::ReplaceTexture(int32_t w, int32_t h, Format format) {
    IApplication::RunOnUiThread([&] {
        // Needs an image that has a texture. This reference keeps the old one alive past
        // SetTexture, so that it can be destroyed after the new one has taken its place. The
        // pixels aren't carried over; the caller has to write them.
        const std::shared_ptr<host::Texture> old = image_;
        const auto texture =
            std::make_shared<host::Texture>(w, h, static_cast<host::Texture::Format>(format));
        texture->SetFilter(old->Filtering());
        SetTexture(texture);
        old->Destroy();
    });
}

void Image::OwnPixels(int32_t w, int32_t h, std::span<const int32_t> native) {
    // The texture comes first, since the filter and the pixels are applied to the one the image
    // holds at that time. native has its lowest row first.
    SetTexture(std::make_shared<host::Texture>(w, h));
    SetFilterMode(Filter::Point);
    WatchExpiration();
    SetNativePixels(0, 0, w, h, native);
    Apply();
}

void Image::Resize(int32_t percent) {
    const auto part = [percent](int32_t side) {
        // Multiplies before dividing, in floating point: 50 percent of 64 is 3200 / 100 = 32.
        return ToInt(static_cast<float>(side) * static_cast<float>(percent) / 100);
    };
    Resize(part(width_), part(height_));
}

void Image::Resize(int32_t w, int32_t h, int32_t srcX, int32_t srcY, int32_t srcW, int32_t srcH) {
    // The exchange of the texture below is for an image with a texture of its own, so one in an
    // atlas is refused.
    if (atlasRegion_) throw InvalidOperationException(u"アトラス化されています");
    IApplication::RunOnUiThread([&] {
        const std::shared_ptr<host::Texture> old = GetTexture2D();
        if (!old) return;
        const auto width = static_cast<float>(old->Width()), height = static_cast<float>(old->Height());
        // The samples are collected in full before ReplaceTexture, which destroys the texture they
        // come from.
        std::vector<int32_t> argb;
        for (int32_t row = 0; row < h; row++) {
            // Row 0 is the lowest, as SetNativePixels expects. Taking 100 source rows down to 50
            // in a texture 100 high, row 0 gives (100 - 100) / 100 = 0 and row 1 gives (100 - 98)
            // / 100 = 0.02.
            const float v = (height - static_cast<float>(srcY + Div(srcH * (h - row), h))) / height;
            for (int32_t column = 0; column < w; column++) {
                const float u = static_cast<float>(srcX + Div(column * srcW, w)) / width;
                argb.push_back(host::ToArgb(old->Sample(u, v)));
            }
        }
        ReplaceTexture(w, h, static_cast<Format>(old->PixelFormat()));
        SetNativePixels(0, 0, w, h, argb);
        Apply();
    });
}

namespace {

host::Color ColorLerpUnclamped(const host::Color& c1, const host::Color& c2, float t) {
    // 0 gives a and 1 gives b; a t outside of that range would go beyond them.
    const auto mix = [t](float a, float b) { return a + (b - a) * t; };
    return {mix(c1.r, c2.r), mix(c1.g, c2.g), mix(c1.b, c2.b), mix(c1.a, c2.a)};
}

// The source pixels with the distance between two target pixels, measured in the source. Its
// methods only read, so the threads of Resize can share one object.
struct Scaler {
    std::vector<int32_t> source;
    int32_t sourceW, sourceH;
    float stepX, stepY;

    int32_t At(int32_t x, int32_t y) const { return source[static_cast<size_t>(y * sourceW + x)]; }
    // Takes the pixel at the scaled position: from 8 wide to 4 the step is 2, and x = 3 reads
    // column 6.
    int32_t Point(int32_t x, int32_t y) const {
        return At(ToInt(stepX * static_cast<float>(x)), ToInt(stepY * static_cast<float>(y)));
    }
    // Mixes the four pixels around the position, first along two rows, then between them. From 5
    // wide to 8 the step is 4 / 8 = 0.5, so x = 3 lies at 1.5, halfway between columns 1 and 2.
    int32_t Bilinear(int32_t x, int32_t y) const {
        const float atX = stepX * static_cast<float>(x), atY = stepY * static_cast<float>(y);
        const int32_t left = ToInt(atX), low = ToInt(atY);
        // Keeps the neighbour inside the source. A source one pixel wide has a step of 0, and its
        // right neighbour is the pixel itself.
        const int32_t right = std::min(left + 1, sourceW - 1), high = std::min(low + 1, sourceH - 1);
        const auto row = [&](int32_t at) {
            return ColorLerpUnclamped(host::FromArgb(At(left, at)), host::FromArgb(At(right, at)),
                                      atX - static_cast<float>(left));
        };
        return host::ToArgb(ColorLerpUnclamped(row(low), row(high), atY - static_cast<float>(low)));
    }
};

}  // namespace

void Image::Resize(host::Texture& texture, int32_t w, int32_t h, Filter filter) {
    const int32_t sourceW = texture.Width(), sourceH = texture.Height();
    const bool isPoint = filter == Filter::Point;
    // For bilinear scaling the last source pixel is left out of the distance, since each position
    // also needs the neighbour after it.
    const auto step = [isPoint](int32_t from, int32_t to) {
        return static_cast<float>(isPoint ? from : from - 1) / static_cast<float>(to);
    };
    // Copies the pixels out first, since the texture itself is resized at the end. Reading and
    // writing both go from the lowest row up, so no rows are turned.
    const Scaler scaler{texture.ReadBlock(0, 0, sourceW, sourceH), sourceW, sourceH, step(sourceW, w),
                        step(sourceH, h)};
    std::vector<int32_t> target(static_cast<size_t>(w) * static_cast<size_t>(h));
    const auto fill = [&](int32_t from, int32_t to) {
        // Each call starts at its own first row and writes no other rows than its own, so the
        // threads need no lock.
        size_t at = static_cast<size_t>(from) * static_cast<size_t>(w);
        for (int32_t y = from; y < to; y++)
            for (int32_t x = 0; x < w; x++)
                target[at++] = isPoint ? scaler.Point(x, y) : scaler.Bilinear(x, y);
    };

    // The rows are shared out among the processors; the last part is done here.
    const int32_t parts =
        std::clamp(static_cast<int32_t>(std::thread::hardware_concurrency()), 1, std::max(h, 1));
    // hardware_concurrency may answer 0, which counts as one part, and there are no more parts
    // than rows. Ten rows in four parts make 2 each; the last part starts at 6 and takes the
    // remaining 4.
    const int32_t rows = h / parts;
    std::vector<java::lang::JThread> workers;
    // The first row is copied into each worker, as i moves on, while fill is shared by reference.
    for (int32_t i = 0; i < parts - 1; i++)
        workers.emplace_back([&fill, from = i * rows, rows] { fill(from, from + rows); }).Start();
    fill((parts - 1) * rows, h);
    // The workers use locals of this method, and target must be full before it is written, so each
    // one is awaited here.
    for (java::lang::JThread& worker : workers)
        worker.Join();

    // The texture needs its new size before a block of that size is written to it.
    texture.Resize(w, h);
    texture.WriteBlock(0, 0, w, h, target);
    texture.Upload();
}

}  // namespace tarnwick::velto::teskel::ui
