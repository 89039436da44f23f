// Every picture, sprite set and sound of the game by name, from anywhere in the game. There is a table for
// each archive: its constants are ids, its functions give what was loaded, and reaching into an archive that
// is not loaded is an error.
//
//     R::Com::FingerD()->Draw(g, x, y);
//     SoundPlayer::GetInstance().Play(R::Sound::Placed());
//     R::Ranking::Load();  …  R::Ranking::Dispose();
#pragma once

#include "base/teskel/ui/sound/SoundBase.h"
#include "game/resource/Resource.h"

namespace tarnwick::R {

template <resource::Resource::Slot* kSlot, int32_t kRecord>
class Table {
    using Image = velto::teskel::ui::Image;
    using Manager = velto::teskel::ui::ResourceManager;
    using Archive = resource::Resource;

public:
    static const Ref<Manager>& Resource() { return *kSlot; }
    static void SetResource(const Ref<Manager>& manager) { *kSlot = manager; }  // the old one is not disposed

    static const Array<Ref<velto::teskel::ui::Seb>>& seb() { return (*kSlot)->seb; }
    static const Array<Ref<Image>>& img() { return (*kSlot)->img; }
    static const Array<Ref<velto::teskel::ui::SoundBase>>& sound() { return (*kSlot)->sound; }
    // Images that replace others, by id, while sprite sets are drawn.
    static auto& CustomImages() { return (*kSlot)->CustomImages; }

    static String Folder() { return String(Archive::Get(kRecord).name); }
    // With null, the usual lists are loaded; "img2" means the list "img2.inf".
    static void Load(const String& imgList = nullptr, const String& sebList = nullptr) {
        Archive::Load(kRecord, imgList, sebList);
    }
    static void LoadResource(const String& imgList = nullptr, const String& sebList = nullptr) {
        Load(imgList, sebList);
    }
    static void Dispose() { Archive::Dispose(kRecord); }
    static Ref<velto::teskel::util::JarInflater> Open() { return Archive::Open(kRecord); }
};

namespace archive {
#define ARCHIVE(Constant, name, slot, Kind) \
    using Constant = Table<&resource::Resource::slot, resource::Resource::RSRES_##Constant>;
#define NAME_ONLY(Constant, name)
#include "game/resource/Archives.def"
#undef ARCHIVE
#undef NAME_ONLY
}  // namespace archive

#define TABLE(Name, ARCHIVE)               \
    class Name : public archive::ARCHIVE { \
    public:
#define TABLE_END \
    }             \
    ;
#define IMAGES struct Image {
#define IMAGES_END \
    }              \
    ;
#define SET(CONSTANT, Accessor, id)                        \
    static constexpr int32_t CONSTANT = id;                \
    static const Ref<velto::teskel::ui::Seb>& Accessor() { \
        return seb()[id];                                  \
    }
#define IMAGE(CONSTANT, Accessor, id)                        \
    static constexpr int32_t CONSTANT = id;                  \
    static const Ref<velto::teskel::ui::Image>& Accessor() { \
        return img()[id];                                    \
    }
#define SOUND(CONSTANT, Accessor, id)                            \
    static constexpr int32_t CONSTANT = id;                      \
    static const Ref<velto::teskel::ui::SoundBase>& Accessor() { \
        return sound()[id];                                      \
    }
#include "game/resource/Ids.def"
#undef TABLE
#undef TABLE_END
#undef IMAGES
#undef IMAGES_END
#undef SET
#undef IMAGE
#undef SOUND

}  // namespace tarnwick::R
