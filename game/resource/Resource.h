// The archives that ship with the game. Each has a record number for the whole run, and most have a slot with
// what was loaded from them. The tables in game/R.h read the slots; the boot screen fills them.
//
//     Resource::RegisterArchives();                                          once, at start-up
//     const Bytes tables = RecordStore::ReadRecord(1, Resource::RSRES_XLS);
#pragma once

#include "base/teskel/ui/resource/ResourceManager.h"
#include "base/teskel/util/pack/JarInflater.h"

namespace tarnwick::resource {

class Resource {
public:
    using Slot = Ref<velto::teskel::ui::ResourceManager>;
    enum class Form { Pack, Folder };
    struct Archive {
        std::u16string_view name;
        Form form;
        Slot* slot;  // null for the two that only keep their numbers
    };

    // ---- Record numbers, in store 1
    enum Record : int32_t {
#define ARCHIVE(Constant, name, slot, Kind) RSRES_##Constant,
#define NAME_ONLY(Constant, name) RSRES_##Constant,
#include "game/resource/Archives.def"
#undef ARCHIVE
#undef NAME_ONLY
        ARCHIVES
    };

    // ---- Slots, null until something is loaded
#define ARCHIVE(Constant, name, slot, Kind) static Slot slot;
#define NAME_ONLY(Constant, name)
#include "game/resource/Archives.def"
#undef ARCHIVE
#undef NAME_ONLY

    // Tools, tests and benchmarks begin with this: the key of the packs, and then the archives.
    static void OpenContent();

    // Must be called before any other name is registered, so that the archives get the numbers above.
    static void RegisterArchives();
    static const Archive& Get(int32_t record);

    // Replaces what the archive's slot holds. With null, the usual lists are loaded; "img2" means the list
    // "img2.inf". After an error, the slot has an empty manager.
    static void Load(int32_t record, const String& imgList = nullptr, const String& sebList = nullptr);
    static void Dispose(int32_t record);
    static Ref<velto::teskel::util::JarInflater> Open(int32_t record);

    // Which season (0 to 3) and which grade of the terminal the pictures on the map are for.
    static inline int32_t loadedChipResourceSeason_ = -1;
    static inline int32_t loadedChipResourceGrade_ = -1;

    // Frames of a guest's face
    static constexpr int32_t BARBG_SATISFACTION_NORMAL = 0;
    static constexpr int32_t BARBG_SATISFACTION_HAPPY = 1;
    static constexpr int32_t BARBG_SATISFACTION_LHAPPY = 2;

    // How high above the ground each sprite set of "body" has its head; null until the boot has measured
    // them.
    static Array<int32_t> bodyHeadHeight_;
};

}  // namespace tarnwick::resource
