// The game's two records and its slots, without an airport. Blocks keep the content with which they were
// loaded. This is enough for a tool that looks into saves; the game itself uses SaveManager.
#pragma once

#include "framework/savedata/VfSaveManager.h"
#include "game/savedata/SaveData.h"
#include "game/savedata/SystemData.h"

namespace tarnwick::savedata {

class SlotManager : public velto::framework::savedata::VfSaveManagerOf<SystemData, SaveData> {
public:
    static constexpr int32_t kPositions = 2;
    static constexpr int32_t kVersion = 20;  // of the blocks; their readers branch on it

protected:
    // Each position has a slot for the player's saves and one for automatic saves.
    std::vector<SaveSlotInfo> GetSaveSlotInfo() const override {
        return {{0, false}, {1, false}, {0, true}, {1, true}};
    }
    Progress ProgressOf(const velto::teskel::util::Property& slots) const override {
        return {slots.lngs[SaveData::SAVEL_DATA_ID], slots.lngs[SaveData::SAVEL_GAMETIME]};
    }
    void OnPrePack() override { Save()->ints()[SaveData::SAVEI_SAVEDATA_VERSION] = kVersion; }
    Bytes OnPack(int32_t binId) override { return Save()->bins()[binId]; }
};

}  // namespace tarnwick::savedata
