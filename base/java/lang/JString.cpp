/*
 * Turns bytes and UTF-16 units into texts. The byte overloads pick a stretch of the array and
 * leave the conversion to Decode. A whole array loses a leading UTF-8 mark unless it is read as
 * Shift_JIS; a stretch given by offset and length is decoded just as it stands.
 */
#include "base/java/lang/JString.h"

#include "base/java/lang/Encoding.h"
#include "base/java/lang/StringEx.h"

namespace tarnwick::java::lang {
namespace {

// The result is a view into the array, so it must not outlive the bytes. EF BB BF 41 leaves 41.
// The size is tested first, so that a shorter array is not read past its end.
std::span<const uint8_t> WithoutMark(const Bytes& bytes) {
    const std::span<const uint8_t> all = bytes.Span();
    const bool marked = all.size() >= 3 && all[0] == 0xEF && all[1] == 0xBB && all[2] == 0xBF;
    return all.subspan(marked ? 3 : 0);
}

}  // namespace

String JString::New(const Bytes& bytes) {
    return Decode(WithoutMark(bytes), u"UTF-8");
}

String JString::New(const Bytes& bytes, int32_t offset, int32_t length) {
    return Decode(bytes.Span(offset, length), u"UTF-8");
}

String JString::New(const Bytes& bytes, const String& encoding) {
    // In Shift_JIS the three bytes of a byte-order mark are characters like any others, so they stay.
    const bool shiftJis = StringEx::EqualsIgnoreCase(encoding, u"Shift_JIS");
    return Decode(shiftJis ? bytes.Span() : WithoutMark(bytes), encoding);
}

String JString::New(const Bytes& bytes, int32_t offset, int32_t length, const String& encoding) {
    return Decode(bytes.Span(offset, length), encoding);
}

String JString::ValueOf(const Array<char16_t>& units, int32_t offset, int32_t count) {
    const auto part = units.Span(offset, count);
    return String(std::u16string_view(part.data(), part.size()));
}

String JString::GetSJIS(const Bytes& bytes, int32_t offset, int32_t length) {
    return Decode(bytes.Span(offset, length), u"Shift_JIS");
}

char16_t JString::GetUnicode(int32_t sjis) {
    return ShiftJisCharacter(sjis);
}

}  // namespace tarnwick::java::lang
