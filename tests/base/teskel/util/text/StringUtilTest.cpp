/*
 * Checks the text helpers one by one, mostly by pairs of input and expected output: filling
 * templates, splitting, padding, joining, and telling encodings apart. A few cases for version
 * numbers and for numbers in columns follow. The tests share nothing but the static switch
 * SanSanRemove, which has to be off again when its test ends.
 */
#include "base/teskel/util/text/StringUtil.h"

#include <gmock/gmock.h>

#include "base/java/io/ByteArrayInputStream.h"
#include "base/teskel/util/diagnostics/TeskelUtil.h"
#include "base/teskel/util/text/Extensions.h"

namespace tarnwick::velto::teskel::util {
namespace {

using Texts = std::vector<String>;

// The length comes from the view and the bytes are taken as they are, so a case may hold bytes
// that are not valid UTF-8.
Bytes BytesOf(std::string_view text) {
    return Bytes::Of(std::span(reinterpret_cast<const uint8_t*>(text.data()), text.size()));
}

// Arguments are parted by tabs. Empty or null arguments leave the template alone, but an empty one
// before a tab counts: "\tB" fills <0> with nothing. Placeholders are filled in turn, so in <0><1>
// the argument "<1>" is itself replaced by B, which gives BB.
TEST(StringUtilTest, FillsPlaceholders) {
    const struct {
        String Template, Arguments, Filled;
    } cases[] = {
        {u"<0>と<1>", u"A\tB", u"AとB"}, {u"<0>", u"", u"<0>"},         {u"<0>", nullptr, u"<0>"},
        {nullptr, u"A", nullptr},        {u"<0><1>", u"<1>\tB", u"BB"}, {u"<0>,<1>", u"\tB", u",B"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(StringUtil::Replace(c.Template, c.Arguments), c.Filled);
}

TEST(StringUtilTest, KeepsOneHonorific) {
    EXPECT_EQ(StringUtil::Replace(u"<0>さんへ", u"田中さん"), u"田中さんさんへ");
    StringUtil::SanSanRemove = true;
    EXPECT_EQ(StringUtil::Replace(u"<0>さんへ", u"田中さん"), u"田中さんへ");
    // The honorific inside the argument stands before a closing tag, and the one of the template
    // right after it still counts as its double.
    EXPECT_EQ(StringUtil::Replace(u"<0>さん", u"<co>田中さん</co>"), u"<co>田中さん</co>");
    // If the template itself doubles the honorific, nothing is removed.
    EXPECT_EQ(StringUtil::Replace(u"さんさん<0>さん", u"田中さん"), u"さんさん田中さんさん");
    StringUtil::SanSanRemove = false;
}

// Each a becomes aa once, so three letters give six; a search that began again inside the new text
// would never end. A null replacement or an empty search text leaves the input unchanged.
TEST(StringUtilTest, DoesNotSearchWhatItPutIn) {
    EXPECT_EQ(StringUtil::Replace(u"aaa", u"a", u"aa"), u"aaaaaa");
    EXPECT_EQ(StringUtil::Replace(u"aaa", u"a", nullptr), u"aaa");
    EXPECT_EQ(StringUtil::Replace(u"aaa", u"", u"b"), u"aaa");
}

TEST(StringUtilTest, Splits) {
    // The switches are independent: trim strips blanks around each part, zeroSkip drops empty
    // parts, and escape lets a backslash protect a separator. Without zeroSkip a separator at the
    // end gives one more, empty part.
    const auto split = [](const String& text, bool trim, bool zeroSkip, bool escape) {
        const Array<String> parts = StringUtil::Split(text, u",", trim, zeroSkip, escape);
        return std::vector<String>(parts.begin(), parts.end());
    };
    EXPECT_EQ(split(u"a, b,,c", true, false, false), Texts({u"a", u"b", u"", u"c"}));
    EXPECT_EQ(split(u"a, b,,c", false, true, false), Texts({u"a", u" b", u"c"}));
    EXPECT_EQ(split(u"a,", true, false, false), Texts({u"a", u""}));
    EXPECT_EQ(split(u"a\\,b,c", true, false, true), Texts({u"a,b", u"c"}));
    // The first backslash escapes the second, so the comma after them still separates; in the
    // other part, backslash and t become a tab.
    EXPECT_EQ(split(u"a\\\\,b\\t", false, false, true), Texts({u"a\\", u"b\t"}));
    EXPECT_EQ(split(u"\\,\\,", false, false, true), Texts({u",,"}));
    EXPECT_EQ(split(nullptr, true, false, false), Texts({}));
    EXPECT_EQ(split(u" \u3000 ", true, false, false), Texts({u"\u3000"}));  // wide spaces are text
}

// Blanks are trimmed and the empty part between the two commas is skipped, so three numbers come
// out. A part that isn't a number throws instead of being passed over.
TEST(StringUtilTest, SplitsNumbers) {
    EXPECT_THAT(StringUtil::SplitIntegers(u" 1, 2,, -3 ", u",").Span(), testing::ElementsAre(1, 2, -3));
    EXPECT_THROW(StringUtil::SplitIntegers(u"1,x", u","), FormatException);
}

// 東 takes three bytes in UTF-8, so a width of 4 leaves room for one blank. The fill ・ also takes
// three: a text of width 1 in a field of 3 gets one whole fill and ends at 4. Text that is already
// too wide is never cut.
TEST(StringUtilTest, PadsByTheWidthOfUtf8) {
    EXPECT_EQ(StringUtil::Format(12, 5), u"   12");
    EXPECT_EQ(StringUtil::Format(12, 5, u'0', true), u"12000");
    EXPECT_EQ(StringUtil::FormatString(u"東", 4), u" 東");
    EXPECT_EQ(StringUtil::FormatString(u"a", 3, u'・'), u"・a");  // overshoots by less than one fill
    EXPECT_EQ(StringUtil::FormatString(u"abc", 2), u"abc");
}

// Numbers and arrays can be mixed with texts, and an array gives its elements one by one. A null
// inside an array keeps its place, hence the double slash, while the empty String passed first is
// left out together with its separator.
TEST(StringUtilTest, JoinsAndWidens) {
    EXPECT_EQ(StringUtil::Join(u"/", u"a", 1, Array<String>::Of({u"b", nullptr, u"c"})), u"a/1/b//c");
    EXPECT_EQ(StringUtil::Join(u"/", String(), u"a"), u"a");
    EXPECT_EQ(StringUtil::ToWideString(u"A1 ~"), u"Ａ１ ～");
}

TEST(StringUtilTest, DetectsEncodings) {
    const struct {
        std::string_view Bytes;
        String Code, Text;
    } cases[] = {
        {"", u"UTF-8", u""},
        {"abc", u"UTF-8", u"abc"},
        {"\xEF\xBB\xBF", u"UTF-8", u""},
        {"\xEF\xBB\xBF戻る", u"UTF-8", u"戻る"},
        {"東京\xEF\xBF\xBD空港", u"UTF-8", u"東京\uFFFD空港"},  // a name that was cut inside a character
        {"\x96\xDF\x82\xE9", u"Shift_JIS", u"戻る"},
        {"\x82\xA0\x82", nullptr, u"\uFFFD\uFFFD\uFFFD"},  // ends inside a character of either encoding
    };
    // GetCode and GetString must agree on each case. Where no encoding fits, the code is null and
    // the text is read as UTF-8: none of the three bytes of the last case can begin a character
    // there, so each becomes its own U+FFFD.
    for (const auto& c : cases) {
        EXPECT_EQ(StringUtil::GetCode(BytesOf(c.Bytes)), c.Code) << c.Bytes;
        EXPECT_EQ(StringUtil::GetString(BytesOf(c.Bytes)), c.Text) << c.Bytes;
    }
}

// The byte order mark goes, but the blank at the start of the line stays. The last newline is
// followed by an empty line of its own, so three newlines make four entries.
TEST(StringUtilTest, LoadsLines) {
    java::io::ByteArrayInputStream stream(BytesOf("\xEF\xBB\xBF a\n\nb\n"));
    const Array<String> lines = StringUtil::LoadStringArray(stream);
    EXPECT_EQ(std::vector<String>(lines.begin(), lines.end()), Texts({u" a", u"", u"b", u""}));
}

TEST(TeskelUtilTest, ComparesVersions) {
    EXPECT_TRUE(TeskelUtil::CheckTeskelVersion(u"2021.3.11"));
    EXPECT_TRUE(TeskelUtil::CheckTeskelVersion(u"3000"));
    EXPECT_FALSE(TeskelUtil::CheckTeskelVersion(u"3000.0.1"));
    EXPECT_FALSE(TeskelUtil::CheckTeskelVersion(u"6000.0.0"));
    EXPECT_THROW(TeskelUtil::CheckTeskelVersion(u"3000..1"), FormatException);
}

// The first number is the width before the point, sign included, and the second the count of
// decimals. -0.25 lies exactly between two tenths and goes to the even one, -0.2. GetDecimals
// keeps the sign.
TEST(ExtensionsTest, NumbersInColumns) {
    EXPECT_EQ(Extensions::ToString(3.14159, 3, 2), u"  3.14");
    EXPECT_EQ(Extensions::ToString(5.0, 2, 0), u" 5");
    EXPECT_EQ(Extensions::ToString(-0.25, 3, 1), u" -0.2");
    EXPECT_EQ(Extensions::GetDecimals(-1.25), -0.25);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::util
