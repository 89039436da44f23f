#include <gtest/gtest.h>

#include "base/teskel/native/util/StringUtil.h"

namespace tarnwick::velto::teskel::native::util {
namespace {

TEST(NativeStringUtilTest, ListsTravelAsOneText) {
    const struct {
        std::vector<String> list;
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
    EXPECT_TRUE(StringUtil::GetString(nullptr).IsNull());
    EXPECT_TRUE(StringUtil::GetStrArray(nullptr).IsNull());
}

TEST(NativeStringUtilTest, DamagedListsDontReadPastTheirEnd) {
    EXPECT_THROW(StringUtil::GetStrArray(u"\""), FormatException);
    EXPECT_EQ(StringUtil::Unescape(u"\"a\\\""), u"a");
    EXPECT_EQ(StringUtil::Split(u"a\\", u',').Length(), 1);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::native::util
