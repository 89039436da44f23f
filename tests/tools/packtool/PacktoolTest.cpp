// The real program on real files.
#include <gmock/gmock.h>

#include "tests/tools/ToolTest.h"

namespace tarnwick {
namespace {

using testing::HasSubstr;

// The tests pack the folder "in" and run the tool by relative names, so its files can be read back
// from the test's own folder.
class PacktoolTest : public ToolTest {
protected:
    PacktoolTest() : ToolTest("packtool") { std::filesystem::create_directories(folder_ / "in/sub"); }

    // Hides the inherited Run and adds the exit status as a last line, so one comparison covers
    // both: a silent success is "0\n", and a failure ends with "\n1\n".
    std::string Run(const std::string& arguments) const {
        const Result result = ToolTest::Run(arguments);
        return result.Output + std::to_string(result.Status) + "\n";
    }
};

TEST_F(PacktoolTest, PacksAndUnpacksFolders) {
    Write("in/Img.inf", "0\ta.png");
    Write("in/sub/empty", "");
    for (const std::string command : {"make", "seal"}) {
        EXPECT_EQ(Run(command + " in pack.dat"), "0\n");
        // The first column is the size in bytes: "0\ta.png" has 7, with the tab as one. The last 0
        // is the exit status.
        EXPECT_EQ(Run("list pack.dat"), "         7  Img.inf\n         0  sub/empty\n0\n");
        EXPECT_EQ(Run("extract pack.dat " + command), "0\n");
        EXPECT_EQ(Read(command + "/Img.inf"), "0\ta.png");
        EXPECT_TRUE(Exists(command + "/sub/empty"));
        // A pack from "make" holds its file names readably, one from "seal" does not.
        EXPECT_EQ(Read("pack.dat").find("Img.inf") == std::string::npos, command == "seal");
    }
}

TEST_F(PacktoolTest, RefusesWhatIsNoPackAndFilesOutsideTheFolder) {
    for (const char* unclear : {"list", "list --help", "make in --help"})
        EXPECT_THAT(Run(unclear), HasSubstr("packtool make FOLDER PACK"));
    EXPECT_FALSE(Exists("--help"));
    EXPECT_THAT(Run("list missing"), HasSubstr("there is no file missing\n1\n"));
    Write("text", "This is no pack, whatever key it is read with.");
    EXPECT_TRUE(Run("list text").ends_with("\n1\n"));

    Write("in/xx_secret", "");
    Run("make in pack.dat");
    std::string pack = Read("pack.dat");
    // "../" is as long as the "xx_" it replaces, so lengths and positions in the pack still hold
    // and only the name is wrong. Unpacked into "out", it would land beside that folder, where the
    // last check looks.
    pack.replace(pack.find("xx_secret"), 3, "../");
    Write("pack.dat", pack);
    EXPECT_THAT(Run("extract pack.dat out"), HasSubstr("leads out of the folder: ../secret\n1\n"));
    EXPECT_FALSE(Exists("secret"));
}

}  // namespace
}  // namespace tarnwick
