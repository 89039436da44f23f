/*
 * Exercises the file storage and the per-application preferences against real files in a temporary
 * data folder. Most tests open a Storage for one medium, write through it or through the static
 * calls, and then look at the result from the other side or through Files. The settings in Config
 * and the installed device are shared by the whole process, so a test that changes them relies on
 * the fixture or on its own last lines to put them back. The choice of folder on a phone is tried
 * in child processes, whose exit code carries the verdict.
 */
#include "base/teskel/io/Storage.h"

#include <gmock/gmock.h>
#include <sys/stat.h>
#include <unistd.h>

#include "base/common/cfg/Config.h"
#include "base/teskel/io/PlayerPrefs.h"
#include "host/device/Device.h"
#include "host/files/Files.h"
#include "host/files/Preferences.h"
#include "tests/TemporaryFolder.h"

namespace tarnwick::velto::teskel::io {
namespace {

using common::cfg::Config;
using host::Files;
using testing::ElementsAre;

class StorageTest : public testing::Test {
protected:
    // Members are built before this body runs, so folder_ already exists when the data folder is
    // pointed at it.
    StorageTest() { Files::SetDataFolder(folder_); }
    ~StorageTest() override {
        // These settings are static and outlive the test. Resetting them in the destructor also
        // covers tests that leave early or fail halfway.
        Config::ROOT_FOLDER = u"";
        Config::MULTIPLE_PACKAGE = false;
        Config::USE_HEAP_STORAGE = true;
    }

    const TemporaryFolder folder_;
};

TEST_F(StorageTest, EachApplicationHasItsFolder) {
    const String data = String::FromUtf8(folder_.Path());
    EXPECT_EQ(Storage::Open(Storage::MEDIA_RECORDSTORE, true)->Folder(), data + u"/rs/");
    EXPECT_EQ(Storage::Open(Storage::MEDIA_DATAFOLDER, true, u"b")->Folder(), data + u"/files/b");
    // The root folder is appended to the folder of the medium and its closing slash is dropped:
    // "/rs/" with "a/" becomes "/rs/a".
    Config::ROOT_FOLDER = u"a/";
    EXPECT_EQ(Storage::Open(Storage::MEDIA_RECORDSTORE, true)->Folder(), data + u"/rs/a");
    // The heap has no place on disk, so its folder is the null string, not an empty one.
    EXPECT_TRUE(Storage::GetFolder(Storage::MEDIA_HEAP).IsNull());

    // A medium that cannot be opened gives a null reference, and so does the unknown number 5.
    // Only the heap that is switched off throws.
    EXPECT_FALSE(Storage::Open(Storage::MEDIA_MEMORY, false));
    EXPECT_FALSE(Storage::Open(5, false));
    Config::USE_HEAP_STORAGE = false;
    EXPECT_THROW(Storage::Open(Storage::MEDIA_HEAP, false), IOException);
}

TEST_F(StorageTest, AFolderMayHaveANameThatNoTextCanHold) {
    // The single byte E9 at the end is not valid UTF-8, so a trip through String would lose it.
    // The path is therefore kept as a std::string here.
    const std::string data = folder_ / "jos\xE9";
    Files::SetDataFolder(data);
    const Ref<Storage> records = Storage::Open(Storage::MEDIA_RECORDSTORE, true);
    records->Write(u"0001", Bytes(3));
    EXPECT_EQ(records->GetFiles().Length(), 1);
    EXPECT_EQ(Files::Length(data + "/rs/0001"), 3);
    // A second folder would show up here if the name had been converted on the way and the record
    // written beside the intended place.
    EXPECT_EQ(Files::ListFolders(folder_).size(), 1u);
}

// What holds on every medium that can be written.
TEST_F(StorageTest, FilesAreWrittenReadListedAndDeleted) {
    for (const int32_t media : {Storage::MEDIA_DATAFOLDER, Storage::MEDIA_HEAP, Storage::MEDIA_RECORDSTORE}) {
        SCOPED_TRACE(media);
        const Ref<Storage> storage = Storage::Open(media, false);
        // An absent file is no error: reading gives null, the size is -1, and deleting does
        // nothing.
        EXPECT_EQ(storage->GetFiles().Length(), 0);
        EXPECT_TRUE(storage->Read(u"a").IsNull());
        EXPECT_EQ(storage->GetSize(u"a"), -1);
        storage->Delete(u"a");

        storage->Write(u"a", Bytes::Of({1, 2}));
        // A name ending in .gif is kept under .png, so both spellings reach the same file. It is
        // written as x/b.gif, listed as x/b.png, found by the first name and deleted by the
        // second.
        storage->Write(u"x/b.gif", Bytes::Of({3}));
        // The static call writes to the same place as the open storage and replaces the file
        // whole: two bytes become three, and the size below follows.
        Storage::Write(media, false, u"a", Bytes::Of({4, 5, 6}));
        const Array<String> files = storage->GetFiles();
        EXPECT_EQ(std::vector<String>(files.begin(), files.end()), (std::vector<String>{u"a", u"x/b.png"}));
        EXPECT_THAT(Storage::Read(media, false, u"a").Span(), ElementsAre(4, 5, 6));
        EXPECT_EQ(storage->GetSize(u"a"), 3);
        EXPECT_TRUE(Storage::Exists(media, u"x/b.gif"));
        Storage::Delete(media, u"x/b.png");
        EXPECT_FALSE(storage->Exists(u"x/b.gif"));
        // Leaves the medium empty again. The heap does not lie in the temporary folder, so nothing
        // else here would clear it.
        storage->Delete(u"a");
    }
}

TEST_F(StorageTest, TheHeapHoldsTheArrayItself) {
    const Bytes data = Bytes::Of({1});
    Storage::Write(Storage::MEDIA_HEAP, false, u"a", data);
    // Changed after the write on purpose: a stored copy would still hold 1 and differ from data
    // below.
    data[0] = 2;
    EXPECT_EQ(Storage::Read(Storage::MEDIA_HEAP, false, u"a"), data);
    Storage::Delete(Storage::MEDIA_HEAP, u"a");
}

TEST_F(StorageTest, FoldersAndWholePaths) {
    const Ref<Storage> storage = Storage::Open(Storage::MEDIA_DATAFOLDER, false);
    EXPECT_FALSE(storage->Exists(u"x/y/"));
    // A closing slash makes the name a folder, and null data then creates just that. Without the
    // slash, null data creates an empty file, which reads as length 0 and not as null.
    storage->Write(u"x/y/", nullptr);
    storage->Write(u"x/empty", nullptr);
    EXPECT_TRUE(storage->Exists(u"x/y/"));
    EXPECT_EQ(storage->Read(u"x/empty").Length(), 0);
    // The folder goes with all it holds, here the folder y and the file empty.
    storage->Delete(u"x/");
    EXPECT_FALSE(storage->Exists(u"x/"));

    const String elsewhere = String::FromUtf8(folder_ / "elsewhere");
    // A whole path is taken as it stands and not placed below the folder of the storage.
    storage->Write(elsewhere, Bytes::Of({1}));
    EXPECT_EQ(Files::Read(folder_ / "elsewhere"), host::Bytes{1});

    // Names that climb out of the storage or mean its own folder are refused. In x/../../elsewhere
    // the first step back only undoes x, the second leaves the folder and would reach the file
    // written above.
    for (const String& name :
         std::initializer_list<String>{u"../elsewhere", u"x/../../elsewhere", u"..", u"", u"/", u"//"}) {
        EXPECT_THROW(storage->Delete(name), ArgumentException) << name.ToUtf8();
        EXPECT_THROW(storage->Read(name), ArgumentException) << name.ToUtf8();
    }
    EXPECT_TRUE(Files::Exists(folder_ / "elsewhere"));
    storage->Close();
    // A closed storage can no longer be used, even for a write without data.
    EXPECT_THROW(storage->Write(u"a", nullptr), NullReferenceException);
}

// Acts as the installed device for as long as it lives and leaves none installed afterwards, so
// two of them must not overlap.
struct PhoneOfUser : host::Device {
    PhoneOfUser() { Install(this); }
    ~PhoneOfUser() override { Install(nullptr); }
    bool IsPhone() override { return true; }
    int64_t UserSerialNumber() override { return user; }

    int64_t user = 0;
};

TEST_F(StorageTest, EachUserOfAPhoneHasHisFolder) {
    PhoneOfUser phone;
    phone.user = 10;
    // The package name P is taken out of this path. The folders that follow from it have no
    // leading slash, which lets FindFolderOnPhone replace the root of the phone by a change of
    // directory.
    Files::SetDataFolder("/storage/Android/data/P/files");
    EXPECT_EQ(Storage::GetFolder(Storage::MEDIA_RECORDSTORE), u"data/data/P/rs");
    Config::MULTI_USER_ENABLE = true;
    EXPECT_EQ(Storage::GetFolder(Storage::MEDIA_DATAFOLDER), u"data/user/10/P/files");
    // User 0 keeps the plain data/data path even with several users enabled; only other users get
    // data/user and their number.
    phone.user = 0;
    EXPECT_EQ(Storage::GetFolder(Storage::MEDIA_DATAFOLDER), u"data/data/P/files");
    // The fixture does not restore this setting, so the test does.
    Config::MULTI_USER_ENABLE = false;
}

// Ends the process, which must be a new one, because what the first run finds holds. `root` stands for the
// root folder of a phone.
[[noreturn]] void FindFolderOnPhone(const std::string& root, bool writable, const String& expected) {
    const PhoneOfUser phone;
    const std::string data = root + "/Android/data/P/files";
    const std::string records = root + "/data/data/P/rs";
    Files::SetDataFolder(data);
    Files::CreateFolder(data);
    Files::CreateFolder(records);
    ::chmod(data.c_str(), 0777);
    ::chmod(records.c_str(), writable ? 0777 : 0555);
    // The superuser may write in spite of the mode 0555, so the refusal would never be seen. The
    // process takes on another effective user for the checks.
    const uid_t user = ::geteuid();
    bool right = ::chdir(root.c_str()) == 0 && (user != 0 || ::seteuid(65534) == 0);

    right = right && Storage::Open(Storage::MEDIA_RECORDSTORE, true)->Folder() == expected;
    const std::string own = std::getenv("TARNWICK_DATA");  // of this process
    // The choice is remembered as 1 for the private folder and 0 for the shared one. The default
    // -1 tells a missing entry from both.
    const host::Preferences stored(own + "/preferences.txt");
    right = right && stored.GetInt("_storage_path", -1) == (writable ? 1 : 0);

    // The former user comes back first, since the other one may lack the right to change modes and
    // delete. Because _exit runs no destructors, both trees are removed by hand.
    right = right && ::seteuid(user) == 0;
    ::chmod(records.c_str(), 0777);
    Files::DeleteTree(root);
    Files::DeleteTree(own);
    ::_exit(right ? 0 : 1);
}

TEST_F(StorageTest, RecordsGoWhereThePhoneLetsThem) {
    const String shared = String::FromUtf8(folder_.Path()) + u"/Android/data/P/files/rs/";
    // Each run has a child process to itself. The first one deletes the whole tree under folder_,
    // and the second builds it anew.
    EXPECT_EXIT(FindFolderOnPhone(folder_, true, u"data/data/P/rs/"), testing::ExitedWithCode(0), "");
    EXPECT_EXIT(FindFolderOnPhone(folder_, false, shared), testing::ExitedWithCode(0), "");
}

TEST_F(StorageTest, NamesOfOldCards) {
    // Up to eight characters before the dot and up to three after it. An empty ending passes, as
    // in "a.", but an empty beginning does not, as in ".a".
    for (const String& name :
         std::initializer_list<String>{u"a", u"12345678", u"12345678.123", u"a.b.c", u"a."})
        EXPECT_TRUE(Storage::_filenameCheck(name)) << name.ToUtf8();
    for (const String& name : std::initializer_list<String>{u"", u"123456789", u".a", u"a.1234"})
        EXPECT_FALSE(Storage::_filenameCheck(name)) << name.ToUtf8();
}

TEST_F(StorageTest, PreferencesCarryTheNameOfTheApplication) {
    EXPECT_EQ(PlayerPrefs::GetKey(u"k"), u"k");
    PlayerPrefs::SetInt(u"@IO_TEST", 3);
    // Deleting everything would hit the other applications too, so it is refused once several
    // share the store. The setting stays true after this block, and the next checks need it.
    EXPECT_THROW(
        {
            Config::MULTIPLE_PACKAGE = true;
            PlayerPrefs::DeleteAll();
        },
        NotSupportedException);
    // Without a root folder the prefix is "root_". Otherwise the slashes turn into underscores:
    // "a/b/" and "k" give "a_b_k".
    EXPECT_EQ(PlayerPrefs::GetKey(u"k"), u"root_k");
    Config::ROOT_FOLDER = u"a/b/";
    EXPECT_EQ(PlayerPrefs::GetKey(u"k"), u"a_b_k");
    // The 3 stored above lies under the bare key, out of sight while keys carry a prefix.
    EXPECT_FALSE(PlayerPrefs::HasKey(u"@IO_TEST"));
    EXPECT_TRUE(PlayerPrefs::GetString(u"@IO_TEST", nullptr).IsNull());
    PlayerPrefs::SetString(u"@IO_TEST", u"空港");
    EXPECT_EQ(PlayerPrefs::GetString(u"@IO_TEST"), u"空港");
    PlayerPrefs::DeleteKey(u"@IO_TEST");

    Config::ROOT_FOLDER = u"";
    Config::MULTIPLE_PACKAGE = false;
    EXPECT_EQ(PlayerPrefs::GetInt(u"@IO_TEST"), 3);
    // The key exists but holds an int, so asking for a float gives the default.
    EXPECT_EQ(PlayerPrefs::GetFloat(u"@IO_TEST", 0.5f), 0.5f);
    PlayerPrefs::DeleteKey(u"@IO_TEST");
    EXPECT_EQ(PlayerPrefs::GetInt(u"@IO_TEST", 7), 7);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::io
