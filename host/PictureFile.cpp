/*
 * Reads PNG, JPEG and GIF files into packed ARGB with the bottom row first, and writes such
 * pictures as PNG. ReadPicture() picks an entry of kPictureKinds by the file's first bytes and has
 * its layout function take the size from the raw file. Only when that gives a possible size does
 * the decoder run; its surface is checked against the layout and copied upside down. A file that
 * fails a check gives null, while WritePng() throws.
 */
#include "host/PictureFile.h"

#include <SDL_image.h>

#include <algorithm>
#include <memory>
#include <new>
#include <stdexcept>
#include <string_view>

namespace tarnwick::host {
namespace {

// ---- What a file says of itself

// Where the file's picture lies in the whole that it paints.
struct Layout {
    int64_t width = 0, height = 0;
    int64_t left = 0, top = 0;
};

// Numbers at any place of a file; what lies behind its end reads as 0.
struct Numbers {
    std::span<const uint8_t> file;

    int64_t Byte(size_t at) const { return at < file.size() ? file[at] : 0; }
    int64_t Little16(size_t at) const { return Byte(at) | Byte(at + 1) << 8; }
    int64_t Big16(size_t at) const { return Byte(at) << 8 | Byte(at + 1); }
    int64_t Big32(size_t at) const { return Big16(at) << 16 | Big16(at + 2); }
};

// The decoders make up what a file lacks, or look for it for ever. So these three follow a file's parts to
// the end of its picture, and give no size when that end is missing.

Layout LayoutOfPng(const Numbers& file) {
    constexpr int64_t kEnd = 0x49454E44;  // "IEND"
    size_t at = 8;
    // A chunk is a length, a type, the data and a checksum, so 12 bytes more than its length says:
    // the first, at 8 with 13 bytes of data, leads to 33. Each step is at least 12, so the loop
    // ends.
    while (at < file.file.size() && file.Big32(at + 4) != kEnd)
        at += 12 + static_cast<size_t>(file.Big32(at));
    if (at + 12 > file.file.size()) return {};
    return {file.Big32(16), file.Big32(20)};
}

Layout LayoutOfJpeg(const Numbers& file) {
    // C4, C8 and CC lie in the range of the frame markers but begin no frame.
    const auto isFrame = [](int64_t marker) {
        return marker >= 0xC0 && marker <= 0xCF && marker != 0xC4 && marker != 0xC8 && marker != 0xCC;
    };
    // Behind the start marker, each segment is a marker of two bytes and a length that counts
    // itself but not the marker.
    size_t at = 2;
    while (file.Byte(at) == 0xFF && !isFrame(file.Byte(at + 1)))
        at += 2 + static_cast<size_t>(file.Big16(at + 2));
    constexpr uint8_t kEnd[] = {0xFF, 0xD9};
    const auto rest = file.file.subspan(std::min(at, file.file.size()));
    if (std::search(rest.begin(), rest.end(), std::begin(kEnd), std::end(kEnd)) == rest.end()) return {};
    return {file.Big16(at + 7), file.Big16(at + 5)};
}

Layout LayoutOfGif(const Numbers& file) {
    const auto paletteBytes = [&](size_t flagsAt) {
        const int64_t flags = file.Byte(flagsAt);
        // Three bytes a colour for 2 << n colours: flags 0x87 give 6 << 7 = 768 bytes, 256
        // colours.
        return flags & 0x80 ? size_t{6} << (flags & 7) : 0;
    };
    // Each block is its length and as many bytes, up to a block of length 0. In a cut file the end
    // reads as that 0, so the result lies behind the file's size.
    const auto behindBlocks = [&](size_t at) {
        while (file.Byte(at) != 0)
            at += 1 + static_cast<size_t>(file.Byte(at));
        return at + 1;
    };
    size_t at = 13 + paletteBytes(10);
    while (file.Byte(at) == '!')
        at = behindBlocks(at + 2);
    // Only the first image is followed: 10 bytes of descriptor, its palette, one byte of code
    // size, then its blocks.
    if (file.Byte(at) != ',' || behindBlocks(at + 11 + paletteBytes(at + 9)) > file.file.size()) return {};

    const Layout layout{file.Little16(6), file.Little16(8), file.Little16(at + 1), file.Little16(at + 3)};
    const bool fits = layout.left + file.Little16(at + 5) <= layout.width &&
                      layout.top + file.Little16(at + 7) <= layout.height;
    return fits ? layout : Layout{};
}

struct Kind {
    std::string_view signature;
    Layout (*layout)(const Numbers& file);
    SDL_Surface* (*load)(SDL_RWops* stream);
};

constexpr Kind kPictureKinds[] = {
    {"\x89PNG\r\n\x1A\n", LayoutOfPng, IMG_LoadPNG_RW},
    {"\xFF\xD8", LayoutOfJpeg, IMG_LoadJPG_RW},
    {"GIF8", LayoutOfGif, IMG_LoadGIF_RW},
};

// ---- Pixels

struct Closer {
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
    void operator()(SDL_RWops* stream) const { SDL_RWclose(stream); }
};
using Surface = std::unique_ptr<SDL_Surface, Closer>;
using Stream = std::unique_ptr<SDL_RWops, Closer>;

// What the decoder makes of nearly all files: four bytes a pixel, red first.
constexpr uint32_t kUsual = SDL_PIXELFORMAT_ABGR8888;

// Swaps red and blue and keeps alpha and green: 0xFF112233 becomes 0xFF332211.
int32_t FromUsual(int32_t abgr) {
    return (abgr & static_cast<int32_t>(0xFF00FF00)) | (abgr & 0xFF) << 16 | (abgr >> 16 & 0xFF);
}

int32_t* RowOf(const SDL_Surface& surface, int32_t fromTop) {
    auto* pixels = static_cast<uint8_t*>(surface.pixels);
    return reinterpret_cast<int32_t*>(pixels + ptrdiff_t{fromTop} * surface.pitch);
}

// As packed ARGB, or in the usual format; null when the decoder refuses the file.
Surface Load(const Kind& kind, std::span<const uint8_t> file) {
    const Stream stream(SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())));
    Surface surface(stream ? kind.load(stream.get()) : nullptr);
    // A colour key lies outside the pixel values that ReadPicture() copies, so a surface with one
    // is converted even in the usual format.
    if (!surface || (surface->format->format == kUsual && !SDL_HasColorKey(surface.get()))) return surface;
    return Surface(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_ARGB8888, 0));
}

size_t Append(SDL_RWops* stream, const void* data, size_t size, size_t count) {
    Bytes& bytes = *static_cast<Bytes*>(stream->hidden.unknown.data1);
    const auto* from = static_cast<const uint8_t*>(data);
    bytes.insert(bytes.end(), from, from + size * count);
    return count;
}

}  // namespace

bool Picture::IsPossible(int64_t width, int64_t height) {
    return width >= 0 && height >= 0 && width <= kMaxSide && height <= kMaxSide &&
           width * height <= kMaxPixels;
}

std::optional<Picture> ReadPicture(std::span<const uint8_t> file) {
    const std::string_view text(reinterpret_cast<const char*>(file.data()), file.size());
    const auto* kind = std::find_if(std::begin(kPictureKinds), std::end(kPictureKinds),
                                    [text](const Kind& each) { return text.starts_with(each.signature); });
    if (kind == std::end(kPictureKinds)) return std::nullopt;

    const Layout layout = kind->layout({file});
    // Tested before the decoder runs, which would make room for whatever size the file states.
    if (layout.width == 0 || layout.height == 0 || !Picture::IsPossible(layout.width, layout.height))
        return {};
    const Surface surface = Load(*kind, file);
    // The rows are copied without a test of their own, so the surface must lie within the picture.
    if (!surface || layout.left + surface->w > layout.width || layout.top + surface->h > layout.height)
        return {};

    Picture picture{static_cast<int32_t>(layout.width), static_cast<int32_t>(layout.height), {}};
    // Zeros are transparent, and so stays the margin around a GIF's smaller image.
    picture.argb.resize(static_cast<size_t>(layout.width * layout.height));
    const bool isUsual = surface->format->format == kUsual;
    for (int32_t y = 0; y < surface->h; ++y) {
        // With a height of 10 and a top of 2, row 0 goes to 10 - 1 - 2 - 0 = 7 from the bottom.
        const int64_t fromBottom = layout.height - 1 - layout.top - y;
        const int32_t* row = RowOf(*surface, y);
        const auto to = picture.argb.begin() + fromBottom * layout.width + layout.left;
        isUsual ? std::transform(row, row + surface->w, to, FromUsual) : std::copy_n(row, surface->w, to);
    }
    return picture;
}

Bytes WritePng(const Picture& picture) {
    const Surface surface(
        SDL_CreateRGBSurfaceWithFormat(0, picture.width, picture.height, 32, SDL_PIXELFORMAT_ARGB8888));
    if (!surface) throw std::bad_alloc();
    auto row = picture.argb.begin();
    for (int32_t y = picture.height - 1; y >= 0; --y, row += picture.width)
        std::copy_n(row, picture.width, RowOf(*surface, y));

    Bytes png;
    SDL_RWops stream{};
    stream.write = Append;
    stream.hidden.unknown.data1 = &png;
    // The 0 leaves the stream open: it lies on the stack and isn't SDL's to free.
    if (IMG_SavePNG_RW(surface.get(), &stream, 0) != 0) throw std::runtime_error(IMG_GetError());
    return png;
}

}  // namespace tarnwick::host
