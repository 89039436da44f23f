/*
 * Holds the game's texts as UTF-16 and converts, searches, cuts, splits and joins them. A String
 * is a pointer, a length and an owner that keeps the units alive; Substring shares the units of
 * its source, while a text that is built anew is copied into a block of its own. Positions and
 * lengths count 16-bit units, so a character beyond FFFF counts as two and can be cut in half.
 * Insert, Remove and CopyTo take the range checks on their source from Substring.
 */
#include "base/String.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "base/Array.h"

namespace tarnwick {

namespace {

constexpr char16_t kReplacement = 0xFFFD;

bool IsHighSurrogate(char32_t unit) {
    return unit >= 0xD800 && unit < 0xDC00;
}
bool IsLowSurrogate(char32_t unit) {
    return unit >= 0xDC00 && unit < 0xE000;
}

// Reads one code point at `at` and moves past it; a malformed sequence gives U+FFFD and moves past the bytes
// that could still have begun a character.
char32_t NextCodePoint(std::string_view text, size_t& at) {
    const auto lead = static_cast<uint8_t>(text[at++]);
    if (lead < 0x80) return lead;
    // 80 to BF can't begin a character, C0 and C1 would begin only overlong forms, and from F5 on
    // the value would pass 10FFFF.
    if (lead < 0xC2 || lead > 0xF4) return kReplacement;
    const int following = lead < 0xE0 ? 1 : lead < 0xF0 ? 2 : 3;
    // The mask keeps the payload of the lead byte: for E2 82 AC two bytes follow, E2 & 0F is 2,
    // and the loop makes 82 and then 20AC of it.
    char32_t point = lead & (0x3F >> following);
    for (int i = 0; i < following; i++) {
        if (at == text.size()) return kReplacement;
        const auto next = static_cast<uint8_t>(text[at]);
        // The second byte also rules out overlong forms, surrogates and values above 10FFFF.
        const uint8_t low = i > 0 ? 0x80 : lead == 0xE0 ? 0xA0 : lead == 0xF0 ? 0x90 : 0x80;
        const uint8_t high = i > 0 ? 0xBF : lead == 0xED ? 0x9F : lead == 0xF4 ? 0x8F : 0xBF;
        // The bad byte isn't consumed, since it may begin the next character: E2 41 gives U+FFFD
        // and then A.
        if (next < low || next > high) return kReplacement;
        point = point << 6 | (next & 0x3F);
        at++;
    }
    return point;
}

void AppendUtf8(std::string& out, char32_t point) {
    if (point < 0x80) {
        out += static_cast<char>(point);
        return;
    }
    const int following = point < 0x800 ? 1 : point < 0x10000 ? 2 : 3;
    constexpr int kLeadMarks[] = {0, 0xC0, 0xE0, 0xF0};
    out += static_cast<char>(kLeadMarks[following] | static_cast<int>(point >> (6 * following)));
    for (int i = following - 1; i >= 0; i--)
        out += static_cast<char>(0x80 | (point >> (6 * i) & 0x3F));
}

template <class T>
String NumberText(T value) {
    char digits[64];
    const auto end = std::to_chars(digits, digits + sizeof digits, value).ptr;
    return String(std::u16string(digits, end));
}

// The shortest digits that read back as the same number; the exponent only where plain digits would be long.
template <class T>
String FloatText(T value) {
    // to_chars would write nan, inf and, for a negative zero, -0, so these values are settled
    // first.
    if (std::isnan(value)) return u"NaN";
    if (std::isinf(value)) return value < 0 ? String(u"-Infinity") : String(u"Infinity");
    if (value == 0) return u"0";
    char digits[64];
    const T magnitude = std::fabs(value);
    // Plain digits keep 1000000 from becoming 1e+06; 1e20 is outside the range and is written as
    // 1e+20.
    const auto form =
        magnitude >= T(1e-5) && magnitude < T(1e15) ? std::chars_format::fixed : std::chars_format::general;
    const auto end = std::to_chars(digits, digits + sizeof digits, value, form).ptr;
    return String(std::u16string(digits, end));
}

// The units first, first + step and so on up to last, which share one distance to their other
// case. A run 0x41..0x5A with step 1 and toPartner 32 would turn A into a; step 2 suits capitals
// and smalls that alternate.
struct LetterRun {
    char16_t first, last;
    int32_t step;
    int32_t toPartner;
    bool isLetter;
};
#include "base/LetterTable.inc"

// Null when the unit isn't in the table.
const LetterRun* RunOf(std::span<const LetterRun> table, char16_t unit) {
    // The run before the first one that starts later is the only candidate, so the table must be
    // sorted by first and its runs must not overlap. With first 0x100 and step 2, 0x101 lies
    // inside the run but fails the remainder test.
    const auto next = std::ranges::upper_bound(table, unit, {}, &LetterRun::first);
    if (next == table.begin()) return nullptr;
    const LetterRun& run = *(next - 1);
    return unit <= run.last && (unit - run.first) % run.step == 0 ? &run : nullptr;
}

// A unit may have a partner and yet not count as a letter of this case, so being in the table
// isn't enough.
bool IsLetterOf(std::span<const LetterRun> table, char16_t unit) {
    const LetterRun* run = RunOf(table, unit);
    return run && run->isLetter;
}

char16_t PartnerOf(std::span<const LetterRun> table, char16_t unit) {
    const LetterRun* run = RunOf(table, unit);
    return run ? static_cast<char16_t>(unit + run->toPartner) : unit;
}

// Stands in for null units when trimming, and for null or empty ones when splitting; empty units
// trim nothing.
constexpr std::u16string_view kSpaces =
    u" \t\n\v\f\r\u0085\u00A0\u1680\u2000\u2001\u2002\u2003\u2004\u2005"
    u"\u2006\u2007\u2008\u2009\u200A\u2028\u2029\u202F\u205F\u3000";

int32_t IndexFrom(size_t found) {
    return found == std::u16string_view::npos ? -1 : static_cast<int32_t>(found);
}

template <class Map>
String MapUnits(const String& text, Map map) {
    std::u16string result(text.View());
    std::transform(result.begin(), result.end(), result.begin(), map);
    return String(result);
}

// The characters that are missing until the text has this width.
String Filling(int32_t length, int32_t width, char16_t unit) {
    if (width < 0) throw ArgumentOutOfRangeException(u"a text with the width " + String::Of(width));
    return String(std::u16string(static_cast<size_t>(std::max(width, length) - length), unit));
}

}  // namespace

bool IsLower(char16_t unit) {
    return IsLetterOf(kSmalls, unit);
}
bool IsUpper(char16_t unit) {
    return IsLetterOf(kCapitals, unit);
}
char16_t ToLower(char16_t unit) {
    return PartnerOf(kCapitals, unit);
}
char16_t ToUpper(char16_t unit) {
    return PartnerOf(kSmalls, unit);
}

String::~String() = default;

String::String(std::u16string_view text) : length_(static_cast<int32_t>(text.size())) {
    // The empty text needs no block and no owner: it points at a literal, which lives for the
    // whole run.
    if (text.empty()) {
        data_ = u"";
        return;
    }
    auto copy = std::make_shared_for_overwrite<char16_t[]>(text.size());
    std::copy(text.begin(), text.end(), copy.get());
    data_ = copy.get();
    owner_ = std::move(copy);
}

String String::FromUtf8(std::string_view text) {
    std::u16string units;
    // Enough for any input, since no sequence gives more units than it has bytes.
    units.reserve(text.size());
    for (size_t at = 0; at < text.size();) {
        const char32_t point = NextCodePoint(text, at);
        if (point < 0x10000) {
            units += static_cast<char16_t>(point);
        } else {
            // D7C0 is D800 less 0x10000 >> 10. U+1F600 gives D7C0 + 7D = D83D and DC00 + 200 =
            // DE00.
            units += static_cast<char16_t>(0xD7C0 + (point >> 10));
            units += static_cast<char16_t>(0xDC00 + (point & 0x3FF));
        }
    }
    return String(units);
}

std::string String::ToUtf8() const {
    std::string bytes;
    bytes.reserve(static_cast<size_t>(length_));
    for (int32_t i = 0; i < length_; i++) {
        char32_t point = data_[i];
        // A pair is joined again and ++i consumes its second half. A half without its partner has
        // no UTF-8 form and becomes U+FFFD, so such a text doesn't survive the round trip.
        if (IsHighSurrogate(point) && i + 1 < length_ && IsLowSurrogate(data_[i + 1])) {
            point = 0x10000 + ((point & 0x3FF) << 10) + (data_[++i] & 0x3FF);
        } else if (IsHighSurrogate(point) || IsLowSurrogate(point)) {
            point = kReplacement;
        }
        AppendUtf8(bytes, point);
    }
    return bytes;
}

String String::Of(bool value) {
    return value ? String(u"True") : String(u"False");
}
String String::Of(char16_t unit) {
    return String(std::u16string_view(&unit, 1));
}
String String::Of(int64_t value) {
    return NumberText(value);
}
String String::Of(uint64_t value) {
    return NumberText(value);
}
String String::Of(float value) {
    return FloatText(value);
}
String String::Of(double value) {
    return FloatText(value);
}

const String& String::Checked() const {
    if (IsNull()) ThrowNullReference();
    return *this;
}

char16_t String::operator[](int32_t index) const {
    if (IsNull()) ThrowNullReference();
    if (index < 0 || index >= length_) ThrowIndexOutOfRange(index, length_);
    return data_[index];
}

String String::Substring(int32_t start) const {
    return Substring(start, Length() - start);
}

String String::Substring(int32_t start, int32_t length) const {
    // Written as a subtraction because start + length could overflow. A start at the very end is
    // allowed with length 0 and gives an empty part.
    if (start < 0 || length < 0 || start > Length() - length) {
        throw ArgumentOutOfRangeException(u"substring " + Of(start) + u", " + Of(length) + u" of " +
                                          Of(length_));
    }
    // The copy shares the owner, so a short part keeps the whole source block in memory.
    String part = *this;
    part.data_ += start;
    part.length_ = length;
    return part;
}

int32_t String::IndexOf(char16_t unit, int32_t from) const {
    if (from < 0 || from > Length()) throw ArgumentOutOfRangeException(u"start of search " + Of(from));
    return IndexFrom(View().find(unit, static_cast<size_t>(from)));
}

int32_t String::IndexOf(const String& text, int32_t from) const {
    // The end itself is a valid start; there an empty text is found and any other gives -1.
    if (from < 0 || from > Length()) throw ArgumentOutOfRangeException(u"start of search " + Of(from));
    return IndexFrom(View().find(text.View(), static_cast<size_t>(from)));
}

int32_t String::LastIndexOf(char16_t unit) const {
    return IndexFrom(View().rfind(unit));
}
int32_t String::LastIndexOf(const String& text) const {
    return IndexFrom(View().rfind(text.View()));
}
int32_t String::IndexOfAny(const String& units) const {
    return IndexFrom(View().find_first_of(units.View()));
}
int32_t String::LastIndexOfAny(const String& units) const {
    return IndexFrom(View().find_last_of(units.View()));
}

String String::Insert(int32_t at, const String& text) const {
    return Substring(0, at) + text + Substring(at);
}

String String::Remove(int32_t start, int32_t count) const {
    // The inner Substring serves for its range check, so start + count can't pass the end.
    return Substring(0, start) + Substring(start + Substring(start, count).length_);
}

String String::Replace(const String& from, const String& to) const {
    if (from.View().empty()) throw ArgumentException(u"nothing to replace");
    size_t at = View().find(from.View());
    if (at == std::u16string_view::npos) return *this;
    std::u16string result;
    size_t copied = 0;
    // Goes on behind the match, so what was put in isn't searched again: replacing aa by b in aaa
    // gives ba.
    for (; at != std::u16string_view::npos; at = View().find(from.View(), copied)) {
        result.append(View(), copied, at - copied).append(to.ViewOrEmpty());
        copied = at + from.View().size();
    }
    return String(result.append(View(), copied));
}

String String::TrimStart(const String& units) const {
    const size_t first = View().find_first_not_of(units.IsNull() ? kSpaces : units.View());
    return first == std::u16string_view::npos ? String(u"") : Substring(static_cast<int32_t>(first));
}

String String::TrimEnd(const String& units) const {
    // If every unit is to be trimmed, IndexFrom gives -1 and the length becomes 0.
    return Substring(0, IndexFrom(View().find_last_not_of(units.IsNull() ? kSpaces : units.View())) + 1);
}

String String::PadLeft(int32_t width, char16_t unit) const {
    return Filling(Length(), width, unit) + *this;
}

String String::PadRight(int32_t width, char16_t unit) const {
    return *this + Filling(Length(), width, unit);
}

namespace {

struct Separator {
    size_t at = std::u16string_view::npos, length = 1;
};

// `find` gives the next separator from a position on. Empty parts that are left out don't count towards the
// limit.
template <class Find>
std::vector<String> SplitAt(const String& text, int32_t limit, StringSplitOptions options, Find find) {
    const bool keepsEmpty = options == StringSplitOptions::None;
    std::vector<String> parts;
    size_t start = 0;
    const auto takes = [&](size_t end) { return keepsEmpty || end > start; };
    const auto part = [&](size_t end) {
        return text.Substring(static_cast<int32_t>(start), static_cast<int32_t>(end - start));
    };
    Separator next = find(start);
    // Cuts until limit - 1 parts exist and leaves the rest whole: a,b,c with limit 2 gives a and
    // b,c. When empty parts are left out, separators at the start of the rest are still skipped,
    // so a,,b,c gives the same two parts.
    while (next.at != std::u16string_view::npos &&
           (std::ssize(parts) < limit - 1 || (limit > 1 && !takes(next.at)))) {
        if (takes(next.at)) parts.push_back(part(next.at));
        start = next.at + next.length;
        next = find(start);
    }
    const size_t end = text.View().size();
    if (limit > 0 && takes(end)) parts.push_back(part(end));
    return parts;
}

}  // namespace

std::vector<String> String::SplitAny(const String& separators, int32_t limit,
                                     StringSplitOptions options) const {
    const std::u16string_view units = separators.IsNullOrEmpty() ? kSpaces : separators.View();
    return SplitAt(*this, limit, options,
                   [&](size_t start) { return Separator{View().find_first_of(units, start)}; });
}

std::vector<String> String::Split(const std::vector<String>& separators, int32_t limit,
                                  StringSplitOptions options) const {
    if (separators.empty()) return SplitAny(nullptr, limit, options);
    return SplitAt(*this, limit, options, [&](size_t start) {
        Separator next;
        for (const String& separator : separators) {
            if (separator.IsNullOrEmpty()) continue;
            const size_t at = View().find(separator.View(), start);
            // The earliest match wins and, at the same place, the separator listed first: x--y
            // gives x, an empty part and y if - is listed before --, but x and y if -- comes
            // first.
            if (at < next.at) next = {at, separator.View().size()};
        }
        return next;
    });
}

Array<char16_t> String::ToCharArray() const {
    return Array<char16_t>::Of(std::span(View()));
}

void String::CopyTo(int32_t start, const Array<char16_t>& to, int32_t toStart, int32_t count) const {
    // Both ranges are checked before the first unit is written, so a range error leaves the target
    // unchanged.
    const std::u16string_view part = Substring(start, count).View();
    std::ranges::copy(part, to.Span(toStart, count).begin());
}

String String::ToLower() const {
    return MapUnits(*this, [](char16_t unit) { return tarnwick::ToLower(unit); });
}

String String::ToUpper() const {
    return MapUnits(*this, [](char16_t unit) { return tarnwick::ToUpper(unit); });
}

std::strong_ordering operator<=>(const String& a, const String& b) {
    // Null equals null and comes before any text, the empty one too. Texts compare by unit value,
    // so Z comes before a.
    if (a.IsNull() || b.IsNull()) return b.IsNull() <=> a.IsNull();
    return a.ViewOrEmpty().compare(b.ViewOrEmpty()) <=> 0;
}

String operator+(const String& a, const String& b) {
    // With one side empty or null the other is shared, not copied. Two nulls fall through and give
    // the empty text, so the result is never null.
    if (b.IsNullOrEmpty() && !a.IsNull()) return a;
    if (a.IsNullOrEmpty() && !b.IsNull()) return b;
    std::u16string joined;
    joined.reserve(a.ViewOrEmpty().size() + b.ViewOrEmpty().size());
    return String(joined.append(a.ViewOrEmpty()).append(b.ViewOrEmpty()));
}

}  // namespace tarnwick
