/*
 * Turns the bytes of a font file into a Font that measures and paints single letters with
 * FreeType. OpenFontFile() opens and checks the face, then hands it over with its bytes. Advance()
 * works in the font's own units, while Paint() sets a pixel size, changes the loaded outline and
 * renders it into a LetterMask. Both load into the one glyph slot of the face, without a lock, so
 * calls on a font must not overlap.
 */
#include "host/drawing/FontFile.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace tarnwick::host {
namespace {

// FreeType counts pixels in 64ths.
constexpr float kUnitsPerPixel = 64;

FT_Pos Units(float pixels) {
    return std::lround(pixels * kUnitsPerPixel);
}

void Check(FT_Error error) {
    if (error) throw std::runtime_error("FreeType error " + std::to_string(error));
}

FT_Library Library() {
    static const FT_Library library = [] {
        FT_Library made = nullptr;
        Check(FT_Init_FreeType(&made));
        return made;
    }();
    return library;
}

// Letters that take no room: control characters, marks that join the letter before, and signs that only steer
// the layout.
struct NoRoom {
    char32_t first, last;
    float back = 0;  // how far before the next letter a mark begins, on a line of height 1
};

// Must stay sorted and free of overlaps, as FindNoRoom() looks only at the first range that ends
// at or behind the letter. For 0x41 that is 0x7F to 0x9F, which begins later, so the letter is
// ordinary.
constexpr NoRoom kNoRoom[] = {
    {0, 0x1F},
    {0x7F, 0x9F},
    {0x300, 0x36F, 0.78f},  // over the middle of a small Latin letter
    {0x483, 0x489, 0.78f},
    {0x1AB0, 0x1AFF},
    {0x1DC0, 0x1DFF},
    {0x200B, 0x200F},
    {0x2028, 0x202E},
    {0x2060, 0x206F},
    {0x20D0, 0x20FF},
    {0x3099, 0x309A, 0.33f},  // in the upper right corner of a kana
    {0xFE00, 0xFE0F},
    {0xFE20, 0xFE2F},
    {0xFEFF, 0xFEFF},
};

// Null for ordinary letters.
const NoRoom* FindNoRoom(char32_t letter) {
    const auto* found = std::find_if(std::begin(kNoRoom), std::end(kNoRoom),
                                     [letter](const NoRoom& range) { return letter <= range.last; });
    return found != std::end(kNoRoom) && letter >= found->first ? found : nullptr;
}

struct FaceCloser {
    void operator()(FT_Face face) const { FT_Done_Face(face); }
};
struct GlyphCloser {
    void operator()(FT_Glyph glyph) const { FT_Done_Glyph(glyph); }
};
struct StrokerCloser {
    void operator()(FT_Stroker stroker) const { FT_Stroker_Done(stroker); }
};
using Face = std::unique_ptr<FT_FaceRec_, FaceCloser>;
using OwnedGlyph = std::unique_ptr<FT_GlyphRec_, GlyphCloser>;
using Stroker = std::unique_ptr<FT_StrokerRec_, StrokerCloser>;

OwnedGlyph WithOutline(OwnedGlyph glyph, int32_t width) {
    FT_Stroker made = nullptr;
    Check(FT_Stroker_New(Library(), &made));
    const Stroker stroker(made);
    FT_Stroker_Set(made, Units(static_cast<float>(width)), FT_STROKER_LINECAP_ROUND,
                   FT_STROKER_LINEJOIN_ROUND, 0);
    FT_Glyph border = glyph.get();
    // Puts a new glyph into `border` and leaves the old one to `glyph`, which frees it on return.
    Check(FT_Glyph_StrokeBorder(&border, made, false, false));
    return OwnedGlyph(border);
}

LetterMask MaskOf(OwnedGlyph glyph, int32_t ascent) {
    FT_Glyph made = glyph.get();
    Check(FT_Glyph_To_Bitmap(&made, FT_RENDER_MODE_NORMAL, nullptr, false));
    const OwnedGlyph painted(made);
    const auto& picture = *reinterpret_cast<FT_BitmapGlyph>(made);
    const auto width = static_cast<int32_t>(picture.bitmap.width);
    // FreeType counts `top` upwards from the baseline, a mask downwards from the top of the line:
    // with an ascent of 12, a top of 9 becomes 3.
    LetterMask mask{picture.left, ascent - picture.top, width, static_cast<int32_t>(picture.bitmap.rows), {}};
    for (int32_t y = 0; y < mask.height; ++y) {
        const uint8_t* row = picture.bitmap.buffer + ptrdiff_t{y} * picture.bitmap.pitch;
        mask.coverage.insert(mask.coverage.end(), row, row + width);
    }
    return mask;
}

class FontFile final : public Font {
public:
    FontFile(std::string name, Bytes file, Face face)
        : Font(std::move(name)),
          file_(std::move(file)),
          face_(std::move(face)),
          unitsPerLine_(static_cast<float>(face_->ascender - face_->descender)),
          advances_(kCachedLetters, kUnknown) {}

    // Gives a share of the line's height, to be multiplied by the size: 600 units of 1000 are 0.6,
    // or 12 pixels at size 20.
    float Advance(char32_t letter) const override {
        if (letter >= kCachedLetters) return MeasureAdvance(letter);
        float& advance = advances_[letter];
        if (advance == kUnknown) advance = MeasureAdvance(letter);
        return advance;
    }

    LetterMask Paint(char32_t letter, int32_t size, FontStyle style, float shift,
                     int32_t outline) const override;

private:
    static constexpr char32_t kCachedLetters = 0x10000;
    static constexpr float kUnknown = -1;

    float MeasureAdvance(char32_t letter) const {
        if (FindNoRoom(letter) || FT_Load_Char(face_.get(), letter, FT_LOAD_NO_SCALE)) return 0;
        return static_cast<float>(face_->glyph->metrics.horiAdvance) / unitsPerLine_;
    }

    const Bytes file_;  // read by FreeType as long as the font is open
    // Declared after the bytes, so that it is closed before they are freed.
    const Face face_;
    const float unitsPerLine_;
    mutable std::vector<float> advances_;
};

LetterMask FontFile::Paint(char32_t letter, int32_t size, FontStyle style, float shift,
                           int32_t outline) const {
    const NoRoom* mark = FindNoRoom(letter);
    // An ordinary letter that the font lacks still gets the font's replacement glyph; a NoRoom one
    // gives an empty mask.
    if (size < 1 || (mark && !FT_Get_Char_Index(face_.get(), letter))) return {};
    const float line = static_cast<float>(size);
    // `size` is the height of a line, but FreeType wants the em: with 1000 units per em and 1200
    // per line, size 24 makes an em of 20.
    const float em = line * static_cast<float>(face_->units_per_EM) / unitsPerLine_;
    Check(FT_Set_Char_Size(face_.get(), 0, Units(em), 72, 72));
    // Light hinting moves edges up and down only, onto whole pixels: letters become sharper, not wider.
    if (FT_Load_Char(face_.get(), letter, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP)) return {};

    FT_Outline& shape = face_->glyph->outline;
    if (style == FontStyle::Bold) FT_Outline_EmboldenXY(&shape, Units(em / 24), 0);
    if (style == FontStyle::Italic) {
        // In 16.16 fixed point 0x3800 is about 0.22: a point 16 pixels above the baseline moves
        // 3.5 to the right.
        const FT_Matrix slant{0x10000, 0x3800, 0, 0x10000};
        FT_Outline_Transform(&shape, &slant);
    }
    // The pen already stands behind the letter that a mark joins, so the mark goes back: at size
    // 20 and 0.78, by 15.6 pixels.
    FT_Outline_Translate(&shape, Units(mark ? shift - mark->back * line : shift), 0);

    FT_Glyph made = nullptr;
    // Copies the outline out of the slot, so all changes to it have to come before.
    Check(FT_Get_Glyph(face_->glyph, &made));
    OwnedGlyph glyph(made);
    if (outline > 0) glyph = WithOutline(std::move(glyph), outline);
    const float ascent = line * static_cast<float>(face_->ascender) / unitsPerLine_;
    return MaskOf(std::move(glyph), static_cast<int32_t>(std::lround(ascent)));
}

}  // namespace

std::shared_ptr<Font> OpenFontFile(std::string name, Bytes file) {
    FT_Face opened = nullptr;
    // FreeType goes on reading these bytes, so moving them into the font must not change their
    // address.
    if (FT_New_Memory_Face(Library(), file.data(), static_cast<FT_Long>(file.size()), 0, &opened))
        return nullptr;
    Face face(opened);
    // Lengths are divided by ascender minus descender, which therefore has to be above zero.
    if (!FT_IS_SCALABLE(opened) || opened->ascender <= opened->descender) return nullptr;
    return std::make_shared<FontFile>(std::move(name), std::move(file), std::move(face));
}

}  // namespace tarnwick::host
