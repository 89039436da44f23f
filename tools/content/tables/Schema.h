// What the compiler knows of the tables. All of it comes from game/data/Records.def, so a new column, flag or
// constant needs no change here.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "base/TypeInfo.h"

namespace tarnwick::content {

struct Column {
    std::string name;  // as the sources write it: without the "_" at its end
    const TypeInfo* type;
    std::string form;
    std::optional<std::string> usual;  // absent: every record must tell
};

struct Table {
    std::string word;  // with which its records begin
    std::string className;
    std::string file;
    std::string ids;
    bool named = false;
    std::vector<Column> columns;
    std::map<std::string, int64_t> constants;  // an enumerator as "Types_Invite"
    std::map<int32_t, std::string> fixedIds;

    bool IsSpoken() const { return ids == "spoken"; }
    const Column* FindColumn(const std::string& name) const;
    // The constants that begin so, by the names that the sources give them: "very_bad", "all_city".
    std::map<std::string, int64_t> Words(const std::string& prefix) const;
};

// In the order in which the game loads them. The record classes are registered by this.
const std::vector<Table>& Tables();
// By its word, or its class with or without "Data"; null for none.
const Table* FindTable(const std::string& name);

}  // namespace tarnwick::content
