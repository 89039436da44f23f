/*
 * Changes the airport's map for a placing, a filling, a runway or a strip of land. A placing goes
 * through CarryOut, which demolishes what the verdict gives up and then hands over to Erect or
 * Move. Both prepare the ground before anything is put on it. Erect then builds and numbers a new
 * facility, while Move keeps the same object where it can and otherwise builds another that
 * inherits name and number. All of them work on the one shared airport, and CarryOut, Erect, Move
 * and ClearLand hold a batch meanwhile.
 */
#include "game/form/play/build/Works.h"

#include <ranges>

#include "framework/map/data/ChipObject.h"
#include "framework/map/data/ModelCore.h"
#include "game/game/Human.h"
#include "game/game/HumanTask.h"

namespace tarnwick::form::build {
namespace {

using game::Human;

// From the anchor, row by row.
std::vector<MapChip*> ChipsOf(const Rect& cells) {
    std::vector<MapChip*> chips;
    for (const auto [x, y] : CellsOf(cells))
        chips.push_back(&Airport().GetMapchip(x, y));
    std::ranges::reverse(chips);
    return chips;
}

void RemoveWalls(const Rect& cells) {
    for (MapChip* chip : ChipsOf(cells))
        if (chip->ModelId() == ChipModel::ID_WALL) Airport().Destruct(*chip);
}

// An entrance or a car park changes the street, too, so the map has operations of their own for them.
MapChip& Build(const Placing& placing) {
    if (placing.model.id_ == ChipModel::ID_PARKING)
        return Airport().BuildParking(placing.model, placing.frame, placing.at);
    if (placing.model.id_ == ChipModel::ID_ENTRANCE)
        return Airport().BuildEntrance(placing.model, placing.frame, placing.at);
    return Airport().Build(placing.model.id_, placing.at.Xi, placing.at.Yi, placing.frame);
}

// ---- Names and numbers

// The map's list is searched, because the model table doesn't yet know what was built in this batch.
int32_t LowestFreeNumber(int32_t modelId) {
    const auto& facilities = Airport().VfMap::GetBuildings();
    const auto isTaken = [&](int32_t number) {
        return std::ranges::any_of(facilities, [&](const auto& other) {
            return other->ModelId() == modelId && static_cast<const Building&>(*other).number_ == number;
        });
    };
    int32_t number = 1;
    // Gaps are filled first: with 1, 2 and 4 taken the answer is 3, and with none taken it is 1.
    while (isTaken(number))
        number++;
    return number;
}

// If none is in stock, a new one is made.
ChipModel::Stock TakeFromStock(ChipModel& model) {
    // The result of PopStock is used without a test, so there must be one to take.
    if (model.GetStockNum() == 0) data::AddToStock(model, 1);
    return *model.PopStock();
}

// The sign of a turned gate has frames of its own, since a number can't be mirrored.
void ShowNumber(Building& gate) {
    constexpr size_t kSign = 3, kTurnedPost = 5;
    constexpr int32_t kBeforeFirst = 7, kHighest = 10;
    const auto& parts = gate.Objects();
    if (gate.ModelId() != ChipModel::ID_BOARDING_GATE || parts.size() <= kSign) return;
    const bool isTurned = gate.GetRotation() == Dir::LEFT;
    // A number above 10 shows the sign for 10. Number 1 gives frame 8 and number 12 gives 17; on a
    // turned gate they give 18 and 27, so the two ranges never meet.
    parts[kSign]->Frame = kBeforeFirst + std::min(gate.number_, kHighest) + (isTurned ? kHighest : 0);
    if (isTurned && parts.size() > kTurnedPost) parts[kTurnedPost]->Show = true;
}

// ---- Moving

Ref<Human> AircraftAtRestIn(const Building& hangar) {
    for (const Ref<Human>& agent : Airport().GetObjects<Human>()) {
        if (agent->type_ != Human::TYPE_PLANE || agent->hangar_.Get() != &hangar) continue;
        const map::PointF away = agent->Position - map::PointF(hangar.GetCenter());
        // The squared distance is compared: 0.6 each way gives 0.72 and is near enough, 0.8 each
        // way gives 1.28 and isn't. An aircraft with a task doesn't count as at rest, even at the
        // centre.
        if (away.X * away.X + away.Y * away.Y <= 1 && agent->task_().Empty()) return agent;
    }
    return nullptr;
}

MapChip& Carry(const Placing& to) {
    Building& facility = *to.moved;
    // The footprint and the aircraft are looked up before Replace, because both depend on the old
    // place.
    const Rect before = facility.GetFootprint();
    const Ref<Human> aircraft = AircraftAtRestIn(facility);
    MapChip& chip = Airport().Replace(facility.xi_, facility.yi_, to.at.Xi, to.at.Yi, to.frame);
    facility.ReplaceEnd();
    ShowNumber(facility);
    if (aircraft) aircraft->Position = facility.GetCenter();
    if (to.model.sampleGround_ != ChipModel::ID_IN_GARDEN) return chip;
    // Bare cells left behind get a floor. Where the old and the new place overlap, the facility
    // itself is on the chip and nothing is laid.
    for (const MapChip* left : ChipsOf(before))
        if (left->ModelId() == ChipModel::ID_GRASS || left->ModelId() == ChipModel::ID_IN_GARDEN)
            Airport().Build(ChipModel::ID_FLOOR, left->Xi(), left->Yi());
    return chip;
}

MapChip& Rebuild(const Placing& to) {
    // Holds the old facility past its removal, because its name and number are still read below.
    const Ref<Building> old = RefTo(to.moved);
    map::Remove(*ChipAt(old->RightBottom()));
    RemoveWalls(to.Cells());
    MapChip& chip = Build(to);
    if (const Ref<Building> anew = chip.Building()) {
        anew->name_ = old->name_;
        anew->number_ = old->number_;
    }
    return chip;
}

void MakeWay(const Verdict& verdict) {
    for (const Ref<Building>& facility : verdict.lost)
        map::Demolish(*ChipAt(facility->RightBottom()));
}

}  // namespace

MapChip& CarryOut(const Placing& placing, const Verdict& verdict) {
    // This batch spans the demolition as well as the building. Erect and Move open their own
    // inside it.
    const GameMap::Batch batch(Airport());
    MakeWay(verdict);
    return placing.moved ? Move(placing) : Erect(placing);
}

void CarryOut(const Filling& filling, const Verdict& verdict) {
    const GameMap::Batch batch(Airport());
    MakeWay(verdict);
    for (MapChip* chip : verdict.cells) {
        if (chip->ModelId() == ChipModel::ID_WALL) Airport().Destruct(*chip);
        Airport().Build(filling.model.id_, chip->Xi(), chip->Yi(), filling.frame);
    }
}

void PrepareGround(const Placing& placing) {
    const std::vector<MapChip*> chips = ChipsOf(placing.Cells());
    const int32_t ground = placing.model.ground_;
    const auto isMoved = [&](const MapChip* chip) {
        return placing.moved && chip->Building().Get() == placing.moved;
    };
    const auto givesWay = [&](const MapChip* chip) {
        return chip->Check(ChipModel::FLAG_DESTRUCT) && !isMoved(chip);
    };
    // Each round takes one layer off the chips that give way, until none does. The filter asks
    // again at each chip, so what the one before has changed counts.
    while (!placing.model.Core()->CheckSpace(placing.frame) && std::ranges::any_of(chips, givesWay))
        for (MapChip* chip : chips | std::views::filter(givesWay))
            Airport().Destruct(*chip);
    if (placing.model.Check(ChipModel::FLAG_ORNAMENT)) return;
    if (ground == -1 && placing.model.Check(ChipModel::FLAG_INDOOR)) return;

    for (MapChip* chip : chips) {
        while (chip->ModelId() != ground && givesWay(chip))
            Airport().Destruct(*chip);
        if (ground == -1) continue;
        if (!isMoved(chip)) {
            if (chip->ModelId() != ground) Airport().Build(ground, chip->Xi(), chip->Yi());
        } else if (chip->Item(0).ModelId() != ground) {
            // The ground beneath the moved facility is swapped in place, since the chip also
            // carries the facility, which must stay until it is carried or rebuilt.
            chip->SetModelId(ground, 0);
        }
    }
}

void GiveNameAndNumber(Building& facility) {
    if (ChipModel& model = Real(facility.Model()); model.IsStock()) {
        const ChipModel::Stock stock = TakeFromStock(model);
        facility.name_ = stock.Name;
        facility.number_ = stock.Number;
    } else {
        facility.number_ = LowestFreeNumber(facility.ModelId());
    }
    ShowNumber(facility);
}

MapChip& Erect(const Placing& placing) {
    const GameMap::Batch batch(Airport());
    PrepareGround(placing);
    RemoveWalls(placing.Cells());
    MapChip& chip = Build(placing);
    if (const Ref<Building> facility = chip.Building()) {
        GiveNameAndNumber(*facility);
    } else if (ChipModel& model = Real(ChipModel::Get(placing.model.id_)); model.IsStock()) {
        // No facility came of it that could be named, but one must still be taken from stock.
        TakeFromStock(model);
    }
    return chip;
}

MapChip& Move(const Placing& placing) {
    const GameMap::Batch batch(Airport());
    const int32_t id = placing.moved->ModelId();
    PrepareGround(placing);
    // The other form of a facility is a different model, and the entrance and the car park have
    // build operations of their own, so these are built anew.
    const bool isCarried =
        id == placing.model.id_ && id != ChipModel::ID_ENTRANCE && id != ChipModel::ID_PARKING;
    return isCarried ? Carry(placing) : Rebuild(placing);
}

// The runway stays the same object, with its place in the list and the aircraft that holds it.
void Move(RunWay& runway, int32_t pattern, const Location& end) {
    GameMap& map = Airport();
    const GameMap::Batch batch(map);
    for (const auto [x, y] : CellsOf(runway.Cells())) {
        // A cell within the runway's bounds may belong to another runway, and then it stays as it
        // is.
        if (map.runwayMap_[y][x].Get() != &runway) continue;
        map.Destruct(map.GetMapchip(x, y));
        map.runwayMap_[y][x] = nullptr;
    }
    const Ref<RunWay> laid = map.BuildRunway(pattern, end);
    // BuildRunway lists a runway of its own. Only its start_ is wanted, so it leaves the list
    // again, or the strip would be there twice.
    std::erase(map.runways_, laid);
    runway.start_ = laid->start_;
    runway.end_ = end;
    runway.pattern_ = pattern;
    runway.Setup();
    // An aircraft that has found no way to a stand waits at the exit. In the meadow it would never find one.
    const Ref<Human>& plane = runway.usingPlane_;
    if (plane && plane->task_().FirstId() == game::HumanTask::ID_SPOT_WAITING) plane->Position = runway.exit_;
}

void ClearLand(const Rect& strip) {
    const GameMap::Batch batch(Airport());
    // Takes one Destruct per cell, and none where the lowest layer is already bare. The strip must
    // lie on the map, because the result of ChipAt is used untested.
    for (const auto [x, y] : CellsOf(strip))
        if (MapChip& chip = *ChipAt({x, y}); !chip.Check(ChipModel::FLAG_LOWEST)) Airport().Destruct(chip);
}

}  // namespace tarnwick::form::build
