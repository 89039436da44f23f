// All records that the sources hold, each with its id, its name and the text of its fields, those of its
// patterns included. Nothing in a field has been understood yet: first every name must be known.
#pragma once

#include <filesystem>

#include "tools/content/Names.h"
#include "tools/content/tables/Outline.h"
#include "tools/content/tables/Schema.h"

namespace tarnwick::content {

struct Entry {
    Block block;  // below the first line
    std::string name;
    int32_t id = -1;  // stays so for a pattern
    std::map<std::string, Block> fields;
    std::vector<Block> flags;  // its patterns' first
};

class Catalogue {
public:
    // Reads every ".txt" below the folder.
    Catalogue(const std::filesystem::path& folder, Mistakes& mistakes);

    const std::map<int32_t, const Entry*>& Records(const Table& table) const {
        return shelves_.at(&table).byId;
    }
    const Names& GetNames() const { return names_; }
    // Records that the code counts on and gaps at which it would stop.
    void CheckIds() const;

private:
    struct Shelf {
        std::map<std::string, Entry> byName;
        std::map<int32_t, const Entry*> byId;
    };

    void Add(Block block);
    void Number(const Table& table, Entry& entry, int32_t id);
    void NumberLikeOthers(const Table& table, Entry& entry);
    void ReadFields(const Table& table, Entry& entry, std::vector<const Entry*> heirs);

    std::string folder_;
    Mistakes& mistakes_;
    std::map<const Table*, Shelf> shelves_;
    std::set<const Entry*> read_;
    Names names_;
};

}  // namespace tarnwick::content
