#include "base/teskel/io/Storage.h"

#include <gmock/gmock.h>
#include <unistd.h>

#include "base/common/cfg/Config.h"
#include "base/teskel/io/PlayerPrefs.h"
#include "host/Files.h"

namespace tarnwick::velto::teskel::io {
namespace {

using common::cfg::Config;
using host::Files;
using testing::ElementsAre;

class StorageTest : public testing::Test {
protected:
    StorageTest() { Files::SetDataFolder(folder_); }
    ~StorageTest() override {
        Config::ROOT_FOLDER = u"";
        Config::MULTIPLE_PACKAGE = false;
        Config::USE_HEAP_STORAGE = true;
        Files::DeleteTree(folder_);
        Files::SetDataFolder("");
    }

    const std::string folder_ = testing::TempDir() + "tarnwick-storage-" + std::to_string(::getpid());
};

TEST_F(StorageTest, EachApplicationHasItsFolder) {
    const String data = String::FromUtf8(folder_);
    EXPECT_EQ(Storage::Open(Storage::MEDIA_RECORDSTORE, true)->Folder(), data + u"/rs/");
    EXPECT_EQ(Storage::Open(Storage::MEDIA_DATAFOLDER, true, u"b")->Folder(), data + u"/files/b");
    Config::ROOT_FOLDER = u"a/";
    EXPECT_EQ(Storage::Open(Storage::MEDIA_RECORDSTORE, true)->Folder(), data + u"/rs/a");
    EXPECT_TRUE(Storage::GetFolder(Storage::MEDIA_HEAP).IsNull());

    EXPECT_FALSE(Storage::Open(Storage::MEDIA_MEMORY, false));
    EXPECT_FALSE(Storage::Open(5, false));
    Config::USE_HEAP_STORAGE = false;
    EXPECT_THROW(Storage::Open(Storage::MEDIA_HEAP, false), IOException);
}

// What holds on every medium that can be written.
TEST_F(StorageTest, FilesAreWrittenReadListedAndDeleted) {
    for (const int32_t media : {Storage::MEDIA_DATAFOLDER, Storage::MEDIA_HEAP, Storage::MEDIA_RECORDSTORE}) {
        SCOPED_TRACE(media);
        const Ref<Storage> storage = Storage::Open(media, false);
        EXPECT_EQ(storage->GetFiles().Length(), 0);
        EXPECT_TRUE(storage->Read(u"a").IsNull());
        EXPECT_EQ(storage->GetSize(u"a"), -1);
        storage->Delete(u"a");

        storage->Write(u"a", Bytes::Of({1, 2}));
        storage->Write(u"x/b.gif", Bytes::Of({3}));
        Storage::Write(media, false, u"a", Bytes::Of({4, 5, 6}));
        const Array<String> files = storage->GetFiles();
        EXPECT_EQ(std::vector<String>(files.begin(), files.end()), (std::vector<String>{u"a", u"x/b.png"}));
        EXPECT_THAT(Storage::Read(media, false, u"a").Span(), ElementsAre(4, 5, 6));
        EXPECT_EQ(storage->GetSize(u"a"), 3);
        EXPECT_TRUE(Storage::Exists(media, u"x/b.gif"));
        Storage::Delete(media, u"x/b.png");
        EXPECT_FALSE(storage->Exists(u"x/b.gif"));
        storage->Delete(u"a");
    }
}

TEST_F(StorageTest, TheHeapHoldsTheArrayItself) {
    const Bytes data = Bytes::Of({1});
    Storage::Write(Storage::MEDIA_HEAP, false, u"a", data);
    data[0] = 2;
    EXPECT_EQ(Storage::Read(Storage::MEDIA_HEAP, false, u"a"), data);
    Storage::Delete(Storage::MEDIA_HEAP, u"a");
}

TEST_F(StorageTest, FoldersAndWholePaths) {
    const Ref<Storage> storage = Storage::Open(Storage::MEDIA_DATAFOLDER, false);
    EXPECT_FALSE(storage->Exists(u"x/y/"));
    storage->Write(u"x/y/", nullptr);
    storage->Write(u"x/empty", nullptr);
    EXPECT_TRUE(storage->Exists(u"x/y/"));
    EXPECT_EQ(storage->Read(u"x/empty").Length(), 0);
    storage->Delete(u"x/");
    EXPECT_FALSE(storage->Exists(u"x/"));

    const String elsewhere = String::FromUtf8(folder_ + "/elsewhere");
    storage->Write(elsewhere, Bytes::Of({1}));
    EXPECT_EQ(Files::Read(folder_ + "/elsewhere"), host::Bytes{1});

    for (const String& name :
         std::initializer_list<String>{u"../elsewhere", u"x/../../elsewhere", u"..", u"", u"/", u"//"}) {
        EXPECT_THROW(storage->Delete(name), ArgumentException) << name.ToUtf8();
        EXPECT_THROW(storage->Read(name), ArgumentException) << name.ToUtf8();
    }
    EXPECT_TRUE(Files::Exists(folder_ + "/elsewhere"));
    storage->Close();
    EXPECT_THROW(storage->Write(u"a", nullptr), NullReferenceException);
}

TEST_F(StorageTest, PreferencesCarryTheNameOfTheApplication) {
    EXPECT_EQ(PlayerPrefs::GetKey(u"k"), u"k");
    PlayerPrefs::SetInt(u"@IO_TEST", 3);
    EXPECT_THROW(
        {
            Config::MULTIPLE_PACKAGE = true;
            PlayerPrefs::DeleteAll();
        },
        NotSupportedException);
    EXPECT_EQ(PlayerPrefs::GetKey(u"k"), u"root_k");
    Config::ROOT_FOLDER = u"a/b/";
    EXPECT_EQ(PlayerPrefs::GetKey(u"k"), u"a_b_k");
    EXPECT_FALSE(PlayerPrefs::HasKey(u"@IO_TEST"));
    EXPECT_TRUE(PlayerPrefs::GetString(u"@IO_TEST", nullptr).IsNull());
    PlayerPrefs::SetString(u"@IO_TEST", u"空港");
    EXPECT_EQ(PlayerPrefs::GetString(u"@IO_TEST"), u"空港");
    PlayerPrefs::DeleteKey(u"@IO_TEST");

    Config::ROOT_FOLDER = u"";
    Config::MULTIPLE_PACKAGE = false;
    EXPECT_EQ(PlayerPrefs::GetInt(u"@IO_TEST"), 3);
    EXPECT_EQ(PlayerPrefs::GetFloat(u"@IO_TEST", 0.5f), 0.5f);
    PlayerPrefs::DeleteKey(u"@IO_TEST");
    EXPECT_EQ(PlayerPrefs::GetInt(u"@IO_TEST", 7), 7);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::io
