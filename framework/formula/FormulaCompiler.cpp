// From the tokens of a formula to its elements: a tree by the priorities of the operators, flattened.
#include <algorithm>
#include <memory>
#include <optional>
#include <utility>

#include "base/java/lang/JFloat.h"
#include "base/java/lang/JInteger.h"
#include "base/java/lang/JLong.h"
#include "base/teskel/ui/text/TextTable.h"
#include "framework/formula/FormulaBase.h"
#include "framework/formula/FormulaText.h"
#include "framework/formula/Operator.h"

namespace tarnwick::velto::framework::formula {

using teskel::ui::TextTable;

namespace {

using Tokens = std::span<const String>;
using ArgumentsInfo = PropertyFormat::ArgumentsInfo;

constexpr size_t kMostTokens = 4096;  // they bound the depth of the tree, and with it the use of the stack
constexpr int32_t kMostLetters = 20'000;  // the time to rewrite a text grows with their square

// ---- The tree

struct Node {
    String data;
    // Both are null for an operand; "!" has a right side alone.
    std::unique_ptr<Node> left, right;
};

// Counts brackets that are tokens of their own. A property such as "f(1)" is one token with its
// brackets inside and changes nothing.
int32_t DepthChange(const String& token) {
    return token.View() == u"(" ? 1 : token.View() == u")" ? -1 : 0;
}

// The first bracket must close at the last token. In "(a)+(b)" the depth is back at 0 on the third
// token, so the whole isn't enclosed.
bool IsEnclosed(Tokens tokens) {
    if (tokens.size() < 2 || DepthChange(tokens.front()) != 1) return false;
    int32_t depth = 0;
    for (const String& token : tokens)
        if ((depth += DepthChange(token)) == 0) return &token == &tokens.back();
    return false;
}

Tokens RemoveScope(Tokens src) {
    // "((a))" becomes "a"; "()" becomes empty, which CreateERPTree refuses.
    while (IsEnclosed(src))
        src = src.subspan(1, src.size() - 2);
    return src;
}

struct Split {
    // Refers to the tokens that Compile holds, as the two spans do, so a split must not outlive
    // them.
    const String& middle;
    Tokens left, right;
};

// Of several operators with the same priority, the last one splits the expression, so that they are grouped
// from the left.
std::optional<Split> SplitLowestPriorityOperator(Tokens expression) {
    // Keeps operators in brackets above those outside, as long as priorities differ by less than
    // 100. In "(a+b)*c" the plus gets 100 added and the times doesn't, so the times splits and the
    // brackets stay whole on its left.
    constexpr int32_t kPriorityOfBrackets = 100;
    std::optional<size_t> chosen;
    int32_t depth = 0, lowest = INT32_MAX;
    for (size_t i = 0; i < expression.size(); i++) {
        depth += DepthChange(expression[i]);
        const Operator* op = Operator::GetOperator(expression[i].View());
        // An equal weight isn't skipped: "a-b-c" splits at the second minus, with "a-b" on the
        // left.
        if (!op || op->Priority + depth * kPriorityOfBrackets > lowest) continue;
        lowest = op->Priority + depth * kPriorityOfBrackets;
        chosen = i;
    }
    if (!chosen) return {};
    return Split{expression[*chosen], expression.first(*chosen), expression.subspan(*chosen + 1)};
}

// Each level uses up at least its operator, so the recursion goes no deeper than the number of
// tokens, which Compile limits.
std::unique_ptr<Node> CreateERPTree(Tokens expression) {
    expression = RemoveScope(expression);
    if (expression.empty()) throw FormatException(u"an operand is missing");
    auto node = std::make_unique<Node>(expression.front());
    if (const std::optional<Split> split = SplitLowestPriorityOperator(expression)) {
        node->data = split->middle;
        node->right = CreateERPTree(split->right);
        if (node->data.View() != u"!") node->left = CreateERPTree(split->left);
    }
    return node;
}

// Writes operands before their operator: "(a+b)*2" becomes a, b, +, 2, *. The order replaces the
// brackets, which are gone by now.
void JoinTree(std::vector<String>& ary, const Node& node) {
    if (node.left) JoinTree(ary, *node.left);
    if (node.right) JoinTree(ary, *node.right);
    ary.push_back(node.data);
}

// ---- Literals

String WithoutSuffix(const String& s, std::u16string_view letters) {
    const bool has = s.Length() > 0 && letters.find(s.View().back()) != std::u16string_view::npos;
    return has ? s.Substring(0, s.Length() - 1) : s;
}

// The sign comes off first, so "-0x10" gives -16. Hexadecimal digits count as positive:
// "0xFFFFFFFF" is 4294967295, which TryParseInt refuses and TryParseLong takes.
std::optional<int64_t> ParseWhole(const String& s) {
    using java::lang::JLong;
    const bool negative = s.StartsWith(u"-");
    const String digits = s.Substring(negative ? 1 : 0);
    try {
        const int64_t value =
            digits.StartsWith(u"0x") ? JLong::ParseLong(digits.Substring(2), 16) : JLong::ParseLong(digits);
        return negative ? -value : value;
    } catch (const Exception&) {
        return {};
    }
}

std::optional<Contents> ParseArgumentReference(const String& token) {
    const int32_t dollar = token.LastIndexOf(u'$');
    if (dollar < 0) return {};
    const String digits = token.Substring(dollar + 1);
    const auto isDigit = [](char16_t c) { return c >= u'0' && c <= u'9'; };
    // Without digits behind the dollar the token is no reference, and StrToContents tries it as a
    // property.
    if (digits.IsNullOrEmpty() || !std::ranges::all_of(digits.View(), isDigit)) return {};
    return ContentsInt(ContentsType::Argument, java::lang::JInteger::ParseInt(digits));
}

// Compiles a token that is no property; null for one that is.
std::optional<Contents> ParsePlain(const String& token) {
    if (const Operator* op = Operator::GetOperator(token.View()))
        return ContentsInt(ContentsType::Operator, op->GetCode());
    // The length check keeps a lone quote from serving as both ends.
    if (token.Length() >= 2 && token.StartsWith(u"\"") && token.EndsWith(u"\""))
        return ContentsText(TextTable::Regist(token.Substring(1, token.Length() - 2)));
    if (const String word = token.ToLower(); word == u"true" || word == u"false")
        return ContentsInt(ContentsType::Boolean, word == u"true");
    // The order picks the narrowest type: "5" becomes an integer, "5000000000" and "5L" become
    // longs, and "1.5" and "5f" get as far as the float.
    if (int32_t v = 0; FormulaBase::TryParseInt(token, v)) return ContentsInt(ContentsType::Integer, v);
    if (int64_t v = 0; FormulaBase::TryParseLong(token, v)) return ContentsLong(v);
    if (float v = 0; FormulaBase::TryParseFloat(token, v)) return ContentsFloat(v);
    return ParseArgumentReference(token);
}

Contents LiteralOf(const FormulaValue& value) {
    if (value.GetType() == FormulaValue::Type::Single) return ContentsFloat(value.ToFloat());
    // A whole number gets the same type here as if it had been written in the formula: 7 is an
    // integer, 5000000000 a long.
    const bool fits = std::in_range<int32_t>(value.ToLong());
    return fits ? ContentsInt(ContentsType::Integer, value.ToInt()) : ContentsLong(value.ToLong());
}

// ---- Properties

// `list` begins behind the opening bracket.
std::vector<String> SplitArguments(const String& list) {
    std::vector<String> arguments;
    int32_t depth = 1, start = 0;
    for (int32_t i = 0; i < list.Length() && depth > 0; i++) {
        if (list[i] == u'(') depth++;
        if (list[i] == u')') depth--;
        // Commas deeper down belong to an inner property. In "a,f(1,2))" the comma at 1 ends "a",
        // the one at 5 is at depth 2 and is passed over, and the last bracket brings the depth to
        // 0 and ends "f(1,2)".
        const bool separator = depth == 0 || (depth == 1 && list[i] == u',');
        // If the closing bracket is missing, the last letter ends the argument and is part of it,
        // hence the extra 1 below.
        if (!separator && !(depth == 1 && i + 1 == list.Length())) continue;
        arguments.push_back(list.Substring(start, i - start + (separator ? 0 : 1)));
        start = i + 1;
    }
    return arguments;
}

// A last description with dot_ also serves the arguments beyond it. Without one they have no
// description, and CompileArgument takes them as ordinary formulas.
const ArgumentsInfo* DescriptionOf(const std::vector<ArgumentsInfo>& descriptions, size_t index) {
    if (index < descriptions.size()) return &descriptions[index];
    return !descriptions.empty() && descriptions.back().dot_ ? &descriptions.back() : nullptr;
}

// Compiles one text. The arguments in it are texts of their own, one level deeper.
class Compiler {
public:
    Compiler(FormulaBase& engine, int32_t depth) : engine_(engine), depth_(depth) {}

    std::vector<Contents> Compile(const String& expression) const {
        const String text = expression.Trim();
        // Empty text is no error here; it compiles to no elements. Where a number is needed,
        // CompileNumber refuses that.
        if (text.IsNullOrEmpty()) return {};
        // Must come before RewriteFormula, whose time this limit bounds; the tokens can be counted
        // only afterwards.
        if (text.Length() > kMostLetters) throw FormatException(u"the formula is too large");
        const String rewritten = RewriteFormula(text);
        const std::vector<String> tokens = CutIntoTokens(rewritten);
        if (tokens.size() > kMostTokens || depth_ > FormulaData::kMaxDepth)
            throw FormatException(u"the formula is too large");
        std::vector<String> postfix;
        JoinTree(postfix, *CreateERPTree(tokens));
        return StrToContents(postfix, rewritten);
    }

private:
    struct Reference {
        const PropertyFormat& property;
        bool isCall;
    };

    std::vector<Contents> StrToContents(Tokens sp, const String& expression) const {
        std::vector<Contents> elements;
        elements.reserve(sp.size());
        // One element for each token, in the same order, so the result stays in postfix order.
        for (const String& token : sp) {
            std::optional<Contents> plain = ParsePlain(token);
            elements.push_back(plain ? std::move(*plain) : CompileProperty(token, expression));
        }
        return elements;
    }

    Contents CompileProperty(const String& token, const String& expression) const {
        const int32_t open = token.IndexOf(u'(');
        const bool isCall = token.StartsWith(u"@");
        // "@f(1,2)" gives the name "f"; a token without a bracket is a name as a whole.
        const String name = (open < 0 ? token : token.Substring(0, open)).Substring(isCall ? 1 : 0);
        const PropertyFormat* property = engine_.FindProperty(name);
        if (!property) throw FormatException(u"数式の解析に失敗 : " + token + u" By " + expression);

        const std::vector<ArgumentsInfo>& descriptions = isCall ? property->CallArgs : property->GetArgs;
        std::vector<FormulaData> arguments;
        for (const String& text : SplitArguments(open < 0 ? String(u"") : token.Substring(open + 1))) {
            const size_t index = arguments.size();
            arguments.emplace_back(CompileArgument({*property, isCall}, static_cast<int32_t>(index), text,
                                                   DescriptionOf(descriptions, index)));
        }
        // A last description with dot_ may go unused: three descriptions that end in one require
        // two arguments. Surplus arguments aren't refused.
        const size_t required = descriptions.size() - (!descriptions.empty() && descriptions.back().dot_);
        if (arguments.size() < required) {
            throw FormatException(u"プロパティ引数の数が足りません : " + String::Of(arguments.size()) + u"/" +
                                  String::Of(required) + u" By " + expression);
        }
        Contents element = ContentsInt(isCall ? ContentsType::Call : ContentsType::Property, property->Id);
        if (!arguments.empty()) element.Arguments = std::move(arguments);
        return element;
    }

    std::vector<Contents> CompileArgument(Reference reference, int32_t index, const String& text,
                                          const ArgumentsInfo* description) const {
        using Type = ArgumentsInfo::Type;
        const Compiler inner(engine_, depth_ + 1);
        if (!description) return inner.Compile(text);
        if (description->type_ == Type::Integer) return inner.CompileNumber(text);
        // Registered as it stands, neither trimmed nor evaluated, so quotes would become part of
        // the text.
        if (description->type_ == Type::String) return {ContentsText(TextTable::Regist(text))};
        if (description->type_ == Type::Data)
            return {ContentsInt(ContentsType::Integer, description->method_(text))};
        // The engine answers while compiling, and its answer is stored as a literal; later
        // evaluations don't ask again.
        return {
            LiteralOf(engine_.ReadPropertyArgument(reference.property.Id, index, text, reference.isCall))};
    }

    std::vector<Contents> CompileNumber(const String& text) const {
        std::vector<Contents> elements = Compile(text);
        if (elements.empty()) throw FormatException(u"an argument is missing");
        // Looks at the first element, which in postfix order is the leftmost operand. "true" is
        // refused, while a property passes, as its value isn't known yet.
        if (elements.front().Type == ContentsType::Boolean || elements.front().Type == ContentsType::String)
            throw FormatException(u"プロパティ引数が数値じゃありません : " + text);
        return elements;
    }

    FormulaBase& engine_;
    const int32_t depth_;
};

}  // namespace

Ref<FormulaData> FormulaBase::_parse(const String& expression) {
    return New<FormulaData>(Compiler(*this, 0).Compile(expression));
}

bool FormulaBase::TryParseInt(const String& s, int32_t& v) {
    const std::optional<int64_t> value = ParseWhole(s);
    // A number out of range fails instead of wrapping: "2147483648" gives false and 0.
    const bool fits = value && std::in_range<int32_t>(*value);
    v = fits ? static_cast<int32_t>(*value) : 0;
    return fits;
}

bool FormulaBase::TryParseLong(const String& s, int64_t& v) {
    const std::optional<int64_t> value = ParseWhole(WithoutSuffix(s, u"Ll"));
    v = value.value_or(0);
    return value.has_value();
}

bool FormulaBase::TryParseFloat(const String& s, float& v) {
    try {
        v = java::lang::JFloat::ParseFloat(WithoutSuffix(s, u"Ff"));
        return true;
    } catch (const Exception&) {
        v = 0;
        return false;
    }
}

}  // namespace tarnwick::velto::framework::formula
