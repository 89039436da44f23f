// Two-digit decimals: content relies on how each kind of operand is brought to hundredths.
#include "base/teskel/type/FixedFloat.h"

#include <gtest/gtest.h>

#include <cmath>

#include "base/TypeInfo.h"
#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"

namespace tarnwick::velto::teskel::type {
namespace {

FixedFloat F(const char* text) {
    return FixedFloat::Parse(String::FromUtf8(text));
}

TEST(FixedFloatTest, Construction) {
    // The second argument counts hundredths, so 5 means .05. Whole units in it are dropped instead
    // of carried: 150 leaves 50. A negative sign on either part makes the whole value negative.
    EXPECT_EQ(FixedFloat(1, 5), F("1.05"));
    EXPECT_EQ(FixedFloat(1, 150), F("1.50"));
    EXPECT_EQ(FixedFloat(0, -50), F("-0.50"));
    EXPECT_EQ(FixedFloat(-1, 50), F("-1.50"));
    EXPECT_EQ(FixedFloat(-1, -50), F("-1.50"));

    // 1.05f is stored slightly below 1.05, so plain construction cuts it to 104 hundredths. Of
    // rounds to the nearest hundredth instead, which also lifts 1.999 to 2.00.
    const struct {
        float from;
        const char* cut;
        const char* corrected;
    } floats[] = {{1.05f, "1.04", "1.05"},   {0.53f, "0.52", "0.53"},   {1.999f, "1.99", "2.00"},
                  {0.9999f, "0.99", "1.00"}, {-1.0f, "-1.00", "-1.00"}, {-1.15f, "-1.15", "-1.15"}};
    for (const auto& f : floats) {
        EXPECT_EQ(FixedFloat(f.from).ToString().ToUtf8(), f.cut) << f.from;
        EXPECT_EQ(FixedFloat::Of(f.from).ToString().ToUtf8(), f.corrected) << f.from;
    }
}

TEST(FixedFloatTest, Parts) {
    FixedFloat value = F("-0.50");
    // With an integer part of 0 the sign would be lost, so the decimal part carries it.
    EXPECT_EQ(value.Integer(), 0);
    EXPECT_EQ(value.Decimal(), -50);

    const auto withInteger = [](const char* text, int32_t v) {
        FixedFloat changed = F(text);
        changed.SetInteger(v);
        return changed;
    };
    // SetInteger keeps the size of the hundredths and takes the sign from the new integer. Zero
    // counts as positive, so -1.50 becomes 0.50.
    EXPECT_EQ(withInteger("-1.50", 2), F("2.50"));
    EXPECT_EQ(withInteger("-1.50", 0), F("0.50"));
    EXPECT_EQ(withInteger("1.25", -3), F("-3.25"));

    const auto withDecimal = [](const char* text, int32_t d) {
        FixedFloat changed = F(text);
        changed.SetDecimal(d);
        return changed;
    };
    // SetDecimal also takes the sign from its argument and keeps the size of the integer part.
    // Unlike the constructor it carries: 1.00 with 150 hundredths is 1 + 1.50 = 2.50.
    EXPECT_EQ(withDecimal("1.00", 150), F("2.50"));
    EXPECT_EQ(withDecimal("-1.20", 5), F("1.05"));
    EXPECT_EQ(withDecimal("1.20", -5), F("-1.05"));
}

TEST(FixedFloatTest, ArithmeticByOperand) {
    // With an integer on the left, sums cut the decimal first: 7 - 1 = 6, where 7 - 1.99 = 5.01
    // would be cut to 5. Quotients and products use the full value and cut afterwards: 10 / 2.50 =
    // 4, and 3 * 1.50 = 4.5 gives 4.
    EXPECT_EQ(7 + F("1.99"), 8);
    EXPECT_EQ(int64_t{7} - F("1.99"), 6);
    EXPECT_EQ(10 / F("2.50"), 4);
    EXPECT_EQ(5 / FixedFloat(0), 0);
    EXPECT_EQ(3 * F("1.50"), 4);
    // A float on the left makes the whole calculation a float one, with no cut to hundredths.
    EXPECT_EQ(1.0f + F("1.50"), 2.5f);
    EXPECT_EQ(1.0f / F("0.50"), 2.0f);

    EXPECT_EQ(F("1.50") * 3, F("4.50"));
    // Results are cut toward zero, so -1.00 / 3 is -0.33 and not -0.34. Dividing by an integer or
    // decimal zero gives 0 instead of an error.
    EXPECT_EQ(F("1.00") / 3, F("0.33"));
    EXPECT_EQ(F("-1.00") / int64_t{3}, F("-0.33"));
    EXPECT_EQ(F("2.00") / 0, F("0.00"));
    EXPECT_EQ(F("2.00") / F("0.00"), F("0.00"));
    // The product of two counts is divided by 100 again: 150 * 150 / 100 = 225. In the next line
    // -25 / 100 is cut to 0.
    EXPECT_EQ(F("1.50") * F("1.50"), F("2.25"));
    EXPECT_EQ(F("-0.05") * F("0.05"), F("0.00"));

    EXPECT_EQ(F("1.00") + -1.0f, F("0.00"));
    // Float operands are corrected as by Of. A plain cut would turn 1.05f into 1.04 in the line
    // below.
    EXPECT_EQ(F("1.00") - 1.15f, F("-0.15"));
    EXPECT_EQ(F("0.00") + 1.05f, F("1.05"));
    EXPECT_EQ(F("1.00") * 0.29f, F("0.29"));
    // A float zero is not caught like the other zeros: the result is the smallest 64-bit count.
    EXPECT_EQ(F("1.00") / 0.0f, FixedFloat::Count(INT64_MIN));

    FixedFloat gauge = 100;
    gauge -= 1.5f;
    // The increment adds a whole unit, not a hundredth: 100 - 1.5 = 98.50, then 99.50.
    EXPECT_EQ(++gauge, F("99.50"));
}

TEST(FixedFloatTest, Order) {
    // Comparisons don't correct the float as arithmetic does, so 1.05f stays just below the
    // decimal 1.05.
    EXPECT_FALSE(F("1.05") == 1.05f);
    EXPECT_GT(F("1.05"), 1.05f);
    EXPECT_LT(F("99.99"), 100);
    // Like a float, a decimal has no order against NaN, so both comparisons are false.
    EXPECT_FALSE(F("1.00") < std::nanf("") || F("1.00") >= std::nanf(""));

    // Equals accepts a boxed number of another type but no text. CompareTo treats an empty value
    // as equal and otherwise returns just the sign.
    EXPECT_TRUE(F("2.00").Equals(Value(2)));
    EXPECT_FALSE(F("2.00").Equals(Value(u"2")));
    EXPECT_EQ(F("2.00").CompareTo(Value()), 0);
    EXPECT_EQ(F("2.00").CompareTo(Value(2.5f)), -1);
    EXPECT_EQ(F("2.00").CompareTo(Value::Box(F("1.00"))), 1);
    EXPECT_EQ(F("-0.01").GetHashCode(), 0);
}

TEST(FixedFloatTest, Texts) {
    // The range runs through zero, so it includes values such as -0.50 whose sign stands before a
    // zero integer part.
    for (int32_t hundredths = -250; hundredths <= 250; hundredths++) {
        const FixedFloat value = FixedFloat::Count(hundredths);
        EXPECT_EQ(FixedFloat::Parse(value.ToString()), value);
    }
    EXPECT_EQ(F("0.09").ToString(), u"0.09");
    // The digits after the point are read as a count of hundredths, so "5" means 05 and not 50.
    EXPECT_EQ(F("-1.5").ToString(), u"-1.05");
    EXPECT_EQ(F("2"), 2);
    EXPECT_EQ(F("-1"), -1);
    // Whatever follows a second point is ignored.
    EXPECT_EQ(F("1.20.5"), F("1.20"));

    // Starting from 1 shows that a failed TryParse resets the result to 0 instead of leaving it
    // alone.
    FixedFloat result = 1;
    for (const char16_t* bad : {u"", u"1.", u".50", u"x.50", u"12345678901"}) {
        EXPECT_FALSE(FixedFloat::TryParse(String(std::u16string(bad)), result));
        EXPECT_EQ(result, 0);
    }
    EXPECT_THROW(FixedFloat::Parse(u"1."), FormatException);
    // The integer part has to fit 32 bits. Parse tells this case from a malformed text by its
    // exception, while TryParse returns false for both.
    EXPECT_THROW(FixedFloat::Parse(u"12345678901"), OverflowException);
    EXPECT_THROW(FixedFloat::Parse(nullptr), NullReferenceException);
}

TEST(FixedFloatTest, RecordsHoldTheCount) {
    java::io::ByteArrayOutputStream out;
    F("-1.05").Serialize(out);
    // A record is the 64-bit count with its highest byte first. The count is -105, whose lowest
    // byte is 256 - 105 = 151 = 0x97.
    ASSERT_EQ(out.ToByteArray().Length(), 8);
    EXPECT_EQ(out.ToByteArray()[7], 0x97);
    java::io::ByteArrayInputStream in(out.ToByteArray());
    FixedFloat value;
    value.Deserialize(in);
    EXPECT_EQ(value, F("-1.05"));
}

}  // namespace
}  // namespace tarnwick::velto::teskel::type
