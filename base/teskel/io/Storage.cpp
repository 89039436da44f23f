#include "base/teskel/io/Storage.h"

#include <algorithm>
#include <optional>

#include "base/common/cfg/Config.h"
#include "base/teskel/io/AssetReader.h"
#include "base/teskel/io/PlayerPrefs.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/input/ActionReplay.h"
#include "base/teskel/util/diagnostics/VeltoException.h"
#include "host/device/Device.h"
#include "host/files/Files.h"

namespace tarnwick::velto::teskel::io {

using common::cfg::Config;
using host::Files;
using native::VeltoPlugin;
using ui::ActionReplay;
using ui::IApplication;
using util::NotPermitException;

namespace {

struct HeapFile {
    String Name;
    Bytes Data;
};

std::vector<HeapFile>& Heap() {
    static std::vector<HeapFile> heap;
    return heap;
}

HeapFile* FindInHeap(const String& name) {
    const auto found =
        std::find_if(Heap().begin(), Heap().end(), [&](const HeapFile& file) { return file.Name == name; });
    return found != Heap().end() ? &*found : nullptr;
}

// Runs what `action` names. Denied access has an error of its own, which tells the player what to do.
template <class Method>
auto Try(const String& action, Method method) {
    try {
        return method();
    } catch (const host::FileError& error) {
        const String message = String::FromUtf8(error.what());
        if (error.Why() != host::FileError::Reason::Denied)
            throw IOException(message, std::current_exception());
        throw NotPermitException(NotPermitException::PermissionType::Storage, message + action,
                                 std::current_exception());
    }
}

// A folder as the machine names it. The player's may have a name that is no UTF-8, and then no text can hold
// it.
std::string WithoutSlash(const String& folder) {
    if (folder.IsNull()) ThrowNullReference();  // a closed storage, which must not mean the root folder
    const String data = IApplication::GetDataPath();
    std::string path = folder.StartsWith(data)
                           ? Files::DataFolder() + folder.Substring(data.Length()).ToUtf8()
                           : folder.ToUtf8();
    while (path.ends_with('/'))
        path.pop_back();
    return path;
}

String WithSlash(const String& folder) {
    return folder.EndsWith(u"/") ? folder : folder + u"/";
}

bool IsFolder(const std::string& path) {
    return path.ends_with('/');
}

// ---- Phones

// Each user of a phone has a folder for each package. `data` lies in one that others can read, as in
// "…/Android/data/PACKAGE/files".
String PackageFolder(const String& data) {
    const int32_t start = data.LastIndexOf(u"data/");
    const int32_t end = data.LastIndexOf(u"/files");
    if (start < 0 || end < start + 5) return data;
    const String package = data.Substring(start + 5, end - start - 5);
    if (!Config::MULTI_USER_ENABLE || VeltoPlugin::IsOwner()) return u"data/data/" + package;
    return u"data/user/" + String::Of(VeltoPlugin::GetSerialNumberForUser()) + u"/" + package;
}

bool Probe(const std::string& folder) {
    const std::string file = folder + "/storage_test.bin";
    try {
        Try(u"/Write:storage_test.bin", [&] {
            Files::Write(file, {});
            Files::Delete(file);
        });
        return true;
    } catch (const NotPermitException&) {
        return false;
    }
}

// Some phones deny the package's folder. What the first run found holds from then on, or saves would seem
// lost when the phone changes its mind.
bool IsWritable(const String& folder) {
    static constexpr char16_t kFound[] = u"_storage_path";
    static std::optional<bool> writable;
    if (!writable && PlayerPrefs::HasKey(kFound)) writable = PlayerPrefs::GetInt(kFound) != 0;
    if (!writable) {
        writable = Probe(WithoutSlash(folder));
        PlayerPrefs::SetInt(kFound, *writable ? 1 : 0);
        PlayerPrefs::Save();
    }
    return *writable;
}

}  // namespace

// ---- One call for one file

Bytes Storage::Read(int32_t media, bool security, const String& name) {
    return Open(media, security)->Read(name);
}

void Storage::Write(int32_t media, bool security, const String& name, const Bytes& data) {
    Open(media, security)->Write(name, data);
}

bool Storage::Exists(int32_t media, const String& name) {
    return Open(media, false)->Exists(name);
}

void Storage::Delete(int32_t media, const String& name) {
    Open(media, false)->Delete(name);
}

// ---- An opened medium

Ref<Storage> Storage::Open(int32_t media, bool security, const String& assemblyName) {
    switch (media) {
        case MEDIA_HEAP:
            if (!Config::USE_HEAP_STORAGE) throw IOException(u"media not found");
            return New<Storage>(media, security);
        case MEDIA_RESOURCE:
            return New<Storage>(media, security);
        case MEDIA_DATAFOLDER:
            return New<Storage>(GetFolder(media), media, security, assemblyName);
        case MEDIA_RECORDSTORE: {
            const auto storage = New<Storage>(GetFolder(media), media, security, assemblyName);
            if (host::OnDevice() && !IsWritable(storage->folder_)) {
                const String below = storage->folder_.Substring(storage->folder_.IndexOf(u"/rs"));
                storage->folder_ = String::FromUtf8(WithoutSlash(IApplication::GetDataPath())) + below;
            }
            return storage;
        }
        default:
            return nullptr;
    }
}

String Storage::GetFolder(int32_t media) {
    if (media != MEDIA_DATAFOLDER && media != MEDIA_RECORDSTORE) return nullptr;
    const String data = IApplication::GetDataPath();
    const String base = host::OnDevice() ? PackageFolder(data) : data;
    return WithSlash(base) + (media == MEDIA_RECORDSTORE ? String(u"rs") : String(u"files"));
}

Storage::Storage(const String& folder, int32_t media, bool /*security*/, const String& assemblyName)
    : media_(media) {
    const String& root = assemblyName.IsNullOrEmpty() ? Config::ROOT_FOLDER : assemblyName;
    folder_ = (folder.IsNullOrEmpty() ? folder : WithSlash(folder)) + root.Replace(u"/", u"");
}

// A name comes from content or even the network, so it must not climb out of the storage's folder.
std::string Storage::PathOf(const String& file) const {
    const std::vector<String> parts = file.Split(u'/');
    const bool climbs = std::find(parts.begin(), parts.end(), u"..") != parts.end();
    const bool nameless =
        std::all_of(parts.begin(), parts.end(), [](const String& part) { return part.IsNullOrEmpty(); });
    if (climbs || nameless) throw ArgumentException(u"no name of a file: \"" + file + u"\"");
    return file.StartsWith(u"/") ? file.ToUtf8() : WithoutSlash(folder_) + "/" + file.ToUtf8();
}

Bytes Storage::Read(const String& name) const {
    const String file = Config::ConvertExtension(name);
    return Try(u"/Read:" + file, [&] { return Load(file); });
}

Bytes Storage::Load(const String& file) const {
    if (media_ == MEDIA_RESOURCE) return AssetReader::GetData(file);
    if (media_ == MEDIA_HEAP) {
        const HeapFile* held = FindInHeap(file);
        return held ? held->Data : nullptr;
    }
    const auto data = Files::Read(PathOf(file));
    return data ? Bytes::Of(*data) : nullptr;
}

void Storage::Write(const String& name, const Bytes& data) const {
    if (media_ == MEDIA_RESOURCE) return;
    const String file = Config::ConvertExtension(name);
    if (media_ == MEDIA_HEAP) {
        HeapFile* held = FindInHeap(file);
        if (held) {
            held->Data = data;
        } else {
            Heap().push_back({file, data});
        }
        return;
    }
    if (ActionReplay::Mode() != ActionReplay::Modes::None)
        return;  // a replayed game must not touch the player's own
    Try(u"/Write:" + file, [&] {
        const std::string path = PathOf(file);
        if (IsFolder(path)) return Files::CreateFolder(path);
        Files::Write(path, data.IsNull() ? std::span<const uint8_t>() : data.Span());
    });
}

bool Storage::Exists(const String& name) const {
    const String file = Config::ConvertExtension(name);
    return Try(u"/Exists:" + file, [&] {
        if (media_ == MEDIA_RESOURCE) return AssetReader::Exist(file);
        if (media_ == MEDIA_HEAP) return FindInHeap(file) != nullptr;
        const std::string path = PathOf(file);
        return IsFolder(path) ? Files::FolderExists(path) : Files::Exists(path);
    });
}

void Storage::Rename(const String& name, const String& newName) const {
    const String file = Config::ConvertExtension(name);
    Try(u"/Rename:" + file, [&] { Files::Rename(PathOf(file), PathOf(Config::ConvertExtension(newName))); });
}

void Storage::Delete(const String& name) const {
    if (media_ == MEDIA_RESOURCE) return;
    const String file = Config::ConvertExtension(name);
    if (media_ == MEDIA_HEAP) {
        std::erase_if(Heap(), [&](const HeapFile& held) { return held.Name == file; });
        return;
    }
    Try(u"/Delete:" + file, [&] {
        const std::string path = PathOf(file);
        IsFolder(path) ? Files::DeleteTree(path) : Files::Delete(path);
    });
}

int32_t Storage::GetSize(const String& name) const {
    const String file = Config::ConvertExtension(name);
    return Try(u"/GetSize:" + file, [&] {
        if (media_ != MEDIA_RESOURCE && media_ != MEDIA_HEAP)
            return static_cast<int32_t>(std::min<int64_t>(Files::Length(PathOf(file)), INT32_MAX));
        const Bytes data = Load(file);
        return data.IsNull() ? -1 : data.Length();
    });
}

Array<String> Storage::GetFiles() const {
    if (media_ == MEDIA_RESOURCE) return nullptr;
    std::vector<String> names;
    if (media_ == MEDIA_HEAP) {
        for (const HeapFile& held : Heap())
            names.push_back(held.Name);
    } else {
        const auto files = Try(u"/GetFiles", [&] { return Files::ListTree(WithoutSlash(folder_)); });
        for (const std::string& file : files)
            names.push_back(String::FromUtf8(file));
    }
    return Array<String>::Of(names);
}

bool Storage::_filenameCheck(const String& name) {
    const int32_t dot = name.LastIndexOf(u'.');
    const int32_t length = dot < 0 ? name.Length() : dot;
    return length >= 1 && length <= 8 && (dot < 0 || name.Length() - dot - 1 <= 3);
}

}  // namespace tarnwick::velto::teskel::io
