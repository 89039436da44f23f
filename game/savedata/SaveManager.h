// The game's save manager: the slots, and the waiting scripts. Blocks that nobody packs keep the content with
// which they were loaded.
#pragma once

#include "framework/savedata/VfSaveManager.h"
#include "game/savedata/SaveData.h"
#include "game/savedata/SystemData.h"

namespace tarnwick::savedata {

class SaveManager : public velto::framework::savedata::VfSaveManagerOf<SystemData, SaveData> {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

protected:
    void OnPrePack() override;
    Bytes OnPack(int32_t binId) override;
    void OnLoadGame() override;
    std::vector<SaveSlotInfo> GetSaveSlotInfo() const override;
};

}  // namespace tarnwick::savedata
