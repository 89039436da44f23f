// The player's land isn't saved. It is wherever there is grass, or something that the player can build. When
// he buys land, a strip of wilderness is cleared until only grass is left.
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

// Piers and car parks don't count, because they reach beyond the fence.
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
