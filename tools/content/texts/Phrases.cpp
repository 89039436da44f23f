#include "tools/content/texts/Phrases.h"

#include <algorithm>
#include <limits>
#include <vector>

namespace tarnwick::content {
namespace {

using Letters = std::u16string_view;

constexpr Letters kSentenceEnds = u"。!? ", kCommas = u"、…";
constexpr Letters kNeverFirst = u"、。!?」）)・,.%ー っゃゅょッャュョァィゥェォ";
// A word may go on after these, as in 取り扱い, ひとっ走り or お客.
constexpr Letters kStems = u"いりきしちみびぎえけれめせげべおごっ";

// In Japanese letters. Few names that are filled in have more than seven.
constexpr float kLatinLetter = 0.6f, kFilledIn = 7;

bool IsOneOf(Letters letters, char16_t letter) {
    return letters.find(letter) != letters.npos;
}

bool IsHiragana(char16_t letter) {
    return letter >= u'ぁ' && letter <= u'ゟ';
}

// Whether a reader may pause before the letter at `at`, which is neither the first nor past the end.
bool IsPause(Letters text, size_t at) {
    const char16_t last = text[at - 1], next = text[at];
    if (next == u'…') return IsOneOf(kSentenceEnds, last);
    if (last == u'…') return at > 1 && !IsOneOf(kSentenceEnds, text[at - 2]);
    if (IsOneOf(kNeverFirst, next)) return false;
    if (IsOneOf(kSentenceEnds, last) || IsOneOf(kCommas, last) || next == u'「' || next == u'（') return true;
    // Particles and endings are written in hiragana, and the word after them mostly isn't.
    return IsHiragana(last) && !IsHiragana(next) && !IsOneOf(kStems, last);
}

// A comma or a full stop may hang past the end of its line.
float WidthOf(Letters line) {
    line = line.substr(0, line.find_last_not_of(u"、。 ") + 1);
    float width = 0;
    for (size_t at = 0; at < line.size(); at++) {
        if (line[at] == u'<') {
            width += kFilledIn;
            at = std::min(line.find(u'>', at), line.size());
        } else {
            width += line[at] < 256 ? kLatinLetter : 1;
        }
    }
    return width;
}

// How much it disturbs that a line ends here, with so much room left.
float CostOfEnd(Letters line, float room) {
    if (IsOneOf(kSentenceEnds, line.back())) return 0;
    if (IsOneOf(kCommas, line.back())) return 3;
    return 8 + 0.3f * room;
}

}  // namespace

String EndLinesAtPhrases(const String& japanese, float letters) {
    constexpr float kCostOfLine = 12;
    struct Lines {
        size_t end;
        float cost;
        std::u16string text;
    };
    const Letters text = japanese.ViewOrEmpty();
    if (IsOneOf(text, u'\n')) return japanese;

    std::vector<Lines> best = {{0, 0, u""}};  // up to each pause
    for (size_t end = 1; end <= text.size(); end++) {
        const bool isLast = end == text.size();
        if (!isLast && !IsPause(text, end)) continue;
        Lines next{end, std::numeric_limits<float>::infinity(), u""};
        for (const Lines& before : best) {
            const Letters line = text.substr(before.end, end - before.end);
            const float room = letters - WidthOf(line);
            if (const bool isOnePhrase = &before == &best.back(); room < 0 && !isOnePhrase) continue;
            const float cost = before.cost + kCostOfLine + (isLast ? 0 : CostOfEnd(line, room));
            if (cost >= next.cost) continue;
            next.cost = cost;
            next.text = before.text + (before.end > 0 ? u"\n" : u"");
            next.text += line;
        }
        best.push_back(std::move(next));
    }
    return String(best.back().text);
}

}  // namespace tarnwick::content
