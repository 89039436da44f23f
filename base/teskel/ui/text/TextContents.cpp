/*
 * Builds a caption with its colour, size and style, and draws it into a graphics context. The
 * constructors hand on to one another and go through the setters, so a look counts as default only
 * while nobody has given it. Draw works on a copy of the context's font, which it makes smaller to
 * keep to the width limit.
 */
#include "base/teskel/ui/text/TextContents.h"

#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/text/Font.h"

namespace tarnwick::velto::teskel::ui {
namespace {

constexpr int32_t kShadow = Graphics::GetColorOfRGB(0, 0, 0, 64);

}  // namespace

TextContents::TextContents(String text, int32_t color) : Text(std::move(text)) {
    SetColor(color);
}

TextContents::TextContents(String text, int32_t color, int32_t size) : TextContents(std::move(text), color) {
    SetFontSize(size);
}

TextContents::TextContents(String text, int32_t color, Styles style, int32_t color2)
    : TextContents(std::move(text), color) {
    // Must come before `color2` is taken, because SetStyle overwrites Color2 with the colour of
    // the style.
    SetStyle(style);
    if (color2 != 0) Color2 = color2;
}

TextContents::TextContents(String text, int32_t color, Styles style, int32_t color2, int32_t size)
    : TextContents(std::move(text), color, style, color2) {
    SetFontSize(size);
}

TextContents::TextContents(const Graphics& g, String label)
    : TextContents(std::move(label), g.GetColor(), g.GetFont().GetSize()) {}

TextContents::TextContents(const Graphics& g, String label, Styles style, int32_t color2)
    : TextContents(std::move(label), g.GetColor(), style, color2, g.GetFont().GetSize()) {}

void TextContents::SetFontSize(int32_t size) {
    fontSize_ = size;
    IsSizeDefault = false;
}

void TextContents::SetColor(int32_t color) {
    color_ = color;
    IsColorDefault = false;
}

void TextContents::SetStyle(Styles style) {
    style_ = style;
    Color2 = IsBold() ? Graphics::BLACK : IsShadow() ? kShadow : 0;
    IsStyleDefault = false;
}

void TextContents::Draw(Graphics& g, float x, float y, int32_t anchor) const {
    if (Text.IsNull()) return;
    Font font = g.GetFont();
    font.SetSize(fontSize_, true);
    const int32_t height = font.GetHeight();
    // Gives up at a height of 1, even if the text is still too wide.
    while (WidthMax > 0 && font.GetHeight() > 1 && font.StringWidth(Text) > WidthMax)
        font.Shrink();
    // Without a middle or bottom anchor, the text keeps the vertical middle it had at full size:
    // shrunk from 20 to 14, it moves down by 3.
    if (!(anchor & (Graphics::ANCHOR_MIDDLE | Graphics::ANCHOR_BOTTOM)))
        y += static_cast<float>(height - font.GetHeight()) * 0.5f;

    const auto lettering = pushed::Font(g, font);
    if (IsShadow()) {
        // The three copies come first, so that the letters drawn afterwards cover them.
        for (const host::Point& by : {host::Point{1, 0}, {1, 1}, {0, 1}})
            g.DrawString(Text, x + by.x, y + by.y, anchor, kShadow);
    }
    g.SetColor(color_);
    IsBold() ? g.DrawStringBold(Text, x, y, Color2, anchor) : g.DrawString(Text, x, y, anchor);
}

}  // namespace tarnwick::velto::teskel::ui
