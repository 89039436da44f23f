#include "game/savedata/SaveManager.h"

#include "game/S.h"

namespace tarnwick::savedata {

Bytes SaveManager::OnPack(int32_t binId) {
    return S::bins()[binId];
}

// Two save positions, each with a slot for the player's saves and one for automatic saves.
std::vector<SaveManager::SaveSlotInfo> SaveManager::GetSaveSlotInfo() const {
    return {{0, false}, {1, false}, {0, true}, {1, true}};
}

}  // namespace tarnwick::savedata
