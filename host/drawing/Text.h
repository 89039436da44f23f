#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "host/drawing/Values.h"

namespace tarnwick::host {

enum class FontStyle { Normal, Bold, Italic };

// How much of each pixel a letter covers, row after row from the top.
struct LetterMask {
    int32_t left = 0, top = 0;  // of its first pixel, from where the letter begins on the line's upper edge
    int32_t width = 0, height = 0;
    std::vector<uint8_t> coverage;

    uint8_t At(int32_t x, int32_t y) const { return coverage[static_cast<size_t>(ptrdiff_t{y} * width + x)]; }
};

// One font, and the measures of its letters. The width of a text is the plain sum of its advances, without
// kerning and hinting, so that lines break at the same place on every machine and at every scale.
class Font {
public:
    // An asset by its name without ending, such as "Fonts/default-ja". Null when there is none.
    static std::shared_ptr<Font> Load(const std::string& name);

    // "Fonts/default", for texts whose style names no font. Never null.
    static const std::shared_ptr<Font>& Default();

    explicit Font(std::string name);
    virtual ~Font() = default;
    const std::string& Name() const { return name_; }
    int32_t Id() const { return id_; }  // a running number, never used twice

    // The width of a letter on a line of height 1, which is the same in all styles. 0 for marks that join the
    // letter before.
    virtual float Advance(char32_t letter) const = 0;

    // On a line of `size` pixels. The letter begins `shift` (0 to 1) behind the edge of a pixel, and is
    // thicker by `outline` on all sides.
    virtual LetterMask Paint(char32_t letter, int32_t size, FontStyle style, float shift,
                             int32_t outline) const = 0;

private:
    std::string name_;
    int32_t id_;
};

struct TextStyle {
    enum class Align { TopLeft = 0, MiddleLeft = 3 };  // of a label in its rectangle

    const Font& UsedFont() const { return font ? *font : *Font::Default(); }

    std::shared_ptr<Font> font;  // null: the default font
    int32_t size = 16;           // of the line, ascent and descent together, in pixels
    FontStyle style = FontStyle::Normal;
    Align align = Align::TopLeft;
    Color color = kWhite;
};

struct TextSize {
    float width = 0, height = 0;
    bool operator==(const TextSize&) const = default;
};

// A text as a picture: rows from the top, packed ARGB, transparent around the letters.
struct TextPicture {
    int32_t width = 0, height = 0;
    std::vector<int32_t> argb;
};

// Measuring and painting of texts. Devices draw labels with the letters of the GlyphAtlas. UI thread only.
class Text {
public:
    static float Advance(char32_t letter, const TextStyle& style);
    static TextSize Measure(std::u16string_view text, const TextStyle& style);  // one line; 0 × 0 for ""

    // The lines of a text that is wrapped to a width: at line feeds, behind spaces, between Japanese letters,
    // and anywhere in a word that is too long for a line.
    static std::vector<std::u16string_view> Wrap(float width, std::u16string_view text,
                                                 const TextStyle& style);

    // With an outline in the text's colour, `outline` pixels wide, the letters begin that much further in.
    static TextPicture Paint(std::u16string_view text, const TextStyle& style, int32_t outline = 0);

    // Takes the first letter off the text. Half of a surrogate pair counts as a letter of its own.
    static char32_t TakeLetter(std::u16string_view& text);
};

}  // namespace tarnwick::host
