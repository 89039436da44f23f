// A text that lies masked in memory, shared by reference and changed in place: identifiers of the online
// services. It is never null, a missing text is a null reference. New code takes XString.
#pragma once

#include <mutex>

#include "base/Ref.h"
#include "base/java/lang/JString.h"
#include "base/java/lang/StringEx.h"
#include "base/teskel/secure/XString.h"

namespace tarnwick::velto::teskel::util {

class SecureString : public Object {
    using JString = java::lang::JString;
    using StringEx = java::lang::StringEx;
    using Characters = tarnwick::Array<char16_t>;
    using Holder = Ref<SecureString>;
    using Holders = tarnwick::Array<Holder>;

public:
    SecureString() : SecureString(String(u"")) {}
    explicit SecureString(const String& value) { Set(value); }
    explicit SecureString(const Characters& value) : SecureString(String(secure::XString(value))) {}
    SecureString(const Characters& value, int32_t offset, int32_t count)
        : SecureString(String(secure::XString(value, offset, count))) {}
    explicit SecureString(const Bytes& bytes) : SecureString(JString::New(bytes)) {}
    SecureString(const Bytes& bytes, const String& enc) : SecureString(JString::New(bytes, enc)) {}
    SecureString(const Bytes& bytes, int32_t offset, int32_t count)
        : SecureString(JString::New(bytes, offset, count)) {}
    SecureString(const Bytes& bytes, int32_t offset, int32_t count, const String& enc)
        : SecureString(JString::New(bytes, offset, count, enc)) {}
    SecureString(const SecureString& src) : SecureString(src.Get()) {}

    // Null for a null text or null bytes; the text "null" for no value.
    static Holder ValueOf(const String& str) { return str.IsNull() ? Holder() : New<SecureString>(str); }
    static Holder ValueOf(const Bytes& bytes) { return bytes.IsNull() ? Holder() : New<SecureString>(bytes); }
    static Holder ValueOf(const Characters& units, int32_t offset, int32_t count) {
        return ValueOf(JString::ValueOf(units, offset, count));
    }
    template <class T>
    static Holder ValueOf(const T& value) {
        return ValueOf(JString::ValueOf(value));
    }

    SecureString& Set(const String& value);
    SecureString& Set(const SecureString& value) { return Set(value.Get()); }
    String Get() const { return Masked(); }
    String ToString() const override { return Get(); }
    static String ToString(const Holder& str) { return str ? str->Get() : nullptr; }

    // ---- Without unmasking the whole text

    int32_t Length() const { return Masked().Length(); }
    char16_t CharAt(int32_t index) const { return Masked().CharAt(index); }
    char16_t operator[](int32_t index) const { return CharAt(index); }
    void GetChars(int32_t srcBegin, int32_t srcEnd, const Characters& dst, int32_t dstBegin) const;

    // ---- Questions about the plain text

    bool Equals(const String& other) const { return Get() == other; }
    bool Equals(const SecureString& other) const { return Get() == other.Get(); }
    bool Equals(const Object& other) const override;  // another SecureString, never a plain text
    int32_t GetHashCode() const override;             // the exclusive or of all characters
    int32_t CompareTo(const String& other) const { return Masked().CompareTo(other); }
    bool RegionMatches(bool ignoreCase, int32_t toffset, const String& other, int32_t ooffset,
                       int32_t len) const;
    bool StartsWith(const String& prefix, int32_t toffset = 0) const {
        return StringEx::StartsWith(Get(), prefix, toffset);
    }
    bool EndsWith(const String& suffix) const { return Get().EndsWith(suffix); }
    int32_t IndexOf(char16_t ch, int32_t fromIndex = 0) const { return Get().IndexOf(ch, fromIndex); }
    int32_t IndexOf(const String& str, int32_t fromIndex = 0) const { return Get().IndexOf(str, fromIndex); }
    int32_t LastIndexOf(char16_t ch) const { return Get().LastIndexOf(ch); }
    int32_t LastIndexOf(char16_t ch, int32_t fromIndex) const {
        return StringEx::LastIndexOf(Get(), ch, fromIndex);
    }
    Bytes GetBytes() const { return StringEx::GetBytes(Get()); }  // UTF-8
    Bytes GetBytes(const String& enc) const { return StringEx::GetBytes(Get(), enc); }
    Characters ToCharArray() const;

    // ---- New holders of changed texts

    Holder Substring(int32_t beginIndex) const { return ValueOf(Get().Substring(beginIndex)); }
    Holder Substring(int32_t beginIndex, int32_t length) const {
        return ValueOf(Get().Substring(beginIndex, length));
    }
    Holder SubstringJ(int32_t beginIndex) const { return Substring(beginIndex); }
    Holder SubstringJ(int32_t beginIndex, int32_t endIndex) const {
        return Substring(beginIndex, endIndex - beginIndex);
    }
    Holder Concat(const String& str) const { return ValueOf(Get() + str); }
    Holder Replace(char16_t oldChar, char16_t newChar) const {
        return ValueOf(Get().Replace(String::Of(oldChar), String::Of(newChar)));
    }
    Holder ToLowerCase() const { return ValueOf(Get().ToLower()); }
    Holder ToUpperCase() const { return ValueOf(Get().ToUpper()); }
    Holder Trim() const { return ValueOf(Get().Trim()); }

    // A missing text counts as empty.
    friend Holder operator+(const Holder& a, const String& b) { return ValueOf(ToString(a) + b); }
    friend Holder operator+(const String& a, const Holder& b) { return ValueOf(a + ToString(b)); }
    friend Holder operator+(const Holder& a, const Holder& b) { return a + ToString(b); }

    // ---- Arrays

    static Holders Array(int32_t n);
    static tarnwick::Array<Holders> Array(int32_t n1, int32_t n2);
    // New holders take the places in the destination, first to last; missing ones stay missing.
    static void Arraycopy(const Holders& from, int32_t fromIndex, const Holders& to, int32_t toIndex,
                          int32_t length);

    const TypeInfo* GetType() const override { return &Type(); }
    static const TypeInfo& Type();

private:
    secure::XString Masked() const;

    mutable std::mutex lock_;
    secure::XString value_;
};

}  // namespace tarnwick::velto::teskel::util
