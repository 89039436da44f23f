// Texts with mark-up, in a box or without one. So far a text has one colour and its tags are left out, but
// for line breaks; it is wrapped when there is a space between lines, else made smaller until it fits.
#pragma once

#include "base/String.h"
#include "base/teskel/type/RectF.h"

namespace tarnwick::velto::teskel::ui {

class Font;
class Graphics;
class TextFormat;

class TextLayout {
public:
    // The result says where the text came to lie: its x in the box, and the width of its widest line.
    static type::RectF Draw(const TextFormat* lf, Graphics& g, const String& text, float x, float y,
                            int32_t color, int32_t anchor);
    static type::RectF Draw(Graphics& g, const String& text, float x, float y, float width, float height,
                            int32_t color, int32_t lineSpace, int32_t anchor);
    static float StringWidthF(const Font& font, const String& text);

    static String RemoveTag(const String& text);
    static String RemoveColorTag(const String& text);

    // Off while outlines and shadows are drawn.
    static inline bool pictographVisible_ = true;
    static inline bool buttonVisible_ = true;
};

}  // namespace tarnwick::velto::teskel::ui
