// Reads a condition or a call from a line of a script, strictly, and writes it down again so that the game's
// compiler can't misread it: records as numbers, signs without a left side in brackets, and in quotes only
// the id of each text.
#pragma once

#include <functional>

#include "framework/formula/FormulaValue.h"
#include "tools/content/scripts/Tokens.h"
#include "tools/content/scripts/Vocabulary.h"

namespace tarnwick::content {

class FormulaReader {
public:
    // Makes the record of a table from the lines below the call.
    using Spoken = std::function<int32_t(const std::string& table)>;

    FormulaReader(Tokens& tokens, ScriptRecords& records, std::map<std::string, int32_t>& textIds)
        : tokens_(tokens), records_(records), textIds_(textIds) {}

    std::string Condition();
    std::string Call(const Spoken& spoken);  // `spoken` is empty unless the line ends in a colon

private:
    struct Term {
        std::optional<velto::framework::formula::FormulaValue> Constant() const;  // when it is only numbers

        std::string text;
        ValueKind kind;
    };

    // ---- FormulaReader.cpp: operators and operands
    Term Expression(int32_t priority = 0);
    std::string OperatorAhead() const;
    Term Combine(const Term& left, const std::string& sign, const Term& right) const;
    Term Operand();
    Term Named();
    Term Number(std::string word) const;
    Term Text();
    std::optional<Term> Date();
    const std::string& Need(const Term& term, ValueKind kind, const std::string& who) const;

    // ---- FormulaReaderProperties.cpp: properties and the records that they take
    const Property& TakeProperty();
    Term Read();
    Term BracketedRead();
    Term Answer(const Property& property, const std::vector<std::string>& arguments) const;
    void ReadArguments(const Property& property, const std::vector<Parameter>& parameters,
                       std::vector<std::string>& arguments);
    std::string Argument(const Property& property, const Parameter& parameter, bool first);
    void CheckSpecialAction(const std::vector<std::string>& arguments) const;
    bool ArgumentEndsAt(size_t ahead) const;
    int32_t FindRecord(const std::vector<std::string>& tables, const std::string& word) const;
    void CheckRecord(const std::vector<std::string>& tables, int32_t number) const;

    Tokens& tokens_;
    ScriptRecords& records_;
    std::map<std::string, int32_t>& textIds_;
};

}  // namespace tarnwick::content
