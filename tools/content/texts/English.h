// content/english.txt: the English for the texts in the code. Its head tells how it is written.
#pragma once

#include <filesystem>
#include <set>
#include <string>
#include <vector>

namespace tarnwick::content {

struct English {
    struct Pair {
        std::string Japanese, Text;
        bool SoftKey;
        std::string Where;  // file and line
    };

    explicit English(const std::filesystem::path& file);  // empty when there is none

    // The lines of "text.txt" or "softkey.txt", each with its line feed.
    std::string Table(bool softKeys) const;

    std::vector<Pair> Pairs;
    std::set<std::string> HiddenTexts;  // that never reach the screen
    std::vector<std::string> HiddenPaths;

private:
    bool ReadLine(std::string_view line, bool softKey, const std::string& where);
};

// As the game's table of translations holds a text: line breaks and tabs are spelled out.
std::string InOneCell(std::string_view text);

}  // namespace tarnwick::content
