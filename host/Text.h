#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "host/Values.h"

namespace tarnwick::host {

// One font file, and the measures of its letters. The width of a text is the plain sum of its advances,
// without kerning and hinting, so that lines break at the same place on every machine and at every scale.
class Font {
public:
    // An asset by its name without ending, such as "Fonts/default-ja". Null when there is none.
    static std::shared_ptr<Font> Load(const std::string& name);

    // For texts whose style names no font: "Fonts/default" until another one is set.
    static std::shared_ptr<Font> Default();
    static void SetDefault(std::shared_ptr<Font> font);

    explicit Font(std::string name);
    virtual ~Font() = default;
    const std::string& Name() const { return name_; }

private:
    std::string name_;
};

enum class FontStyle { Normal, Bold, Italic };

struct TextStyle {
    enum class Align { TopLeft = 0, MiddleLeft = 3 };  // of a label in its rectangle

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

// Measuring and painting of texts, with the letters of one cache. UI thread only.
class Text {
public:
    static float Advance(char32_t letter, const TextStyle& style);  // 0 for marks that join the letter before
    static TextSize Measure(std::u16string_view text, const TextStyle& style);  // one line; 0 × 0 for ""
    static float HeightFor(float width, std::u16string_view text, const TextStyle& style);  // wrapped

    // With an outline in the text's colour, `outline` pixels wide, the letters begin that much further in.
    static TextPicture Paint(std::u16string_view text, const TextStyle& style, int32_t outline = 0);
};

}  // namespace tarnwick::host
