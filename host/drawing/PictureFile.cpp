#include "host/drawing/PictureFile.h"

#include <SDL_image.h>
#include <png.h>
#include <zlib.h>

#include <algorithm>
#include <array>
#include <bit>
#include <memory>
#include <stdexcept>
#include <string_view>
#include <unordered_map>

namespace tarnwick::host {
namespace {

// ---- What a file says of itself

// The size of the picture, and where the pixels in the file lie in it: the first picture of a GIF may cover
// only a part of the whole.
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

constexpr int64_t kEndOfPng = 0x49454E44;  // "IEND"

Layout LayoutOfPng(const Numbers& file) {
    size_t at = 8;
    while (at < file.file.size() && file.Big32(at + 4) != kEndOfPng)
        at += 12 + static_cast<size_t>(file.Big32(at));
    if (at + 12 > file.file.size()) return {};
    return {file.Big32(16), file.Big32(20)};
}

Layout LayoutOfJpeg(const Numbers& file) {
    const auto isFrame = [](int64_t marker) {
        return marker >= 0xC0 && marker <= 0xCF && marker != 0xC4 && marker != 0xC8 && marker != 0xCC;
    };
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
        return flags & 0x80 ? size_t{6} << (flags & 7) : 0;
    };
    const auto behindBlocks = [&](size_t at) {
        while (file.Byte(at) != 0)
            at += 1 + static_cast<size_t>(file.Byte(at));
        return at + 1;
    };
    size_t at = 13 + paletteBytes(10);
    while (file.Byte(at) == '!')
        at = behindBlocks(at + 2);
    if (file.Byte(at) != ',' || behindBlocks(at + 11 + paletteBytes(at + 9)) > file.file.size()) return {};

    const Layout layout{file.Little16(6), file.Little16(8), file.Little16(at + 1), file.Little16(at + 3)};
    const bool fits = layout.left + file.Little16(at + 5) <= layout.width &&
                      layout.top + file.Little16(at + 7) <= layout.height;
    return fits ? layout : Layout{};
}

// ---- Photos and animations

struct Closer {
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
    void operator()(SDL_RWops* stream) const { SDL_RWclose(stream); }
};
using Surface = std::unique_ptr<SDL_Surface, Closer>;
using Stream = std::unique_ptr<SDL_RWops, Closer>;

int32_t* RowOf(const SDL_Surface& surface, int32_t fromTop) {
    auto* pixels = static_cast<uint8_t*>(surface.pixels);
    return reinterpret_cast<int32_t*>(pixels + ptrdiff_t{fromTop} * surface.pitch);
}

template <SDL_Surface* (*load)(SDL_RWops* stream)>
bool ReadSurface(std::span<const uint8_t> file, const Layout& layout, Picture& picture) {
    const Stream stream(SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())));
    Surface surface(stream ? load(stream.get()) : nullptr);
    if (surface) surface.reset(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_ARGB8888, 0));
    if (!surface || layout.left + surface->w > layout.width || layout.top + surface->h > layout.height)
        return false;
    for (int32_t y = 0; y < surface->h; ++y) {
        const int64_t fromBottom = layout.height - 1 - layout.top - y;
        std::copy_n(RowOf(*surface, y), surface->w,
                    picture.argb.begin() + fromBottom * layout.width + layout.left);
    }
    return true;
}

// ---- PNG, which nearly all pictures are: straight to and from our own pixels

constexpr uint32_t kArgb = std::endian::native == std::endian::little ? PNG_FORMAT_BGRA : PNG_FORMAT_ARGB;

bool ReadPng(std::span<const uint8_t> file, const Layout&, Picture& picture) {
    png_image png{.version = PNG_IMAGE_VERSION};
    if (!png_image_begin_read_from_memory(&png, file.data(), file.size())) return false;
    png.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;  // or finer colours would count as linear, and come out too light
    const bool hasPalette = png.format & PNG_FORMAT_FLAG_COLORMAP;
    png.format = kArgb;
    if (!hasPalette)
        return png_image_finish_read(&png, nullptr, picture.argb.data(), -4 * picture.width, nullptr) != 0;

    // The colours of a palette are looked up here, because the library takes far longer for that.
    png.format |= PNG_FORMAT_FLAG_COLORMAP;
    std::array<int32_t, 256> colors{};
    std::vector<uint8_t> places(picture.argb.size());
    if (!png_image_finish_read(&png, nullptr, places.data(), -picture.width, colors.data())) return false;
    std::ranges::transform(places, picture.argb.begin(), [&](uint8_t place) { return colors[place]; });
    return true;
}

// Whether the sums of all necessary parts are right, and the header makes sense.
bool IsWholePng(std::span<const uint8_t> file) {
    const Numbers numbers{file};
    for (size_t at = 8;;) {
        const size_t length = static_cast<size_t>(numbers.Big32(at)), sumAt = at + 8 + length;
        const bool isNecessary = (numbers.Byte(at + 4) & 0x20) == 0;
        if (sumAt + 4 > file.size()) return false;
        if (isNecessary && crc32_z(0, &file[at + 4], length + 4) != static_cast<uLong>(numbers.Big32(sumAt)))
            return false;
        if (numbers.Big32(at + 4) == kEndOfPng) break;
        at = sumAt + 4;
    }
    png_image png{.version = PNG_IMAGE_VERSION};
    const bool isPicture = png_image_begin_read_from_memory(&png, file.data(), file.size()) != 0;
    png_image_free(&png);
    return isPicture;
}

// Drawn pictures have few colours. With a list of colours, the file is smaller and is read much faster.
struct FewColors {
    std::vector<int32_t> colors;
    std::vector<uint8_t> pixels;  // as places among the colours

    static std::optional<FewColors> Of(const Picture& picture) {
        constexpr size_t kMost = 256;
        FewColors few;
        std::unordered_map<int32_t, uint8_t> places;
        few.pixels.reserve(picture.argb.size());
        for (const int32_t color : picture.argb) {
            const auto [found, isNew] = places.try_emplace(color, static_cast<uint8_t>(few.colors.size()));
            if (isNew) few.colors.push_back(color);
            if (few.colors.size() > kMost) return std::nullopt;
            few.pixels.push_back(found->second);
        }
        return few;
    }
};

// ---- Any file

struct Kind {
    std::string_view signature;
    Layout (*layout)(const Numbers& file);
    bool (*read)(std::span<const uint8_t> file, const Layout& layout, Picture& picture);
    bool (*isWhole)(std::span<const uint8_t> file);  // null where only reading tells
};

constexpr Kind kPictureKinds[] = {
    {"\x89PNG\r\n\x1A\n", LayoutOfPng, ReadPng, IsWholePng},
    {"\xFF\xD8", LayoutOfJpeg, ReadSurface<IMG_LoadJPG_RW>, nullptr},
    {"GIF8", LayoutOfGif, ReadSurface<IMG_LoadGIF_RW>, nullptr},
};

std::optional<Picture> Read(std::span<const uint8_t> file, bool onlyPeek) {
    const std::string_view text(reinterpret_cast<const char*>(file.data()), file.size());
    const auto* kind = std::find_if(std::begin(kPictureKinds), std::end(kPictureKinds),
                                    [text](const Kind& each) { return text.starts_with(each.signature); });
    if (kind == std::end(kPictureKinds)) return std::nullopt;

    const Layout layout = kind->layout({file});
    if (layout.width == 0 || layout.height == 0 || !Picture::IsPossible(layout.width, layout.height))
        return std::nullopt;
    Picture picture{static_cast<int32_t>(layout.width), static_cast<int32_t>(layout.height), {}};
    if (onlyPeek && kind->isWhole) return kind->isWhole(file) ? std::optional(picture) : std::nullopt;
    picture.argb.resize(static_cast<size_t>(layout.width * layout.height));
    return kind->read(file, layout, picture) ? std::optional(std::move(picture)) : std::nullopt;
}

}  // namespace

bool Picture::IsPossible(int64_t width, int64_t height) {
    return width >= 0 && height >= 0 && width <= kMaxSide && height <= kMaxSide &&
           width * height <= kMaxPixels;
}

std::optional<Picture> ReadPicture(std::span<const uint8_t> file) {
    return Read(file, false);
}

std::optional<Picture> PeekIntoPicture(std::span<const uint8_t> file) {
    return Read(file, true);
}

Bytes WritePng(const Picture& picture) {
    png_image png{.version = PNG_IMAGE_VERSION,
                  .width = static_cast<uint32_t>(picture.width),
                  .height = static_cast<uint32_t>(picture.height),
                  .format = kArgb};
    const void *pixels = picture.argb.data(), *colors = nullptr;
    int32_t fromBottom = -4 * picture.width;
    const std::optional<FewColors> few = FewColors::Of(picture);
    if (few) {
        png.format |= PNG_FORMAT_FLAG_COLORMAP;
        png.colormap_entries = static_cast<uint32_t>(few->colors.size());
        pixels = few->pixels.data();
        colors = few->colors.data();
        fromBottom = -picture.width;
    }
    Bytes file(PNG_IMAGE_PNG_SIZE_MAX(png));
    png_alloc_size_t size = file.size();
    if (!png_image_write_to_memory(&png, file.data(), &size, 0, pixels, fromBottom, colors))
        throw std::runtime_error(png.message);
    file.resize(size);
    return file;
}

}  // namespace tarnwick::host
