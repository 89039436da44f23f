// Texts of saves that pass through the translation table.
#include <gtest/gtest.h>
#include <unistd.h>

#include "base/common/cfg/Config.h"
#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "host/files/Files.h"
#include "tests/TemporaryFolder.h"

namespace tarnwick::velto::teskel::util {
namespace {

using common::cfg::Config;

// Gives each test a folder with its own table and switches the translation of saved texts on.
class StreamTranslationTest : public testing::Test {
protected:
    void SetUp() override {
        // A row is a text, a tab and its translation. Line breaks inside a text are stored as a
        // backslash and n, and the last row has no translation.
        const std::string table = "北ゲート\tNorth Gate\none\\nline\tzwei\\nZeilen\n12\ttwelve\nalone\n";
        host::Files::Write(folder_ / "Data/translate_table.txt",
                           std::span(reinterpret_cast<const uint8_t*>(table.data()), table.size()));
        host::Assets::SetFolder(folder_);
        host::Files::SetDataFolder(folder_);
        Config::SAVEDATA_LOCALIZE = true;
    }
    // The switch is static and would otherwise stay on for other tests.
    void TearDown() override { Config::SAVEDATA_LOCALIZE = false; }

    // Translation is off while writing, so the stream holds the text as given and a change can
    // only come from reading.
    static String Read(const String& stored) {
        java::io::ByteArrayOutputStream out;
        Config::SAVEDATA_LOCALIZE = false;
        StreamUtil::WriteString(out, stored);
        Config::SAVEDATA_LOCALIZE = true;
        java::io::ByteArrayInputStream in(out.ToByteArray());
        return StreamUtil::ReadString(in);
    }

    void UseTable() const;

    const TemporaryFolder folder_;
};

// In a process of its own, which loads the table only once.
TEST_F(StreamTranslationTest, ReadsTheTableAndRecordsIt) {
    EXPECT_EXIT(
        {
            UseTable();
            host::Files::DeleteTree(folder_);
            ::_exit(HasFailure() ? 1 : 0);
        },
        testing::ExitedWithCode(0), "");
}

void StreamTranslationTest::UseTable() const {
    EXPECT_EQ(Read(u"北ゲート"), u"North Gate");
    // A line break of two characters still matches the row that has one.
    EXPECT_EQ(Read(u"one\r\nline"), u"zwei\nZeilen");
    // A text of digits stays as it is even though the table has a row for 12.
    for (const String& same : {String(u"12"), String(u"alone"), String(u"GPA.1"), String(), String(u"")})
        EXPECT_EQ(Read(same), same);
    StreamUtil::TranslateEnable = false;
    EXPECT_EQ(Read(u"北ゲート"), u"北ゲート");
    StreamUtil::TranslateEnable = true;

    // In editor mode WriteString records unknown texts; the old setting is put back below.
    const bool editor = std::exchange(Config::TESKEL_EDITOR, true);
    java::io::ByteArrayOutputStream out;
    for (const String& text : {String(u"new\ttext"), String(u"North Gate"), String(u"77"), String()})
        StreamUtil::WriteString(out, text);
    Config::TESKEL_EDITOR = editor;
    const auto file = host::Files::Read(folder_ / "Resources/Data/translate_table.txt");
    ASSERT_TRUE(file);
    // The new text is added as its own translation with its tab escaped. A known translation,
    // digits and null add nothing, and the row without a translation is gone.
    EXPECT_EQ(std::string(file->begin(), file->end()),
              "北ゲート\tNorth Gate\none\\nline\tzwei\\nZeilen\n12\ttwelve\nnew\\ttext\tnew\\ttext");
}

}  // namespace
}  // namespace tarnwick::velto::teskel::util
