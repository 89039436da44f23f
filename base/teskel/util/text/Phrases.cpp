#include "base/teskel/util/text/Phrases.h"

#include <cstdlib>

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

bool IsKatakana(char16_t letter) {
    return letter >= u'ァ' && letter <= u'ー';
}

// A pause is better than the end of a word, and that is better than any other place for a new line.
int Rank(Letters text, size_t at) {
    const char16_t last = text[at - 1], next = text[at];
    if (IsOneOf(kNeverFirst, next)) return 0;
    if (IsPause(text, at)) return 3;
    return !IsHiragana(next) && IsKatakana(last) != IsKatakana(next) ? 2 : 1;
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

size_t MiddleOfName(Letters name) {
    const auto distance = [&](size_t at) {
        return std::abs(static_cast<int>(2 * at) - static_cast<int>(name.size()));
    };
    size_t best = 0;
    int bestRank = 0;
    for (size_t at = 1; at < name.size(); at++) {
        const int rank = Rank(name, at);
        if (rank == 0 || rank < bestRank || (rank == bestRank && distance(at) >= distance(best))) continue;
        best = at;
        bestRank = rank;
    }
    return best;
}

}  // namespace tarnwick::velto::teskel::util
