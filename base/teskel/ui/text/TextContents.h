// A caption together with its looks, as buttons take it. A plain text converts into one; what its maker has
// left open is marked as default, for whoever shows it to fill in.
#pragma once

#include <cstdint>

#include "base/String.h"

namespace tarnwick::velto::teskel::ui {

class Graphics;

class TextContents {
public:
    enum class Styles : int32_t { Plain, Bold, Shadow };  // Bold is outlined

    TextContents(String text = nullptr) : Text(std::move(text)) {}
    template <size_t N>
    TextContents(const char16_t (&literal)[N]) : Text(literal) {}
    TextContents(String text, int32_t color);
    TextContents(String text, int32_t color, int32_t size);
    // A `color2` of 0 leaves the one that comes with the style.
    TextContents(String text, int32_t color, Styles style, int32_t color2);
    TextContents(String text, int32_t color, Styles style, int32_t color2, int32_t size);
    // In the context's colour and size.
    TextContents(const Graphics& g, String label);
    TextContents(const Graphics& g, String label, Styles style, int32_t color2 = 0);

    String Text;
    int32_t Color2 = 0;    // of the outline
    int32_t WidthMax = 0;  // it is drawn smaller until it fits; 0 has no limit

    int32_t FontSize() const { return fontSize_; }
    void SetFontSize(int32_t size);
    int32_t Color() const { return color_; }
    void SetColor(int32_t color);
    Styles Style() const { return style_; }
    void SetStyle(Styles style);  // also sets Color2
    bool IsBold() const { return style_ == Styles::Bold; }
    bool IsShadow() const { return style_ == Styles::Shadow; }

    // Setting a value ends its being the default.
    bool IsSizeDefault = true, IsColorDefault = true, IsStyleDefault = true;

    void Draw(Graphics& g, float x, float y, int32_t anchor) const;

    String ToString() const { return Text.IsNull() ? String(u"") : Text; }
    bool operator==(const String& text) const { return Text == text; }

private:
    int32_t fontSize_ = 12;
    int32_t color_ = static_cast<int32_t>(0xFF000000);
    Styles style_ = Styles::Plain;
};

}  // namespace tarnwick::velto::teskel::ui
