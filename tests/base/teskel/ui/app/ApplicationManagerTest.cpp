/*
 * Switches between registered applications in one process and reads records that belong to another
 * application. The first test boots back and forth in a frame loop and checks that each start is
 * fresh, with root folder and static fields as at the beginning. The second writes records of a
 * registered plugin under several keys and checks that the program's own folder and key are in
 * force again afterwards. Both rely on process-wide state, so applications have to be registered
 * before they are booted or asked.
 */
#include "base/teskel/ui/app/ApplicationManager.h"

#include <gmock/gmock.h>

#include <algorithm>

#include "base/common/cfg/Config.h"
#include "base/teskel/io/RecordStore.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/util/codec/Encrypter.h"
#include "base/teskel/util/diagnostics/VeltoException.h"
#include "host/Log.h"
#include "host/files/Files.h"
#include "tests/NoDisplay.h"
#include "tests/TemporaryFolder.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using common::cfg::Config;
using io::RecordStore;
using testing::ElementsAre;
using util::Encrypter;
using util::SecureByteArray;

std::string started;  // the applications, in order

// The letter makes each exhibit a type of its own and signs its entry in the starting order.
template <char kName>
struct Exhibit : IApplication {
    void OnAwake() override { started += kName; }
    void OnUpdate() override {}
    void OnDraw() override {}

    static std::shared_ptr<host::Application> Make() {
        const auto application = std::make_shared<Exhibit>();
        // This pointer shares ownership of the whole exhibit but points to its callbacks, so the
        // exhibit lives as long as the loop holds them.
        return {application, &application->Callbacks()};
    }
};

class Guests : public Object {
public:
    static const TypeInfo& Type() {
        // The description binds the names to the static fields themselves, which is how they can
        // be saved and restored from outside. A static field left out here would not be restored.
        static const TypeInfo type = TypeInfo::Class<Guests>(u"museum.Guests")
                                         .StaticField(u"rooms_", rooms_)
                                         .StaticField(u"last_", last_);
        return type;
    }
    const TypeInfo* GetType() const override { return &Type(); }

    // One filled and one null inner array, so that restoring has to handle both.
    static inline Array<Array<int32_t>> rooms_ =
        Array<Array<int32_t>>::Of({Array<int32_t>::Of({1, 2}), nullptr});
    static inline Ref<Guests> last_ = New<Guests>();
};

TEST(ApplicationManagerTest, AnotherApplicationTakesThePlaceOfTheRootAndAlwaysBeginsAnew) {
    ApplicationManager::Regist({u"game", Exhibit<'g'>::Make});
    // The last part lists the types whose static fields belong to this application.
    ApplicationManager::Regist({u"museum", Exhibit<'m'>::Make, nullptr, {&Guests::Type()}});
    IApplication::TerminateCheckEnable = false;  // there are no forms
    Config::MULTIPLE_PACKAGE = true;
    const Ref<Guests> first = Guests::last_;
    ApplicationManager::RestoreStaticFields(u"museum");  // there is nothing yet, and it stays so
    {
        NoDisplay display;
        host::FrameLoop loop(Exhibit<'g'>::Make(), display);
        loop.Frame();
        // An unregistered name fails in the call itself, without waiting for a frame.
        EXPECT_THROW(ApplicationManager::Boot(u"zoo", BootFlags::Default), InvalidOperationException);
        // The first round spoils the static fields at its end, so the second shows whether booting
        // restores them.
        for (int round = 0; round < 2; round++) {
            ApplicationManager::Boot(u"museum", 7, BootFlags::Default | BootFlags::AdMob);
            // The switch is checked after a frame, since the loop has to replace the running
            // application.
            loop.Frame();
            EXPECT_FALSE(ApplicationManager::IsRootApplication());
            EXPECT_EQ(ApplicationManager::BootArg(), 7);
            EXPECT_EQ(Config::ROOT_FOLDER, u"museum/");
            // The number was overwritten inside the array, so keeping a reference to the array
            // would not be enough: its contents have to be saved too. The object in last_ has to
            // be the very same one, not a copy.
            EXPECT_THAT(Guests::rooms_[0].Span(), ElementsAre(1, 2));
            EXPECT_TRUE(Guests::rooms_[1].IsNull());
            EXPECT_EQ(Guests::last_, first);
            Guests::rooms_[0][1] = 5;
            Guests::rooms_[1] = Array<int32_t>(3);
            Guests::last_ = nullptr;

            ApplicationManager::Boot(u"", BootFlags::Default);
            loop.Frame();
            EXPECT_TRUE(ApplicationManager::IsRootApplication());
            // Only Default was passed, so the manager sets this flag itself.
            EXPECT_TRUE(HasFlag(ApplicationManager::BootFlag(), BootFlags::BackToRoot));
            EXPECT_EQ(Config::ROOT_FOLDER, u"");
        }
    }
    // One start of the root, then a museum and a new root in each of two rounds: 1 + 2 * 2 = 5
    // letters.
    EXPECT_EQ(started, "gmgmg");
    Config::MULTIPLE_PACKAGE = false;
    IApplication::TerminateCheckEnable = true;
}

// Tells which folder was the root folder when it was asked.
struct Plugin : plugin::IContainerPlugin {
    // Returns the folder at the time of the call, which shows that the manager switches to the
    // plugin's folder before asking it.
    std::map<String, Value> GetGamePlayData(const std::vector<String>& arguments) override {
        return {{arguments.at(0), Config::ROOT_FOLDER}};
    }
    Ref<SecureByteArray> GetEncryptionKey() override {
        return SecureByteArray::ValueOf(Bytes::Of({1, 2, 3}));
    }
};

TEST(ApplicationManagerTest, RecordsOfOthersAreReachedUnderTheirKeys) {
    std::string log;
    host::SetLogSink([&](std::string_view line) { log += line; });
    const TemporaryFolder data;
    host::Files::SetDataFolder(data);
    Encrypter::SetEncryptionKey(Bytes::Of({9}));
    RecordStore::Setup();
    // Written under the program's own folder and key, and read again at the end to show that both
    // came back.
    RecordStore::WriteRecord(0, 0, Bytes::Of({42}));
    ApplicationManager::Regist({u"library", nullptr, New<Plugin>()});
    // Reading for an unknown name gives a null result, whereas booting one throws.
    EXPECT_TRUE(ApplicationManager::ReadSystemRecord(u"zoo").IsNull());
    EXPECT_EQ(ApplicationManager::GetGamePlayData(u"library", {u"where"}).at(u"where"), Value(u"library/"));

    // Two records; the second was written by another application.
    const Bytes block = Bytes::Of({0, 0, 0, 2, 0, 0, 0, 1, 7, 0, 0, 0, 2, 8, 9});
    // Numbers in the block are four bytes, highest first: a count of 2, then length 1 with {7} and
    // length 2 with {8, 9}, 15 bytes in all.
    ApplicationManager::WriteSystemRecord(u"library", block);
    const auto writeSecond = [](const Bytes& key) {
        // Replaces only the second record, with the same contents under a different key, so the
        // store now holds records under two keys.
        RecordStore::OpenRecordStore(0, u"library", key).WriteRecord(1, Bytes::Of({8, 9}));
    };
    writeSecond(Bytes::Of({4, 5}));
    // The key {4, 5} is not registered yet, so the second record can't be read and the whole call
    // fails.
    EXPECT_THROW(ApplicationManager::ReadSystemRecord(u"library"), util::IllegalFileException);
    ApplicationManager::RegisterEncryptionKey(u"library");
    ApplicationManager::RegisterEncryptionKey(u"archive", SecureByteArray::ValueOf(Bytes::Of({4, 5})));
    // The search goes from a key to the name it was registered under.
    EXPECT_EQ(ApplicationManager::SearchKeyAssembly(Bytes::Of({4, 5})), u"archive");
    EXPECT_NO_THROW(ApplicationManager::RegisterEncryptionKey(nullptr, SecureByteArray::ValueOf(Bytes(1))));
    // With the key of "archive" known, the second record opens and the block comes back byte for
    // byte. The log names the owner of that key beside the library.
    EXPECT_TRUE(std::ranges::equal(ApplicationManager::ReadSystemRecord(u"library"), block));
    EXPECT_NE(log.find("library「archive」"), std::string::npos);

    // Whatever happened, folder and key are the program's own again.
    EXPECT_THROW(ApplicationManager::WriteSystemRecord(u"library", Bytes::Of({0, 0, 0, 9})), Exception);
    // The block announced nine records and held none, so the write failed after the manager had
    // begun to work for the library. Reading the 42 needs the program's own folder and key, so
    // both were restored despite the exception.
    EXPECT_THAT(RecordStore::ReadRecord(0, 0).Span(), ElementsAre(42));
    Encrypter::SetEncryptionKey(Bytes::Of({0}));
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
