#include "base/teskel/util/masked/SecureByteArray.h"

#include "base/java/lang/JSystem.h"
#include "base/teskel/secure/XConfig.h"

namespace tarnwick::velto::teskel::util {

Ref<SecureByteArray> SecureByteArray::ValueOf(const Bytes& ary) {
    return ary.IsNull() ? nullptr : New<SecureByteArray>(ary);
}

Bytes SecureByteArray::ToArray(const Ref<SecureByteArray>& ary) {
    return ary ? ary->Get() : nullptr;
}

SecureByteArray& SecureByteArray::Set(const Bytes& ary) {
    const auto mask = static_cast<uint8_t>(secure::XConfig::NextInt());
    Bytes masked(ary.Length());
    std::transform(ary.begin(), ary.end(), masked.begin(),
                   [=](uint8_t b) { return static_cast<uint8_t>(b ^ mask); });
    const std::lock_guard guard(lock_);
    value_ = masked;
    mask_ = mask;
    buffer_ = nullptr;
    return *this;
}

Bytes SecureByteArray::Get() const {
    const std::lock_guard guard(lock_);
    if (buffer_.IsNull()) buffer_ = Bytes(value_.Length());
    for (int32_t i = 0; i < value_.Length(); i++) {
        const auto plain = static_cast<uint8_t>(value_[i] ^ mask_);
        // Other threads may be reading the array: bytes that are right are left alone.
        if (buffer_[i] != plain) buffer_[i] = plain;
    }
    return buffer_;
}

uint8_t SecureByteArray::operator[](int32_t index) const {
    const std::lock_guard guard(lock_);
    return value_[index] ^ mask_;
}

int32_t SecureByteArray::Length() const {
    const std::lock_guard guard(lock_);
    return value_.Length();
}

void SecureByteArray::Arraycopy(const SecureByteArray& from, int32_t fromIndex, SecureByteArray& to,
                                int32_t toIndex, int32_t length) {
    const Bytes changed = to.Get().Clone();
    java::lang::JSystem::Arraycopy(from.Get(), fromIndex, changed, toIndex, length);
    to.Set(changed);
}

String SecureByteArray::ToString() const {
    return u"SecureByteArray(" + String::Of(Length()) + u")";
}

}  // namespace tarnwick::velto::teskel::util
