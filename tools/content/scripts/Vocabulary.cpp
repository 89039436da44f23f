#include "tools/content/scripts/Vocabulary.h"

#include <algorithm>
#include <map>

#include "game/formula/CustomFormula.h"
#include "game/savedata/SaveData.h"
#include "tools/content/Source.h"
#include "tools/content/tables/Outline.h"

namespace tarnwick::content {

using formula::CustomFormula;

namespace {

// What a property really takes, where the game declares less or leaves it open. "|" stands between the tables
// that may be meant, "?" behind what may be left out.
const std::map<int32_t, String> kCallForms = {
    {CustomFormula::MONEY, u"i,i?"},                               // amount, line of the report
    {CustomFormula::BUILD, u"ChipModel|ChipArea,i?"},              // count
    {CustomFormula::SPECIAL, u"i,i..."},                           // action, and what that takes
    {CustomFormula::ITEM, u"Item|ChipModel,i?,i?"},                // count, 1 to announce it
    {CustomFormula::SALE, u"Item|ChipModel|Airplane,i?,i?"},       // count, 1 to announce it
    {CustomFormula::GIFT, u"Item|ChipModel|Parts,i?,Character?"},  // count, giver
    {CustomFormula::TALK_MODE, u"i,i..."},
    {CustomFormula::LANDEXPAND, u"i"},
    {CustomFormula::CITY, u"City,i?"},  // 0 for no event
    {CustomFormula::PUBLICITY, u"i"},
};
const std::map<int32_t, String> kReadForms = {
    {CustomFormula::ITEM, u"Item,i?"},
    {CustomFormula::QUEST, u"Quest"},
};

#define FLAG(name) std::pair("FLAG_" #name, savedata::SaveData::FLAG_##name)
const std::map<std::string, int32_t> kFlags = {
    FLAG(FAIR),        FLAG(SHOP),         FLAG(THIEF),         FLAG(PARTS_UPGRADE), FLAG(PLANE_SHOP),
    FLAG(FLIGHT_PLAN), FLAG(EXAMINATION),  FLAG(INTERNATIONAL), FLAG(POMMOSHOP),     FLAG(AWARD),
    FLAG(QUEST),       FLAG(LABO),         FLAG(TOURIST),       FLAG(RANKUP),        FLAG(RESIDENT),
    FLAG(CHART),       FLAG(PLANE_IMPROVE)};
#undef FLAG

Parameter ParameterOf(const String& piece) {
    Parameter parameter;
    parameter.repeated = piece.EndsWith(u"...");
    parameter.optional = parameter.repeated || piece.EndsWith(u"?");
    const String kind = piece.Replace(u"...", u"").Replace(u"?", u"");
    parameter.text = kind == u"s";
    if (kind == u"s" || kind == u"i") return parameter;
    for (const String& table : kind.Split(u'|'))
        parameter.tables.push_back(table.ToUtf8());
    return parameter;
}

std::vector<Parameter> ParametersOf(int32_t id, const std::map<int32_t, String>& forms,
                                    const String& declared) {
    const String form = forms.contains(id) ? forms.at(id) : declared;
    std::vector<Parameter> parameters;
    if (form.IsNull()) return parameters;
    for (const String& piece : form.Split(u','))
        parameters.push_back(ParameterOf(piece));
    return parameters;
}

Property Describe(int32_t id, const String& name, const char* constant, const String& callArgs,
                  const String& getArgs, bool callable, ValueKind answer) {
    return {.id = id,
            .name = name.ToUtf8(),
            .alias = InSmallLetters(constant),
            .callable = callable,
            .answer = answer,
            .call = ParametersOf(id, kCallForms, callArgs),
            .read = ParametersOf(id, kReadForms, getArgs)};
}

}  // namespace

const std::vector<Property>& Properties() {
    static const std::vector<Property> properties = {
#define PROPERTY(constant, id, name, callArgs, getArgs, callable, answer) \
    Describe(id, name, #constant, callArgs, getArgs, callable, ValueKind::answer),
#include "game/formula/Properties.def"
#undef PROPERTY
    };
    return properties;
}

const Property* FindProperty(const std::string& word) {
    const auto found = std::ranges::find_if(Properties(), [&](const Property& property) {
        return property.name == word || property.alias == InSmallLetters(word);
    });
    return found == Properties().end() ? nullptr : &*found;
}

std::optional<int32_t> FindFlag(const std::string& word) {
    return kFlags.contains(word) ? std::optional(kFlags.at(word)) : std::nullopt;
}

std::vector<std::string> KnownWords() {
    std::vector<std::string> words = KeysOf(kFlags);
    for (const Property& property : Properties())
        words.push_back(property.alias);
    return words;
}

std::optional<size_t> NumbersOfSpecialAction(int32_t action) {
    constexpr int32_t kLast = 41;
    static const std::map<int32_t, size_t> withNumbers = {
        {1, 1},   // the step of the tutorial
        {5, 1},   // the request that was achieved
        {13, 2},  // the aircraft that was improved, and in what
        {16, 1},  // the aircraft to buy
        {36, 1},  // the aircraft to paint
    };
    if (action < 0 || action > kLast) return {};
    return withNumbers.contains(action) ? withNumbers.at(action) : 0;
}

// A month of the game lasts one day.
int64_t DateValue(int32_t year, int32_t month, int32_t hour, int32_t minute) {
    return (((int64_t{year} * 12 + month) * 24 + hour) * 60 + minute) * 60;
}

}  // namespace tarnwick::content
