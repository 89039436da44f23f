/*
 * Checks the text form that lists of strings take at one to three levels of nesting, with quoted
 * elements and with separators, quotes and backslashes escaped inside them. Texts are written,
 * read back and compared, so a change to the writer or the reader alone shows up here. Null lists
 * stay null, and texts that break off too early are tried as well.
 */
#include <gtest/gtest.h>

#include "base/teskel/native/util/StringUtil.h"

namespace tarnwick::velto::teskel::native::util {
namespace {

TEST(NativeStringUtilTest, ListsTravelAsOneText) {
    const struct {
        std::vector<String> list;
        // A null element leaves its place bare while an empty one is written as two quotes, so
        // {null} gives an empty text and {""} does not.
        String text;
    } cases[] = {
        {{u"a,b", u"", nullptr}, u"\"a\\,b\",\"\","},
        {{nullptr}, u""},
        {{u""}, u"\"\""},
        {{u"\\&@\"", u"滑走路"}, u"\"\\\\\\&\\@\"\",\"滑走路\""},
    };
    for (const auto& [list, text] : cases) {
        EXPECT_EQ(StringUtil::GetString(Array<String>::Of(list)), text);
        const Array<String> read = StringUtil::GetStrArray(text);
        EXPECT_EQ(std::vector<String>(read.begin(), read.end()), list) << text.ToUtf8();
    }
    EXPECT_TRUE(StringUtil::GetString(Array<String>()).IsNull());
    EXPECT_TRUE(StringUtil::GetStrArray(nullptr).IsNull());
}

TEST(NativeStringUtilTest, ListsOfListsComeBackAsTheyWere) {
    const auto list = [](std::initializer_list<String> texts) { return Array<String>::Of(texts); };
    using Lists = Array<Array<String>>;
    const auto cube = Array<Lists>::Of(
        {Lists::Of({list({u"a&b", u"c"}), list({u"d"})}), Lists::Of({list({u"@", nullptr})})});
    const String text = StringUtil::GetString(cube);
    // Commas part the innermost elements, & the lists and @ the outermost ones. The comma at the
    // end stands before the null.
    EXPECT_EQ(text, u"\"a\\&b\",\"c\"&\"d\"@\"\\@\",");
    EXPECT_EQ(StringUtil::GetString(StringUtil::GetStrArray3(text)), text);
    EXPECT_EQ(StringUtil::GetStrArray3(text)[0][0][0], u"a&b");
    EXPECT_TRUE(StringUtil::GetString(StringUtil::GetStrArray2(nullptr)).IsNull());
}

TEST(NativeStringUtilTest, DamagedListsDontReadPastTheirEnd) {
    EXPECT_THROW(StringUtil::GetStrArray(u"\""), FormatException);
    EXPECT_EQ(StringUtil::Unescape(u"\"a\\\""), u"a");
    // Nothing follows the backslash that it could escape, yet the text still counts as one piece.
    EXPECT_EQ(StringUtil::Split(u"a\\", u',').Length(), 1);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::native::util
