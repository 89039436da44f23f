// Bytes that lie masked in memory, shared by reference and changed in place: keys and server records.
#pragma once

#include <mutex>

#include "base/Array.h"
#include "base/Ref.h"

namespace tarnwick::velto::teskel::util {

class SecureByteArray : public Object {
public:
    SecureByteArray() : SecureByteArray(Bytes(0)) {}
    explicit SecureByteArray(const Bytes& ary) { Set(ary); }
    SecureByteArray(const SecureByteArray& src) : SecureByteArray(src.Get()) {}

    static Ref<SecureByteArray> ValueOf(const Bytes& ary);  // null for null
    static Bytes ToArray(const Ref<SecureByteArray>& ary);  // null for null

    // A copy of `ary` under a fresh mask.
    SecureByteArray& Set(const Bytes& ary);
    // The plain bytes. Every read between two sets gives the same array and restores what its users changed.
    Bytes Get() const;
    Bytes ToArray() const { return Get(); }
    operator Bytes() const { return Get(); }
    uint8_t operator[](int32_t index) const;
    int32_t Length() const;

    static void Arraycopy(const SecureByteArray& from, int32_t fromIndex, SecureByteArray& to,
                          int32_t toIndex, int32_t length);

    String ToString() const override;  // never the bytes

private:
    mutable std::mutex lock_;
    Bytes value_;  // masked
    mutable Bytes buffer_;
    uint8_t mask_ = 0;
};

}  // namespace tarnwick::velto::teskel::util
