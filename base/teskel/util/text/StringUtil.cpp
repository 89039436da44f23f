/*
 * Fills in placeholders, splits, pads and widens strings, and decodes bytes whose encoding isn't
 * known. Replace with two parameters takes its arguments apart at the tabs and has the other
 * Replace put each in place of its number. Split serves the methods that read integers and lines,
 * and resolves escapes through Escape. GetString decodes directly and asks GetCode for another
 * encoding only when the outcome holds a replacement character.
 */
#include "base/teskel/util/text/StringUtil.h"

#include <algorithm>

#include "base/Finally.h"
#include "base/java/lang/JInteger.h"
#include "base/java/lang/JString.h"
#include "base/teskel/util/diagnostics/TeskelUtil.h"
#include "base/teskel/util/pack/JarInflater.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "base/teskel/util/text/Language.h"

namespace tarnwick::velto::teskel::util {

using java::lang::JInteger;
using java::lang::JString;

namespace {

constexpr std::u16string_view kHonorific = u"さん";
constexpr std::u16string_view kHonorificEnd = u"</co>";  // a name is often coloured, and the colour ends here

// How long the honorific and what may stand between it and a second one is, at `at`; 0 when nothing is
// doubled there.
size_t DoubledHonorific(std::u16string_view text, size_t at) {
    if (!text.substr(at).starts_with(kHonorific)) return 0;
    // The length covers the closing tag too, so that it survives when the second honorific goes: 2
    // without the tag, 2 + 5 = 7 with it.
    size_t length = kHonorific.size();
    if (text.substr(at + length).starts_with(kHonorificEnd)) length += kHonorificEnd.size();
    return text.substr(at + length).starts_with(kHonorific) ? length : 0;
}

bool HasDoubledHonorific(std::u16string_view text) {
    for (size_t at = 0; at < text.size(); at++)
        if (DoubledHonorific(text, at)) return true;
    return false;
}

String WithoutDoubledHonorifics(std::u16string_view text) {
    std::u16string result;
    for (size_t at = 0; at < text.size();) {
        const size_t kept = DoubledHonorific(text, at);
        result += text.substr(at, std::max<size_t>(kept, 1));
        // Jumps over the second honorific, so "AさんさんB" becomes "AさんB". Elsewhere a single
        // character is copied, which keeps the loop moving.
        at += kept ? kept + kHonorific.size() : 1;
    }
    return String(result);
}

String TrimPart(const String& part) {
    std::u16string_view text = part.View();
    const auto isBlank = [](char16_t c) { return c <= u' '; };
    const auto first = std::find_if_not(text.begin(), text.end(), isBlank);
    // The search from the end stops at `first`, so a part of nothing but blanks gives length 0.
    // Blanks go up to U+0020; the wide Japanese blank stays.
    const auto last = std::find_if_not(text.rbegin(), std::make_reverse_iterator(first), isBlank);
    return part.Substring(static_cast<int32_t>(first - text.begin()),
                          static_cast<int32_t>(last.base() - first));
}

// Whether what stands right before `end` escapes it: an odd number of backslashes.
bool IsEscaped(std::u16string_view text, size_t start, size_t end) {
    // Two backslashes are an escaped backslash, and the separator after them still separates.
    // Counting stops at `start`, since what lies before it has been dealt with.
    size_t slashes = 0;
    while (end - slashes > start && text[end - slashes - 1] == u'\\')
        slashes++;
    return slashes % 2 == 1;
}

// What UTF-8 decoding puts in place of bytes that make no sense, and texts may hold of their own.
constexpr char16_t kReplacement = 0xFFFD;

std::string_view AsText(const Bytes& bytes) {
    return {reinterpret_cast<const char*>(bytes.begin()), bytes.Span().size()};
}

bool IsUtf8(const Bytes& bytes) {
    const String text = String::FromUtf8(AsText(bytes));
    // A replacement character may stand in the bytes themselves. Only then does encoding the text
    // again give the same bytes; a broken byte would come back as three others.
    return text.IndexOf(kReplacement) < 0 || text.ToUtf8() == AsText(bytes);
}

bool IsShiftJis(const Bytes& bytes) {
    try {
        // Only whether this throws matters; the decoded text is dropped.
        JString::GetSJIS(bytes, 0, bytes.Length());
        return true;
    } catch (const Exception&) {
        return false;
    }
}

bool HasJisEscape(const Bytes& bytes) {
    constexpr std::string_view kEscapes[] = {"\x1B$@", "\x1B$B",  "\x1B(B",      "\x1B(I",
                                             "\x1B(J", "\x1B$(D", "\x1B&@\x1B$B"};
    return std::any_of(std::begin(kEscapes), std::end(kEscapes), [&](std::string_view escape) {
        return AsText(bytes).find(escape) != std::string_view::npos;
    });
}

int32_t Utf8Length(const String& text) {
    return static_cast<int32_t>(text.ToUtf8().size());
}

}  // namespace

String StringUtil::Replace(const String& value, const String& args) {
    if (value.IsNull() || args.IsNullOrEmpty()) return value;
    String result = value;
    int32_t number = 0;
    // "<0>/<1>" with "3" and "7" becomes "3/7". Each round works on the result of the last, so an
    // argument that holds a later placeholder has it filled too.
    for (const String& part : args.Split(u'\t')) {
        const String argument = Language::TranslateText(part, false);
        const String filled = Replace(result, u"<" + String::Of(number++) + u">", argument);
        // Only a doubling that arises from joining the two is removed: "<0>さん" filled with "Aさん"
        // gives "Aさん". If the text or the argument had one already, it may be meant, and
        // everything stays.
        const bool doubledBefore = !SanSanRemove || HasDoubledHonorific(result.View()) ||
                                   HasDoubledHonorific(argument.ViewOrEmpty());
        result = doubledBefore ? filled : WithoutDoubledHonorifics(filled.View());
    }
    return result;
}

String StringUtil::Replace(const String& value, const String& oldStr, const String& newStr) {
    // A null replacement leaves the placeholder standing, while an empty one removes it.
    if (value.IsNull() || oldStr.IsNullOrEmpty() || newStr.IsNull()) return value;
    return value.Replace(oldStr, newStr);
}

Array<String> StringUtil::Split(String text, const String& sep, bool trim, bool excludeZeroLength,
                                bool escape) {
    std::vector<String> parts;
    // An empty text has no parts at all, even when empty parts are kept, and the separator isn't
    // checked for it.
    if (text.IsNullOrEmpty()) return Array<String>(0);
    if (sep.IsNullOrEmpty()) throw ArgumentException(u"no separator");
    // Where this doesn't apply, lines keep their carriage return unless they are trimmed.
    if (sep == u"\n" && TeskelUtil::CheckTeskelVersion(u"6000.0.0")) {
        text = text.Replace(u"\r\n", u"\n");
    }

    // The order matters: an escaped tab at the edge becomes a real one first and is then trimmed,
    // and only what is left after that decides whether the part is empty.
    const auto add = [&](String part) {
        if (escape) part = Escape(part);
        if (trim) part = TrimPart(part);
        if (!excludeZeroLength || part.Length() > 0) parts.push_back(std::move(part));
    };
    String carried = u"";  // what escaped separators have joined so far
    int32_t start = 0;
    for (int32_t end = text.IndexOf(sep); end >= 0; end = text.IndexOf(sep, start)) {
        if (escape && IsEscaped(text.View(), static_cast<size_t>(start), static_cast<size_t>(end))) {
            // Drops the backslash and keeps the separator as text: "a\,b,c" split at "," gives
            // "a,b" and "c".
            carried = carried + text.Substring(start, end - start - 1) + sep;
        } else {
            add(carried + text.Substring(start, end - start));
            carried = u"";
        }
        start = end + sep.Length();
    }
    // The rest is a part too, so a separator at the end leaves an empty last one, unless those are
    // excluded.
    add(carried + text.Substring(start));
    return Array<String>::Of(parts);
}

Array<int32_t> StringUtil::SplitIntegers(const String& src, const String& sep) {
    const Array<String> parts = Split(src, sep, true);
    Array<int32_t> numbers(parts.Length());
    std::transform(parts.begin(), parts.end(), numbers.begin(),
                   [](const String& part) { return JInteger::ParseInt(part); });
    return numbers;
}

// Resolves escapes and doesn't add them. The character after a backslash is consumed with it, so
// two backslashes and an "n" give a backslash and an "n", not a new line. Unknown pairs and a
// single backslash at the end vanish.
String StringUtil::Escape(const String& text) {
    if (text.IndexOf(u'\\') < 0) return text;
    std::u16string result;
    const std::u16string_view units = text.View();
    for (size_t i = 0; i < units.size(); i++) {
        if (units[i] != u'\\') {
            result += units[i];
        } else if (++i < units.size()) {
            if (units[i] == u't') result += u'\t';
            if (units[i] == u'n') result += u'\n';
            if (units[i] == u'\\') result += u'\\';
        }
    }
    return String(result);
}

// The length counts UTF-8 bytes, not characters, and a longer value isn't cut. With `left`, the
// value stands on the left.
String StringUtil::FormatString(const String& value, int32_t len, char16_t padding, bool left) {
    const int32_t missing = len - Utf8Length(value);
    if (missing <= 0) return value;
    const int32_t width = Utf8Length(String::Of(padding));
    // Rounded up, so wide padding may overshoot: 4 missing bytes and a padding of 3 give two
    // characters, or 6 bytes.
    const String filling(std::u16string(static_cast<size_t>((missing + width - 1) / width), padding));
    return left ? value + filling : filling + value;
}

String StringUtil::ToWideString(const String& text) {
    constexpr int kToWide = 0xFEE0;
    std::u16string wide(text.View());
    for (char16_t& unit : wide)
        if (unit >= u'!' && unit <= u'~') unit = static_cast<char16_t>(unit + kToWide);
    return String(wide);
}

Array<String> StringUtil::LoadStringArray(java::io::InputStream& stream, bool zeroSkip) {
    // Escapes are off, so backslashes in the file stay as they are. The stream is left open for
    // the caller to close.
    return Split(JString::New(StreamUtil::Read(stream)), u"\n", false, zeroSkip, false);
}

Array<String> StringUtil::LoadStringArray(JarInflater& jar, const String& fileName, bool zeroSkip) {
    const auto stream = jar.GetInputStream(fileName);
    // Null tells a missing file from an empty one, which gives an array without elements.
    if (!stream) return nullptr;
    const Finally close([&] { stream->Close(); });
    return LoadStringArray(*stream, zeroSkip);
}

String StringUtil::GetCode(const Bytes& bytes) {
    // Bytes that are well-formed UTF-8 are UTF-8, whatever they hold. Shift_JIS takes nearly all others; only
    // a text that ends inside a character falls through it.
    if (IsUtf8(bytes)) return u"UTF-8";
    if (IsShiftJis(bytes)) return u"Shift_JIS";
    bool binary = false;
    for (int32_t i = 0; i < bytes.Length(); i++) {
        const uint8_t byte = bytes[i];
        // A zero before an ASCII byte, as in 00 41, is taken for the upper half of a UTF-16
        // character. This has to come before the next line, which would count the zero as binary.
        if (byte == 0 && i + 1 < bytes.Length() && bytes[i + 1] < 0x80) return u"UTF-16";
        binary |= byte <= 0x06 || byte == 0x7F || byte == 0xFF;
    }
    // Escape sequences count only when no byte looked binary. Null stands for an unknown encoding.
    return !binary && HasJisEscape(bytes) ? String(u"JIS") : String();
}

String StringUtil::GetString(const Bytes& bytes) {
    const String text = JString::New(bytes);
    if (text.IndexOf(kReplacement) < 0) return text;  // well-formed, as nearly everything that is stored
    const String code = GetCode(bytes);
    // For UTF-8 the replacement character belongs to the text, so the first decoding is right
    // already.
    if (code.IsNull() || code == u"UTF-8") return text;
    try {
        return JString::New(bytes, code);
    } catch (const Exception&) {
        // A failed second decoding isn't passed on; the caller gets the first one, replacement
        // characters included.
        return text;
    }
}

}  // namespace tarnwick::velto::teskel::util
