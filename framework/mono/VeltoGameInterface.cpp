/*
 * Carries four play settings from the fields of this object to the form manager, the pad, the
 * worlds and the save manager.
 */
#include "framework/mono/VeltoGameInterface.h"

#include "framework/component/WorldComponent.h"
#include "framework/form/FormManager.h"
#include "framework/savedata/VfSaveManager.h"
#include "framework/surface/VfGamePad.h"

namespace tarnwick::velto::framework::mono {

form::FormManager& VeltoGameInterface::FM() {
    return form::FormManager::GetInstance();
}

// Each action reads its field when it runs, not when the list is built, so a changed field takes
// effect only then. The entries hold this and the addresses of fields, so they must not outlive
// the object.
VeltoGameInterface::Accessors VeltoGameInterface::GetFieldAccessor() {
    constexpr bool kFixed = true;
    return {
        {u"frameRate",
         &frameRate,
         {u"Game", u"動作するフレームレート。"},
         [this] { FM().FrameRate = frameRate; }},
        {u"fullPad",
         &fullPad,
         {u"GamePad", u"十字キーパッドを使います。"},
         [this] { surface::VfGamePad::FullPad = fullPad; }},
        {u"density",
         &density,
         {u"World", u"ワールドコンポーネントの密度。", kFixed},
         [this] { component::WorldComponent::SetDefaultDensity(density); }},
        {u"backup",
         &backup,
         {u"SaveData", u"セーブデータ。", kFixed},
         [this] { savedata::VfSaveManager::UseBackup = backup; }},
    };
}

}  // namespace tarnwick::velto::framework::mono
