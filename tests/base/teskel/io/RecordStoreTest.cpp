/*
 * Checks the store that keeps numbered saves as files: their layout and naming, how damage is
 * noticed, and that a save survives a killed process, a full disk or a read-only folder. The
 * fixture points the data folder at a temporary one, runs Setup() and opens store 0. The tests
 * then go through saves_ or the static functions and look at the files under rs/ directly. A save
 * is written to a file of its own before it takes its final name, and older ones live on as
 * _backup or _kept copies. Config is static, so tests that change it set it back.
 */
#include "base/teskel/io/RecordStore.h"

#include <gmock/gmock.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <map>
#include <random>
#include <thread>

#include "base/common/cfg/Config.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/ui/app/Dialog.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/util/codec/CRC64.h"
#include "base/teskel/util/codec/Encrypter.h"
#include "base/teskel/util/diagnostics/VeltoException.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "host/device/Device.h"
#include "host/files/Files.h"
#include "tests/TemporaryFolder.h"

namespace tarnwick::velto::teskel::io {
namespace {

using common::cfg::Config;
using host::Files;
using testing::ElementsAre;
using testing::HasSubstr;
using util::Encrypter;
using util::IllegalFileException;
using util::NotPermitException;
using util::StreamUtil;

Bytes Filled(int32_t length, uint8_t value) {
    const Bytes data(length);
    std::fill(data.begin(), data.end(), value);
    return data;
}

std::vector<uint8_t> Content(const Bytes& data) {
    return {data.begin(), data.end()};
}

class RecordStoreTest : public testing::Test {
protected:
    ~RecordStoreTest() override { RecordStore::SetResourceFiles(nullptr); }

    void Put(const std::string& name, const host::Bytes& data) const { Files::Write(Path(name), data); }
    host::Bytes Get(const std::string& name) const { return Files::Read(Path(name)).value(); }
    std::string Path(const std::string& name) const { return folder_ / "rs/" + name; }

    const TemporaryFolder folder_;
    // Depends on the order of the members: folder_ has to exist before this initializer uses it.
    // The data folder must be set before Setup() and the opening, or they would work in another
    // place.
    const RecordStore saves_ = [this] {
        Files::SetDataFolder(folder_);
        RecordStore::Setup();
        return RecordStore::OpenRecordStore(0);
    }();
};

TEST_F(RecordStoreTest, ARecordIsAnEncipheredChecksumAndPayload) {
    const Bytes key = Bytes::Of({0x55});
    const RecordStore own = RecordStore::OpenRecordStore(0, nullptr, key);
    own.WriteRecord(12, Bytes::Of({1, 2, 3}));
    const Bytes file = Bytes::Of(std::span<const uint8_t>(Get("0012")));
    Encrypter::Decode(file, key);
    EXPECT_EQ(Content(file), Content(util::CRC64::AddTo(Bytes::Of({1, 2, 3}))));
    EXPECT_THAT(Content(own.ReadRecord(12)), ElementsAre(1, 2, 3));
    EXPECT_THROW(saves_.ReadRecord(12), IllegalFileException);  // another key
    // The size is that of the file: 8 bytes of checksum and 3 of payload.
    EXPECT_EQ(saves_.GetRecordSize(12), 11);

    // This overload takes the pieces away from the caller, so big[0] is null after the call.
    const auto big = Array<Bytes>::Of({Filled(100'000, 7)});
    saves_.WriteRecord(1, big);
    EXPECT_TRUE(big[0].IsNull());
    EXPECT_EQ(Content(RecordStore::ReadRecord(0, 1)), Content(Filled(100'000, 7)));
    EXPECT_THROW(saves_.WriteRecord(1, Bytes()), NullReferenceException);
    EXPECT_EQ(saves_.ReadRecord(1).Length(), 100'000);
}

TEST_F(RecordStoreTest, EmptyAndMissingRecordsReadAsEmpty) {
    RecordStore::WriteRecord(0, 0, Bytes(0));
    EXPECT_EQ(saves_.GetRecordSize(0), 8);
    // The 100 doesn't show as a length: the new record has 0 bytes, not even a checksum. A missing
    // one has size -1, yet both read as empty.
    EXPECT_EQ(saves_.AddRecord(100), 1);
    EXPECT_EQ(saves_.GetRecordSize(1), 0);
    EXPECT_EQ(saves_.AddRecord(Bytes::Of({5})), 2);
    EXPECT_FALSE(saves_.ExistRecord(3));
    EXPECT_EQ(saves_.GetRecordSize(3), -1);
    for (const int32_t record : {0, 1, 3})
        EXPECT_EQ(saves_.ReadRecord(record).Length(), 0) << record;
    saves_.RemoveLastRecord();
    EXPECT_EQ(saves_.GetNumRecords(), 2);
}

TEST_F(RecordStoreTest, RecordsAreCountedByTheirNames) {
    EXPECT_EQ(saves_.GetNumRecords(), 0);
    // The count is the highest record number plus one, so a stray 9 would give 10. None of these
    // belongs to store 0: a backup, record 7 of store 1, a name broken by an underscore, a file in
    // a subfolder and a number too large for an int32_t.
    for (const char* other : {"0009_backup", "1007", "0_8", "old/0006", "00099999999999"}) {
        Put(other, {1});
        EXPECT_EQ(saves_.GetNumRecords(), 0) << other;
    }
    Put("01000", {1});  // counts as record 0
    EXPECT_EQ(saves_.GetNumRecords(), 1);
    Put("0003", {1});
    EXPECT_EQ(saves_.GetNumRecords(), 4);
    EXPECT_EQ(RecordStore::OpenRecordStore(1).GetNumRecords(), 8);
    EXPECT_EQ(RecordStore::GetFileName(0, 1234), u"01234");

    Put("0999", {1});
    EXPECT_THROW(saves_.AddRecord(0), IOException);  // its number would be that of record 0
    // Clears the whole folder, including the backup, the subfolder and record 7 of store 1.
    saves_.RemoveAllRecord();
    EXPECT_TRUE(Files::ListTree(folder_ / "rs").empty());
}

// Whatever happens to a stored byte is noticed, the file stays for a closer look, and the backup takes over.
TEST_F(RecordStoreTest, DamageIsFoundAndTheBackupTakesOver) {
    EXPECT_FALSE(RecordStore::Backup(0, 1));
    saves_.WriteRecord(1, Bytes::Of({10, 20, 30, 40}));
    EXPECT_TRUE(RecordStore::Backup(0, 1));
    const host::Bytes good = Get("0001");
    EXPECT_EQ(Get("0001_backup"), good);

    for (size_t i = 0; i < good.size(); ++i) {
        host::Bytes flipped = good;
        flipped[i] ^= 0x10;
        Put("0001", flipped);
        EXPECT_THROW(saves_.ReadRecord(1), IllegalFileException) << i;
        EXPECT_EQ(Get("0001"), flipped);
        // Cut to 0 bytes the file would be an empty record, which reads as empty and doesn't count
        // as damage.
        if (i == 0) continue;
        Put("0001", host::Bytes(good.begin(), good.begin() + static_cast<std::ptrdiff_t>(i)));
        EXPECT_THROW(saves_.ReadRecord(1), IllegalFileException) << "cut to " << i;
    }

    EXPECT_TRUE(RecordStore::ExistBackup(0, 1));
    // Moves the backup over the record, so it works once; the second call finds none and changes
    // nothing.
    EXPECT_TRUE(RecordStore::Restore(0, 1));
    EXPECT_THAT(Content(saves_.ReadRecord(1)), ElementsAre(10, 20, 30, 40));
    EXPECT_FALSE(RecordStore::ExistBackup(0, 1));
    EXPECT_FALSE(RecordStore::Restore(0, 1));
    EXPECT_THAT(Content(saves_.ReadRecord(1)), ElementsAre(10, 20, 30, 40));

    EXPECT_TRUE(RecordStore::Backup(0, 1));
    Put("0001", {});
    EXPECT_FALSE(RecordStore::Backup(0, 1));
    EXPECT_EQ(Get("0001_backup"), good);  // an empty record is no reason to lose it
}

TEST_F(RecordStoreTest, AllRecordsTravelInOneBlock) {
    saves_.WriteRecord(0, Bytes::Of({1}));
    saves_.WriteRecord(5, Filled(5000, 7));
    const auto exclude = Array<int32_t>::Of({0});
    const Bytes plain = RecordStore::ReadAllRecords(exclude, false);
    const Bytes packed = RecordStore::ReadAllRecords(nullptr, true);
    EXPECT_EQ(plain[0], 0);
    EXPECT_EQ(packed[0], 1);
    EXPECT_LT(packed.Length(), 2000);

    saves_.RemoveAllRecord();
    saves_.WriteRecord(0, Bytes::Of({9}));
    // This block was read without record 0, so the 9 survives. Numbers 1 to 4 are not in it
    // either, yet the count is 5 + 1 = 6.
    RecordStore::WriteAllRecords(plain);
    EXPECT_EQ(saves_.GetNumRecords(), 6);
    EXPECT_THAT(Content(saves_.ReadRecord(0)), ElementsAre(9));
    EXPECT_EQ(saves_.ReadRecord(4).Length(), 0);
    EXPECT_EQ(Content(saves_.ReadRecord(5)), Content(Filled(5000, 7)));
    RecordStore::WriteAllRecords(packed);
    EXPECT_THAT(Content(saves_.ReadRecord(0)), ElementsAre(1));
}

TEST_F(RecordStoreTest, ADamagedBlockChangesNothing) {
    saves_.WriteRecord(0, Bytes::Of({9}));
    // The leading 0 says that the block isn't packed. Record number and length follow as four
    // bytes each, high byte first, then the payload.
    const std::vector<uint8_t> good = {0, 0, 0, 0, 0, 0, 0, 0, 1, 5};  // record 0 holds a 5
    const std::vector<std::vector<uint8_t>> bad = {
        {0, 0, 3, 0xE8, 0, 0, 0, 0},                    // record 1000
        {0xFF, 0xFF, 0xFF, 0xFF, 0, 0, 0, 0},           // record -1
        {0, 0, 0, 1, 0xFF, 0xFF, 0xFF, 0xFF},           // no payload
        {0, 0, 0, 1, 0x7F, 0xFF, 0xFF, 0xFF, 1, 2, 3},  // a payload longer than the block
        {0, 0, 0},
    };
    for (const auto& end : bad) {
        std::vector<uint8_t> block = good;
        // The bad entry comes after a good one. Record 0 must still keep its 9, so the whole block
        // has to be checked before the first write.
        block.insert(block.end(), end.begin(), end.end());
        EXPECT_THROW(RecordStore::WriteAllRecords(Bytes::Of(std::span<const uint8_t>(block))), IOException);
        EXPECT_THAT(Content(saves_.ReadRecord(0)), ElementsAre(9));
        EXPECT_EQ(saves_.GetNumRecords(), 1);
    }
}

// ---- Nothing is lost

// A payload that tells which save it is, at both ends and in its length.
Bytes Save(int32_t number) {
    return Filled(200'000 + number, static_cast<uint8_t>(number));
}

// A save's number travels through the pipe and fills the payload as one byte, so this must stay
// below 256.
constexpr int32_t kSaves = 100;

// The process that saves on, and reports each save that is on disk.
class Game {
public:
    explicit Game(int32_t next) {
        // The pipe has to exist before the fork, so that both processes share it. The child stays
        // in Play(). The parent closes its writing end, or the loop in Kill() would wait forever
        // for the end of the data.
        if (::pipe(report_) != 0) std::abort();
        process_ = ::fork();
        if (process_ == 0) Play(next);
        ::close(report_[1]);
    }
    ~Game() { ::close(report_[0]); }

    // However long that takes on a busy machine.
    void AwaitSave() { EXPECT_EQ(::read(report_[0], &last_, 1), 1); }
    // The last save that it reported.
    int32_t Kill() {
        ::kill(process_, SIGKILL);
        ::waitpid(process_, nullptr, 0);
        // Reports sent before the kill still lie in the pipe. Reading goes on until it is empty
        // and closed, and last_ keeps the newest.
        while (::read(report_[0], &last_, 1) == 1) {
        }
        return last_;
    }

private:
    [[noreturn]] void Play(int32_t next) const {
        for (; next <= kSaves; ++next) {
            // First the record, then the report, so a reported save is already written. The child
            // leaves through _exit(), which runs neither the destructors nor the other tests that
            // it inherited.
            RecordStore::WriteRecord(0, 1, Save(next));
            const auto done = static_cast<uint8_t>(next);
            if (::write(report_[1], &done, 1) != 1) break;
            if (next % 10 == 0) RecordStore::Backup(0, 1);
        }
        ::_exit(0);
    }

    int report_[2];
    pid_t process_;
    uint8_t last_ = 0;
};

TEST_F(RecordStoreTest, AKilledGameKeepsItsLastSave) {
    std::mt19937 random(4);
    int32_t saved = 0;
    saves_.WriteRecord(1, Save(saved));
    while (saved < kSaves) {
        Game game(saved + 1);
        game.AwaitSave();
        std::this_thread::sleep_for(std::chrono::microseconds(random() % 100'000));
        const int32_t last = game.Kill();
        const Bytes found = saves_.ReadRecord(1);
        // The length gives the number back: 200'037 bytes are save 37. It may be one more than the
        // last report, when the kill came between writing and reporting.
        saved = found.Length() - Save(0).Length();
        ASSERT_TRUE(saved == last || saved == last + 1) << saved << " after " << last;
        ASSERT_EQ(Content(found), Content(Save(saved)));
    }
    EXPECT_EQ(saves_.GetNumRecords(), 2);  // half files don't count
}

// Files can't grow beyond `bytes`, as on a full disk.
struct FileLimit {
    explicit FileLimit(rlim_t bytes) {
        ::getrlimit(RLIMIT_FSIZE, &before);
        // The hard limit stays as it was, so the destructor may raise the soft one again.
        const rlimit limit{bytes, before.rlim_max};
        ::setrlimit(RLIMIT_FSIZE, &limit);
    }
    ~FileLimit() {
        ::setrlimit(RLIMIT_FSIZE, &before);
        ::signal(SIGXFSZ, handler);
    }
    rlimit before{};
    // Initialized before the constructor's body runs, so the signal is ignored by the time the
    // limit holds. By default SIGXFSZ ends the process; ignored, the write fails with an error
    // instead.
    void (*handler)(int) = ::signal(SIGXFSZ, SIG_IGN);
};

TEST_F(RecordStoreTest, AFullDiskKeepsTheOldRecord) {
    saves_.WriteRecord(1, Save(1));
    saves_.WriteRecord(2, Save(1));
    // Made before the limit, so the later call for record 2 finds its copy and succeeds. A backup
    // of record 1 would have to write 200'001 bytes and fails.
    RecordStore::Backup(0, 2);
    {
        const FileLimit limit(100'000);
        EXPECT_THROW(saves_.WriteRecord(1, Save(2)), IOException);
        EXPECT_THROW(RecordStore::Backup(0, 1), IOException);
        EXPECT_TRUE(RecordStore::Backup(0, 2));  // is there already
    }
    EXPECT_EQ(Content(saves_.ReadRecord(1)), Content(Save(1)));
    struct stat info {};
    EXPECT_EQ(::stat((Path("0001") + ".new~").c_str(), &info), -1) << "half a file takes room on the disk";
}

// Makes the calling process a user without rights where it has all of them.
struct OrdinaryUser {
    // Root ignores file permissions, so the tests of them would prove nothing. Just the effective
    // user is switched, which leaves a way back.
    OrdinaryUser() { changed = ::geteuid() == 0 && ::seteuid(65534) == 0; }
    ~OrdinaryUser() {
        if (changed && ::seteuid(0) != 0) std::abort();
    }
    bool changed;
};

TEST_F(RecordStoreTest, AReadOnlyFolderKeepsTheOldRecord) {
    saves_.WriteRecord(1, Bytes::Of({1}));
    ::chmod(Path("").c_str(), 0555);
    try {
        // Destroyed before the catch block runs, so the rights are back when the folder is made
        // writable again.
        const OrdinaryUser user;
        saves_.WriteRecord(1, Bytes::Of({2}));
        ADD_FAILURE() << "written";
    } catch (const NotPermitException& error) {
        EXPECT_EQ(error.Type(), NotPermitException::PermissionType::Storage);
        EXPECT_THAT(error.Message().ToUtf8(), HasSubstr("/Write:0001"));
    }
    ::chmod(Path("").c_str(), 0755);
    EXPECT_THAT(Content(saves_.ReadRecord(1)), ElementsAre(1));
}

TEST_F(RecordStoreTest, ARecordThatNobodyMayReadIsMovedAside) {
    saves_.WriteRecord(1, Bytes::Of({1}));
    const auto denied = Get("0001");
    ::chmod(Path("0001").c_str(), 0);
    ::chmod(Path("").c_str(), 0777);
    {
        const OrdinaryUser user;
        // The file can't be read, but the folder is writable, which is enough to rename it. The
        // old record becomes 0001_kept1 and the new one takes its name.
        RecordStore::ReplaceRecord(0, 1, Bytes::Of({2}));
        EXPECT_THAT(Content(saves_.ReadRecord(1)), ElementsAre(2));
    }
    ::chmod(Path("0001_kept1").c_str(), 0644);
    EXPECT_EQ(Get("0001_kept1"), denied);
}

TEST_F(RecordStoreTest, WritingNeedsNoUiThread) {
    ui::IApplication::SetUiThread();
    std::thread worker([&] {
        RecordStore::WriteRecord(0, 1, Bytes::Of({1}));
        RecordStore::Backup(0, 1);
    });
    worker.join();  // the UI thread serves nobody meanwhile
    EXPECT_THAT(Content(saves_.ReadRecord(1)), ElementsAre(1));
}

// A phone with a store of its own, which may be full.
class Phone : public host::Device {
public:
    Phone() { Install(this); }
    ~Phone() override { Install(nullptr); }
    bool IsPhone() override { return true; }

    std::vector<std::string> PreferenceKeys() override {
        std::vector<std::string> keys;
        // The map is sorted, which fixes the order of the keys that the test expects.
        for (const auto& [key, data] : values)
            keys.push_back(key);
        return keys;
    }
    std::optional<host::Bytes> GetPreference(std::string_view key) override {
        const auto found = values.find(std::string(key));
        return found != values.end() ? std::optional(found->second) : std::nullopt;
    }
    void PutPreference(std::string_view key, std::span<const uint8_t> data) override {
        if (full) throw IOException(u"full");
        values[std::string(key)] = {data.begin(), data.end()};
    }
    void RemovePreference(std::string_view key) override { values.erase(std::string(key)); }

    std::map<std::string, host::Bytes> values;
    bool full = false;
};

TEST_F(RecordStoreTest, RecordsMoveToThePhonesOwnStoreAndBack) {
    // No Phone is installed yet, so the mode has no effect and record 0 becomes a file.
    RecordStore::SetPreferenceMode(true);
    saves_.WriteRecord(0, Bytes::Of({1}));
    EXPECT_TRUE(Files::Exists(Path("0000"))) << "a desktop has no such store: the record would be gone";

    Phone phone;
    Config::TESKEL_EDITOR = false;
    // Record 3 is empty but counts, which gives 3 + 1 = 4 below. The other two keys are no record
    // names and must survive the move back.
    phone.values = {{"0003", {}}, {"7", {1}}, {"a/0005", {1}}};
    saves_.WriteRecord(1, Bytes::Of({2}));
    saves_.AddRecord(0);
    RecordStore::SetPreferenceMode(true);
    EXPECT_FALSE(RecordStore::Backup(0, 1));
    phone.full = true;
    // The store refuses, so records 0 and 1 must remain as files; a file may go once its data has
    // arrived. The empty record 2 isn't carried over, hence its size of -1 below.
    RecordStore::FileToPreferences();
    EXPECT_EQ(Files::ListTree(folder_ / "rs"), (std::vector<std::string>{"0000", "0001"}));
    phone.full = false;
    RecordStore::FileToPreferences();
    EXPECT_TRUE(Files::ListTree(folder_ / "rs").empty());

    EXPECT_THAT(Content(saves_.ReadRecord(1)), ElementsAre(2));
    EXPECT_EQ(saves_.GetNumRecords(), 4);
    EXPECT_TRUE(saves_.ExistRecord(3));
    EXPECT_EQ(saves_.GetRecordSize(2), -1);
    saves_.WriteRecord(0, Bytes::Of({3}));

    RecordStore::SetPreferenceMode(false);
    // Record 1 is now a file with 4 and a preference with the older 2. The file wins, while record
    // 0, whose 3 is in the preferences alone, is brought back.
    saves_.WriteRecord(1, Bytes::Of({4}));
    RecordStore::PreferencesToFile();
    EXPECT_THAT(phone.PreferenceKeys(), ElementsAre("7", "a/0005"));
    EXPECT_THAT(Content(saves_.ReadRecord(0)), ElementsAre(3));
    EXPECT_THAT(Content(saves_.ReadRecord(1)), ElementsAre(4));
    Config::TESKEL_EDITOR = true;
}

TEST_F(RecordStoreTest, DevelopersAreOfferedTheSavesOfTheirBuild) {
    java::io::ByteArrayOutputStream pack;
    for (const char letter : std::string("TEST"))
        pack.Write(letter);
    StreamUtil::WriteInt(pack, 3);
    // The second name points out of the folder and must be skipped; the listing below shows just
    // the other two.
    for (const String& name : {String(u"0001"), String(u"../elsewhere"), String(u"0002")}) {
        StreamUtil::WriteString(pack, name);
        StreamUtil::WriteBlock(pack, util::CRC64::AddTo(Bytes::Of({7})));
    }
    Files::Write(folder_ / "content/Data/save.bin", pack.View());
    host::Assets::SetFolder(folder_ / "content");
    Config::TESKEL_EDITOR = false;
    Config::GUI_DIALOG = true;

    RecordStore::OpenRecordStore(0);
    // Opening merely asks: nothing is written until the answer. Later it doesn't ask again, even
    // though the store is empty once more.
    ASSERT_TRUE(ui::Dialog::Current());
    EXPECT_EQ(saves_.GetNumRecords(), 0);
    ui::Dialog::Current()->Finish(ui::Dialog::BUTTON_YES);
    EXPECT_THAT(Content(saves_.ReadRecord(2)), ElementsAre(7));
    EXPECT_EQ(Files::ListTree(folder_ / "rs"), (std::vector<std::string>{"0001", "0002"}));
    saves_.RemoveAllRecord();
    RecordStore::OpenRecordStore(0);
    EXPECT_FALSE(ui::Dialog::Current()) << "asked again";

    Config::GUI_DIALOG = false;
    Config::TESKEL_EDITOR = true;
}

TEST_F(RecordStoreTest, ResourcePacksAreReadByNumber) {
    Files::Write(folder_ / "content/Data/map.dat", host::Bytes{4, 5});
    host::Assets::SetFolder(folder_ / "content");
    EXPECT_EQ(RecordStore::CreateResource(u"background"), 0);
    EXPECT_EQ(RecordStore::CreateResource(u"map"), 1);
    EXPECT_EQ(RecordStore::GetFileName(1, 1), u"map.dat");
    EXPECT_EQ(RecordStore::GetBackupFileName(1, 1), u"map_backup.dat");
    EXPECT_TRUE(RecordStore::GetResourceFile(2).IsNull());

    // Store 1 reads resources and can't be changed: writing and removing leave the file as it is,
    // adding answers -1, and nothing is counted. The pack comes back as plain bytes without a
    // checksum, and what isn't there reads as null, not as an empty record.
    const RecordStore resources = RecordStore::OpenRecordStore(1);
    resources.WriteRecord(1, Bytes::Of({1}));
    resources.RemoveAllRecord();
    EXPECT_EQ(resources.AddRecord(1), -1);
    EXPECT_EQ(resources.GetNumRecords(), 0);
    EXPECT_THAT(Content(resources.ReadRecord(1)), ElementsAre(4, 5));
    EXPECT_TRUE(resources.ReadRecord(0).IsNull());
    EXPECT_TRUE(resources.ReadRecord(9).IsNull());
}

TEST_F(RecordStoreTest, SavesAreReplacedAllOrNone) {
    const auto firstBytes = [&] {
        return std::array{saves_.ReadRecord(0)[0], saves_.ReadRecord(1)[0], saves_.ReadRecord(2)[0]};
    };
    RecordStore::ReplaceSaves({Filled(1, 1), Filled(1, 1), Filled(1, 1)});
    Files::CreateFolder(Path("0000_new"));  // where the last of them is to be written
    // Replacements are first written as _new files, with 0000_new last, so that one marks a
    // complete set. With its place blocked the call fails, and Setup() must not take over the one
    // already written.
    EXPECT_THROW(RecordStore::ReplaceSaves({Filled(1, 2), Filled(1, 2)}), Exception);
    RecordStore::Setup();
    EXPECT_THAT(firstBytes(), ElementsAre(1, 1, 1));
    Files::DeleteTree(Path("0000_new"));

    RecordStore::ReplaceSaves({Filled(1, 3), Filled(1, 3)});
    EXPECT_THAT(firstBytes(), ElementsAre(3, 3, 1));

    // Killed before all were written, and after.
    Put("0001_new", Get("0002"));
    // 0001_new alone is half a set and isn't used, but it stays. Once 0000_new joins it, the next
    // Setup() applies both, so record 1 changes from 3 to 1 as well.
    RecordStore::Setup();
    EXPECT_THAT(firstBytes(), ElementsAre(3, 3, 1));
    Put("0000_new", Get("0002"));
    RecordStore::Setup();
    EXPECT_THAT(firstBytes(), ElementsAre(1, 1, 1));
}

TEST_F(RecordStoreTest, SavesThatAreReplacedAreKeptAside) {
    saves_.WriteRecord(1, Filled(1, 1));
    const auto own = Get("0001");
    RecordStore::Backup(0, 1);
    RecordStore::ReplaceSaves({Filled(1, 2), Bytes(0)});
    // A backup of the replaced save would let Restore() undo the replacement, so it has to go. The
    // old save lives on as the kept copy.
    EXPECT_FALSE(RecordStore::ExistBackup(0, 1));
    EXPECT_EQ(Get("0001_kept1"), own);
}

TEST_F(RecordStoreTest, TheNewestFiftyCopiesStay) {
    constexpr int32_t kMost = 50, kLast = kMost + 5;
    const auto copy = [&](int32_t number) { return "0001_kept" + std::to_string(number); };
    RecordStore::KeepAside(0, 1);  // nothing is there
    // The lengths differ, so each save gets a copy of its own, and the second KeepAside() adds
    // none. That makes numbers 1 to 55, of which 6 to 55 are the newest fifty.
    for (int32_t i = 1; i <= kLast; i++) {
        saves_.WriteRecord(1, Filled(i, 1));
        RecordStore::KeepAside(0, 1);
        RecordStore::KeepAside(0, 1);  // the same again
    }
    EXPECT_EQ(Get(copy(kLast)), Get("0001"));
    EXPECT_FALSE(Files::Exists(Path(copy(kLast - kMost - 1))));

    // Nor does a save that fails take one of them, or move a record that can't be read.
    saves_.WriteRecord(1, Filled(2, 2));
    Files::CreateFolder(Path("0001.new~"));  // where the next one is written before it moves in
    // The save fails at its temporary file. Had the current record already become copy 56, copy 6
    // would have made room for it.
    EXPECT_THROW(RecordStore::ReplaceRecord(0, 1, Filled(3, 3)), IOException);
    EXPECT_TRUE(Files::Exists(Path(copy(kLast - kMost + 1))));
    // One byte more than can be read. As the write still fails, the record must stay under its
    // name.
    std::filesystem::resize_file(Path("0001"), host::kLargestFile + 1);
    EXPECT_THROW(RecordStore::ReplaceRecord(0, 1, Filled(3, 3)), IOException);
    EXPECT_TRUE(Files::Exists(Path("0001")));

    Files::DeleteTree(Path("0001.new~"));
    // With the way clear the replacement works, although the old record still can't be read.
    RecordStore::ReplaceRecord(0, 1, Filled(3, 3));
    EXPECT_EQ(Content(saves_.ReadRecord(1)), Content(Filled(3, 3)));
}

}  // namespace
}  // namespace tarnwick::velto::teskel::io
