#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "host/drawing/Values.h"
#include "host/files/Files.h"

namespace tarnwick::host {

// A picture that can be drawn. Its pixels live in memory, where the game reads and writes them; what is drawn
// is a copy made by Upload(). A picture from a file costs no pixels until somebody reads or draws it, which
// hardly happens to most. Rows run from the bottom up, y counts from the bottom. UI thread only.
class Texture {
public:
    enum class Format { Argb4444 = 2, Rgb24 = 3, Argb32 = 5, Rgb565 = 7 };
    enum class Filter { Point, Bilinear, Trilinear };
    enum class Wrap { Clamp, Repeat };

    // A size that no device can draw is a std::length_error, here and in Resize().
    Texture(int32_t width, int32_t height, Format format = Format::Argb32);
    virtual ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    int32_t Width() const { return width_; }
    int32_t Height() const { return height_; }
    Format PixelFormat() const { return format_; }
    bool HasAlpha() const;  // else every pixel is opaque
    virtual bool IsTarget() const { return false; }

    // Takes size and pixels of a PNG, JPEG or GIF (its first picture); no Upload() is needed. False and no
    // change when the bytes are no such picture.
    bool Decode(std::span<const uint8_t> file);
    Bytes EncodePng() const;

    // The pixels are undefined until they are written.
    void Resize(int32_t width, int32_t height);

    // Blocks of packed ARGB, row after row from the bottom. A format without alpha reads as opaque. A block
    // that leaves the texture is a std::out_of_range.
    std::vector<int32_t> ReadBlock(int32_t x, int32_t y, int32_t width, int32_t height) const;
    void WriteBlock(int32_t x, int32_t y, int32_t width, int32_t height, std::span<const int32_t> argb);
    Color Pixel(int32_t x, int32_t y) const;
    void SetPixel(int32_t x, int32_t y, const Color& color);
    // Mixed from four pixels; exactly one of them where u is x / Width() and v is y / Height().
    Color Sample(float u, float v) const;

    // Makes what was written visible to the draws that follow.
    void Upload();
    Filter Filtering() const { return filter_; }
    void SetFilter(Filter filter) { filter_ = filter; }
    Wrap Wrapping() const { return wrap_; }
    void SetWrap(Wrap wrap) { wrap_ = wrap; }

    // Gives the memory back at once, though others still hold the texture: drawing it then draws nothing.
    // Harmless when repeated.
    void Destroy();
    bool IsDestroyed() const { return destroyed_; }

    // What a drawing device keeps for this texture. Only devices touch it, and what follows.
    class DeviceCopy {
    public:
        virtual ~DeviceCopy() = default;
    };
    std::unique_ptr<DeviceCopy> deviceCopy;

    // What a device without a copy draws: the picture of the file. Empty if there is none, or changes wait
    // for their Upload(). Once copied they can be forgotten; who reads or changes them later brings them
    // back.
    std::span<const int32_t> FilePixels() const;
    void ForgetPixels();

protected:
    struct NoPixels {};
    Texture(int32_t width, int32_t height, Format format, NoPixels);

private:
    const std::vector<int32_t>& Pixels() const;
    std::vector<int32_t>& ChangePixels();
    void LeaveFile();
    ptrdiff_t Index(int32_t x, int32_t y) const;
    void CheckBlock(int32_t x, int32_t y, int32_t width, int32_t height) const;

    int32_t width_;
    int32_t height_;
    const Format format_;  // what the game asked for; memory always holds 32 bits a pixel
    Filter filter_ = Filter::Bilinear;
    Wrap wrap_ = Wrap::Clamp;
    bool destroyed_ = false;
    mutable std::vector<int32_t> pixels_;
    Bytes file_;  // that has the same pixels; empty when none does
};

// A texture that cameras render into. It has depth and stencil too, and no pixels in memory: the drawing
// device reads them back (Drawing::ReadTarget).
class RenderTarget : public Texture {
public:
    RenderTarget(int32_t width, int32_t height, Format format = Format::Argb32,
                 Filter filter = Filter::Point);
    bool IsTarget() const override { return true; }
};

}  // namespace tarnwick::host
