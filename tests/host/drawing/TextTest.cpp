/*
 * Measures, wraps and paints text, places letters through the shared glyph atlas and loads fonts
 * by name, and compares the results with widths and positions worked out by hand. The tests share
 * a fixture that points the assets at the source tree's content folder, which has to happen before
 * a font is needed. Pictures are checked through the box around their visible pixels, so that the
 * tests do not depend on the exact shape of a letter.
 */
#include "host/drawing/Text.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "host/drawing/GlyphAtlas.h"
#include "tests/Paths.h"

namespace tarnwick::host {
namespace {

class TextTest : public testing::Test {
protected:
    void SetUp() override { Assets::SetFolder(SourcePath("content")); }
    // The assets folder is shared by the whole program, so it is set back for the tests that run
    // after this one.
    void TearDown() override { Assets::SetFolder(""); }
};

// Lines of the game's layout break by these widths: each must be the width before plus one advance, exactly.
TEST_F(TextTest, WidthsArePlainSums) {
    // The text mixes pairs that fonts like to kern (AVATAR), marks that combine with the letter
    // before them, a half-width letter and one beyond 16 bits. Kerning would make a width differ
    // from the plain sum.
    const std::u16string text = u"AVATAR To が\u3099 空港ｱ e\u0301 ★ \U00020000";
    for (const int32_t size : {1, 12, 13, 24, 61}) {
        const TextStyle style{.size = size};
        float sum = 0;
        std::u16string_view rest = text;
        while (!rest.empty()) {
            // TakeLetter shortens rest by one letter, which may be several code units. What has
            // been taken so far is therefore the whole text less the rest, and it never ends
            // inside a letter.
            sum += Text::Advance(Text::TakeLetter(rest), style);
            const std::u16string_view before(text.data(), text.size() - rest.size());
            EXPECT_EQ(Text::Measure(before, style), (TextSize{sum, static_cast<float>(size)}));
        }
    }
    EXPECT_EQ(Text::Measure(u"", {}), TextSize{});
}

TEST_F(TextTest, WrapsWhereLinesMayBreak) {
    // Six full-width letters of 10 break after three at 30, but at 29.9 only two fit. A space
    // stays at the end of its line, and a word too long for the width is cut between letters. A
    // combining mark stays with its letter. At width 0 each line still takes one letter, or
    // wrapping would never end. A line break at the end adds an empty line, while an empty text
    // has no lines at all.
    const struct {
        float width;  // letters as wide as they are high, at a size of 10
        const char16_t* text;
        std::vector<std::u16string_view> lines;
    } cases[] = {
        {30, u"空港の滑走路", {u"空港の", u"滑走路"}},
        {29.9f, u"空港の", {u"空港", u"の"}},
        {45, u"airport gate", {u"airport ", u"gate"}},
        {40, u"空airport", {u"空", u"airport"}},
        {15, u"gates", {u"ga", u"te", u"s"}},
        {10, u"か\u3099き", {u"か\u3099", u"き"}},
        {50, u"a\n\nb\n", {u"a", u"", u"b", u""}},
        {0, u"ab", {u"a", u"b"}},
        {50, u"", {}},
    };
    const TextStyle style{.size = 10};
    for (const auto& each : cases)
        EXPECT_EQ(Text::Wrap(each.width, each.text, style), each.lines);
}

// The part of a picture that is not transparent.
Rect Ink(const TextPicture& picture) {
    // The box starts inside out, so the first visible pixel sets all four sides. If there is none,
    // the width comes out as 0 less the picture's width, which the blank picture below relies on.
    int32_t left = picture.width, top = picture.height, right = 0, bottom = 0;
    for (int32_t y = 0; y < picture.height; ++y) {
        for (int32_t x = 0; x < picture.width; ++x) {
            // The shift keeps the sign of a negative pixel, so the mask is needed to get the bare
            // alpha. Faint edge pixels below a quarter count as transparent.
            if ((picture.argb[static_cast<size_t>(y * picture.width + x)] >> 24 & 0xFF) < 0x40) continue;
            left = std::min(left, x), right = std::max(right, x + 1);
            top = std::min(top, y), bottom = std::max(bottom, y + 1);
        }
    }
    return {static_cast<float>(left), static_cast<float>(top), static_cast<float>(right - left),
            static_cast<float>(bottom - top)};
}

TEST_F(TextTest, PaintsPictures) {
    const TextStyle red{.size = 20, .color = {1, 0, 0, 1}};
    const TextPicture plain = Text::Paint(u"口", red), outlined = Text::Paint(u"口", red, 3);
    EXPECT_EQ(plain.width, 20);
    EXPECT_EQ(plain.height, 20);
    // The transparent pixels must carry the red as well, not only the visible ones.
    EXPECT_TRUE(std::all_of(plain.argb.begin(), plain.argb.end(),
                            [](int32_t argb) { return (argb & 0xFFFFFF) == 0xFF0000; }));
    const Rect ink = Ink(plain), thick = Ink(outlined);
    EXPECT_EQ(outlined.width, 26);
    // An outline of 3 adds 3 on each side, so 20 becomes 26. The ink moves right by 3 with the
    // larger margin and grows left by 3, and so its corner stays where it was.
    EXPECT_EQ(thick, (Rect{ink.x, ink.y, ink.width + 6, ink.height + 6}));
    EXPECT_EQ(Text::Paint(u"", red).argb.size(), 0u);
    // A zero-width space, a variation selector and a line break at the end add neither width nor
    // ink.
    EXPECT_EQ(Text::Paint(u"口\u200B\uFE0F\n", red).argb, plain.argb);
    EXPECT_EQ(Text::Paint(u"か\u3099", red).width, 20);
    EXPECT_EQ(Ink(Text::Paint(u" ", red)).width, -Text::Paint(u" ", red).width);
}

TEST_F(TextTest, LabelsShareTheirLetters) {
    const auto place = [](const Rect& label, std::u16string_view text, const TextStyle& style) {
        const auto letters = GlyphAtlas::Place(label, text, style);
        return std::vector<GlyphAtlas::Letter>(letters.begin(), letters.end());
    };
    const TextStyle style{.size = 16};
    const auto letters = place({10, 20, 1, 32}, u"空空", style);
    ASSERT_EQ(letters.size(), 2u);
    // The same letter in the same style lies in the atlas once, so both places point to one part
    // of it.
    EXPECT_EQ(letters[0].part, letters[1].part);
    EXPECT_EQ(letters[1].at.x - letters[0].at.x, 16);
    const TextStyle middle{.size = 16, .align = TextStyle::Align::MiddleLeft};
    EXPECT_EQ(place({10, 20, 1, 32}, u"空", middle)[0].at.y, letters[0].at.y + 8);

    // More letters than the atlas holds: those of the last label are there all the same.
    for (int32_t size = 200; size < 300; size += 2) {
        const auto large = place({0, 0, 1, 1}, u"空港", {.size = size});
        ASSERT_EQ(large.size(), 2u);
        for (const GlyphAtlas::Letter& letter : large) {
            // A part is given in fractions of the texture. The one side serves for x and y, so
            // this needs a square atlas; rounding makes up for fractions that fall just short of a
            // whole pixel.
            const float side = static_cast<float>(letter.texture->Width());
            const auto pixels = letter.texture->ReadBlock(
                static_cast<int32_t>(std::lround(letter.part.x * side)),
                static_cast<int32_t>(std::lround(letter.part.y * side)),
                static_cast<int32_t>(letter.at.width), static_cast<int32_t>(letter.at.height));
            // -1 is an opaque white pixel. More than 100 of them show that the letter itself is
            // there and not just an empty place kept for it.
            EXPECT_GT(std::count(pixels.begin(), pixels.end(), -1), 100) << size;
        }
    }
}

TEST_F(TextTest, FontsAreFoundByName) {
    EXPECT_EQ(Font::Load("Fonts/default-xx"), nullptr);
    const std::shared_ptr<Font> font = Font::Load("Fonts/default");
    // A second load gives the very same object while the first is held, not an equal copy.
    EXPECT_EQ(Font::Load("Fonts/default"), font);
    EXPECT_EQ(font->Name(), "Fonts/default");
}

}  // namespace
}  // namespace tarnwick::host
