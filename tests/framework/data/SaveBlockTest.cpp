// The block of a record class in the save, also when the class or its table has changed since.
#include "base/java/io/ByteArrayOutputStream.h"
#include "tests/framework/data/TestRecords.h"

namespace tarnwick::velto::framework::data {
namespace {

using teskel::util::StreamUtil;
using testing::ElementsAreArray;
using testing::HasSubstr;

// Numbers, texts and blocks of bytes, one after the other.
Bytes Block(const std::vector<std::variant<int32_t, String, std::vector<uint8_t>>>& parts) {
    java::io::ByteArrayOutputStream stream;
    for (const auto& part : parts) {
        // The kind of value a part holds picks its writer. A plain number becomes four bytes,
        // while a Raw goes out as a block that brings its own length.
        if (part.index() == 0) StreamUtil::WriteInt(stream, std::get<0>(part));
        if (part.index() == 1) StreamUtil::WriteString(stream, std::get<1>(part));
        if (part.index() == 2) StreamUtil::WriteBlock(stream, std::get<2>(part));
    }
    return stream.ToByteArray();
}

using Raw = std::vector<uint8_t>;
const String kInt = u"System.Int32", kBool = u"System.Boolean", kInts = u"System.Int32[]";

class SaveBlockTest : public DataTest {
protected:
    SaveBlockTest() { kiosks_.LoadAll(kHeader + u"0\t0\ta\t0\t5\n2\t0\tb\t0\t5\n"); }

    RecordClass& kiosks_ = Kiosk::Class();
};

TEST_F(SaveBlockTest, TheLayout) {
    Kiosk& kiosk = Kiosk::Get(2);
    kiosk.new_ = kiosk.open_ = true;
    kiosk.sold_ = 258;
    kiosk.own = 7;
    // First comes the length of the table, 3 for the ids 0 to 2, then two saved fields as type and
    // name, then two records as id and block. The bytes of record 2 are new_ (1), sold_ (0, 0, 1,
    // 2 is 258), open_ (1) and own (7).
    const Bytes expected =
        Block({3, 2, kInt, u"sold_", kBool, u"open_", 2, 0, Raw(7), 2, Raw{1, 0, 0, 1, 2, 1, 7}});
    EXPECT_THAT(DataManager::SerializeAll(Kiosk::Type()).Span(), ElementsAreArray(expected.Span()));

    // own is cleared by hand, so that the 7 in the last comparison can only come from the block.
    kiosk.own = 0;
    DataManager::NewGame();
    // A null block, an empty one, a length of -1 and a bare length all load without an exception
    // and change nothing.
    for (const Bytes& nothing : {Bytes(), Bytes(0), Block({-1}), Block({3})})
        kiosks_.DeserializeAll(nothing);
    EXPECT_EQ(kiosk.sold_, 0);
    // Kiosk's format has the number 1, so its block stands at index 1 of the array.
    DataManager::DeserializeAll(Array<Bytes>::Of({Bytes(), expected}));
    EXPECT_THAT(kiosks_.SerializeAll().Span(), ElementsAreArray(expected.Span()));

    // An empty table is saved as the length 0, a null one as -1, which is four bytes of 255.
    kiosks_.LoadAll(u"");
    EXPECT_THAT(kiosks_.SerializeAll().Span(), ElementsAreArray(Raw(4)));
    kiosks_.SetData(nullptr);
    EXPECT_THAT(kiosks_.SerializeAll().Span(), ElementsAreArray(Raw(4, 255)));
}

TEST_F(SaveBlockTest, OtherFieldsAndOtherRecords) {
    // open_ is not among the fields of the block below, so it has to keep its value in both
    // records. days_ is there as null and has to replace the array.
    Kiosk::Get(0).open_ = Kiosk::Get(2).open_ = true;
    Kiosk::Get(0).days_ = Array<int32_t>(1);
    // An array starts with a byte that says whether it exists, then its length and elements. gone_
    // is unknown to Kiosk, yet its nine bytes must be read past to reach days_ and sold_. The last
    // 7 is own.
    const Raw record = {0, /* gone_ */ 1, 0, 0, 0, 1, 0, 0, 0, 9, /* days_ */ 0, /* sold_ */ 0, 0, 0, 4, 7};
    kiosks_.DeserializeAll(
        Block({5, 3, kInts, u"gone_", kInts, u"days_", kInt, u"sold_", 3, 0, record, 4, record, 5, Raw{}}));
    EXPECT_EQ(Kiosk::Get(0).sold_, 4);
    EXPECT_TRUE(Kiosk::Get(0).open_ && Kiosk::Get(0).days_.IsNull() && Kiosk::Get(2).open_);

    // The content no longer has the other record. The game doesn't use it, but it comes back when the content
    // has its row again.
    EXPECT_EQ(Kiosk::Find(4), nullptr);
    EXPECT_TRUE(kiosks_.HasLost(4));
    EXPECT_FALSE(kiosks_.HasLost(3));
    EXPECT_EQ(kiosks_.StandInFor(4), Kiosk::Find(2));
    // The lost record has to be part of this block, since the last lines of the test bring it back
    // from here.
    const Bytes kept = kiosks_.SerializeAll();
    DataManager::NewGame();
    EXPECT_EQ(Kiosk::data().Length(), 3);  // it belonged to that save
    EXPECT_FALSE(kiosks_.HasLost(4));
    kiosks_.LoadAll(kHeader + u"4\t0\tc\t0\t5\n");
    kiosks_.DeserializeAll(kept);
    EXPECT_EQ(Kiosk::Get(4).sold_, 4);
    EXPECT_EQ(Kiosk::Get(4).own, 7);
}

TEST_F(SaveBlockTest, DamageFailsTheLoad) {
    const Bytes good = kiosks_.SerializeAll();
    // In order: two bad table lengths, two bad field counts, a record count without the records, a
    // negative id, a negative block length, an unknown type, a type that differs from the field's,
    // and an array that claims 2147483647 elements.
    std::vector<Bytes> damaged = {
        Block({65'537}),
        Block({-2}),
        Block({3, INT32_MAX}),
        Block({3, -1, 0}),
        Block({3, 0, INT32_MAX, 0, Raw(2)}),
        Block({3, 0, 1, -1, Raw(2)}),
        Block({3, 0, 1, 0, -1}),
        Block({3, 1, u"System.Nothing", u"sold_", 0}),
        Block({3, 1, kBool, u"sold_", 1, 0, Raw(9)}),
        Block({3, 1, kInts, u"days_", 1, 0, Raw{0, 1, 127, 255, 255, 255, 0}}),
    };
    // The cuts start at 5 bytes because the first four alone, a bare length, count as a block with
    // nothing in it.
    for (int32_t length = 5; length < good.Length(); length++)
        damaged.push_back(Bytes::Of(good.Span(0, length)));
    for (const Bytes& block : damaged) {
        log_.clear();
        EXPECT_THROW(kiosks_.DeserializeAll(block), Exception) << testing::PrintToString(block.Span());
        EXPECT_THAT(log_, HasSubstr("DeserializeAll Error : test.Kiosk"));
    }
}

// It shares the save number 1 with Kiosk, and it wants to save a field that Describe() doesn't
// name. Each of the two mistakes has its own check below.
struct Stall : TestRecord<Stall, DataLoad::FieldOrder, 1> {
    static TypeInfo Describe() { return Named(u"Stall"); }
    static std::vector<SerializeField> Saved() { return {SerializeField(u"sold_")}; }
};

TEST_F(SaveBlockTest, FormatsThatCannotWork) {
    EXPECT_EQ(ErrorOf([&] {
                  DataManager::Init({&kiosks_, &Stall::Class()});
              }),
              "Kiosk と Stall に同じ保存先が設定されています。");
    // Loading the table works, as the missing field is only looked for when the class is saved.
    Stall::Class().LoadAll(kHeader + u"0\t0\ta\t0\n");
    EXPECT_EQ(ErrorOf([] { Stall::Class().SerializeAll(); }),
              "SerializeAll: Stall に \"sold_\" が定義されていません。");
}

}  // namespace
}  // namespace tarnwick::velto::framework::data
