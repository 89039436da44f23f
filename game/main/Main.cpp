/*
 * Adds the screens to an application whose rules RulesMain sets up. GetGameClasses and OnAwake
 * both extend what the base class does, one by joining two lists, the other by registering after
 * it. The destructor takes back the screens that OnAwake has installed.
 */
#include "game/main/Main.h"

#include <algorithm>
#include <iterator>

#include "base/teskel/ui/text/TextLayout.h"
#include "framework/component/TouchKinds.h"
#include "game/component/MenuComponent.h"
#include "game/component/PopupMessage.h"
#include "game/form/Announcer.h"
#include "game/form/BootForm.h"
#include "game/form/GameForm.h"
#include "game/form/TitleForm.h"
#include "game/form/engine/GameFormEngine.h"
#include "game/form/engine/NoticeFormEngine.h"
#include "game/form/engine/SpFormEngine.h"
#include "game/form/engine/TalkFormEngine.h"
#include "game/main/AppCom.h"
#include "game/surface/GamePad.h"
#include "game/surface/GameView.h"
#include "game/surface/TouchEffect.h"
#include "game/system/VeltoService.h"
#include "game/system/notification/MyNotify.h"
#include "game/ui/Soft.h"

namespace tarnwick::main {

Main::~Main() {
    // Undoes the SetScreens of OnAwake, so that nothing is announced to the screens while the base
    // class is torn down after this body.
    SetScreens(nullptr);
    velto::teskel::ui::TextLayout::ClearPictographs();
}

std::vector<const TypeInfo*> Main::GetGameClasses() const {
    // The element type is deduced from the entries, so each must be a pointer to a const TypeInfo.
    std::vector classes{
        &surface::GamePad::Type(),                //
        &surface::GameView::Type(),               //
        &surface::TouchEffect::Type(),            //
        &component::PopupMessage::Type(),         //
        &component::MenuComponent::Type(),        //
        &system::VeltoService::Type(),            //
        &system::notification::MyNotify::Type(),  //
        &form::engine::GameFormEngine::Type(),    //
        &form::engine::NoticeFormEngine::Type(),  //
        &form::engine::SpFormEngine::Type(),      //
        &form::engine::TalkFormEngine::Type(),    //
        &AppCom::Type(),                          //
        &form::BootForm::Type(),                  //
        &form::TitleForm::Type(),                 //
        &form::GameForm::Type(),                  //
    };
    // The classes of the rules come after those of the screens; without this call the override
    // would hide them.
    std::ranges::copy(RulesMain::GetGameClasses(), std::back_inserter(classes));
    return classes;
}

// Here, too, the order must not change, because saves store the numbers that follow from it.
void Main::OnAwake() {
    // The rules register first, so their numbers don't depend on the screens. A new registration
    // put between the calls below would shift the numbers of those after it.
    RulesMain::OnAwake();
    SetScreens(&form::Announcer());
    surface::GameView::RegisterKinds();
    velto::framework::component::CreateTouchKinds();
    ui::Soft::RegistAll();
    component::MenuComponent::RegistAll();
    component::PopupMessage::RegistAll();
}

}  // namespace tarnwick::main
