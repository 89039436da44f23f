// The names by which the sources of the content call the records of the tables: "cafe" is facility 29.
// Tables, scripts and maps look each other up here.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>

namespace tarnwick::content {

// A table is called by its record class: "ChipModel", "EventData".
class Names {
public:
    // False when the table has that name already.
    bool Add(const std::string& table, const std::string& name, int32_t id) {
        return ids_[table].emplace(name, id).second;
    }

    std::optional<int32_t> Find(const std::string& table, const std::string& name) const {
        const auto found = All(table).find(name);
        return found == All(table).end() ? std::nullopt : std::optional(found->second);
    }
    const std::map<std::string, int32_t>& All(const std::string& table) const {
        static const std::map<std::string, int32_t> none;
        const auto found = ids_.find(table);
        return found == ids_.end() ? none : found->second;
    }

private:
    std::map<std::string, std::map<std::string, int32_t>> ids_;
};

}  // namespace tarnwick::content
