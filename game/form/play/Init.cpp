// The play screen opens: with a new game, with a loaded one, and each time the chart is closed. So everything
// here can run again without harm. It also repairs what an older save may lack.
#include "base/common/cfg/Config.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "game/component/PopupMessage.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/VehicleData.h"
#include "game/data/items/ItemData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/form/play/Play.h"
#include "game/game/HumanTask.h"
#include "game/map/GameCursor.h"
#include "game/resource/Resource.h"
#include "game/surface/GameView.h"
#include "game/ui/HotelTime.h"

namespace tarnwick::form {

using namespace play;
using data::Character;
using data::EventData;
using data::ItemData;

namespace {

void NamePlaces() {
    using velto::teskel::ui::TextLayout;
    TextLayout::SetReplaceWord(u"<name>", S::strName());
    TextLayout::SetReplaceWord(u"<city>", GameForm::LT(data::CityData::Get(0).name_));
}

void LoadPictures() {
    using resource::Resource;
    if (Resource::loadedChipResourceSeason_ != AppData::GetSeason()) AppData::LoadSeasonResource();
    if (Resource::loadedChipResourceGrade_ != AppData::GetAirportGrade()) AppData::LoadGradeResource();
}

void LimitZoom(Camera& camera) {
    using velto::common::cfg::Platforms;
    const Platforms platform = velto::common::cfg::Config::Platform();
    if (platform == Platforms::x86) camera.SetZoomMin(20);
    if (platform == Platforms::NSwitch || platform == Platforms::PS4) camera.SetZoomMin(35);
}

// ---- The records

void OpenCustomerLogs() {
    for (Character& chara : Character::data())
        if (chara.customerLog_ && chara.customerLog_->empty())
            chara.customerLog_->push_back({.month_ = ui::HotelTime::Calender().Month()});
}

// What a new airport has from the start isn't announced as new.
void FindFirstItems() {
    for (ItemData& item : ItemData::data()) {
        if (item.state_ != ItemData::STATE_UNFINDED || !item.CheckAppear()) continue;
        item.ChangeState(ItemData::STATE_FINDED);
        item.new_ = false;
    }
}

void GiveMissedPrizes() {
    constexpr int32_t kMostSpeeches = 2;
    int32_t given = 0;
    for (Character& chara : Character::data())
        if (chara.repeater_ >= Character::REPEATER_MAX && !chara.clearPrizeEvent_)
            chara.DoClearPrizeEvent(given++ >= kMostSpeeches);
}

// ---- The map

// Closes gaps in the fence along the street where no building is the reason for them.
void MendFence(GameMap& map) {
    int32_t y = 0;
    while (y < map.Height() && map.ModelAt(0, y) != ChipModel::ID_FENCE)
        y++;
    if (y == map.Height()) return;

    for (int32_t x = 1; x < map.Width() && map.ModelAt(x, y) != ChipModel::ID_PORT_FENCE; x++) {
        if (map.ModelAt(x, y) == ChipModel::ID_FENCE || map.ModelAt(x, y) == ChipModel::ID_PARKING ||
            map.ModelAt(x, y - 1) == ChipModel::ID_ENTRANCE || map.GetMapchip(x, y).Building())
            continue;
        const int32_t frame = map.GetAdjustPortFence(x, y);
        if (frame == -1) continue;
        map.BuildAtOnce(ChipModel::ID_FENCE, x, y, frame);
        map.AdjustPortFence(x - 1, y);
        map.AdjustPortFence(x + 1, y);
    }
}

void ClearStrayRunway(GameMap& map) {
    for (const auto [x, y] : map::CellsOf(map.Bounds()))
        if (map.ModelAt(x, y) == ChipModel::ID_RUNWAY && !map.runwayMap_[y][x])
            map.Destruct(map.GetMapchip(x, y));
}

// If more cars than this are leaving at once, they are stuck for good, and are removed.
void ClearTrafficJam(velto::framework::component::WorldComponent& world) {
    constexpr size_t kMostCars = 100;
    std::vector<Ref<Human>> leaving;
    for (const Ref<Human>& agent : world.GetObjects<Human>()) {
        const data::VehicleData* vehicle = agent->GetVehicle();
        if (vehicle && vehicle->Check(data::VehicleData::FLAG_CAR) &&
            agent->task_().Search(game::HumanTask::ID_REMOVE))
            leaving.push_back(agent);
    }
    if (leaving.size() <= kMostCars) return;
    for (const Ref<Human>& car : leaving)
        car->Dispose();
}

}  // namespace

bool GameForm::Init() {
    MyFormBase::Init();
    GameMap& map = apdat_->map_();
    NamePlaces();
    LoadPictures();
    InitializeComponent();
    if (state_ == -1) ChangeState(STATE_MAIN);
    SetTouchValue(surface::GameView::VALUE_QUALITY, S::Quality());
    touchPickMode_ = touchChoiceOn_ = drawSelectFrame_ = false;

    for (const Ref<Building>& facility : map.GetTypeMapChips(ChipModel::TYPE_PRODUCTS))
        facility->Update();
    OpenCustomerLogs();
    for (data::ChipArea& area : data::ChipArea::data())
        area.CreatePreview();
    if (S::Initialized() == 0) FindFirstItems();
    data::AirlineData::UpdateColors();
    S::SetInitialized(1);
    // An older save may have balloons on sale without end. There are only those from earlier airports.
    data::AirplaneData::Get(data::AirplaneData::ID_VELTOBALLOON).sale_ = false;
    apdat_->UpdatePopularity();
    S::SetRoadCheck(0);
    if (AppData::IsRankMax()) AppData::TryExecEvent(EventData::ID_APPEAR_DOREVEVA);

    MendFence(map);
    if (map.GetModelNum(ChipModel::ID_PIER) > 0) ChipModel::Get(ChipModel::ID_PIER).builded_ = true;
    ClearStrayRunway(map);
    GiveMissedPrizes();
    if (S::Ending() == 1) data::Award(AppData::TROPHY_ENDING);
    ClearTrafficJam(*world_);

    world_->ResetCursor();
    map.SetCursorObject(New<map::GameCursor>(map));
    LimitZoom(world_->Camera());
    return true;
}

// The bars are drawn above the world and below the popups.
void GameForm::InitializeComponent() {
    constexpr int32_t kWorldLayer = 0, kPopupLayer = 1;
    world_ = apdat_->world_;
    AddComponent(world_, UIComponent::DisplayModes::Form, kWorldLayer);
    world_->SetStaticRender([this](Graphics& g) { return OnStaticRender(g); });
    world_->SetDynamicRender([this](Graphics& g) { return OnDynamicRender(g); });
    world_->Camera().SetTouchEventHandler(
        [this](int32_t type, int32_t value, const TouchEvent& e) { OnTouchCamera(type, value, e); });
    AddComponent(apdat_->popup_, UIComponent::DisplayModes::Form, kPopupLayer);
}

}  // namespace tarnwick::form
