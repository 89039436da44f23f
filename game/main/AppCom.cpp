/*
 * Turns two events of the application into calls on the running game: the start of a building
 * removes its touch guide, and a resume sets the wakeup state.
 */
#include "game/main/AppCom.h"

#include "game/S.h"
#include "game/ui/AppData.h"
#include "game/ui/TouchGuide.h"

namespace tarnwick::main {

const TypeInfo& AppCom::Type() {
    static const TypeInfo type = TypeInfo::Class<AppCom>(u"main.AppCom", &VfCommonControl::Type());
    return type;
}

void AppCom::OnEvent(const velto::teskel::ui::Id& event, int32_t value, const Parameters&) {
    if (!S::Current()) return;
    if (event == EVT_BUILD_START)
        ui::AppData::GetInstance().touchGuide_()->Remove(ui::TouchGuide::ID_BUILD, value);
    if (event == EVT_RESUME) S::SetWakeupNow(1);
}

}  // namespace tarnwick::main
