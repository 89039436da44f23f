// From the text of a script to its lines. Keywords are read in any letter case.
#include <algorithm>
#include <optional>
#include <utility>

#include "base/java/lang/JInteger.h"
#include "framework/data/DataPointer.h"
#include "framework/formula/FormulaBase.h"
#include "framework/formula/FormulaText.h"
#include "framework/script/ScriptEngine.h"

namespace tarnwick::velto::framework::script {

using formula::FormulaBase;

namespace {

using View = std::u16string_view;

// ---- Keywords

bool IsLetterAt(const String& text, int32_t at) {
    // The end of the text counts as no letter. Nor does a bracket, so the keyword in "IF(a)" ends
    // before it.
    if (at >= text.Length()) return false;
    return (text[at] >= u'a' && text[at] <= u'z') || (text[at] >= u'A' && text[at] <= u'Z');
}

// Where the keyword that begins at `at` ends, if it is there and no letter follows it.
std::optional<int32_t> EndOfKeyword(const String& text, int32_t at, View pattern) {
    constexpr View kAnySpace = u"\\s*";
    while (!pattern.empty()) {
        if (pattern.starts_with(kAnySpace)) {
            while (at < text.Length() && formula::IsWhiteSpace(text[at]))
                at++;
            pattern.remove_prefix(kAnySpace.size());
        } else if (IsLetterAt(text, at) && ToUpper(text[at]) == pattern.front()) {
            at++;
            pattern.remove_prefix(1);
        } else {
            return {};
        }
    }
    // Keeps a name such as "iffy" from being taken for IF.
    return IsLetterAt(text, at) ? std::nullopt : std::optional(at);
}

struct Statement {
    ScriptType type;
    String expression;
};

Statement ReadStatement(const String& line) {
    // The index is the ScriptType; 0, the plain line, has no keyword and is the answer when
    // nothing matches. ELSE IF must be tried before ELSE, which would also match "ELSE IF a" and
    // take "IF a" for its expression.
    for (size_t kind = 1; kind < ScriptEngine::TYPENAMES.size(); kind++) {
        if (const std::optional<int32_t> end = EndOfKeyword(line, 0, ScriptEngine::TYPENAMES[kind]))
            return {static_cast<ScriptType>(kind), line.Substring(*end)};
    }
    return {ScriptType::Formula, line};
}

// ---- "IF a THEN b ELSE c" in one line

struct Keyword {
    int32_t border;  // the character before it, which is lost with it
    int32_t start, end;
};

std::optional<Keyword> FindKeyword(const String& text, int32_t from, std::initializer_list<View> words) {
    // A later search starts one character further on, so that the border can't lie before `from`.
    for (int32_t start = from == 0 ? 0 : from + 1; start < text.Length(); start++) {
        if (start > 0 && IsLetterAt(text, start - 1)) continue;
        for (const View word : words)
            if (const std::optional<int32_t> end = EndOfKeyword(text, start, word))
                return Keyword{std::max(start - 1, 0), start, *end};
    }
    return {};
}

// Cuts the text at its keywords into one entry for each line to come. "IF a THEN b ELSE c" becomes
// "IF a", "b", "ELSE", "c" and "END IF"; THEN leaves nothing but the break.
String UnfoldInlineIf(const String& text) {
    std::vector<String> entries;
    int32_t done = 0;
    // Two keywords with a single blank between them, such as "THEN ELSE", count as one: a keyword needs a
    // blank of its own before it.
    while (const auto keyword = FindKeyword(text, done == 0 ? 0 : done + 1, {u"THEN", u"ELSE", u"ELSEIF"})) {
        const String before = text.Substring(done, keyword->border - done).Trim();
        const String last = entries.empty() ? String(u"") : entries.back().Trim().ToUpper();
        // The text between an ELSE and the next keyword joins the line of the ELSE. So "ELSE IF c
        // THEN" becomes the one line "ELSE IF c", a branch of the same IF, and the single END IF
        // at the end is enough.
        if (last == u"ELSE" || last == u"ELSEIF") {
            entries.back() = entries.back() + u" " + before;
        } else {
            entries.push_back(before);
        }
        const String word = text.Substring(keyword->start, keyword->end - keyword->start);
        if (word.ToUpper() != u"THEN") entries.push_back(word);
        done = keyword->end;
    }
    String lines = u"";
    for (const String& entry : entries)
        lines = lines + entry + u"\n";
    return lines + text.Substring(done) + u"\nEND IF";
}

// ---- Conditions, where a name in square brackets is read

// "[count]12" is "count(12)", and "[time]" is "time".
String AsRead(const String& text) {
    const String open = text.Replace(u"[", u"");
    const int32_t close = open.IndexOf(u']');
    if (close >= 0 && open.Substring(close + 1).Trim().IsNullOrEmpty()) return open.Substring(0, close);
    return open.Replace(u"]", u"(") + u")";
}

// Where the last of the values begins, when there are more of them than the property has arguments.
std::optional<int32_t> PlaceOfSurplusValue(const String& line, const FormulaBase& engine) {
    const int32_t close = line.IndexOf(u']');
    if (close < 0) return {};
    // The values are the commas plus one, so "[time]" has one too, an empty text. ComparisonWith
    // gives null for it, and RewriteCondition falls back to the plain read.
    int64_t values = 1 + std::ranges::count(line.Substring(close).View(), u',');
    const int32_t last = std::max(close, line.LastIndexOf(u','));

    const String named = line.Substring(line.IndexOf(u'[') + 1);
    if (const auto* property = engine.FindProperty(named.Split(u']').front())) {
        const auto& descriptions = property->GetArgs;
        // Arguments count up to the first with dot_ set. For a property with one argument,
        // "[count]12,3" has 2 - 1 = 1 value too many, and the place is the comma. A name that
        // isn't found takes nothing off.
        values -= std::ranges::find(descriptions, true, &formula::PropertyFormat::ArgumentsInfo::dot_) -
                  descriptions.begin();
    }
    return values > 0 ? std::optional(last) : std::nullopt;
}

// A number must be reached, a truth be matched. Null for other texts.
String ComparisonWith(const String& value) {
    if (value.ToLower() == u"true" || value.ToLower() == u"false") return u" == " + value;
    try {
        // Called for its exception alone; the text itself goes into the comparison.
        java::lang::JInteger::ParseInt(value);
        return u" >= " + value;
    } catch (const Exception&) {
        return nullptr;
    }
}

String RewriteCondition(const String& line, const FormulaBase& engine) {
    if (line.IndexOf(u'[') < 0) return line;
    for (const View relation : {u"==", u"!=", u">=", u"<=", u">", u"<"}) {
        // A relation that is written out stays, and the parenthesis closes before it: "[count]12
        // >= 3" gives "count(12 )>= 3".
        if (const int32_t at = line.LastIndexOf(String(relation)); at >= 0)
            return line.Substring(0, at).Replace(u"[", u"").Replace(u"]", u"(") + u")" + line.Substring(at);
    }
    const std::optional<int32_t> place = PlaceOfSurplusValue(line, engine);
    const String comparison = place ? ComparisonWith(line.Substring(*place + 1)) : nullptr;
    // With one argument, "[count]12,3" is cut at the comma and gives "count(12) >= 3".
    return comparison.IsNull() ? AsRead(line) : AsRead(line.Substring(0, *place)) + comparison;
}

// ---- Lines

std::vector<Statement> ReadStatements(const String& text) {
    std::vector<Statement> statements;
    // The trim matters: ReadStatement looks for a keyword at index 0, and an ELSE with blanks
    // behind it must leave an empty expression.
    for (const String& line : (FindKeyword(text, 0, {u"THEN"}) ? UnfoldInlineIf(text) : text).Split(u'\n'))
        if (!line.Trim().IsNullOrEmpty()) statements.push_back(ReadStatement(line.Trim()));
    return statements;
}

// Plain lines wait for the next keyword that has an expression, or for the end, and are one RETURN there.
std::vector<Statement> JoinConditions(const std::vector<Statement>& statements, const FormulaBase& engine) {
    std::vector<Statement> joined;
    String pending;
    const auto flush = [&] {
        if (!pending.IsNull()) joined.push_back({ScriptType::Return, std::exchange(pending, nullptr)});
    };
    for (const Statement& statement : statements) {
        const String expression = RewriteCondition(statement.expression, engine);
        if (statement.type == ScriptType::Formula) {
            // The parentheses keep each line whole: "a" and "b || c" give "(a) && (b || c)".
            pending = (pending.IsNull() ? pending : pending + u" && ") + u"(" + expression + u")";
            continue;
        }
        if (!expression.IsNullOrEmpty()) flush();
        joined.push_back({statement.type, expression});
    }
    // Conditions without any keyword get their RETURN here.
    flush();
    return joined;
}

// `depth` is the number of open IFs. END IF lowers it before taking its rank and IF raises it
// afterwards, so IF, line, ELSE, line, END IF get 0, 1, 0, 1, 0.
void AssignRanks(std::span<ScriptCode> codes) {
    int32_t depth = 0;
    for (ScriptCode& code : codes) {
        if (code.type_ == ScriptType::EndIf) depth--;
        code.rank_ = code.type_ == ScriptType::ElseIf || code.type_ == ScriptType::Else ? depth - 1 : depth;
        if (code.type_ == ScriptType::If) depth++;
    }
}

}  // namespace

Ref<ScriptData> ScriptEngine::Parse(const String& source, bool conditions) {
    return Parse(source, conditions, GetFormulaEngine());
}

Ref<ScriptData> ScriptEngine::Parse(const String& source, bool conditions, FormulaBase& engine) {
    // A semicolon doesn't end a line; it counts as a blank.
    const String text = source.Trim().Replace(u";", u" ");
    // Blank conditions become a RETURN of true, while a blank script stays without lines.
    std::vector<Statement> statements =
        ReadStatements(conditions && text.IsNullOrEmpty() ? String(u"return true") : text);
    if (conditions) statements = JoinConditions(statements, engine);

    std::vector<ScriptCode> codes;
    // An empty expression gives a null formula, as for ELSE and END IF standing alone.
    for (const auto& [type, expression] : statements)
        codes.push_back({type, expression.IsNullOrEmpty() ? nullptr : engine._parse(expression)});
    AssignRanks(codes);
    return New<ScriptData>(Array<ScriptCode>::Of(codes));
}

Ref<ScriptData> ScriptEngine::Read(data::DataPointer& p) {
    const Ref<ScriptData> script = New<ScriptData>();
    // If unpacking throws, the pointer still stands on this cell.
    script->UnPack(p.Text());
    ++p;
    return script;
}

Ref<ScriptData> ScriptEngine::ReadConditions(data::DataPointer& p) {
    // The text is compiled with the engine that is set at this moment, so a game's own engine must
    // be named before its conditions are read.
    const Ref<ScriptData> script = ParseConditions(p.Text());
    ++p;
    return script;
}

}  // namespace tarnwick::velto::framework::script
