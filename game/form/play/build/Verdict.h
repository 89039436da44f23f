// What would come of something that the player means to do to the map: the cells that it takes, its price and
// what must make way for it, or why it can't be done. Outline, price tag, question, refusal and execution all
// go by this one value.
//
//     const Verdict verdict = Judge(Placing{model, frame, cell});
//     if (!verdict.IsAllowed()) return Refuse(verdict.refusal, model);
//
// It needs no screen. Where a model fits is in Checks.cpp, and what may be moved or taken away in
// Standing.cpp.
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
using map::Size;
using ui::AppData;

enum class Refusal : uint8_t {
    None,
    OutsideLand,
    Taken,
    NoRoomForWalls,
    BeforeDoor,  // its wall would close a gate or an exit
    OnlyIndoors,
    OnlyOutdoors,
    WrongPlace,  // the model's hint tells the right one
    // About what stands there already
    Nothing,
    Firm,             // can't be moved or demolished, because the player couldn't build it again
    NeededMeanwhile,  // a moved one is built anew, and no other is open
    OnlyOne,
    // It could be moved or demolished, but not now
    Researching,
    HangarsNeeded,
    LastFinished,
};
// The map shows these places as possible. If only the moment is wrong, the player is told why when he tries
// it.
constexpr bool IsPermitted(Refusal refusal) {
    return refusal == Refusal::None || refusal >= Refusal::Researching;
}
String Explain(Refusal refusal, const ChipModel& model);  // for the player to read

// A facility with its anchor on a cell.
struct Placing {
    Rect Cells() const { return Footprint(at.Xi, at.Yi, model.GetSize(frame)); }

    const ChipModel& model;  // in the form that stands there, indoors or outdoors
    int32_t frame;           // its direction and its look
    Location at;
    Building* moved = nullptr;  // the facility that is being moved; null for a new one
    bool refills = false;       // it may lie where the same model already lies
};

// One model, laid on every cell of a rectangle where it fits.
struct Filling {
    const ChipModel& model;
    int32_t frame;
    Location from, to;  // the first corner is Null until the player has marked it
};

struct RunwayPlan {
    Rect Cells() const;

    int32_t pattern;
    Location end;
    const RunWay* moved = nullptr;
};

struct Verdict {
    bool IsAllowed() const { return refusal == Refusal::None; }

    Location at;  // the anchor, or the last corner of a range
    Refusal refusal = Refusal::None;
    int32_t price = 0;            // also given when the plan is refused
    std::vector<MapChip*> cells;  // that would be built on
    // What would be demolished, each facility once: it lies under the plan, or where the plan's walls will
    // stand.
    std::vector<Ref<Building>> lost;
    std::vector<MapChip*> floor;  // beside a car park, where the terminal's wall moves in
};

Verdict Judge(const Placing& placing);
Verdict Judge(const Filling& filling);
Verdict Judge(const RunwayPlan& runway);

// ---- Only whether it fits, for a look at the whole map

Refusal WhyNot(const Placing& placing);
Refusal WhyNot(const RunwayPlan& runway);
Refusal WhyNotOn(const Placing& placing, const Location& cell);  // one of its cells
// Whether nobody can walk in from that neighbouring cell, because a wall will stand there or another facility
// does.
bool IsShutTowards(const Placing& placing, const Location& cell);
// Whether a wall may stand in the neighbouring cell towards `dir`, seen from that column and row of the
// footprint.
bool IsFreeForWall(const Placing& placing, const Location& cell, int32_t dir, int32_t column, int32_t row);

// ---- Of what stands there already

Refusal WhyNotMove(const MapChip& chip);
Refusal WhyNotDemolish(const MapChip& chip);
Refusal WhyNeeded(const Building& facility);  // only asks whether the airport can do without it
Refusal WhyNeeded(const RunWay& runway);

// ---- Cells and models

// The model, or its outdoor form if the cell lies outdoors.
ChipModel* FormAt(ChipModel* model, const Location& cell);

std::vector<MapChip*> CellsBetween(const ChipModel* model, const Location& from, const Location& to);

constexpr Size kLargeBlock{2, 2};  // in which models with FLAG_LARGE_BUILD are laid
inline Size BlockSize(const ChipModel& model, int32_t frame) {
    return model.Check(ChipModel::FLAG_LARGE_BUILD) ? kLargeBlock : model.GetSize(frame);
}

inline GameMap& Airport() {
    return data::Game().map_();
}

inline MapChip* ChipAt(const Location& cell) {  // null outside the map
    return Airport().GetMapChipFromLocation(cell.Xi, cell.Yi);
}

inline bool IsOwned(const MapChip& chip) {
    return Airport().CheckLot(chip.Xi(), chip.Yi());
}

inline Ref<RunWay> RunwayOn(const MapChip& chip) {  // null without one
    return chip.Map().runwayMap_[chip.Yi()][chip.Xi()];
}

inline bool IsOpenGround(const MapChip& chip) {
    return chip.ModelId() == ChipModel::ID_GRASS || chip.ModelId() == ChipModel::ID_WALL;
}

// The direction from a neighbouring cell into the rectangle; -1 from a corner.
inline int32_t DirInto(const Rect& cells, const Location& cell) {
    return Dir::GetDirect(cell, velto::framework::map::NearestIn(cells, cell), true);
}

// Whether all four neighbours belong to the player.
inline bool IsInland(const Location& cell) {
    return std::ranges::all_of(Dir::VECTOR, [&](const auto& step) {
        return Airport().CheckLot(cell.Xi + step[0], cell.Yi + step[1]);
    });
}

// An outdoor form has the price, the stock and the terms of the model that it stands for.
template <class Model>
Model& Real(Model& model) {
    return model.realModel_ ? *model.realModel_ : model;
}

inline bool IsDoor(int32_t modelId) {  // a door to the apron
    return modelId == ChipModel::ID_BOARDING_GATE || modelId == ChipModel::ID_BOARDING_EXIT;
}

// The player can't demolish what he couldn't build again.
inline bool IsRemovable(const ChipModel& model) {
    return model.Check(ChipModel::FLAG_DESTRUCT) && IsFound(model);
}

}  // namespace tarnwick::form::build
