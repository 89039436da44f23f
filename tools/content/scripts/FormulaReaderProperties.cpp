/*
 * Parses properties, as calls "[name] a,b" and as reads "name(a,b)" or "[name] a", and writes them
 * back with numbers in the place of record names. Each way in takes the property first, then hands
 * a list of parameters to one argument reader, which returns to the expression parser for whatever
 * isn't a lone record name. A read comes back as text with a kind, so that the formula around it
 * can check and combine it. All of them move the same token cursor, so what stands ahead must be
 * examined before it is taken, and a mistake ends the reading with an exception.
 */
#include <algorithm>

#include "framework/formula/Operator.h"
#include "game/data/Records.h"
#include "game/formula/CustomFormula.h"
#include "tools/content/scripts/FormulaReader.h"
#include "tools/content/tables/Outline.h"
#include "tools/content/tables/Schema.h"

namespace tarnwick::content {

using velto::framework::formula::FormulaValue;
using velto::framework::formula::Operator;

namespace {

// Compared with the first table of a call's first parameter. The empty name that stands for "takes
// no record" matches none of them.
constexpr std::string_view kSpokenTables[] = {"Talk", "EventMessage", "News"};

std::string Joined(const std::vector<std::string>& parts, const std::string& separator) {
    std::string text;
    for (const std::string& part : parts)
        text += (text.empty() ? "" : separator) + part;
    return text;
}

// Without arguments the brackets are left out too, so "name()" is written as "name".
std::string Written(const Property& property, const std::vector<std::string>& arguments) {
    return arguments.empty() ? property.name : property.name + "(" + Joined(arguments, ",") + ")";
}

std::string Shown(const Property& property) {
    return property.alias + " (" + property.name + ")";
}

// As the sources call them: "item or facility".
std::string Shown(std::vector<std::string> tables) {
    for (std::string& table : tables)
        table = FindTable(table)->word;
    return Joined(tables, " or ");
}

// "item or facility, [a number]"
std::string Shown(const std::vector<Parameter>& parameters) {
    std::vector<std::string> parts;
    for (const Parameter& parameter : parameters) {
        const std::string what = parameter.text             ? "a text"
                                 : parameter.tables.empty() ? "a number"
                                                            : Shown(parameter.tables);
        parts.push_back(parameter.optional ? "[" + what + (parameter.repeated ? " …]" : "]") : what);
    }
    return parts.empty() ? "nothing" : Joined(parts, ", ");
}

// An argument leaves comparisons to what stands around it: "[buildnum] hangar >= 2".
int32_t ArgumentPriority() {
    return Operator::data[Operator::EQUAL].Priority;
}

}  // namespace

// The reference points into the static list of properties, so callers can keep it while nested
// arguments take properties of their own.
const Property& FormulaReader::TakeProperty() {
    if (tokens_.Peek().kind != Token::Kind::Name) tokens_.FailFor("the name of a property");
    const std::string word = tokens_.Take().text;
    if (const Property* property = FindProperty(word)) return *property;
    const std::string advice = Advice(word, KnownWords());
    tokens_.Fail("no property is called \"" + word + "\"" +
                 (advice.empty() ? "; a record needs its kind in front here, as in facility.cafe" : advice));
}

// ---- Calls

std::string FormulaReader::Call(const Spoken& spoken) {
    if (!tokens_.Accept("["))
        tokens_.Fail("this line does nothing: an action begins with a name in brackets, as [talk]");
    const Property& property = TakeProperty();
    tokens_.Expect("]");
    if (!property.callable) tokens_.Fail(Shown(property) + " can only be asked, in a condition");

    std::vector<std::string> arguments;
    // In "IF a THEN [b] ELSE [talk]:" both calls are given `spoken`, but the lines belong to the
    // second. A call with ELSE right behind its bracket therefore leaves them alone.
    if (spoken && !tokens_.Is("ELSE")) {
        const bool record = !property.call.empty() && !property.call.front().tables.empty();
        const std::string table = record ? property.call.front().tables.front() : "";
        if (std::ranges::count(kSpokenTables, table) == 0)
            tokens_.Fail("only [talk], [evtmsg] and [news] take the lines below a colon");
        // The plain id will do as the argument: the table is the first of its parameter, and the
        // first table has the offset 0 in FindRecord.
        arguments.push_back(std::to_string(spoken(table)));
    }
    // If a spoken record is in place already, this goes on with the second parameter and expects
    // no comma in front of it.
    ReadArguments(property, property.call, arguments);
    // ReadArguments stops when the parameters are used up and doesn't look further, so a comma
    // here means one argument too many.
    if (tokens_.Is(",")) tokens_.Fail(Shown(property) + " takes no more than " + Shown(property.call));
    if (property.id == formula::CustomFormula::SPECIAL) CheckSpecialAction(arguments);
    return "@" + Written(property, arguments);
}

// The first parameter of this call is required, so there is a front to read. An action that is
// computed rather than constant can't be looked up and passes unchecked.
void FormulaReader::CheckSpecialAction(const std::vector<std::string>& arguments) const {
    const std::optional<FormulaValue> action = Term{arguments.front(), ValueKind::Number}.Constant();
    if (!action) return;
    const std::string name = "special action " + std::to_string(action->ToInt());
    // No value means that there is no such action; zero means that it exists and needs nothing
    // more.
    const std::optional<size_t> numbers = NumbersOfSpecialAction(action->ToInt());
    if (!numbers) tokens_.Fail("there is no " + name);
    // The arguments include the action itself. Action 13 needs two numbers, so "13,4" with its two
    // arguments fails and "13,4,2" passes.
    if (arguments.size() <= *numbers)
        tokens_.Fail(name + " needs " + (*numbers == 1 ? "one more number" : "two more numbers"));
}

// ---- Reads

// name, or name(a, b)
FormulaReader::Term FormulaReader::Read() {
    const Property& property = TakeProperty();
    // Answer fails for every action. Asking it before the arguments are read gives that message
    // instead of a complaint about them.
    if (property.answer == ValueKind::None) return Answer(property, {});
    std::vector<std::string> arguments;
    if (tokens_.Accept("(")) {
        ReadArguments(property, property.read, arguments);
        // Still no argument although something stands before the ")" means that the property takes
        // none; a comma means that it takes fewer. Other leftovers are caught by the Expect below.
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
    // Optional parameters are dropped so that a comma behind the required ones can only introduce
    // the value to compare with. With the form "Item,i?", "cafe, 3" is the item cafe and the value
    // 3, not two arguments.
    std::vector<Parameter> required = property.read;
    std::erase_if(required, [](const Parameter& parameter) { return parameter.optional; });
    std::vector<std::string> arguments;
    ReadArguments(property, required, arguments);

    const Term read = Answer(property, arguments);
    // Without required arguments there is no comma to wait for, and only a number directly behind
    // the bracket counts as the value: "[name] 5" means at least 5, while "[name] >= 5" returns
    // the bare read and leaves the sign to the caller.
    if (required.empty() ? tokens_.Peek().kind != Token::Kind::Number : !tokens_.Accept(",")) return read;
    const Term value = Expression(ArgumentPriority());
    // The brackets keep the comparison whole when the formula around it adds operators.
    return {"(" + Combine(read, value.kind == ValueKind::Truth ? "==" : ">=", value).text + ")",
            ValueKind::Truth};
}

FormulaReader::Term FormulaReader::Answer(const Property& property,
                                          const std::vector<std::string>& arguments) const {
    if (property.answer == ValueKind::None)
        tokens_.Fail(Shown(property) + " is an action and can't be asked");
    // A bare name is accepted only from a property that has no parameters for reading.
    if (arguments.empty() && !property.read.empty())
        tokens_.Fail(Shown(property) + " takes " + Shown(property.read));
    // With a second argument ITEM answers a number, whatever kind it is declared with.
    const bool stock = property.id == formula::CustomFormula::ITEM && arguments.size() > 1;
    return {Written(property, arguments), stock ? ValueKind::Number : property.answer};
}

// ---- Arguments

bool FormulaReader::ArgumentEndsAt(size_t ahead) const {
    // Tells whether no argument begins here (0 ahead) or whether the name in front stands alone (1
    // ahead). Signs that begin or continue an operand don't end it: "cafe + 1" goes on, "cafe, 1"
    // and "cafe >= 1" end behind the name. "!" can begin an operand, but "!=" is a comparison and
    // ends it.
    const Token& token = tokens_.Peek(ahead);
    if (token.kind == Token::Kind::Sign) return token.text.find_first_of("+-*/%([") != 0 && token.text != "!";
    return token.kind == Token::Kind::End || tokens_.Is("THEN", ahead) || tokens_.Is("ELSE", ahead) ||
           tokens_.Is("AND", ahead) || tokens_.Is("OR", ahead);
}

// Reads as many arguments as the parameters allow, and adds them to those that are known already.
void FormulaReader::ReadArguments(const Property& property, const std::vector<Parameter>& parameters,
                                  std::vector<std::string>& arguments) {
    for (bool first = true; !parameters.empty(); first = false) {
        // Past the end the last parameter is used again, which is how a repeated one works: for
        // "i,i..." the arguments 13, 4 and 2 meet the parameters 0, 1 and 1.
        const Parameter& parameter = parameters[std::min(arguments.size(), parameters.size() - 1)];
        if (arguments.size() >= parameters.size() && !parameter.repeated) return;
        if (first ? ArgumentEndsAt(0) : !tokens_.Accept(",")) {
            if (parameter.optional) return;
            tokens_.Fail(Shown(property) + " takes " + Shown(parameters));
        }
        // Whether the list is empty is not the same as `first` of this loop: behind a spoken
        // record the first argument read here is the second of the call.
        arguments.push_back(Argument(property, parameter, arguments.empty()));
    }
}

std::string FormulaReader::Argument(const Property& property, const Parameter& parameter, bool first) {
    if (!parameter.tables.empty() && tokens_.Peek().kind == Token::Kind::Name && ArgumentEndsAt(1))
        return std::to_string(FindRecord(parameter.tables, tokens_.Take().text));
    const Term term = Expression(ArgumentPriority());
    if (parameter.text) return term.text;
    Need(term, ValueKind::Number, Shown(property));
    if (const std::optional<FormulaValue> value = term.Constant()) {
        // A fraction or a number too large doesn't survive the way through an integer: 2.5 comes
        // back whole and is no longer equal.
        if (*value != FormulaValue(value->ToInt()))
            tokens_.Fail(Shown(property) + " takes whole numbers up to 2147483647, not " +
                         value->ToString().ToUtf8());
        // Later numbers may mean something else: a giver can be a tour.
        if (first && !parameter.tables.empty()) CheckRecord(parameter.tables, value->ToInt());
    }
    return term.text;
}

// ---- Records

// "cafe", or "facility.cafe" where that alone would not tell which.
int32_t FormulaReader::FindRecord(const std::vector<std::string>& tables, const std::string& word) const {
    // Split at the first dot, so "facility.cafe" looks for "cafe" in the table called "facility"
    // alone.
    const size_t dot = word.find('.');
    const std::string name = dot == std::string::npos ? word : word.substr(dot + 1);
    const Table* meant = dot == std::string::npos ? nullptr : FindTable(word.substr(0, dot));
    if (dot != std::string::npos && !meant)
        tokens_.Fail("no kind of record is called \"" + word.substr(0, dot) + "\"");

    std::vector<std::string> found, known;
    int32_t number = 0;
    for (int32_t place = 0; const std::string& table : tables) {
        // The number tells the table too: id 7 in the second table becomes kIdsPerTable + 7. The
        // place must advance even for tables that are skipped, or the record would land in the
        // wrong one.
        const int32_t offset = place++ * data::kIdsPerTable;
        if (meant && meant != FindTable(table)) continue;
        const std::optional<int32_t> id = records_.Find(table, name);
        if (!id) {
            std::ranges::copy(records_.NamesOf(table), std::back_inserter(known));
            continue;
        }
        found.push_back(FindTable(table)->word + "." + name);
        number = offset + *id;
    }
    if (found.empty())
        tokens_.Fail("no " + Shown(tables) + " is called \"" + word + "\"" + Advice(name, known));
    // A name found in several tables is refused rather than settled by their order; the kind in
    // front decides.
    if (found.size() > 1) tokens_.Fail("which is meant: " + Joined(found, " or ") + "?");
    return number;
}

void FormulaReader::CheckRecord(const std::vector<std::string>& tables, int32_t number) const {
    const int32_t last = static_cast<int32_t>(tables.size()) - 1;
    // Undoes the offset of FindRecord. The clamp leaves negative numbers to the first table and
    // those beyond the list to the last, so Holds judges them as ids there. With a single table
    // the number is the id itself.
    const int32_t place = std::clamp(number / data::kIdsPerTable, 0, last);
    const std::string& table = tables[static_cast<size_t>(place)];
    if (!records_.Holds(table, number - place * data::kIdsPerTable))
        tokens_.Fail("the number " + std::to_string(number) + " names no " + FindTable(table)->word);
}

}  // namespace tarnwick::content
