/*
 * Holds a picture in up to two forms, the bytes of its file and 32-bit ARGB pixels, and hands the
 * pixels to the current drawing device. As long as the file's bytes are kept, the pixels may be
 * dropped, and Pixels() decodes them again when somebody asks. Writing and resizing first go
 * through LeaveFile(), which gives the file up, so that from then on the pixels in memory are the
 * only source. Draws see such changes after Upload(). Destroy() drops both forms and the device's
 * copy.
 */
#include "host/drawing/Texture.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <string>

#include "host/Errors.h"
#include "host/drawing/Drawing.h"
#include "host/drawing/PictureFile.h"

namespace tarnwick::host {
namespace {

constexpr int32_t kOpaque = static_cast<int32_t>(0xFF000000);

// The size is checked before it is multiplied, so a refused one never reaches an allocation.
size_t PixelCount(int32_t width, int32_t height) {
    if (!Picture::IsPossible(width, height)) {
        throw std::length_error("No texture has " + std::to_string(width) + " x " + std::to_string(height) +
                                " pixels");
    }
    return static_cast<size_t>(width) * static_cast<size_t>(height);
}

// Serves in two ways: as the bits to set in each written pixel, and as the fill for new ones,
// which makes them opaque black without alpha and transparent black with it.
int32_t AlphaMask(Texture::Format format) {
    const bool alpha = format != Texture::Format::Rgb24 && format != Texture::Format::Rgb565;
    return alpha ? 0 : kOpaque;
}

// Makes all pixels opaque if the format has no alpha.
std::vector<int32_t> WithoutAlpha(std::vector<int32_t> argb, Texture::Format format) {
    const int32_t mask = AlphaMask(format);
    if (mask != 0) std::ranges::for_each(argb, [mask](int32_t& pixel) { pixel |= mask; });
    return argb;
}

// Assigning {} would empty the vector, but keep its memory.
template <class T>
void GiveBack(std::vector<T>& memory) {
    std::vector<T>().swap(memory);
}

// Each channel by itself, alpha too. A t of 0 gives exactly a.
Color Mix(const Color& a, const Color& b, float t) {
    return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
}

}  // namespace

Texture::Texture(int32_t width, int32_t height, Format format)
    : width_(width),
      height_(height),
      format_(format),
      pixels_(PixelCount(width, height), AlphaMask(format)) {}

Texture::Texture(int32_t width, int32_t height, Format format, NoPixels)
    : width_(width), height_(height), format_(format) {
    // Called only for its exception; the count isn't needed because pixels_ stays empty.
    PixelCount(width, height);
}

Texture::~Texture() = default;

bool Texture::HasAlpha() const {
    return AlphaMask(format_) == 0;
}

bool Texture::Decode(std::span<const uint8_t> file) {
    if (destroyed_ || IsTarget()) return false;
    // Nothing is changed before the picture is known to be readable, so a failure leaves the old
    // one whole.
    std::optional<Picture> picture = PeekIntoPicture(file);
    if (!picture) return false;
    width_ = picture->width;
    height_ = picture->height;
    pixels_ = WithoutAlpha(std::move(picture->argb), format_);
    file_.assign(file.begin(), file.end());
    // An existing copy still shows the old picture. Without a copy the device takes the new one
    // from FilePixels() when it draws.
    if (deviceCopy) Upload();
    return true;
}

// The span points into pixels_, so it ends with the next change or ForgetPixels().
std::span<const int32_t> Texture::FilePixels() const {
    if (file_.empty()) return {};
    return Pixels();
}

void Texture::ForgetPixels() {
    // Without a file these pixels are the only ones, and must stay.
    if (!file_.empty()) GiveBack(pixels_);
}

const std::vector<int32_t>& Texture::Pixels() const {
    if (!pixels_.empty() || file_.empty()) return pixels_;
    if (std::optional<Picture> picture = ReadPicture(file_)) {
        pixels_ = WithoutAlpha(std::move(picture->argb), format_);
    } else {
        Errors::Note("a picture", "its file is damaged");
        // A blank picture of the known size keeps CheckBlock() content, and as pixels_ is no
        // longer empty, the damaged file isn't decoded anew at each read.
        pixels_.assign(PixelCount(width_, height_), AlphaMask(format_));
    }
    return pixels_;
}

std::vector<int32_t>& Texture::ChangePixels() {
    LeaveFile();
    return pixels_;
}

// Called before the pixels change. Draws still show the file's picture until the next Upload(), so a device
// that has no copy of it yet gets one.
void Texture::LeaveFile() {
    if (!file_.empty() && !deviceCopy) Upload();
    // Must come before the file goes, as forgotten pixels can be decoded only from it.
    Pixels();
    GiveBack(file_);
}

Bytes Texture::EncodePng() const {
    return WritePng({width_, height_, ReadBlock(0, 0, width_, height_)});
}

void Texture::Resize(int32_t width, int32_t height) {
    if (destroyed_ || IsTarget()) return;
    // Comes while width_ and height_ still describe the old picture, which may be uploaded here.
    LeaveFile();
    // PixelCount() may throw, so the new size is stored only afterwards and always matches the
    // pixels.
    pixels_.assign(PixelCount(width, height), AlphaMask(format_));
    width_ = width;
    height_ = height;
}

std::vector<int32_t> Texture::ReadBlock(int32_t x, int32_t y, int32_t width, int32_t height) const {
    CheckBlock(x, y, width, height);
    std::vector<int32_t> argb;
    argb.reserve(static_cast<size_t>(width) * static_cast<size_t>(height));
    for (int32_t row = 0; row < height; ++row) {
        // In a texture 4 wide, a block at x 1, y 2 starts at 2 * 4 + 1 = 9, and its next row at
        // 13.
        const auto start = Pixels().begin() + Index(x, y + row);
        argb.insert(argb.end(), start, start + width);
    }
    return argb;
}

void Texture::WriteBlock(int32_t x, int32_t y, int32_t width, int32_t height, std::span<const int32_t> argb) {
    CheckBlock(x, y, width, height);
    if (argb.size() < static_cast<size_t>(width) * static_cast<size_t>(height)) {
        throw std::out_of_range("Too few pixels for the block");
    }
    // Comes after both checks, so that a refused block doesn't cost the texture its file.
    std::vector<int32_t>& pixels = ChangePixels();
    auto from = argb.begin();
    for (int32_t row = 0; row < height; ++row, from += width) {
        std::transform(from, from + width, pixels.begin() + Index(x, y + row),
                       [mask = AlphaMask(format_)](int32_t pixel) { return pixel | mask; });
    }
}

Color Texture::Pixel(int32_t x, int32_t y) const {
    CheckBlock(x, y, 1, 1);
    return FromArgb(Pixels()[static_cast<size_t>(Index(x, y))]);
}

void Texture::SetPixel(int32_t x, int32_t y, const Color& color) {
    CheckBlock(x, y, 1, 1);
    ChangePixels()[static_cast<size_t>(Index(x, y))] = ToArgb(color) | AlphaMask(format_);
}

Color Texture::Sample(float u, float v) const {
    // Refuses a texture without pixels, so the sizes below are at least 1.
    CheckBlock(0, 0, 1, 1);
    // Brings a column or row into the picture. With 4 columns, -1 becomes 3 under Repeat and 0
    // under Clamp; 4 becomes 0 or 3. A NaN ends as 0, because fmax() prefers the number.
    const auto wrapped = [this](float at, int32_t count) {
        const float size = static_cast<float>(count);
        if (wrap_ == Wrap::Repeat) at -= std::floor(at / size) * size;
        return static_cast<int32_t>(std::fmin(std::fmax(at, 0.0f), size - 1));
    };
    const float x = u * static_cast<float>(width_), y = v * static_cast<float>(height_);
    // With a width of 4, a u of 0.375 gives x = 1.5: columns 1 and 2, half of each.
    const float left = std::floor(x), bottom = std::floor(y);
    const auto row = [&](float at) {
        const int32_t pixelY = wrapped(at, height_);
        return Mix(Pixel(wrapped(left, width_), pixelY), Pixel(wrapped(left + 1, width_), pixelY), x - left);
    };
    return Mix(row(bottom), row(bottom + 1), y - bottom);
}

void Texture::Upload() {
    if (Pixels().empty()) return;
    // Without a file ForgetPixels() does nothing, so the vector can be passed without a copy.
    if (file_.empty()) return Drawing::Current().Upload(*this, pixels_);
    // A copy, because the device may first have to draw the file's picture where that was put off, and then
    // drops the pixels (ForgetPixels).
    const std::vector<int32_t> pixels = pixels_;
    Drawing::Current().Upload(*this, pixels);
}

void Texture::Destroy() {
    // The device is told while copy, pixels and file still exist. Once copy and file are gone, a
    // repeated call passes it by, except for a target.
    if (deviceCopy || !file_.empty() || IsTarget()) Drawing::Current().BeforeDestroy(*this);
    destroyed_ = true;
    deviceCopy.reset();
    GiveBack(pixels_);
    GiveBack(file_);
}

ptrdiff_t Texture::Index(int32_t x, int32_t y) const {
    // Widened before the multiplication, so that the product isn't computed in 32 bits.
    return ptrdiff_t{y} * width_ + x;
}

// The limits are subtracted, since x + width could overflow: at x 6 in a width of 8, up to 2
// columns fit. The count of pixels fails for destroyed textures and for targets, which have none
// in memory.
void Texture::CheckBlock(int32_t x, int32_t y, int32_t width, int32_t height) const {
    const bool inside =
        x >= 0 && y >= 0 && width >= 0 && height >= 0 && width <= width_ - x && height <= height_ - y;
    const bool hasPixels = Pixels().size() == static_cast<size_t>(width_) * static_cast<size_t>(height_);
    if (!inside || !hasPixels) throw std::out_of_range("A block of pixels outside the texture");
}

RenderTarget::RenderTarget(int32_t width, int32_t height, Format format, Filter filter)
    : Texture(width, height, format, NoPixels{}) {
    SetFilter(filter);
}

}  // namespace tarnwick::host
