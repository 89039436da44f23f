#include "base/teskel/secure/XInt.h"

#include "base/TypeInfo.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::teskel::secure {

namespace {

template <class P>
String NameOf() {
    if constexpr (std::is_same_v<P, int8_t>) return u"velto.teskel.secure.XByte";
    if constexpr (std::is_same_v<P, int16_t>) return u"velto.teskel.secure.XShort";
    if constexpr (std::is_same_v<P, int32_t>) return u"velto.teskel.secure.XInt";
    if constexpr (std::is_same_v<P, int64_t>) return u"velto.teskel.secure.XLong";
    if constexpr (std::is_same_v<P, float>) return u"velto.teskel.secure.XFloat";
    if constexpr (std::is_same_v<P, double>) return u"velto.teskel.secure.XDouble";
}

}  // namespace

template <class P>
int32_t XNumber<P>::CompareTo(P other) const {
    const P value = *this;
    if (value < other) return -1;
    if (value > other) return 1;
    if (value == other) return 0;
    return (value == value) - (other == other);  // one of them is NaN
}

template <class P>
bool XNumber<P>::Equals(const Value& other) const {
    if (other.Is<XNumber>()) return Equals(P{other.As<XNumber>()});
    return other.Is<P>() && Equals(other.As<P>());
}

template <class P>
int32_t XNumber<P>::CompareTo(const Value& other) const {
    if (other.IsNone()) return 1;
    if (other.Is<XNumber>()) return CompareTo(P{other.As<XNumber>()});
    if (other.Is<P>()) return CompareTo(other.As<P>());
    throw ArgumentException(NameOf<P>() + u" has no order with a value of another type");
}

template <class P>
int32_t XNumber<P>::GetHashCode() const {
    if (const P value = *this; value == 0 || value != value)
        return 0;  // both zeros are equal, and so is every NaN
    const uint64_t bits = word_.Get();
    return static_cast<int32_t>(sizeof(P) == 8 ? bits ^ bits >> 32 : bits);
}

template <class P>
String XNumber<P>::ToString() const {
    return String::Of(P{*this});
}

template <class P>
void XNumber<P>::Serialize(java::io::OutputStream& stream) const {
    using util::StreamUtil;
    const Bits bits = word_.Get();
    if constexpr (sizeof(P) == 1) StreamUtil::WriteByte(stream, bits);
    if constexpr (sizeof(P) == 2) StreamUtil::WriteShort(stream, bits);
    if constexpr (sizeof(P) == 4) StreamUtil::WriteInt(stream, bits);
    if constexpr (sizeof(P) == 8) StreamUtil::WriteLong(stream, static_cast<int64_t>(bits));
}

template <class P>
void XNumber<P>::Deserialize(java::io::InputStream& stream) {
    using util::StreamUtil;
    if constexpr (sizeof(P) == 1) Set(StreamUtil::ReadByte(stream));
    if constexpr (sizeof(P) == 2) Set(StreamUtil::ReadShort(stream));
    if constexpr (sizeof(P) == 4) Set(std::bit_cast<P>(StreamUtil::ReadInt(stream)));
    if constexpr (sizeof(P) == 8) Set(std::bit_cast<P>(StreamUtil::ReadLong(stream)));
}

template <class P>
const TypeInfo& XNumber<P>::Type() {
    static const TypeInfo type = TypeInfo::Struct<XNumber>(NameOf<P>()).AsBare();
    return type;
}

template class XNumber<int8_t>;
template class XNumber<int16_t>;
template class XNumber<int32_t>;
template class XNumber<int64_t>;
template class XNumber<float>;
template class XNumber<double>;

}  // namespace tarnwick::velto::teskel::secure
