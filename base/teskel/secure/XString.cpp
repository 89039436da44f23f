/*
 * Stores a text as UTF-16 units XORed with one 16-bit mask per object, and gets the plain text
 * back by applying the same mask again. GetBytes, hashing and comparing go through Checked, which
 * rejects null and unmasks into a String. A plain result that becomes an XString again passes
 * through the constructor, which asks XConfig for a new mask.
 */
#include "base/teskel/secure/XString.h"

#include "base/TypeInfo.h"
#include "base/java/lang/StringEx.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::teskel::secure {

using java::lang::StringEx;

namespace {

String TextOf(std::span<const char16_t> characters) {
    return String(std::u16string_view(characters.data(), characters.size()));
}

}  // namespace

// A null text leaves value_ null, which is what IsNull tests. Otherwise, with the mask 0x1234, the
// letter A (0x0041) is stored as 0x1275.
XString::XString(const String& value) {
    if (value.IsNull()) return;
    mask_ = static_cast<char16_t>(XConfig::NextInt());
    value_ = Array<char16_t>(value.Length());
    std::transform(value.View().begin(), value.View().end(), value_.begin(),
                   [this](char16_t c) { return static_cast<char16_t>(c ^ mask_); });
}

XString::XString(const Array<char16_t>& value)
    : XString(value.IsNull() ? String(u"") : TextOf(value.Span())) {}

XString::XString(const Array<char16_t>& value, int32_t startIndex, int32_t length)
    : XString(TextOf(value.Span()).Substring(startIndex, length)) {}

XString XString::ValueOf(const Bytes& utf8) {
    if (utf8.IsNull()) return nullptr;
    return String::FromUtf8({reinterpret_cast<const char*>(utf8.begin()), utf8.Span().size()});
}

XString::operator String() const {
    if (IsNull()) return nullptr;
    std::u16string text(value_.begin(), value_.end());
    for (char16_t& c : text)
        c = static_cast<char16_t>(c ^ mask_);
    return String(text);
}

String XString::Checked() const {
    if (IsNull()) ThrowNullReference();
    return *this;
}

// Unmasks one character at a time, so no plain copy is built. In "Ito" the prefix "to" matches at
// offset 1; at offset 2 the second step reaches index 3, the length, and gives false.
bool XString::StartsWith(const String& prefix, int32_t toffset) const {
    for (int32_t i = 0; i < prefix.Length(); i++) {
        if (toffset + i >= Length() || CharAt(toffset + i) != prefix[i]) return false;
    }
    return true;
}

Bytes XString::GetBytes(const String& enc) const {
    return StringEx::GetBytes(Checked(), enc);
}

bool XString::EqualsIgnoreCase(const String& other) const {
    return StringEx::EqualsIgnoreCase(Checked(), other);
}

// Hashes the plain text, because equal texts under different masks must have the same hash.
int32_t XString::GetHashCode() const {
    return static_cast<int32_t>(std::hash<String>()(Checked()));
}

bool XString::Equals(const Value& other) const {
    if (other.Is<XString>()) return Equals(other.As<XString>().ToString());
    return other.Is<String>() && Equals(other.As<String>());
}

int32_t XString::CompareTo(const String& other) const {
    const auto order = Checked() <=> other;
    return (order > 0) - (order < 0);
}

int32_t XString::CompareTo(const Value& other) const {
    if (other.IsNone()) return 1;
    if (!other.Is<String>()) throw ArgumentException(u"a text has no order with a value of another type");
    return CompareTo(other.As<String>());
}

void XString::Serialize(java::io::OutputStream& stream) const {
    util::StreamUtil::WriteString(stream, *this);
}

void XString::Deserialize(java::io::InputStream& stream) {
    *this = util::StreamUtil::ReadString(stream);
}

const TypeInfo& XString::Type() {
    static const TypeInfo type = TypeInfo::Struct<XString>(u"velto.teskel.secure.XString").AsBare();
    return type;
}

}  // namespace tarnwick::velto::teskel::secure
