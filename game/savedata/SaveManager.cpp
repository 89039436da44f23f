#include "game/savedata/SaveManager.h"

#include "base/TypeInfo.h"
#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "framework/script/ScriptEngine.h"
#include "game/S.h"

namespace tarnwick::savedata {

using velto::framework::script::ScriptEngine;

const TypeInfo& SaveManager::Type() {
    static const TypeInfo type =
        TypeInfo::Class<SaveManager>(u"savedata.SaveManager", &VfSaveManager::Type());
    return type;
}

void SaveManager::OnPrePack() {
    constexpr int32_t kVersion = 20;  // of the blocks; their readers branch on it
    S::SetSavedataVersion(kVersion);
}

Bytes SaveManager::OnPack(int32_t binId) {
    if (binId != SaveData::SAVEB_SCRIPT_ENGINE) return S::bins()[binId];
    java::io::ByteArrayOutputStream stream;
    ScriptEngine::instance().Serialize(stream);
    return stream.ToByteArray();
}

void SaveManager::OnLoadGame() {
    const Bytes scripts = S::bins()[SaveData::SAVEB_SCRIPT_ENGINE];
    if (scripts.IsNullOrEmpty()) return;
    java::io::ByteArrayInputStream stream(scripts);
    ScriptEngine::instance().Deserialize(stream);
}

// Two save positions, each with a slot for the player's saves and one for automatic saves.
std::vector<SaveManager::SaveSlotInfo> SaveManager::GetSaveSlotInfo() const {
    return {{0, false}, {1, false}, {0, true}, {1, true}};
}

}  // namespace tarnwick::savedata
