/*
 * Turns hundredths into text and streams and back, and compares them with values whose type is
 * known only at run time. TryParse wraps Parse and reports its exceptions as false. Equals and
 * CompareTo look up the type inside the Value and hand over to the header's operators. The stream
 * carries the raw count, unscaled.
 */
#include "base/teskel/type/FixedFloat.h"

#include "base/TypeInfo.h"
#include "base/java/lang/JInteger.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::teskel::type {

using java::lang::JInteger;

FixedFloat FixedFloat::Parse(const String& text) {
    const std::vector<String> pieces = text.Split(u'.');
    const int32_t units = JInteger::ParseInt(pieces[0]);
    const int32_t fraction = pieces.size() > 1 ? JInteger::ParseInt(pieces[1]) : 0;
    // "-0" is no negative number, but "-0.50" is.
    const bool negative = pieces[0].Trim().StartsWith(u"-") || fraction < 0;
    // The magnitude is built first and the sign put on last: "-1.05" gives 100 + 5, then -105.
    // Adding 5 to -100 would give -95.
    return Count(Signed(negative, Abs(units) * 100 + Abs(fraction) % 100));
}

bool FixedFloat::TryParse(const String& text, FixedFloat& result) {
    result = FixedFloat();
    try {
        result = Parse(text);
        return true;
    } catch (const Exception&) {
        return false;
    }
}

bool FixedFloat::Equals(const tarnwick::Value& other) const {
    if (other.Is<int32_t>()) return *this == other.As<int32_t>();
    if (other.Is<int64_t>()) return *this == other.As<int64_t>();
    if (other.Is<float>()) return *this == other.As<float>();
    return other.Is<FixedFloat>() && *this == other.As<FixedFloat>();
}

// Finer than Equals for floats: 1.05 equals the float 1.057, yet orders below it.
int32_t FixedFloat::CompareTo(const tarnwick::Value& other) const {
    if (other.Is<int32_t>()) return Sign(*this <=> other.As<int32_t>());
    if (other.Is<int64_t>()) return Sign(*this <=> other.As<int64_t>());
    if (other.Is<float>()) return Sign(*this <=> other.As<float>());
    return other.Is<FixedFloat>() ? CompareTo(other.As<FixedFloat>()) : 0;
}

String FixedFloat::ToString() const {
    // -5 / 100 is 0 and has lost the sign, so the sign comes from value_ itself: -5 is written
    // "-0.05".
    const int64_t units = Abs(value_ / 100);
    const int64_t fraction = Abs(value_ % 100);
    return (value_ < 0 ? String(u"-") : String()) + String::Of(units) + u"." + String::Of(fraction / 10) +
           String::Of(fraction % 10);
}

void FixedFloat::Serialize(java::io::OutputStream& stream) const {
    util::StreamUtil::WriteLong(stream, value_);
}

void FixedFloat::Deserialize(java::io::InputStream& stream) {
    value_ = util::StreamUtil::ReadLong(stream);
}

const TypeInfo& FixedFloat::Type() {
    static const TypeInfo type = TypeInfo::Struct<FixedFloat>(u"velto.teskel.type.FixedFloat").AsBare();
    return type;
}

}  // namespace tarnwick::velto::teskel::type
