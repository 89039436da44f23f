// The real program on real files: what it prints, and how it ends.
#include <gmock/gmock.h>

#include "base/teskel/util/stream/Property.h"
#include "tests/tools/ToolTest.h"

namespace tarnwick {
namespace {

using testing::HasSubstr;
using testing::StartsWith;

class BasetoolTest : public ToolTest {
protected:
    BasetoolTest() : ToolTest("basetool") {}
};

TEST_F(BasetoolTest, WrongUseShowsTheCommands) {
    // The calls are no command, an unknown one, one with an argument too many and one with an
    // argument missing.
    for (const char* call : {"", "fly", "config now", "decode"}) {
        const Result result = Run(call);
        EXPECT_EQ(result.Status, 2) << call;
        EXPECT_THAT(result.Output, HasSubstr("decode FILE"));
    }
}

TEST_F(BasetoolTest, ConfigIsTheGames) {
    const Result result = Run("config");
    EXPECT_EQ(result.Status, 0);
    // A line break on both sides makes each text match a whole line and not the tail of a longer
    // one. The first has none in front, since nothing needs to precede it.
    for (const char* line : {
             "APPLI_TYPE = 2\n",
             "\nDEBUG = False\n",
             "\nLANG_HI_ENABLE = False\n",
             "\nAPP_ID = null\n",
             "\nURL_SITE = https://www.tarnwick.invalid/android/?pid=163&from=on50\n",
             "\nURL_REGIST = https://www.tarnwick.invalid/Qm3vX8rd/gm163/regist.php?&pid=163\n",
             "\nSerializedObjects/VeltoGameInterface\n",
             "\nbgmVolume = 3                    Sound: BGMの音量を設定します。 (0 to 5)\n",
             "\ndensity = 1                      World: ワールドコンポーネントの密度。 (fixed while the game "
             "runs)\n",
         }) {
        EXPECT_THAT(result.Output, HasSubstr(line));
    }
}

// Both files hold the same word, once as UTF-8 behind a byte order mark and once as Shift_JIS. The
// tool names the encoding it found and prints the text as UTF-8 either way, without the mark.
TEST_F(BasetoolTest, DecodesTexts) {
    Write("modern", "\xEF\xBB\xBF戻る");
    Write("old", "\x96\xDF\x82\xE9");
    EXPECT_EQ(Run("decode modern").Output, "UTF-8\n戻る\n");
    EXPECT_EQ(Run("decode old").Output, "Shift_JIS\n戻る\n");

    const Result missing = Run("decode nothing");
    EXPECT_EQ(missing.Status, 1);
    EXPECT_THAT(missing.Output, StartsWith("basetool: "));
    // Exactly one line break means a single message, without the list of commands that wrong use
    // brings.
    EXPECT_EQ(std::count(missing.Output.begin(), missing.Output.end(), '\n'), 1);
}

TEST_F(BasetoolTest, PacksAndUnpacks) {
    Write("plain", "abc");
    EXPECT_EQ(Run("checksum plain").Output, "359A67D0\n");
    EXPECT_EQ(Run("compress plain packed").Status, 0);
    // The length is given because the data begins with zero bytes. Without it the string would end
    // at the first of them and be empty.
    EXPECT_EQ(Read("packed"), std::string("\0\0\0\x24\x14\x73\xCC\xB0\x08", 9));
    EXPECT_EQ(Run("expand packed back").Status, 0);
    EXPECT_EQ(Read("back"), "abc");

    // These are the first six of the nine bytes above, so the data breaks off in the middle. The
    // tool must fail with one line and leave no half-written file behind.
    Write("packed", std::string("\0\0\0\x24\x14\x73", 6));
    const Result damaged = Run("expand packed nothing");
    EXPECT_EQ(damaged.Status, 1);
    EXPECT_EQ(std::count(damaged.Output.begin(), damaged.Output.end(), '\n'), 1);
    EXPECT_FALSE(Exists("nothing"));
}

TEST_F(BasetoolTest, SealsAndOpensRecords) {
    Write("plain", "a saved game");
    EXPECT_EQ(Run("seal plain record").Status, 0);
    std::string record = Read("record");
    // Sealing adds eight bytes to the content: 12 bytes of text give a record of 20.
    EXPECT_EQ(record.size(), 8 + Read("plain").size());
    EXPECT_EQ(record.find("saved"), std::string::npos);
    EXPECT_EQ(Run("open record back").Status, 0);
    EXPECT_EQ(Read("back"), "a saved game");

    // A single changed bit is enough for the record to be refused.
    record[10] ^= 1;
    Write("record", record);
    EXPECT_EQ(Run("open record nothing").Status, 1);
    // Five bytes are fewer than the eight that sealing adds, so there isn't room for even an empty
    // content.
    Write("record", "short");
    EXPECT_EQ(Run("open record nothing").Status, 1);
    EXPECT_FALSE(Exists("nothing"));
}

TEST_F(BasetoolTest, ShowsContainers) {
    using velto::teskel::util::Property;
    // The outer property holds integers, strings, bytes and one inner property, which in turn
    // holds a single long. Kinds without entries are still printed, with the count 0.
    const Property save(Array<int32_t>::Of({7, -1}), Array<String>::Of({u"a\n戻る"}),
                        Array<Bytes>::Of({Bytes::Of({1, 0xAB})}),
                        Array<Ref<Property>>::Of({New<Property>(Array<int64_t>::Of({5}))}));
    const Bytes bytes = save.ToByteArray();
    // Copying by iterators keeps zero bytes. The four letters behind the container aren't an
    // error; they are only reported as more bytes.
    Write("save", std::string(bytes.begin(), bytes.end()) + "rest");
    EXPECT_EQ(Run("props save").Output,
              "pro 1\n  0\n    pro 0\n    int 0\n    lng 1\n      0 = 5\n    str 0\n    bin 0\n"
              "int 2\n  0 = 7\n  1 = -1\nlng 0\nstr 1\n  0 = \"a\\n戻る\"\nbin 1\n  0 = 2 bytes 01 AB\n"
              "4 more bytes\n");
    // Surplus bytes are accepted, but one byte too few is a failure.
    Write("cut", std::string(bytes.begin(), bytes.end() - 1));
    EXPECT_EQ(Run("props cut").Status, 1);
}

}  // namespace
}  // namespace tarnwick
