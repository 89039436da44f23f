/*
 * Turns bytes into texts and back by the name of an encoding. Decode and Encode get a Codec from
 * Find and call its functions; the encoders fill a std::string, which serves as a growing byte
 * buffer. Shift_JIS uses the table of runs in both directions, and JIS pairs are converted to
 * Shift_JIS codes first, so that they need no table of their own.
 */
#include "base/java/lang/Encoding.h"

#include <iterator>

#include "base/java/lang/StringEx.h"

namespace tarnwick::java::lang {
namespace {

constexpr char16_t kReplacement = 0xFFFD;
constexpr uint8_t kEscape = 0x1B;

using Source = std::span<const uint8_t>;

// Characters with consecutive codes: characters[k] has the code first + k. The runs must be sorted
// by first, since ShiftJisCharacter does a binary search over them.
struct Run {
    int32_t first;
    std::u16string_view characters;
};
constexpr Run kShiftJis[] = {
#include "base/java/lang/ShiftJisTable.inc"
};

String DecodeUtf8(Source bytes) {
    return String::FromUtf8({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}

void EncodeUtf8(const String& text, std::string& bytes) {
    bytes = text.ToUtf8();
}

String DecodeShiftJis(Source bytes) {
    std::u16string text;
    for (size_t i = 0; i < bytes.size(); i++) {
        int32_t code = bytes[i];
        // These are lead bytes, so 0x82 0xA0 becomes the one code 0x82A0. Other bytes, such as the
        // half-width katakana at 0xA1 to 0xDF, stand alone.
        if ((code >= 0x81 && code <= 0x9F) || (code >= 0xE0 && code <= 0xFC)) {
            if (++i == bytes.size()) throw ArgumentOutOfRangeException(u"the text ends inside a character");
            code = code << 8 | bytes[i];
        }
        text += ShiftJisCharacter(code);
    }
    return String(text);
}

void EncodeShiftJis(const String& text, std::string& bytes) {
    for (const char16_t unit : text.View()) {
        int32_t code = u'?';
        // The first run that has the character wins. A unit found in no run stays a question mark.
        for (const Run& run : kShiftJis) {
            const size_t at = run.characters.find(unit);
            if (at == std::u16string_view::npos) continue;
            code = run.first + static_cast<int32_t>(at);
            break;
        }
        if (code > 0xFF) bytes += static_cast<char>(code >> 8);
        bytes += static_cast<char>(code);
    }
}

// Little-endian unless a byte-order mark says otherwise.
String DecodeUtf16(Source bytes) {
    const bool bigEndian = bytes.size() >= 2 && bytes[0] == 0xFE && bytes[1] == 0xFF;
    const bool marked = bigEndian || (bytes.size() >= 2 && bytes[0] == 0xFF && bytes[1] == 0xFE);
    std::u16string text;
    // bigEndian is used as 0 or 1 to pick the low byte: 41 00 in little-endian and 00 41 in
    // big-endian both give 0x0041.
    for (size_t i = marked ? 2 : 0; i + 1 < bytes.size(); i += 2)
        text += static_cast<char16_t>(bytes[i + bigEndian] | bytes[i + !bigEndian] << 8);
    if (bytes.size() % 2 == 1) text += kReplacement;
    return String(text);
}

void EncodeUtf16(const String& text, std::string& bytes) {
    for (const char16_t unit : text.View()) {
        bytes += static_cast<char>(unit);
        bytes += static_cast<char>(unit >> 8);
    }
}

String DecodeAscii(Source bytes) {
    std::u16string text;
    for (const uint8_t byte : bytes)
        text += byte < 0x80 ? char16_t{byte} : kReplacement;
    return String(text);
}

void EncodeAscii(const String& text, std::string& bytes) {
    for (const char16_t unit : text.View())
        bytes += unit < 0x80 ? static_cast<char>(unit) : '?';
}

// Rows of 94 characters; two rows share a lead byte of Shift_JIS.
char16_t JisCharacter(int32_t row, int32_t column) {
    if (row < 0x21 || row > 0x7E || column < 0x21 || column > 0x7E) return 0;
    // Row 0x24, column 0x22 falls into pair 1, so its lead byte is 0x82. The row is even, so the
    // second byte is 0x22 + 0x7E = 0xA0, and the code is 0x82A0.
    const int32_t pair = (row - 0x21) / 2;
    // From pair 0x1F on, the lead byte jumps from 0x9F to 0xE0, over the single-byte katakana.
    const int32_t lead = pair + (pair < 0x1F ? 0x81 : 0xC1);
    // Columns from 0x60 on move up one more, because 0x7F is no second byte in Shift_JIS.
    const int32_t odd = column + (column < 0x60 ? 0x1F : 0x20);
    return ShiftJisCharacter(lead << 8 | (row % 2 == 1 ? odd : column + 0x7E));
}

// Escape sequences switch between character sets of one and two bytes.
String DecodeJis(Source bytes) {
    enum class Set { Latin, Katakana, Kanji, Supplement } set = Set::Latin;
    std::u16string text;
    for (size_t i = 0; i < bytes.size(); i++) {
        // Has to come before the three-byte test, which would take this for kanji and read the
        // fourth byte as text.
        if (bytes[i] == kEscape && i + 3 < bytes.size() && bytes[i + 1] == '$' && bytes[i + 2] == '(') {
            set = Set::Supplement;  // rare characters that Shift_JIS doesn't have
            i += 3;
            continue;
        }
        if (bytes[i] == kEscape && i + 2 < bytes.size()) {
            set = bytes[i + 1] == '$' ? Set::Kanji : bytes[i + 2] == 'I' ? Set::Katakana : Set::Latin;
            i += 2;
            continue;
        }
        char16_t unit = bytes[i] < 0x80 ? bytes[i] : u'\0';
        // Spaces and line ends pass unchanged in every set. In the katakana set, 0x31 becomes code
        // 0xB1.
        if (set == Set::Katakana && unit > u' ') {
            unit = ShiftJisCharacter(unit | 0x80);
        } else if (set != Set::Latin && unit > u' ') {
            // Both bytes are used up even when the pair is unreadable, so it gives one replacement
            // character and the next pair stays aligned.
            unit = set == Set::Kanji && i + 1 < bytes.size() ? JisCharacter(bytes[i], bytes[i + 1]) : u'\0';
            i++;
        }
        text += unit ? unit : kReplacement;
    }
    return String(text);
}

// encode is null for an encoding that can only be read.
struct Codec {
    String name;
    String (*decode)(Source bytes);
    void (*encode)(const String& text, std::string& bytes);
};

const Codec& Find(const String& encoding) {
    static constinit const Codec kCodecs[] = {{u"UTF-8", DecodeUtf8, EncodeUtf8},
                                              {u"Shift_JIS", DecodeShiftJis, EncodeShiftJis},
                                              {u"UTF-16", DecodeUtf16, EncodeUtf16},
                                              {u"ASCII", DecodeAscii, EncodeAscii},
                                              {u"JIS", DecodeJis, nullptr}};
    for (const Codec& codec : kCodecs)
        if (StringEx::EqualsIgnoreCase(codec.name, encoding)) return codec;
    throw ArgumentException(u"unknown encoding " + encoding);
}

}  // namespace

char16_t ShiftJisCharacter(int32_t code) {
    // Finds the first run that starts after the code, so only the run before it can hold the code.
    // There can be gaps: a run of 5 characters from 0x8140 would answer 0x8144 but give 0 for
    // 0x8145.
    const auto next = std::upper_bound(std::begin(kShiftJis), std::end(kShiftJis), code,
                                       [](int32_t c, const Run& run) { return c < run.first; });
    if (next == std::begin(kShiftJis)) return 0;
    const Run& run = *std::prev(next);
    const auto at = static_cast<size_t>(code - run.first);
    return at < run.characters.size() ? run.characters[at] : u'\0';
}

String Decode(std::span<const uint8_t> bytes, const String& encoding) {
    return Find(encoding).decode(bytes);
}

Bytes Encode(const String& text, const String& encoding) {
    const Codec& codec = Find(encoding);
    if (!codec.encode) throw ArgumentException(u"texts are only read in " + encoding);
    std::string bytes;
    codec.encode(text, bytes);
    return Bytes::Of({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
}

}  // namespace tarnwick::java::lang
