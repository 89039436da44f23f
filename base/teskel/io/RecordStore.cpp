#include "base/teskel/io/RecordStore.h"

#include <algorithm>
#include <charconv>
#include <optional>
#include <utility>

#include "base/common/cfg/Config.h"
#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/ui/app/Dialog.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/util/codec/CRC64.h"
#include "base/teskel/util/codec/Compressor.h"
#include "base/teskel/util/codec/Encrypter.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/diagnostics/VeltoException.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "base/teskel/util/text/StringUtil.h"
#include "host/device/Device.h"
#include "host/files/Files.h"

namespace tarnwick::velto::teskel::io {

using common::cfg::Config;
using native::VeltoPlugin;
using ui::Dialog;
using ui::IApplication;
using util::Compressor;
using util::CRC64;
using util::Encrypter;
using util::IllegalFileException;
using util::Log;
using util::StreamUtil;
using util::StringUtil;

namespace {

constexpr int32_t kSaves = 0;
constexpr int32_t kResources = 1;
constexpr int32_t kRecords = RecordStore::kRecords;
constexpr size_t kMostKept = 50;  // copies of a record beside the newest, each well below a megabyte

Ref<Storage> rootStorage_;
bool testDataOffered_ = false;       // in this run, which begins with Setup
std::vector<String> resourceFiles_;  // names of packs by record number

// The number that a file name stands for, in the form of GetFileName. Backups and other files have none.
std::optional<int32_t> ParseName(const String& path) {
    const std::string file = path.Substring(path.LastIndexOf(u'/') + 1).ToUtf8();
    const std::string digits = file.substr(0, file.rfind('.'));
    int32_t number = 0;
    const auto [stop, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    if (error != std::errc() || stop != digits.data() + digits.size() || number < 0) return std::nullopt;
    return number;
}

// ---- Where records lie: the files of a storage or, for a null one, the device's own store.

bool usePreference_ = false;

Array<String> Names(const Storage* place) {
    return place ? place->GetFiles() : VeltoPlugin::GetPreferenceKeys();
}
Bytes Load(const Storage* place, const String& name) {
    return place ? place->Read(name) : VeltoPlugin::GetPreference(name);
}
void Store(const Storage* place, const String& name, const Bytes& file) {
    place ? place->Write(name, file) : VeltoPlugin::PutPreference(name, file);
}
void Remove(const Storage* place, const String& name) {
    place ? place->Delete(name) : VeltoPlugin::RemovePreference(name);
}

void Rename(const Storage* place, const String& name, const String& newName) {
    if (place) return place->Rename(name, newName);
    Store(place, newName, Load(place, name));
    Remove(place, name);
}

int32_t SizeOf(const Storage* place, const String& name) {
    if (place) return place->GetSize(name);
    const Bytes file = VeltoPlugin::GetPreference(name);
    return file.IsNull() ? -1 : file.Length();
}

bool IsRecord(const String& name) {
    const std::optional<int32_t> number = ParseName(name);
    return number && name == RecordStore::GetFileName(*number / kRecords, *number % kRecords);
}

// Records that are already there win over those that come. What can't be moved stays where it is.
void Move(const Storage* from, const Storage* to) {
    for (const String& name : Names(from)) {
        if (!IsRecord(name)) continue;
        try {
            const Bytes file = Load(from, name);
            if (SizeOf(to, name) < 0 && !file.IsNullOrEmpty()) Store(to, name, file);
            Remove(from, name);
        } catch (const Exception& error) {
            Log::Info(u"record " + name, error);
        }
    }
}

struct Record {
    int32_t Number;
    Bytes Payload;
};

std::vector<Record> ReadExport(const Bytes& data) {
    const bool packed = data[0] == 1;
    Bytes body = Bytes::Of(data.Span(1, data.Length() - 1));
    if (packed) body = Compressor::Expand(body);

    std::vector<Record> records;
    java::io::ByteArrayInputStream stream(body);
    while (stream.Available() > 0) {
        const int32_t number = StreamUtil::ReadInt(stream);
        const Bytes payload = StreamUtil::ReadBlock(stream);
        if (number < 0 || number >= kRecords || payload.IsNull())
            throw IllegalFileException(u"no export of records");
        records.push_back({number, payload});
    }
    return records;
}

// A file that can't be read doesn't count as a copy.
bool IsCopy(const Storage& place, const String& name, const Bytes& file) {
    try {
        return place.GetSize(name) == file.Length() &&
               std::ranges::equal(place.Read(name).Span(), file.Span());
    } catch (const Exception&) {
        return false;
    }
}

String MarkOfDeletion(int32_t store, int32_t record) {
    return RecordStore::GetFileName(store, record) + u"_deleted";
}

// The copies that are kept of a record, the oldest first.
std::vector<int32_t> KeptNumbers(const Storage& place, const String& prefix) {
    std::vector<int32_t> numbers;
    for (const String& name : place.GetFiles())
        if (name.StartsWith(prefix))
            if (const auto number = ParseName(name.Substring(prefix.Length()))) numbers.push_back(*number);
    std::ranges::sort(numbers);
    return numbers;
}

// ---- Saves that wait beside the ones they replace. Record 0 comes last and moves in last: where it waits,
//      all others are whole.

String WaitingName(int32_t record) {
    return RecordStore::GetFileName(kSaves, record) + u"_new";
}

void DropWaiting(const Storage* place) {
    for (const String& name : Names(place))
        if (name.EndsWith(u"_new")) Remove(place, name);
}

void MoveIn(const Storage* place) {
    if (SizeOf(place, WaitingName(0)) < 0) return;
    for (int32_t record = kRecords - 1; record >= 0; record--) {
        const int32_t size = SizeOf(place, WaitingName(record));
        if (size < 0) continue;
        // The mark and the backup belong to the record that is replaced.
        Remove(place, MarkOfDeletion(kSaves, record));
        if (size == 0) Remove(place, RecordStore::GetBackupFileName(kSaves, record));
        Rename(place, WaitingName(record), RecordStore::GetFileName(kSaves, record));
    }
}

// ---- Saves that developers ship with a build: "TEST", then names and files as they lie in the record store

void UnpackTestData(const Bytes& pack, const Storage* place) {
    java::io::ByteArrayInputStream stream(pack);
    stream.Skip(4);
    for (int32_t left = StreamUtil::ReadInt(stream); left > 0; --left) {
        const String name = StreamUtil::ReadString(stream);
        const Bytes file = StreamUtil::ReadBlock(stream);
        if (IsRecord(name)) Store(place, name, file);
    }
}

}  // namespace

bool RecordStore::Setup() {
    rootStorage_ = Storage::Open(Storage::MEDIA_RECORDSTORE);
    testDataOffered_ = false;
    MoveIn(usePreference_ ? nullptr : rootStorage_.Get());
    return true;
}

// ---- Backups

bool RecordStore::IsSupportsBackup() {
    if (usePreference_) return false;
    return Config::APPLI_TYPE == Config::APPLITYPE_ANDROID || Config::APPLI_TYPE == Config::APPLITYPE_IPHONE;
}

bool RecordStore::Backup(int32_t store, int32_t record, Older older) {
    if (!IsSupportsBackup()) return false;
    const Bytes file = rootStorage_->Read(GetFileName(store, record));
    if (file.IsNullOrEmpty()) return false;
    const String backup = GetBackupFileName(store, record);
    // An equal backup isn't written again: a full disk would have no room for it.
    if (IsCopy(*rootStorage_, backup, file)) return true;
    if (older == Older::IsKept) {
        OpenRecordStore(store).ReplaceFile(backup, record, file);
    } else {
        rootStorage_->Write(backup, file);
    }
    return true;
}

bool RecordStore::Restore(int32_t store, int32_t record) {
    if (!IsSupportsBackup()) return false;
    const String backup = GetBackupFileName(store, record);
    if (rootStorage_->GetSize(backup) <= 0) return false;
    KeepAside(store, record);
    rootStorage_->Rename(backup, GetFileName(store, record));
    return true;
}

bool RecordStore::ExistBackup(int32_t store, int32_t record) {
    return IsSupportsBackup() && rootStorage_->Exists(GetBackupFileName(store, record));
}

Bytes RecordStore::ReadBackup(int32_t store, int32_t record) {
    return OpenRecordStore(store).ReadFile(GetBackupFileName(store, record));
}

void RecordStore::KeepAside(int32_t store, int32_t record) {
    OpenRecordStore(store).KeepFile(GetFileName(store, record), record);
}

void RecordStore::ReplaceRecord(int32_t store, int32_t record, const Bytes& data) {
    const RecordStore records = OpenRecordStore(store);
    if (!IsDeleted(store, record))
        return records.ReplaceFile(GetFileName(store, record), record, records.FileOf(data));
    // Killed before the new record is there, the program shows the deleted one again. The other way round it
    // would hide the new one.
    Remove(records.Place(), MarkOfDeletion(store, record));
    try {
        records.WriteRecord(record, data);
    } catch (const std::exception&) {
        MarkDeleted(store, record);
        throw;
    }
}

// If it fails, the copy goes, because the next save needs its room.
void RecordStore::ReplaceFile(const String& name, int32_t record, const Bytes& file) const {
    const String copy = KeepFile(name, record);
    try {
        Store(Place(), name, file);
    } catch (const std::exception&) {
        if (!copy.IsNull()) storage_->Rename(copy, name);
        throw;
    }
}

// Gives the name of the copy; null when there is nothing to copy, or there has been one of it.
String RecordStore::KeepFile(const String& name, int32_t record) const {
    const String prefix = GetFileName(rsId_, record) + u"_kept";
    if (storage_->GetSize(name) <= 0) return nullptr;
    const std::vector<int32_t> kept = KeptNumbers(*storage_, prefix);
    const String copy = prefix + String::Of(kept.empty() ? 1 : kept.back() + 1);
    Bytes file;
    try {
        file = storage_->Read(name);
    } catch (const std::exception& error) {
        // It may be too large, another user's, or on a bad place of the disk. The game must be able to save
        // even so.
        Log::Info(u"a record that can't be read is moved aside", error);
        storage_->Rename(name, copy);
        return copy;
    }
    const bool isKept = std::ranges::any_of(
        kept, [&](int32_t number) { return IsCopy(*storage_, prefix + String::Of(number), file); });
    if (isKept) return nullptr;
    storage_->Write(copy, file);
    for (size_t i = 0; i + kMostKept < kept.size(); i++)
        storage_->Delete(prefix + String::Of(kept[i]));
    return copy;
}

void RecordStore::MarkDeleted(int32_t store, int32_t record) {
    Store(OpenRecordStore(store).Place(), MarkOfDeletion(store, record), Bytes(1));
}

bool RecordStore::IsDeleted(int32_t store, int32_t record) {
    return SizeOf(OpenRecordStore(store).Place(), MarkOfDeletion(store, record)) >= 0;
}

// ---- All records in one block: first whether the rest is packed, then number and payload of each

Bytes RecordStore::ReadAllRecords(const Array<int32_t>& exclude, bool compress) {
    const RecordStore saves = OpenRecordStore(kSaves);
    const auto isExcluded = [&](int32_t record) {
        return !exclude.IsNull() && std::find(exclude.begin(), exclude.end(), record) != exclude.end();
    };
    java::io::ByteArrayOutputStream records;
    for (int32_t record = 0; record < saves.GetNumRecords(); ++record) {
        if (isExcluded(record)) continue;
        StreamUtil::WriteInt(records, record);
        StreamUtil::WriteBlock(records, saves.ReadRecord(record));
    }
    java::io::ByteArrayOutputStream block;
    StreamUtil::WriteBoolean(block, compress);
    StreamUtil::Write(block, compress ? Compressor::Compress(records.ToByteArray()) : records.ToByteArray());
    return block.ToByteArray();
}

void RecordStore::WriteAllRecords(const Bytes& data) {
    const std::vector<Record> records = ReadExport(data);  // all of them, before any is written
    const RecordStore saves = OpenRecordStore(kSaves);
    for (const Record& record : records) {
        while (record.Number >= saves.GetNumRecords())
            saves.AddRecord(0);
        ReplaceRecord(kSaves, record.Number, record.Payload);
    }
}

void RecordStore::ReplaceSaves(const std::vector<Bytes>& payloads) {
    const RecordStore saves = OpenRecordStore(kSaves);
    DropWaiting(saves.Place());  // of a run that was killed
    try {
        for (size_t record = payloads.size(); record-- > 0;) {
            // The new saves may be another player's, or may not load, so the old ones are kept.
            KeepAside(kSaves, static_cast<int32_t>(record));
            const Bytes file = payloads[record].IsNullOrEmpty() ? Bytes(0) : saves.FileOf(payloads[record]);
            Store(saves.Place(), WaitingName(static_cast<int32_t>(record)), file);
        }
    } catch (const std::exception&) {
        DropWaiting(saves.Place());
        throw;
    }
    MoveIn(saves.Place());
}

// ---- Records in the device's own store

void RecordStore::SetPreferenceMode(bool use) {
    usePreference_ =
        use && host::OnDevice() && Config::APPLI_TYPE == Config::APPLITYPE_ANDROID && !Config::TESKEL_EDITOR;
}

void RecordStore::PreferencesToFile() {
    if (!usePreference_) Move(nullptr, rootStorage_.Get());
}

void RecordStore::FileToPreferences() {
    if (usePreference_) Move(rootStorage_.Get(), nullptr);
}

// ---- One store

RecordStore RecordStore::OpenRecordStore(int32_t store) {
    return OpenRecordStore(store, nullptr, nullptr);
}

RecordStore RecordStore::OpenRecordStore(int32_t store, const String& assemblyName, const Bytes& key) {
    const bool own = assemblyName.IsNullOrEmpty();
    const RecordStore opened(
        store, own ? rootStorage_ : Storage::Open(Storage::MEDIA_RECORDSTORE, true, assemblyName), key);
    // A worker that opens the store is in the middle of a save or load, and must not wait for a dialog.
    if (Config::DEBUG && !Config::TESKEL_EDITOR && store == kSaves && IApplication::CheckUiThread())
        opened.OfferTestData();
    return opened;
}

// Once a run, where nothing was saved yet.
void RecordStore::OfferTestData() const {
    if (testDataOffered_ || GetNumRecords() > 0) return;
    testDataOffered_ = true;
    const Bytes pack = Storage::Read(Storage::MEDIA_RESOURCE, u"save.bin");
    if (pack.IsNull() || pack.Length() < 4 || !std::equal(pack.begin(), pack.begin() + 4, "TEST")) return;
    Dialog::Ask(u"確認", u"テストデータを使いますか？", [pack, store = *this](bool yes) {
        if (yes) UnpackTestData(pack, store.Place());
    });
}

const Storage* RecordStore::Place() const {
    return usePreference_ ? nullptr : &*storage_;  // an error before Setup; null means the device's store
}

bool RecordStore::IsResource() const {
    return rsId_ == kResources && !resourceFiles_.empty();
}

int32_t RecordStore::GetNumRecords() const {
    if (IsResource()) return 0;
    int32_t count = 0;
    for (const String& name : Names(Place())) {
        const std::optional<int32_t> number = ParseName(name);
        if (number && name[0] == u'0' + rsId_) count = std::max(count, *number % kRecords + 1);
    }
    return count;
}

bool RecordStore::ExistRecord(int32_t record) const {
    return IsResource() || SizeOf(Place(), GetFileName(rsId_, record)) >= 0;
}

int32_t RecordStore::GetRecordSize(int32_t record) const {
    return IsResource() ? 0 : SizeOf(Place(), GetFileName(rsId_, record));
}

Bytes RecordStore::ReadRecord(int32_t record) const {
    const String name = GetFileName(rsId_, record);
    return IsResource() ? Storage::Read(Storage::MEDIA_RESOURCE, name) : ReadFile(name);
}

Bytes RecordStore::ReadFile(const String& name) const {
    const Bytes file = Load(Place(), name);
    if (file.IsNullOrEmpty()) return Bytes(0);
    Encipher(file);
    const Bytes payload = file.Length() < CRC_SIZE ? nullptr : CRC64::RemoveFrom(file);
    if (payload.IsNull()) throw Damaged(name);
    return payload;
}

IllegalFileException RecordStore::Damaged(const String& name) const {
    const String path = Place() ? Place()->Folder() + name : name;
    const host::FileError cause("Can't use", path.ToUtf8(), "It is damaged",
                                host::FileError::Reason::Damaged);
    return IllegalFileException(u"the record " + name + u" is damaged", std::make_exception_ptr(cause));
}

void RecordStore::WriteRecord(int32_t record, const Bytes& data) const {
    WriteRecord(record, Array<Bytes>::Of({data}));
}

void RecordStore::WriteRecord(int32_t record, const Array<Bytes>& data) const {
    if (IsResource()) return;
    const Bytes file = FileOf(std::exchange(data[0], nullptr));
    Store(Place(), GetFileName(rsId_, record), file);
}

Bytes RecordStore::FileOf(const Bytes& payload) const {
    const Bytes file = CRC64::AddTo(payload);
    Encipher(file);
    return file;
}

// Deciphering is the same step again.
void RecordStore::Encipher(const Bytes& file) const {
    encryptionKey_.IsNull() ? Encrypter::Encode(file) : Encrypter::Encode(file, encryptionKey_);
}

int32_t RecordStore::AddRecord(int32_t /*size*/) const {
    if (IsResource()) return -1;
    const int32_t record = GetNumRecords();
    if (record >= kRecords) throw IOException(u"the record store is full");
    Store(Place(), GetFileName(rsId_, record), Bytes(0));
    return record;
}

int32_t RecordStore::AddRecord(const Bytes& data) const {
    const int32_t record = AddRecord(0);
    if (record >= 0) WriteRecord(record, data);
    return record;
}

void RecordStore::RemoveLastRecord() const {
    if (const int32_t count = GetNumRecords(); count > 0) Remove(Place(), GetFileName(rsId_, count - 1));
}

void RecordStore::RemoveAllRecord() const {
    if (IsResource()) return;
    for (const String& name : Names(Place()))
        Remove(Place(), name);
}

// ---- Names

String RecordStore::GetFileName(int32_t store, int32_t record) {
    if (store == kResources && !resourceFiles_.empty()) {
        const String name = GetResourceFile(record);
        return name.ViewOrEmpty().ends_with(u".dat") ? name : name + u".dat";
    }
    return String::Of(store) + StringUtil::FormatString(record, 3, u'0');
}

String RecordStore::GetBackupFileName(int32_t store, int32_t record) {
    const String name = GetFileName(store, record);
    const int32_t dot = name.LastIndexOf(u'.');
    return dot < 0 ? name + u"_backup" : name.Substring(0, dot) + u"_backup" + name.Substring(dot);
}

int32_t RecordStore::CreateResource(const String& name) {
    resourceFiles_.push_back(name);
    return static_cast<int32_t>(resourceFiles_.size()) - 1;
}

void RecordStore::RegistResource(int32_t number, const String& name) {
    if (number < 0) ThrowIndexOutOfRange(number, static_cast<int64_t>(resourceFiles_.size()));
    const auto index = static_cast<size_t>(number);
    if (index >= resourceFiles_.size()) resourceFiles_.resize(index + 1);
    resourceFiles_[index] = name;
}

void RecordStore::SetResourceFiles(const Array<String>& names) {
    resourceFiles_.clear();
    if (!names.IsNull()) resourceFiles_.assign(names.begin(), names.end());
}

String RecordStore::GetResourceFile(int32_t number) {
    const bool known = number >= 0 && static_cast<size_t>(number) < resourceFiles_.size();
    return known ? resourceFiles_[static_cast<size_t>(number)] : String();
}

}  // namespace tarnwick::velto::teskel::io
