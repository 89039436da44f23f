#include "base/teskel/util/masked/SecureString.h"

#include "base/TypeInfo.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::teskel::util {

SecureString& SecureString::Set(const String& value) {
    if (value.IsNull()) ThrowNullReference();
    const secure::XString masked = value;
    const std::lock_guard guard(lock_);
    value_ = masked;
    return *this;
}

secure::XString SecureString::Masked() const {
    const std::lock_guard guard(lock_);
    return value_;
}

void SecureString::GetChars(int32_t srcBegin, int32_t srcEnd, const Characters& dst, int32_t dstBegin) const {
    const secure::XString masked = Masked();
    for (int32_t i = srcBegin; i < srcEnd; i++)
        dst[int64_t{dstBegin} + i - srcBegin] = masked.CharAt(i);
}

bool SecureString::Equals(const Object& other) const {
    const auto* text = dynamic_cast<const SecureString*>(&other);
    return text && Equals(*text);
}

int32_t SecureString::GetHashCode() const {
    const String text = Get();
    int32_t hash = 0;
    for (const char16_t unit : text.View())
        hash ^= unit;
    return hash;
}

bool SecureString::RegionMatches(bool ignoreCase, int32_t toffset, const String& other, int32_t ooffset,
                                 int32_t len) const {
    const String mine = Get().Substring(toffset, len);
    const String theirs = other.Substring(ooffset, len);
    return ignoreCase ? StringEx::EqualsIgnoreCase(mine, theirs) : mine == theirs;
}

SecureString::Characters SecureString::ToCharArray() const {
    return Get().ToCharArray();
}

SecureString::Holders SecureString::Array(int32_t n) {
    Holders holders(n);
    for (Holder& holder : holders)
        holder = New<SecureString>();
    return holders;
}

Array<SecureString::Holders> SecureString::Array(int32_t n1, int32_t n2) {
    tarnwick::Array<Holders> rows(n1);
    for (Holders& row : rows)
        row = Array(n2);
    return rows;
}

void SecureString::Arraycopy(const Holders& from, int32_t fromIndex, const Holders& to, int32_t toIndex,
                             int32_t length) {
    for (int32_t i = 0; i < length; i++) {
        const Holder& source = from[int64_t{fromIndex} + i];
        to[int64_t{toIndex} + i] = source ? New<SecureString>(*source) : nullptr;
    }
}

const TypeInfo& SecureString::Type() {
    static const TypeInfo type = [] {
        TypeInfo info = TypeInfo::Class<SecureString>(u"velto.teskel.util.SecureString").AsBare();
        // Records hold the plain text, which may be null.
        info.Write = [](const void* at, java::io::OutputStream& stream) {
            StreamUtil::WriteString(stream, ToString(*static_cast<const Holder*>(at)));
        };
        info.Read = [](void* at, java::io::InputStream& stream) {
            *static_cast<Holder*>(at) = ValueOf(StreamUtil::ReadString(stream));
        };
        return info;
    }();
    return type;
}

}  // namespace tarnwick::velto::teskel::util
