/*
 * Checks how script text is compiled, what can be asked of the result and how it is packed. Each
 * text is parsed against the shared TestFormula, and mostly the ToString form is compared, with
 * one "{...}" for each line and indentation for the depth of its block. Scripts of actions and
 * scripts of conditions go through the same Parse, with a flag to tell them apart.
 */
#include "base/teskel/ui/text/TextTable.h"
#include "framework/script/ScriptEngine.h"
#include "tests/framework/formula/TestFormula.h"

namespace tarnwick::velto::framework::script {
namespace {

using formula::Outcome;
using formula::TestFormula;
using testing::ElementsAre;
using Cases = std::vector<std::pair<String, std::string>>;

class ScriptDataTest : public testing::Test {
protected:
    // Clear is static, so what the table holds would otherwise reach the next test.
    ~ScriptDataTest() override { teskel::ui::TextTable::Clear(); }

    static Ref<ScriptData> Parse(const String& text, bool conditions = false) {
        return ScriptEngine::Parse(text, conditions, TestFormula::instance());
    }
    // Parsing happens inside Outcome, so a text that fails yields "error: ..." and can stand in
    // the same table as one that compiles.
    static std::string Compiled(const String& text, bool conditions) {
        return Outcome([&] { return Parse(text, conditions)->ToString(); });
    }
};

TEST_F(ScriptDataTest, CompilesLinesAndBlocks) {
    // Keywords ignore case and extra spaces, blank lines vanish, and an IF on one line gets its
    // own EndIf. A semicolon separates nothing: "1;2" becomes 12. IFFY merely begins like a
    // keyword and is parsed as a formula.
    for (const auto& [text, lines] : Cases{
             {u"", ""},
             {u"if a\r\nIf b\r\n\r\nx\r\nENDIF\r\nelse  if b\nElse\nreturn(1)\nEND IF",
              "{[If] a}  {    [If] b}  {        [Formula] x}  {    [EndIf] }  {[ElseIf] b}  {[Else] }  "
              "{    [Return] 1}  {[EndIf] }"},
             {u"IF a THEN b ELSEIF x then 1 ELSE 2",
              "{[If] a}  {    [Formula] b}  {[ElseIf] x}  {    [Formula] 1}  {[Else] }  {    [Formula] 2}  "
              "{[EndIf] }"},
             {u"1;2", "{[Formula] 12}"},
             {u"IFFY=1", "error: 数式の解析に失敗 : IFFY By IFFY=1"},
             {u"IF (a)THEN b", "error: 数式の解析に失敗 : ( By (a"},
         })
        EXPECT_EQ(Compiled(text, false), lines) << text.ToUtf8();
    // An END IF without an IF is accepted and takes the depth below zero for the line that
    // follows.
    EXPECT_EQ(Parse(u"END IF\na")->Codes[1].rank_, -1);
}

TEST_F(ScriptDataTest, JoinsConditions) {
    // Each line outside the block keywords becomes a Return, and neighbouring lines are joined by
    // && in postfix order, but not across an IF. Values beyond a property's own arguments become a
    // comparison: 施設数 takes one, so "12,3" means 施設数(12) >= 3, while a surplus "true" is compared
    // with ==. An empty text holds.
    for (const auto& [text, lines] : Cases{
             {u" ", "{[Return] true}"},
             {u"a||b\nx", "{[Return] a b || x &&}"},
             {u"a\nIF x\nb", "{[Return] a}  {[If] x}  {    [Return] b}"},
             {u"[施設数]12,3", "{[Return] 施設数(12) 3 >=}"},
             {u"[施設数]12 < 3", "{[Return] 施設数(12) 3 <}"},
             {u"[施設数]5", "{[Return] 施設数(5)}"},
             {u"[施設数]5,true", "{[Return] 施設数(5) true ==}"},
             {u"[pair]1,2", "{[Return] pair(1,2)}"},
             {u"[many]1,2,3", "{[Return] many(1,2) 3 >=}"},
             {u"[price]", "{[Return] price}"},
             {u"[price]>=100", "{[Return] price() 100 >=}"},
         })
        EXPECT_EQ(Compiled(text, true), lines) << text.ToUtf8();
}

TEST_F(ScriptDataTest, TellsWhatItSaysAboutAProperty) {
    // The sum inside the IF is no action line, so -1 finds [sum]5 first. Its arguments arrive
    // evaluated: 2+3 is 5, and $0 without arguments is 0.
    const Ref<ScriptData> actions = Parse(u"IF sum(9)\n[sum]5,2+3,$0\nEND IF\n[x]1\n[sum]6");
    EXPECT_THAT(actions->GetProperty(-1).Span(), ElementsAre(TestFormula::SUM, 5, 5, 0));
    EXPECT_THAT(actions->GetProperty(TestFormula::X).Span(), ElementsAre(TestFormula::X, 1));
    EXPECT_THAT(actions->GetProperties(TestFormula::SUM)[1].Span(), ElementsAre(TestFormula::SUM, 6));
    EXPECT_TRUE(actions->GetProperty(TestFormula::A).IsNull());
    EXPECT_TRUE(actions->GetProperties(TestFormula::A).IsNull());

    // With conditions, -1 also counts plain comparisons, hence four entries for four lines.
    const Ref<ScriptData> terms = Parse(u"a>1\n[施設数]12,3\nb==4\n[施設数]13", true);
    EXPECT_THAT(terms->GetProperty(TestFormula::COUNT).Span(), ElementsAre(TestFormula::COUNT, 12, 3));
    EXPECT_EQ(terms->GetProperties(TestFormula::COUNT).Length(), 2);
    EXPECT_EQ(terms->GetProperties(-1).Length(), 4);
}

TEST_F(ScriptDataTest, PacksIntoACell) {
    const Ref<ScriptData> script = Parse(u"IF a THEN [say]yes ELSE RETURN 2");
    ScriptData copy;
    copy.UnPack(script->Pack());
    EXPECT_EQ(copy.ToString(), script->ToString());
    copy.UnPack(Parse(u"")->Pack());
    EXPECT_EQ(copy.Codes, ScriptData::Empty());

    // A length of 127 is the most that can be packed. One more must throw and not wrap around.
    copy.UnPack(ScriptData(Array<ScriptCode>(127)).Pack());
    EXPECT_EQ(copy.Length(), 127);
    EXPECT_THROW(ScriptData(Array<ScriptCode>(128)).Pack(), OverflowException);
}

}  // namespace
}  // namespace tarnwick::velto::framework::script
