#include "game/RulesMain.h"

#include "base/teskel/io/RecordStore.h"
#include "framework/data/DataManager.h"
#include "framework/main/StartException.h"
#include "framework/script/ScriptEngine.h"
#include "game/R.h"
#include "game/cfg/MyConfig.h"
#include "game/chart/ChartMap.h"
#include "game/data/Records.h"
#include "game/formula/CustomArgs.h"
#include "game/formula/CustomFormula.h"
#include "game/game/Human.h"
#include "game/game/Parts.h"
#include "game/map/GameMap.h"
#include "game/map/building/Behaviour.h"
#include "game/savedata/SaveManager.h"
#include "game/savedata/TakeData.h"
#include "game/ui/AppData.h"
#include "game/ui/DataPack.h"
#include "game/ui/Fukidashi.h"
#include "game/ui/TouchGuide.h"

namespace tarnwick {

using resource::Resource;
using ui::AppData;
using velto::framework::main::StartException;
using velto::teskel::io::RecordStore;

namespace {

// Saves are encrypted with the key of the content. If the key is wrong, every save would seem damaged. So a
// pack must be opened with it before any save is read.
void OpenContent() {
    StartException::Reading(u"encrypt_key.inf", Resource::OpenContent);
    StartException::Reading(u"xls.dat, encrypt_key.inf", R::Xls::Open);
}

// The order of these calls must not change, because saves store the numbers that follow from it.
void Register() {
    data::RegisterRecords();
    Types::Register({&formula::CustomArgs::Type(), &game::Parts::Type()});
    Types::Register({&map::GameMap::Type(), &chart::ChartMap::Type()});
    map::building::RegisterBehaviours();
    game::Human::Register();
    velto::framework::script::ScriptEngine::SetFormulaEngine(formula::CustomFormula::instance());
    ui::Fukidashi::RegistAll();
    ui::TouchGuide::RegistAll();
}

}  // namespace

RulesMain::RulesMain() : VfMain(&cfg::MyConfig::Values()) {}

RulesMain::~RulesMain() {
    for (int32_t record = 0; record < Resource::ARCHIVES; record++)
        if (Resource::Get(record).slot) Resource::Dispose(record);
    RecordStore::SetResourceFiles(Array<String>(0));
}

// Some rules need places, sizes and lengths from sprite sets, and balloons need pictures.
void RulesMain::LoadContent() {
    LoadTables();
    for (const int32_t record : {Resource::RSRES_COM, Resource::RSRES_EFFECT, Resource::RSRES_GAME,
                                 Resource::RSRES_CHIP, Resource::RSRES_SEASON_CHIP, Resource::RSRES_CHIP2,
                                 Resource::RSRES_LAMP, Resource::RSRES_CHART, Resource::RSRES_CHART_CHIP})
        Resource::Load(record);
    LoadRunways();
}

void RulesMain::LoadTables() {
    StartException::Reading(R::Xls::Folder(), [] {
        velto::framework::data::DataManager::LoadAllData(
            RecordStore::ReadRecord(AppData::RS_RESOURCE, Resource::RSRES_XLS));
    });
}

void RulesMain::LoadRunways() {
    AppData& app = AppData::GetInstance();
    StartException::Reading(u"map", [&] { app.runwayTemplate_ = app.LoadRunwayMap(u"map", u"runway.txt"); });
    app.take_ = savedata::TakeData::Stored();
}

std::vector<const TypeInfo*> RulesMain::GetGameClasses() const {
    return {
        &AppData::Type(),                //
        &savedata::SaveManager::Type(),  //
        &savedata::SystemData::Type(),   //
        &savedata::SaveData::Type(),     //
        &ui::DataPack::Type(),           //
        &ui::TouchGuide::Type(),         //
        &ui::Fukidashi::Type(),          //
    };
}

void RulesMain::OnAwake() {
    OpenContent();
    Register();
    VfMain::OnAwake();
}

}  // namespace tarnwick
