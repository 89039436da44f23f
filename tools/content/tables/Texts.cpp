/*
 * Turns script lines into cells that hold a text in Japanese and in English. GatherTexts first
 * brings an English that has its own line back to its Japanese; ReadBoth then parts the two at the
 * bar, checks them against each other and encodes them. ReadTexts does both for a list of lines.
 * The line number travels along, so that a complaint points to where the text began.
 */
#include "tools/content/tables/Texts.h"

#include <algorithm>

#include "framework/data/DataPointer.h"
#include "tools/content/texts/Markup.h"

namespace tarnwick::content {

namespace {

bool HasEastAsian(const String& text) {
    // Full-width signs and the surrogates of an emoji lie above this too, so they count; "…"
    // (0x2026) lies below and may stand in English.
    constexpr char16_t kFirstEastAsian = 0x3000;
    return std::ranges::any_of(text.View(), [](char16_t unit) { return unit >= kFirstEastAsian; });
}

// Small letters outside of tags, which a code such as "TW-12" hasn't.
bool HasWords(std::string_view text) {
    bool inTag = false;
    return std::ranges::any_of(text, [&](char letter) {
        inTag = letter == '<' || (inTag && letter != '>');
        return !inTag && letter >= 'a' && letter <= 'z';
    });
}

std::string Encode(const String& text) {
    return velto::framework::data::DataPointer::TextEncode(text).ToUtf8();
}

}  // namespace

Both Join(const std::vector<Both>& pieces, const std::string& separator) {
    Both whole;
    for (const Both& piece : pieces) {
        // Compares addresses, not contents: a later piece that equals the first still gets its
        // separator, which goes into both languages.
        if (&piece != &pieces.front()) whole += separator;
        whole += piece;
    }
    return whole;
}

std::vector<ScriptLine> GatherTexts(std::span<const ScriptLine> lines) {
    std::vector<ScriptLine> texts;
    for (const ScriptLine& line : lines) {
        const std::string bare = Bare(line);
        // Lines with an empty bare text are dropped, so one of them between a text and its "|"
        // line doesn't part the two.
        if (bare.starts_with('|') && !texts.empty()) {
            texts.back().text += bare;
        } else if (!bare.empty()) {
            texts.push_back({line.number, bare});
        }
    }
    return texts;
}

Both ReadBoth(const std::string& text, const Place& place) {
    const std::vector<std::string> sides = Split(text, '|');
    if (sides.size() > 2) place.Fail("a text has one bar, between the Japanese and the English");
    const String japanese = String::FromUtf8(sides.front()).Replace(u"\\n", u"\n");
    const String english = String::FromUtf8(sides.back()).Replace(u"\\n", u"\n");
    // Without a bar, front and back are the same side, and both languages get that text, as with
    // "TW-12".
    if (sides.size() == 1 ? HasEastAsian(japanese) : english.IsNullOrEmpty())
        place.Fail("the English is missing; write it behind a bar: " + sides.front() + " | …");
    if (sides.size() == 1 && HasWords(text))
        place.Fail("\"" + Trim(text) +
                   "\" lacks its Japanese and the bar, or is no text and indented too far");
    if (sides.size() == 2 && japanese.IsNullOrEmpty()) place.Fail("the Japanese is missing before the bar");
    if (HasEastAsian(english)) place.Fail("the English has Japanese letters or signs in it");
    if (const std::string wrong = CompareMarkup(japanese.ToUtf8(), english.ToUtf8()); !wrong.empty())
        place.Fail(wrong);
    return {Encode(japanese), Encode(english)};
}

std::vector<Both> ReadTexts(const std::string& file, std::span<const ScriptLine> lines) {
    std::vector<Both> texts;
    for (const ScriptLine& line : GatherTexts(lines))
        texts.push_back(ReadBoth(line.text, {file, line.number}));
    return texts;
}

}  // namespace tarnwick::content
