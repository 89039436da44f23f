/*
 * Sends formula texts through rewriting, compiling, evaluation and storing. RewriteFormula spells
 * out short forms, Parse turns the text into FormulaData, whose ToString gives postfix order, and
 * Calculate works that out with the properties of the shared TestFormula. Results and exceptions
 * both become plain text, so one table can hold good and bad formulas. The last tests feed in
 * damaged bytes, huge texts and random signs, which have to end in a value or an exception.
 */
#include <random>

#include "base/teskel/secure/XInt.h"
#include "base/teskel/ui/text/TextTable.h"
#include "framework/formula/FormulaText.h"
#include "framework/ui/Debug.h"
#include "tests/framework/data/TestRecords.h"
#include "tests/framework/formula/TestFormula.h"

namespace tarnwick::velto::framework::formula {
namespace {

using testing::HasSubstr;
using Cases = std::vector<std::pair<String, std::string>>;

class FormulaTest : public data::DataTest {
protected:
    // The engine is a single instance shared by all tests, so what an earlier one left in it has
    // to go.
    FormulaTest() { engine.Reset(); }
    ~FormulaTest() override {
        // The text table and the debug switch are static too and would otherwise reach into the
        // next test.
        teskel::ui::TextTable::Clear();
        ui::Debug::Script = false;
    }

    static std::string Compiled(const String& text) {
        // An exception comes back as its message behind "error: ", which is how the tables expect
        // failures.
        return Outcome([&] { return TestFormula::Parse(text)->ToString(); });
    }
    static std::string ValueOf(const String& text, const Array<int32_t>& argi = nullptr) {
        return Outcome([&] { return TestFormula::Calculate(text, argi).ToString(); });
    }

    TestFormula& engine = TestFormula::instance();
};

TEST_F(FormulaTest, SpellsOutShortForms) {
    // A percentage after plus or minus refers to the operand directly before it: a*b+10% adds a
    // tenth of b, not of the product. A bracket before it leaves the text as it is, and so does an
    // operand behind the sign, since 7%2 is a remainder. The right side of += is bracketed as a
    // whole, even with && in it.
    for (const auto& [text, rewritten] : Cases{
             {u"x += 5", "x = x + (5)"},
             {u"x+=1&&y==2", "x = x + (1&&y==2)"},
             {u"x%=5", "x%=5"},
             {u"-x*y", "(0-x)*y"},
             {u"a*-b<-1", "a*(0-b)<(0-1)"},
             {u"-(a+b)", "-(a+b)"},
             {u"!a&&!(b)!=c", "{！}a&&{！}(b)!=c"},
             {u"price+10%", "(price+price*10/100)"},
             {u"a*b+10%", "a*(b+b*10/100)"},
             {u"x-5%+y+2%*3", "(x-x*5/100)+(y+y*2/100)*3"},
             {u"(x)+10%", "(x)+10%"},
             {u"a+7%2", "a+7%2"},
             {u"1+200の5%", "(1+1*200の5/100)"},
             {u"200の5%+1", "(200*5/100)+1"},
             {u"(a)AND(b)OR(c)", "(a)&&(b)||(c)"},
             {u"a AND b", "aANDb"},
             {u"a <> b => c =< d", "a!=b>=c<=d"},
             {u"1\u00D72\u00F73\uFF0B4\uFF0D5\u3000;", "1*2/3+4-5"},
             {u"a==1\r\nb==2", "a==1&&b==2"},
             {u"[name]a,b", "@name(a,b)"},
         })
        EXPECT_EQ(RewriteFormula(text).ToUtf8(), rewritten) << text.ToUtf8();
}

TEST_F(FormulaTest, CompilesByPriority) {
    // Operators of equal rank bind from left to right: 10-4-3 becomes "10 4 - 3 -" and so 3, not
    // 9. Arguments of a property are compiled each by itself and stay within its brackets.
    for (const auto& [text, postfix] : Cases{
             {u" ", ""},
             {u"1+2*3", "1 2 3 * +"},
             {u"((1+2))*(3)", "1 2 + 3 *"},
             {u"10-4-3", "10 4 - 3 -"},
             {u"!a&&b||x>=1", "a ! b && x 1 >= ||"},
             {u"a!b", "b !"},
             {u"x%=5", "x"},
             {u"x(1)b", "x(1)"},
             {u"\"a b\"+$2+TRUE", "\"ab\" $ + true +"},
             {u"SUM(1,sum(2,3)*4,-5)", "sum(1,sum(2,3) 4 *,0 5 -)"},
             {u"[say]a+b,\"c\"", "say(\"a+b\",\"\"c\"\")"},
             {u"many(1)+many(1,2,3)", "many(1) many(1,2,3) +"},
             {u"user(half)+user(abc)", "user(0.5) user(8) +"},
             {u"a==1 AND b==2", "error: 数式の解析に失敗 : 1ANDb By a==1ANDb==2"},
             {u"1e3", "error: 数式の解析に失敗 : 1e3 By 1e3"},
             {u"pair(1)", "error: プロパティ引数の数が足りません : 1/2 By pair(1)"},
             {u"many", "error: プロパティ引数の数が足りません : 0/1 By many"},
             {u"many(1,2,true)", "error: プロパティ引数が数値じゃありません : true"},
             {u"[user]5", "error: プロパティ引数の解析に失敗しました : 5"},
         })
        EXPECT_EQ(Compiled(text), postfix) << text.ToUtf8();
    // These pass no message on to compare; they only have to throw. The last one is 2 to the power
    // of 32, too large for a 32-bit argument number.
    for (const String& text :
         std::vector<String>{u";", u"()", u"1+", u"-(1+2)", u"(x)+10%", u"many()", u"$4294967296"})
        EXPECT_THROW(TestFormula::Parse(text), Exception) << text.ToUtf8();
}

TEST_F(FormulaTest, TellsTheKindsOfElementsApart) {
    using enum ContentsType;
    // Whole numbers are Integer up to 2147483647 and Long beyond, so 0xFFFFFFFF is Long and not
    // -1. A point, an f or a comma makes a Single. The same property is a Call when it is written
    // with @ or in the bracket form.
    for (const auto& [text, kind] :
         std::vector<std::pair<tarnwick::String, ContentsType>>{{u"2147483647", Integer},
                                                                {u"0x1F", Integer},
                                                                {u"2147483648", Long},
                                                                {u"5L", Long},
                                                                {u"0xFFFFFFFF", Long},
                                                                {u"1.5", Single},
                                                                {u"2f", Single},
                                                                {u"1,000", Single},
                                                                {u"False", Boolean},
                                                                {u"x$2", Argument},
                                                                {u"sum(1)", Property},
                                                                {u"@sum(1)", Call},
                                                                {u"[sum]1", Call}})
        EXPECT_EQ(TestFormula::Parse(text)->Contents.at(0).Type, kind) << text.ToUtf8();
}

TEST_F(FormulaTest, Evaluates) {
    // Division by zero gives 0, and a remainder by zero gives the left side. The smallest long
    // divided by -1 wraps to itself. The left side decides how == compares, so "5"==5 holds and
    // 5=="5" doesn't. 16777217 equals 16777216.0 because a float cannot hold the odd number. With
    // the arguments 10 and 20, $1+$0+$5 is 20 + 10 + 0: an index past the end counts as 0.
    for (const auto& [text, value] : Cases{
             {u"", "false"},
             {u"2*3%4", "2"},
             {u"price+10%", "220"},
             {u"200の5%", "10"},
             {u"-7/2", "-3"},
             {u"7/0", "0"},
             {u"7%0", "7"},
             {u"-7%3", "-1"},
             {u"7/2.0", "3.5"},
             {u"7.5%2", "1.5"},
             {u"0x7FFFFFFFFFFFFFFF+1", "-9223372036854775808"},
             {u"(0x7FFFFFFFFFFFFFFF+1)/-1", "-9223372036854775808"},
             {u"(0x7FFFFFFFFFFFFFFF+1)%-1", "0"},
             {u"1+\"a\"+true", "1atrue"},
             {u"\"5\"==5", "true"},
             {u"5==\"5\"", "false"},
             {u"16777217==16777216.0", "true"},
             {u"true==2", "true"},
             {u"2>true", "false"},
             {u"1>=true", "true"},
             {u"1.5<=2&&!b", "true"},
             {u"1||\"a\"", "true"},
             {u"$1+$0+$5", "30"},
             {u"5=6", "6"},
             {u"x*=2+1", "21"},
             {u"[say]hello", "say(\"hello\")"},
             {u"true+1", "error: 不正な計算が発生しました。true + 1"},
             {u"\"a\"*2", "error: 不正な計算が発生しました。a * 2"},
             {u"true>=1", "error: 不正な計算が発生しました。true > 1"},
             {u"@say(a)==1", "error: 不正な計算が発生しました。say(\"a\") == 1"},
             {u"!@say(a)", "error: boolean型への変換に失敗:say(\"a\")"},
             {u"idle", "error: プロパティの取得に失敗しました : 11"},
             {u"[idle]", "error: プロパティの実行に失敗しました : 11"},
         })
        EXPECT_EQ(ValueOf(text, Array<int32_t>::Of({10, 20})), value) << text.ToUtf8();
    // Without any argument array an argument is 0 as well.
    EXPECT_EQ(ValueOf(u"$0"), "0");
    EXPECT_EQ(FormulaValue(teskel::secure::XByte(-3)).ToInt(), -3);
    EXPECT_EQ(ErrorOf([] { FormulaValue().ToLong(); }), "long型への変換に失敗:null");
}

TEST_F(FormulaTest, AsksBothSidesAndTheRightOneFirst) {
    EXPECT_EQ(ValueOf(u"a||b"), "true");
    // There is no short cut: both properties are asked, whatever the first answer is, so their
    // side effects happen in every case.
    EXPECT_EQ(engine.Asked, "ba");
}

TEST_F(FormulaTest, HasRoomForLongAndDeepFormulas) {
    String nested = u"1", list = u"1";
    // After 99 rounds both texts hold a hundred ones, hence the 100 from either of them.
    for (int32_t i = 1; i < 100; i++) {
        nested = u"1+(" + nested + u")";
        list = list + u",1";
    }
    EXPECT_EQ(ValueOf(nested), "100");
    EXPECT_EQ(ValueOf(u"sum(" + list + u")"), "100");
    // What can be calculated need not fit the stored form, which has tighter limits for the number
    // of elements and for argument numbers.
    EXPECT_THROW(TestFormula::Parse(nested)->Pack(), OverflowException);
    EXPECT_THROW(TestFormula::Parse(u"$128")->Pack(), OverflowException);
    for (int32_t i = 0; i < 100; i++)
        list = u"sum(" + list + u")";
    // A hundred calls inside each other go beyond the permitted depth, whereas the brackets above
    // were resolved without trouble.
    EXPECT_THROW(TestFormula::Parse(list), FormatException);

    const String word(std::u16string(5000, u'a'));
    EXPECT_EQ(ValueOf(u"\"" + word + u"\"==\"" + word + u"\""), "true");
    // Builds 1-1-1 and so on with 5000 subtractions, which is refused with an exception.
    EXPECT_THROW(TestFormula::Parse(u"1" + word.Replace(u"a", u"-1")), FormatException);
}

TEST_F(FormulaTest, LogsItsStepsForDevelopers) {
    ui::Debug::Script = true;
    ValueOf(u"x=a+2");
    // The assignment is a call of x with 1 + 2, and its value is then read back from x.
    for (const char* step : {" Get a -> 1", " [1] = 1 + 2", " Call x", " Get x -> 3"})
        EXPECT_THAT(log_, HasSubstr(step));
}

struct Stand : data::TestRecord<Stand> {
    // Formulas name this class TestStand, without the leading "data." and the trailing "Data".
    static TypeInfo Describe() { return TypeInfo::Class<Stand>(u"data.TestStandData", &BaseData::Type()); }
};

TEST_F(FormulaTest, NamesRecordsByTheirTable) {
    // Has to come before ParseArguments, which finds a record class by its name among the
    // registered types.
    Types::Register({&Stand::Type()});
    Stand::Class().LoadAll(u"@id\t@sort\t@name\t@flag\n4\t0\t北口\t0\n");
    const auto descriptions = PropertyFormat::ParseArguments(u"TestStand,s...");
    // The argument's method turns the name of a record into its id, here 北口 into 4. A name that
    // isn't in the table throws.
    EXPECT_EQ(descriptions.at(0).method_(u"北口"), 4);
    EXPECT_THROW(descriptions.at(0).method_(u"南口"), Exception);
    EXPECT_EQ(ErrorOf([] { PropertyFormat::ParseArguments(u"i,Nowhere"); }),
              "AddProperty で指定された Nowhere クラスが見つかりません。");
}

TEST_F(FormulaTest, HasAStoredForm) {
    // Spelled out byte by byte, because a round trip alone would not notice a change made to
    // writing and reading alike.
    EXPECT_THAT(BytesOf(*Formula::Parse(u"1+2")).Span(),
                testing::ElementsAre(3, 2, 0, 0, 0, 1, 0xFF, 2, 0, 0, 0, 2, 0xFF, 0, 9, 0xFF));
    EXPECT_THAT(BytesOf(*TestFormula::Parse(u"[sum]")).Span(),
                testing::ElementsAre(1, 7, 0, TestFormula::SUM, 1, 0));
    // The first number names the property and the others are its arguments.
    EXPECT_EQ(FormulaData(Array<int32_t>::Of({TestFormula::SUM, 3, 4})).ToString(), u"sum(3,4)");

    // Mixes text outside ASCII, a long, a float, an argument and a boolean, so that the round trip
    // covers each of them.
    const Ref<FormulaData> formula = TestFormula::Parse(u"\"é\"+sum(5L,1.5,$1)+(a==true)");
    FormulaData copy;
    copy.UnPack(formula->Pack());
    EXPECT_EQ(copy.ToString(), formula->ToString());
    EXPECT_THROW(copy.UnPack(u"?"), FormatException);
}

TEST_F(FormulaTest, KeepsItsTextsWhenALoadReplacesTheTable) {
    const Ref<FormulaData> formula = Formula::Parse(u"\"mine\"");
    // The table is emptied and filled with another text after parsing. The formula must still give
    // its own text, so an index into the table would not be enough.
    teskel::ui::TextTable::Clear();
    teskel::ui::TextTable::Regist(u"another");
    EXPECT_EQ(Formula::Calculate(formula).ToString(), u"mine");
}

TEST_F(FormulaTest, SurvivesDamagedBytes) {
    const Bytes good = BytesOf(*TestFormula::Parse(u"x=sum(5L,1.5/$1,!a)%3+\"t\"==true"));
    ExpectToSurviveDamage(good, [](const Bytes& bytes) {
        const Ref<FormulaData> formula = New<FormulaData>();
        ReadInto(*formula, bytes);
        // Damaged bytes may be read without complaint, so the result is also printed and
        // calculated: a bad index or count might only matter there.
        formula->ToString();
        TestFormula::Calculate(formula, Array<int32_t>(2));
    });

    std::vector<uint8_t> bottomless;
    // Makes 500,000 bytes of one repeated pattern. Reading must give up with an exception before
    // the stack does.
    for (int32_t i = 0; i < 100'000; i++)
        bottomless.insert(bottomless.end(), {1, 6, 0, 0, 1});
    FormulaData formula;
    EXPECT_THAT(ErrorOf([&] { ReadInto(formula, Bytes::Of(bottomless)); }), HasSubstr("too large"));
}

TEST_F(FormulaTest, RefusesAnEndlessTextAtOnce) {
    const String text(std::u16string(100'000, u'!'));
    // The message matters here: the text has to be refused for its size, not for some later error
    // of syntax.
    EXPECT_THAT(ErrorOf([&] { TestFormula::Parse(text); }), HasSubstr("too large"));
}

TEST_F(FormulaTest, SurvivesAnyText) {
    constexpr std::u16string_view kSigns = u"ax1.,$\"\\()()[]@!=<&|+-*/%の \t\n";
    // The fixed seed gives the same texts in each run, so a failure can be repeated.
    std::mt19937 random(1);
    for (int32_t i = 0; i < 3000; i++) {
        // Lengths run from 0 to 11, the empty text included.
        std::u16string text(random() % 12, u' ');
        for (char16_t& sign : text)
            sign = kSigns[random() % kSigns.size()];
        // The outcome is ignored, since a value and an error text are equally good; the test is
        // about getting one at all.
        ValueOf(String(text));
    }
}

}  // namespace
}  // namespace tarnwick::velto::framework::formula
