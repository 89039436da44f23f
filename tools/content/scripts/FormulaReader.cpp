/*
 * Translates an expression from a script's tokens into the text of a framework formula and checks
 * kinds on the way. Condition starts Expression, which reads an Operand and joins further ones
 * through Combine while the operators bind tightly enough; brackets and signs lead back into these
 * methods. What travels between them is a Term, the formula text together with its kind: truth,
 * number or text. Dates become plain numbers, and quoted texts become numbered ids.
 */
#include "tools/content/scripts/FormulaReader.h"

#include <algorithm>
#include <cstdio>

#include "framework/formula/FormulaBase.h"
#include "framework/formula/Operator.h"

namespace tarnwick::content {

using velto::framework::formula::Formula;
using velto::framework::formula::FormulaBase;
using velto::framework::formula::FormulaData;
using velto::framework::formula::FormulaValue;
using velto::framework::formula::Operator;

namespace {

// Null for what has no two sides, and for "=", which no script needs.
const Operator* FindOperator(const std::string& sign) {
    const Operator* op = Operator::GetOperator(String::FromUtf8(sign).View());
    return op && op->GetCode() != Operator::NOT && op->GetCode() != Operator::SUBSTITUTION ? op : nullptr;
}

std::string Described(ValueKind kind) {
    return kind == ValueKind::Truth ? "true or false" : kind == ValueKind::Number ? "a number" : "a text";
}

// -1 unless the word is a number up to `largest`.
int32_t SmallNumber(const std::string& word, int32_t largest) {
    int32_t value = 0;
    // A negative word can come back as it is, so callers test for less than 0 and not for -1.
    return FormulaBase::TryParseInt(String::FromUtf8(word), value) && value <= largest ? value : -1;
}

}  // namespace

std::optional<FormulaValue> FormulaReader::Term::Constant() const {
    // "12*(3-3)" is worked out at once, while "$0-1" has a sign outside this list and gives
    // nothing.
    if (text.find_first_not_of("0123456789.+-*/%()") != std::string::npos) return {};
    return Formula::Calculate(String::FromUtf8(text));
}

std::string FormulaReader::Condition() {
    const Term term = Expression();
    // Numbers pass as well, so a bare number can serve as a condition.
    if (term.kind == ValueKind::Text) tokens_.Fail("a text is neither true nor false");
    return term.text;
}

// Returns a reference into `term`, so a temporary may be passed only where the text is used up
// within the same expression, as Operand does.
const std::string& FormulaReader::Need(const Term& term, ValueKind kind, const std::string& who) const {
    if (term.kind != kind) tokens_.Fail(who + " needs " + Described(kind) + ", not " + Described(term.kind));
    return term.text;
}

// ---- Operators

std::string FormulaReader::OperatorAhead() const {
    if (tokens_.Is("AND")) return "&&";
    if (tokens_.Is("OR")) return "||";
    return tokens_.Peek().kind == Token::Kind::Sign ? tokens_.Peek().text : "";
}

// Reads on as long as the operators bind tighter than `priority`.
FormulaReader::Term FormulaReader::Expression(int32_t priority) {
    Term left = Operand();
    while (const Operator* op = FindOperator(OperatorAhead())) {
        // Equal priority ends the inner call, so 8-3-2 is joined from the left as (8-3)-2, while
        // in 2+3*4 the inner call takes 3*4 first.
        if (op->Priority <= priority) break;
        tokens_.Take();
        left = Combine(left, op->ToString().ToUtf8(), Expression(op->Priority));
    }
    return left;
}

FormulaReader::Term FormulaReader::Combine(const Term& left, const std::string& sign,
                                           const Term& right) const {
    const std::string text = left.text + sign + right.text, who = "\"" + sign + "\"";
    const bool texts = left.kind == ValueKind::Text || right.kind == ValueKind::Text;
    // A text joins with a number on either side and takes a truth on its right. A truth on the
    // left falls through to the number check and fails there.
    if (sign == "+" && texts && left.kind != ValueKind::Truth) return {text, ValueKind::Text};
    if (sign == "&&" || sign == "||") {
        if (texts) tokens_.Fail("a text is neither true nor false");
    } else if (sign == "==" || sign == "!=") {
        Need(right, left.kind, who);
    } else {
        Need(left, ValueKind::Number, who);
        Need(right, ValueKind::Number, who);
    }
    if (sign == "/" || sign == "%") {
        // Catches a divisor that already comes to 0 here, such as (3-3). One that depends on the
        // run gives no constant and passes.
        const std::optional<FormulaValue> divisor = right.Constant();
        if (divisor && !divisor->ToBoolean()) tokens_.Fail("this divides by 0");
    }
    return {text, FindOperator(sign)->Arithmetic ? ValueKind::Number : ValueKind::Truth};
}

// ---- Operands

FormulaReader::Term FormulaReader::Operand() {
    // Written as a bracketed subtraction and applied to one operand, so -2*3 becomes (0-2)*3.
    if (tokens_.Accept("-"))
        return {"(0-" + Need(Operand(), ValueKind::Number, "\"-\"") + ")", ValueKind::Number};
    if (tokens_.Accept("!"))
        return {"(!" + Need(Operand(), ValueKind::Truth, "\"!\"") + ")", ValueKind::Truth};
    if (tokens_.Accept("[")) return BracketedRead();
    if (tokens_.Accept("(")) {
        const Term inner = Expression();
        tokens_.Expect(")");
        return {"(" + inner.text + ")", inner.kind};
    }
    switch (tokens_.Peek().kind) {
        case Token::Kind::Name:
            return Named();
        case Token::Kind::Number:
            return Number(tokens_.Take().text);
        case Token::Kind::Text:
            return Text();
        case Token::Kind::Integer:
            break;
        default:
            tokens_.FailFor("a value");
    }
    const int32_t index = SmallNumber(tokens_.Take().text, FormulaData::kMaxCount);
    if (index < 0) tokens_.Fail("the integers of a run are $0, $1 and so on, up to $127");
    return {"$" + std::to_string(index), ValueKind::Number};
}

FormulaReader::Term FormulaReader::Named() {
    // A copy, since Accept moves on from this token before the word is used.
    const std::string word = tokens_.Peek().text;
    if (tokens_.Accept("true") || tokens_.Accept("false")) return {word, ValueKind::Truth};
    if (const std::optional<Term> date = Date()) return *date;
    std::optional<int32_t> value = FindFlag(word);
    if (const size_t dot = word.find('.'); dot != std::string::npos)
        value = FindRecord({word.substr(0, dot)}, word);
    // The word hasn't been taken yet, so Read starts on it.
    if (!value) return Read();
    tokens_.Take();
    return {std::to_string(*value), ValueKind::Number};
}

FormulaReader::Term FormulaReader::Number(std::string word) const {
    std::erase(word, '_');
    // 1_000 is written as 1000. A whole number too large for 64 bits falls through to the check
    // below and fails, as it has no point.
    if (int64_t whole = 0; FormulaBase::TryParseLong(String::FromUtf8(word), whole) && whole >= 0)
        return {std::to_string(whole), ValueKind::Number};
    float fraction = 0;
    if (word.find('.') == std::string::npos || !FormulaBase::TryParseFloat(String::FromUtf8(word), fraction))
        tokens_.Fail("\"" + word + "\" is no number");
    return {word, ValueKind::Number};
}

// "日本語" | "English"
FormulaReader::Term FormulaReader::Text() {
    const std::string text = tokens_.Take().text;
    if (tokens_.Accept("|")) {
        if (tokens_.Peek().kind != Token::Kind::Text) tokens_.FailFor("the English in quotes");
        records_.AddTranslation(text, tokens_.Take().text, tokens_.File(), tokens_.Line());
    } else if (std::ranges::any_of(text, [](char c) { return static_cast<unsigned char>(c) >= 0x80; })) {
        tokens_.Fail("the English is missing: write \"" + text + "\" | \"…\"");
    }
    // The size is taken before the insertion, so ids run 0, 1, 2 and on, and a text met again
    // keeps its first id.
    const int32_t id = textIds_.emplace(text, static_cast<int32_t>(textIds_.size())).first->second;
    return {"\"" + std::to_string(id) + "\"", ValueKind::Text};
}

// Y1M5, or Y1M5 15:00
std::optional<FormulaReader::Term> FormulaReader::Date() {
    int year = 0, month = 0, length = 0;
    const std::string word = tokens_.Peek().text;
    // %n tells how many characters were read, which must be the whole word: "Y1M5x" stops after 4
    // of 5 and stays untaken, so that Named can try it as something else.
    if (std::sscanf(word.c_str(), "Y%4dM%4d%n", &year, &month, &length) != 2 || length != std::ssize(word))
        return {};
    tokens_.Take();
    int32_t hour = 0, minute = 0;
    if (tokens_.Peek().kind == Token::Kind::Number) {
        // A number after a date is taken as its hour. A bad hour or minute comes back as -1 and is
        // caught by the check below.
        hour = SmallNumber(tokens_.Take().text, 23);
        tokens_.Expect(":");
        minute = SmallNumber(tokens_.Take().text, 59);
    }
    if (month < 1 || month > 12 || hour < 0 || minute < 0) tokens_.Fail("the calendar has no such time");
    return Term{std::to_string(DateValue(year, month, hour, minute)), ValueKind::Number};
}

}  // namespace tarnwick::content
