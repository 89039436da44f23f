// How resource folders are loaded and released. ResourceManagerFiles.cpp reads what is in them.
#include "base/teskel/ui/resource/ResourceManager.h"

#include <algorithm>
#include <mutex>
#include <set>

#include "base/Finally.h"
#include "base/TypeInfo.h"
#include "base/common/cfg/Config.h"
#include "base/java/lang/JInteger.h"
#include "base/java/lang/JSystem.h"
#include "base/teskel/io/RecordStore.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/image/ImageAtlasManager.h"
#include "base/teskel/ui/sound/SoundBase.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/pack/JarInflater.h"
#include "base/teskel/util/text/Language.h"
#include "base/teskel/util/text/StringUtil.h"

namespace tarnwick::velto::teskel::ui {

using common::cfg::Config;
using java::lang::JInteger;
using java::lang::JSystem;
using util::JarInflater;
using util::Language;
using util::Log;
using util::StringUtil;

namespace {

constexpr int32_t kPause = 200;  // milliseconds after which work on all images lets the UI thread go on

// All managers that are loaded. Loading threads come and go.
struct Registry {
    std::mutex Lock;
    // Plain pointers that keep no manager alive. Each manager takes itself out in Leave, which its
    // destructor calls.
    std::vector<ResourceManager*> Managers;
};
Registry& Loaded() {
    static Registry& registry = *new Registry;  // managers may live to the very end
    return registry;
}

struct OpenPack {
    int32_t RsId, RcId;
    Ref<JarInflater> Jar;
};
// There is no lock here, so calls must not overlap. LoadJarImages comes here on the UI thread.
std::vector<OpenPack>& OpenPacks() {
    static std::vector<OpenPack> packs;
    return packs;
}

// ---- Lists in the player's language. They may name only what is different; the rest comes from the plain
// list.

// Calls `action` with the number of each line. A line without one has the next after the line before it.
template <class Action>
void ForNumberedLines(const std::vector<String>& lines, Action action) {
    int32_t id = 0;
    for (const String& line : lines) {
        // An empty line uses up no number: "a" numbered 4, an empty line and "b" give 4 and 5.
        if (line.Length() == 0) continue;
        const int32_t tab = line.IndexOf(u'\t');
        if (tab >= 0) id = JInteger::ParseInt(line.Substring(0, tab));
        action(id++, line);
    }
}

void AddMissingLines(std::vector<String>& lines, const std::vector<String>& plain) {
    std::set<int32_t> known;
    ForNumberedLines(lines, [&](int32_t id, const String&) { known.insert(id); });
    std::vector<String> missing;
    ForNumberedLines(plain, [&](int32_t id, const String& line) {
        if (!known.contains(id)) missing.push_back(line);
    });
    lines.insert(lines.end(), missing.begin(), missing.end());
}

std::vector<String> ReadLines(JarInflater& jar, const String& file) {
    std::vector<String> lines;
    const Array<String> read = StringUtil::LoadStringArray(jar, file);
    // No array counts as an empty list, so a folder need not have a list of each kind.
    if (read.IsNull()) return lines;
    for (const String& line : read)
        lines.push_back(line.Trim());
    return lines;
}

}  // namespace

// ---- The folder

ResourceManager::ResourceManager(const String& imgList, const String& sebList, const String& sndList,
                                 const String& figList, const String& actList, const String& texList,
                                 const String& grpList)
    : img(0), seb(0), sound(0) {
    // Both arrays are in the order of the RES_ constants, by which `listFile_`, `lines_` and
    // `list_` are indexed too.
    constexpr std::u16string_view kUsual[] = {u"img.inf", u"seb.inf", u"snd.inf", u"fig.inf",
                                              u"act.inf", u"tex.inf", u"grp.inf"};
    const String* const names[] = {&imgList, &sebList, &sndList, &figList, &actList, &texList, &grpList};
    for (size_t kind = 0; kind < RES_MAX; kind++) {
        const String& name = *names[kind];
        // "night" becomes "night.inf", while "night.txt" stays. An empty name must stay empty, as
        // LoadReady skips the kind by its length.
        const bool isWhole = name.IsNullOrEmpty() || name.Contains(u".");
        listFile_[kind] = name.IsNull() ? String(kUsual[kind]) : isWhole ? name : name + u".inf";
    }
}

const TypeInfo& ResourceManager::Type() {
    static const TypeInfo type = TypeInfo::Class<ResourceManager>(u"velto.teskel.ui.ResourceManager");
    return type;
}

// Does not call Dispose, which would wait for the UI thread; images, sprite sets and sounds are
// merely let go of. Without Leave the registry would keep a dangling pointer.
ResourceManager::~ResourceManager() {
    Leave();
}

void ResourceManager::Leave() {
    const std::lock_guard lock(Loaded().Lock);
    std::erase(Loaded().Managers, this);
}

std::vector<Ref<ResourceManager>> ResourceManager::All() {
    // A destructor that has begun waits for this lock in Leave, so the pointers in the list can
    // still be asked for a reference.
    const std::lock_guard lock(Loaded().Lock);
    std::vector<Ref<ResourceManager>> all;
    for (ResourceManager* manager : Loaded().Managers) {
        // Unless another thread is just destroying it.
        if (const auto object = manager->weak_from_this().lock())
            all.emplace_back(std::static_pointer_cast<ResourceManager>(object));
    }
    return all;
}

void ResourceManager::SetFolderName(const String& name) {
    folderName_ = name;
    if (name.IsNull()) return;
    // The last dot decides, and a slash counts only without one: "maps/road.dat" gives
    // "maps/road", and "road/" gives "road". A name with neither stays whole.
    const int32_t dot = name.LastIndexOf(u'.');
    const int32_t end = dot >= 0 ? dot : name.LastIndexOf(u'/');
    if (end >= 0) folderName_ = name.Substring(0, end);
}

Ref<Image> ResourceManager::GetImage(int32_t texId) const {
    // A custom image that is null or already disposed does not count, and the folder's own is
    // used. `texId` is not checked here and must be within `img`.
    const auto custom = CustomImages.find(texId);
    if (custom != CustomImages.end() && custom->second && !custom->second->IsDisposed())
        return custom->second;
    return img[texId];
}

// ---- Loading

void ResourceManager::Load(JarInflater& jar) {
    // On a manager that is already loaded this returns at once, and LoadStart then adds files from
    // the new pack.
    LoadReady(jar);
    LoadStart(jar);
}

void ResourceManager::Load(const Bytes& pack) {
    JarInflater jar(pack);
    Load(jar);
}

void ResourceManager::Load(const String& directory) {
    const int32_t dot = directory.LastIndexOf(u'.');
    JarInflater jar(dot < 0 ? directory : directory.Substring(0, dot));
    Load(jar);
}

void ResourceManager::Load(int32_t rsId, int32_t rcId) {
    JarInflater jar(io::RecordStore::ReadRecord(rsId, rcId));
    // Set after the record was read, so that a failure there leaves the old numbers, and before
    // Load, whose call of Dispose does not touch them. LoadJarImages opens the record again by
    // them.
    rsId_ = rsId;
    rcId_ = rcId;
    Load(jar);
}

void ResourceManager::Load(const String& library, const String& name) {
    JarInflater jar(library, name);
    Load(jar);
}

void ResourceManager::LoadReady(const Bytes& pack) {
    JarInflater jar(pack);
    LoadReady(jar);
}

void ResourceManager::LoadStart(const Bytes& pack) {
    JarInflater jar(pack);
    LoadStart(jar);
}

void ResourceManager::LoadReady(JarInflater& jar) {
    if (loaded_) return;
    // Clears what an earlier LoadReady without a start has left, also `loadNum_`, which the loop
    // below counts up from 0.
    Dispose();
    if (const String& directory = jar.GetDirectory(); !directory.IsNull()) {
        directory_ = u"Data/" + Config::ROOT_FOLDER + directory;
        // A name that was set before loading is kept.
        if (folderName_.IsNull()) SetFolderName(directory);
    }
    for (size_t kind = 0; kind < RES_MAX; kind++) {
        if (listFile_[kind].Length() > 0) ReadList(jar, kind);
        loadNum_ += static_cast<int32_t>(lines_[kind].size());
    }
}

void ResourceManager::ReadList(JarInflater& jar, size_t kind) {
    // The first reading is in the player's language. `lines` refers to the member, so the lines
    // added below end up there too.
    std::vector<String>& lines = lines_[kind] = ReadLines(jar, listFile_[kind]);
    if (Language::GetLanguagePackFolders().IsNull()) return;
    try {
        Language::SetUseResourceLanguage(false);
        // Switches back even if the plain list cannot be read; otherwise later reading would stay
        // without the player's language.
        const Finally useAgain([] { Language::SetUseResourceLanguage(true); });
        AddMissingLines(lines, ReadLines(jar, listFile_[kind]));
    } catch (const std::exception& error) {
        // The lines in the player's language are already stored, so loading goes on with them
        // alone.
        Log::Info(error);
    }
}

void ResourceManager::SetLoadFileList(int32_t type, const Array<String>& list) {
    // A type outside 0 to 6 throws, also a negative one, which becomes a huge index. A call before
    // LoadReady would be lost, as that clears the lines; one after LoadStart comes too late, as
    // they are numbered there.
    std::vector<String>& lines = lines_.at(static_cast<size_t>(type));
    // Keeps the total in step: with 10 files, replacing 4 lines by 6 gives 12.
    loadNum_ -= static_cast<int32_t>(lines.size());
    lines.clear();
    if (!list.IsNull()) {
        for (const String& line : list)
            lines.push_back(line.Trim());
    }
    loadNum_ += static_cast<int32_t>(lines.size());
}

int32_t ResourceManager::GetProgLevel() const {
    // Rounds down, so 3 of 8 files are 37 percent. Without files it stays 0 instead of dividing by
    // zero.
    return loadNum_ == 0 ? 0 : loadCnt_ * 100 / loadNum_;
}

void ResourceManager::LoadStart(JarInflater& jar) {
    // A later start keeps the lists and arrays of the first, so that its files join those already
    // loaded under the same numbering.
    const bool isFirst = !loaded_;
    try {
        if (isFirst) {
            for (size_t kind = 0; kind < RES_MAX; kind++)
                list_[kind] = ResourceList(lines_[kind]);
            img = Array<Ref<Image>>(list_[RES_IMAGE].GetSlots());
            seb = Array<Ref<Seb>>(list_[RES_SEB].GetSlots());
            sound = Array<Ref<SoundBase>>(list_[RES_SOUND].GetSlots());
        }
        LoadFiles(jar);
        LoadParts(jar);
        FillAtlases();
    } catch (const std::exception&) {
        // A failed first start leaves nothing half loaded. A failed later one must not take away
        // what was there before.
        if (isFirst) Dispose();
        throw;
    }
    loaded_ = true;
    const std::lock_guard lock(Loaded().Lock);
    std::vector<ResourceManager*>& all = Loaded().Managers;
    // A later start finds the manager already listed and must not enter it twice.
    if (std::find(all.begin(), all.end(), this) == all.end()) all.push_back(this);
}

void ResourceManager::FillAtlases() const {
    ImageAtlasManager& atlases = ImageAtlasManager::GetInstance();
    if (!atlases.IsEnable()) return;
    std::map<int32_t, std::vector<Ref<Image>>> images;
    for (const Ref<Image>& image : img) {
        // Images that already have a region are left out, so a second start passes on just the new
        // ones. -1 stands for no atlas.
        if (image && image->ImageAtlasId() != -1 && !image->GetAtlasRegion())
            images[image->ImageAtlasId()].push_back(image);
    }
    // The images are grouped first, so that an atlas gets its new members in one call.
    for (auto& [atlas, members] : images)
        atlases.ImageToAtlas(atlas, -1, std::move(members), nullptr);
}

void ResourceManager::Dispose(bool keepFileList) {
    // Free numbers are null and are passed over.
    const auto dispose = [](const auto& item) {
        if (item) item->Dispose();
    };
    ForEach(kPause, sound, dispose);
    ForEach(kPause, seb, dispose);
    ForEach(kPause, img, dispose);
    Leave();
    img = Array<Ref<Image>>(0);
    seb = Array<Ref<Seb>>(0);
    sound = Array<Ref<SoundBase>>(0);
    // With the raw lines kept, LoadStart can number them again without another LoadReady.
    if (!keepFileList) lines_ = {};
    list_ = {};
    CustomImages.clear();
    failedFiles_.clear();
    // From here on LoadReady reads lists again. The record numbers and the folder name are kept
    // for that.
    loaded_ = false;
    loadNum_ = loadCnt_ = 0;
}

void ResourceManager::StartAsyncTask(int32_t yieldTime, const std::function<bool(int32_t index)>& method) {
    // `isOver` and the index live outside the calls to the UI thread, so the next turn goes on
    // where the last one stopped.
    bool isOver = false;
    for (int32_t index = 0; !isOver;) {
        IApplication::RunOnUiThread([&] {
            const int64_t begin = JSystem::CurrentTimeMillis();
            // The clock is read after a step, so a turn does at least one even with a `yieldTime`
            // of 0, and a long step is not cut short. For three items ForEach is asked four times,
            // and index 3 ends it.
            do {
                isOver = !method(index);
                index++;
            } while (!isOver && JSystem::CurrentTimeMillis() - begin < yieldTime);
        });
    }
}

// ---- All images at once

void ResourceManager::ForImages(const std::function<void(Image&)>& action) const {
    ForEach(kPause, img, [&](const Ref<Image>& image) {
        if (image) action(*image);
    });
}

void ResourceManager::UseAllImages() {
    ForImages([](Image& image) { image.Use(); });
}

void ResourceManager::UnuseAllImages() {
    ForImages([](Image& image) { image.Unuse(); });
}

void ResourceManager::LoadJarImages() {
    ForImages([&](Image& image) {
        // Just images with `useBin_` from a record get their bytes below; others are put to use at
        // once.
        if (!image.useBin_ || rsId_ == -1) {
            image.Use();
            image.SetExpiration(false, -1);
            return;
        }
        // Opened for the first such image and found again for the next, so the record is not read
        // once per image.
        const Ref<JarInflater> jar = OpenJarCache(rsId_, rcId_);
        const Bytes palette = image.paletteFile_.IsNull() ? nullptr : jar->GetData(image.paletteFile_);
        image.src_ = Image::OverwritePaletteData(jar->GetData(image.file_), palette);
        const String parts = Image::GetOptionFile(image.file_);
        // The option file need not exist. Null also clears bytes from an earlier call.
        image.optSrc_ = jar->Exist(parts) ? jar->GetData(parts) : nullptr;
    });
}

void ResourceManager::DisposeJarImages() {
    ForImages([&](Image& image) {
        image.Unuse();
        // The bytes are dropped only if there is a record to read them from again.
        if (rsId_ != -1) image.src_ = image.optSrc_ = nullptr;
        image.SetExpiration(false, -1);
    });
}

// ---- Packs that images are read from

Ref<JarInflater> ResourceManager::OpenJarCache(int32_t rsId, int32_t rcId) {
    for (const OpenPack& pack : OpenPacks()) {
        if (pack.RsId == rsId && pack.RcId == rcId) return pack.Jar;
    }
    // Entered after the record was read, so a failure leaves no entry behind.
    const auto jar = New<JarInflater>(io::RecordStore::ReadRecord(rsId, rcId));
    OpenPacks().push_back({rsId, rcId, jar});
    return jar;
}

// Whoever still holds a pack from OpenJarCache keeps it; the next call for that record reads it
// anew.
void ResourceManager::CloseJarCache() {
    OpenPacks().clear();
}

}  // namespace tarnwick::velto::teskel::ui
