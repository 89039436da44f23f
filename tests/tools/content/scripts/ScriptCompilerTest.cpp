/*
 * Compiles small scripts and compares the result, or the complaint, with what is expected. The
 * fixture is at once the test and the records that the compiler asks: it looks names up in a small
 * fixed map and notes in a list which talks and translations are handed over. A compiled script is
 * packed as text, unpacked again by the game's own ScriptData and printed formula by formula, so
 * the tests see what the game would read. Actions and conditions go through the same path, chosen
 * by a flag.
 */
#include "tools/content/scripts/ScriptCompiler.h"

#include <gmock/gmock.h>

#include <sstream>

#include "base/teskel/ui/text/TextTable.h"
#include "framework/script/ScriptData.h"
#include "tools/content/Source.h"

namespace tarnwick::content {
namespace {

using testing::ElementsAre;
using testing::StartsWith;
using velto::framework::script::ScriptData;
using Cases = std::vector<std::pair<std::string, std::string>>;

class ScriptCompilerTest : public testing::Test, public ScriptRecords {
protected:
    // The TextTable is static, so whatever a script leaves there would otherwise reach the next
    // test.
    ~ScriptCompilerTest() override { velto::teskel::ui::TextTable::Clear(); }

    std::optional<int32_t> Find(const std::string& table, const std::string& name) override {
        return ids.contains({table, name}) ? std::optional(ids.at({table, name})) : std::nullopt;
    }
    std::vector<std::string> NamesOf(const std::string& table) override {
        return table == "Talk" ? std::vector<std::string>{"hello"} : std::vector<std::string>{};
    }
    // Asked by number and not by name: "[talk] 3" passes because hello is 3, and "[talk] 4" is
    // refused.
    bool Holds(const std::string& table, int32_t id) override {
        return std::ranges::any_of(
            ids, [&](const auto& row) { return row.first.first == table && row.second == id; });
    }
    // Notes the first and last line of what is said, and gives out 500, a number no record here
    // has, so that it can be recognised in the compiled script.
    int32_t AddSpoken(const std::string& table, const std::string&,
                      std::span<const ScriptLine> lines) override {
        heard.push_back(table + " " + std::to_string(lines.front().number) + "-" +
                        std::to_string(lines.back().number));
        return 500;
    }
    void AddTranslation(const std::string& japanese, const std::string& english, const std::string&,
                        int32_t) override {
        heard.push_back(japanese + "=" + english);
    }

    ScriptData Compile(const std::string& text, bool conditions) {
        std::vector<ScriptLine> lines;
        std::istringstream stream(text);
        // Numbers the lines from 1, empty ones too, as the complaints name them.
        for (std::string line; std::getline(stream, line);)
            lines.push_back({static_cast<int32_t>(lines.size()) + 1, line});
        ScriptData script;
        // Unpacking is part of the test: a formula that is written in a form the game can't read
        // would fail here.
        script.UnPack(
            String::FromUtf8(conditions ? compiler.Conditions("f", lines) : compiler.Actions("f", lines)));
        return script;
    }
    // The formulas in the order of evaluation, or the complaint.
    std::string Compiled(const std::string& text, bool conditions = false) try {
        std::string formulas;
        // The script is kept in the loop's own variable, since what Lines gives must not outlive
        // it. A line without a formula, such as ELSE or END IF, is printed as "-".
        for (const ScriptData script = Compile(text, conditions); const auto& code : script.Lines())
            formulas +=
                (formulas.empty() ? "" : "; ") + (code.formula_ ? code.formula_->ToString().ToUtf8() : "-");
        return formulas;
    } catch (const SourceError& error) {
        return error.what();
    }

    // Some names overlap on purpose of the cases: tea is a facility and an item, and rank is an
    // item as well as a value that can be asked.
    const std::map<std::pair<std::string, std::string>, int32_t> ids = {
        {{"Event", "landed"}, 117},  {{"Talk", "hello"}, 3},    {{"ChipModel", "格納庫"}, 31},
        {{"ChipModel", "tea"}, 29},  {{"Item", "tea"}, 5},      {{"Item", "rank"}, 6},
        {{"ChipArea", "runway"}, 2}, {{"Airplane", "wren"}, 4}, {{"Parts", "lamp"}, 7},
        {{"Character", "mayor"}, 9}, {{"Quest", "fair"}, 8}};
    std::vector<std::string> heard;
    // Holds on to this fixture through its base ScriptRecords, which is complete before any member
    // is made.
    ScriptCompiler compiler{*this};
};

TEST_F(ScriptCompilerTest, PutsNumbersInThePlaceOfNames) {
    // Operators follow their operands, and a minus sign is 0 minus the value, so -2 becomes "0 2
    // -". Where several tables share one argument, the number tells which is meant: for a sale the
    // facility tea is 1000 + 29, the aircraft wren 2000 + 4; for a gift the item tea stays 5. In a
    // build runway is 1000 + 2. A run's integer such as $0 is printed as "$" and can't be checked
    // beforehand. An IF on one line gives the same lines as one written out, with its ELSE and END
    // IF.
    for (const auto& [text, compiled] : Cases{
             {"# nothing\n\n", ""},
             {"[会話]hello\n  [talk] 3  # again\n[TALK]　$0", "会話(3); 会話(3); 会話($)"},
             {"[build] 格納庫, 2\n[build] runway\n[build] 1002", "建築(31,2); 建築(1002); 建築(1002)"},
             {"[sale] facility.tea\n[sale] wren\n[sale] $0, 3, 1", "販売(1029); 販売(2004); 販売($,3,1)"},
             {"[gift] lamp, 1, mayor\n[gift] Item.tea, 2, -1", "贈り物(2007,1,9); 贈り物(5,2,0 1 -)"},
             {"[item] rank\n[item] 1000 + $0", "アイテム(6); アイテム(1000 $ +)"},
             {"[talk_mode] 2, Character.mayor\n[review]", "会話モード(2,9); レビュー"},
             {"[money] -(1 + $0) * -2, 5", "お金(0 1 $ + - 0 2 - *,5)"},
             {"[money] 50_000\n[special] 16, $0", "お金(50000); 特殊(16,$)"},
             {"[flag_on] FLAG_SHOP + FLAG_AWARD", "フラグON(2 512 +)"},
             {"IF !event(landed) AND rank > 1\n[delay] 1\nelse if [クエスト]fair\n[delay] 2\nELSE\nRETURN "
              "true\nENDIF",
              "イベント(117) ! ランク 1 > &&; 遅延(1); クエスト(8); 遅延(2); -; true; -"},
             {"IF $0 == 1 THEN [talk] hello ELSE [wait] 5\n[delay] 1",
              "$ 1 ==; 会話(3); -; ウェイト(5); -; 遅延(1)"},
         })
        EXPECT_EQ(Compiled(text), compiled) << text;
}

TEST_F(ScriptCompilerTest, JoinsConditions) {
    // Plain lines are one formula, joined by "&&" after each is complete, so the "||" in a first
    // line doesn't reach into the second. In brackets a value without a comparison gets one: money
    // becomes ">=", and an event with false becomes "==". With an IF the lines stay apart. Inside
    // item(...) rank is the item 6, elsewhere the value.
    for (const auto& [text, compiled] : Cases{
             {"date >= Y1M5 15:00 || ng\nbuildnum(格納庫) > airplanes",
              "時刻 1522800 >= NG || 施設数(31) 機体数 > &&"},
             {"[お金]100000\n[施設数]格納庫 < 2\n[イベント]landed,false",
              "お金 100000 >= 施設数(31) 2 < && イベント(117) false == &&"},
             {"item(rank, 1) >= 2 && item(tea)", "アイテム(6,1) 2 >= アイテム(5) &&"},
             {"IF rank > 1\nRETURN ng\nELSE\nRETURN true\nEND IF", "ランク 1 >; NG; -; true; -"},
         })
        EXPECT_EQ(Compiled(text, true), compiled) << text;
    // Both ways of writing must leave the same property behind: its number 26, the mayor's 9 and
    // the 3 to be reached.
    for (const char* milestone : {"[人気]mayor,3", "popularity(mayor) >= 3"})
        EXPECT_THAT(Compile(milestone, true).GetProperty(26).Span(), ElementsAre(26, 9, 3));
}

TEST_F(ScriptCompilerTest, CollectsTalksAndTexts) {
    const ScriptData script = Compile(
        "IF rank > 1\n"
        "  [talk] \"A, (b) # THEN\\n\", \"北口\" | \"North Gate\":\n"
        "    mayor: ようこそ\n"
        "\n"
        "    mayor: \"さあ\n"
        "\n"
        "  [news]:\n"
        "    号外\n"
        "END IF\n"
        "[talk] hello, \"北口\" | \"North Gate\"",
        false);
    EXPECT_THAT(heard, ElementsAre("Talk 3-5", "北口=North Gate", "News 8-8", "北口=North Gate"));
    // "北口" is used by two talks but stored once, under 1.
    EXPECT_EQ(compiler.TextTable(), "0\t\tA, (b) # THEN\\n\n1\t\t北口\n");
    std::vector<int32_t> arguments;
    for (const auto& argument : *script.Codes[1].formula_->Contents.at(0).Arguments)
        arguments.push_back(argument.Contents.at(0).ToInt());
    EXPECT_THAT(arguments, ElementsAre(500, 0, 1));
}

// Calls itself once for each repetition, so the count must not be negative.
std::string Times(int32_t count, const std::string& text) {
    return count == 0 ? "" : text + Times(count - 1, text);
}

TEST_F(ScriptCompilerTest, RefusesMistakesInActions) {
    for (const auto& [text, complaint] : Cases{
             {"\n[tlak] hello", "f:2: no property is called \"tlak\"; did you mean \"talk\"?"},
             {"[flag_on] FLAG_SHOOP",
              "f:1: no property is called \"FLAG_SHOOP\"; did you mean \"FLAG_SHOP\"?"},
             {"[special] 16, plane.wren", "f:1: no kind of record is called \"plane\""},
             {"[special] 42", "f:1: there is no special action 42"},
             {"[special] 16", "f:1: special action 16 needs one more number"},
             {"[money] 2_000_000_000 * 2", "f:1: money (お金) takes whole numbers up to 2147483647"},
             {"[delay] 1.5", "f:1: delay (遅延) takes whole numbers"},
             {"[money] $0 % (1 - 1)", "f:1: this divides by 0"},
             {"[quest] -1", "f:1: the number -1 names no request"},
             {"[build] 1000 + 5", "f:1: the number 1005 names no area"},
             {"[talk] helo", "f:1: no talk is called \"helo\"; did you mean \"hello\"?"},
             {"[talk] 4", "f:1: the number 4 names no talk"},
             {"[sale] 2005", "f:1: the number 2005 names no aircraft"},
             {"[sale] tea", "f:1: which is meant: item.tea or facility.tea?"},
             {"[sale] Parts.lamp", "f:1: no item or facility or aircraft is called \"Parts.lamp\""},
             {"[landexpand]", "f:1: landexpand (敷地拡大) takes a number"},
             {"[delay] 1, 2", "f:1: delay (遅延) takes no more than a number"},
             {"[delay] 1 2", "f:1: expected the end of the line, but found \"2\""},
             {"[delay] true", "f:1: delay (遅延) needs a number, not true or false"},
             {"[money] 5 / 0", "f:1: this divides by 0"},
             {"[money] 100 + 5%", "f:1: expected a value, but the line ends"},
             {"[money] 1e3", "f:1: \"1e3\" is no number"},
             {"[money] $128", "f:1: the integers of a run are"},
             {"[rank] 2", "f:1: rank (ランク) can only be asked"},
             {"event(landed)", "f:1: this line does nothing"},
             {"[talk] hello, \"北口\"", "f:1: the English is missing"},
             {"[talk] hello, \"a", "f:1: the text has no closing quote"},
             {"[talk]:\n[delay] 1", "f:1: what is said must follow below the colon"},
             {"[delay]:\n  a", "f:1: only [talk], [evtmsg] and [news]"},
             {"IF ng:\n  [delay] 1", "f:1: only [talk], [evtmsg] and [news]"},
             {"IF ng\nIF ng\nEND IF", "f:1: this IF has no END IF"},
             {"END IF", "f:1: END IF without an IF"},
             {"IF ng\nELSE\nELSE IF ng\nEND IF", "f:3: ELSE IF after the ELSE"},
             {"IF\nEND IF", "f:1: expected a value"},
             {"RETURN", "f:1: RETURN needs a result"},
             {"RETURN true\n[delay] 1", "f:2: this line is never reached"},
             {Times(128, "[delay] 1\n"), "f:128: a script holds 127 lines"},
             {"[delay] 1" + Times(64, "+1"), "f:1: a stored formula has no room for so many elements"},
         })
        EXPECT_THAT(Compiled(text), StartsWith(complaint)) << text;
}

TEST_F(ScriptCompilerTest, RefusesMistakesInConditions) {
    // A comparison yields true or false, so the second "<" in "1 < rank < 3" has no number on its
    // left. "%" is an operator, which is why "5% &&" lacks a value. A condition with IF must
    // return something on every way through, also past an empty ELSE IF. Forty lines of three
    // elements need 39 more to join them, 159 in all. The line of 100'000 signs must be refused
    // for its length, before it is taken apart level by level.
    for (const auto& [text, complaint] : Cases{
             {"rank = 2", "f:1: a single \"=\" has no meaning here"},
             {"rank + 5% && ng", "f:1: expected a value, but found \"&&\""},
             {"event(landed) ng", "f:1: expected the end of the line"},
             {"event(landed) >= 1", "f:1: \">=\" needs a number, not true or false"},
             {"1 < rank < 3", "f:1: \"<\" needs a number"},
             {"event", "f:1: event (イベント) takes event"},
             {"rank(1) > 1", "f:1: rank (ランク) takes no more than nothing"},
             {"[talk] hello", "f:1: talk (会話) is an action"},
             {"date > Y1M13", "f:1: the calendar has no such time"},
             {"IF ng\nRETURN true\nEND IF", "f:3: this condition can end without a result"},
             {"IF ng\nRETURN true\nELSE IF ng\nELSE\nRETURN ng\nEND IF",
              "f:6: this condition can end without a result"},
             {"IF ng\nrank > 1\nEND IF", "f:2: a condition is either plain lines"},
             {Times(40, "rank > 1\n"), "f:40: a stored formula has no room"},
             {std::string(100'000, '!'), "f:1: this line is too long"},
         })
        EXPECT_THAT(Compiled(text, true), StartsWith(complaint)) << text;
}

}  // namespace
}  // namespace tarnwick::content
