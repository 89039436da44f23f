/*
 * Keeps the table of the program's applications, switches between them, and works on the saves and
 * plugins of those that aren't running. Boot only prepares a switch; the frame loop later calls
 * the function it was given, which releases the old application's things and makes the new one.
 * The modules, snapshots and keys lie in tables of this file without a lock, so the methods open
 * to other threads do their work through UiThread. Work with a plugin is bracketed by
 * BeginContainerPlugin and EndAssemblyCall, which swap the global folder and key and put them
 * back.
 */
#include "base/teskel/ui/app/ApplicationManager.h"

#include <algorithm>
#include <utility>

#include "base/Finally.h"
#include "base/common/cfg/Config.h"
#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/graphics/Offscreen.h"
#include "base/teskel/io/AssetReader.h"
#include "base/teskel/io/RecordStore.h"
#include "base/teskel/ui/app/UiThread.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/ui/resource/ResourceManager.h"
#include "base/teskel/ui/sound/SoundPlayer.h"
#include "base/teskel/util/codec/Encrypter.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/diagnostics/VeltoException.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::teskel::ui {

using common::cfg::Config;
using io::RecordStore;
using plugin::IContainerPlugin;
using util::Encrypter;
using util::Log;
using util::SecureByteArray;
using util::StreamUtil;

namespace {

constexpr int32_t kSaves = 0;  // the record store

using Module = ApplicationManager::Module;

// Value is a separate place of the field's own type, made by that type. Field points into the
// StaticFields of a TypeInfo, which must therefore outlive the snapshot.
struct SavedField {
    const FieldInfo* Field;
    std::shared_ptr<void> Value;
};
struct Key {
    String Owner;
    Ref<SecureByteArray> Value;
};

std::vector<Module> modules_;
std::map<String, std::vector<SavedField>> snapshots_;
std::vector<Key> keys_;
String rootFolderBackup_ = u"";

// The pointer leads into modules_ and holds only until the next Regist, which may move the
// elements. Of two modules with the same name, the first is found.
const Module* Find(const String& name) {
    const auto found = std::ranges::find(modules_, name, &Module::Name);
    return found == modules_.end() ? nullptr : &*found;
}

// The root's files lie directly in the root folder, so "game" and an empty name both give an empty
// path, while "museum" gives "museum/".
String FolderOf(const String& name) {
    return name.IsNullOrEmpty() || name == ApplicationManager::kRoot ? String(u"") : name + u"/";
}

template <class T>
void DisposeNewestFirst(const std::vector<Ref<T>>& all) {
    for (auto one = all.rbegin(); one != all.rend(); ++one)
        (*one)->Dispose();
}

}  // namespace

void ApplicationManager::Regist(Module module) {
    modules_.push_back(std::move(module));
}

// ---- The one that runs

void ApplicationManager::Boot(const String& name, int32_t argument, BootFlags flags) {
    UiThread::RunOnUiThread([&] {
        const bool back = name.IsNullOrEmpty();
        // Argument and flags are stored even if the switch is then dropped because the root
        // already runs: Boot(u"", BootFlags::Default) there leaves the flags at 1 | 32 = 33.
        bootArg_ = argument;
        bootFlag_ = back ? flags | BootFlags::BackToRoot : flags;
        if (back && IsRootApplication()) return;

        const Module* next = Find(back ? kRoot : name);
        if (!next) throw InvalidOperationException(u"the program contains no application 「" + name + u"」");
        if (!next->Main)
            throw InvalidOperationException(u"「" + name + u"」の Main クラスが見つかりません。");
        // The name changes at once, before the old application is released, so IsRootApplication
        // already answers for the next one. Both checks stand above this line, so a failed boot
        // leaves the running name as it was.
        running_ = next->Name;
        // Called after this method has returned, so it owns a copy of Main and captures no local
        // by reference; running_ is static and is read when the switch takes place.
        host::FrameLoop::Replace([make = next->Main] {
            graphics::Offscreen::DisposeAll();
            ReleaseAllResource();
            Config::ROOT_FOLDER = FolderOf(running_);
            io::AssetReader::ForgetFileList();
            // Last, so that nothing the new application loads is released by the lines above, and
            // the root folder is already its own.
            return make();
        });
    });
}

void ApplicationManager::ReleaseAllResource() {
    SoundPlayer::GetInstance().StopAll();
    DisposeNewestFirst(ResourceManager::All());
    DisposeNewestFirst(Image::All());
}

// ---- Static fields

bool ApplicationManager::CheckBackupedStaticFields(const String& name) {
    return snapshots_.contains(name);
}

void ApplicationManager::BackupStaticFields(const String& name) {
    std::vector<SavedField>& saved = snapshots_[name];
    // A further backup replaces the earlier one instead of adding to it.
    saved.clear();
    const Module* module = Find(name);
    if (!module) return;
    for (const TypeInfo* type : module->Types) {
        for (const FieldInfo& field : type->StaticFields) {
            saved.push_back({&field, field.Type().MakePlace()});
            // The place is already owned by the snapshot, and the value is copied into it rather
            // than the field being referred to.
            CopyValue(field.Type(), field.Static, saved.back().Value.get());
        }
    }
}

// The snapshot is only read, so it serves for any number of restarts. Since CopyValue renews
// arrays, what the application later writes into its own arrays doesn't reach the saved ones.
void ApplicationManager::RestoreStaticFields(const String& name) {
    const auto snapshot = snapshots_.find(name);
    if (snapshot == snapshots_.end()) return;
    for (const SavedField& saved : snapshot->second)
        CopyValue(saved.Field->Type(), saved.Value.get(), saved.Field->Static);
}

// For an array of two arrays of three numbers, the outer target is renewed with length 2, then
// each inner one with length 3, and only the numbers go through Get and Set. Without the renewal
// both sides would share one array.
void ApplicationManager::CopyValue(const TypeInfo& type, const void* from, void* to) {
    if (type.Kind != TypeKind::Array) return type.Set(to, type.Get(from));
    const int32_t length = type.Elements->Length(from);
    type.Elements->Renew(to, length);
    for (int32_t i = 0; i < length; i++)
        CopyValue(*type.Element, type.Elements->At(from, i), type.Elements->At(to, i));
}

// ---- What the others offer

Ref<IContainerPlugin> ApplicationManager::GetContainerPlugin(const String& name) {
    const Module* module = Find(name);
    if (module && module->Plugin) return module->Plugin;
    Log::Info(u"[ApplicationManager.GetContainerPlugin] " +
              (module ? name + u" に IContainerPlugin を実装したクラスが見つかりません。"
                      : u"アセンブリ " + name + u" の読み込みに失敗しました。"));
    return nullptr;
}

namespace {

// The registered one, or else its plugin's.
Bytes KeyOf(const String& name, IContainerPlugin& plugin) {
    const Ref<SecureByteArray> known = ApplicationManager::GetEncryptionKey(name);
    return (known ? known : plugin.GetEncryptionKey())->Get();
}

RecordStore SavesOf(const String& name, const Bytes& key) {
    // The root's folder is asked for as "/": an empty name would mean the application that runs.
    return RecordStore::OpenRecordStore(kSaves, name == ApplicationManager::kRoot ? String(u"/") : name, key);
}

// A record may have been written while another application's key was in force. The key that fits stays in use
// for the records that follow.
Bytes ReadUnderAnyKey(RecordStore& saves, const String& name, int32_t record) {
    // Only IllegalFileException counts as a sign of the wrong key; any other error leaves at once.
    // The keys are tried in the order of their registration.
    try {
        return saves.ReadRecord(record);
    } catch (const util::IllegalFileException&) {
        for (const Key& key : keys_) {
            try {
                const RecordStore others = SavesOf(name, key.Value->Get());
                const Bytes payload = others.ReadRecord(record);
                Log::Info(u"[ApplicationManager.ReadSystemRecord] " + name + u"「" + key.Owner +
                          u"」の暗号化キーが適用されていました。");
                // This replaces the caller's store: if record 0 needed the second key, record 1 is
                // tried with that key first.
                saves = others;
                return payload;
            } catch (const util::IllegalFileException&) {
                continue;
            }
        }
        // The exceptions of the other tries have been handled by now, so this passes on the one
        // from the first read.
        throw;
    }
}

}  // namespace

Bytes ApplicationManager::ReadSystemRecord(const String& name) {
    return UiThread::RunOnUiThread([&]() -> Bytes {
        const Ref<IContainerPlugin> plugin = GetContainerPlugin(name);
        if (!plugin) return nullptr;
        RecordStore saves = SavesOf(name, KeyOf(name, *plugin));
        const int32_t count = saves.GetNumRecords();
        java::io::ByteArrayOutputStream all;
        // The count leads the block and each record follows as a block of its own, the layout that
        // WriteSystemRecord takes apart. Three saves give the number 3 and three blocks.
        StreamUtil::WriteInt(all, count);
        for (int32_t record = 0; record < count; record++)
            StreamUtil::WriteBlock(all, ReadUnderAnyKey(saves, name, record));
        return all.ToByteArray();
    });
}

void ApplicationManager::WriteSystemRecord(const String& name, const Bytes& data) {
    UiThread::RunOnUiThread([&] {
        java::io::ByteArrayInputStream stream(data);
        std::vector<Bytes> records(static_cast<size_t>(StreamUtil::ReadCount(stream, 4)));
        for (Bytes& record : records) {  // all of them, before any is written
            record = StreamUtil::ReadBlock(stream);
            if (record.IsNull()) throw FormatException(u"a block of saves without one of them");
        }
        const Ref<IContainerPlugin> plugin = GetContainerPlugin(name);
        if (!plugin) return;
        // All records are written under this one key, whatever keys they were read with in
        // ReadSystemRecord.
        const RecordStore saves = SavesOf(name, KeyOf(name, *plugin));
        for (size_t i = 0; i < records.size(); i++)
            saves.WriteRecord(static_cast<int32_t>(i), records[i]);
    });
}

Ref<IContainerPlugin> ApplicationManager::BeginContainerPlugin(const String& name) {
    const Ref<IContainerPlugin> plugin = GetContainerPlugin(name);
    if (!plugin) return nullptr;
    const Bytes key = KeyOf(name, *plugin);
    // There is room for one folder only, so these calls must not nest: a second begin before the
    // end would overwrite the folder to go back to.
    rootFolderBackup_ = std::exchange(Config::ROOT_FOLDER, FolderOf(name));
    Encrypter::BackupKey();
    Encrypter::SetEncryptionKey(key);
    // After the folder and the key have been set, so that the record store is set up with both.
    // EndAssemblyCall keeps the same order.
    RecordStore::Setup();
    return plugin;
}

void ApplicationManager::EndAssemblyCall() {
    Config::ROOT_FOLDER = rootFolderBackup_;
    Encrypter::RestoreKey();
    RecordStore::Setup();
}

std::map<String, Value> ApplicationManager::GetGamePlayData(const String& name,
                                                            const std::vector<String>& arguments) {
    return UiThread::RunOnUiThread([&]() -> std::map<String, Value> {
        const Ref<IContainerPlugin> plugin = BeginContainerPlugin(name);
        if (!plugin) return {};
        // Created only once the begin has succeeded, and runs even if the plugin throws, so the
        // folder and key don't stay swapped.
        const Finally end(EndAssemblyCall);
        return plugin->GetGamePlayData(arguments);
    });
}

// ---- Keys

void ApplicationManager::RegisterEncryptionKey(const String& name) {
    const Ref<IContainerPlugin> plugin = GetContainerPlugin(name);
    if (!plugin) return;
    Encrypter::BackupKey();  // the plugin may make its own the current one
    const Finally restore(Encrypter::RestoreKey);
    RegisterEncryptionKey(name, plugin->GetEncryptionKey());
}

void ApplicationManager::RegisterEncryptionKey(const String& name, const Ref<SecureByteArray>& key) {
    // A null or blank name is ignored, as is one that already has a key.
    if (name.IsNull() || name.Trim().IsNullOrEmpty() || GetEncryptionKey(name)) return;
    keys_.push_back({name, key});
}

Ref<SecureByteArray> ApplicationManager::GetEncryptionKey(const String& name) {
    const auto found = std::ranges::find(keys_, name, &Key::Owner);
    return found == keys_.end() ? nullptr : found->Value;
}

String ApplicationManager::SearchKeyAssembly(const Bytes& key) {
    // Compares the bytes, not the objects. If two names share a key, the one registered first is
    // returned.
    const auto found = std::ranges::find_if(
        keys_, [&](const Key& known) { return std::ranges::equal(known.Value->Get().Span(), key.Span()); });
    return found == keys_.end() ? String() : found->Owner;
}

}  // namespace tarnwick::velto::teskel::ui
