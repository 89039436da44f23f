#include "base/teskel/ui/text/TextTable.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/util/pack/JarWriter.h"

namespace tarnwick::velto::teskel::ui {
namespace {

constexpr int32_t kUser = TextTable::USERHEAD;

class TextTableTest : public testing::Test {
protected:
    void SetUp() override { Load({}); }
    void TearDown() override { SetUp(); }

    static void Load(std::initializer_list<uint8_t> block) {
        TextTable::SetTag(u"");
        java::io::ByteArrayInputStream in(Bytes::Of(block));
        TextTable::Deserialize(in);
    }
};

TEST_F(TextTableTest, RegistersEachTextOncePerTag) {
    EXPECT_EQ(TextTable::Regist(u"a"), kUser);
    TextTable::SetTag(u"save");
    EXPECT_EQ(TextTable::Regist(u"a"), kUser + 1);
    EXPECT_EQ(TextTable::Regist(u"b"), kUser + 2);
    EXPECT_EQ(TextTable::Regist(u"a"), kUser + 1);
    TextTable::SetTag(u"");
    EXPECT_EQ(TextTable::Regist(u"c"), kUser + 3);

    TextTable::SetTag(u"save");
    TextTable::Clear();
    EXPECT_EQ(TextTable::Get(kUser + 1), nullptr);
    EXPECT_EQ(TextTable::Get(kUser + 3), u"c");
    EXPECT_EQ(TextTable::Regist(u"b"), kUser + 1);
    EXPECT_EQ(TextTable::Get(-1), nullptr);
    EXPECT_EQ(TextTable::Get(kUser + 9), nullptr);
}

TEST_F(TextTableTest, StoredForm) {
    TextTable::SetTag(u"save");
    TextTable::Regist(u"abc");
    java::io::ByteArrayOutputStream out;
    TextTable::Serialize(out);
    EXPECT_THAT(out.View(), testing::ElementsAre(0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 4, 's', 'a', 'v', 'e', 0, 0,
                                                 0, 3, 'a', 'b', 'c'));
    // One text at index 2 leaves the first two free.
    Load({0, 0, 0, 1, 0, 0, 0, 2, 0, 0, 0, 0, 0, 0, 0, 1, 'x'});
    EXPECT_EQ(TextTable::Get(kUser + 2), u"x");
    EXPECT_EQ(TextTable::Regist(u"x"), kUser + 2);
    EXPECT_EQ(TextTable::Regist(u"y"), kUser);

    EXPECT_THROW(Load({0, 0, 0, 1, 0xFF, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0}), IndexOutOfRangeException);
    EXPECT_THROW(Load({0, 0, 0, 1, 0x7F, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0}), IndexOutOfRangeException);
    EXPECT_THROW(Load({0xFF, 0, 0, 0}), IOException);
    EXPECT_THROW(Load({0, 0, 0, 9}), IOException);
    EXPECT_EQ(TextTable::Get(kUser + 2), u"x");
}

void LoadArchive(std::string_view texts) {
    util::JarWriter pack;
    pack.Add(u"strtbl.txt", texts);
    util::JarInflater archive(pack.ToByteArray());
    TextTable::Load(archive);
}

TEST_F(TextTableTest, SystemTexts) {
    LoadArchive("5\ta\\nb\tx\\ny\nno line\n-1\tt\tt\nz\tt\tt\n7\tt\tlast\tone\r\n");
    EXPECT_EQ(TextTable::Get(5), u"x\ny");
    EXPECT_EQ(TextTable::Get(7), u"last\tone\r");
    EXPECT_EQ(TextTable::Get(4), nullptr);
    LoadArchive("");
    EXPECT_EQ(TextTable::Get(5), nullptr);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
