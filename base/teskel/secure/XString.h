// A text that lies masked in memory and behaves as the plain text: names and identifiers of the player. It
// never changes and may be null, like a String. All operations of String are there through an arrow, and a
// changed text becomes an XString by itself:
//
//     XString name = String(u"Ito");
//     if (name->StartsWith(u"I")) name = name->Insert(0, u"Mr. ");
//     for (char16_t unit : name.ToString()) …
//
// Every such read unmasks the text anew; Length and CharAt don't.
#pragma once

#include "base/java/lang/JString.h"
#include "base/teskel/secure/XInt.h"

namespace tarnwick::velto::teskel::secure {

class XString {
public:
    XString() = default;  // null
    XString(std::nullptr_t) {}
    XString(const String& value);
    template <size_t N>
    XString(const char16_t (&literal)[N]) : XString(String(literal)) {}
    explicit XString(const Array<char16_t>& value);  // null gives the empty text
    XString(char16_t c, int32_t count) : XString(String(u"").PadLeft(count, c)) {}
    XString(const Array<char16_t>& value, int32_t startIndex, int32_t length);

    // The text in general form; null bytes and a null text stay null, no value gives "null".
    static XString ValueOf(const String& value) { return value; }
    static XString ValueOf(const Bytes& utf8);
    static XString ValueOf(const Array<char16_t>& units, int32_t offset, int32_t count) {
        return java::lang::JString::ValueOf(units, offset, count);
    }
    template <class T>
    static XString ValueOf(const T& value) {
        return java::lang::JString::ValueOf(value);
    }

    operator String() const;
    String ToString() const { return *this; }

    bool IsNull() const { return value_.IsNull(); }
    // Everything below is an error on a null text.
    int32_t Length() const { return value_.Length(); }
    char16_t CharAt(int32_t index) const { return static_cast<char16_t>(value_[index] ^ mask_); }
    char16_t operator[](int32_t index) const { return CharAt(index); }
    bool StartsWith(const String& prefix, int32_t toffset) const;
    XString SubstringJ(int32_t beginIndex) const { return Checked().Substring(beginIndex); }
    XString SubstringJ(int32_t beginIndex, int32_t endIndex) const {
        return Checked().Substring(beginIndex, endIndex - beginIndex);
    }
    XString ToLowerCase() const { return Checked().ToLower(); }
    XString ToUpperCase() const { return Checked().ToUpper(); }
    Bytes GetBytes(const String& enc = u"UTF-8") const;
    int32_t GetHashCode() const;
    XString Clone() const { return XString(Checked()); }  // under another mask

    bool Equals(const String& other) const { return Checked() == other; }
    bool Equals(const Value& other) const;  // a text or an XString
    bool EqualsIgnoreCase(const String& other) const;
    int32_t CompareTo(const String& other) const;
    int32_t CompareTo(const Value& other) const;  // a plain text; no value comes first, others are an error

    class Plain {
    public:
        explicit Plain(String text) : text_(std::move(text)) {}
        const String* operator->() const { return &text_; }

    private:
        String text_;
    };
    Plain operator->() const { return Plain(Checked()); }

    // Null equals only null, and counts as the empty text in a sum.
    friend bool operator==(const XString& a, const String& b) { return a.ToString() == b; }
    friend XString operator+(const XString& a, const String& b) { return a.ToString() + b; }
    friend XString operator+(const String& a, const XString& b) { return a + b.ToString(); }
    template <std::same_as<XString> X>
    friend bool operator==(const X& a, const X& b) {
        return a.ToString() == b.ToString();
    }
    template <std::same_as<XString> X>
    friend XString operator+(const X& a, const X& b) {
        return a.ToString() + b.ToString();
    }

    // Arrays of any depth, from holders to plain texts or back.
    template <class T>
    static auto ToArray(const Array<T>& source) {
        return Exchange<XString, String>(source);
    }

    // Records hold the plain text.
    void Serialize(java::io::OutputStream& stream) const;
    void Deserialize(java::io::InputStream& stream);
    static const TypeInfo& Type();

private:
    String Checked() const;

    Array<char16_t> value_;  // each character under the mask
    char16_t mask_ = 0;
};

}  // namespace tarnwick::velto::teskel::secure
