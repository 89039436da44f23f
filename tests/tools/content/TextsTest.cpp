// The English of the code's texts: from its source to the files of the game, and the check that none is
// missing.
#include <gmock/gmock.h>

#include "host/files/Files.h"
#include "tests/tools/ToolTest.h"
#include "tools/content/Source.h"
#include "tools/content/texts/LanguageFiles.h"
#include "tools/content/texts/Markup.h"
#include "tools/content/texts/Phrases.h"

namespace tarnwick::content {
namespace {

using testing::HasSubstr;

class TextsTest : public ToolTest {
protected:
    TextsTest() : ToolTest("content") {}

    static host::Bytes BytesOf(std::string_view text) { return {text.begin(), text.end()}; }
    static std::string TextOf(const host::Bytes& bytes) { return {bytes.begin(), bytes.end()}; }
    // Hides the inherited Write and goes through the host's files, as bytes.
    void Write(const std::string& name, std::string_view text) const {
        host::Files::Write(folder_ / name, BytesOf(text));
    }
};

TEST_F(TextsTest, EveryTextOfTheGameHasItsEnglish) {
    // The link lets the check read the real sources without a copy. A text added to the game
    // without its English therefore fails this test, and the output names the place.
    std::filesystem::create_directory_symlink(SourcePath(""), folder_ / "tree");
    const Result result = Run("check tree");
    EXPECT_EQ(result.Output, "");
    EXPECT_EQ(result.Status, 0);
}

TEST_F(TextsTest, TheCheckNamesWhatAnEnglishPlayerWouldMeet) {
    Write("content/english.txt", R"(
        [words]
        "門" "Gate"
        "上\n\"下\"" "Up\n\"down\""
        "<0>便" "Flight <1>"
        "門" "Door"
        "門" "Gate"
        "隠" -
        game/words/ -
        [soft keys]
        "海図" "Chart")");
    // Lies in the folder with the dash, so its text isn't reported.
    Write("game/words/Words.def", R"(WORD(u"会話"))");
    Write("tools/Tool.cpp", R"(Print(u"道具");)");
    // The delimiter "code" is needed as the source holds a raw string itself. Neither the digit
    // separator nor the quoted quote may open a text, and two literals side by side are one. Texts
    // for the log or a plain exception need no English, but Login merely begins like Log, and
    // Language::LT marks a text to be shown.
    Write("game/Screen.cpp", R"code(// u"注釈"
        /* u"注釈" */ int many = 1'000; char quote = '"';
        Draw(u"門", u"<po=c>門</co>", u"門\tはい", u"隠", u"海図", u"上\n" u"\"下\"", u"http://x");
        Draw(u"塔");
        Log::Info(Name(u"記録") + u"記録"); LogTime(u"記録"); if (bad) throw Exception(u"故障");
        Login(u"入口");
        throw Exception(Language::LT(u"通知"));
        SetSoftLabel(u"海図", u"門");
        Draw(uR"(生
        文)", u"後");)code");
    const Result result = Run("check");
    EXPECT_EQ(result.Status, 1);
    EXPECT_EQ(result.Output, R"(content/english.txt:5: the English lacks <0> and adds <1>
content/english.txt:6: content/english.txt:3 has another English for "門"
game/Screen.cpp:4: no English for "塔"
game/Screen.cpp:6: no English for "入口"
game/Screen.cpp:7: no English for "通知"
game/Screen.cpp:8: no English for the soft key "門"
game/Screen.cpp:9: no English for "生\n        文"
game/Screen.cpp:10: no English for "後"
The head of content/english.txt tells what to do.
)");

    Write("content/english.txt", "\n\"門\" Gate");
    EXPECT_THAT(Run("check").Output, HasSubstr("content/english.txt:2: expected"));
}

TEST(MarkupTest, ATranslationKeepsPlaceholdersAndTags) {
    // Order is free, a placeholder may come twice, and br and ruby may be dropped; "< 5>" is no
    // tag.
    EXPECT_EQ(
        CompareMarkup("<0>の<co=F00><1></co><br><ruby=もん>門</ruby>", "<co=F00><1></co> of <0>, <0> < 5>"),
        "");
    EXPECT_EQ(CompareMarkup("<co=F00>赤</co>", "<co=00F>Red"),
              "the English lacks </co> <co=F00> and adds <co=00F>");
    // Unlike placeholders, tags are counted: one of two is too few.
    EXPECT_EQ(CompareMarkup("<pic=gold><pic=gold>", "<pic=gold>"), "the English lacks <pic=gold>");
}

TEST(PhrasesTest, LinesEndWhereAReaderPauses) {
    const String talks[] = {
        u"メニュー(キーはM)を開いて、\n「建築」で駐機場を\n作りましょう",
        u"塔の図面ができたよ! \nどこに建てる? 僕は、\nいちばん眺めのいい所がいいな",
        u"反対したのは私ではない。\n…いや、私だ。\n一度、見せてくれないか",
        u"お客さんの取り扱いにかけては、\n町いちばんのお店です",  // neither お|客 nor 取り|扱い
        u"<0>です! \n「持ち物」から\n開けてみましょう",           // however long the name is
    };
    // The breaks are taken out and must come back at the same places, with the blank before them
    // kept.
    for (const String& talk : talks)
        EXPECT_EQ(EndLinesAtPhrases(talk.Replace(u"\n", String(u"")), 14).ToUtf8(), talk.ToUtf8());
    // A text that has a break already is left alone, even if it would fit in one line.
    EXPECT_EQ(EndLinesAtPhrases(u"北\n口", 14), u"北\n口");
}

TEST_F(TextsTest, ATextKeepsItsNumberWhenOthersComeBeforeIt) {
    const auto lineOf = [](const std::string& japanese, const std::string& english) {
        const std::string text = TextOf(
            MakeTemplates({{"air.txt", BytesOf(japanese)}, {"English.lproj/air.txt", BytesOf(english)}})
                .at("language_pack_template_en.txt"));
        // Takes the last line, so the template must not end with a line break.
        return text.substr(text.rfind('\n') + 1);
    };
    // "0-1" is the row and the cell, both counted from 0. The 5 is the same in both languages and
    // is no text.
    const std::string first = lineOf("0\t沼\t5", "0\tMarsh\t5"), id = first.substr(0, first.find(','));
    EXPECT_EQ(first, id + ",air,0-1,Marsh");
    // The row is now the second, so it is 1 here although its own id is 0. Both cells share one
    // entry under the old number.
    EXPECT_EQ(lineOf("1\t鐘\n0\t沼\t沼", "1\tBell\n0\tMarsh\tMarsh"), id + ",air,1-1&1-2,Marsh");
    // The rows must have equally many cells.
    EXPECT_THROW(lineOf("0\t沼", "0\tMarsh\t5"), SourceError);
}

}  // namespace
}  // namespace tarnwick::content
