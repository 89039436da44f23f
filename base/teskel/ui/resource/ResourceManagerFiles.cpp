// How the files of a folder become images, sprite sets and sounds.
#include "base/common/cfg/Config.h"
#include "base/teskel/ui/image/ImageAtlasManager.h"
#include "base/teskel/ui/resource/ResourceManager.h"
#include "base/teskel/ui/sound/SoundBase.h"
#include "base/teskel/util/diagnostics/Blemishes.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/pack/JarInflater.h"
#include "base/teskel/util/text/Language.h"
#include "base/teskel/util/text/StringUtil.h"

namespace tarnwick::velto::teskel::ui {

using common::cfg::Config;
using util::JarInflater;
using util::Language;
using util::Log;
using util::StringUtil;

namespace {

// A file of another pack, which the second start loads.
bool IsOther(const String& entry) {
    return entry.StartsWith(u"../") || entry.StartsWith(u"..\\");
}

}  // namespace

// Makes the files' contents, on the UI thread.
class ResourceManager::Loader {
public:
    Loader(ResourceManager& manager, JarInflater& jar) : manager_(manager), jar_(jar) {}

    void Load(int32_t kind, const ResourceList::Line& line) {
        // A skipped line leaves its slot as it was and is not counted as a failure.
        if (!manager_.CheckFileEffective(line.Entry)) return;
        constexpr struct {
            std::u16string_view Name;
            void (Loader::*Load)(int32_t id, const String& entry);
        } kKinds[] = {{u"loadImage", &Loader::LoadImage},
                      {u"loadSeb", &Loader::LoadSeb},
                      {u"loadSound", &Loader::LoadSound}};
        // The kind is the index into this table, so the rows must stand in the order of the RES_
        // numbers.
        const auto& [name, load] = kKinds[kind];
        // Sounds keep their path, in lower case, because LoadSound puts the manager's directory
        // before it. Images and sprite sets are looked up in the archive by bare name.
        const String entry = kind == RES_SOUND ? line.Entry.ToLower() : GetFileName(line.Entry);
        // One bad file must not end the loading of the rest. The loaders fill their slot as their
        // last step, so after an error it still holds what it held before.
        try {
            (this->*load)(line.Id, entry);
        } catch (const std::exception& error) {
            // Only the part before the first comma names the file: "a.png,bin" is reported as
            // "a.png".
            const String file = StringUtil::Split(entry, u",")[0];
            Log::Error(String(name) + u"に失敗:" + file, error);
            Log::Survived(u"the resource " + file, error);
            manager_.failedFiles_.push_back(file);
        }
    }

private:
    Bytes Read(const String& file) const {
        const Bytes data = jar_.GetData(file);
        // The exception ends in Load, which notes the file as failed.
        if (data.IsNull()) throw IOException(u"the folder has no file " + file);
        return data;
    }

    void LoadImage(int32_t id, const String& text) {
        const ImageEntry entry = ImageEntry::Parse(text);
        // An unknown option is only logged; the image is still made from the options that were
        // understood.
        if (entry.HasUnknown)
            Log::Info(
                u"ｲﾒｰｼﾞのｵﾌﾟｼｮﾝが[bin][res][pt][bi][tri][24][32][565][4444][*.pal][q][@]"
                u"のどれにも当てはまりません:" +
                text);
        const Ref<Image> image = MakeImage(entry);
        const ImageEntry::Resolution& size = Language::Japanese() ? entry.Size : entry.EnglishSize;
        image->SetStandardResolution(size.Width, size.Height);
        image->folderName_ = manager_.folderName_;
        image->useBin_ = entry.Bin;
        image->renderQueue_ = entry.RenderQueue;
        image->imageAtlasId_ = entry.Atlas;
        // The shift binds tighter than the "and", so this tests the one bit that belongs to
        // images.
        if (manager_.recordNameBits_ & 1 << RES_IMAGE || util::Blemishes::Watcher())
            image->SetName(entry.File);
        manager_.img[id] = image;
    }

    Ref<Image> MakeImage(const ImageEntry& entry) const {
        // With a resource id set, the image gets the ids and the file name, and neither the
        // archive nor the atlases are asked.
        if (manager_.rsId_ != -1)
            return New<Image>(manager_.rsId_, manager_.rcId_, entry.File, entry.Palette, entry.Format,
                              entry.Filter);
        // Here the image gets paths instead of contents, so Read does not check that the file is
        // there.
        if (entry.Res && !entry.Bin) {
            const String folder = jar_.GetDirectory();
            return New<Image>(folder + entry.File, entry.Palette.IsNull() ? nullptr : folder + entry.Palette,
                              entry.Format, entry.Filter);
        }
        const Bytes file = Read(entry.File);
        if (!entry.Bin) {
            // An image found in an atlas is returned as it is; the palette of the entry is not
            // applied to it.
            if (const Ref<Image> image = FindInAtlas(entry.File, file)) return image;
        }
        // Read with GetData and not Read, so a missing palette file gives no error here and null
        // is handed on.
        const Bytes palette = entry.Palette.IsNull() ? nullptr : jar_.GetData(entry.Palette);
        const Bytes picture = Image::OverwritePaletteData(file, palette);
        return entry.Bin ? New<Image>(picture, entry.Format, entry.Filter)
                         : Image::Load(picture, entry.Format, entry.Filter);
    }

    Ref<Image> FindInAtlas(const String& name, const Bytes& file) const {
        ImageAtlasManager& atlases = ImageAtlasManager::GetInstance();
        if (!atlases.IsLoadAtlas()) return nullptr;
        const String& folder = manager_.folderName_;
        // The name with its folder is tried first, since two folders may hold files of the same
        // name: "chara/a.png", then "a.png". Without a folder name only the second is tried.
        const Ref<Image> image =
            folder.IsNull() ? nullptr : atlases.LoadImageFromAtlas(folder + u"/" + name, file);
        return image ? image : atlases.LoadImageFromAtlas(name, file);
    }

    void LoadSeb(int32_t id, const String& text) {
        const SebEntry entry = SebEntry::Parse(text);
        // A reference into the map, so that the first set made from a file is remembered below. If
        // reading fails the entry stays null, and the next line with this file tries to read it
        // again.
        Ref<Seb>& first = sebs_[entry.File];
        const Ref<Seb> seb = first ? New<Seb>(*first) : New<Seb>(Read(entry.File));
        if (!first) first = seb;
        if (manager_.recordNameBits_ & 1 << RES_SEB || util::Blemishes::Watcher()) seb->SetName(entry.File);
        seb->SetResource(RefTo(&manager_));
        seb->Reverse(entry.FlipU, entry.FlipV);
        seb->SetCacheSize(entry.Cache);
        manager_.seb[id] = seb;
    }

    void LoadSound(int32_t id, const String& entry) {
        const String file = Config::ConvertExtension(entry);
        // Null when the converted name does not end in "ogg". The slot is then emptied without an
        // error and without an entry among the failed files.
        const Ref<SoundBase> sound = ResourceManager::LoadSound(manager_.directory_ + file);
        if (sound && manager_.recordNameBits_ & 1 << RES_SOUND) sound->SetName(file);
        manager_.sound[id] = sound;
    }

    ResourceManager& manager_;
    JarInflater& jar_;
    // Lives as long as the loader, which is one run of LoadFiles; a second run reads its files
    // anew.
    std::map<String, Ref<Seb>> sebs_;  // by file: others of the same file share its frames
};

bool ResourceManager::CheckFileEffective(const String& entry) const {
    // While loaded_ is false only entries of this folder pass, and once it is true only those that
    // start with "../" or "..\". Empty entries never pass.
    return !entry.IsNullOrEmpty() && IsOther(entry) == loaded_;
}

String ResourceManager::GetFileName(const String& entry) {
    if (!IsOther(entry)) return entry.Trim();
    // With one kind of slash left, a single search finds the end of the path: "..\b\x.png" gives
    // "x.png".
    const String path = entry.Replace(u"\\", u"/");
    return path.Substring(path.LastIndexOf(u'/') + 1).Trim();
}

void ResourceManager::LoadFiles(JarInflater& jar) {
    // Holds pointers to the lines, so the lists must not change until the loop below has ended.
    std::vector<std::pair<int32_t, const ResourceList::Line*>> files;
    for (const int32_t kind : {RES_IMAGE, RES_SEB, RES_SOUND}) {
        for (const ResourceList::Line& line : list_[static_cast<size_t>(kind)].Lines())
            files.emplace_back(kind, &line);
    }
    Loader loader(*this, jar);
    loadCnt_ = 0;
    // Skipped and failed files count too, because Load returns normally for both. The counter thus
    // tells how many lines are done, not how many files were loaded.
    ForEach(yieldTime_, files, [&](const auto& file) {
        loader.Load(file.first, *file.second);
        loadCnt_++;
    });
}

// Tells the images that are put together from pieces of others where these are.
void ResourceManager::LoadParts(JarInflater& jar) const {
    // Must come after LoadFiles: it passes over images whose slot is empty, and LoadOptimize is
    // given the whole image table to find the other pictures in. An image without an option file
    // is left as it is.
    ForEach(yieldTime_, list_[RES_IMAGE].Lines(), [&](const ResourceList::Line& line) {
        const String file = Image::GetOptionFile(GetFileName(line.Entry));
        if (!img[line.Id] || !jar.Exist(file)) return;
        try {
            img[line.Id]->LoadOptimize(jar.GetData(file), img);
        } catch (const std::exception& error) {
            Log::Info(u"loadOptimize [" + file + u"]", error);  // the picture itself is whole
        }
    });
}

Ref<Seb> ResourceManager::LoadSeb(const Bytes& src) {
    return New<Seb>(src);
}
Ref<Seb> ResourceManager::LoadSeb(java::io::InputStream& stream) {
    return New<Seb>(stream);
}

Ref<SoundBase> ResourceManager::LoadSound(const String& file) {
    // The ending is judged after conversion, so a name with another ending still loads if the
    // configuration turns it into "ogg".
    return Config::ConvertExtension(file).EndsWith(u"ogg") ? LoadSound(file, SOUND_OGG) : nullptr;
}

Ref<SoundBase> ResourceManager::LoadSound(const String& file, int32_t format) {
    return format == SOUND_OGG ? SoundOGG::Load(Config::ConvertExtension(file)) : nullptr;
}

Ref<SoundBase> ResourceManager::LoadSound(const Bytes& /*src*/) {
    throw NotSupportedException(u"loadSound:バイナリからのロードは対応していません。");
}

Ref<SoundBase> ResourceManager::LoadSound(java::io::InputStream& /*stream*/) {
    throw NotSupportedException(u"loadSound:ストリームからのロードは対応していません。");
}

}  // namespace tarnwick::velto::teskel::ui
