#include "base/teskel/util/masked/SecureNumber.h"

#include "base/TypeInfo.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::teskel::util {

namespace {

// Records hold the bare number at its own width.
template <class P>
void Write(const void* at, java::io::OutputStream& stream) {
    const P value = **static_cast<const Ref<SecureValue<P>>*>(at);
    if constexpr (sizeof(P) == 1) StreamUtil::WriteByte(stream, int32_t{value});
    if constexpr (sizeof(P) == 2) StreamUtil::WriteShort(stream, int32_t{value});
    if constexpr (sizeof(P) == 4) StreamUtil::WriteInt(stream, value);
    if constexpr (sizeof(P) == 8) StreamUtil::WriteLong(stream, value);
}

template <class P>
void Read(void* at, java::io::InputStream& stream) {
    P value = 0;
    if constexpr (sizeof(P) == 1) value = StreamUtil::ReadByte(stream);
    if constexpr (sizeof(P) == 2) value = static_cast<P>(StreamUtil::ReadShort(stream));
    if constexpr (sizeof(P) == 4) value = StreamUtil::ReadInt(stream);
    if constexpr (sizeof(P) == 8) value = StreamUtil::ReadLong(stream);
    *static_cast<Ref<SecureValue<P>>*>(at) = New<SecureValue<P>>(value);
}

template <class P>
TypeInfo Describe(String name) {
    TypeInfo type = TypeInfo::Class<SecureValue<P>>(std::move(name)).AsBare();
    type.Write = Write<P>;
    type.Read = Read<P>;
    return type;
}

}  // namespace

template <>
const TypeInfo& SecureByte::Type() {
    static const TypeInfo type = Describe<int8_t>(u"velto.teskel.util.SecureByte");
    return type;
}
template <>
const TypeInfo& SecureShort::Type() {
    static const TypeInfo type = Describe<int16_t>(u"velto.teskel.util.SecureShort");
    return type;
}
template <>
const TypeInfo& SecureInt::Type() {
    static const TypeInfo type = Describe<int32_t>(u"velto.teskel.util.SecureInt");
    return type;
}
template <>
const TypeInfo& SecureLong::Type() {
    static const TypeInfo type = Describe<int64_t>(u"velto.teskel.util.SecureLong");
    return type;
}
template <>
const TypeInfo& SecureChar::Type() {
    static const TypeInfo type = Describe<char16_t>(u"velto.teskel.util.SecureChar");
    return type;
}

}  // namespace tarnwick::velto::teskel::util
