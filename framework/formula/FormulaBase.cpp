/*
 * Keeps the properties that a derived engine registers and finds them by name for the compiler.
 * Each registration also goes into one table of names shared by the engines, which turns an id
 * back into text. The rest compiles table cells and throws where a hook has no answer.
 */
#include "framework/formula/FormulaBase.h"

#include <algorithm>
#include <map>

#include "base/teskel/util/text/Language.h"
#include "framework/data/DataPointer.h"

namespace tarnwick::velto::framework::formula {

namespace {

// Created at first use, so an engine built during static initialization finds it ready.
std::map<int32_t, String>& PropertyTable() {
    static std::map<int32_t, String> names;
    return names;
}

}  // namespace

void FormulaBase::AddProperty(int32_t id, const String& name, const String& callArgs, const String& getArgs) {
    PropertyTable()[id] = name;
    propertyFormats_.push_back(
        {id, name, PropertyFormat::ParseArguments(callArgs), PropertyFormat::ParseArguments(getArgs)});
}

const PropertyFormat* FormulaBase::FindProperty(const String& name) const {
    const auto found = std::ranges::find_if(
        propertyFormats_, [&](const PropertyFormat& format) { return format.EqualsName(name); });
    // Points into the list, so a later AddProperty may make it invalid.
    return found == propertyFormats_.end() ? nullptr : &*found;
}

String FormulaBase::PropertyName(int32_t id) {
    const auto found = PropertyTable().find(id);
    return found == PropertyTable().end() ? String::Of(id) : found->second;
}

Ref<FormulaData> FormulaBase::_read(data::DataPointer& p) {
    const Ref<FormulaData> formula = _parse(p.Text());
    // Moves on after the parse, so a formula that throws leaves the pointer on its own cell.
    ++p;
    return formula;
}

FormulaValue FormulaBase::ReadPropertyArgument(int32_t, int32_t, const String& value, bool) {
    throw FormatException(u"プロパティ引数の解析に失敗しました : " + value);
}

void FormulaBase::FailCall(int32_t id) {
    throw InvalidOperationException(u"プロパティの実行に失敗しました : " + String::Of(id));
}

void FormulaBase::FailGet(int32_t id) {
    throw InvalidOperationException(u"プロパティの取得に失敗しました : " + String::Of(id));
}

String FormulaBase::LT(const String& text, const String& arg) {
    return teskel::util::Language::LT(text, arg);
}

}  // namespace tarnwick::velto::framework::formula
