#include <algorithm>

#include "framework/formula/Operator.h"
#include "game/formula/CustomFormula.h"
#include "tools/content/scripts/FormulaReader.h"

namespace tarnwick::content {

using velto::framework::formula::FormulaBase;
using velto::framework::formula::Operator;

namespace {

constexpr std::string_view kSpokenTables[] = {"Talk", "EventMessage", "News"};

std::string Joined(const std::vector<std::string>& parts, const std::string& separator) {
    std::string text;
    for (const std::string& part : parts)
        text += (text.empty() ? "" : separator) + part;
    return text;
}

std::string Written(const Property& property, const std::vector<std::string>& arguments) {
    return arguments.empty() ? property.name : property.name + "(" + Joined(arguments, ",") + ")";
}

std::string Shown(const Property& property) {
    return property.alias + " (" + property.name + ")";
}

// "Item or ChipModel, [a number]"
std::string Shown(const std::vector<Parameter>& parameters) {
    std::vector<std::string> parts;
    for (const Parameter& parameter : parameters) {
        const std::string what = parameter.text             ? "a text"
                                 : parameter.tables.empty() ? "a number"
                                                            : Joined(parameter.tables, " or ");
        parts.push_back(parameter.optional ? "[" + what + (parameter.repeated ? " …]" : "]") : what);
    }
    return parts.empty() ? "nothing" : Joined(parts, ", ");
}

// An argument leaves comparisons to what stands around it: "[buildnum] hangar >= 2".
int32_t ArgumentPriority() {
    return Operator::data[Operator::EQUAL].Priority;
}

}  // namespace

const Property& FormulaReader::TakeProperty() {
    if (tokens_.Peek().kind != Token::Kind::Name) tokens_.FailFor("the name of a property");
    const std::string word = tokens_.Take().text;
    if (const Property* property = FindProperty(word)) return *property;
    tokens_.Fail("no property is called \"" + word + "\"; if it is a record, name its table: Item." + word);
}

// ---- Calls

std::string FormulaReader::Call(const Spoken& spoken) {
    if (!tokens_.Accept("["))
        tokens_.Fail("this line does nothing: an action begins with a name in brackets, as [talk]");
    const Property& property = TakeProperty();
    tokens_.Expect("]");
    if (!property.callable) tokens_.Fail(Shown(property) + " can only be asked, in a condition");

    std::vector<std::string> arguments;
    if (spoken && !tokens_.Is("ELSE")) {
        const bool record = !property.call.empty() && !property.call.front().tables.empty();
        const std::string table = record ? property.call.front().tables.front() : "";
        if (std::ranges::count(kSpokenTables, table) == 0)
            tokens_.Fail("only [talk], [evtmsg] and [news] take the lines below a colon");
        arguments.push_back(std::to_string(spoken(table)));
    }
    ReadArguments(property, property.call, arguments);
    if (tokens_.Is(",")) tokens_.Fail(Shown(property) + " takes no more than " + Shown(property.call));
    return "@" + Written(property, arguments);
}

// ---- Reads

// name, or name(a, b)
FormulaReader::Term FormulaReader::Read() {
    const Property& property = TakeProperty();
    if (property.answer == ValueKind::None) return Answer(property, {});
    std::vector<std::string> arguments;
    if (tokens_.Accept("(")) {
        ReadArguments(property, property.read, arguments);
        if (!tokens_.Is(")") && (arguments.empty() || tokens_.Is(",")))
            tokens_.Fail(Shown(property) + " takes no more than " + Shown(property.read));
        tokens_.Expect(")");
    }
    return Answer(property, arguments);
}

// "[name] a" is "name(a)". One more value must be reached or, if it is true or false, be matched.
FormulaReader::Term FormulaReader::BracketedRead() {
    const Property& property = TakeProperty();
    tokens_.Expect("]");
    if (property.answer == ValueKind::None) return Answer(property, {});
    std::vector<Parameter> required = property.read;
    std::erase_if(required, [](const Parameter& parameter) { return parameter.optional; });
    std::vector<std::string> arguments;
    ReadArguments(property, required, arguments);

    const Term read = Answer(property, arguments);
    if (required.empty() ? tokens_.Peek().kind != Token::Kind::Number : !tokens_.Accept(",")) return read;
    const Term value = Expression(ArgumentPriority());
    return {"(" + Combine(read, value.kind == ValueKind::Truth ? "==" : ">=", value).text + ")",
            ValueKind::Truth};
}

FormulaReader::Term FormulaReader::Answer(const Property& property,
                                          const std::vector<std::string>& arguments) const {
    if (property.answer == ValueKind::None)
        tokens_.Fail(Shown(property) + " is an action and can't be asked");
    if (arguments.empty() && !property.read.empty())
        tokens_.Fail(Shown(property) + " takes " + Shown(property.read));
    const bool stock = property.id == formula::CustomFormula::ITEM && arguments.size() > 1;
    return {Written(property, arguments), stock ? ValueKind::Number : property.answer};
}

// ---- Arguments

bool FormulaReader::ArgumentEndsAt(size_t ahead) const {
    const Token& token = tokens_.Peek(ahead);
    if (token.kind == Token::Kind::Sign) return token.text.find_first_of("+-*/%([") != 0 && token.text != "!";
    return token.kind == Token::Kind::End || tokens_.Is("THEN", ahead) || tokens_.Is("ELSE", ahead) ||
           tokens_.Is("AND", ahead) || tokens_.Is("OR", ahead);
}

// As many as the parameters allow, behind those that are known already.
void FormulaReader::ReadArguments(const Property& property, const std::vector<Parameter>& parameters,
                                  std::vector<std::string>& arguments) {
    for (bool first = true; !parameters.empty(); first = false) {
        const Parameter& parameter = parameters[std::min(arguments.size(), parameters.size() - 1)];
        if (arguments.size() >= parameters.size() && !parameter.repeated) return;
        if (first ? ArgumentEndsAt(0) : !tokens_.Accept(",")) {
            if (parameter.optional) return;
            tokens_.Fail(Shown(property) + " takes " + Shown(parameters));
        }
        arguments.push_back(Argument(property, parameter, arguments.empty()));
    }
}

std::string FormulaReader::Argument(const Property& property, const Parameter& parameter, bool first) {
    const Token& token = tokens_.Peek();
    if (!parameter.tables.empty() && ArgumentEndsAt(1)) {
        if (token.kind == Token::Kind::Name)
            return std::to_string(FindRecord(parameter.tables, tokens_.Take().text));
        // Later numbers may mean something else: a giver can be a tour.
        if (token.kind == Token::Kind::Number && first) CheckRecord(parameter.tables, token.text);
    }
    const Term term = Expression(ArgumentPriority());
    return parameter.text ? term.text : Need(term, ValueKind::Number, Shown(property));
}

// ---- Records

// "cafe", or "ChipModel.cafe" where that alone would not tell which.
int32_t FormulaReader::FindRecord(const std::vector<std::string>& tables, const std::string& word) const {
    const size_t dot = word.find('.');
    const std::string name = dot == std::string::npos ? word : word.substr(dot + 1);
    std::vector<std::string> found;
    int32_t number = 0, offset = 0;
    for (const std::string& table : tables) {
        const bool meant = dot == std::string::npos || word.substr(0, dot) == table;
        if (const std::optional<int32_t> id = meant ? records_.Find(table, name) : std::nullopt) {
            if (tables.size() > 1 && *id >= Parameter::kIdsOfATable)
                tokens_.Fail("the id of \"" + word + "\" must be below 1000 to be named here");
            found.push_back(table + "." + name);
            number = offset + *id;
        }
        offset += Parameter::kIdsOfATable;
    }
    if (found.empty()) tokens_.Fail("no " + Joined(tables, " or ") + " is called \"" + word + "\"");
    if (found.size() > 1) tokens_.Fail("which is meant: " + Joined(found, " or ") + "?");
    return number;
}

void FormulaReader::CheckRecord(const std::vector<std::string>& tables, const std::string& number) const {
    int32_t id = 0;
    const bool whole = FormulaBase::TryParseInt(String::FromUtf8(number), id);
    const int32_t place = std::min(id / Parameter::kIdsOfATable, static_cast<int32_t>(tables.size()) - 1);
    const std::string& table = tables[static_cast<size_t>(place)];
    if (!whole || !records_.Holds(table, id - place * Parameter::kIdsOfATable))
        tokens_.Fail("the number " + number + " names no " + table);
}

}  // namespace tarnwick::content
