// From a field of a source to its cell, by the type of the column.
#pragma once

#include "tools/content/tables/Form.h"
#include "tools/content/tables/Texts.h"

namespace tarnwick::content {

class Cells {
public:
    Cells(const Table& table, Forms& forms, ScriptCompiler& scripts)
        : table_(table), forms_(forms), scripts_(scripts) {}

    Both Make(const Column& column, const Block& field);
    // Each line adds its flags to those before, or takes them away with a minus.
    int64_t Flags(const std::vector<Block>& lines);

private:
    std::string Single(const Column& column, const std::string& form, const std::string& word,
                       const Place& place);
    std::string Row(const Column& column, const std::string& form, const std::string& text,
                    const Place& place);
    std::string Rows(const Column& column, const std::string& text, const Place& place);
    std::string Numbers(const Column& column, const Block& field);

    const Table& table_;
    Forms& forms_;
    ScriptCompiler& scripts_;
};

}  // namespace tarnwick::content
