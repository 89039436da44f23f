// A text source of the content, read word by word. Blanks part words, "#" followed by a blank begins a
// comment, and every complaint names the file and the line.
#pragma once

#include <cstdint>
#include <filesystem>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace tarnwick::content {

class SourceError : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

std::string ReadText(const std::filesystem::path& file);
std::string InSmallLetters(std::string_view word);

class Source {
public:
    Source(std::string name, std::string_view text);
    explicit Source(const std::filesystem::path& file) : Source(file.string(), ReadText(file)) {}

    bool NextLine();  // false at the end; words that are left are an error
    bool HasWord() const { return word_ < Words().size(); }
    const std::string& Word();           // the next one, which must be there
    bool Accept(std::string_view word);  // takes the next word if it is this one
    bool NumberFollows() const;
    int32_t Number();
    int32_t ToNumber(const std::string& word) const;  // of a part of a word
    // "3" or "3-7".
    std::pair<int32_t, int32_t> Range();
    double Decimal();
    std::string Rest();

    // The lines below this one that begin with "|", without the bars.
    std::vector<std::string> Rows();

    // A place to which the reader can return, for repeated lines.
    struct Place {
        size_t line, word;
    };
    Place Here() const { return {line_, word_}; }
    void Return(Place place) { line_ = place.line, word_ = place.word; }

    [[noreturn]] void Fail(const std::string& why) const;

private:
    struct Line {
        int32_t number;
        std::vector<std::string> words;
    };
    const std::vector<std::string>& Words() const { return lines_[line_ - 1].words; }
    template <class T>
    T Parse(const std::string& word) const;

    std::string name_;
    std::vector<Line> lines_;
    size_t line_ = 0;  // 1 for the first
    size_t word_ = 0;
};

}  // namespace tarnwick::content
