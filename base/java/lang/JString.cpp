#include "base/java/lang/JString.h"

#include "base/java/lang/Encoding.h"
#include "base/java/lang/StringEx.h"

namespace tarnwick::java::lang {
namespace {

template <class T>
std::span<T> Part(const Array<T>& array, int32_t offset, int32_t length) {
    if (offset < 0 || length < 0 || offset > array.Length() - length) {
        throw ArgumentOutOfRangeException(String::Of(length) + u" elements from " + String::Of(offset) +
                                          u" in an array of " + String::Of(array.Length()));
    }
    return array.Span().subspan(static_cast<size_t>(offset), static_cast<size_t>(length));
}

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
    return Decode(Part(bytes, offset, length), u"UTF-8");
}

String JString::New(const Bytes& bytes, const String& encoding) {
    // In Shift_JIS the three bytes of a byte-order mark are characters like any others, so they stay.
    const bool shiftJis = StringEx::EqualsIgnoreCase(encoding, u"Shift_JIS");
    return Decode(shiftJis ? bytes.Span() : WithoutMark(bytes), encoding);
}

String JString::New(const Bytes& bytes, int32_t offset, int32_t length, const String& encoding) {
    return Decode(Part(bytes, offset, length), encoding);
}

String JString::ValueOf(const Array<char16_t>& units, int32_t offset, int32_t count) {
    const auto part = Part(units, offset, count);
    return String(std::u16string_view(part.data(), part.size()));
}

String JString::GetSJIS(const Bytes& bytes, int32_t offset, int32_t length) {
    return Decode(Part(bytes, offset, length), u"Shift_JIS");
}

char16_t JString::GetUnicode(int32_t sjis) {
    return ShiftJisCharacter(sjis);
}

}  // namespace tarnwick::java::lang
