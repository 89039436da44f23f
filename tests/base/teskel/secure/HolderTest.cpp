// The masked holders behave as the plain values they stand for.
#include <gtest/gtest.h>

#include <cmath>
#include <cstring>

#include "base/TypeInfo.h"
#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/java/lang/JSystem.h"
#include "base/teskel/secure/XString.h"
#include "base/teskel/type/Point.h"

namespace tarnwick::velto::teskel::secure {
namespace {

constexpr double kInfinity = std::numeric_limits<double>::infinity();

TEST(HolderTest, NeverSetReadsZero) {
    // No value was set in these slots, and they must still unmask to 0.
    const Array<XInt> slots(2);
    EXPECT_EQ(slots[0], 0);
    EXPECT_EQ(slots[0].ToString(), u"0");
    EXPECT_EQ(XLong(), 0);
    EXPECT_EQ(XDouble(), 0);
}

TEST(HolderTest, EverySetHasItsOwnMask) {
    XInt money = 7;
    XInt before = 0;
    // Copies the raw bytes, mask included, before the same 7 is set again. The bytes must then
    // differ while both holders read 7, which also shows that a holder carries what it needs to
    // unmask itself.
    std::memcpy(static_cast<void*>(&before), &money, sizeof money);
    money = 7;
    EXPECT_NE(std::memcmp(&before, &money, sizeof money), 0);
    EXPECT_EQ(before, money);
}

TEST(HolderTest, CountsAtTheWidthOfItsType) {
    XByte a = 127;
    XShort b = 32767;
    XInt c = INT32_MAX;
    XLong d = INT64_MAX;
    XFloat e = 0.5f;
    // Counting wraps at the holder's own width: 127 becomes -128 without widening to int, and the
    // 32 and 64 bit holders wrap where plain signed numbers would be undefined.
    EXPECT_EQ(++a, -128);
    EXPECT_EQ(++b, -32768);
    EXPECT_EQ(++c, INT32_MIN);
    EXPECT_EQ(++d, INT64_MIN);
    EXPECT_EQ(--e, -0.5f);
    EXPECT_EQ(c -= 1, INT32_MAX);
}

TEST(HolderTest, Conversions) {
    const XShort small = -5;
    const XInt wide = small;
    EXPECT_EQ(wide, -5);
    EXPECT_EQ(XLong(wide), -5);
    EXPECT_EQ(XDouble(wide), -5.0);
    // 200 is -56 as a signed byte; the cast back to unsigned gives 200 again.
    EXPECT_EQ(static_cast<uint8_t>(XByte(static_cast<int8_t>(200))), 200);

    // A short is cut from the int, not from the double: 1e10 stops at INT32_MAX, whose low 16 bits
    // are -1, and infinity gives INT32_MIN, whose low bits are 0. 40000 fits an int but wraps to
    // 40000 - 65536 = -25536 as a short.
    const struct {
        double from;
        int32_t toInt;
        int16_t toShort;
    } cases[] = {{2.9, 2, 2},
                 {-2.9, -2, -2},
                 {std::nan(""), 0, 0},
                 {1e10, INT32_MAX, -1},
                 {kInfinity, INT32_MIN, 0},
                 {40000.0, 40000, -25536}};
    for (const auto& c : cases) {
        EXPECT_EQ(XInt(XDouble(c.from)), c.toInt) << c.from;
        EXPECT_EQ(XShort(XDouble(c.from)), c.toShort) << c.from;
    }
    EXPECT_EQ(XLong(XDouble(kInfinity)), INT64_MIN);
}

TEST(HolderTest, ComparesWithValuesOfOpenType) {
    const XInt five = 5;
    EXPECT_TRUE(five.Equals(Value::Box(XInt(5))));
    EXPECT_TRUE(five.Equals(Value(5)));
    // The type has to match as well as the number: a short or a long 5 is not equal to an int 5,
    // and comparing with the boxed short throws instead of giving an order.
    EXPECT_FALSE(five.Equals(Value::Box(XShort(5))));
    EXPECT_FALSE(five.Equals(Value(int64_t{5})));
    EXPECT_FALSE(five.Equals(Value()));
    EXPECT_EQ(five.CompareTo(Value()), 1);
    EXPECT_EQ(five.CompareTo(Value(7)), -1);
    EXPECT_THROW(five.CompareTo(Value::Box(XShort(5))), ArgumentException);

    const XDouble nan = std::nan("");
    // Unlike with ==, NaN equals itself here, and it sorts below even negative infinity, so that
    // sorting has a fixed order.
    EXPECT_TRUE(nan.Equals(std::nan("")));
    EXPECT_EQ(nan.CompareTo(-kInfinity), -1);
    EXPECT_EQ(XDouble(0).CompareTo(std::nan("")), 1);
}

TEST(HolderTest, BoxesBehaveAsTheirContent) {
    EXPECT_EQ(Value::Box(XInt(5)).ToString(), u"5");
    EXPECT_EQ(Value::Box(type::Point(1, 2)).ToString(), u"( X:1 Y:2 H:0 )");
    const Ref<Object> box = New<Boxed<XInt>>(XInt(5));
    // The two boxes may be masked differently, so the hash has to come from the plain value.
    // Likewise 0 and -0 are equal and must hash alike despite their different bits.
    EXPECT_EQ(box->GetHashCode(), New<Boxed<XInt>>(XInt(5))->GetHashCode());
    EXPECT_EQ(XFloat(0).GetHashCode(), XFloat(-0.0f).GetHashCode());
}

TEST(HolderTest, ArraysOfAnyDepth) {
    EXPECT_TRUE(XInt::ToArray(Array<int32_t>()).IsNull());
    const auto rows = Array<Array<int32_t>>::Of({Array<int32_t>::Of({1, 2}), nullptr});
    const Array<Array<XInt>> masked = XInt::ToArray(rows);
    EXPECT_EQ(masked[0][1], 2);
    // A null row stays null and does not turn into an empty one.
    EXPECT_TRUE(masked[1].IsNull());
    EXPECT_EQ(XInt::ToArray(masked)[0][0], 1);
    EXPECT_EQ(XString::ToArray(Array<String>::Of({u"a", nullptr}))[1], nullptr);

    using java::lang::JSystem;
    const Array<XInt> holders(3);
    JSystem::Arraycopy(Array<int32_t>::Of({1, 2}), 0, holders, 1, 2);
    const Array<int32_t> plain(2);
    // The holders are now 0, 1, 2, and three elements from index 1 run past the end. The two
    // copied before the error stay in place, hence the 2 below.
    EXPECT_THROW(JSystem::Arraycopy(holders, 1, plain, 0, 3), IndexOutOfRangeException);
    EXPECT_EQ(plain[1], 2);
}

TEST(HolderTest, RecordsHoldPlainValues) {
    java::io::ByteArrayOutputStream out;
    XByte(-2).Serialize(out);
    XShort(-3).Serialize(out);
    XInt(-4).Serialize(out);
    XLong(-5).Serialize(out);
    XFloat(1.5f).Serialize(out);
    XString(u"ab").Serialize(out);
    XString().Serialize(out);
    // Numbers are written high byte first, at the width of their type. A text has its length in
    // four bytes before its characters, and a null text is the length -1 with nothing after it.
    const uint8_t expected[] = {0xFE, 0xFF, 0xFD, 0xFF, 0xFF, 0xFF, 0xFC, 0xFF, 0xFF, 0xFF,
                                0xFF, 0xFF, 0xFF, 0xFF, 0xFB, 0x3F, 0xC0, 0,    0,    0,
                                0,    0,    2,    'a',  'b',  0xFF, 0xFF, 0xFF, 0xFF};
    const Bytes bytes = out.ToByteArray();
    ASSERT_EQ(bytes.Length(), sizeof expected);
    EXPECT_EQ(std::memcmp(bytes.begin(), expected, sizeof expected), 0);

    java::io::ByteArrayInputStream in(bytes);
    XByte a;
    XShort b;
    XInt c;
    XLong d;
    XFloat e;
    XString f;
    // Starts with a text so that reading the null has something to replace.
    XString g = u"x";
    // The bytes carry no types or names, so reading has to follow the order of writing.
    a.Deserialize(in);
    b.Deserialize(in);
    c.Deserialize(in);
    d.Deserialize(in);
    e.Deserialize(in);
    f.Deserialize(in);
    g.Deserialize(in);
    EXPECT_EQ(a + b + c + d, -14);
    EXPECT_EQ(e, 1.5f);
    EXPECT_EQ(f, u"ab");
    EXPECT_EQ(g, nullptr);
}

TEST(HolderTest, Texts) {
    const XString null;
    const XString text = u"ab";
    EXPECT_TRUE(String(null).IsNull());
    EXPECT_EQ(null, XString());
    EXPECT_NE(null, XString(u""));
    // In a sum null counts as empty, so even null + null is an empty text and not null.
    EXPECT_EQ(null + u"ab", text);
    EXPECT_EQ(u"ab" + null, text);
    EXPECT_EQ(null + null, u"");
    EXPECT_EQ(text.Clone(), text);
    EXPECT_EQ(text.Clone().GetHashCode(), text.GetHashCode());
    EXPECT_EQ(text->ToUpper(), u"AB");
    EXPECT_THROW(null->Length(), NullReferenceException);

    EXPECT_EQ(text.Length(), 2);
    EXPECT_EQ(text.CharAt(1), u'b');
    EXPECT_THROW(text.CharAt(2), IndexOutOfRangeException);
    EXPECT_TRUE(text.StartsWith(u"b", 1));
    EXPECT_FALSE(text.StartsWith(u"b", 2));
    // An empty prefix matches even past the end, where another one is merely not found; a negative
    // start throws.
    EXPECT_TRUE(text.StartsWith(u"", 99));
    EXPECT_THROW(text.StartsWith(u"a", -1), IndexOutOfRangeException);

    EXPECT_TRUE(text.Equals(Value::Box(XString(u"ab"))));
    EXPECT_TRUE(text.Equals(Value(u"ab")));
    EXPECT_FALSE(text.Equals(Value(5)));
    EXPECT_EQ(text.CompareTo(Value(u"ac")), -1);
    // Equals takes a boxed XString as well as a plain text, but CompareTo takes just the plain
    // one.
    EXPECT_THROW(text.CompareTo(Value::Box(XString(u"ab"))), ArgumentException);

    const auto characters = Array<char16_t>::Of({u'a', u'b', u'c'});
    EXPECT_EQ(XString(characters, 1, 2), u"bc");
    EXPECT_EQ(XString(Array<char16_t>()), u"");
    // Without a range a null array gives an empty text; with one it throws, even for a length of
    // 0.
    EXPECT_THROW(XString(Array<char16_t>(), 0, 0), NullReferenceException);
    EXPECT_EQ(XString(u'x', 3), u"xxx");
    EXPECT_THROW(XString(u'x', -1), ArgumentOutOfRangeException);
    EXPECT_EQ(XString::ValueOf(Value()), u"null");
    EXPECT_EQ(XString::ValueOf(Value(-5)), u"-5");
    // An int is written as its digits, a character as itself.
    EXPECT_EQ(XString::ValueOf(65), u"65");
    EXPECT_EQ(XString::ValueOf(u'A'), u"A");
    EXPECT_TRUE(text.EqualsIgnoreCase(u"AB"));
    // Two bytes for each character, and no byte order mark.
    EXPECT_EQ(text.GetBytes(u"UTF-16").Length(), 4);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::secure
