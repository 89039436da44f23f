#include "game/main/AppCom.h"

#include "game/S.h"

namespace tarnwick::main {

const TypeInfo& AppCom::Type() {
    static const TypeInfo type = TypeInfo::Class<AppCom>(u"main.AppCom", &VfCommonControl::Type());
    return type;
}

void AppCom::OnEvent(const velto::teskel::ui::Id& event, int32_t, const Parameters&) {
    if (!S::Current()) return;
    if (event == EVT_RESUME) S::SetWakeupNow(1);
}

}  // namespace tarnwick::main
