/*
 * Checks ResourceLoader, which collects tasks through Add and runs them in StartLoading. A task
 * fills a slot from a folder or a record, or calls a function with a name. Slots are passed by
 * reference and filled later, so they must outlive the loading. The fixture ships one empty pack,
 * which is enough for the folder "road" to load.
 */
#include "base/teskel/util/pack/ResourceLoader.h"

#include <gtest/gtest.h>

#include "base/teskel/io/AssetReader.h"
#include "base/teskel/io/RecordStore.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/resource/ResourceManager.h"
#include "base/teskel/util/pack/JarWriter.h"
#include "host/files/Files.h"
#include "tests/TemporaryFolder.h"

namespace tarnwick::velto::teskel::util {
namespace {

class ResourceLoaderTest : public testing::Test {
protected:
    ResourceLoaderTest() {
        // Makes the test's own thread the UI thread before anything is loaded.
        ui::IApplication::SetUiThread();
        const Bytes pack = JarWriter().ToByteArray();
        host::Files::Write(folder_ / "Data/road.dat", pack.Span());
        host::Assets::SetFolder(folder_);
        io::AssetReader::ForgetFileList();
    }
    ~ResourceLoaderTest() override {
        // Records made by CreateResource are kept statically, so they are cleared for the next
        // test.
        io::RecordStore::SetResourceFiles(nullptr);
        io::AssetReader::ForgetFileList();
    }

    const TemporaryFolder folder_;
    ResourceLoader loader_;
};

TEST_F(ResourceLoaderTest, FillsSlotsFromFoldersAndRecords) {
    const auto kept = New<ui::ResourceManager>(), given = New<ui::ResourceManager>();
    LoadTask::Slot folder, record, full = kept;
    const int32_t road = io::RecordStore::CreateResource(u"road");
    loader_.Add(folder, u"road");
    loader_.Add(record, road, given);
    // This slot is already filled, so its task must leave the old manager in place and still count
    // as done.
    loader_.Add(full, u"road");
    EXPECT_EQ(loader_.Progress(), 0);
    loader_.StartLoading();
    EXPECT_EQ(loader_.Progress(), 100);
    ASSERT_TRUE(folder);
    EXPECT_EQ(folder->GetFolderName(), u"road");
    EXPECT_EQ(record, given);
    EXPECT_EQ(full, kept);
}

TEST_F(ResourceLoaderTest, AnErrorStopsNoOtherTaskAndCanBeRepeated) {
    String calls = u"";
    bool isBroken = true;
    const auto work = [&](const String& name) {
        calls = calls + name;
        if (isBroken && name != u"c") throw Exception(name);
    };
    LoadTask::Slot slot;
    EXPECT_EQ(loader_.Progress(), 0);
    loader_.Add([](const String&) { FAIL() << "was replaced"; }, u"a");
    loader_.Add(slot, 99);
    for (const String& name : {String(u"b"), String(u"c"), String(u"a")})
        loader_.Add(work, name);
    // The slot already has a task for record 99, and adding it again replaces that task. Four
    // tasks remain: a, the slot, b and c.
    loader_.Add(slot, u"road");
    try {
        loader_.StartLoading();
        FAIL() << "no error";
    } catch (const Exception& error) {
        EXPECT_EQ(error.Message(), u"a");  // the first in the list, where the replaced one was
    }
    // The error of a is kept until the others have run, so b and c are called too and the slot
    // gets filled.
    EXPECT_EQ(calls, u"abc");
    EXPECT_TRUE(slot);
    // The slot and c are done while a and b failed, so 2 of 4 gives 50.
    EXPECT_EQ(loader_.Progress(), 50);

    isBroken = false;
    loader_.StartLoading();
    // Only the failed tasks run again, in their old order, which adds "ab" to "abc".
    EXPECT_EQ(calls, u"abcab");
    EXPECT_EQ(loader_.Progress(), 100);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::util
