/*
 * Cuts a line of text into keys and values and turns the values into numbers on request. The
 * constructor calls GetBundleString in turns for a key and its value, each call going on where the
 * last one stopped. The pairs stay texts in `data_`; the number getters parse anew at each call,
 * through Parse, which yields nothing for a bad number, or MustParse, which throws.
 */
#include "base/teskel/ui/app/Bundle.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <optional>

#include "base/Exception.h"

namespace tarnwick::velto::teskel::ui {
namespace {

bool IsSeparator(char16_t c) {
    return c == u' ' || c == u',' || c == u'=' || c == u'\u3000';
}

template <class Number>
std::optional<Number> Parse(const String& value) {
    // std::from_chars takes no leading plus, so one is stepped over, but "+-5" stays an error. The
    // whole text has to be used up: "12px" fails, and so does a number out of range. isfinite
    // turns away "inf" and "nan", which from_chars accepts for a float.
    const std::string text = value.Trim().ToUtf8();
    const char* const end = text.data() + text.size();
    Number number{};
    const bool plus = text.starts_with('+') && !text.starts_with("+-");
    const auto [last, error] = std::from_chars(text.data() + plus, end, number);
    if (error != std::errc() || last != end || !std::isfinite(number)) return std::nullopt;
    return number;
}

template <class Number>
Number MustParse(const String& value) {
    if (const auto number = Parse<Number>(value)) return *number;
    throw FormatException(value + u" is no such number");
}

}  // namespace

Bundle::Bundle(const String& text) {
    String key, value;
    for (int32_t at = 0; at != -1;) {
        at = GetBundleString(text, at, key);
        if (at == -1) return;
        at = GetBundleString(text, at, value);
        // A repeated key keeps its last value and moves to the end of the order that Keys returns.
        std::erase_if(data_, [&](const auto& entry) { return entry.first == key; });
        data_.emplace_back(key, value);
    }
}

int32_t Bundle::GetBundleString(const String& text, int32_t index, String& token) {
    std::u16string read;
    bool quoted = false;
    // In `a=5, b=6` the first call stops behind the equals sign and returns 2; the second reads 5,
    // stops behind the comma and returns 4. The blank there is skipped by the next call, as `read`
    // is still empty.
    while (index < text.Length()) {
        const char16_t c = text[index++];
        if (read.empty() && (IsSeparator(c) || c == u'"')) {
            quoted = quoted || c == u'"';
        } else if (quoted ? c == u'"' && read.back() != u'\\' : IsSeparator(c)) {
            break;
        } else {
            read += c;
        }
    }
    token = String(read).Replace(u"\\\"", u"\"").Replace(u"\\\\", u"\\");
    return index < text.Length() ? index : -1;
}

const String* Bundle::Find(const String& key) const {
    const auto found = std::ranges::find(data_, key, &std::pair<String, String>::first);
    return found == data_.end() ? nullptr : &found->second;
}

std::vector<String> Bundle::Keys() const {
    std::vector<String> keys;
    for (const auto& [key, value] : data_)
        keys.push_back(key);
    return keys;
}

String Bundle::GetString(const String& key) const {
    if (const String* value = Find(key)) return *value;
    throw Exception(u"the bundle has no " + key);
}

int32_t Bundle::GetInt(const String& key) const {
    return MustParse<int32_t>(GetString(key));
}

int64_t Bundle::GetLong(const String& key) const {
    return MustParse<int64_t>(GetString(key));
}

float Bundle::GetFloat(const String& key) const {
    return MustParse<float>(GetString(key));
}

String Bundle::GetString(const String& key, const String& defaultValue) const {
    return ContainsKey(key) ? GetString(key) : defaultValue;
}

int32_t Bundle::GetInt(const String& key, int32_t defaultValue) const {
    return Parse<int32_t>(GetString(key)).value_or(defaultValue);
}

int64_t Bundle::GetLong(const String& key, int64_t defaultValue) const {
    return Parse<int64_t>(GetString(key)).value_or(defaultValue);
}

float Bundle::GetFloat(const String& key, float defaultValue) const {
    return Parse<float>(GetString(key)).value_or(defaultValue);
}

}  // namespace tarnwick::velto::teskel::ui
