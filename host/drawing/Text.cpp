/*
 * Opens fonts by name and measures, wraps and paints UTF-16 text with them. Everything goes letter
 * by letter through TakeLetter(), and widths are the font's advances times the style's size, so
 * measuring, wrapping and painting agree. Wrap() alone heeds line breaks; Measure() and Paint()
 * treat their text as a single line. The table of open fonts and the count of ids are shared
 * without a lock.
 */
#include "host/drawing/Text.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "host/Log.h"
#include "host/drawing/FontFile.h"
#include "host/files/Files.h"

namespace tarnwick::host {
namespace {

constexpr const char* kDefaultFont = "Fonts/default";

// Takes the place of a missing default font: texts can't be seen, but the game goes on.
class BlankFont final : public Font {
public:
    using Font::Font;
    float Advance(char32_t) const override { return 0.5f; }
    LetterMask Paint(char32_t, int32_t, FontStyle, float, int32_t) const override { return {}; }
};

std::shared_ptr<Font> LoadDefault() {
    if (std::shared_ptr<Font> font = Font::Load(kDefaultFont)) return font;
    LogLine(std::string("There is no font ") + kDefaultFont);
    return std::make_shared<BlankFont>(kDefaultFont);
}

bool IsHighHalf(char16_t unit) {
    return unit >= 0xD800 && unit < 0xDC00;
}

bool IsLowHalf(char16_t unit) {
    return unit >= 0xDC00 && unit < 0xE000;
}

// Lines may break on both sides of such letters: kana, kanji and all that is as wide as they are.
bool StandsAlone(char32_t letter) {
    return letter >= 0x2E80;
}

// How much of the text goes on its first line.
size_t LineLength(float width, std::u16string_view text, const TextStyle& style) {
    std::u16string_view rest = text;
    size_t breakAt = 0;
    char32_t before = 0;
    for (float used = 0; !rest.empty();) {
        const size_t at = text.size() - rest.size();
        const char32_t letter = Text::TakeLetter(rest);
        if (letter == '\n') return at;
        const float advance = Text::Advance(letter, style);
        // Marks stay with the letter before them: no break is noted here, and `before` still names
        // that letter.
        if (advance == 0) continue;
        if (before == ' ' || StandsAlone(letter) || StandsAlone(before)) breakAt = at;
        used += advance;
        // Spaces may hang over the edge, and `at > 0` lets at least one letter through, so that
        // Wrap() gets on. With letters 1 wide and a width of 5, "ab cdef" overflows at "e" and
        // breaks at 3, before "c"; a word without such a place is cut at `at`.
        if (used > width && at > 0 && letter != ' ') return breakAt > 0 ? breakAt : at;
        before = letter;
    }
    return text.size();
}

// Letters that touch, as outlines do, become one shape. What lies outside of the whole is left out.
void Join(const LetterMask& letter, LetterMask& whole) {
    // Only the top and left are clipped here: a top of -2 starts at row 2. To the right and below,
    // `whole` must be large enough, which Text::Paint() sees to.
    for (int32_t y = std::max(-letter.top, 0); y < letter.height; ++y) {
        for (int32_t x = std::max(-letter.left, 0); x < letter.width; ++x) {
            const ptrdiff_t at = ptrdiff_t{letter.top + y} * whole.width + letter.left + x;
            uint8_t& covered = whole.coverage[static_cast<size_t>(at)];
            covered = std::max(covered, letter.At(x, y));
        }
    }
}

}  // namespace

Font::Font(std::string name) : name_(std::move(name)) {
    static int32_t count = 0;
    id_ = ++count;
}

std::shared_ptr<Font> Font::Load(const std::string& name) {
    // Weak, so a font closes with its last user and is read anew when asked for again. A failed
    // one leaves an empty entry and is tried again too.
    static std::map<std::string, std::weak_ptr<Font>> open;
    if (std::shared_ptr<Font> font = open[name].lock()) return font;
    std::optional<Bytes> file = Assets::Read(name + ".ttf");
    if (!file) return nullptr;
    const std::shared_ptr<Font> font = OpenFontFile(name, std::move(*file));
    if (!font) LogLine("Not a font: " + name);
    open[name] = font;
    return font;
}

const std::shared_ptr<Font>& Font::Default() {
    static const std::shared_ptr<Font> font = LoadDefault();
    return font;
}

// The text must not be empty. The pair D83D DE00 becomes 0x1F600 and takes two units; half a pair
// on its own is returned as it is.
char32_t Text::TakeLetter(std::u16string_view& text) {
    const char16_t first = text[0];
    const bool pair = IsHighHalf(first) && text.size() > 1 && IsLowHalf(text[1]);
    const char32_t letter = pair ? 0x10000 + ((first - 0xD800u) << 10) + (text[1] - 0xDC00u) : first;
    text.remove_prefix(pair ? 2 : 1);
    return letter;
}

float Text::Advance(char32_t letter, const TextStyle& style) {
    return style.UsedFont().Advance(letter) * static_cast<float>(style.size);
}

TextSize Text::Measure(std::u16string_view text, const TextStyle& style) {
    if (text.empty()) return {};
    float width = 0;
    while (!text.empty())
        width += Advance(TakeLetter(text), style);
    return {width, static_cast<float>(style.size)};
}

// The lines are views into the caller's text, which has to outlive them.
std::vector<std::u16string_view> Text::Wrap(float width, std::u16string_view text, const TextStyle& style) {
    std::vector<std::u16string_view> lines;
    while (!text.empty()) {
        const size_t length = LineLength(width, text, style);
        lines.push_back(text.substr(0, length));
        text.remove_prefix(length);
        if (!text.starts_with(u'\n')) continue;
        text.remove_prefix(1);
        // A break at the very end still opens a line: "a\n" gives "a" and an empty one.
        if (text.empty()) lines.push_back(text);
    }
    return lines;
}

TextPicture Text::Paint(std::u16string_view text, const TextStyle& style, int32_t outline) {
    TextPicture picture{0, style.size + 2 * outline, {}};
    std::vector<LetterMask> letters;
    float pen = static_cast<float>(outline);
    while (!text.empty()) {
        const char32_t letter = TakeLetter(text);
        // The font paints the fraction of the pen's place, and the mask is moved by the rest: 7.25
        // makes a shift of 0.25 and 7 whole pixels.
        LetterMask mask =
            style.UsedFont().Paint(letter, style.size, style.style, pen - std::floor(pen), outline);
        mask.left += static_cast<int32_t>(pen);
        mask.top += outline;
        pen += Advance(letter, style);
        // Slanted or outlined letters can reach beyond the pen, and spaces move the pen without
        // leaving a trace, so the wider of both counts.
        picture.width =
            std::max({picture.width, mask.left + mask.width, static_cast<int32_t>(std::ceil(pen)) + outline});
        picture.height = std::max(picture.height, mask.top + mask.height);
        letters.push_back(std::move(mask));
    }

    // Joined only now, because the size is known after the last letter.
    LetterMask all{0, 0, picture.width, picture.height, {}};
    all.coverage.resize(static_cast<size_t>(picture.width) * static_cast<size_t>(picture.height));
    for (const LetterMask& letter : letters)
        Join(letter, all);
    for (const uint8_t covered : all.coverage) {
        const auto& [r, g, b, a] = style.color;
        // Coverage scales alpha alone: an alpha of 0.5 covered by 51 becomes 0.1, with the colour
        // unchanged.
        picture.argb.push_back(ToArgb({r, g, b, a * static_cast<float>(covered) / 255}));
    }
    return picture;
}

}  // namespace tarnwick::host
