// What building, moving and demolishing do to the airport, apart from the screen on which the player asks for
// it. None of these tests whether it may be done, or takes money; the walls follow with GameMap::UpdateWalls.
// The play screen uses them, and so do the trials that run without it.
#pragma once

#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/map/PlaneSearch.h"
#include "game/ui/AppData.h"

namespace tarnwick::form::build {

using data::ChipModel;
using map::Building;
using map::CellsOf;
using map::Dir;
using map::Footprint;
using map::GameMap;
using map::Grown;
using map::HoldsAircraft;
using map::Location;
using map::MapChip;
using map::Overlap;
using map::Rect;
using map::RunWay;
using ui::AppData;

inline GameMap& Airport() {
    return data::Game().map_();
}

inline MapChip* ChipAt(const Location& cell) {  // null outside the map
    return Airport().GetMapChipFromLocation(cell.Xi, cell.Yi);
}

// An outdoor form has the price, the stock and the terms of the model that it stands for.
template <class Model>
Model& Real(Model& model) {
    return model.realModel_ ? *model.realModel_ : model;
}

inline bool IsDoor(int32_t modelId) {  // to the apron
    return modelId == ChipModel::ID_BOARDING_GATE || modelId == ChipModel::ID_BOARDING_EXIT;
}

// A model in a frame, with its anchor on a cell.
struct Site {
    Rect Cells() const { return Footprint(at.Xi, at.Yi, model.GetSize(frame)); }

    ChipModel& model;
    int32_t frame;
    Location at;
};

// ---- Building and moving

void PrepareGround(const Site& site, const Building* moved);  // that one is spared; may be null
void Christen(Building& facility);  // name and number come from the stock, or it takes the lowest free number
MapChip& Erect(const Site& site);   // both of these; the work on it begins
void Pave(MapChip& chip, const ChipModel& model, int32_t frame);  // one cell of a range
// Another model than its own is its indoor or outdoor form, which is built in its place.
MapChip& Move(Building& facility, const Site& to);
void Move(RunWay& runway, int32_t pattern, const Location& end);

// ---- Demolishing

void Remove(MapChip& chip);                 // the facility or the top layer, and nothing else
String WhyItMustStay(const MapChip& chip);  // for the player to read; null when the airport can do without
String WhyItMustStay(const RunWay& runway);
void PullDown(MapChip& chip);       // back into stock, and its flights to another door
void ClearLand(const Rect& strip);  // of wilderness: it is the player's from now on

}  // namespace tarnwick::form::build
