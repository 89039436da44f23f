// The older masked holders: objects that are shared by reference and changed in place, for the identity and
// records of the online services. Any thread may read and set them. New code takes XInt.
//
//     Ref<SecureInt> userId = New<SecureInt>(17);
//     const int32_t id = *userId;
//     ++userId;                                        a new holder; whoever shares the old one keeps 17
#pragma once

#include "base/Array.h"
#include "base/Ref.h"
#include "base/teskel/secure/MaskedWord.h"

namespace tarnwick::velto::teskel::util {

class SecureNumber : public Object {
public:
    String ToString() const override { return String::Of(GetLong()); }

    // For code that doesn't know which of the holders it has; the narrower ones cut the number.
    int64_t GetLong() const { return static_cast<int64_t>(word_.Get()); }
    int32_t GetInt() const { return static_cast<int32_t>(GetLong()); }
    int16_t GetShort() const { return static_cast<int16_t>(GetLong()); }
    uint8_t GetByte() const { return static_cast<uint8_t>(GetLong()); }

protected:
    SecureNumber() = default;
    explicit SecureNumber(int64_t value) { SetLong(value); }

    void SetLong(int64_t value) { word_.Set(static_cast<uint64_t>(value)); }

private:
    secure::MaskedWord64 word_;
};

template <class P>
class SecureValue : public SecureNumber {
    using Holders = tarnwick::Array<Ref<SecureValue>>;

public:
    SecureValue() = default;  // 0
    explicit SecureValue(P value) : SecureNumber(value) {}
    SecureValue(const SecureValue& src) : SecureNumber(src.GetLong()) {}
    SecureValue& operator=(const SecureValue& src) { return Set(src.Get()); }

    P Get() const { return static_cast<P>(GetLong()); }
    operator P() const { return Get(); }
    SecureValue& Set(P value) {
        SetLong(value);
        return *this;
    }

    friend Ref<SecureValue>& operator++(Ref<SecureValue>& holder) {
        return holder = New<SecureValue>(static_cast<P>(holder->Get() + 1));
    }
    friend Ref<SecureValue>& operator--(Ref<SecureValue>& holder) {
        return holder = New<SecureValue>(static_cast<P>(holder->Get() - 1));
    }

    // A holder of the same class with the same value; never a plain value.
    bool Equals(const Object& other) const override {
        const auto* same = dynamic_cast<const SecureValue*>(&other);
        return same && same->Get() == Get();
    }
    int32_t GetHashCode() const override { return static_cast<int32_t>(GetLong() ^ GetLong() >> 32); }
    const TypeInfo* GetType() const override { return &Type(); }
    static const TypeInfo& Type();

    static Holders Array(int32_t n) {
        Holders holders(n);
        Fill(holders);
        return holders;
    }
    static tarnwick::Array<Holders> Array(int32_t n1, int32_t n2) {
        tarnwick::Array<Holders> rows(n1);
        for (Holders& row : rows)
            row = Array(n2);
        return rows;
    }
    // Sets the destination's holders in place, first to last, so that a range copied a little further up in
    // the same array repeats its beginning. Missing holders are made first, in the whole destination.
    static void Arraycopy(const Holders& from, int32_t fromIndex, const Holders& to, int32_t toIndex,
                          int32_t length) {
        Fill(to);
        for (int32_t i = 0; i < length; i++)
            to[int64_t{toIndex} + i]->Set(from[int64_t{fromIndex} + i]->Get());
    }

private:
    static void Fill(const Holders& holders) {
        for (Ref<SecureValue>& holder : holders) {
            if (!holder) holder = New<SecureValue>();
        }
    }
};

using SecureByte = SecureValue<int8_t>;
using SecureShort = SecureValue<int16_t>;
using SecureInt = SecureValue<int32_t>;
using SecureLong = SecureValue<int64_t>;
using SecureChar = SecureValue<char16_t>;  // its text is the number of the character

}  // namespace tarnwick::velto::teskel::util
