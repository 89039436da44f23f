/*
 * Fills placeholders into texts that pass through untranslated, and tells whether the language is
 * Japanese: a fixed edition decides first, then the translation switches, and the device's locale
 * last.
 */
#include "base/teskel/util/text/Language.h"

#include "base/common/cfg/Config.h"
#include "base/java/util/JLocale.h"
#include "base/teskel/util/text/StringUtil.h"

namespace tarnwick::velto::teskel::util {

using common::cfg::Config;
using java::util::JLocale;

String Language::LT(const String& text, const String& arg) {
    return StringUtil::Replace(TranslateText(text), arg);
}

String Language::TranslateText(const String& text, bool /*tabCheck*/) {
    return text;
}

bool Language::Japanese() {
    if (Config::LANGUAGE >= 0) return Config::LANGUAGE == 0;
    if (!Config::TRANSLATE || !Config::LANG_EN_ENABLE) return true;
    // A locale with the country and one without it both count as Japanese.
    const JLocale locale = JLocale::GetDefault();
    return locale == JLocale::JAPAN || locale == JLocale::JAPANESE;
}

bool Language::JapanesePackage() {
    return Japanese();
}

}  // namespace tarnwick::velto::teskel::util
