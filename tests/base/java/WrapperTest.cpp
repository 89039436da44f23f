// Numbers from texts and back, and numbers as objects.
#include <gtest/gtest.h>

#include "base/java/lang/JByte.h"
#include "base/java/lang/JCharacter.h"
#include "base/java/lang/JDouble.h"
#include "base/java/lang/JFloat.h"
#include "base/java/lang/JInteger.h"
#include "base/java/lang/JLong.h"
#include "base/java/lang/JShort.h"
#include "base/java/net/URLDecoder.h"
#include "base/java/net/URLEncoder.h"

namespace tarnwick::java::lang {
namespace {

TEST(ParseTest, Integers) {
    // Decimal texts may have spaces around them and one sign.
    EXPECT_EQ(JInteger::ParseInt(u" -42 "), -42);
    EXPECT_EQ(JInteger::ParseInt(u"+7"), 7);
    // Base 8 is not applied: the digits are read as decimal, or the result would be 15.
    EXPECT_EQ(JInteger::ParseInt(u"17", 8), 17);
    // In base 16 the digits are the bits of the number, so a full set of ones is -1. Leading zeros
    // do not count towards the width.
    EXPECT_EQ(JInteger::ParseInt(u"FFFFFFFF", 16), -1);
    EXPECT_EQ(JByte::ParseByte(u"00ff", 16), -1);
    EXPECT_EQ(JLong::ParseLong(u"-9223372036854775808"), INT64_MIN);
    EXPECT_EQ(JLong::ParseLong(u"8000000000000000", 16), INT64_MIN);

    for (const String& text : {String(u""), String(u" "), String(u"+-1"), String(u"1 2"), String(u"12a"),
                               String(u"1.0"), String(u"-"), String(u"１")})
        EXPECT_THROW(JInteger::ParseInt(text), FormatException) << text.ToUtf8();
    // Base 16 takes neither sign, space nor prefix.
    for (const String& text : {String(u""), String(u"-1"), String(u" 1"), String(u"0x1"), String(u"G")})
        EXPECT_THROW(JInteger::ParseInt(text, 16), FormatException) << text.ToUtf8();
    // A well-formed number that does not fit is a different error from a malformed one.
    // Hexadecimal 100 needs nine bits, one too many for a byte.
    EXPECT_THROW(JInteger::ParseInt(u"2147483648"), OverflowException);
    EXPECT_THROW(JShort::ParseShort(u"-32769"), OverflowException);
    EXPECT_THROW(JByte::ParseByte(u"100", 16), OverflowException);
    EXPECT_THROW(JLong::ParseLong(u"9223372036854775808"), OverflowException);
    EXPECT_THROW(JInteger::ParseInt(nullptr), NullReferenceException);
    EXPECT_THROW(JInteger::ParseInt(nullptr, 16), NullReferenceException);
}

TEST(ParseTest, Reals) {
    // Commas between digits are skipped, and the minus may stand behind the number, but not on
    // both sides.
    EXPECT_EQ(JDouble::ParseDouble(u"1,000.5"), 1000.5);
    EXPECT_EQ(JDouble::ParseDouble(u" 5- "), -5);
    EXPECT_EQ(JDouble::ParseDouble(u"-.25"), -0.25);
    EXPECT_EQ(JDouble::ParseDouble(u"3."), 3);
    EXPECT_EQ(JFloat::ParseFloat(u"0.1"), 0.1f);
    // Too small for a double: it becomes 0 without an error, while numbers that are too large
    // throw.
    EXPECT_EQ(JDouble::ParseDouble(u"0." + String(std::u16string(400, u'0')) + u"1"), 0);
    for (const String& text :
         {String(u"1e5"), String(u"."), String(u"-5-"), String(u"1.2.3"), String(u"nan"), String(u"")})
        EXPECT_THROW(JDouble::ParseDouble(text), FormatException) << text.ToUtf8();
    EXPECT_THROW(JDouble::ParseDouble(String(std::u16string(400, u'9'))), OverflowException);
    EXPECT_THROW(JFloat::ParseFloat(String(std::u16string(40, u'9'))), OverflowException);
}

TEST(WrapperTest, DigitsOfBits) {
    // Negative numbers are written as their 32 bits, without a sign.
    EXPECT_EQ(JInteger::ToHexString(-1), u"ffffffff");
    EXPECT_EQ(JInteger::ToBinaryString(5), u"101");
    EXPECT_EQ(JInteger::ToOctalString(8), u"10");
    EXPECT_EQ(JInteger::ToHexString(0), u"0");
}

TEST(WrapperTest, EqualsByKindAndValue) {
    const Ref<Object> five = New<JInteger>(5);
    EXPECT_TRUE(Equal(five, Ref<Object>(New<JInteger>(5))));
    // The same number in another kind of wrapper is not equal.
    EXPECT_FALSE(Equal(five, Ref<Object>(New<JLong>(5))));
    EXPECT_EQ(five->GetHashCode(), New<JInteger>(5)->GetHashCode());
    EXPECT_EQ(five->ToString(), u"5");
    const Ref<Object> nan = New<JDouble>(JDouble::NaN);
    // NaN differs even from itself, also as an object.
    EXPECT_FALSE(nan->Equals(*nan));
    EXPECT_EQ(*New<JInteger>(5) + 1, 6);
    // The lowest number, not the smallest positive one as in Java.
    EXPECT_EQ(JFloat::MIN_VALUE, -JFloat::MAX_VALUE);
}

TEST(JCharacterTest, KindsOfCharacters) {
    // Decimal digits of other scripts count too, here full-width and Devanagari; the Chinese
    // numeral for one does not.
    EXPECT_TRUE(JCharacter::IsDigit(u'７') && JCharacter::IsDigit(u'0') && JCharacter::IsDigit(u'९'));
    EXPECT_FALSE(JCharacter::IsDigit(u'a') || JCharacter::IsDigit(u'一') || JCharacter::IsDigit(u':'));
    EXPECT_TRUE(JCharacter::IsUpperCase(u'Ｑ') && JCharacter::IsLowerCase(u'é'));
    EXPECT_FALSE(JCharacter::IsUpperCase(u'1') || JCharacter::IsLowerCase(u'あ'));
    // Small letters by their Unicode kind, including some without a capital of one character. The
    // small Roman numeral below is a number by kind, so it is no small letter.
    for (const char16_t small : String(u"ßµıςԥﬁ"))
        EXPECT_TRUE(JCharacter::IsLowerCase(small) && !JCharacter::IsUpperCase(small)) << int{small};
    EXPECT_FALSE(JCharacter::IsLowerCase(u'ⅷ'));
    EXPECT_EQ(JCharacter::ToUpperCase(u'ς'), u'Σ');
    // Its capital would be two letters, which one character cannot hold, so it stays.
    EXPECT_EQ(JCharacter::ToUpperCase(u'ß'), u'ß');
}

TEST(URLTest, EncodesNearlyEverything) {
    // Even ASCII letters and digits are escaped; of the signs used here - _ . * stay, and a space
    // becomes a plus. Characters outside the BMP are encoded whole, as four bytes, not as two
    // surrogates.
    const struct {
        String text, encoded;
    } cases[] = {
        {u"a b", u"%61+%62"},  {u"A-Z_0.9*", u"%41-%5A_%30.%39*"}, {u"~+", u"%7E%2B"}, {u"é", u"%C3%A9"},
        {u"あ", u"%E3%81%82"}, {u"\U0001F600", u"%F0%9F%98%80"},   {u"", u""}};
    for (const auto& c : cases) {
        EXPECT_EQ(net::URLEncoder::Encode(c.text), c.encoded) << c.encoded.ToUtf8();
        EXPECT_EQ(net::URLDecoder::Decode(c.encoded), c.text) << c.encoded.ToUtf8();
    }
    EXPECT_EQ(net::URLEncoder::Encode(u"あ", u"Shift_JIS"), u"%82%A0");
    // Characters that are not escaped pass through unchanged, whatever the encoding.
    EXPECT_EQ(net::URLDecoder::Decode(u"%82%A0あ", u"Shift_JIS"), u"ああ");
    // Small hex digits are accepted, and a byte that is not valid UTF-8 becomes U+FFFD.
    EXPECT_EQ(net::URLDecoder::Decode(u"a+b%2Bc%e3%81%82あ%FF"), u"a b+cああ\uFFFD");
    // Exactly two hex digits must follow the percent sign. A sign is refused, although a number
    // parser might take +1.
    for (const String& text :
         {String(u"%4"), String(u"100%"), String(u"%4g"), String(u"%あ1"), String(u"%+1")})
        EXPECT_THROW(net::URLDecoder::Decode(text), FormatException) << text.ToUtf8();
    EXPECT_THROW(net::URLEncoder::Encode(u"a", u"KLINGON"), ArgumentException);
}

}  // namespace
}  // namespace tarnwick::java::lang
