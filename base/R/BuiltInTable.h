// What the resource tables of the library and the framework have in common. Their packs are built in:
// start-up loads each one once, and it stays for the whole run.
#pragma once

#include "base/teskel/ui/resource/ResourceManager.h"

namespace tarnwick::R {

// Each table derives from its own BuiltInTable<itself>.
template <class Table>
class BuiltInTable {
    using Image = velto::teskel::ui::Image;
    using Seb = velto::teskel::ui::Seb;

public:
    static inline Ref<velto::teskel::ui::ResourceManager> resource;  // null until it is loaded

    static const Array<Ref<Seb>>& seb() { return resource->seb; }
    static const Array<Ref<Image>>& img() { return resource->img; }
    static const Array<Ref<velto::teskel::ui::SoundBase>>& sound() { return resource->sound; }
    // The picture that the folder's CustomImages have for this number, else the folder's own.
    static Ref<Image> GetImage(int32_t imgId) { return resource->GetImage(imgId); }

    static void Load() {
        const auto manager = New<velto::teskel::ui::ResourceManager>();
        manager->Load(String(Table::kLibrary), String(Table::kPack));
        resource = manager;
    }
};

}  // namespace tarnwick::R

// One sprite set of a table: its constant, its accessor and its id.
#define SPRITE_SET(CONSTANT, Accessor, id)                 \
    static constexpr int32_t CONSTANT = id;                \
    static const Ref<velto::teskel::ui::Seb>& Accessor() { \
        return seb()[id];                                  \
    }
