// The game's system record: settings, high scores, what is carried over into new games, and a summary of each
// saved one. S::System reads and writes its slots by name.
#pragma once

#include "framework/savedata/VfSystemData.h"

namespace tarnwick::savedata {

class SystemData : public velto::framework::savedata::VfSystemData {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

#define SLOTS "game/savedata/SystemSlots.def"
#include "game/savedata/SlotConstants.inc"
#undef SLOTS

    SystemData();
};

}  // namespace tarnwick::savedata
