/*
 * Turns a plan for one facility, a rectangle of one model or a runway into a Verdict. Whether the
 * plan fits is settled first; then come the cells it takes. For facilities and marked rectangles,
 * FindLosses adds what the sites and their walls displace, and can still refuse a plan that
 * fitted. The order counts, because FindLosses leaves an earlier refusal alone. A verdict holds
 * plain pointers to cells and describes the map as it was at the time of the call, so judge again
 * after the map changes.
 */
#include "game/form/play/build/Verdict.h"

#include "game/Wording.h"
#include "game/data/facilities/ChipArea.h"
#include "game/map/RunwayTemplate.h"
#include "game/map/Walls.h"

namespace tarnwick::form::build {
namespace {

// The pattern must belong to an existing template, as the result is dereferenced at once.
const map::RunwayTemplate& LayoutOf(const RunwayPlan& runway) {
    return *map::At(data::Game().runwayTemplate_, runway.pattern);
}

void AddOnce(std::vector<Ref<Building>>& facilities, const Ref<Building>& facility) {
    if (std::ranges::count(facilities, facility) == 0) facilities.push_back(facility);
}

// Walls of the terminal don't count as lost: they follow the terminal by themselves.
std::vector<Ref<Building>> LostTo(const map::Planned& planned) {
    std::vector<Ref<Building>> lost;
    for (const Rect& site : planned.sites) {
        for (const auto [x, y] : CellsOf(Overlap(site, Airport().Bounds()))) {
            const Ref<Building> facility = ChipAt({x, y})->Building();
            // The facility being moved may overlap its old site without being lost.
            if (facility && facility.Get() != planned.moved && facility->ModelId() != ChipModel::ID_WALL)
                AddOnce(lost, facility);
        }
    }
    // What the new walls displace comes after what lies under the sites, and a facility found both
    // ways is listed once.
    for (const Ref<Building>& facility : map::LostToWalls(Airport(), planned))
        AddOnce(lost, facility);
    return lost;
}

// Looks at the ring one cell wide, corners included: around a site of 1 by 2 that is 3 * 4 - 2 =
// 10 cells, fewer at the edge of the map.
std::vector<MapChip*> FloorAround(const Rect& site) {
    std::vector<MapChip*> floor;
    for (const auto [x, y] : CellsOf(Overlap(Grown(site, 1), Airport().Bounds())))
        if (!site.Contains(x, y) && Airport().ModelAt(x, y) == ChipModel::ID_FLOOR)
            floor.push_back(ChipAt({x, y}));
    return floor;
}

// Notes which facilities would be demolished. If the airport needs one of them now, the plan is refused.
void FindLosses(Verdict& verdict, const map::Planned& planned) {
    verdict.lost = LostTo(planned);
    // The first facility that can't be spared gives the reason, and the rest are no longer asked
    // about. The list of losses stays complete even so.
    for (const Ref<Building>& facility : verdict.lost)
        if (verdict.IsAllowed()) verdict.refusal = WhyNeeded(*facility);
}

// ---- A range

Size BlockOf(const ChipModel* model) {
    // Without a model a block is a single cell, so CellsBetween can be called with null.
    return model && model->Check(ChipModel::FLAG_LARGE_BUILD) ? kLargeBlock : Size(1, 1);
}

// Ordinary floor goes around whatever stands in the range.
Refusal WhyNotLaidOn(const Filling& filling, const MapChip& chip) {
    const Location cell(chip.Xi(), chip.Yi());
    // Each cell is asked about by itself, as part of a block anchored one column and one row
    // further on. A block can therefore be laid in part, where some of its cells are refused.
    if (filling.model.Check(ChipModel::FLAG_LARGE_BUILD))
        return WhyNotOn({filling.model, 0, cell + Location(1, 1), nullptr, true}, cell);
    if (filling.model.id_ == ChipModel::ID_FLOOR && !IsOpenGround(chip)) return Refusal::Taken;
    return WhyNot(Placing{filling.model, filling.frame, cell, nullptr, true});
}

// A cell that already has this model costs nothing, except for floor in large blocks, which can be laid again
// in another look.
bool IsCharged(const Filling& filling, const MapChip& chip) {
    const bool isOtherLook = filling.model.Check(ChipModel::FLAG_LARGE_BUILD) &&
                             filling.model.id_ == ChipModel::ID_FLOOR && chip.Frame() != filling.frame;
    return chip.ModelId() != filling.model.id_ || isOtherLook;
}

// A range may begin where at least one cell is free.
Refusal WhyNotBeginAt(const Filling& filling) {
    // A road must fit at the very cell where it begins; for other models one free cell in the
    // block is enough.
    if (filling.model.Check(ChipModel::FLAG_ROAD)) {
        const Refusal refusal = WhyNot(Placing{filling.model, filling.frame, filling.to, nullptr, true});
        if (refusal != Refusal::None) return refusal;
    }
    // The corner itself has to be on the player's land, even if other cells of the block are. It
    // must also lie on the map, since the chip is dereferenced.
    if (!IsOwned(*ChipAt(filling.to))) return Refusal::OutsideLand;
    for (const auto [x, y] : CellsOf(Footprint(filling.to.Xi, filling.to.Yi, BlockOf(&filling.model)))) {
        const MapChip* chip = ChipAt({x, y});
        if (chip && IsOwned(*chip) && (!chip->Building() || chip->ModelId() == ChipModel::ID_WALL))
            return Refusal::None;
    }
    return Refusal::Taken;
}

}  // namespace

// The corners may come in any order, and each counts as a whole block. Single cells at (2,3) and
// (4,4) span 3 * 2 = 6 cells; cells without a model are dropped.
std::vector<MapChip*> CellsBetween(const ChipModel* model, const Location& from, const Location& to) {
    const Size block = BlockOf(model);
    const Rect range =
        velto::framework::map::Joined(Footprint(from.Xi, from.Yi, block), Footprint(to.Xi, to.Yi, block));
    std::vector<MapChip*> chips;
    for (const auto [x, y] : CellsOf(Overlap(range, Airport().Bounds())))
        if (MapChip* chip = ChipAt({x, y}); chip->Model()) chips.push_back(chip);
    return chips;
}

Rect RunwayPlan::Cells() const {
    return Footprint(end.Xi, end.Yi, {LayoutOf(*this).Width(), LayoutOf(*this).Height()});
}

Verdict Judge(const Placing& placing) {
    Verdict verdict{.at = placing.at,
                    .refusal = WhyNot(placing),
                    .price = placing.moved ? 0 : Real(placing.model).GetBuildPrice()};
    // A refused placing keeps its price but gets no cells and no losses.
    if (!verdict.IsAllowed()) return verdict;
    for (const auto [x, y] : CellsOf(Overlap(placing.Cells(), Airport().Bounds())))
        verdict.cells.push_back(ChipAt({x, y}));
    FindLosses(verdict, {placing.model, placing.frame, {placing.Cells()}, placing.moved});
    if (placing.model.id_ == ChipModel::ID_PARKING) verdict.floor = FloorAround(placing.Cells());
    return verdict;
}

Verdict Judge(const Filling& filling) {
    const int32_t each = Real(filling.model).GetBuildPrice();
    // Until the first corner is marked, the only question is whether a range may begin here, and
    // the price is that of one piece.
    if (!filling.from) return {.at = filling.to, .refusal = WhyNotBeginAt(filling), .price = each};

    // If the model doesn't fit at the last corner, the whole range is refused, though its cells
    // and price are still gathered.
    Verdict verdict{.at = filling.to,
                    .refusal = WhyNot(Placing{filling.model, filling.frame, filling.to, nullptr, true})};
    map::Planned planned{filling.model, filling.frame, {}};
    for (MapChip* chip : CellsBetween(&filling.model, filling.from, filling.to)) {
        const Refusal refusal = WhyNotLaidOn(filling, *chip);
        if (refusal == Refusal::BeforeDoor)
            verdict.refusal = refusal;  // laid around this cell, it would still block the door
        // Any other refusal only leaves this cell out and doesn't spoil the range.
        if (refusal != Refusal::None) continue;
        verdict.cells.push_back(chip);
        // At 300 each, six cells of which one is taken and two have the model in the same look
        // cost 3 * 300 = 900.
        if (IsCharged(filling, *chip)) verdict.price += each;
        // Floor laid again in another look is charged but is no new site, so it displaces nothing.
        if (chip->ModelId() != filling.model.id_)
            planned.sites.push_back(Footprint(chip->Xi(), chip->Yi(), filling.model.GetSize(filling.frame)));
    }
    FindLosses(verdict, planned);
    return verdict;
}

// Cells are listed even for a refused runway. Nothing is ever lost to one, because WhyNot turns
// down cells with a building.
Verdict Judge(const RunwayPlan& runway) {
    Verdict verdict{
        .at = runway.end, .refusal = WhyNot(runway), .price = runway.moved ? 0 : RunWay::Area().cost_};
    for (const auto [x, y] : CellsOf(Overlap(runway.Cells(), Airport().Bounds())))
        verdict.cells.push_back(ChipAt({x, y}));
    return verdict;
}

Refusal WhyNot(const RunwayPlan& runway) {
    const GameMap& map = Airport();
    const Rect cells = runway.Cells();
    for (const auto [x, y] : CellsOf(cells)) {
        // Gaps in the template's rectangle take no ground, so anything may lie there.
        if (LayoutOf(runway).chips_[0][y - cells.Y][x - cells.X].modelId_ == -1) continue;
        // The cells aren't clipped to the map here, so this test has to come before runwayMap_ is
        // indexed.
        if (!map.CheckLot(x, y) || map.ModelAt(x, y) == -1) return Refusal::OutsideLand;
        // A moved runway may overlap its own old place.
        if (runway.moved && map.runwayMap_[y][x].Get() == runway.moved) continue;
        const MapChip& chip = map.GetMapchip(x, y);
        const bool isBare = !chip.Building() && !chip.Check(ChipModel::FLAG_INDOOR);
        if (map.runwayMap_[y][x] || !isBare) return Refusal::Taken;
    }
    return Refusal::None;
}

String Explain(Refusal refusal, const ChipModel& model) {
    // There is no default case, so a compiler that checks switches over enums can point out a new
    // Refusal without a text.
    switch (refusal) {
        case Refusal::None:
            return nullptr;
        case Refusal::OutsideLand:
            return Wording::LT(u"空港の敷地の外です");
        case Refusal::Taken:
            return Wording::LT(u"ほかの物があります");
        case Refusal::NoRoomForWalls:
            return Wording::LT(u"まわりに壁を建てる場所がありません");
        case Refusal::BeforeDoor:
            return Wording::LT(u"出入口の前が壁でふさがります");
        case Refusal::OnlyIndoors:
            return Wording::LT(u"建物の中に置く物です");
        case Refusal::OnlyOutdoors:
            return Wording::LT(u"建物の外に置く物です");
        case Refusal::WrongPlace:
            return model.hint_;
        case Refusal::Nothing:
            return Wording::LT(u"ここには何もありません");
        case Refusal::Firm:
            return Wording::LT(u"ここの物は変えられません");
        case Refusal::Researching:
            return Wording::LT(u"研究中は撤去出来ません");
        case Refusal::HangarsNeeded:
            return Wording::LT(u"格納庫が不足してしまいます\n先に飛行機を売却しましょう");
        case Refusal::NeededMeanwhile:
            return Wording::LT(u"先に別の<0>を完成させましょう", model.name_);
        case Refusal::OnlyOne:
        case Refusal::LastFinished:
            return Wording::LT(u"<0>は最低でも一つは必要です", model.name_);
    }
    return nullptr;
}

}  // namespace tarnwick::form::build
