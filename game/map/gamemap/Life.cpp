// How the airport's map begins and ends, and what the framework asks it on the way.
#include "framework/map/ViewMode.h"
#include "framework/surface/VfGameView.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/facilities/CombinationData.h"
#include "game/game/Human.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/map/PlaneSearch.h"
#include "game/resource/Resource.h"
#include "game/ui/AppData.h"

namespace tarnwick::map {

GameMap::GameMap() : planeSearch_(std::make_unique<PlaneSearch>(*this)) {}

GameMap::~GameMap() {
    GameMap::ReleaseLinks();
}

const TypeInfo& GameMap::Type() {
    static const TypeInfo type = TypeInfo::Class<GameMap>(u"map.GameMap", &VfMap::Type());
    return type;
}

// The map has references to aircraft and cars, and they have references to the map.
void GameMap::ReleaseLinks() {
    for (const auto& runway : std::exchange(runways_, {}))
        runway->ReleaseLinks();
    runwayMap_ = {};
    vehicles_.clear();
    bspGardenMap_ = nullptr;
    VfMap::ReleaseLinks();
}

void GameMap::OnSettingLoaded() {
    SIZE_W = VfMap::SIZE_W();
    SIZE_H = VfMap::SIZE_H();
    STEP_X = SIZE_W / 2;
    STEP_Y = (SIZE_H + 1) / 2;
}

void GameMap::OnInitialLoad() {
    CollectMarkers();
    vehicles_.clear();
    initialLandSpace_ = GetLandSpace();
}

void GameMap::OnLoaded() {
    runwayMap_ = CellGrid<Ref<RunWay>>(Width(), Height());
}

void GameMap::OnSetup(int32_t /*stage*/) {
    constexpr int32_t kBucketCells = 5;
    combinations_.assign(data::CombinationData::data().Length(), 0);
    vehicles_.clear();
    bspGardenMap_ = New<vfw::bsp::BspMap<Building>>(kBucketCells, kBucketCells);
    for (const auto& facility : GetBuildings()) {
        if (facility->Check(ChipModel::FLAG_GARDEN)) bspGardenMap_->Add(facility);
    }
    if (std::exchange(firstSetup_, false)) InitRunWays();
    UpdateLot();
    // After a load the walls stay as they are, because agents in the save name buildings by their place in
    // the list.
    if (!WarningSetup()) UpdateWalls();
    UpdateGates();
    UpdateMapChanged(false);
    UpdateViewRange();
    UpdateEntryPoints();
    for (const auto& facility : GetBuildings())
        facility->UpdateAroundAffinity();
    UpdateApron();
    ui::AppData::GetInstance().ShowWeather();
}

// The middle of the view may lie a little outside the player's land.
void GameMap::UpdateViewRange() {
    constexpr int32_t kBeyond = 200;
    const auto& view = velto::framework::surface::VfGameView::Instance();
    const int32_t across = view.GetGameWidth() / 2 + kBeyond, down = view.GetGameHeight() / 2 + kBeyond;
    SetViewRange(Lot(), {across, down, across, down});
}

Ref<velto::teskel::ui::ResourceManager> GameMap::GetResource(int32_t seb) const {
    constexpr int32_t kFirstSeasonal = 1000;
    return seb < kFirstSeasonal ? resource::Resource::chip : resource::Resource::seasonChip;
}

int32_t GameMap::OnGetDefaultGround(int32_t /*xi*/, int32_t /*yi*/) {
    return ChipModel::ID_GRASS;
}

int32_t GameMap::ModelAt(int32_t xi, int32_t yi) const {
    const VfMapChip* chip = GetChipFromLocation(xi, yi);
    return chip ? chip->ModelId() : -1;
}

void GameMap::SetGrid(bool grid) {
    if (std::exchange(grid_, grid) != grid) RefreshWorld();
}

}  // namespace tarnwick::map

template class tarnwick::vfw::bsp::BspMap<tarnwick::map::Building>;
