// The player's land is not stored: it is wherever grass grows, or something stands that the player can build.
// Buying more clears a strip of wilderness down to the grass.
#include "game/data/facilities/ChipModel.h"
#include "game/map/GameMap.h"

namespace tarnwick::map {
namespace {

using data::ChipModel;

// The smallest rectangle around the cells that are land by their model, or lie under a runway.
Rect AroundLand(const GameMap& map, const auto& isLand) {
    Rect land;
    for (const auto [x, y] : CellsOf(map.Bounds())) {
        const ChipModel* model = map.GetMapchip(x, y).Model();
        const bool hasRunway = map.runwayMap_.Contains(x, y) && map.runwayMap_[y][x];
        if (hasRunway || (model && isLand(*model))) land = velto::framework::map::Joined(land, {x, y, 1, 1});
    }
    return land;
}

// Piers and car parks reach beyond the fence.
bool IsOwned(const ChipModel& model) {
    if (model.id_ == ChipModel::ID_GRASS || model.id_ == ChipModel::ID_WALL) return true;
    if (model.id_ == ChipModel::ID_PIER || model.id_ == ChipModel::ID_PARKING) return false;
    return (model.realModel_ ? *model.realModel_ : model).IsBuildEnable();
}

}  // namespace

void GameMap::UpdateLot() {
    Lot().Clear();
    for (const auto [x, y] : CellsOf(AroundLand(*this, IsOwned)))
        Lot().SetItem(x, y, true);
}

Size GameMap::GetLandSpace() const {
    const Rect land = AroundLand(*this, [](const ChipModel& model) {
        return model.id_ == ChipModel::ID_GRASS || model.IsBuildEnable();
    });
    return {land.X, land.Y};
}

void GameMap::PurchaseLot() {
    Lot().Clear();
    UpdateGates();
    UpdateViewRange();
    UpdateEntryPoints();
}

}  // namespace tarnwick::map
