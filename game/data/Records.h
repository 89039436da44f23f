// What the game's record classes share. Each class has its fields in a file of its own, see Records.def, and
// its rules in its source file; what its records hold is written under content/tables/.
#pragma once

#include <string_view>

#include "framework/data/BaseData.h"

namespace tarnwick {

namespace velto::framework::script {
class ScriptData;
}

namespace data {

using velto::framework::data::BaseDataOf;
using velto::framework::data::DataFormat;
using velto::framework::data::DataPointer;
using velto::framework::data::RecordClass;
using velto::framework::script::ScriptData;

using Ints = Array<int32_t>;
using Ints2 = Array<Ints>;
using Ints3 = Array<Ints2>;
using Bools = Array<bool>;
using Texts = Array<String>;
using Script = Ref<ScriptData>;

// Makes the record classes and their enumerations known by name, for DataManager::Init and for saves.
void RegisterRecords();

// A number that may name records of several tables has a thousand for each: for `[gift]` an item is its id, a
// facility model its id plus 1000, and a part its id plus 2000.
constexpr int32_t kIdsPerTable = 1000;

bool HasLines(const Script& script);
// The first argument of the first call of this property in the script; -1 if there is none.
int32_t ArgumentOf(const Script& script, int32_t property);

// The first row that begins with the id; null when none does.
Ints RowOf(const Ints2& rows, int32_t id);
bool Holds(const Ints& ids, int32_t id);

String DistanceText(int32_t distance);  // of a city, or the range of an aircraft: near, middle, far

// A count and that many numbers from a record's block.
Ints ReadInts(java::io::InputStream& stream);

// The names and numbers of "A = -1, B, C".
std::vector<std::pair<std::string, int64_t>> ParseEnumerators(std::string_view list);
EnumTable NestedEnum(const TypeInfo& owner, std::string_view name, std::string_view enumerators);

// ---- For record classes whose first two states are STATE_UNFINDED and STATE_FINDED

// False also for a record in a later state, such as a request that the player has accepted.
template <class Record>
bool IsFound(const Record& record) {
    return record.state_ == Record::STATE_FINDED;
}

// A record that is found counts as new to the player. Returns true if it wasn't found before.
template <class Record>
bool EnterState(Record& record, int32_t state) {
    const bool found = record.state_ == Record::STATE_UNFINDED && state == Record::STATE_FINDED;
    if (found) record.new_ = true;
    record.state_ = state;
    return found;
}

// Called at a new game. What the player knows from the start doesn't count as new.
template <class Record>
void BeginState(Record& record, bool found) {
    record.state_ = found ? Record::STATE_FINDED : Record::STATE_UNFINDED;
    if (found) record.new_ = false;
}

// The value of a column for a record that is in the save but no longer in the table.
template <class T>
T Blank() {
    if constexpr (detail::IsArray<T>::value) return T(0);
    if constexpr (std::is_same_v<T, String>) return u"";
    return T{};
}

}  // namespace data
}  // namespace tarnwick
