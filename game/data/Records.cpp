/*
 * Small helpers for the record classes: questions to scripts, searches in arrays of ids, numbers
 * from a stream, and the parser for lists of enumerators. A search that finds nothing answers with
 * -1, null or an empty text.
 */
#include "game/data/Records.h"

#include <algorithm>

#include "base/java/lang/JLong.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "framework/script/ScriptData.h"
#include "game/Macro.h"

namespace tarnwick::data {

using velto::teskel::util::StreamUtil;

bool HasLines(const Script& script) {
    return !ScriptData::CheckEmpty(script);
}

// The argument is the second cell: a call {7, 12} gives 12, and {7} alone gives -1. An argument of
// -1 looks the same as none.
int32_t ArgumentOf(const Script& script, int32_t property) {
    const Ints call = script ? script->GetProperty(property) : Ints();
    return !call.IsNull() && call.Length() > 1 ? call[1] : -1;
}

// Each row needs at least one cell, since the first is read without a check.
Ints RowOf(const Ints2& rows, int32_t id) {
    const auto row = std::ranges::find(rows, id, [](const Ints& cells) { return cells[0]; });
    return row == rows.end() ? nullptr : *row;
}

bool Holds(const Ints& ids, int32_t id) {
    return std::ranges::find(ids, id) != ids.end();
}

String DistanceText(int32_t distance) {
    static const String names[] = {u"近", u"中", u"遠"};
    return distance >= 1 && distance <= std::ssize(names) ? form::Macro::LT(names[distance - 1]) : u"";
}

// A count of zero or less reads nothing further and gives an empty array.
Ints ReadInts(java::io::InputStream& stream) {
    std::vector<int32_t> values;
    for (int32_t left = StreamUtil::ReadInt(stream); left > 0; left--)
        values.push_back(StreamUtil::ReadInt(stream));
    return Ints::Of(values);
}

// An entry without a number takes the one before plus 1, and the first takes 0: "A, B = 5, C"
// gives 0, 5 and 6.
std::vector<std::pair<std::string, int64_t>> ParseEnumerators(std::string_view list) {
    std::vector<std::pair<std::string, int64_t>> enumerators;
    int64_t value = 0;
    for (const String& entry : String::FromUtf8(list).Split(u',')) {
        const std::vector<String> sides = entry.Split(u'=');
        if (sides.size() > 1) value = java::lang::JLong::ParseLong(sides[1]);
        enumerators.emplace_back(sides[0].Trim().ToUtf8(), value++);
    }
    return enumerators;
}

EnumTable NestedEnum(const TypeInfo& owner, std::string_view name, std::string_view enumerators) {
    EnumTable table{owner.FullName + u"+" + String::FromUtf8(name), {}};
    for (const auto& [word, value] : ParseEnumerators(enumerators))
        table.Entries.push_back({String::FromUtf8(word), static_cast<int32_t>(value)});
    return table;
}

}  // namespace tarnwick::data
