/*
 * Ties each archive's record number to its name, its form and the slot for its loaded content.
 * Archives.def is expanded here for the slots and for kArchives, and in the header for the
 * numbers, so one order holds for all. OpenContent needs the key first and then registers the
 * names. Load fills a slot, Dispose empties it, and Open gives separate access to an archive
 * without touching its slot.
 */
#include "game/resource/Resource.h"

#include "base/teskel/io/AssetReader.h"
#include "base/teskel/io/RecordStore.h"
#include "base/teskel/util/codec/Encrypter.h"
#include "host/files/Files.h"

namespace tarnwick::resource {

using velto::teskel::io::AssetReader;
using velto::teskel::io::RecordStore;
using velto::teskel::io::Storage;
using velto::teskel::ui::ResourceManager;
using velto::teskel::util::Encrypter;
using velto::teskel::util::JarInflater;

#define ARCHIVE(Constant, name, slot, Kind) Resource::Slot Resource::slot;
#define NAME_ONLY(Constant, name)
#include "game/resource/Archives.def"
#undef ARCHIVE
#undef NAME_ONLY
Array<int32_t> Resource::bodyHeadHeight_;

namespace {

// The index in this table is the record number. Entries with only a name have a null slot, so Load
// and Dispose mustn't be called for them.
constexpr Resource::Archive kArchives[] = {
#define ARCHIVE(Constant, name, slot, Kind) {name, Resource::Form::Kind, &Resource::slot},
#define NAME_ONLY(Constant, name) {name, Resource::Form::Pack, nullptr},
#include "game/resource/Archives.def"
#undef ARCHIVE
#undef NAME_ONLY
};

Bytes ReadPack(const Resource::Archive& archive) {
    const String file = String(archive.name) + u".dat";
    const Bytes pack = Storage::Read(Storage::MEDIA_RESOURCE, file);
    if (pack.IsNull()) throw IOException(u"there is no " + file);
    return pack;
}

}  // namespace

void Resource::OpenContent() {
    if (!Encrypter::LoadKey())
        throw Exception(u"there is no content in " + String::FromUtf8(host::Assets::Folder()));
    AssetReader::SetSecurity(nullptr, true);
    RegisterArchives();
}

void Resource::RegisterArchives() {
    // The store hands out its own numbers, so each is compared with the index. A name registered
    // earlier would shift them, and records would then be read from the wrong archive.
    for (int32_t record = 0; record < ARCHIVES; ++record) {
        if (RecordStore::CreateResource(String(kArchives[record].name)) != record)
            throw Exception(u"another archive took the number of " + String(kArchives[record].name));
    }
}

const Resource::Archive& Resource::Get(int32_t record) {
    if (record < 0 || record >= ARCHIVES) throw ArgumentOutOfRangeException(u"archive " + String::Of(record));
    return kArchives[record];
}

void Resource::Load(int32_t record, const String& imgList, const String& sebList) {
    // The old content goes first, and an invalid record number already throws here.
    Dispose(record);
    const Archive& archive = Get(record);
    const auto manager = New<ResourceManager>(imgList, sebList);
    // The manager gets its folder name and its place in the slot before it loads, so the slot
    // isn't null even if loading throws.
    manager->SetFolderName(String(archive.name));
    *archive.slot = manager;
    if (archive.form == Form::Folder) {
        manager->Load(String(archive.name));
    } else {
        manager->Load(ReadPack(archive));
    }
}

// Calling it for an empty slot is allowed and changes nothing.
void Resource::Dispose(int32_t record) {
    Slot& slot = *Get(record).slot;
    if (slot) slot->Dispose();
    slot = nullptr;
}

Ref<JarInflater> Resource::Open(int32_t record) {
    const Archive& archive = Get(record);
    return archive.form == Form::Folder ? New<JarInflater>(String(archive.name))
                                        : New<JarInflater>(ReadPack(archive));
}

}  // namespace tarnwick::resource
