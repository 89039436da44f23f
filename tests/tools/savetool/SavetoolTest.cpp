// The real program on real saves.
#include <gmock/gmock.h>

#include <map>
#include <optional>

#include "host/files/FolderLock.h"
#include "tests/tools/ToolTest.h"

namespace tarnwick {
namespace {

using testing::EndsWith;
using testing::HasSubstr;
using testing::StartsWith;

// The tests work on saves in the folder DIR, whose records are the files rs/0000, rs/0001 and so
// on, each with a backup beside it. Record 0 is the system's; the record of a slot has the slot's
// number plus one.
class SavetoolTest : public ToolTest {
protected:
    SavetoolTest() : ToolTest("savetool") {}

    void Damage(const std::string& record) const {
        // Opening for reading and writing keeps the contents; for writing alone the file would be
        // emptied.
        std::fstream file(folder_ / ("DIR/rs/" + record), std::ios::in | std::ios::out | std::ios::binary);
        file.seekg(200);
        // Flips the lowest bit of byte 200 and leaves the size as it is. A second call on the same
        // unchanged file would undo the first.
        const char byte = static_cast<char>(file.get() ^ 1);
        // Reading moved the position on by one, and a file stream needs a seek between reading and
        // writing anyway.
        file.seekp(200);
        file.put(byte);
    }
};

TEST_F(SavetoolTest, WrongUseShowsTheCommands) {
    // A call that can't be understood ends with 2 and the list of commands; one that is understood
    // but fails ends with 1 and a single line, as the next test shows.
    for (const char* call : {"", "new", "fly DIR", "list DIR", "verify DIR 1"}) {
        const Result result = Run(call);
        EXPECT_EQ(result.Status, 2) << call;
        EXPECT_THAT(result.Output, HasSubstr("savetool verify DIR"));
    }
}

TEST_F(SavetoolTest, SaysInALineWhatIsWrong) {
    Run("new DIR");
    // The map runs the calls in alphabetical order, not as written, so none may depend on another.
    // The shell takes them apart: '' becomes an empty argument, and /dev/full refuses every write,
    // so that complaint can only arrive by the error stream.
    for (const auto& [call, line] :
         std::map<std::string, std::string>{{"verify NOWHERE", "there is no folder \"NOWHERE\""},
                                            {"new ''", "there is no folder \"\""},
                                            {"list DIR 5", "no record has the number 5"},
                                            {"list DIR x", "no number: x"},
                                            {"list DIR 2", "there is no record 2"},
                                            {"load DIR -1", "no slot has the number -1"},
                                            {"load DIR 3", "slot 3 is empty"},
                                            {"set DIR 2 SAVEI_RANK 1", "slot 1 is empty"},
                                            {"set DIR 1 RANK 1", "the record has no slot RANK"},
                                            {"list DIR 1 >/dev/full", "the output can't be written"}}) {
        const Result result = Run(call);
        EXPECT_EQ(result.Status, 1) << call;
        EXPECT_EQ(result.Output, "savetool: " + line + "\n") << call;
    }
    // Looking for a folder must not create it.
    EXPECT_FALSE(Exists("NOWHERE"));
}

TEST_F(SavetoolTest, MakesListsAndChangesSaves) {
    EXPECT_EQ(Run("new DIR").Status, 0);
    EXPECT_EQ(Run("new DIR").Status, 1);  // never over an airport

    // Every slot has a line, and there will be more of them.
    const std::string system = Run("list DIR 0").Output;
    EXPECT_GE(std::count(system.begin(), system.end(), '\n'), 34);
    EXPECT_THAT(system, HasSubstr("  0 SYSSAVES_HIGHSCORE_NAME            \"記録がありません\"\n"));
    const std::string game = Run("list DIR 1").Output;
    EXPECT_GE(std::count(game.begin(), game.end(), '\n'), 284);
    EXPECT_THAT(game, HasSubstr("\n  0 SAVEL_MONEY                        300000\n"));
    EXPECT_THAT(game, HasSubstr("\n 61 SAVEB_RANKUPS                      0 bytes\n"));

    // The number needs more than 32 bits, which SAVEL_MONEY takes. SAVEI_RANK below refuses
    // 3000000000, as a signed 32-bit number ends at 2147483647.
    EXPECT_EQ(Run("set DIR 1 SAVEL_MONEY -5000000000").Status, 0);
    // The single quotes are for the shell. The double quotes belong to the name, and the list
    // shows them unescaped inside its own.
    EXPECT_EQ(Run("set DIR 1 SAVES_NAME '戻る \"2\"'").Status, 0);
    EXPECT_EQ(Run("set DIR 0 SYSSAVEI_BGM_LEVEL 1").Status, 0);
    EXPECT_THAT(Run("list DIR 1").Output, HasSubstr("SAVEL_MONEY                        -5000000000\n"));
    EXPECT_THAT(Run("list DIR 1").Output, HasSubstr("SAVES_NAME                         \"戻る \"2\"\"\n"));
    EXPECT_THAT(Run("list DIR 0").Output, HasSubstr("SYSSAVEI_BGM_LEVEL                 1\n"));

    const std::string before = Run("list DIR 1").Output;
    for (const char* call :
         {"set DIR 1 SAVEI_RANK 3000000000", "set DIR 1 SAVEI_RANK high", "set DIR 1 SAVEB_WORLD 1"}) {
        const Result result = Run(call);
        EXPECT_EQ(result.Status, 1) << call;
        EXPECT_THAT(result.Output, StartsWith("savetool: "));
    }
    // The whole list is compared, so a refused call may not have touched any other slot either.
    EXPECT_EQ(Run("list DIR 1").Output, before);
}

TEST_F(SavetoolTest, ChangesNothingUnderAGame) {
    Run("new DIR");
    // The test itself holds the lock until it ends, in place of a running game.
    const std::optional<host::FolderLock> game(std::in_place, folder_ / "DIR");
    ASSERT_TRUE(game->IsHeld());
    for (const char* call : {"new DIR", "set DIR 1 SAVEL_MONEY 5", "load DIR 0"}) {
        const Result result = Run(call);
        EXPECT_EQ(result.Status, 1) << call;
        EXPECT_EQ(result.Output, "savetool: a game or another tool is using the folder \"DIR\"\n") << call;
    }
    // Listing works in spite of the lock, and the money is still what "new" gave.
    EXPECT_THAT(Run("list DIR 1").Output, HasSubstr("SAVEL_MONEY                        300000\n"));
}

TEST_F(SavetoolTest, FindsDamageAndLoadsTheBackup) {
    Run("new DIR");
    EXPECT_EQ(Run("load DIR 0").Output, "slot 0: loaded its record\n");
    // The change leaves the former state as the backup: record 1 now says 5 and its backup 300000,
    // which is how the test can later tell that the backup was loaded.
    Run("set DIR 1 SAVEL_MONEY 5");
    const Result good = Run("verify DIR");
    // Records missing together with their backups are unused and don't count as damage.
    EXPECT_EQ(good.Status, 0);
    EXPECT_EQ(good.Output,
              "record 0: good, backup good\n"
              "record 1: good, backup good\n"
              "record 2: missing, backup missing\n"
              "record 3: missing, backup missing\n"
              "record 4: missing, backup missing\n");

    Damage("0000");
    Damage("0001");
    const Result damaged = Run("verify DIR");
    EXPECT_EQ(damaged.Status, 1);
    EXPECT_THAT(damaged.Output,
                StartsWith("record 0: damaged, backup good\nrecord 1: damaged, backup good\n"));

    EXPECT_THAT(Run("load DIR 0").Output, EndsWith("\nslot 0: loaded its backup\n"));
    // Loading has also put the damaged files right, the system record among them.
    EXPECT_EQ(Run("verify DIR").Status, 0);
    EXPECT_THAT(Run("list DIR 1").Output, HasSubstr("SAVEL_MONEY                        300000\n"));

    // With the record and its backup both damaged, slot 0 has nothing left to load.
    Damage("0001");
    Damage("0001_backup");
    EXPECT_EQ(Run("load DIR 0").Status, 1);

    // The game would offer the automatic save of the same position.
    Run("new SPARE");
    // Record 3 belongs to slot 2. A copy of another folder's first record serves as the automatic
    // save here.
    std::filesystem::copy(folder_ / "SPARE/rs/0001", folder_ / "DIR/rs/0003");
    EXPECT_THAT(Run("load DIR 0").Output, EndsWith("slot 0: loaded the record of slot 2\n"));
    EXPECT_EQ(Run("set DIR 1 SAVEL_MONEY 5").Status, 1) << "that is another record";

    // Without the system record the airport is still there.
    Run("new OTHER");
    std::filesystem::remove(folder_ / "OTHER/rs/0000");
    EXPECT_EQ(Run("load OTHER 0").Output, "slot 0: loaded its record\n");
}

}  // namespace
}  // namespace tarnwick
