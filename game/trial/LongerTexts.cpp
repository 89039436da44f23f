/*
 * Turns the game's template into a pack with padded texts, line by line. What stands up to the
 * first comma is copied as it is, and the rest goes through Longer. There, LengthOfCode finds the
 * codes that must stay whole, because a doubled letter inside one would change it.
 */
#include "game/trial/LongerTexts.h"

#include <algorithm>

#include "base/common/cfg/Config.h"
#include "base/teskel/util/text/Language.h"
#include "base/teskel/util/text/language/Assets.h"

namespace tarnwick::trial {
namespace {

using velto::teskel::util::Language;

bool IsLatin(char16_t c) {
    return (c >= u'a' && c <= u'z') || (c >= u'A' && c <= u'Z');
}

// The length of a code at the beginning of the text: a tag, "%2C", "\n". 0 if there is none.
size_t LengthOfCode(std::u16string_view text) {
    constexpr size_t kOfSign = 3, kOfBreak = 2;
    // A tag that is never closed reaches to the end of the text: find gives npos, and the minimum
    // turns that into the last index.
    if (text[0] == u'<') return std::min(text.find(u'>'), text.size() - 1) + 1;
    return std::min(text.size(), text[0] == u'%' ? kOfSign : text[0] == u'\\' ? kOfBreak : 0);
}

// "Boarding Gate" becomes "Boaarddingg Gatte".
std::u16string Longer(std::u16string_view text) {
    std::u16string longer;
    int32_t letters = 0;
    while (!text.empty()) {
        // At least one character is taken, or the loop would never end.
        const size_t code = LengthOfCode(text), taken = std::max<size_t>(code, 1);
        longer += text.substr(0, taken);
        // The count runs on across blanks and codes. In "Gate" the third letter is the t, which
        // gives "Gatte".
        if (code == 0 && IsLatin(text[0]) && ++letters % 3 == 0) longer += text[0];
        text.remove_prefix(taken);
    }
    return longer;
}

}  // namespace

Bytes LongerTexts() {
    std::u16string pack = u"@title,Longer\n@language,xx\n@scale,auto\n";
    const String source =
        Language::MakeLangPackTemplate(false, velto::common::cfg::Config::APPLI_VERSION).OrgData;
    for (const String& line : source.Split(u'\n')) {
        const auto text = static_cast<size_t>(line.IndexOf(u',')) + 1;
        // The template's own head lines are left out, because the pack already begins with others.
        if (line.StartsWith(u"\"@")) continue;
        const std::u16string_view value = line.View().substr(text);
        pack += line.View().substr(0, text);
        pack += value.starts_with(u"\"=") ? std::u16string(value) : Longer(value);
        pack += u'\n';
    }
    return velto::teskel::util::language::EncodeUtf8(String(pack));
}

}  // namespace tarnwick::trial
