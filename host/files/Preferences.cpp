/*
 * Keeps typed values in a map in memory and mirrors them in a text file. The file is read once, on
 * construction; after that the getters and setters touch only the map, and the setters and
 * deletions note in changed_ that the file is behind. Save then writes the whole map anew, so
 * changes that aren't followed by a Save are lost with the object. Keys and texts pass through
 * Escape on the way out and Unescape on the way in, which keeps tabs and line ends inside them
 * from breaking the format.
 */
#include "host/files/Preferences.h"

#include <array>
#include <charconv>
#include <optional>

#include "host/Log.h"
#include "host/files/Files.h"

namespace tarnwick::host {
namespace {

// The file holds one value a line: kind, key and value, with a tab between them.
constexpr std::string_view kValueKinds = "ift";  // in the order of the variant: int, float, text

// Characters that would end a line or a field are written as a backslash and a letter.
constexpr std::string_view kSpecial = "\\\t\n\r";
// Matches kSpecial place by place: the tab is at 1 there and its letter t at 1 here. A change to
// one needs the same change to the other.
constexpr std::string_view kLetters = "\\tnr";

std::string Escape(std::string_view text) {
    std::string escaped;
    for (const char c : text) {
        const size_t special = kSpecial.find(c);
        if (special == std::string_view::npos) {
            escaped += c;
        } else {
            escaped += '\\';
            escaped += kLetters[special];
        }
    }
    return escaped;
}

std::string Unescape(std::string_view text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        // A backslash at the very end, or before a letter that isn't in kLetters, stays as it
        // stands. Both characters of a pair are consumed together, so an escaped backslash
        // followed by a t gives a backslash and a t, not a tab.
        const size_t letter =
            text[i] == '\\' && i + 1 < text.size() ? kLetters.find(text[i + 1]) : std::string_view::npos;
        if (letter == std::string_view::npos) {
            plain += text[i];
        } else {
            plain += kSpecial[letter];
            ++i;
        }
    }
    return plain;
}

template <class Number>
std::string ToText(Number value) {
    // Without a format, to_chars writes the shortest text that reads back as the same number, so a
    // float survives saving and loading unchanged. It also ignores the locale.
    std::array<char, 32> buffer;
    const auto result = std::to_chars(buffer.data(), buffer.data() + buffer.size(), value);
    return std::string(buffer.data(), result.ptr);
}

template <class Number>
std::optional<Number> ToNumber(std::string_view text) {
    Number value{};
    const auto result = std::from_chars(text.data(), text.data() + text.size(), value);
    // The whole text has to be the number: "12x", an empty text and a value out of range all give
    // nothing.
    if (result.ec != std::errc() || result.ptr != text.data() + text.size()) return std::nullopt;
    return value;
}

}  // namespace

Preferences& Preferences::Main() {
    static Preferences preferences(Files::DataFolder() + "/preferences.txt");
    return preferences;
}

Preferences::Preferences(std::string file) : file_(std::move(file)) {
    const std::optional<Bytes> data = Files::Read(file_);
    // A missing file is no error, the store just starts empty.
    if (!data) return;
    std::string_view rest(reinterpret_cast<const char*>(data->data()), data->size());
    while (!rest.empty()) {
        // The last line may lack its line end. For "ab\ncd", end is 2 and three characters go;
        // then find gives npos, end becomes 2 again, and the cap on the next step stops at the end
        // of the text.
        const size_t end = std::min(rest.find('\n'), rest.size());
        ReadLine(rest.substr(0, end));
        rest.remove_prefix(std::min(end + 1, rest.size()));
    }
}

void Preferences::ReadLine(std::string_view line) {
    // The key starts at 2, after the kind and its tab. In "i\tvolume\t7" keyEnd is 8, the key is
    // the six characters from 2, and the value starts at 9.
    const size_t keyEnd = line.find('\t', 2);
    if (line.size() < 3 || line[1] != '\t' || keyEnd == std::string_view::npos) {
        return LogLine("Skipped a damaged line in " + file_);
    }
    const std::string key = Unescape(line.substr(2, keyEnd - 2));
    const std::string_view value = line.substr(keyEnd + 1);
    if (line[0] == kValueKinds[0]) {
        // A number that can't be read leaves the key as it was, without a word in the log. When a
        // key comes twice, the later readable line wins.
        if (const auto number = ToNumber<int32_t>(value)) values_[key] = *number;
    } else if (line[0] == kValueKinds[1]) {
        if (const auto number = ToNumber<float>(value)) values_[key] = *number;
    } else if (line[0] == kValueKinds[2]) {
        values_[key] = Unescape(value);
    }
}

template <class T>
T Preferences::Get(std::string_view key, T missing) const {
    const auto found = values_.find(key);
    // get_if gives null when the variant holds another kind, so a wrong kind and a missing key end
    // the same way.
    const T* value = found == values_.end() ? nullptr : std::get_if<T>(&found->second);
    return value ? *value : missing;
}

int32_t Preferences::GetInt(std::string_view key, int32_t missing) const {
    return Get<int32_t>(key, missing);
}

float Preferences::GetFloat(std::string_view key, float missing) const {
    return Get<float>(key, missing);
}

std::string Preferences::GetText(std::string_view key, std::string_view missing) const {
    return Get<std::string>(key, std::string(missing));
}

void Preferences::SetInt(std::string_view key, int32_t value) {
    Set(key, value);
}

void Preferences::SetFloat(std::string_view key, float value) {
    Set(key, value);
}

void Preferences::SetText(std::string_view key, std::string_view value) {
    Set(key, std::string(value));
}

void Preferences::Set(std::string_view key, Value value) {
    const auto found = values_.find(key);
    // Variants are equal only when the kind matches too, so an int 1 replaced by a float 1 counts
    // as a change.
    if (found != values_.end() && found->second == value) return;
    values_.insert_or_assign(std::string(key), std::move(value));
    changed_ = true;
}

bool Preferences::Has(std::string_view key) const {
    return values_.contains(key);
}

void Preferences::Delete(std::string_view key) {
    const auto found = values_.find(key);
    if (found == values_.end()) return;
    values_.erase(found);
    changed_ = true;
}

void Preferences::DeleteAll() {
    // Emptying an empty store is no change, but an earlier change that still waits for Save must
    // not be forgotten.
    changed_ = changed_ || !values_.empty();
    values_.clear();
}

void Preferences::Save() {
    if (!changed_) return;
    std::string text;
    for (const auto& [key, value] : values_) {
        // The index of the variant picks the letter, so the order of the types in Value is part of
        // the file format.
        text += kValueKinds[value.index()];
        text += '\t' + Escape(key) + '\t';
        if (const auto* number = std::get_if<int32_t>(&value)) text += ToText(*number);
        if (const auto* number = std::get_if<float>(&value)) text += ToText(*number);
        if (const auto* string = std::get_if<std::string>(&value)) text += Escape(*string);
        text += '\n';
    }
    Files::Write(file_, {reinterpret_cast<const uint8_t*>(text.data()), text.size()});
    // Reached only when Write didn't throw. After a failure the flag stays set, and the next Save
    // tries again.
    changed_ = false;
}

}  // namespace tarnwick::host
