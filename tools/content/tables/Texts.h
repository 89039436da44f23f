// Texts of the tables: the Japanese, a bar, and its English. The English may also have the next line to
// itself.
#pragma once

#include "tools/content/tables/Outline.h"

namespace tarnwick::content {

// A text, a cell or a row, in both languages.
struct Both {
    Both() = default;
    Both(std::string same) : japanese(same), english(std::move(same)) {}
    Both(std::string inJapanese, std::string inEnglish)
        : japanese(std::move(inJapanese)), english(std::move(inEnglish)) {}

    Both& operator+=(const Both& more) {
        japanese += more.japanese;
        english += more.english;
        return *this;
    }

    std::string japanese, english;
};

Both Join(const std::vector<Both>& pieces, const std::string& separator);

// Bare lines, each with the English that stood below it.
std::vector<ScriptLine> GatherTexts(std::span<const ScriptLine> lines);
// As it is written into a cell. What has no words in it, a code or a number, may do without a bar.
Both ReadBoth(const std::string& text, const Place& place);
std::vector<Both> ReadTexts(const std::string& file, std::span<const ScriptLine> lines);

}  // namespace tarnwick::content
