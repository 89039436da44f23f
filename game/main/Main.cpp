#include "game/main/Main.h"

#include "base/teskel/io/RecordStore.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "framework/component/TouchKinds.h"
#include "framework/main/StartException.h"
#include "framework/script/ScriptEngine.h"
#include "game/R.h"
#include "game/cfg/MyConfig.h"
#include "game/chart/ChartMap.h"
#include "game/component/MenuComponent.h"
#include "game/component/PopupMessage.h"
#include "game/data/Records.h"
#include "game/form/engine/GameFormEngine.h"
#include "game/form/engine/NoticeFormEngine.h"
#include "game/form/engine/SpFormEngine.h"
#include "game/form/engine/TalkFormEngine.h"
#include "game/formula/CustomArgs.h"
#include "game/formula/CustomFormula.h"
#include "game/game/Human.h"
#include "game/game/Parts.h"
#include "game/main/AppCom.h"
#include "game/map/GameMap.h"
#include "game/map/building/Behaviour.h"
#include "game/savedata/SaveManager.h"
#include "game/surface/GamePad.h"
#include "game/surface/GameView.h"
#include "game/surface/TouchEffect.h"
#include "game/system/VeltoService.h"
#include "game/system/notification/MyNotify.h"
#include "game/ui/AppData.h"
#include "game/ui/DataPack.h"
#include "game/ui/Fukidashi.h"
#include "game/ui/Soft.h"
#include "game/ui/TouchGuide.h"

namespace tarnwick::main {

using resource::Resource;
using velto::framework::main::StartException;

namespace {

// Saves are enciphered with the key of the content. With a wrong one they would all seem damaged, so it must
// open a pack before any of them is looked at.
void OpenContent() {
    StartException::Reading(u"encrypt_key.inf", Resource::OpenContent);
    StartException::Reading(u"xls.dat, encrypt_key.inf", R::Xls::Open);
}

// Orders are data here: saves store the numbers that they give.
void Register() {
    data::RegisterRecords();
    Types::Register({&formula::CustomArgs::Type(), &game::Parts::Type()});
    Types::Register({&map::GameMap::Type(), &chart::ChartMap::Type()});
    map::building::RegisterBehaviours();
    game::Human::Register();
    velto::framework::script::ScriptEngine::SetFormulaEngine(formula::CustomFormula::instance());
    surface::GameView::RegisterKinds();
    velto::framework::component::CreateTouchKinds();
    ui::Soft::RegistAll();
    ui::Fukidashi::RegistAll();
    component::MenuComponent::RegistAll();
    ui::TouchGuide::RegistAll();
    component::PopupMessage::RegistAll();
}

}  // namespace

Main::Main() : VfMain(&cfg::MyConfig::Values()) {}

Main::~Main() {
    velto::teskel::ui::TextLayout::ClearPictographs();
    for (int32_t record = 0; record < Resource::ARCHIVES; record++)
        if (Resource::Get(record).slot) Resource::Dispose(record);
    velto::teskel::io::RecordStore::SetResourceFiles(Array<String>(0));
}

std::vector<const TypeInfo*> Main::GetGameClasses() const {
    return {
        &ui::AppData::Type(),                     //
        &savedata::SaveManager::Type(),           //
        &savedata::SystemData::Type(),            //
        &savedata::SaveData::Type(),              //
        &surface::GamePad::Type(),                //
        &surface::GameView::Type(),               //
        &surface::TouchEffect::Type(),            //
        &ui::DataPack::Type(),                    //
        &ui::TouchGuide::Type(),                  //
        &component::PopupMessage::Type(),         //
        &component::MenuComponent::Type(),        //
        &ui::Fukidashi::Type(),                   //
        &system::VeltoService::Type(),            //
        &system::notification::MyNotify::Type(),  //
        &form::engine::GameFormEngine::Type(),    //
        &form::engine::NoticeFormEngine::Type(),  //
        &form::engine::SpFormEngine::Type(),      //
        &form::engine::TalkFormEngine::Type(),    //
        &AppCom::Type(),                          //
    };
}

void Main::OnAwake() {
    OpenContent();
    Register();
    VfMain::OnAwake();
}

}  // namespace tarnwick::main
