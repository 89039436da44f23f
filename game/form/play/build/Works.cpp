#include "game/form/play/build/Works.h"

#include <ranges>

#include "base/teskel/util/time/TimeUtil.h"
#include "framework/map/data/ChipObject.h"
#include "framework/map/data/ModelCore.h"
#include "game/Wording.h"
#include "game/data/Rules.h"
#include "game/game/Human.h"
#include "game/game/HumanTask.h"
#include "game/game/flights/TimeTable.h"
#include "game/map/building/services/Labo.h"
#include "game/ui/appdata/Lottery.h"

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

// Entrances and car parks reshape the street.
MapChip& Build(const Site& site) {
    if (site.model.id_ == ChipModel::ID_PARKING)
        return Airport().BuildParking(site.model, site.frame, site.at);
    if (site.model.id_ == ChipModel::ID_ENTRANCE)
        return Airport().BuildEntrance(site.model, site.frame, site.at);
    return Airport().Build(site.model.id_, site.at.Xi, site.at.Yi, site.frame, false);
}

// ---- Names and numbers

// The model table doesn't know what was built in this batch.
int32_t LowestFreeNumber(int32_t modelId) {
    const auto& facilities = Airport().VfMap::GetBuildings();
    const auto isTaken = [&](int32_t number) {
        return std::ranges::any_of(facilities, [&](const auto& other) {
            return other->ModelId() == modelId && static_cast<const Building&>(*other).number_ == number;
        });
    };
    int32_t number = 1;
    while (isTaken(number))
        number++;
    return number;
}

// With none in stock, one is made.
ChipModel::Stock TakeFromStock(ChipModel& model) {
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
    parts[kSign]->Frame = kBeforeFirst + std::min(gate.number_, kHighest) + (isTurned ? kHighest : 0);
    if (isTurned && parts.size() > kTurnedPost) parts[kTurnedPost]->Show = true;
}

// ---- Moving

Ref<Human> AircraftAtRestIn(const Building& hangar) {
    for (const Ref<Human>& agent : Airport().GetObjects<Human>()) {
        if (agent->type_ != Human::TYPE_PLANE || agent->hangar_.Get() != &hangar) continue;
        const map::PointF away = agent->Position - map::PointF(hangar.GetCenter());
        if (away.X * away.X + away.Y * away.Y <= 1 && agent->task_().Empty()) return agent;
    }
    return nullptr;
}

MapChip& Carry(Building& facility, const Site& to) {
    const Rect before = facility.GetFootprint();
    const Ref<Human> aircraft = AircraftAtRestIn(facility);
    MapChip& chip = Airport().Replace(facility.xi_, facility.yi_, to.at.Xi, to.at.Yi, to.frame);
    facility.ReplaceEnd();
    ShowNumber(facility);
    if (aircraft) aircraft->Position = facility.GetCenter();
    if (to.model.sampleGround_ != ChipModel::ID_IN_GARDEN) return chip;
    for (const MapChip* left : ChipsOf(before))
        if (left->ModelId() == ChipModel::ID_GRASS || left->ModelId() == ChipModel::ID_IN_GARDEN)
            Airport().Build(ChipModel::ID_FLOOR, left->Xi(), left->Yi(), false);
    return chip;
}

MapChip& Rebuild(Building& facility, const Site& to) {
    const Ref<Building> old = RefTo(&facility);
    Remove(*ChipAt(old->RightBottom()));
    RemoveWalls(to.Cells());
    MapChip& chip = Build(to);
    if (const Ref<Building> anew = chip.Building()) {
        anew->name_ = old->name_;
        anew->number_ = old->number_;
    }
    return chip;
}

// ---- Demolishing

String OneIsNeeded(const String& name) {
    return Wording::LT(u"<0>は最低でも一つは必要です", name);
}

void RedirectFlights(const Building& door) {
    auto others = Airport().GetModelList(door.ModelId(), true);
    std::erase_if(others, [](const Ref<Building>& other) { return other->IsDisposed(); });
    if (others.empty()) return;
    for (const auto* flights : {&data::Game().arriveTimeTable_, &data::Game().depatureTimeTable_})
        for (const Ref<game::TimeTable>& flight : *flights)
            if (flight->gate_.Get() == &door) flight->gate_ = ui::Any(others);
}

}  // namespace

void PrepareGround(const Site& site, const Building* moved) {
    const std::vector<MapChip*> chips = ChipsOf(site.Cells());
    const int32_t ground = site.model.ground_;
    const auto isMoved = [&](const MapChip* chip) { return moved && chip->Building().Get() == moved; };
    const auto givesWay = [&](const MapChip* chip) {
        return chip->Check(ChipModel::FLAG_DESTRUCT, false) && !isMoved(chip);
    };
    while (!site.model.Core()->CheckSpace(site.frame) && std::ranges::any_of(chips, givesWay))
        for (MapChip* chip : chips | std::views::filter(givesWay))
            Airport().Destruct(*chip);
    if (site.model.Check(ChipModel::FLAG_ORNAMENT)) return;
    if (ground == -1 && site.model.Check(ChipModel::FLAG_INDOOR)) return;

    for (MapChip* chip : chips) {
        while (chip->ModelId() != ground && givesWay(chip))
            Airport().Destruct(*chip);
        if (ground == -1) continue;
        if (!isMoved(chip)) {
            if (chip->ModelId() != ground) Airport().Build(ground, chip->Xi(), chip->Yi(), false);
        } else if (chip->Item(0).ModelId() != ground) {
            chip->SetModelId(ground, 0);
        }
    }
}

void Christen(Building& facility) {
    if (ChipModel& model = Real(facility.Model()); model.IsStock()) {
        const ChipModel::Stock stock = TakeFromStock(model);
        facility.name_ = stock.Name;
        facility.number_ = stock.Number;
    } else {
        facility.number_ = LowestFreeNumber(facility.ModelId());
    }
    ShowNumber(facility);
}

MapChip& Erect(const Site& site) {
    const GameMap::Batch batch(Airport());
    PrepareGround(site, nullptr);
    RemoveWalls(site.Cells());
    MapChip& chip = Build(site);
    if (const Ref<Building> facility = chip.Building()) {
        Christen(*facility);
    } else if (Real(site.model).IsStock()) {
        TakeFromStock(Real(site.model));
    }
    return chip;
}

void Pave(MapChip& chip, const ChipModel& model, int32_t frame) {
    if (chip.Building()) Airport().Destruct(chip);
    Airport().Build(model.id_, chip.Xi(), chip.Yi(), frame, false);
}

MapChip& Move(Building& facility, const Site& to) {
    const GameMap::Batch batch(Airport());
    const int32_t id = facility.ModelId();
    PrepareGround(to, &facility);
    const bool isCarried = id == to.model.id_ && id != ChipModel::ID_ENTRANCE && id != ChipModel::ID_PARKING;
    return isCarried ? Carry(facility, to) : Rebuild(facility, to);
}

// The runway stays the same object, with its place in the list and the aircraft that holds it.
void Move(RunWay& runway, int32_t pattern, const Location& end) {
    GameMap& map = Airport();
    const GameMap::Batch batch(map);
    for (const auto [x, y] : CellsOf(runway.Cells())) {
        if (map.runwayMap_[y][x].Get() != &runway) continue;
        map.Destruct(map.GetMapchip(x, y));
        map.runwayMap_[y][x] = nullptr;
    }
    const Ref<RunWay> laid = map.BuildRunway(pattern, end);
    std::erase(map.runways_, laid);
    runway.start_ = laid->start_;
    runway.end_ = end;
    runway.pattern_ = pattern;
    runway.Setup();
}

// What stood in a courtyard leaves floor behind, or the terminal would have a hole.
void Remove(MapChip& chip) {
    if (chip.ModelId() == ChipModel::ID_ENTRANCE) return Airport().DestructEntrance(chip);
    if (chip.ModelId() == ChipModel::ID_PARKING) return Airport().DestructParking(chip);
    const bool inCourtyard = chip.Building() && chip.Model()->sampleGround_ == ChipModel::ID_IN_GARDEN;
    const Rect cells = inCourtyard ? chip.Building()->GetFootprint() : Rect();
    Airport().Destruct(chip);
    for (const MapChip* left : ChipsOf(cells))
        Airport().Build(ChipModel::ID_FLOOR, left->Xi(), left->Yi(), false);
}

String WhyItMustStay(const MapChip& chip) {
    const Ref<Building> facility = chip.Building();
    if (!facility) return nullptr;
    const int32_t id = facility->ModelId(), finished = Airport().GetModelNum(id, true);
    if (id == ChipModel::ID_LABO && facility->GetExtension<map::building::Labo>()->IsResearching())
        return Wording::LT(u"研究中は撤去出来ません");
    if (facility->IsConstructing()) return nullptr;
    if (id == ChipModel::ID_HANGAR && data::Game().GetAirplanesNum(true) >= finished)
        return Wording::LT(u"格納庫が不足してしまいます\n先に飛行機を売却しましょう");
    const bool isVital = IsDoor(id) || id == ChipModel::ID_ENTRANCE || id == ChipModel::ID_CHECKIN_COUNTER;
    return isVital && finished < 2 ? OneIsNeeded(facility->Model().name_) : nullptr;
}

String WhyItMustStay(const RunWay& runway) {
    return Airport().runways_.size() < 2 ? OneIsNeeded(runway.GetName()) : nullptr;
}

void PullDown(MapChip& chip) {
    const Ref<Building> facility = chip.Building();
    if (ChipModel& model = Real(*chip.Model()); facility && model.IsStock())
        model.PushStock(facility->number_, velto::teskel::util::TimeUtil::GetTimeMillis(), facility->name_);
    Remove(chip);
    if (facility && IsDoor(facility->ModelId())) RedirectFlights(*facility);
}

void ClearLand(const Rect& strip) {
    GameMap& map = Airport();
    {
        const GameMap::Batch batch(map);
        for (const auto [x, y] : CellsOf(strip))
            if (MapChip& chip = map.GetMapchip(x, y); !chip.Check(ChipModel::FLAG_LOWEST, false))
                map.Destruct(chip);
    }
    map.UpdateLot();
    map.UpdateViewRange();
    map.UpdateEntryPoints();
}

}  // namespace tarnwick::form::build
