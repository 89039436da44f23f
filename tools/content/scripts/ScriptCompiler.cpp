/*
 * Compiles a script in two steps: a reader checks and rewrites it line by line, then ScriptEngine
 * parses the joined result, which is packed into the cell. The reader keeps a stack of open IF
 * blocks and follows whether a RETURN has ended every way to the present line. It also compiles
 * each formula by itself, so that a mistake is reported with its own line. Quoted texts stay
 * digits through both steps and become text elements just before packing. Their ids are shared by
 * all scripts of one compiler, so the table of texts is complete only after the last script.
 */
#include "tools/content/scripts/ScriptCompiler.h"

#include <map>
#include <optional>
#include <utility>

#include "base/java/lang/JInteger.h"
#include "framework/formula/FormulaBase.h"
#include "framework/script/ScriptEngine.h"
#include "tools/content/Source.h"
#include "tools/content/scripts/FormulaReader.h"

namespace tarnwick::content {

using namespace velto::framework::formula;
using velto::framework::script::ScriptCode;
using velto::framework::script::ScriptData;
using velto::framework::script::ScriptEngine;

namespace {

// The game's properties without their descriptions, for the arguments have been checked and are formulas.
class PlainProperties : public FormulaBaseT<PlainProperties, FormulaArgs> {
public:
    PlainProperties() {
        for (const Property& property : Properties())
            AddProperty(property.id, String::FromUtf8(property.name), nullptr, nullptr);
    }
};

// Until here each quoted text was its own id in digits, which the game's compiler leaves alone.
void PutTextIds(FormulaData& formula) {
    for (Contents& element : formula.Contents) {
        if (element.Type == ContentsType::String)
            element = ContentsText(java::lang::JInteger::ParseInt(element.Text()));
        // Texts may also stand in the arguments of a property, at any depth.
        if (!element.Arguments) continue;
        for (FormulaData& argument : *element.Arguments)
            PutTextIds(argument);
    }
}

// A tab counts as one character, like a space.
size_t Indentation(const ScriptLine& line) {
    return line.text.find_first_not_of(" \t\r");  // a blank line belongs to whatever is above it
}

// Reads the lines of one script, checks its blocks, and writes it down for the game's compiler.
class ScriptReader {
public:
    ScriptReader(const std::string& file, std::span<const ScriptLine> lines, bool conditions,
                 ScriptRecords& records, std::map<std::string, int32_t>& textIds)
        : file_(file), rest_(lines), conditions_(conditions), records_(records), textIds_(textIds) {}

    std::string Read() {
        while (!rest_.empty()) {
            const ScriptLine& line = rest_.front();
            rest_ = rest_.subspan(1);
            // Built anew for each line, because the constant members of Tokens rule out
            // assignment.
            tokens_.emplace(file_, line);
            if (tokens_->AtEnd()) continue;
            // Set behind the check for blank lines and comments, so that errors about the whole
            // script point to a line with code.
            last_ = line.number;
            // The colon goes before the line is parsed, as no formula could read it. The lines
            // below leave `rest_` at the same time, so this loop never takes them for code.
            spoken_ = tokens_->AcceptLast(":") ? TakeSpoken(line) : std::span<const ScriptLine>();
            ReadLine();
            if (!tokens_->AtEnd()) tokens_->FailFor("the end of the line");
            // A call that takes the lines empties `spoken_`; if they are still here, nothing on
            // this line wanted them.
            if (!spoken_.empty())
                tokens_->Fail("only [talk], [evtmsg] and [news] take the lines below a colon");
        }
        if (!blocks_.empty()) Fail(blocks_.back().line, "this IF has no END IF");
        // Plain conditions need no RETURN. With keywords the last line must leave `returned_` set,
        // or some way runs off the end.
        if (conditions_ && keywords_ && !returned_)
            Fail(last_, "this condition can end without a result: every way through it needs a RETURN");
        return text_;
    }

    [[noreturn]] void Fail(int32_t line, const std::string& why) const {
        // These tokens are empty and serve only to put file and line in front of the message.
        Tokens(file_, {line, ""}).Fail(why);
    }
    int32_t LastLine() const { return last_; }

private:
    struct Block {
        int32_t line;
        bool hasElse = false;
        bool allReturned = true;  // the branches that are over
    };

    std::span<const ScriptLine> TakeSpoken(const ScriptLine& head) {
        size_t count = 0;
        // A blank line counts as deeper than any other, so it doesn't end the passage, but the
        // count moves on only at lines with text. With indentations 2, blank, 2, blank, 0 below a
        // head at 0, three lines are taken.
        for (size_t i = 0; i < rest_.size() && Indentation(rest_[i]) > Indentation(head); i++)
            if (Indentation(rest_[i]) != std::string::npos) count = i + 1;
        if (count == 0) tokens_->Fail("what is said must follow below the colon, indented further");
        return std::exchange(rest_, rest_.subspan(count)).first(count);
    }

    bool AcceptKeyword(const std::string& first, const std::string& second) {
        if (tokens_->Accept(first + second)) return true;
        // The second word is checked before the first is taken, so a lone ELSE stays in place for
        // the next test in ReadLine.
        return tokens_->Is(second, 1) && tokens_->Accept(first) && tokens_->Accept(second);
    }

    void ReadLine() {
        if (AcceptKeyword("END", "IF")) return EndIf();
        // Must come before the plain ELSE, which would take the first word and leave the IF behind
        // as an error.
        if (AcceptKeyword("ELSE", "IF")) return ElseIf();
        if (tokens_->Accept("ELSE")) return Else();
        if (tokens_->Accept("IF")) return If();
        Statement();
    }

    void If() {
        CheckReached();
        blocks_.push_back({tokens_->Line()});
        Add("IF", Formula().Condition());
        // Nothing behind THEN opens a block that a later END IF closes. Otherwise all stands on
        // one line, which is written as several: "IF a THEN [b] ELSE [c]" becomes five, and each
        // counts towards the limit.
        if (!tokens_->Accept("THEN") || tokens_->AtEnd()) return;
        Statement();
        if (tokens_->Accept("ELSE")) {
            Else();
            Statement();
        }
        EndIf();
    }

    void ElseIf() {
        EndBranch("ELSE IF");
        Add("ELSE IF", Formula().Condition());
        tokens_->Accept("THEN");
    }

    void Else() {
        EndBranch("ELSE").hasElse = true;
        Add("ELSE", "");
    }

    void EndIf() {
        // A copy, because EndBranch returns a reference to the very block that is removed next.
        const Block block = EndBranch("END IF");
        blocks_.pop_back();
        // Without an ELSE there is a way past all branches. IF, RETURN, END IF therefore leaves
        // the lines below reachable; if an ELSE returns as well, a further line is refused.
        returned_ = block.hasElse && block.allReturned;
        Add("END IF", "");
    }

    Block& EndBranch(const std::string& keyword) {
        if (blocks_.empty()) tokens_->Fail(keyword + " without an IF");
        if (blocks_.back().hasElse && keyword != "END IF")
            tokens_->Fail(keyword + " after the ELSE of this block");
        // Adds the result of the finished branch to its block and clears it, so that the next
        // branch begins as reachable.
        blocks_.back().allReturned &= std::exchange(returned_, false);
        return blocks_.back();
    }

    void Statement() {
        CheckReached();
        if (tokens_->Accept("RETURN")) {
            if (tokens_->AtEnd()) tokens_->Fail("RETURN needs a result, such as true");
            returned_ = true;
            return Add("RETURN", Formula().Condition());
        }
        if (conditions_) return Add("", Formula().Condition());
        const auto add = [&](const std::string& table) {
            // The exchange hands the lines over once and leaves `spoken_` empty, which Read takes
            // as the sign that they were used.
            return records_.AddSpoken(table, file_, std::exchange(spoken_, {}));
        };
        Add("", Formula().Call(spoken_.empty() ? FormulaReader::Spoken() : add));
    }

    void CheckReached() const {
        if (returned_) tokens_->Fail("this line is never reached: a RETURN comes first");
    }

    FormulaReader Formula() { return {*tokens_, records_, textIds_}; }

    void Add(const std::string& keyword, const std::string& formula) {
        (keyword.empty() ? plain_ : keywords_) = true;
        if (conditions_ && plain_ && keywords_)
            tokens_->Fail("a condition is either plain lines that must all hold, or IF and RETURN alone");
        if (++count_ > ScriptData::kMaxLines)
            tokens_->Fail("a script holds 127 lines: move some into an event of their own");
        try {
            // The result is thrown away: this only makes the game's compiler object now, while the
            // line is still known.
            PlainProperties::Parse(String::FromUtf8(formula))->Pack();
        } catch (const Exception& error) {
            tokens_->Fail(error.what());
        }
        text_ += keyword + " " + formula + "\n";
    }

    const std::string& file_;
    std::span<const ScriptLine> rest_;
    const bool conditions_;
    ScriptRecords& records_;
    std::map<std::string, int32_t>& textIds_;

    std::optional<Tokens> tokens_;        // of the present line
    std::span<const ScriptLine> spoken_;  // below it, until its call takes them
    std::vector<Block> blocks_;
    bool returned_ = false;  // on every way to here
    bool plain_ = false, keywords_ = false;
    int32_t count_ = 0, last_ = 0;
    std::string text_;
};

}  // namespace

std::string ScriptCompiler::Actions(const std::string& file, std::span<const ScriptLine> lines) {
    return Compile(file, lines, false);
}

std::string ScriptCompiler::Conditions(const std::string& file, std::span<const ScriptLine> lines) {
    return Compile(file, lines, true);
}

std::string ScriptCompiler::Compile(const std::string& file, std::span<const ScriptLine> lines,
                                    bool conditions) {
    ScriptReader reader(file, lines, conditions, records_, textIds_);
    const std::string text = reader.Read();
    if (text.empty()) return "";
    try {
        const Ref<ScriptData> script =
            ScriptEngine::Parse(String::FromUtf8(text), conditions, PlainProperties::instance());
        // Must happen between parsing and packing, since the packed cell has to hold text elements
        // and not the digits.
        for (const ScriptCode& code : script->Lines())
            if (code.formula_) PutTextIds(*code.formula_);
        return script->Pack().ToUtf8();
    } catch (const Exception& error) {
        // Lines that fit one by one may be too much when joined.
        reader.Fail(reader.LastLine(), error.what());
    }
}

std::string ScriptCompiler::TextTable() const {
    // Each id is used as an index, so the ids must run from 0 without gaps.
    std::vector<std::string> rows(textIds_.size());
    // A line break inside a text is written as a backslash and an "n", because each text has to
    // stay on one row.
    for (const auto& [text, id] : textIds_)
        rows[static_cast<size_t>(id)] = String::FromUtf8(text).Replace(u"\n", u"\\n").ToUtf8();
    std::string table;
    for (size_t id = 0; id < rows.size(); id++)
        table += std::to_string(id) + "\t\t" + rows[id] + "\n";
    return table;
}

}  // namespace tarnwick::content
