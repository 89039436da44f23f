// From the words of a source to numbers, by the forms that game/data/Records.def describes.
#pragma once

#include "tools/content/Names.h"
#include "tools/content/Resources.h"
#include "tools/content/tables/Outline.h"
#include "tools/content/tables/Schema.h"

namespace tarnwick::content {

// 120_000, or a colour such as #ffe080.
std::optional<int64_t> ParseNumber(std::string word);

struct Range {
    static std::optional<Range> Parse(const std::string& form);  // "n", "1.." or "0..99"
    // `what` is the subject of the complaint.
    int64_t Read(const std::string& word, const std::string& what, const Place& place) const;

    int64_t least = INT32_MIN, most = INT32_MAX;
};

class Forms {
public:
    Forms(const Names& names, const std::vector<Resource>& resources)
        : names_(names), resources_(resources) {}

    // One word, in the form of one number of a column of that table.
    int64_t Read(const Table& table, const std::string& form, const std::string& word,
                 const std::string& field, const Place& place);

private:
    // One of the things that a form allows.
    struct Choice {
        std::string kind;  // which may stand before a name, with a slash
        std::map<std::string, int64_t> words;
        std::optional<Range> range;
        int64_t offset = 0;
    };

    Choice ParseChoice(const Table& table, std::string form) const;
    const std::vector<Choice>& ChoicesOf(const Table& table, const std::string& form);
    static int64_t ReadName(const std::vector<Choice>& choices, const std::string& word,
                            const std::string& field, const Place& place);

    const Names& names_;
    const std::vector<Resource>& resources_;
    std::map<std::pair<const Table*, std::string>, std::vector<Choice>> forms_;
};

}  // namespace tarnwick::content
