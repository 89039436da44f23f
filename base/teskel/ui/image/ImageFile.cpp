// What images know of files without decoding them.
#include <algorithm>
#include <array>
#include <bit>

#include "base/common/cfg/Config.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/util/diagnostics/Log.h"

namespace tarnwick::velto::teskel::ui {
namespace {

// Three letters are enough to match, so the marks GIF87a and GIF89a both count.
constexpr std::array<uint8_t, 3> kGif{'G', 'I', 'F'};
constexpr std::array<uint8_t, 8> kPng{137, 'P', 'N', 'G', 13, 10, 26, 10};
constexpr std::array<uint8_t, 2> kJpg{255, 216};

template <size_t N>
bool StartsWith(const Bytes& data, const std::array<uint8_t, N>& mark) {
    // The length is tested first, so data shorter than the mark give false before any byte is
    // compared.
    return data.Length() >= static_cast<int32_t>(N) && std::equal(mark.begin(), mark.end(), data.begin());
}

// Most significant byte first, as PNG and JPEG store numbers: the bytes 1 and 2 read with a count
// of 2 give 1 << 8 | 2 = 258. A count above 4 would push the first bytes out of the value.
int32_t ReadBig(const Bytes& data, int32_t at, int32_t count) {
    uint32_t value = 0;
    for (int32_t i = 0; i < count; i++)
        value = value << 8 | data[at + i];
    return static_cast<int32_t>(value);
}

// Least significant byte first, as GIF stores numbers: 64 and 1 give 64 + 256 = 320.
int32_t ReadLittle(const Bytes& data, int32_t at) {
    return data[at] | data[at + 1] << 8;
}

// Segments follow each other up to the one that begins the frame.
Image::AreaSize FindJpgSize(const Bytes& data) {
    // The two bytes of kJpg come before the first segment.
    int32_t at = 2;
    // 255, 192 opens a baseline frame. A segment's length counts its own two bytes but not the two
    // of its marker, hence the 2 added: a length of 16 at position 2 leads on to 20.
    while (data[at] != 255 || data[at + 1] != 192)
        at += ReadBig(data, at + 2, 2) + 2;
    // After the marker come two bytes of length and one of precision, then the height at 5 and the
    // width at 7, so the two are read in reverse.
    return {ReadBig(data, at + 7, 2), ReadBig(data, at + 5, 2)};
}

// The low three bits hold the exponent less one: 0 means 2 colours, 7 means 256.
int32_t ColorsOf(uint8_t packed) {
    return 2 << (packed & 7);
}

}  // namespace

// Null where none of the three marks fits.
String Image::GetFileFormat(const Bytes& data) {
    if (StartsWith(data, kGif)) return u"gif";
    if (StartsWith(data, kPng)) return u"png";
    if (StartsWith(data, kJpg)) return u"jpg";
    return nullptr;
}

Image::AreaSize Image::GetAreaSize(const Bytes& data) {
    // The logical screen's size follows the six bytes of signature and version.
    if (StartsWith(data, kGif)) return {ReadLittle(data, 6), ReadLittle(data, 8)};
    // Eight bytes of signature, four of chunk length and four of chunk type come before the width
    // in the header chunk.
    if (StartsWith(data, kPng)) return {ReadBig(data, 16, 4), ReadBig(data, 20, 4)};
    if (StartsWith(data, kJpg)) return FindJpgSize(data);
    return {};
}

// A GIF pixel is either there or not, and JPEG has no alpha. For the rest, PNG included, the mark
// doesn't settle it and the answer is -1; FindAlphaType counts pixels instead.
int32_t Image::GetAlphaType(const Bytes& data) {
    if (StartsWith(data, kGif)) return ALPHATYPE_ALPHATEST;
    return StartsWith(data, kJpg) ? ALPHATYPE_OPAQUE : -1;
}

// The two 16-bit formats are kept and the others become ARGB32. The cast needs both enumerations
// to number their formats alike.
host::Texture::Format Image::GetRenderTextureFormat(Format format) {
    const bool isKept = format == Format::ARGB4444 || format == Format::RGB565;
    return static_cast<host::Texture::Format>(isKept ? format : Format::ARGB32);
}

// Rounds up: 5 gives 8, and 8 stays 8. Values up to 1 come back unchanged, so a negative one isn't
// turned into a huge unsigned number.
int32_t Image::GetPowerOf2Value(int32_t v) {
    return v <= 1 ? v : static_cast<int32_t>(std::bit_ceil(static_cast<uint32_t>(v)));
}

// Cuts at the first comma, then at the last dot before it: "a/b.png,3" gives "a/b.opt". A name
// without a dot just gets the ending.
String Image::GetOptionFile(const String& file) {
    const int32_t comma = file.IndexOf(u',');
    const String name = comma < 0 ? file : file.Substring(0, comma);
    const int32_t dot = name.LastIndexOf(u'.');
    return (dot < 0 ? name : name.Substring(0, dot)) + u".opt";
}

// ---- Palettes

std::optional<Image::PaletteInfo> Image::GetPaletteInfo(const Bytes& data) {
    // 13 bytes are the signature and the screen descriptor. 10 bytes are a picture's descriptor:
    // the comma, four 16-bit numbers and a byte of flags.
    constexpr int32_t kHeader = 13, kDescriptor = 10;
    if (data.IsNull() || !StartsWith(data, kGif)) {
        if (common::cfg::Config::DEBUG && !data.IsNull() && StartsWith(data, kPng))
            util::Log::Info(u"getPaletteInfo:PNGは対応していません");
        return std::nullopt;
    }
    // Takes the position of the flags and that of the colours. The top bit of the flags says
    // whether a table is there, the low three how long it is.
    const auto table = [&](int32_t packed, int32_t offset) -> std::optional<PaletteInfo> {
        if (packed >= data.Length() || !(data[packed] & 0x80)) return std::nullopt;
        const PaletteInfo info{offset, ColorsOf(data[packed])};
        // A table cut off by the end of the data counts as none, so a caller may write to the full
        // range: 256 colours at 13 need 13 + 768 = 781 bytes.
        return offset + 3 * info.Colors <= data.Length() ? std::optional(info) : std::nullopt;
    };
    if (data.Length() > 10 && data[10] & 0x80) return table(10, kHeader);

    // Else the first picture may have one. Extensions of a single block may come before it.
    int32_t at = kHeader;
    while (at + 2 < data.Length() && data[at] == '!') {
        // Steps over the mark, the label, the size byte and the block, then over the closing zero.
        // A graphic control extension has a block of 4, so it takes 3 + 4 + 1 = 8 bytes and leads
        // from 13 to 21.
        at += 3 + data[at + 2];
        if (at < data.Length() && data[at] == 0) at++;
    }
    if (at >= data.Length() || data[at] != ',') return std::nullopt;
    // The flags are the descriptor's last byte, and the colours start right behind it.
    return table(at + kDescriptor - 1, at + kDescriptor);
}

// Takes the whole palette at three bytes a colour. A null one counts as 0 colours and leaves the
// image unchanged.
Bytes Image::OverwritePaletteData(const Bytes& image, const Bytes& palette) {
    return OverwritePaletteData(image, palette, 0, 0, palette.IsNull() ? 0 : palette.Length() / 3);
}

Bytes Image::OverwritePaletteData(const Bytes& image, const Bytes& palette, int32_t imageOffset,
                                  int32_t paletteOffset, int32_t colors) {
    if (image.IsNull() || palette.IsNull()) return image;
    const std::optional<PaletteInfo> table = GetPaletteInfo(image);
    if (!table) return image;
    // The smallest of what is asked for, what the palette has left and what the table has room
    // for: 16 colours asked of a 30-byte palette from its third colour on make 10 - 2 = 8. An
    // offset past either end makes the count negative, which the next test catches.
    const int32_t count =
        std::min({colors, palette.Length() / 3 - paletteOffset, table->Colors - imageOffset});
    if (count < 1) return image;
    const std::span<uint8_t> from = palette.Span(3 * paletteOffset, 3 * count);
    // The colours go into the image's own bytes, at the same length as before.
    std::copy(from.begin(), from.end(), image.Span(table->Offset + 3 * imageOffset, 3 * count).begin());
    return image;
}

}  // namespace tarnwick::velto::teskel::ui
