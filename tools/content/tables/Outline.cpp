/*
 * Cuts the text of a source into numbered lines and these, by their indentation, into blocks with
 * a head. The same cut works at each level: once for a file and again for the lines within a
 * block. The helpers here strip comments, split words and suggest names for misspelt ones.
 * Place::Fail throws a complaint, and Mistakes catches and collects them until Raise throws all
 * together.
 */
#include "tools/content/tables/Outline.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "base/String.h"
#include "tools/content/Source.h"

namespace tarnwick::content {

namespace {

constexpr std::string_view kBlanks = " \t\r", kWideBlank = "\u3000";

// Counts plain blanks only. SplitLines drops empty lines, so there is a letter to find.
size_t Indentation(const ScriptLine& line) {
    return line.text.find_first_not_of(' ');
}

// How many letters must be added, dropped or changed.
size_t Distance(const std::string& a, const std::string& b) {
    // One row of the usual table of edit distances is enough: before row[j] is overwritten it
    // holds the value for the letters of a up to the previous one, and diagonal keeps the one to
    // its left.
    std::vector<size_t> row(b.size() + 1);
    std::iota(row.begin(), row.end(), size_t{0});
    for (const char letter : a) {
        size_t diagonal = row[0]++;
        for (size_t j = 1; j < row.size(); j++) {
            // Upper and lower case count as equal. The mask is needed because std::tolower must
            // not get the negative values that bytes of UTF-8 may have as char.
            const size_t changed = diagonal + (std::tolower(letter & 0xFF) != std::tolower(b[j - 1] & 0xFF));
            diagonal = std::exchange(row[j], std::min({changed, row[j] + 1, row[j - 1] + 1}));
        }
    }
    return row.back();
}

}  // namespace

void Place::Fail(const std::string& why) const {
    throw SourceError(ToString() + ": " + why);
}

std::string Trim(std::string_view text) {
    const size_t first = text.find_first_not_of(kBlanks);
    return first == text.npos ? ""
                              : std::string(text.substr(first, text.find_last_not_of(kBlanks) - first + 1));
}

std::string Bare(const ScriptLine& line) {
    // The added blanks let a "#" at either end of the line begin a comment. One without blanks
    // around it stays, as in #ffe080.
    const std::string text = " " + line.text + " ";
    return Trim(text.substr(0, text.find(" # ")));
}

std::string AllWords(const Block& block) {
    std::string words;
    for (const ScriptLine& line : block.lines)
        words += Bare(line) + " ";
    return Trim(words);
}

std::vector<std::string> Split(std::string_view text, char separator) {
    std::vector<std::string> pieces;
    for (size_t start = 0; start <= text.size();) {
        const size_t end = std::min(text.find(separator, start), text.size());
        // Blanks in a row count as one separator, but other separators keep empty pieces: "a,,b"
        // gives three, and "" split at a comma gives one.
        if (separator != ' ' || end > start) pieces.push_back(Trim(text.substr(start, end - start)));
        start = end + 1;
    }
    return pieces;
}

std::vector<ScriptLine> SplitLines(std::string_view text) {
    std::vector<ScriptLine> lines;
    if (text.starts_with("\uFEFF")) text.remove_prefix(3);
    // Empty lines and comments are left out but still counted, so complaints name the line as an
    // editor shows it.
    for (int32_t number = 1; !text.empty(); number++) {
        const size_t end = std::min(text.find('\n'), text.size());
        ScriptLine line{number, std::string(text.substr(0, end))};
        if (line.text.ends_with('\r')) line.text.pop_back();
        if (!Bare(line).empty()) lines.push_back(std::move(line));
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return lines;
}

std::vector<Block> SplitBlocks(const std::string& file, std::span<const ScriptLine> lines) {
    std::vector<Block> blocks;
    for (const ScriptLine& line : lines) {
        const Place place{file, line.number};
        // The first line sets the level. A line at that level opens a block and a deeper one joins
        // the last, which exists because the first line always opens one.
        const size_t indentation = Indentation(line), level = Indentation(lines.front());
        if (line.text.find('\t') != std::string::npos) place.Fail("here is a tab; please use blanks");
        // Bytes that are not valid UTF-8 don't survive the way through String and back.
        if (String::FromUtf8(line.text).ToUtf8() != line.text) place.Fail("please save this file as UTF-8");
        if (line.text.compare(indentation, kWideBlank.size(), kWideBlank) == 0)
            place.Fail("this line is indented with a wide blank; please use plain ones");
        if (indentation < level) place.Fail("this line is indented less than the others of its block");
        if (indentation > level) {
            blocks.back().lines.push_back(line);
            continue;
        }
        const size_t end = std::min(line.text.find(' ', level), line.text.size());
        blocks.push_back({place, line.text.substr(level, end - level)});
        // What follows the head stays as a line with the same number, which is how Catalogue tells
        // a heading from the lines below. "item 5 sword" gives the head "item" and the line "5
        // sword".
        const ScriptLine rest{line.number, std::string(level, ' ') + Trim(line.text.substr(end))};
        if (!Bare(rest).empty()) blocks.back().lines.push_back(rest);
    }
    return blocks;
}

std::string Advice(const std::string& word, const std::vector<std::string>& known) {
    constexpr size_t kFew = 10;
    const auto nearest =
        std::ranges::min_element(known, {}, [&](const std::string& other) { return Distance(word, other); });
    if (nearest == known.end()) return "";
    // About one letter in three may be wrong: one in a word of three letters, two in one of six.
    // Beyond that a short list of known words is shown in full, a long one not at all.
    if (Distance(word, *nearest) <= (word.size() + 2) / 3) return "; did you mean \"" + *nearest + "\"?";
    if (known.size() > kFew) return "";
    std::string list;
    for (const std::string& other : known)
        list += (list.empty() ? "; choose from " : ", ") + other;
    return list;
}

// Runs a step and keeps its complaint instead of passing it on. What the step did before it failed
// is not undone, and other exceptions go through.
void Mistakes::Try(const std::function<void()>& step) {
    try {
        step();
    } catch (const SourceError& error) {
        // The same complaint can turn up more than once, but it is written down the first time
        // only.
        if (seen_.insert(error.what()).second)
            text_ += (text_.empty() ? "" : "\n") + std::string(error.what());
    }
}

void Mistakes::Add(const Place& place, const std::string& why) {
    Try([&] { place.Fail(why); });
}

void Mistakes::Raise() const {
    if (!text_.empty()) throw SourceError(text_);
}

}  // namespace tarnwick::content
