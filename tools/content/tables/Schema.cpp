/*
 * Builds the list of tables by including Records.def with macros that turn its entries into calls.
 * RECORD opens a table and the macros after it add to the last one, so their order matters.
 * Tables() does this once and keeps the list, so pointers to its tables and columns stay valid.
 */
#include "tools/content/tables/Schema.h"

#include <algorithm>
#include <cctype>

#include "game/data/Records.h"

namespace tarnwick::content {

namespace {

// Parts words where a capital follows a small letter: "VeryBad" gives "very_bad", but "NPCTalk"
// gives "npctalk".
std::string SnakeCase(std::string_view name) {
    std::string word;
    for (size_t i = 0; i < name.size(); i++) {
        if (i > 0 && std::isupper(name[i]) && std::islower(name[i - 1])) word += '_';
        word += static_cast<char>(std::tolower(name[i]));
    }
    return word;
}

void AddConstants(Table& table, const std::string& prefix, std::string_view list) {
    for (const auto& [name, value] : data::ParseEnumerators(list))
        table.constants[prefix + name] = value;
}

void AddIds(Table& table, std::string_view list) {
    for (const auto& [name, id] : data::ParseEnumerators(list))
        table.fixedIds[static_cast<int32_t>(id)] = name;
}

void AddColumn(Table& table, const std::string& field, std::string form, const char* usual) {
    const TypeInfo& owner = *Types::Find(String::FromUtf8("data." + table.className));
    const TypeInfo& type = owner.FindField(String::FromUtf8(field))->Type();
    // For an enum the nested name replaces the given form: "QuestData+Types" gives "Types_", the
    // prefix under which ENUM stored its constants.
    if (type.Kind == TypeKind::Enum) form = type.FullName.Split(u'+').back().ToUtf8() + "_";
    table.columns.push_back({field.substr(0, field.size() - 1), &type, std::move(form)});
    // Null comes from REQUIRED and leaves usual absent.
    if (usual) table.columns.back().usual = usual;
}

std::vector<Table> Describe() {
    // AddColumn looks up the registered classes, so this must come first.
    data::RegisterRecords();
    std::vector<Table> tables;
#define RECORD(Class, word, file, slot, ids) tables.push_back({word, #Class, file, ids});
#define NAMED tables.back().named = true;
#define FLAGS(...) AddConstants(tables.back(), "", #__VA_ARGS__);
#define CONSTANTS FLAGS
#define IDS(...) AddIds(tables.back(), #__VA_ARGS__);
#define ENUM(Name, ...) AddConstants(tables.back(), #Name "_", #__VA_ARGS__);
#define REQUIRED nullptr
#define COLUMN(Kind, name, form, usual) AddColumn(tables.back(), #name, form, usual);
#define STATE(...)
#define LINK(...)
#define SAVED(...)
#define END_RECORD
#include "game/data/Records.def"
#include "game/data/Undefine.inc"
#undef REQUIRED
    return tables;
}

}  // namespace

const Column* Table::FindColumn(const std::string& name) const {
    const auto found = std::ranges::find(columns, name, &Column::name);
    return found == columns.end() ? nullptr : &*found;
}

std::map<std::string, int64_t> Table::Words(const std::string& prefix) const {
    std::map<std::string, int64_t> words;
    // The map is sorted, so names with one prefix stand together. END marks the end of an enum and
    // is no word for the sources.
    for (auto at = constants.lower_bound(prefix); at != constants.end() && at->first.starts_with(prefix);
         ++at)
        if (at->first != prefix + "END") words[SnakeCase(at->first.substr(prefix.size()))] = at->second;
    return words;
}

const std::vector<Table>& Tables() {
    static const std::vector<Table> tables = Describe();
    return tables;
}

const Table* FindTable(const std::string& name) {
    for (const Table& table : Tables())
        if (table.word == name || table.className == name || table.className == name + "Data") return &table;
    return nullptr;
}

}  // namespace tarnwick::content
