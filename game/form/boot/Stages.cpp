// What the boot screen loads. Its own pictures come first, on the UI thread; the stages run on the loading
// thread, and nobody else touches what they fill before the title is current.
#include "base/teskel/ui/app/UiThread.h"
#include "base/teskel/ui/text/Pictograph.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "framework/form/engine/VfBootFormEngine.h"
#include "framework/main/StartException.h"
#include "game/R.h"
#include "game/RulesMain.h"
#include "game/cfg/MyConfig.h"
#include "game/data/flights/AirplaneData.h"
#include "game/form/BootForm.h"
#include "game/resource/Atlases.h"

namespace tarnwick::form {

using cfg::MyConfig;
using resource::Resource;
using velto::framework::form::engine::VfBootFormEngine;
using velto::framework::main::StartException;
using velto::teskel::ui::Seb;
using velto::teskel::ui::Sprite;

namespace {

constexpr int32_t kFolders[] = {
    Resource::RSRES_GAME,       Resource::RSRES_CHIP,       Resource::RSRES_SEASON_CHIP,
    Resource::RSRES_CHIP2,      Resource::RSRES_BUILD,      Resource::RSRES_BUILDUI,
    Resource::RSRES_HEAD,       Resource::RSRES_RESIDENT,   Resource::RSRES_BODY,
    Resource::RSRES_BACKGROUND, Resource::RSRES_EFFECT,     Resource::RSRES_EVENT,
    Resource::RSRES_REPORT,     Resource::RSRES_LAMP,       Resource::RSRES_VEHICLE,
    Resource::RSRES_GADGET,     Resource::RSRES_CHART,      Resource::RSRES_BAG,
    Resource::RSRES_TOUR,       Resource::RSRES_CHART_CHIP, Resource::RSRES_TV,
    Resource::RSRES_DISH,       Resource::RSRES_RANKUP,
};

// The pictures that texts call by "<pic=key>".
struct PictographRow {
    std::u16string_view key;
    const Ref<Seb>& (*seb)();
    int32_t frame, wait, x, y, margin, percent;
    float transform = 1;
};
constexpr PictographRow kPictographs[] = {
    {u"num20", R::Com::Num20, -1, 1, 0, 0, 0, 100},
    {u"gold", R::Com::Money, -1, -1, 0, -2, 0, 100, 0.42f},
    {u"point", R::Com::Point, -1, -1, 0, 0, 0, 100, 0.7f},
    {u"icon", R::Com::Icon, -1, -1, 0, -1, 0, 100},
    {u"get", R::Com::Get, -1, 1, 0, 0, 0, 100},
    {u"compati", R::Com::Compati, -1, 0, 0, 0, 0, 86},
    {u"dish", R::Dish::List, 0, 0, 0, -2, 10, 53},
    {u"city", R::Com::CityIcon, -1, -1, 0, 1, 4, 100},
    {u"num18", R::Com::Num18, -1, 1, 0, 0, 0, 100, 1.2f},
    {u"rank", R::Game::RankStr, 0, 1, 0, 1, 3, 100},
    {u"num_color", R::Com::NumColor, -1, 1, 0, 1, 0, 100},
    {u"affinity", R::Com::Affinity, -1, 1, 0, 1, 0, 100},
};

void LoadWhole(int32_t record, const String& imgList = nullptr) {
    const Resource::Archive& archive = Resource::Get(record);
    StartException::Reading(String(archive.name), [&] {
        Resource::Load(record, imgList);
        StartException::DemandWhole(**archive.slot);
    });
}

void LoadTitle(const String&) {
    LoadWhole(Resource::RSRES_TITLE);
}

// The list "img2" leaves out the bodies, because there is one in each colour.
void LoadAircraft(const String&) {
    LoadWhole(Resource::RSRES_AIRPLANE, u"img2");
    StartException::Reading(R::Airplane::Folder(),
                            [] { data::AirplaneData::LoadImages(*R::Airplane::Open()); });
}

// In a body's first frame, the layer with picture 0 shows where the head goes.
void MeasureHeads() {
    const Array<Ref<Seb>>& bodies = R::Body::seb();
    Resource::bodyHeadHeight_ = Array<int32_t>(bodies.Length());
    for (int32_t i = 0; i < bodies.Length(); i++) {
        if (!bodies[i]) continue;
        for (const Sprite& sprite : bodies[i]->GetSprites(0))
            if (sprite.TexId == 0) Resource::bodyHeadHeight_[i] = -sprite.Y;
    }
}

void AddPictographs() {
    for (const PictographRow& row : kPictographs) {
        const auto added = velto::teskel::ui::TextLayout::AddPictograph(
            String(row.key), row.seb(), row.frame, row.wait, row.x, row.y, row.margin, row.percent, false);
        if (row.transform != 1) added->Transform.SetScale(row.transform, row.transform, 0, 0);
    }
}

// These are needed later. If one is missing, the player should know now and not at the end of a long game.
void LookIntoLaterPacks() {
    for (const int32_t record : {Resource::RSRES_MAP, Resource::RSRES_CHART_MAP, Resource::RSRES_NEWGAME,
                                 Resource::RSRES_RANKING, Resource::RSRES_ENDING})
        StartException::Reading(String(Resource::Get(record).name), [=] { Resource::Open(record); });
}

void Complete(const String&) {
    LookIntoLaterPacks();
    MeasureHeads();
    RulesMain::LoadRunways();
    velto::teskel::ui::UiThread::RunOnUiThread(AddPictographs);  // the screen lays out texts meanwhile
}

}  // namespace

void BootForm::LoadOwnPictures() {
    if (MyConfig::LOAD_ATLAS) StartException::Reading(R::Atlas::Folder(), resource::LoadPreparedAtlas);
    LoadWhole(Resource::RSRES_COM);
    LoadWhole(Resource::RSRES_LOAD);
}

void BootForm::AddStages() {
    VfBootFormEngine& engine = *GetEngine<VfBootFormEngine>();
    engine.AddLoading([](const String&) { RulesMain::LoadTables(); }, u"xls", 0);
    for (const int32_t record : kFolders)
        engine.AddLoading(*Resource::Get(record).slot, record, 0);
    engine.AddLoading(LoadTitle, u"title", 0);
    engine.AddLoading(Resource::sound, Resource::RSRES_SOUND, 0);
    engine.AddLoading(LoadAircraft, u"plane", 0);
    if (resource::NeedsAtlasStage())
        engine.AddLoading([](const String&) { resource::BuildAtlas(); }, u"atlas", 0);
    engine.AddLoading(Complete, u"end", 0);
}

}  // namespace tarnwick::form
