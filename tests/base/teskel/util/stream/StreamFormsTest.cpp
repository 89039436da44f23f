// What StreamUtil builds on numbers and texts: value types, objects, arrays, names, references, versions.
#include <gmock/gmock.h>

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/secure/XString.h"
#include "base/teskel/type/Cylinder.h"
#include "base/teskel/type/FixedFloat.h"
#include "base/teskel/type/PointF.h"
#include "base/teskel/type/RectF.h"
#include "base/teskel/type/SizeF.h"
#include "base/teskel/ui/app/CommonControl.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/util/masked/SecureNumber.h"
#include "base/teskel/util/masked/SecureString.h"
#include "base/teskel/util/reflection/BaseTypes.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::teskel::util {
namespace {

using namespace type;
using java::io::ByteArrayInputStream;
using java::io::ByteArrayOutputStream;
using java::io::EOFException;

// What `write` writes, in hexadecimal digits.
template <class Write>
std::string Hex(Write write) {
    ByteArrayOutputStream out;
    write(out);
    std::string text;
    for (const uint8_t byte : out.View()) {
        // The high half comes first, so the digits read in stream order.
        text += "0123456789ABCDEF"[byte >> 4];
        text += "0123456789ABCDEF"[byte & 15];
    }
    return text;
}

// Takes two digits per byte without separators; an odd last digit would be dropped.
ByteArrayInputStream FromHex(std::string_view digits) {
    Bytes bytes(static_cast<int32_t>(digits.size() / 2));
    for (int32_t i = 0; i < bytes.Length(); i++)
        bytes[i] = static_cast<uint8_t>(std::stoi(std::string(digits.substr(size_t(i) * 2, 2)), nullptr, 16));
    return ByteArrayInputStream(bytes);
}

TEST(StreamFormsTest, EmptyValues) {
    // Point::Null is stored as three ordinary coordinates of 123456789, which is 075BCD15, with no
    // separate mark for null.
    EXPECT_EQ(Hex([](auto& os) { StreamUtil::WritePoint(os, Point::Null); }), "075BCD15075BCD15075BCD15");
    // The float forms use the same number, rounded to the nearest float, 123456792, which is
    // 4CEB79A3.
    EXPECT_EQ(Hex([](auto& os) { StreamUtil::WriteSizeF(os, SizeF::Null); }), "4CEB79A34CEB79A3");
    EXPECT_EQ(Hex([](auto& os) { StreamUtil::WriteRect(os, Rect(1, 2, 3, -4)); }),
              "000000010000000200000003FFFFFFFC");

    // Twelve bytes for each of the two points, then sixteen for the rectangle. The second point
    // has the null value in two coordinates and 0 in the third, so it must come back as an
    // ordinary point.
    auto in = FromHex(
        "075BCD15075BCD15075BCD15"
        "075BCD15075BCD1500000000"
        "4CEB79A34CEB79A34CEB79A34CEB79A3");
    EXPECT_EQ(StreamUtil::ReadPoint(in), Point::Null);
    EXPECT_EQ(StreamUtil::ReadPoint(in), Point(123456789, 123456789, 0));
    EXPECT_EQ(StreamUtil::ReadRectF(in), RectF::Null);
    EXPECT_EQ(Hex([](auto& os) { StreamUtil::WriteCylinder(os, Cylinder(Circle(Point(1, 2, 3), 4), 5)); }),
              "0000000100000002000000030000000400000005");
}

// A minimal serializable class whose stored form is one short, which makes its two bytes easy to
// find in the expected digits.
class Crane : public Object, public ISerializable {
public:
    const TypeInfo* GetType() const override { return &Type(); }
    static const TypeInfo& Type() {
        // The static local gives the type one address for the whole run; the control in
        // ReferencesThroughTheCommonControl compares types by that address.
        static const TypeInfo type = TypeInfo::Class<Crane>(u"test.Crane");
        return type;
    }
    void Serialize(java::io::OutputStream& os) const override { StreamUtil::WriteShort(os, Height); }
    void Deserialize(java::io::InputStream& stream) override { Height = StreamUtil::ReadShort(stream); }

    int16_t Height = 0;
};

TEST(StreamFormsTest, Objects) {
    const auto crane = New<Crane>();
    crane->Height = 5;
    // WriteObject puts 01 before an object and 00 in place of a null, so the short 5 becomes 01
    // 0005.
    EXPECT_EQ(Hex([&](auto& os) { StreamUtil::WriteObject(os, crane); }), "010005");
    EXPECT_EQ(Hex([](auto& os) { StreamUtil::WriteObject(os, nullptr); }), "00");
    // Texts have no such leading byte: a null holder is written as length -1, like a null string.
    EXPECT_EQ(Hex([](auto& os) { StreamUtil::WriteString(os, Ref<SecureString>()); }), "FFFFFFFF");
    EXPECT_EQ(Hex([](auto& os) { StreamUtil::WriteString(os, secure::XString(u"x")); }), "0000000178");
    EXPECT_EQ(Hex([](auto& os) { StreamUtil::WriteObject(os, Size(1, 2)); }), "010000000100000002");

    // Splits into 00, 01 0007, 01 0008, 00 and 00, one group for each of the first five reads.
    auto in = FromHex("000100070100080000");
    EXPECT_EQ(StreamUtil::ReadObject<Crane>(in), nullptr);
    EXPECT_EQ(StreamUtil::ReadObject<Crane>(in)->Height, 7);
    // Given an existing object, ReadObject fills that object and returns it, so references to it
    // elsewhere see the new height.
    EXPECT_EQ(StreamUtil::ReadObject(in, crane), crane);
    EXPECT_EQ(crane->Height, 8);
    // A stored null wins over the object passed in.
    EXPECT_EQ(StreamUtil::ReadObject(in, crane), nullptr);
    // A value type can't be null, so the 00 gives a zero rectangle.
    EXPECT_EQ(StreamUtil::ReadObject<Rect>(in), Rect(0, 0, 0, 0));
    EXPECT_EQ(StreamUtil::ReadObject(in, crane), crane);  // nothing left: as it was
    // With no object to fall back on, the end of the stream is an error.
    EXPECT_THROW(StreamUtil::ReadObject<Crane>(in), EOFException);
}

TEST(StreamFormsTest, Arrays) {
    const auto two = Array<int32_t>::Of({1, 2});
    const auto rows = Array<Array<int32_t>>::Of({Array<int32_t>::Of({7}), nullptr});
    EXPECT_EQ(Hex([&](auto& os) { StreamUtil::WriteArray(os, two); }), "000000020000000100000002");
    // The third argument is the width of the count in bytes: 02 for a width of 1, and sixteen
    // digits for a width of 8 below. The elements keep their four bytes.
    EXPECT_EQ(Hex([&](auto& os) { StreamUtil::WriteArray(os, two, 1); }), "020000000100000002");
    EXPECT_EQ(Hex([&](auto& os) { StreamUtil::WriteArray(os, two, 8); }), "00000000000000020000000100000002");
    EXPECT_EQ(Hex([&](auto& os) { StreamUtil::WriteArray(os, Array<int32_t>()); }), "FFFFFFFF");
    // Rows are written as arrays of their own, so they may differ in length and a null row is a
    // count of -1.
    EXPECT_EQ(Hex([&](auto& os) { StreamUtil::WriteArray(os, rows); }), "000000020000000100000007FFFFFFFF");
    // The leading byte works the other way round from WriteObject: 01 stands for null, and 00 is
    // followed by the row count and the rows.
    EXPECT_EQ(Hex([&](auto& os) { StreamUtil::WriteDoubleIntArray(os, nullptr); }), "01");
    EXPECT_EQ(Hex([&](auto& os) { StreamUtil::WriteDoubleIntArray(os, Array<Array<int32_t>>::Of({two})); }),
              "0000000001000000020000000100000002");

    ByteArrayOutputStream out;
    // 126 is the largest count accepted for a width of one byte. It leaves 127 bytes in the
    // stream: the count and 126 elements.
    StreamUtil::WriteArray(out, Bytes(126), 1);
    try {
        StreamUtil::WriteArray(out, Bytes(127), 1);
        ADD_FAILURE() << "127 elements fit into one byte";
    } catch (const ArgumentException& e) {
        EXPECT_EQ(e.Message(), u"StreamUtil.WriteArray : out of range 127 >= 127");
    }
    // The refused array has left nothing behind, not even its count.
    EXPECT_EQ(out.Size(), 127);

    // The first row of digits holds two int arrays, the second a one-byte count with two bools,
    // the third three cranes of which the middle one is null.
    auto in = FromHex(
        "000000020000000100000007FFFFFFFF"
        "020001"
        "0000000301000500010009");
    const auto read = StreamUtil::ReadArray<Array<Array<int32_t>>>(in);
    EXPECT_EQ(read[0][0], 7);
    EXPECT_EQ(read[1], nullptr);
    EXPECT_THAT(StreamUtil::ReadArray<Array<bool>>(in, 1).Span(), testing::ElementsAre(false, true));
    const auto cranes = StreamUtil::ReadArray<Array<Ref<Crane>>>(in);
    EXPECT_EQ(cranes[0]->Height, 5);
    EXPECT_EQ(cranes[1], nullptr);
    EXPECT_EQ(cranes[2]->Height, 9);
    // At the end of the stream a missing array reads as null, where ReadObject without an existing
    // object throws.
    EXPECT_EQ(StreamUtil::ReadArray<Array<bool>>(in), nullptr);
}

TEST(StreamFormsTest, ArraysOverExistingOnes) {
    const auto five = Array<int16_t>::Of({1, 2, 3, 4, 5});
    // The second row has a count of 7 and 15 bytes after it: 14 for seven shorts and one spare.
    auto in = FromHex(
        "00000003000B000C000D"
        "00000007001500160017001800190020002100"
        "FFFFFFFF");
    EXPECT_EQ(StreamUtil::ReadArray(in, five), five);
    // A shorter stored array replaces the leading elements and keeps the 4 and the 5.
    EXPECT_THAT(five.Span(), testing::ElementsAre(11, 12, 13, 4, 5));
    StreamUtil::ReadArray(in, five);
    EXPECT_THAT(five.Span(), testing::ElementsAre(21, 22, 23, 24, 25));
    // Steps over the spare byte. The next count is found here only if the two surplus shorts were
    // read and dropped, not left in the stream.
    in.Skip(1);
    // A stored null is returned as null even though an array was passed in.
    EXPECT_EQ(StreamUtil::ReadArray(in, five), nullptr);
    EXPECT_EQ(StreamUtil::ReadArray(in, five), five);  // nothing left: as it was
}

// The values leave a gap, so a number can't be mistaken for a position in the table.
enum class Side { Land = 1, Air = 4 };
// The unnamed parameter only selects the overload that belongs to Side.
const EnumTable& EnumOf(Side) {
    static const EnumTable table{u"test.Side", {{u"Land", 1}, {u"Air", 4}}};
    return table;
}

// One field of every kind that content records have.
struct Fields : Object {
    Array<int32_t> counts = Array<int32_t>::Of({3});
    bool open = true;
    uint8_t level = 255;
    int64_t money = -2;
    float speed = 1.0f;
    String name = u"ab";
    // Stored as hundredths in eight bytes: 1 * 100 + 50 = 150, which is 96 in hexadecimal.
    FixedFloat price = FixedFloat(1, 50);
    secure::XShort rank = int16_t{9};
    secure::XString code = u"z";
    // As a field an enumeration is stored by its number, 00000004, whereas WriteEnum stores its
    // name.
    Side side = Side::Air;
    Rect area = Rect(1, 2, 3, 4);
    Ref<Crane> crane = New<Crane>();
    // A SecureInt field is written as its bare int, 17 or 00000011, without a leading byte for
    // null.
    Ref<SecureInt> id = New<SecureInt>(17);
    Array<Ref<SecureString>> tokens =
        Array<Ref<SecureString>>::Of({SecureString::ValueOf(String(u"t")), nullptr});

    const TypeInfo* GetType() const override { return &Type(); }
    static const TypeInfo& Type() {
        // The order of these calls is the order of the fields in the stream. Moving one changes
        // the stored form.
        static const TypeInfo type = TypeInfo::Class<Fields>(u"test.Fields")
                                         .Field<&Fields::counts>(u"counts")
                                         .Field<&Fields::open>(u"open")
                                         .Field<&Fields::level>(u"level")
                                         .Field<&Fields::money>(u"money")
                                         .Field<&Fields::speed>(u"speed")
                                         .Field<&Fields::name>(u"name")
                                         .Field<&Fields::price>(u"price")
                                         .Field<&Fields::rank>(u"rank")
                                         .Field<&Fields::code>(u"code")
                                         .Field<&Fields::side>(u"side")
                                         .Field<&Fields::area>(u"area")
                                         .Field<&Fields::crane>(u"crane")
                                         .Field<&Fields::id>(u"id")
                                         .Field<&Fields::tokens>(u"tokens");
        return type;
    }
};

TEST(StreamFormsTest, FieldsByTheirTypes) {
    Fields fields;
    std::string hex;
    for (const FieldInfo& field : Fields::Type().Fields) {
        // WriteField reports whether it supports the type of the field; the blank added after each
        // field only separates the groups for the reader.
        hex += Hex([&](auto& os) { EXPECT_TRUE(StreamUtil::WriteField(os, fields, field)); });
        hex += ' ';
    }
    // Arrays, the rectangle and the crane carry a leading 01 as objects do: counts is 01, then the
    // count 1, then 3. Numbers and texts stand without it.
    EXPECT_EQ(
        hex,
        "010000000100000003 01 FF FFFFFFFFFFFFFFFE 3F800000 000000026162 0000000000000096 0009 000000017A "
        "00000004 0100000001000000020000000300000004 010000 00000011 01000000020000000174FFFFFFFF ");

    std::erase(hex, ' ');
    auto in = FromHex(hex);
    // The fields compared below are first changed from their defaults, so a field that ReadField
    // skipped would show up as a difference.
    Fields read;
    read.counts = nullptr;
    read.money = 0;
    read.name = nullptr;
    read.price = 0;
    read.rank = int16_t{0};
    read.code = nullptr;
    read.side = Side::Land;
    read.area = Rect();
    read.crane = nullptr;
    read.id = nullptr;
    read.tokens = nullptr;
    for (const FieldInfo& field : Fields::Type().Fields)
        StreamUtil::ReadField(in, read, field);
    // Reading must use up exactly what writing produced; a field read with the wrong width would
    // shift those after it.
    EXPECT_EQ(in.Available(), 0);
    EXPECT_EQ(read.counts[0], 3);
    EXPECT_EQ(read.money, -2);
    EXPECT_EQ(read.name, u"ab");
    EXPECT_EQ(read.price, FixedFloat(1, 50));
    EXPECT_EQ(read.rank, 9);
    EXPECT_EQ(read.code, u"z");
    EXPECT_EQ(read.side, Side::Air);
    EXPECT_EQ(read.area, Rect(1, 2, 3, 4));
    EXPECT_TRUE(read.crane);
    EXPECT_EQ(read.id->Get(), 17);
    EXPECT_EQ(read.tokens[0]->Get(), u"t");
    EXPECT_FALSE(read.tokens[1]);
}

TEST(StreamFormsTest, ValuesOfATypeThatIsOnlyKnownByName) {
    // Runs before the lookups by name in Types::Find, on which the cases depend.
    RegisterBaseTypes();
    const struct {
        String type;
        Value value;
        std::string hex;
    } cases[] = {
        {u"System.Int16", int16_t{-2}, "FFFE"},
        {u"System.String", u"ab", "000000026162"},
        {u"System.String", {}, "FFFFFFFF"},
        {u"System.Int32[]", {}, "00"},
        {u"velto.teskel.type.Point", Value::Box(Point(1, 2, 3)), "01000000010000000200000003"},
    };
    for (const auto& c : cases) {
        const TypeInfo* type = Types::Find(c.type);
        ASSERT_TRUE(type) << c.hex;
        EXPECT_EQ(Hex([&](auto& os) { StreamUtil::WriteObject(os, c.value, *type); }), c.hex);
        auto in = FromHex(c.hex);
        EXPECT_TRUE(StreamUtil::ReadObject(in, *type) == c.value) << c.hex;
    }
    // A leading 01, a count of 1 and the element 7.
    auto in = FromHex("010000000100000007");
    EXPECT_EQ(StreamUtil::ReadObject(in, *Types::Find(u"System.Int32[]")).As<Array<int32_t>>()[0], 7);
}

TEST(StreamFormsTest, AClassIsNeverReadAsItsBase) {
    // TowerCrane has no Type of its own, so the name leads to the one inherited from Crane. TypeOf
    // must notice this, or a TowerCrane would be stored and created as a plain Crane.
    struct TowerCrane : Crane {
        const TypeInfo* GetType() const override { return &Type(); }
    };
    EXPECT_THROW(TypeOf<Ref<TowerCrane>>(), InvalidOperationException);
}

TEST(StreamFormsTest, UnsupportedTypes) {
    // Fields describes its type but is not ISerializable. The reference is null, so the refusal
    // comes from the declared type and not from an object.
    const Ref<Fields> none;
    ByteArrayOutputStream out;
    EXPECT_FALSE(StreamUtil::WriteTyped(out, none));
    EXPECT_EQ(out.Size(), 0);
    EXPECT_THROW(StreamUtil::WriteArray(out, Array<Ref<Fields>>(1)), ArgumentException);
    // A count of 1 and a leading 01, so the reader really gets to an element it can't create.
    auto in = FromHex("0000000101");
    try {
        StreamUtil::ReadArray<Array<Ref<Fields>>>(in);
        ADD_FAILURE();
    } catch (const ArgumentException& e) {
        EXPECT_EQ(e.Message(), u"StreamUtil.ReadArray : unsupported by test.Fields");
    }
}

TEST(StreamFormsTest, ADamagedCountMakesNoArrayWhateverItsWidth) {
    for (const int32_t lengthBytes : {0, 3, 4}) {
        // As a four-byte count this is 1,879,048,192 rows with nothing behind it. The count must
        // fail as missing data before an array of that size is made.
        auto in = FromHex("70000000");
        EXPECT_THROW((StreamUtil::ReadArray<Array<Array<int32_t>>>(in, lengthBytes)), java::io::EOFException);
    }
}

TEST(StreamFormsTest, EnumerationsByName) {
    EXPECT_EQ(Hex([](auto& os) { StreamUtil::WriteEnum(os, Side::Air); }), "00000003416972");
    // The name Land, then the text 4, then a null text. Digits are accepted as the number of a
    // value, so 4 gives Air.
    auto in = FromHex(
        "000000044C616E64"
        "0000000134"
        "FFFFFFFF");
    EXPECT_EQ(StreamUtil::ReadEnum<Side>(in), Side::Land);
    EXPECT_EQ(StreamUtil::ReadEnum<Side>(in), Side::Air);
    EXPECT_THROW(StreamUtil::ReadEnum<Side>(in), ArgumentException);
}

TEST(StreamFormsTest, ReferencesThroughTheCommonControl) {
    // Static, because the member functions of a local class can't use the automatic variables
    // around it.
    static const Ref<Crane> known = New<Crane>();
    class Cranes : public ui::CommonControl {
        int32_t ToId(const Ref<Object>& object, const TypeInfo& type) override {
            // Knows one object under the id 12, and only when it is asked for as a Crane; -1
            // stands for no reference.
            return object == known && &type == &Crane::Type() ? 12 : -1;
        }
        Ref<Object> FromId(int32_t id, const TypeInfo&) override { return id == 12 ? known : nullptr; }
    };
    const auto write = [](const Ref<Crane>& crane) {
        return Hex([&](auto& os) { StreamUtil::WriteId(os, crane); });
    };
    // Before Cranes is set, even this object has no id.
    EXPECT_EQ(write(known), "FFFFFFFF");
    ui::IApplication::SetCommonControl(New<Cranes>());
    EXPECT_EQ(write(known), "0000000C");
    EXPECT_EQ(write(nullptr), "FFFFFFFF");
    // The ids 12, -1 and 13. An unknown id reads as null, just like the id for no reference.
    auto in = FromHex("0000000CFFFFFFFF0000000D");
    EXPECT_EQ(StreamUtil::ReadId<Crane>(in), known);
    EXPECT_EQ(StreamUtil::ReadId<Crane>(in), nullptr);
    EXPECT_EQ(StreamUtil::ReadId<Crane>(in), nullptr);
    // Replaces Cranes again, since the control is shared by the whole process and would reach
    // later tests.
    ui::IApplication::SetCommonControl(New<ui::CommonControl>());
}

TEST(StreamFormsTest, VersionMarks) {
    // The mark is the three letters VER followed by the version as an int, seven bytes in all.
    EXPECT_EQ(Hex([](auto& os) { StreamUtil::WriteVersion(os, 5); }), "56455200000005");
    const struct {
        const char* bytes;
        int32_t version;
        int32_t left;
    } cases[] = {
        {"56455200000005", 5, 0}, {"564552000003E8", 1000, 0},
        {"564552000003E9", 0, 7},  // not a version: the reader gets all of it again
        {"564552FFFFFFFF", 0, 7}, {"564552000000", 0, 6},
        {"00000001000000", 0, 7},
    };
    for (const auto& c : cases) {
        auto in = FromHex(c.bytes);
        // Kept in a variable, because the version holds only as long as the returned object lives.
        const auto version = StreamUtil::ReadVersion(in);
        EXPECT_EQ(in.Version(), c.version) << c.bytes;
        EXPECT_EQ(in.Available(), c.left) << c.bytes;
    }

    // Two marks in a row, version 4 and then version 2. When inner goes out of scope, the stream
    // is back at 4.
    auto in = FromHex("5645520000000456455200000002");
    auto outer = StreamUtil::ReadVersion(in);
    {
        const auto inner = StreamUtil::ReadVersion(in);
        EXPECT_EQ(in.Version(), 2);
    }
    EXPECT_EQ(in.Version(), 4);
    // Dispose takes off the topmost version, here the 9, and leaves 4. If the second call took off
    // another, the version would no longer be 4.
    in.PushVersion(9);
    outer.Dispose();
    outer.Dispose();
    EXPECT_EQ(in.Version(), 4) << "disposed twice, a block ends once";
}

TEST(StreamFormsTest, CallbacksAfterTheLoad) {
    std::string ran;
    // The callbacks refer to ran, so none may still be waiting when the test returns.
    const auto add = [&](char name) { StreamUtil::AddFinalDeserialize([&ran, name] { ran += name; }); };
    // Registers b only when it runs itself, after a has been added. Execute has to go on until
    // callbacks added on the way have run too.
    StreamUtil::AddFinalDeserialize([&] { add('b'); });
    add('a');
    // Opens a level of its own: Pop runs n and leaves the two callbacks added before it waiting.
    StreamUtil::PushFinalDeserialize();
    add('n');
    StreamUtil::PopFinalDeserialize();
    EXPECT_EQ(ran, "n");
    StreamUtil::ExecuteFinalDeserialize();
    // A second call adds nothing, since callbacks are removed once they have run.
    StreamUtil::ExecuteFinalDeserialize();
    EXPECT_EQ(ran, "nab");
    add('c');
    StreamUtil::ClearFinalDeserialize();
    // After Clear there is no level left to pop; this must be harmless and must not run c.
    StreamUtil::PopFinalDeserialize();

    // A load that fails takes its callbacks with it and leaves those around it.
    add('d');
    EXPECT_THROW(
        {
            StreamUtil::LoadScope load;
            add('x');
            throw EOFException();
        },
        EOFException);
    StreamUtil::ExecuteFinalDeserialize();
    EXPECT_EQ(ran, "nabd");
}

}  // namespace
}  // namespace tarnwick::velto::teskel::util
