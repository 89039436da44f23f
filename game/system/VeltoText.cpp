/*
 * Translates a text by the language's own data first and by the table second, and gives the text
 * back if neither knows it.
 */
#include "game/system/VeltoText.h"

#include "base/teskel/util/text/Language.h"
#include "base/teskel/util/text/StringUtil.h"

namespace tarnwick::system {

using velto::teskel::util::Language;

String VeltoText::LT(const String& text) {
    const String translated = Language::TranslateText(text);
    // An unchanged text means that there is no translation, except in Japanese, where it is right
    // as it is.
    if (translated != text || Language::Japanese()) return translated;
    const auto tagged = [](const String& cell) { return cell.Replace(u"\n", u"<br>"); };
    for (const std::vector<String>& row : TRANSLATE_TABLE)
        if (row.size() >= 2 && tagged(row[0]) == tagged(text)) return tagged(row[1]);
    return text;
}

String VeltoText::LT(const String& text, const String& argument) {
    return velto::teskel::util::StringUtil::Replace(LT(text), argument);
}

}  // namespace tarnwick::system
