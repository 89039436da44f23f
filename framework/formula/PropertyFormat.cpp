/*
 * Turns the written list of a property's arguments into descriptions and compares property names.
 * ParseArguments cuts the text at commas and takes off a trailing "..." before Describe sorts each
 * piece into a type.
 */
#include "framework/formula/PropertyFormat.h"

#include <algorithm>

#include "framework/data/BaseData.h"

namespace tarnwick::velto::framework::formula {

namespace {

using ArgumentsInfo = PropertyFormat::ArgumentsInfo;

// "Item" is looked up as "data.Item" first and then as "data.ItemData".
const TypeInfo& RecordType(const String& piece) {
    for (const String& name : {u"data." + piece, u"data." + piece + u"Data"})
        if (const TypeInfo* type = Types::Find(name)) return *type;
    throw ArgumentException(u"AddProperty で指定された " + piece + u" クラスが見つかりません。");
}

ArgumentsInfo Describe(const String& piece, bool dot) {
    const String word = piece.ToLower();
    if (word == u"i" || word == u"int" || word == u"integer") return {ArgumentsInfo::Type::Integer, {}, dot};
    if (word == u"s" || word == u"str" || word == u"string") return {ArgumentsInfo::Type::String, {}, dot};
    if (word == u"?") return {ArgumentsInfo::Type::User, {}, dot};
    // The class is looked up now, so an unknown one throws while the list is parsed and not at the
    // first use of the id. The function keeps a reference to the TypeInfo, which must outlive it.
    const auto getId = [&type = RecordType(piece)](const String& name) {
        return data::RecordClass::Of(type).GetId(name);
    };
    return {ArgumentsInfo::Type::Data, getId, dot};
}

}  // namespace

std::vector<ArgumentsInfo> PropertyFormat::ParseArguments(const String& text) {
    const String dots = u"...";
    std::vector<ArgumentsInfo> descriptions;
    if (text.IsNull()) return descriptions;
    for (const String& piece : text.Split(u',')) {
        const bool dot = piece.EndsWith(dots);
        descriptions.push_back(
            Describe(dot ? piece.Substring(0, piece.Length() - dots.Length()) : piece, dot));
    }
    return descriptions;
}

bool PropertyFormat::EqualsName(const String& name) const {
    return std::ranges::equal(Name.View(), name.View(),
                              [](char16_t a, char16_t b) { return ToLower(a) == ToLower(b); });
}

}  // namespace tarnwick::velto::framework::formula
