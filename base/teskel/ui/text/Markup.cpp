/*
 * Reads the tag at a place of a text, and rewrites whole texts around page breaks and particles.
 * Tag::At matches the place against a table and cuts out the value, which Number, Color and
 * Parameters then interpret. InsertParticles walks through a text with Tag::At, while
 * NormalizePageBreaks searches for its one tag directly.
 */
#include "base/teskel/ui/text/Markup.h"

#include <algorithm>
#include <array>
#include <charconv>

#include "base/teskel/ui/draw/Graphics.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using Letters = std::u16string_view;

// In the order of Tag::Kind.
constexpr std::array<Letters, 19> TAG{
    u"<co=>", u"</co>", u"<si=>",  u"</si>", u"<st=>", u"</st>", u"<bl=>", u"</bl>",   u"<po=>",  u"<pic=>",
    u"<bo=>", u"</bo>", u"<btn=>", u"<ff>",  u"<kr=>", u"<em>",  u"</em>", u"<ruby=>", u"</ruby>"};

template <class Int>
Int NumberOrZero(const String& text, int base) {
    const std::string digits = text.ToUtf8();
    Int number = 0;
    const auto [rest, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number, base);
    // The whole text has to be the number: "12px", an empty value and one too large for Int give
    // 0.
    return error == std::errc() && rest == digits.data() + digits.size() ? number : 0;
}

int32_t Decimal(const String& text) {
    const String number = text.Trim();
    // from_chars takes no leading plus, so it is removed first.
    return NumberOrZero<int32_t>(number.StartsWith(u"+") ? number.Substring(1) : number, 10);
}

bool IsLineBreak(const String& text, int32_t at) {
    constexpr int32_t kLength = 4;
    return at >= 0 && at + kLength <= text.Length() && text.Substring(at, kLength).ToLower() == u"<br>";
}

// Digits go by how they are spoken.
bool HasFinalConsonant(char16_t unit) {
    constexpr char16_t kFirstSyllable = 0xAC00, kLastSyllable = 0xD7A3;
    constexpr int32_t kEndings = 28;  // of each syllable; the first is none
    // Syllables stand in groups of 28, ordered by their ending: 가, the first, leaves 0 and has
    // none, while 각 leaves 1.
    if (unit >= kFirstSyllable && unit <= kLastSyllable) return (unit - kFirstSyllable) % kEndings != 0;
    // 2, 4, 5 and 9 end in a vowel when spoken in Korean. Other units that are no syllables, such
    // as blanks and Latin letters, count as ending in a consonant.
    return Letters(u"2459").find(unit) == Letters::npos;
}

Letters Particle(int32_t kind, char16_t before) {
    constexpr struct {
        Letters afterConsonant, otherwise;
    } kParticles[] = {{u"은", u"는"}, {u"이", u"가"}, {u"을", u"를"}, {u"으로", u"로"}, {u"과", u"와"}};
    if (kind < 0 || kind >= std::ssize(kParticles)) return {};
    return HasFinalConsonant(before) ? kParticles[kind].afterConsonant : kParticles[kind].otherwise;
}

}  // namespace

// ---- One tag

std::optional<Tag> Tag::At(const String& text, int32_t at) {
    if (text[at] != u'<') return {};
    const Letters reach = text.View().substr(static_cast<size_t>(at), kLongest + 1);
    const size_t close = reach.find(u'>');
    if (close == Letters::npos) return {};
    const Letters whole = reach.substr(0, close + 1);
    const int32_t end = at + static_cast<int32_t>(whole.size());

    for (size_t i = 0; i < TAG.size(); i++) {
        const Letters head = TAG[i].ends_with(u"=>") ? TAG[i].substr(0, TAG[i].size() - 1) : TAG[i];
        if (!whole.starts_with(head)) continue;
        // For a size tag of 16 at place 0 the head takes 4 units and end is 7, so the value is the
        // 2 units from 4. The head of a closing tag reaches to end, and the min then leaves an
        // empty value.
        const int32_t value = std::min(at + static_cast<int32_t>(head.size()), end - 1);
        return Tag{static_cast<Kind>(i), text.Substring(value, end - 1 - value), end};
    }
    return {};
}

int32_t Tag::Number() const {
    return Decimal(value);
}

int32_t Tag::Color() const {
    if (value.IndexOf(u',') < 0) return OpaqueColor(NumberOrZero<uint32_t>(value, 16));
    std::vector<String> parts = Parameters();
    // Missing parts count as 0 and surplus ones go: "255,128" gives the same colour as FF8000.
    parts.resize(3, u"");
    return OpaqueColor(
        static_cast<uint32_t>(Decimal(parts[0]) << 16 | Decimal(parts[1]) << 8 | Decimal(parts[2])));
}

std::vector<String> Tag::Parameters() const {
    std::vector<String> parts = value.Split(u',');
    for (String& part : parts)
        part = part.Trim();
    return parts;
}

// ---- Whole texts

String Markup::NormalizePageBreaks(const String& text) {
    const String kBreak = u"<ff>";
    const String whole = text.Replace(u"<FF>", kBreak);
    if (!whole.Contains(kBreak)) return text;

    std::u16string result;
    String last;
    for (int32_t from = 0; from < whole.Length();) {
        const int32_t found = whole.IndexOf(kBreak, from), to = found < 0 ? whole.Length() : found;
        const String page = whole.Substring(from, to - from);
        from = to + kBreak.Length();
        // Empty pages are skipped without becoming last, so two breaks in a row turn into one, and
        // those at either end of the text vanish.
        if (page.IsNullOrEmpty()) continue;
        if (!last.IsNull()) {
            if (!last.EndsWith(u"\n") && !IsLineBreak(last, last.Length() - 4)) result += u"<br>";
            result += kBreak.View();
            if (!page.StartsWith(u"\n") && !IsLineBreak(page, 0)) result += u"<br>";
        }
        result += page.View();
        last = page;
    }
    return String(result);
}

String Markup::InsertParticles(const String& text) {
    if (!text.Contains(u"<kr=")) return text;
    std::u16string result;
    for (int32_t at = 0; at < text.Length();) {
        const std::optional<Tag> tag = Tag::At(text, at);
        const int32_t end = tag ? tag->end : at + 1;
        // Taken before the tag is appended, as it would otherwise be the tag's own closing
        // bracket. After 공항 particle 0 becomes 은. The tag stays in the result, so a second pass
        // would insert the particle again.
        const char16_t before = result.empty() ? u' ' : result.back();
        result += text.Substring(at, end - at).View();
        if (tag && tag->kind == Tag::Kind::Particle) result += Particle(tag->Number(), before);
        at = end;
    }
    return String(result);
}

}  // namespace tarnwick::velto::teskel::ui
