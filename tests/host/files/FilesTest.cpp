/*
 * Writes, reads, lists, links and deletes real files in a temporary folder, and tries out the
 * folder lock, the assets and the preferences that are kept in files. Two of the tests fork a
 * second process and kill it, to see what is left on the disk and whether a lock is free again.
 * The others work in one process. A missing file is an empty result throughout, while something
 * that cannot be read as a file of reasonable size throws.
 */
#include "host/files/Files.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <optional>
#include <thread>

#include "host/files/FolderLock.h"
#include "host/files/Preferences.h"
#include "tests/TemporaryFolder.h"

namespace tarnwick::host {
namespace {

class FilesTest : public testing::Test {
protected:
    const TemporaryFolder folder_;
};

TEST_F(FilesTest, WritesReadsListsAndDeletes) {
    // The folders rs and a do not exist yet, so Write has to make them. The name also has letters
    // outside ASCII.
    const std::string file = folder_ / "rs/a/空港.dat";
    EXPECT_FALSE(Files::Read(file));
    EXPECT_EQ(Files::Length(file), -1);
    Files::Write(file, Bytes{1, 2, 3});
    Files::Write(folder_ / "rs/empty", {});
    EXPECT_EQ(Files::Read(file), (Bytes{1, 2, 3}));
    // A file without content gives empty Bytes, unlike a missing one, which gives no value.
    EXPECT_EQ(Files::Read(folder_ / "rs/empty"), Bytes{});
    EXPECT_FALSE(Files::Exists(folder_ / "rs"));
    EXPECT_EQ(Files::Read(folder_ / "rs"), std::nullopt);
    // Deleting a folder does nothing, as the list on the next line shows: both files are still
    // there, sorted and named relative to the folder.
    Files::Delete(folder_ / "rs");
    EXPECT_EQ(Files::ListTree(folder_), (std::vector<std::string>{"rs/a/空港.dat", "rs/empty"}));
    EXPECT_EQ(Files::ListFolders(folder_ / "rs"), std::vector<std::string>{"a"});
    EXPECT_TRUE(Files::ListTree(folder_ / "none").empty());
    EXPECT_THROW(Files::Write(folder_ / "rs", Bytes{1}), FileError);
    Files::Delete(file);
    // Deleting what is already gone is no error.
    Files::Delete(file);
    EXPECT_FALSE(Files::Exists(file));
}

// A writer is killed again and again; what it leaves is always one whole content, and no half file is listed.
TEST_F(FilesTest, AKilledWriterLeavesOldOrNew) {
    const std::string file = folder_ / "save";
    Files::Write(file, Bytes(300'000, 0));
    for (int round = 0; round < 20; ++round) {
        const pid_t writer = ::fork();
        if (writer == 0) {
            // The loop has no end, so the child leaves it by the kill alone and never runs the
            // destructor that belongs to the parent's temporary folder.
            for (uint8_t i = 0;; ++i)
                Files::Write(file, Bytes(300'000, i));
        }
        // The wait grows from 3 to 22 ms, so that the kills strike at different moments of a
        // write.
        std::this_thread::sleep_for(std::chrono::milliseconds(3 + round));
        ::kill(writer, SIGKILL);
        ::waitpid(writer, nullptr, 0);
        const Bytes data = Files::Read(file).value();
        // Each write uses one value for all its bytes, so a single differing byte would show a mix
        // of two contents; a short file would fail by its length.
        ASSERT_EQ(data, Bytes(300'000, data.at(0)));
    }
    EXPECT_EQ(Files::ListTree(folder_), std::vector<std::string>{"save"});
    Files::Delete(file);
    // ListTree leaves half files out, so the folder itself is asked whether any of them are still
    // there once the file is deleted.
    EXPECT_TRUE(std::filesystem::is_empty(folder_.Path()));
}

TEST_F(FilesTest, WhatAnotherUsersKilledWriteHasLeftIsNoHindrance) {
    const std::string file = folder_ / "save", link = file + ".new~";
    Files::Write(file, Bytes{1});
    // Something already stands beside the file under the name with ".new~". Write must neither
    // fail because of it nor write through the link.
    std::filesystem::create_symlink("/proc/version", link);  // nobody can write there, not even root
    Files::Write(file, Bytes{2});
    EXPECT_EQ(Files::Read(file), Bytes{2});
    EXPECT_FALSE(std::filesystem::is_symlink(file));
}

TEST_F(FilesTest, WhatIsNoFileOrTooLargeIsRefusedAtOnce) {
    const std::string pipe = folder_ / "pipe", huge = folder_ / "huge";
    Files::Write(huge, Bytes{1});
    // The file is stretched to 5 GiB without writing them, so on most file systems it takes hardly
    // any space.
    std::filesystem::resize_file(huge, int64_t{5} << 30);
    // Opening a pipe to read normally waits until somebody writes to it, and /dev/zero never ends.
    // A reader has to look at what it is opening, or this test would hang.
    ASSERT_EQ(::mkfifo(pipe.c_str(), 0600), 0);
    for (const std::string& path : {pipe, huge, std::string("/dev/zero")})
        EXPECT_THROW(Files::Read(path), FileError) << path;
}

TEST_F(FilesTest, ALinkStaysAndItsFileIsWritten) {
    using std::filesystem::create_symlink, std::filesystem::is_symlink;
    Files::Write(folder_ / "cloud/save", Bytes{1});
    Files::CreateFolder(folder_ / "rs");
    create_symlink("../cloud/save", folder_ / "rs/0001");
    // A link to a link: 0002 leads through 0001 to cloud/save. The targets are relative to the
    // folder of the link and not to the working folder.
    create_symlink("0001", folder_ / "rs/0002");
    // The target does not exist yet, so the first write through this link has to create it.
    create_symlink(folder_ / "cloud/new", folder_ / "rs/0003");
    for (const std::string name : {"rs/0002", "rs/0003"}) {
        Files::Write(folder_ / name, Bytes{2});
        EXPECT_TRUE(is_symlink(std::filesystem::path(folder_ / name)));
    }
    Files::Write(folder_ / "rs/waiting", Bytes{3});
    // Renaming onto a link puts the content into the file it leads to: cloud/new holds 3
    // afterwards.
    Files::Rename(folder_ / "rs/waiting", folder_ / "rs/0003");
    EXPECT_EQ(Files::Read(folder_ / "cloud/save"), Bytes{2});
    EXPECT_EQ(Files::Read(folder_ / "cloud/new"), Bytes{3});
    EXPECT_EQ(Files::ListTree(folder_ / "cloud").size(), 2u);

    // The link points to itself. Reading finds no file and does not throw, and a write still
    // leaves a readable one.
    create_symlink("0004", folder_ / "rs/0004");  // leads nowhere
    EXPECT_FALSE(Files::Exists(folder_ / "rs/0004"));
    EXPECT_EQ(Files::Read(folder_ / "rs/0004"), std::nullopt);
    Files::Write(folder_ / "rs/0004", Bytes{4});
    EXPECT_EQ(Files::Read(folder_ / "rs/0004"), Bytes{4});
}

TEST_F(FilesTest, OneProgramHasTheFolderUntilItEndsHoweverItDoes) {
    std::optional<FolderLock> lock(std::in_place, folder_ / "data");
    EXPECT_TRUE(lock->IsHeld());
    // A second lock is refused even within the same process.
    EXPECT_FALSE(FolderLock(folder_ / "data").IsHeld());
    // The lock is given up before the fork, so that the child can take it.
    lock.reset();

    int ready[2];
    ASSERT_EQ(::pipe(ready), 0);
    const pid_t player = ::fork();
    if (player == 0) {
        const FolderLock own(folder_ / "data");
        // The byte goes out after the lock was taken, and the read in the parent waits for it.
        // Without it the parent could ask too early and find the folder free.
        if (::write(ready[1], "!", 1) == 1) ::pause();
        ::_exit(0);
    }
    char byte;
    EXPECT_EQ(::read(ready[0], &byte, 1), 1);
    EXPECT_FALSE(FolderLock(folder_ / "data").IsHeld());
    ::kill(player, SIGKILL);
    ::waitpid(player, nullptr, 0);
    // The killed child ran no destructor, so the lock must be one that the system gives back when
    // a process ends.
    EXPECT_TRUE(FolderLock(folder_ / "data").IsHeld());
}

TEST_F(FilesTest, AssetsAreReadByExactNameOnly) {
    Files::Write(folder_ / "secret", Bytes{9});
    Files::Write(folder_ / "content/Data/a.png", Bytes{1});
    Files::Write(folder_ / "content/Data/a.txt", Bytes{2});
    Assets::SetFolder(folder_ / "content");
    EXPECT_EQ(Assets::Read("Data/a.png"), Bytes{1});
    EXPECT_EQ(Assets::List("Data/"), (std::vector<std::string>{"Data/a.png", "Data/a.txt"}));
    // These differ in case, lack the ending, name a folder or lead out of the content folder,
    // where the file "secret" really exists.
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
        // Tabs, line breaks and backslashes stand in the key and in the value, and they have to
        // come back unchanged from a text file.
        preferences.SetText("題名\t\\n", "one\ntwo\\\r\t三");
        preferences.SetText("gone", "");
        preferences.Save();
        // The entry was already saved once, so the second Save has to take it out of the file and
        // not just add to it.
        preferences.Delete("gone");
        preferences.Save();
        preferences.SetInt("volume", 3);  // never saved
    }
    const Preferences preferences(file);
    EXPECT_TRUE(preferences.Has("@VFW_STARTUP"));
    EXPECT_EQ(preferences.GetInt("", 5), -2'147'483'647);
    EXPECT_EQ(preferences.GetFloat("volume"), 0.1f);
    // The value was saved as a float, so asking for an int gives the default 7. It would be 3 if
    // the unsaved change had reached the file.
    EXPECT_EQ(preferences.GetInt("volume", 7), 7);
    EXPECT_EQ(preferences.GetText("題名\t\\n"), "one\ntwo\\\r\t三");
    EXPECT_FALSE(preferences.Has("gone"));
}

}  // namespace
}  // namespace tarnwick::host
