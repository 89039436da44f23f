/*
 * Keeps track of the current game object and passes the static save calls on to the save manager.
 * Only SaveSystem catches errors; the others leave them to the caller.
 */
#include "framework/main/VfAppData.h"

#include "base/teskel/util/diagnostics/Log.h"
#include "framework/VeltoEngine.h"
#include "framework/savedata/VfSaveManager.h"
#include "framework/ui/VfTouchGuide.h"

namespace tarnwick::velto::framework::main {
namespace {

savedata::VfSaveManager& Saves() {
    savedata::VfSaveManager* manager = savedata::VfSaveManager::GetInstance();
    // The manager must exist before any of the save calls.
    if (!manager) ThrowNullReference();
    return *manager;
}

}  // namespace

const TypeInfo& VfAppData::Type() {
    static const TypeInfo type = TypeInfo::Class<VfAppData>(u"velto.framework.main.VfAppData");
    return type;
}

// The touch guide is created before instance_ is set, so meanwhile GetInstance still returns the
// previous object.
VfAppData::VfAppData() : touchGuide_(VeltoEngine::Types::TouchGuide.Create()) {
    instance_ = this;
}

VfAppData::~VfAppData() {
    // A newer object may have taken the place already and must keep it.
    if (instance_ == this) instance_ = nullptr;
}

void VfAppData::SaveSystem() {
    try {
        Saves().SaveSystem();
    } catch (const std::exception& error) {
        teskel::util::Log::Survived(u"settings and high scores", error);
    }
}

void VfAppData::NewGame(int32_t slot, const std::vector<Value>& arguments) {
    Saves().NewGame(slot, arguments);
}

void VfAppData::LoadGame(int32_t slot) {
    Saves().LoadGame(slot);
}

void VfAppData::SaveGame(bool waitForUpdated) {
    Saves().SaveGame(waitForUpdated);
}

void VfAppData::AutoSave(bool /*waitForUpdated*/) {
    Saves().AutoSave();
}

}  // namespace tarnwick::velto::framework::main
