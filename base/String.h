// The text of the game: immutable UTF-16 that may be null, cheap to copy and to cut. Null is not empty:
// saves, tables and translations keep the two apart. Lengths and positions count UTF-16 units.
//
//     String name = u"戻る";                          a literal is referred to, not copied
//     String line = name + u": " + String::Of(12);
//     std::u16string buffer; … String(buffer)         many small appends go through a buffer
//
// UTF-8 appears only at the edges: files, logs and the host.
#pragma once

#include <compare>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace tarnwick {

template <class T>
class Array;

enum class StringComparison { Ordinal, OrdinalIgnoreCase };  // OrdinalIgnoreCase: "A" equals "a"
enum class StringSplitOptions { None, RemoveEmptyEntries };

class String {
public:
    String() = default;  // null
    constexpr String(std::nullptr_t) {}
    // For literals only: the characters must outlive every copy.
    template <size_t N>
    constexpr String(const char16_t (&literal)[N]) : data_(literal), length_(N - 1) {}
    explicit String(std::u16string_view text);
    explicit String(const std::u16string& text) : String(std::u16string_view(text)) {}

    String(const String&) = default;
    String(String&& other) noexcept { Swap(other); }
    ~String();  // in the source file: inline, it would be compiled into nearly every other one
    String& operator=(String other) noexcept {
        Swap(other);
        return *this;
    }

    static String FromUtf8(std::string_view text);  // malformed bytes become U+FFFD
    std::string ToUtf8() const;                     // null gives the empty text; a lone surrogate U+FFFD

    // The general text of a value: decimal numbers, "True" and "False", one unit for a character.
    static String Of(bool value);
    static String Of(char16_t unit);
    static String Of(int32_t value) { return Of(int64_t{value}); }
    static String Of(uint32_t value) { return Of(int64_t{value}); }
    static String Of(int64_t value);
    static String Of(uint64_t value);
    static String Of(float value);
    static String Of(double value);

    bool IsNull() const { return data_ == nullptr; }
    bool IsNullOrEmpty() const { return length_ == 0; }

    // Everything below is an error on a null text unless it says otherwise.
    int32_t Length() const { return Checked().length_; }
    char16_t operator[](int32_t index) const;
    std::u16string_view View() const { return {Checked().data_, static_cast<size_t>(length_)}; }
    std::u16string_view ViewOrEmpty() const { return {data_, static_cast<size_t>(length_)}; }

    String Substring(int32_t start) const;                  // shares the characters
    String Substring(int32_t start, int32_t length) const;  // shares the characters
    const char16_t* begin() const { return View().data(); }
    const char16_t* end() const { return begin() + length_; }

    // Where a unit or a text stands, -1 when it doesn't.
    int32_t IndexOf(char16_t unit, int32_t from = 0) const;
    int32_t IndexOf(const String& text, int32_t from = 0) const;
    int32_t LastIndexOf(char16_t unit) const;
    int32_t LastIndexOf(const String& text) const;
    int32_t IndexOfAny(const String& units) const;
    int32_t LastIndexOfAny(const String& units) const;
    // Only among `count` units: those from `from` on, or those that end with it.
    template <class What>
    int32_t IndexOf(const What& what, int32_t from, int32_t count) const {
        return Shifted(Substring(from, count).IndexOf(what), from);
    }
    template <class What>
    int32_t LastIndexOf(const What& what, int32_t from, int32_t count) const {
        return Shifted(Substring(from - count + 1, count).LastIndexOf(what), from - count + 1);
    }
    template <class What>
    int32_t LastIndexOf(const What& what, int32_t from) const {
        return LastIndexOf(what, from, from + 1);
    }
    int32_t IndexOfAny(const String& units, int32_t from, int32_t count) const {
        return Shifted(Substring(from, count).IndexOfAny(units), from);
    }
    int32_t IndexOfAny(const String& units, int32_t from) const {
        return IndexOfAny(units, from, Length() - from);
    }
    int32_t LastIndexOfAny(const String& units, int32_t from, int32_t count) const {
        return Shifted(Substring(from - count + 1, count).LastIndexOfAny(units), from - count + 1);
    }
    int32_t LastIndexOfAny(const String& units, int32_t from) const {
        return LastIndexOfAny(units, from, from + 1);
    }
    bool Contains(const String& text) const { return IndexOf(text) >= 0; }
    bool StartsWith(const String& text) const { return View().starts_with(text.View()); }
    bool EndsWith(const String& text) const { return View().ends_with(text.View()); }

    // Equality, and the questions above, with or without regard to case.
    bool Equals(const String& text, StringComparison kind) const {
        return !text.IsNull() && In(kind) == text.In(kind);
    }
    bool StartsWith(const String& text, StringComparison kind) const {
        return In(kind).StartsWith(text.In(kind));
    }
    bool EndsWith(const String& text, StringComparison kind) const {
        return In(kind).EndsWith(text.In(kind));
    }
    int32_t IndexOf(const String& text, StringComparison kind) const {
        return In(kind).IndexOf(text.In(kind));
    }
    int32_t IndexOf(const String& text, int32_t from, StringComparison kind) const {
        return In(kind).IndexOf(text.In(kind), from);
    }
    int32_t IndexOf(const String& text, int32_t from, int32_t count, StringComparison kind) const {
        return In(kind).IndexOf(text.In(kind), from, count);
    }
    int32_t LastIndexOf(const String& text, StringComparison kind) const {
        return In(kind).LastIndexOf(text.In(kind));
    }
    int32_t LastIndexOf(const String& text, int32_t from, StringComparison kind) const {
        return In(kind).LastIndexOf(text.In(kind), from);
    }
    int32_t LastIndexOf(const String& text, int32_t from, int32_t count, StringComparison kind) const {
        return In(kind).LastIndexOf(text.In(kind), from, count);
    }

    String Insert(int32_t at, const String& text) const;
    String Remove(int32_t start) const { return Substring(0, start); }
    String Remove(int32_t start, int32_t count) const;
    String Replace(const String& from, const String& to) const;  // every occurrence; a null `to` removes it
    // Removes these units at both ends; with null, white space.
    String Trim(const String& units = nullptr) const { return TrimStart(units).TrimEnd(units); }
    String TrimStart(const String& units = nullptr) const;
    String TrimEnd(const String& units = nullptr) const;
    // Filled up to a width, on the left or on the right. StringUtil::FormatString counts bytes instead.
    String PadLeft(int32_t width, char16_t unit = u' ') const;
    String PadRight(int32_t width, char16_t unit = u' ') const;

    // Cuts the text at a unit, at each of several units (null: white space), or at each of several texts;
    // where two of these begin at the same place, the first of the list counts. There are at most `limit`
    // parts, and the last one keeps the rest.
    std::vector<String> Split(char16_t separator, int32_t limit = INT32_MAX,
                              StringSplitOptions options = StringSplitOptions::None) const {
        return SplitAny(Of(separator), limit, options);
    }
    std::vector<String> SplitAny(const String& separators, int32_t limit = INT32_MAX,
                                 StringSplitOptions options = StringSplitOptions::None) const;
    std::vector<String> Split(const std::vector<String>& separators, int32_t limit = INT32_MAX,
                              StringSplitOptions options = StringSplitOptions::None) const;
    Array<char16_t> ToCharArray() const;
    void CopyTo(int32_t start, const Array<char16_t>& to, int32_t toStart, int32_t count) const;
    // The same in every country: the result doesn't depend on the machine's language.
    String ToLower() const;
    String ToUpper() const;

    // By content and unit order; null equals only null and comes first.
    friend bool operator==(const String& a, const String& b) {
        return a.IsNull() == b.IsNull() && a.ViewOrEmpty() == b.ViewOrEmpty();
    }
    friend std::strong_ordering operator<=>(const String& a, const String& b);
    // Null counts as empty here, so a joined text is never null.
    friend String operator+(const String& a, const String& b);

private:
    const String& Checked() const;
    String In(StringComparison kind) const { return kind == StringComparison::Ordinal ? *this : ToLower(); }
    static int32_t Shifted(int32_t index, int32_t by) { return index < 0 ? -1 : index + by; }
    void Swap(String& other) noexcept {
        std::swap(data_, other.data_);
        std::swap(length_, other.length_);
        owner_.swap(other.owner_);
    }

    const char16_t* data_ = nullptr;
    int32_t length_ = 0;
    std::shared_ptr<const char16_t[]> owner_;  // absent for literals
};

// The letters of all scripts, unit by unit: what they are, and their partner of the other case.
bool IsLower(char16_t unit);
bool IsUpper(char16_t unit);
char16_t ToLower(char16_t unit);
char16_t ToUpper(char16_t unit);

}  // namespace tarnwick

template <>
struct std::hash<tarnwick::String> {
    size_t operator()(const tarnwick::String& text) const noexcept {
        return std::hash<std::u16string_view>()(text.ViewOrEmpty());
    }
};
