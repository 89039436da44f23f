// Numbered records, each one block of bytes. Store 0 holds the saves: record 0 the system save, record n + 1
// the game of slot n. Store 1 holds the resource packs, by the numbers under which their names were
// registered.
//
//     RecordStore::WriteRecord(0, 1, payload);              any thread, one record by one thread at a time
//     const Bytes payload = RecordStore::ReadRecord(0, 1);  empty when missing
//
// A record is a file: a checksum and the payload, both enciphered. Killed at any moment, the machine holds
// the old record or the new one. A record that fails its check is an IllegalFileException, and then its
// backup can take its place. Denied access is a NotPermitException, a full disk an IOException.
#pragma once

#include <utility>

#include "base/teskel/io/Storage.h"
#include "base/teskel/util/diagnostics/VeltoException.h"

namespace tarnwick::velto::teskel::io {

class RecordStoreListener {
public:
    virtual ~RecordStoreListener() = default;
    virtual void OnWriteRecordError() = 0;
};

class RecordStore {
public:
    static constexpr int32_t CRC_SIZE = 8;     // the checksum before each payload
    static constexpr int32_t kRecords = 1000;  // of one store: names have three digits for the record

    // Start-up calls it, and whoever changes the root folder: records lie in the folder of the application.
    static bool Setup();
    static bool CreateRecordStore() { return Setup(); }

    static Bytes ReadRecord(int32_t store, int32_t record) {
        return OpenRecordStore(store).ReadRecord(record);
    }
    static void WriteRecord(int32_t store, int32_t record, const Bytes& data) {
        OpenRecordStore(store).WriteRecord(record, data);
    }

    // ---- Backups: one copy a record, made by whoever found the record good

    static bool IsSupportsBackup();
    // What becomes of the backup before: it goes, or it is kept aside like a record that is replaced.
    enum class Older { Goes, IsKept };
    // These return false, and change nothing, without backups or when there is nothing to copy.
    static bool Backup(int32_t store, int32_t record, Older older = Older::Goes);
    static bool Restore(int32_t store, int32_t record);  // keeps the record aside; the backup takes its place
    static bool ExistBackup(int32_t store, int32_t record);
    static Bytes ReadBackup(int32_t store, int32_t record);  // as ReadRecord

    // Copies a record that the player may want back to "0001_kept1", "0001_kept2" and so on, of which the
    // newest fifty stay. One that can't be loaded is kept as well: it may have been the program's fault, and
    // the next version can read it.
    static void KeepAside(int32_t store, int32_t record);
    // Keeps it aside and writes the next one. When that fails, all lies as before.
    static void ReplaceRecord(int32_t store, int32_t record, const Bytes& data);

    // A deleted record stays, with a mark beside it, until it is replaced. Then it is given up.
    static void MarkDeleted(int32_t store, int32_t record);
    static bool IsDeleted(int32_t store, int32_t record);

    // ---- All records of store 0 in one block, for transfers between devices

    static Bytes ReadAllRecords(const Array<int32_t>& exclude, bool compress);
    // A damaged block is an error that changes nothing.
    static void WriteAllRecords(const Bytes& data);
    // The first records of store 0, all or none: they are written beside the old ones, and then take their
    // places. Should the program be killed during that, the next Setup completes it.
    static void ReplaceSaves(const std::vector<Bytes>& payloads);

    // ---- Records in the device's own store instead of files. Only phones have one; without backups.

    static void SetPreferenceMode(bool use);
    static void PreferencesToFile();  // moves what the device's store holds, while the mode is off
    static void FileToPreferences();  // and back, while it is on

    // ---- One store. Opening costs nothing; there is nothing to close.

    static RecordStore OpenRecordStore(int32_t store);
    // Another application's store, or one with a key of its own; null stands for this one and the usual key.
    static RecordStore OpenRecordStore(int32_t store, const String& assemblyName, const Bytes& key);

    int32_t GetNumRecords() const;  // one more than the highest number in use
    bool ExistRecord(int32_t record) const;
    int32_t GetRecordSize(int32_t record) const;  // of the file; -1 when missing
    Bytes ReadRecord(int32_t record) const;       // null for a resource pack that is missing
    void WriteRecord(int32_t record, const Bytes& data) const;
    // Takes the payload out of data[0], so that a big one doesn't stay in memory while it is written.
    void WriteRecord(int32_t record, const Array<Bytes>& data) const;
    int32_t AddRecord(int32_t size) const;  // an empty one, whatever the size; returns its number
    int32_t AddRecord(const Bytes& data) const;
    void RemoveLastRecord() const;
    void RemoveAllRecord() const;  // of every store, with the backups
    void CloseRecordStore() const {}
    void Dispose() const {}

    static String GetFileName(int32_t store, int32_t record);
    static String GetBackupFileName(int32_t store, int32_t record);

    // ---- Names of the resource packs. Their order of registration is their number.

    static int32_t CreateResource(const String& name);
    static void RegistResource(int32_t number, const String& name);
    static void SetResourceFiles(const Array<String>& names);
    static String GetResourceFile(int32_t number);  // null when unknown

    // ---- Sizes that old devices asked for
    static constexpr int32_t GetRecordInfoSize() { return 33; }
    static constexpr int32_t GetSizeAvailable() { return 1 << 20; }
    static constexpr int32_t GetCapacity() { return 1 << 20; }
    static constexpr int32_t GetSize() { return 0; }
    static constexpr int32_t GetDataWriteSize(int32_t size) { return size + CRC_SIZE + 1; }
    static void SetListener(RecordStoreListener* /*listener*/) {}  // unused: errors are exceptions

private:
    RecordStore(int32_t rsId, Ref<Storage> storage, Bytes key)
        : rsId_(rsId), storage_(std::move(storage)), encryptionKey_(std::move(key)) {}

    const Storage* Place() const;  // null: the device's own store
    bool IsResource() const;
    void OfferTestData() const;
    String KeepFile(const String& name, int32_t record) const;
    void ReplaceFile(const String& name, int32_t record, const Bytes& file) const;
    Bytes ReadFile(const String& name) const;
    util::IllegalFileException Damaged(const String& name) const;
    Bytes FileOf(const Bytes& payload) const;
    void Encipher(const Bytes& file) const;

    int32_t rsId_;
    Ref<Storage> storage_;
    Bytes encryptionKey_;  // null: the usual one
};

}  // namespace tarnwick::velto::teskel::io
