/*
 * The constructor changes the caller's font in place, in one of two ways or not at all, and the
 * destructor puts the whole font back.
 */
#include "base/teskel/ui/text/FontScope.h"

#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/text/TextFormat.h"
#include "base/teskel/util/text/Language.h"

namespace tarnwick::velto::teskel::ui {

FontScope::FontScope(Font& font, const TextFormat* lf) : font_(font), before_(font) {
    const int32_t size = lf ? lf->GetFont() : -1;
    if (size != -1) {
        if (size != font.GetSize() && !util::Language::Japanese()) font.SetSize(size, true);
    } else if (font.IsNeedLocalizeScale()) {
        font.SetSize(font.GetLocalizeScale(), true);
        smaller_ = before_.GetHeight() - font.GetHeight();
    } else {
        return;
    }
    Font::PushLocalizeSetting(false);
    isSettled_ = true;
}

FontScope::~FontScope() {
    // When the constructor returned early nothing was pushed, and a pop would take the setting of
    // an outer scope.
    if (!isSettled_) return;
    Font::PopLocalizeSetting();
    font_ = before_;
}

float FontScope::Drop(int32_t anchor) const {
    // Letters that went from 12 to 10 begin 1 lower.
    return anchor & (Graphics::ANCHOR_MIDDLE | Graphics::ANCHOR_BOTTOM) ? 0
                                                                        : static_cast<float>(smaller_) * 0.5f;
}

}  // namespace tarnwick::velto::teskel::ui
