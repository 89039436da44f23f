#include "base/teskel/panel/Component.h"

#include "base/teskel/util/text/Language.h"

namespace tarnwick::velto::teskel::panel {

using util::Language;

Label::Label(const String& text) : text_(Language::TranslateText(text)) {}

TextBox::TextBox(const String& text, int32_t columns, int32_t /*rows*/, int32_t /*mode*/)
    : text_(text.Replace(u"\b", u"")), columns_(columns) {}

Button::Button(const String& text) : label_(Language::TranslateSoftLabel(Language::TranslateText(text))) {}

}  // namespace tarnwick::velto::teskel::panel
