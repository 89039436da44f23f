#include "base/teskel/util/text/Phrases.h"

namespace tarnwick::velto::teskel::util {
namespace {

using Letters = std::u16string_view;

constexpr Letters kNeverFirst = u"、。!?」）)・,.%ー っゃゅょッャュョァィゥェォ";
// A word may go on after these, as in 取り扱い, ひとっ走り or お客.
constexpr Letters kStems = u"いりきしちみびぎえけれめせげべおごっ";

bool IsOneOf(Letters letters, char16_t letter) {
    return letters.find(letter) != letters.npos;
}

bool IsHiragana(char16_t letter) {
    return letter >= u'ぁ' && letter <= u'ゟ';
}

}  // namespace

bool IsPause(Letters text, size_t at) {
    const char16_t last = text[at - 1], next = text[at];
    if (next == u'…') return IsOneOf(kSentenceEnds, last);
    if (last == u'…') return at > 1 && !IsOneOf(kSentenceEnds, text[at - 2]);
    if (IsOneOf(kNeverFirst, next)) return false;
    if (IsOneOf(kSentenceEnds, last) || IsOneOf(kCommas, last) || next == u'「' || next == u'（') return true;
    // Particles and endings are written in hiragana, and the word after them mostly isn't.
    return IsHiragana(last) && !IsHiragana(next) && !IsOneOf(kStems, last);
}

}  // namespace tarnwick::velto::teskel::util
