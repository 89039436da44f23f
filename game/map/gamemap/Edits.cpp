// The framework's edits, with what the airport adds: dust, the index of gardens, and a note when the lanes
// must be found again.
#include <exception>

#include "base/teskel/util/diagnostics/Log.h"
#include "game/data/facilities/ChipModel.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/map/effect/MyEffect.h"

namespace tarnwick::map {
namespace {

// If lanes lead over this model or to it, they must be found again.
void NoteLanes(GameMap& map, const data::ChipModel* model) {
    if (!model) return;
    if (model->realModel_) model = model->realModel_;
    if (model->Check(data::ChipModel::FLAG_YELLOW_LINE)) map.updateApron_ = true;
}

// There is no index before the set-up.
Ref<Building> IndexedGardenOn(const GameMap& map, const VfMapChip& chip) {
    const Ref<Building> facility = map.GetBuildingFromLocation(chip.Xi(), chip.Yi());
    return map.IsSetuped() && facility && facility->Check(data::ChipModel::FLAG_GARDEN) ? facility : nullptr;
}

MapChip& Placed(GameMap& map, VfMapChip& chip) {
    if (const auto garden = IndexedGardenOn(map, chip)) map.bspGardenMap_->Add(garden);
    return static_cast<MapChip&>(chip);
}

void RaiseDust(const GameMap& map, const VfMapChip& chip) {
    const Rect cells = chip.Building() ? chip.Building()->GetFootprint() : Rect(chip.Xi(), chip.Yi(), 1, 1);
    for (const auto [x, y] : CellsOf(cells)) {
        const Point at = map.GetCellPosition(x, y);
        const PointF middle = at + Point(GameMap::STEP_X, GameMap::STEP_Y);
        effect::MyEffect::AddDestruct(at.X, at.Y, map.GetGroundHeight(middle.X, middle.Y));
    }
}

}  // namespace

MapChip& GameMap::Build(int32_t buildId, int32_t xi, int32_t yi, int32_t frame, bool skip) {
    NoteLanes(*this, &ChipModel::Get(buildId));
    return Placed(*this, VfMap::Build(buildId, xi, yi, frame, skip));
}

MapChip& GameMap::Replace(int32_t fromXi, int32_t fromYi, int32_t toXi, int32_t toYi, int32_t frame) {
    NoteLanes(*this, GetMapchip(fromXi, fromYi).Model());
    return Placed(*this, VfMap::Replace(fromXi, fromYi, toXi, toYi, frame));
}

MapChip& GameMap::ReplaceAll(int32_t fromXi, int32_t fromYi, int32_t toXi, int32_t toYi) {
    NoteLanes(*this, GetMapchip(fromXi, fromYi).Model());
    return Placed(*this, VfMap::ReplaceAll(fromXi, fromYi, toXi, toYi));
}

void GameMap::Destruct(VfMapChip& chip) {
    Destruct(chip, static_cast<MapChip&>(chip).Check(ChipModel::FLAG_DESTRUCT_DUST));
}

void GameMap::Destruct(VfMapChip& chip, bool destructDust) {
    NoteLanes(*this, static_cast<MapChip&>(chip).Model());
    if (destructDust) RaiseDust(*this, chip);
    if (const auto garden = IndexedGardenOn(*this, chip)) bspGardenMap_->Remove(garden);
    VfMap::Destruct(chip);
}

void GameMap::Reshape(VfMapChip& chip, int32_t modelId, int32_t frame) {
    if (chip.Building() && chip.ModelId() == modelId) {
        chip.Building()->SetFrame(frame, false);
    } else {
        chip.SetModelId(modelId, frame);
    }
    ReportChange({chip.Xi(), chip.Yi(), 1, 1});
}

GameMap::Batch::Batch(VfMap& map)
    : map_(map.IsLoaded() ? &map : nullptr), errors_(std::uncaught_exceptions()) {
    if (map_) map_->BeginUpdate();
}

// If the batch ends because of an error, a second error can't be thrown. So it is only logged.
GameMap::Batch::~Batch() noexcept(false) {
    if (!map_) return;
    const bool failing = std::uncaught_exceptions() > errors_;
    try {
        map_->EndUpdate();
    } catch (const std::exception& error) {
        if (!failing) throw;
        velto::teskel::util::Log::Survived(u"GameMap.Batch", error);
    }
}

}  // namespace tarnwick::map
