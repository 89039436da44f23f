/*
 * Cuts a text into lines of words once, in the constructor, and then hands the words out through a
 * cursor made of line_ and word_. line_ counts from 1 and 0 means that no line has begun, so
 * NextLine must succeed before words are asked for. Whatever does not fit ends in Fail, which
 * throws with the name and the line under the cursor.
 */
#include "tools/content/Source.h"

#include <charconv>
#include <fstream>
#include <sstream>

namespace tarnwick::content {

std::string ReadText(const std::filesystem::path& file) {
    constexpr uintmax_t kLargest = 64 << 20;
    std::error_code none;
    const uintmax_t size = std::filesystem::file_size(file, none);
    // A file whose size cannot be told passes here and is left to the opening below.
    if (!none && size > kLargest)
        throw SourceError(file.string() + ": " + std::to_string(size >> 20) + " MB are no source");
    std::ifstream stream(file, std::ios::binary);
    if (!stream) throw SourceError("There is no " + file.string());
    std::ostringstream text;
    text << stream.rdbuf();
    return text.str();
}

std::string InSmallLetters(std::string_view word) {
    std::string small(word);
    for (char& c : small)
        if (c >= 'A' && c <= 'Z') c = static_cast<char>(c - 'A' + 'a');
    return small;
}

Source::Source(std::string name, std::string_view text) : name_(std::move(name)) {
    std::istringstream lines{std::string(text)};
    std::string line;
    for (int32_t number = 1; std::getline(lines, line); ++number) {
        std::istringstream words(line);
        std::vector<std::string> found;
        // Only a word that is "#" and nothing else begins a comment, so the note "f#5" stays
        // whole.
        for (std::string word; words >> word && word != "#";)
            found.push_back(word);
        // Lines without words are dropped, but the number counts them, so complaints name the line
        // as an editor shows it.
        if (!found.empty()) lines_.push_back({number, std::move(found)});
    }
}

bool Source::NextLine() {
    if (line_ > 0 && HasWord()) Fail("\"" + Words()[word_] + "\" is too much");
    if (line_ == lines_.size()) return false;
    ++line_;
    word_ = 0;
    return true;
}

const std::string& Source::Word() {
    if (!HasWord()) Fail("something is missing at the end");
    return Words()[word_++];
}

bool Source::Accept(std::string_view word) {
    if (!HasWord() || Words()[word_] != word) return false;
    ++word_;
    return true;
}

bool Source::NumberFollows() const {
    return HasWord() && Words()[word_].find_first_not_of("-0123456789") == std::string::npos;
}

template <class T>
T Source::Parse(const std::string& word) const {
    constexpr int32_t kFarthest = 9999;
    T number{};
    const char* const end = word.data() + word.size();
    const auto [rest, error] = std::from_chars(word.data(), end, number);
    // Digits followed by something else, such as "12x", stop early and fail here, while a number
    // too large for the type is read to its end and fails below.
    if (rest != end || error == std::errc::invalid_argument) Fail("\"" + word + "\" should be a number");
    // The comparison is negated so that "nan", which from_chars reads as a double, is refused too.
    if (error != std::errc() || !(number >= -kFarthest && number <= kFarthest))
        Fail("\"" + word + "\" is beyond " + std::to_string(kFarthest));
    return number;
}

int32_t Source::Number() {
    return ToNumber(Word());
}

int32_t Source::ToNumber(const std::string& word) const {
    return Parse<int32_t>(word);
}

double Source::Decimal() {
    return Parse<double>(Word());
}

std::pair<int32_t, int32_t> Source::Range() {
    const std::string word = Word();
    // The search begins at 1 because a dash in front is a sign: "-3-7" gives -3 and 7.
    const size_t dash = word.find('-', 1);
    const int32_t first = ToNumber(word.substr(0, dash));
    return {first, dash == std::string::npos ? first : ToNumber(word.substr(dash + 1))};
}

std::string Source::Rest() {
    std::string rest;
    while (HasWord())
        rest += (rest.empty() ? "" : " ") + Word();
    return rest;
}

std::vector<std::string> Source::Rows() {
    std::vector<std::string> rows;
    while (line_ < lines_.size() && lines_[line_].words[0].starts_with('|')) {
        const std::vector<std::string>& words = lines_[line_++].words;
        const std::string& row = words[0];
        // Marks the row as taken, or NextLine would call it too much.
        word_ = 1;
        // A lone "|" both starts and ends with a bar, and without the check of the size the
        // subtraction below would wrap.
        if (row.size() < 2 || !row.ends_with('|')) Fail("a row stands between two bars and has no blanks");
        rows.push_back(row.substr(1, row.size() - 2));
    }
    return rows;
}

void Source::Fail(const std::string& why) const {
    throw SourceError(name_ + ":" + std::to_string(line_ > 0 ? lines_[line_ - 1].number : 1) + ": " + why);
}

}  // namespace tarnwick::content
