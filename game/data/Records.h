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

inline constexpr int32_t kSoldOut = 1000;  // outOfStock_ of what the shop has none left of

bool HasLines(const Script& script);
// The first argument of the script's first call of a property; -1 when it has none.
int32_t ArgumentOf(const Script& script, int32_t property);

// A count and that many numbers from a record's block.
Ints ReadInts(java::io::InputStream& stream);

// The names and numbers of "A = -1, B, C".
std::vector<std::pair<std::string, int64_t>> ParseEnumerators(std::string_view list);
EnumTable NestedEnum(const TypeInfo& owner, std::string_view name, std::string_view enumerators);

// A column of a record that no row has filled: a save may know records that the table has lost.
template <class T>
T Blank() {
    if constexpr (detail::IsArray<T>::value) return T(0);
    if constexpr (std::is_same_v<T, String>) return u"";
    return T{};
}

}  // namespace data
}  // namespace tarnwick
