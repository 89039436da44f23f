// Gives a font the size in which one text is drawn or measured, for as long as this lives: that of the call's
// format, else the smaller one of other languages. Texts that are drawn meanwhile, as parts of that one, are
// not made smaller again. UI thread only.
#pragma once

#include "base/teskel/ui/text/Font.h"

namespace tarnwick::velto::teskel::ui {

class FontScope {
public:
    FontScope(Font& font, const TextFormat* lf);
    ~FontScope();
    FontScope(const FontScope&) = delete;
    FontScope& operator=(const FontScope&) = delete;

    // How much lower a text with this anchor begins, so that smaller letters stay in the middle of the line.
    float Drop(int32_t anchor) const;

private:
    Font& font_;
    const Font before_;
    int32_t smaller_ = 0;  // by how much the language made it
    bool isSettled_ = false;
};

}  // namespace tarnwick::velto::teskel::ui
