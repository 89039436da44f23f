// Every saved value by its name, from anywhere in the game: S::Money() is that of the airport being played,
// S::System::TitleCount() belongs to the player. GameSlots.def and SystemSlots.def in game/savedata/ list
// them with their meaning.
//
//     S::SetDays(S::Days() + 1);
//     S::SetStrName(u"Tarnwick");
//
// Each call reaches the current record anew; without one it is an error.
#pragma once

#include "game/savedata/SaveData.h"
#include "game/savedata/SystemData.h"

namespace tarnwick {

class S {
    template <class T>
    static const Array<T>& None() {
        static const Array<T> none;
        return none;
    }

public:
    class System {
        using Record = savedata::SystemData;

    public:
        static Ref<Record> Current() { return Cast<Record>(Record::Current()); }
#define SLOTS "game/savedata/SystemSlots.def"
#include "game/savedata/SlotAccessors.inc"
#undef SLOTS
    };

private:
    using Record = savedata::SaveData;

public:
    static Ref<Record> Current() {
        return Cast<Record>(Record::Current());
    }
#define SLOTS "game/savedata/GameSlots.def"
#include "game/savedata/SlotAccessors.inc"
#undef SLOTS
};

}  // namespace tarnwick
