// A piece of a laid-out text: letters on one line that look alike, or one pictograph or button. It is
// revealed in units, of which each letter is one and each picture too.
#pragma once

#include <vector>

#include "base/teskel/ui/text/Font.h"

namespace tarnwick::velto::teskel::ui {

struct TextBlock {
    // One letter of a reading.
    struct TextRuby {
        String text_;
        float x_;  // of its middle, in the layout
    };
    // What a block must know of the layout that is being drawn.
    struct Page {
        float x, y;         // where the layout's origin lies
        float boxY, boxH;   // what lies wholly above or below is left out; a height of -1 has no end
        int32_t lineSpace;  // readings and dots lie in the middle of it
        int32_t draws;      // of the layout so far: they move the pictographs
    };

    bool IsLetters() const { return !isPictograph_ && !isButton_; }
    int32_t Units() const { return IsLetters() ? text_.Length() : 1; }
    float Bottom() const { return y_ + static_cast<float>(font_.GetHeight()); }

    // These show or measure the first `len` units, and return how many of them the block has.
    int32_t Draw(Graphics& g, const Page& page, int32_t len) const;
    int32_t StringWidth(int32_t len, float& width) const;

    static constexpr int32_t GetRubyFontScale() { return 40; }  // in percent of the letters below
    static constexpr int32_t GetEmphasisFontScale() { return 75; }

    Font font_;
    int32_t color_ = 0;
    int32_t borderColor_ = -1;
    bool isBold_ = false;      // outlined in that colour
    bool isEmphasis_ = false;  // a dot over each letter
    int32_t blink_ = 0;        // frames that it shows, and then hides
    int32_t blinkCnt_ = 0;

    String text_ = u"";
    int32_t start_ = -1;   // where text_ begins in the whole translated text
    float x_ = 0, y_ = 0;  // of the upper left corner, in the layout
    float width_ = 0;

    bool isPictograph_ = false, isButton_ = false;
    std::vector<String> pictographParam_;  // of their tag
    std::vector<TextRuby> textRubies_;

private:
    void DrawLetters(Graphics& g, const Page& page, int32_t count) const;
    void DrawDots(Graphics& g, const Page& page, std::u16string_view letters) const;
    void DrawRubies(Graphics& g, const Page& page, std::u16string_view letters) const;
    void DrawPictograph(Graphics& g, const Page& page) const;
    void DrawButton(Graphics& g, const Page& page) const;
};

}  // namespace tarnwick::velto::teskel::ui
