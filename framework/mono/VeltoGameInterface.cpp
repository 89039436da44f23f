#include "framework/mono/VeltoGameInterface.h"

#include "framework/component/WorldComponent.h"
#include "framework/form/FormManager.h"
#include "framework/savedata/VfSaveManager.h"
#include "framework/surface/VfGamePad.h"

namespace tarnwick::velto::framework::mono {

VeltoGameInterface::Accessors VeltoGameInterface::GetFieldAccessor() {
    return {
        {u"frameRate", &frameRate, [this] { form::FormManager::GetInstance().FrameRate = frameRate; }},
        {u"fullPad", &fullPad, [this] { surface::VfGamePad::FullPad = fullPad; }},
        {u"density", &density, [this] { component::WorldComponent::SetDefaultDensity(density); }},
        {u"backup", &backup, [this] { savedata::VfSaveManager::UseBackup = backup; }},
    };
}

}  // namespace tarnwick::velto::framework::mono
