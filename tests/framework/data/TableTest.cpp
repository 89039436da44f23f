// From the text of a table to its records.
#include "base/teskel/secure/XInt.h"
#include "base/teskel/secure/XString.h"
#include "base/teskel/type/Alignment.h"
#include "base/teskel/type/FixedFloat.h"
#include "base/teskel/util/pack/JarWriter.h"
#include "framework/formula/FormulaBase.h"
#include "framework/script/ScriptData.h"
#include "tests/base/teskel/form/FormStackFixture.h"
#include "tests/framework/data/TestRecords.h"

namespace tarnwick::velto::framework::data {
namespace {

using teskel::type::Alignment;
using teskel::type::FixedFloat;
using testing::ElementsAre;
using testing::HasSubstr;

// Lists are shown in brackets with a bar between the elements, at any depth, so [[1|2]|[]] is a
// list of two and an empty list. A bool comes out as 1 or 0.
template <class T>
std::string Show(const T& value) {
    if constexpr (std::is_same_v<T, String>) {
        return value.ToUtf8();
    } else if constexpr (detail::IsArray<T>::value) {
        std::string text;
        for (const auto& element : value)
            text += "|" + Show(element);
        // Each element brought a bar in front, and the first one is cut off. An empty list has
        // none, and substr(1) would throw on the empty text.
        return "[" + text.substr(text.empty() ? 0 : 1) + "]";
    } else {
        return std::to_string(value);
    }
}

// The cells follow the four columns that every record has. The row gets the id 0, which is how
// Get(0) finds it again.
template <class T>
T& LoadRow(const String& cells) {
    T::Class().LoadAll(kHeader + u"0\t0\tname\t0\t" + cells);
    return T::Get(0);
}

using TableTest = DataTest;

TEST_F(TableTest, ListsAndEscapes) {
    // A backslash keeps a comma inside its text. A comma at the end adds an empty text in "a,b,"
    // but not in "a\,b,", where another comma is escaped.
    const std::pair<String, std::string> lists[] = {
        {u"", "[]"},          {u"a,b,", "[a|b|]"},   {u"a\\,b,c", "[a,b|c]"},
        {u"a\\,b,", "[a,b]"}, {u",a\\,b", "[|a,b]"},
    };
    for (const auto& [text, expected] : lists)
        EXPECT_EQ(Show(DataPointer::GetStrings(text)), expected);

    // Each read takes one cell and moves on. From the inside out the lists are split at the comma,
    // &, @, # and $, so 1#2$3 is split at $ first and then at #.
    DataPointer row(u"1,2&\t1&2@3\t1#2$3\t 1,+2,-0 \t1.5\t%41");
    EXPECT_EQ(Show(row.ReadInts2()), "[[1|2]|[]]");
    EXPECT_EQ(Show(row.ReadInts3()), "[[[1]|[2]]|[[3]]]");
    EXPECT_EQ(Show(row.ReadInts5()), "[[[[[1]]]|[[[2]]]]|[[[[3]]]]]");
    // Spaces and signs are accepted around the numbers, but of these three only the 1 counts as
    // true.
    EXPECT_EQ(Show(row.ReadBools()), "[1|0|0]");
    EXPECT_EQ(row.ReadFixedFloat(), FixedFloat(1, 5));
    // row + 1 looks past the last cell without moving row, so the next Read() still gets %41, and
    // gets it undecoded.
    EXPECT_EQ((row + 1).ToString(), u"[EOL]");
    EXPECT_EQ(row.Read(), u"%41");
    EXPECT_THROW(row.Read(), IndexOutOfRangeException);

    // A percent sign with two hex digits is one character. Where the digits are missing, as in "%
    // " and "%4", the text stays as it is.
    EXPECT_EQ(DataPointer::TextDecode(u"%41%62%e9 100% %4"), u"Abé 100% %4");
    // It holds the escape characters, the separators of all five list levels and those of cells
    // and rows. Encoded, it has to pass through the splitting as one single text.
    const String awkward = u"a\\,b&@#$\t\n%41";
    EXPECT_EQ(
        DataPointer::TextDecode(DataPointer::GetStrings5(DataPointer::TextEncode(awkward)))[0][0][0][0][0],
        awkward);
}

// A class of its own that fills itself from a cell. The reader knows it by its TypeInfo and its
// interface alone.
struct Packed : Object, teskel::util::ITextSerializable {
    static const TypeInfo& Type() {
        static const TypeInfo type = TypeInfo::Class<Packed>(u"test.Packed");
        return type;
    }
    const TypeInfo* GetType() const override { return &Type(); }
    String Pack() const override { return text; }
    void UnPack(const String& source) override { text = source; }
    String text;
};

// The columns are read in the order of Describe(), not in that of the members, so a new field has
// to be put at the matching place in the cells below.
struct Mixed : TestRecord<Mixed> {
    static TypeInfo Describe() {
        return Named(u"Mixed")
            .Field<&Mixed::small>(u"small")
            .Field<&Mixed::wide>(u"wide")
            .Field<&Mixed::hidden>(u"hidden")
            .Field<&Mixed::words>(u"words")
            .Field<&Mixed::sides>(u"sides")
            .Field<&Mixed::packed>(u"packed")
            .Field<&Mixed::absent>(u"absent")
            .Field<&Mixed::floats>(u"floats");
    }
    int16_t small;
    double wide;
    Array2<teskel::secure::XInt> hidden;
    Array<teskel::secure::XString> words;
    Array<Alignment> sides;
    Ref<Packed> packed, absent;
    Array<float> floats;
};

TEST_F(TableTest, EachTypeOfFieldHasItsReader) {
    // The cells end with an empty one for absent, and there is none for floats. A field without a
    // cell is not read, so its unsupported type does no harm until the last check adds a cell.
    const String cells = u"65537\t1,000.1\t1&2,3\ta%2Cb,c\tTop,1\tx\t";
    const Mixed& record = LoadRow<Mixed>(cells);
    // 65537 is 65536 + 1, and 16 bits keep only the 1.
    EXPECT_EQ(record.small, 1);
    // The comma between the thousands is skipped. The number passes through a float on its way to
    // the double, so it equals 1000.1f and not 1000.1.
    EXPECT_EQ(record.wide, double{1000.1f});
    EXPECT_EQ(record.hidden[1][1], 3);
    // The list is split before %2C is decoded, so that comma doesn't separate.
    EXPECT_EQ(String(record.words[0]), u"a,b");
    // An element may be the name of the value or its number, and 1 is Left.
    EXPECT_THAT(record.sides.Span(), ElementsAre(Alignment::Top, Alignment::Left));
    EXPECT_EQ(record.packed->text, u"x");
    EXPECT_EQ(record.absent, nullptr);
    EXPECT_EQ(ErrorOf([&] { LoadRow<Mixed>(cells + u"\t1"); }),
              "DataPointer.ReadData( BaseData ) では System.Single[] 型を読み込めません。");
}

struct Clever : TestRecord<Clever> {
    static TypeInfo Describe() {
        return Named(u"Clever").Field<&Clever::sum>(u"sum").Field<&Clever::scripts>(u"scripts");
    }
    Ref<formula::FormulaData> sum;
    Array<Ref<script::ScriptData>> scripts;
};

TEST_F(TableTest, FormulasAreCompiledAndScriptsUnpacked) {
    // The comma after the packed script makes the cell a list of two. The second element is empty
    // and has to become an empty script, not a null.
    const String call = script::ScriptData(Array<int32_t>::Of({7, 42})).Pack();
    const Clever& record = LoadRow<Clever>(u"1+2\t" + call + u",");
    EXPECT_EQ(record.sum->ToString(), formula::Formula::Parse(u"1+2")->ToString());
    EXPECT_EQ(Show(record.scripts[0]->GetProperty(7)), "[7|42]");
    EXPECT_TRUE(record.scripts[1]->IsEmpty());
    // Four characters of a packed script are not enough to unpack it, and the load fails instead
    // of giving half a script.
    EXPECT_THROW(LoadRow<Clever>(u"1\t" + call.Substring(0, 4)), Exception);
}

// This class and the next have the same field and differ in their names alone, yet they are read
// differently. The names in Describe() therefore matter here, also for Pages, which goes by
// EventMsgData.
struct TalkData : TestRecord<TalkData> {
    static TypeInfo Describe() { return Named(u"TalkData").Field<&TalkData::text_>(u"text_"); }
    Array<String> text_;
};
struct ManualData : TestRecord<ManualData> {
    static TypeInfo Describe() { return Named(u"ManualData").Field<&ManualData::text_>(u"text_"); }
    Array<String> text_;
};
struct Pages : TestRecord<Pages> {
    static TypeInfo Describe() {
        return Named(u"EventMsgData").Field<&Pages::type_>(u"type_").Field<&Pages::text_>(u"text_");
    }
    Array<int32_t> type_;
    Array<String> text_;
};

TEST_F(TableTest, TalksManualsAndEventsGatherTheirTexts) {
    // A cell of a talk is one text with its commas, and a comma at its very start is dropped. In a
    // manual the commas split too, and the cells are strung together.
    EXPECT_EQ(Show(LoadRow<TalkData>(u"Hello,world\tBye%21").text_), "[Hello,world|Bye!]");
    EXPECT_EQ(Show(LoadRow<TalkData>(u",a").text_), "[a]");
    EXPECT_EQ(Show(LoadRow<ManualData>(u"a,b\tc").text_), "[a|b|c]");
    // There are as many texts as types. With two types a,b,c is cut once, into "a" and "b,c", and
    // the next cell is left alone.
    EXPECT_EQ(Show(LoadRow<Pages>(u"1,2\ta,b,c\tmore").text_), "[a|b,c]");
    // The cut leaves ",c", which loses the comma at its start. Without types there are no texts,
    // whatever the cell holds.
    EXPECT_EQ(Show(LoadRow<Pages>(u"1,2\ta,,c").text_), "[a|c]");
    EXPECT_EQ(Show(LoadRow<Pages>(u"\ta").text_), "[]");
}

TEST_F(TableTest, RecordsStandAtTheirIds) {
    // The mark at the start of the text, the extra line ends and the column @note must not disturb
    // the reading. The id 2 comes twice, and two rows are called Shop.
    Kiosk::Class().LoadAll(
        u"\uFEFF@id\t@sort\t@name\t@flag\t@note\tprice\r\n"
        u"5\t1\tShop\t6\tskipped\t100\r\r\n2\t0\tOld\t0\t\n0\t0\tShop\t0\t\n2\t0\tN%65w\t0\t\n");
    // The highest id is 5, so there are six places. Those without a row hold null.
    EXPECT_EQ(Kiosk::data().Length(), 6);
    EXPECT_EQ(BaseData::GetDataList(Kiosk::Type())[3], nullptr);
    EXPECT_EQ(Kiosk::Get(5).price_, 100);
    // The flag 6 is binary 110 and shares one bit with 3, which is 011. That is enough for Check,
    // while CheckAll wants both bits.
    EXPECT_TRUE(Kiosk::Get(5).Check(3) && !Kiosk::Get(5).CheckAll(3));
    // The later row with the same id wins.
    EXPECT_EQ(Kiosk::Get(2).name_, u"New");
    EXPECT_THROW(Kiosk::Get(1), DataException);
    EXPECT_EQ(Kiosk::Find(-1), nullptr);
    // Id 5 comes first in the text, but the search gives the lower id.
    EXPECT_EQ(Kiosk::SearchID(u"Shop"), 0);
    // The second argument is the answer for an empty name only. A name that isn't found is an
    // error, and capitals count.
    EXPECT_EQ(Kiosk::GetId(u"", 7), 7);
    EXPECT_EQ(ErrorOf([] { Kiosk::GetId(u"shop", 7); }),
              "Kiosk に\"shop\"と一致するデータが見つかりません。");
}

struct ByName : TestRecord<ByName, DataLoad::FieldName> {
    static TypeInfo Describe() { return Named(u"ByName").Field<&ByName::a_>(u"a_").Field<&ByName::b>(u"b"); }
    int32_t a_ = 0, b = 0;
};
// No column is assigned to a field here. OnLoad has to set id_ itself, as the place in the list
// depends on it.
struct ByItself : TestRecord<ByItself, DataLoad::None> {
    static TypeInfo Describe() { return Named(u"ByItself"); }
    void OnLoad(DataPointer& row) override { id_ = (++row).ReadInt(); }
};

TEST_F(TableTest, ColumnsByNameAndRowsThatReadThemselves) {
    // The column a finds the field a_ and b finds b, whatever their order. The column c has no
    // field, which is logged but doesn't stop the load.
    ByName::Class().LoadAll(u"@id\tb\tc\ta\n1\t2\tx\t3\n");
    EXPECT_EQ(ByName::Get(1).a_ * 10 + ByName::Get(1).b, 32);
    EXPECT_THAT(log_, HasSubstr("ByName に変数 \"c_\" が定義されていません"));
    EXPECT_THROW(ByName::Class().LoadAll(u"@id\tb\ta\n1\t2\n"), IndexOutOfRangeException);
    // The row steps over x and reads 4 as its id, so the list has the places 0 to 4.
    EXPECT_EQ(ByItself::Class().LoadAll(u"x\t4").Length(), 5);
}

TEST_F(TableTest, DamagedTablesAreRefused) {
    const String good = kHeader + u"0\t0\ta\t0\t1\n";
    // All but the first begin with a good row, which must not survive the failure either. The row
    // numbers count from 0, so the one with the id -1 is number 2. The largest int is refused as
    // an id, since the list would need one place more.
    const std::pair<String, std::string> cases[] = {
        {u"0\t0\ta\t0\t1\n", "Kiosk:定義データのヘッダにフィールド情報が存在しません"},
        {good + u"1\t0\tb\t0\n-1\t0\tc\t0\n", "Kiosk の 2番目のデータIDが -1 です。c"},
        {good + u"\n1\t0\tb\t0\n", "no number"},
        {good + kHeader, "no number: @id"},
        {good + u"1\t0\tb\t0\t2147483648\n", "too large"},
        {good + u"1\t0\n", "2"},
        {good + u"-2\t0\tb\t0\n", "-2"},
        {good + u"2147483647\t0\tb\t0\n", "2147483647"},
    };
    for (const auto& [text, expected] : cases) {
        EXPECT_THAT(ErrorOf([&] { Kiosk::Class().LoadAll(text); }), HasSubstr(expected));
        EXPECT_EQ(Kiosk::data().Length(), 0);
    }
    // The price is empty and can't be read. The log then lists the whole row with its fields and
    // marks the cell where reading stopped, with the unread 7 after it.
    EXPECT_THROW(LoadRow<Kiosk>(u"\t7"), FormatException);
    EXPECT_THAT(log_, HasSubstr("Kiosk Read\n[0] 0 = id_\n[1] 0 = sort_\n[2] name = name_\n[3] 0 = flag_\n"
                                "[4]  <-- now! ( Int32 Kiosk.price_ )\n[5] 7 = sold_\n"));
    // The pack has no entry at all, and the message has to name the table that was looked for.
    EXPECT_THAT(ErrorOf([] { DataManager::LoadAllData(teskel::util::JarWriter().ToByteArray()); }),
                HasSubstr("Kiosk.txt"));
}

TEST_F(TableTest, ANewGamePutsBackWhatStartedAlike) {
    teskel::util::JarWriter pack;
    // Two rows are needed, because a new game tells by comparing records which fields it may put
    // back.
    pack.Add(u"Kiosk.txt", kHeader.ToUtf8() + "0\t0\ta\t0\t5\n2\t0\tb\t0\t5\n");
    DataManager::LoadAllData(pack.ToByteArray());
    Kiosk& kiosk = Kiosk::Get(2);
    // rank_ starts as 3 here and as 0 in the other record, so it isn't alike and keeps the 9.
    // sold_ starts as 0 in both and goes back.
    kiosk.price_ = kiosk.sold_ = kiosk.rank_ = 9;
    kiosk.new_ = true;
    kiosk.days_ = Array<int32_t>(1);
    kiosk.rival_ = &kiosk;
    DataManager::NewGame();
    EXPECT_EQ(kiosk.sold_, 0);
    EXPECT_TRUE(!kiosk.new_ && kiosk.days_.IsNull() && !kiosk.rival_);
    EXPECT_EQ(kiosk.price_, 9);  // the table's
    EXPECT_EQ(kiosk.rank_, 9);   // was changed when all tables were there
    EXPECT_EQ(kiosk.first_, Kiosk::Find(0));
}

using MarkTest = teskel::form::FormStackTest;

TEST_F(MarkTest, TheNewMarkStaysWhileItsWindowIsOpen) {
    const Ref<Kiosk> onScreen = New<Kiosk>(), inWindow = New<Kiosk>();
    onScreen->new_ = inWindow->new_ = true;
    manager.Push(Form('A'));
    // With no window above the first form the mark goes at once.
    onScreen->SetRead(true);
    EXPECT_FALSE(onScreen->new_);

    manager.Push(Form('B'));
    // Now it is only noted as read. The mark goes when the form that was on top at that moment is
    // cleared, and clearing the form below changes nothing.
    inWindow->SetRead(true);
    BaseData::ClearAlreadyRead(*Form('A'));
    EXPECT_TRUE(inWindow->new_ && inWindow->read_());
    BaseData::ClearAlreadyRead(*Form('B'));
    EXPECT_FALSE(inWindow->new_ || inWindow->read_());
}

}  // namespace
}  // namespace tarnwick::velto::framework::data
