/*
 * Checks reading and writing of files, lookup of assets and stored preferences on real files.
 * GoogleTest builds a new fixture object for each test, so each one works in a TemporaryFolder of
 * its own. Within a test the steps build on each other: what one call writes, a later one reads,
 * lists or deletes.
 */
#include "host/Files.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <thread>

#include "host/Preferences.h"
#include "tests/TemporaryFolder.h"

namespace tarnwick::host {
namespace {

class FilesTest : public testing::Test {
protected:
    const TemporaryFolder folder_;
};

TEST_F(FilesTest, WritesReadsListsAndDeletes) {
    const std::string file = folder_ / "rs/a/空港.dat";
    EXPECT_FALSE(Files::Read(file));
    EXPECT_EQ(Files::Length(file), -1);
    Files::Write(file, Bytes{1, 2, 3});
    Files::Write(folder_ / "rs/empty", {});
    EXPECT_EQ(Files::Read(file), (Bytes{1, 2, 3}));
    // An empty file gives a value without bytes, while a missing file or a folder gives nullopt,
    // so a caller can tell them apart.
    EXPECT_EQ(Files::Read(folder_ / "rs/empty"), Bytes{});
    EXPECT_FALSE(Files::Exists(folder_ / "rs"));
    EXPECT_EQ(Files::Read(folder_ / "rs"), std::nullopt);
    // Delete must leave a folder and its content alone, as the listing after it shows. ListTree
    // names files only, by their paths below the given folder.
    Files::Delete(folder_ / "rs");
    EXPECT_EQ(Files::ListTree(folder_), (std::vector<std::string>{"rs/a/空港.dat", "rs/empty"}));
    EXPECT_EQ(Files::ListFolders(folder_ / "rs"), std::vector<std::string>{"a"});
    EXPECT_TRUE(Files::ListTree(folder_ / "none").empty());
    EXPECT_THROW(Files::Write(folder_ / "rs", Bytes{1}), FileError);
    Files::Delete(file);
    // Deleting a file that is already gone must pass without an exception.
    Files::Delete(file);
    EXPECT_FALSE(Files::Exists(file));
}

// A writer is killed again and again; what it leaves is always one whole content, and no half file is listed.
TEST_F(FilesTest, AKilledWriterLeavesOldOrNew) {
    const std::string file = folder_ / "save";
    // Written before the first fork, so that there is a whole content even if the writer dies
    // before it finishes anything.
    Files::Write(file, Bytes(300'000, 0));
    for (int round = 0; round < 20; ++round) {
        const pid_t writer = ::fork();
        if (writer == 0) {
            for (uint8_t i = 0;; ++i)
                Files::Write(file, Bytes(300'000, i));
        }
        // The kill comes after 3 ms in the first round and after 22 ms in the last, to hit the
        // writer at different steps.
        std::this_thread::sleep_for(std::chrono::milliseconds(3 + round));
        ::kill(writer, SIGKILL);
        ::waitpid(writer, nullptr, 0);
        const Bytes data = Files::Read(file).value();
        // A mix of two writes would differ from its own first byte somewhere, and a cut one would
        // be too short.
        ASSERT_EQ(data, Bytes(300'000, data.at(0)));
    }
    EXPECT_EQ(Files::ListTree(folder_), std::vector<std::string>{"save"});
    // Looks at the folder itself, so leftovers of killed writers would show even if ListTree
    // passed over them.
    Files::Delete(file);
    EXPECT_TRUE(std::filesystem::is_empty(folder_.Path()));
}

TEST_F(FilesTest, AssetsAreReadByExactNameOnly) {
    Files::Write(folder_ / "secret", Bytes{9});
    Files::Write(folder_ / "content/Data/a.png", Bytes{1});
    Files::Write(folder_ / "content/Data/a.txt", Bytes{2});
    Assets::SetFolder(folder_ / "content");
    EXPECT_EQ(Assets::Read("Data/a.png"), Bytes{1});
    EXPECT_EQ(Assets::List("Data/"), (std::vector<std::string>{"Data/a.png", "Data/a.txt"}));
    // The secret file does exist where two of these paths lead, so simply joining folder and name
    // would find it.
    for (const char* missing :
         {"Data/A.png", "Data/a", "Data", "", "../secret", "Data/../../secret", "/secret"}) {
        EXPECT_FALSE(Assets::Read(missing)) << missing;
    }
}

TEST_F(FilesTest, PreferencesOutliveTheRun) {
    const std::string file = folder_ / "preferences.txt";
    {
        Preferences preferences(file);
        preferences.SetInt("@VFW_STARTUP", 0);
        preferences.SetInt("", -2'147'483'647);
        preferences.SetFloat("volume", 0.1f);
        preferences.SetText("題名\t\\n", "one\ntwo\\\r\t三");
        preferences.SetText("gone", "");
        preferences.Save();
        preferences.Delete("gone");
        preferences.Save();
        // Changes "volume" in memory only. The object below must still find the float, and GetInt
        // falls back to 7 because the stored value is no integer.
        preferences.SetInt("volume", 3);  // never saved
    }
    const Preferences preferences(file);
    EXPECT_TRUE(preferences.Has("@VFW_STARTUP"));
    EXPECT_EQ(preferences.GetInt("", 5), -2'147'483'647);
    EXPECT_EQ(preferences.GetFloat("volume"), 0.1f);
    EXPECT_EQ(preferences.GetInt("volume", 7), 7);
    EXPECT_EQ(preferences.GetText("題名\t\\n"), "one\ntwo\\\r\t三");
    EXPECT_FALSE(preferences.Has("gone"));
}

}  // namespace
}  // namespace tarnwick::host
