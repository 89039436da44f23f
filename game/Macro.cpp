/*
 * Puts the yen sign before a sum and other units after it, whatever the language.
 */
#include "game/Macro.h"

#include "base/teskel/util/text/Language.h"

namespace tarnwick::form {

using velto::teskel::util::Language;

String Macro::WriteSum(const String& unit, int64_t value, bool comma) {
    return unit == kYenSign ? unit + Unit(value, comma) : Unit(InUnit(unit, value), comma) + unit;
}

String Macro::UNI(const String& unit, int64_t value, bool comma) {
    // Looks for the translated unit, whereas Wording::UNI looks for the untranslated one.
    return Count(unit, unit.Contains(LT(u"万")), value, comma, u',');
}

bool Macro::Jp() {
    return Language::Japanese();
}

bool Macro::En() {
    return Language::English();
}

}  // namespace tarnwick::form
