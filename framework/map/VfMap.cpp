// A map's life: its parts, its set-up, its frame and its end.
#include "framework/map/VfMap.h"

#include <algorithm>
#include <utility>

#include "base/common/cfg/Config.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "framework/map/CellArea.h"
#include "framework/map/Cursor.h"
#include "framework/map/Records.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/VfFloor.h"
#include "framework/map/draw/LightMap.h"
#include "framework/map/route/RouteMap.h"

namespace tarnwick::velto::framework::map {

VfMap::VfMap() : cursor_(New<map::Cursor>(*this)) {}

VfMap::~VfMap() {
    VfMap::ReleaseLinks();
}

// Agents hold their map, and its cursor and buildings may hold agents.
void VfMap::ReleaseLinks() {
    Empty();
    modelTable_.clear();
    modelTypeTable_ = {};
    modelFlagTable_.clear();
    if (cursor_) cursor_->map_ = nullptr;
    cursor_ = nullptr;
}

const TypeInfo& VfMap::Type() {
    static const TypeInfo type = TypeInfo::Class<VfMap>(u"velto.framework.map.VfMap", &WorldObject::Type());
    return type;
}

Ref<VfStage> VfMap::MakeStage() const {
    return New<VfStage>();
}

Ref<VfFloor> VfMap::MakeFloor() const {
    return New<VfFloor>();
}

Ref<VfMapChip> VfMap::MakeChip() const {
    return New<VfMapChip>();
}

Ref<VfBuilding> VfMap::MakeBuilding() const {
    return New<VfBuilding>();
}

void VfMap::TakeFirstFloor() {
    const Grid<Ref<VfMapChip>>& chips = At(floors_, 0)->Mapchips();
    CheckRecord(std::ranges::count(chips, Ref<VfMapChip>()) == 0, u"a cell without a chip");
    cells_ = Grid<VfMapChip*>(chips.Width(), chips.Height());
    std::ranges::transform(chips, cells_.begin(), &Ref<VfMapChip>::Get);
}

// Chips and buildings that others still hold are left without a map: asking them for it is an error then.
void VfMap::Empty() {
    route_ = nullptr;
    if (light_) std::exchange(light_, nullptr)->ReleaseLinks();
    ClearDoors();
    for (const auto& building : std::exchange(buildings_, {}))
        building->ReleaseLinks();
    for (const auto& removed : std::exchange(removed_, {})) {
        if (const auto building = removed.lock()) building->ReleaseLinks();
    }
    for (const auto& floor : std::exchange(floors_, {})) {
        for (const auto& chip : floor->Mapchips()) {
            if (chip) chip->SetMap(nullptr);
        }
    }
    cells_ = {};
    floorHeight_ = {};
    updateBuildings_.clear();
    influenceBuildings_.clear();
    buildingsInTables_ = 0;
    VfMap::ClearRenderChips();
}

void VfMap::Setup(int32_t stage) {
    isSetuped_ = false;
    ignoreFukidashi_ = true;
    stageNo_ = stage;
    route_ = New<route::RouteMap>(*this);
    if (light_) light_->ReleaseLinks();
    light_ = New<LightMap>(*this);
    UpdateModelTable();
    UpdateNeighborRouteCost();
    route_->Reset();
    ResetMapchipBorder(Bounds());
    UpdateFloorHeight(Bounds());
    OnSetup(stage);
    UpdateDepthMap(Bounds());
    ignoreFukidashi_ = false;
    isSetuped_ = true;

    // Data that was saved beside the map refers to buildings by their place in the list.
    if (warningSetup_ && common::cfg::Config::TESKEL_EDITOR &&
        deserializedBuildingHash_ != GetBuildingListHash(buildings_)) {
        teskel::util::Log::Info(
            u"Map.Steup で buildings_ のリストが変化しました。バグが発生する可能性が高くなります。");
    }
}

void VfMap::OnUpdate() {
    WorldObject::OnUpdate();
    ApplyViewRange();
    DrainInfluence();
    // Finished work runs events, and those may build and demolish.
    for (const auto& building : Buildings(buildings_)) {
        if (!building->IsDisposed()) building->Update();
    }
}

void VfMap::OnDraw(Graphics& g) {
    WorldObject::OnDraw(g);
    ApplyViewRange();
}

void VfMap::NoteChangedCell(int32_t xi, int32_t yi) const {
    if (route_) route_->ChipChanged(xi, yi);
}

}  // namespace tarnwick::velto::framework::map
