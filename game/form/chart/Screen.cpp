/*
 * Runs the chart screen on a world component and a chart map that both come from the shared app
 * data. Init hooks the form's render and touch functions into that world, places the view, takes
 * the map and restores the camera the player last had; Finish unhooks them again. A full Update
 * handles a turned screen, runs _update once or twice, then stores cursor, zoom, centre and the
 * international flag for a later Init. Within _update the script engine goes first, then the game,
 * and last the cursor and the commands. The map may be replaced along the way, so TakeMap is
 * called again before it is used.
 */
#include "framework/component/WorldComponent.h"
#include "framework/form/FormManager.h"
#include "framework/script/ScriptEngine.h"
#include "game/chart/ChartCursor.h"
#include "game/chart/ChartMap.h"
#include "game/component/PopupMessage.h"
#include "game/data/Rules.h"
#include "game/data/flights/CityData.h"
#include "game/data/story/QuestData.h"
#include "game/form/ChartForm.h"
#include "game/form/overlays/Kit.h"
#include "game/game/events/BulletinBoard.h"
#include "game/ui/Soft.h"
#include "game/ui/TouchGuide.h"

namespace tarnwick::form {
namespace {

using data::QuestData;

bool IsInternational() {
    return AppData::Check(savedata::SaveData::FLAG_INTERNATIONAL);
}

// Keeps no record of earlier awards: Init calls it at every opening, and data::Award is called
// again as long as a condition holds.
void AwardTrophies() {
    if (AppData::CheckAllOpendCity()) data::Award(AppData::TROPHY_WORLD);
    if (QuestData::Get(QuestData::ID_INTERNATIONAL).state_ == QuestData::STATE_COMPLETED)
        data::Award(AppData::TROPHY_INTERNATIONAL);
}

}  // namespace

const TypeInfo& ChartForm::Type() {
    static const TypeInfo type = TypeInfo::Class<ChartForm>(u"form.ChartForm", &VfFormBase::Type());
    return type;
}

ChartForm::ChartForm() = default;
ChartForm::~ChartForm() = default;

// The settings are built at the first call and live as long as the program, so the returned
// pointer stays valid.
const ChartForm::Settings* ChartForm::GetSetting() const {
    static const Settings settings = Settings().State(STATE_MAIN, ui::Soft::MODORU, ui::Soft::MENU);
    return &settings;
}

bool ChartForm::Init() {
    MyFormBase::Init();
    world_ = apdat_->worldChart_;
    AddComponent(world_);
    world_->SetDynamicRender([this](Graphics& g) { return OnDynamicRender(g); });
    world_->SetStaticRender([this](Graphics& g) { return OnStaticRender(g); });
    world_->BackColor = Graphics::GetColorOfRGB(0, 72, 202);
    InitializeComponent();
    ChangeState(STATE_MAIN);

    screenSize_ = {view_->GetGameWidth(), view_->GetGameHeight()};
    // Has to come before TakeMap, which centres the camera and so needs the size of the view.
    PlaceWorld();
    TakeMap();
    auto& camera = world_->Camera();
    camera.SetClickEnable(false);
    // TakeMap has just set zoom 100 and centred on the airport; this puts the player's own view
    // back. It is skipped if no positive zoom is stored, or if the international flag has changed
    // since, because the centre was stored under the other setting.
    if (lastZoom_ > 0 && lastInternational_ == IsInternational()) {
        camera.SetZoom(lastZoom_);
        camera.SetCenter(lastCenter_.X, lastCenter_.Y);
    }

    apdat_->touchGuide_()->Remove(ui::TouchGuide::ID_MAP);
    AwardTrophies();
    return true;
}

void ChartForm::InitializeComponent() {
    constexpr int32_t kOverTheMap = 1;
    world_->Camera().SetTouchEventHandler(
        [this](int32_t type, int32_t value, const TouchEvent& e) { OnTouchCamera(type, value, e); });
    AddComponent(apdat_->popup_, UIComponent::DisplayModes::Form, kOverTheMap);
}

// This form may exist longer than the game. So it lets go of the chart's world, and removes its own functions
// from it.
bool ChartForm::Finish() {
    if (world_) {
        world_->SetDynamicRender(nullptr);
        world_->SetStaticRender(nullptr);
        world_->Camera().SetTouchEventHandler(nullptr);
        // After Init both world_ and map_ are set, and they are cleared together below, so testing
        // world_ is enough.
        map_->SetCursorObject(nullptr);
    }
    ReleaseFocus();
    focusFrame_ = -1;
    world_ = nullptr;
    // With map_ null, the TakeMap of the next Init can't return early and fetches the chart
    // afresh.
    map_ = nullptr;
    return MyFormBase::Finish();
}

// A script may replace the country's chart by the world's at any time, even while the player looks at it.
void ChartForm::TakeMap() {
    if (map_ && !map_->IsDisposed()) return;
    map_ = RefTo(&apdat_->chart_());
    map_->SetCursorObject(New<chart::ChartCursor>(*map_, *this));
    ReleaseFocus();
    world_->Camera().SetZoom(100);
    CenterOnAirport();
}

// The camera can only centre a view whose size it knows.
void ChartForm::PlaceWorld() {
    // WholeView reads VIEW_W and VIEW_H, so they must be brought up to date first.
    overlays::FitView();
    const velto::teskel::type::Rect view = overlays::WholeView();
    world_->SetPosition(view.X, view.Y, view.Width, view.Height);
    world_->Camera().CheckViewSizeChanging();
}

// Without a building for ID_MY the camera stays where it is.
void ChartForm::CenterOnAirport() {
    if (const Ref<chart::Building> home = GetCityBuilding(data::CityData::ID_MY))
        world_->Camera().SetCenter(home->GetCityPoint().X, home->GetCityPoint().Y);
}

bool ChartForm::Update() {
    VfFormBase::Update();
    if (!IsAlive()) return true;
    // Only a change between wide and not wide places the world again: from 240 x 400 to 400 x 240
    // it does, from 240 x 400 to 240 x 420 it doesn't. A square counts as not wide.
    const bool wasWide = screenSize_.Height < screenSize_.Width;
    screenSize_ = {view_->GetGameWidth(), view_->GetGameHeight()};
    if (wasWide != (screenSize_.Height < screenSize_.Width)) {
        PlaceWorld();
        CenterOnAirport();
    }

    _update(0);
    // At game speed 1 the game advances twice per Update, with a wait between. IsActive is asked
    // anew each time, because the step before may have changed it.
    if (S::GameSpeed() == 1) {
        if (IsActive()) formMan_->ProcWait();
        if (IsActive()) _update(1);
    }
    // Finish sets world_ to null. If that happened during the passes above, there is no camera
    // left to read, and the values stored last remain.
    if (!world_) return true;
    lastCursorLocation_ = GetCursorLocation();
    lastZoom_ = world_->Camera().Zoom();
    lastCenter_ = world_->Camera().Center();
    lastInternational_ = IsInternational();
    return true;
}

bool ChartForm::_update(int32_t frameCount) {
    const bool isFirst = frameCount == 0;
    overlays::FitView();
    ComUpdate();
    // The first pass clears dialog_, so one that is found in the second pass was set in between,
    // and it stops that pass.
    if (dialog_ && !isFirst) return true;
    dialog_ = nullptr;
    // Wraps to 0 instead of overflowing: after INT32_MAX - 1 comes INT32_MAX % INT32_MAX = 0.
    frame_ = (frame_ + 1) % INT32_MAX;
    if (!IsActive()) return true;
    // As long as the script engine returns false, neither the game nor the cursor moves on.
    if (!velto::framework::script::ScriptEngine::Update()) return true;

    world_->SetIsPlaying(true);
    apdat_->world_->Update(true);
    // The script or the world's update may have disposed of the map, and the steps below work with
    // the current one.
    TakeMap();
    FeedFairGauge();  // on this screen no points fly into it, so it is filled directly
    apdat_->UpdateFairGauge();
    UpdateFollow();
    apdat_->bulletinBoard_->Update();
    UpdateComponents();
    // GameUpdate stands first in the condition so that it runs in both passes. Cursor and commands
    // are handled in the first pass only, or one input would count twice at double speed.
    if (GameUpdate() || !isFirst) return true;

    // GameUpdate may have replaced the map too.
    TakeMap();
    if (S::Scenemode() == 0) UpdateCursor();
    UpdateCommands();
    return true;
}

}  // namespace tarnwick::form
