// The shape of the tables' sources: a line, and below it the lines that are indented further. A record is
// such a block in its file, and each of its fields is a block in the record.
#pragma once

#include <functional>
#include <set>
#include <span>
#include <string>
#include <vector>

#include "tools/content/scripts/ScriptCompiler.h"

namespace tarnwick::content {

struct Place {
    std::string file;
    int32_t line = 0;

    std::string ToString() const { return line > 0 ? file + ":" + std::to_string(line) : file; }
    [[noreturn]] void Fail(const std::string& why) const;
};

struct Block {
    Place place;
    std::string head;  // the first word
    // The rest of that line, unless it is empty, and all lines below. They keep their indentation.
    std::vector<ScriptLine> lines;

    Place At(const ScriptLine& line) const { return {place.file, line.number}; }
};

// Without empty lines and lines of comment.
std::vector<ScriptLine> SplitLines(std::string_view text);
std::vector<Block> SplitBlocks(const std::string& file, std::span<const ScriptLine> lines);

std::string Trim(std::string_view text);
std::string Bare(const ScriptLine& line);                               // without indentation and comment
std::string AllWords(const Block& block);                               // its bare lines as one
std::vector<std::string> Split(std::string_view text, char separator);  // trimmed; blanks part only once

// What to add to "there is no such thing": the word that was probably meant, or the few that there are.
std::string Advice(const std::string& word, const std::vector<std::string>& known);
template <class Map>
std::vector<std::string> KeysOf(const Map& map) {
    std::vector<std::string> keys;
    for (const auto& entry : map)
        keys.push_back(entry.first);
    return keys;
}

// One run tells of as many mistakes as it can.
class Mistakes {
public:
    void Try(const std::function<void()>& step);
    void Add(const Place& place, const std::string& why);
    void Raise() const;  // a SourceError with all of them, if there are any

private:
    std::set<std::string> seen_;  // a mistake in a pattern shows in all that are like it
    std::string text_;
};

}  // namespace tarnwick::content
