/*
 * Takes the checked bags off an aircraft and sends them towards the place where their owners
 * collect them. Unload selects the owners, lets ClaimFor weigh belts against arrival counters, and
 * loads a carrier from MakeCarrier, which CarryIn then sends to a hatch. The carrier's way ends at
 * that hatch, so Unload itself tells a chosen belt about the bags. Progress is kept in each
 * owner's baggageState_.
 */
#include "game/game/human/Baggage.h"

#include "game/game/human/Airside.h"
#include "game/map/building/terminal/BeltConveyor.h"

namespace tarnwick::game::baggage {

using namespace airside;
using map::building::BeltConveyor;

Location Hatch::Outside() const {
    return wall->RightBottom() + Dir::GetCellOffset(dir);
}

Point Hatch::Mouth() const {
    // A third of a cell sideways along the wall; HalfCellOut then adds the step outwards.
    const int32_t along = GameMap::STEP_Y / 3;
    return wall->GetCenter() + Point(GameMap::STEP_X / 3, dir == Dir::RIGHT ? -along : along) + HalfCellOut();
}

Point Hatch::HalfCellOut() const {
    return {GameMap::STEP_X / 2, (dir == Dir::RIGHT ? GameMap::STEP_Y : -GameMap::STEP_Y) / 2};
}

int32_t Hatch::Ground() const {
    const int32_t model = wall->map_().ModelAt(Outside().Xi, Outside().Yi);
    return model == ChipModel::ID_APRON ? 100 : model == ChipModel::ID_RUNWAY ? 50 : 10;
}

int32_t Hatch::WeightFrom(const Location& cell, int32_t weight) const {
    // The 10 extra cells prevent a division by zero and soften short distances. With weight 100, a
    // hatch 0 cells away gives 100 * 1000 / 10 = 10000, and one 10 cells away gives 5000, as much
    // as weight 50 at 0 cells.
    return weight * 1000 / (CellsBetween(wall->RightBottom(), cell) + 10);
}

std::vector<Hatch> Hatches(const GameMap& airport) {
    constexpr std::pair<int32_t, int32_t> kWallFrames[] = {
        {0, Dir::UP}, {7, Dir::UP}, {20, Dir::UP}, {3, Dir::RIGHT}, {23, Dir::RIGHT}, {29, Dir::RIGHT}};
    std::vector<Hatch> hatches;
    for (const Ref<map::Building>& wall : airport.GetModelList(ChipModel::ID_WALL))
        for (const auto& [frame, dir] : kWallFrames)
            if (wall->Frame() == frame) hatches.push_back({wall, dir});
    return hatches;
}

Ref<Human> MakeCarrier(const Human& plane) {
    const Ref<Spot> stand = StandOf(plane);
    const bool drives = stand && stand->IsShowTractor();
    const Ref<Human> carrier =
        drives ? MakeAgent(plane, Human::TYPE_VEHICLE, VehicleData::ID_TOWING_TRACK, kApron)
               : MakeAgent(plane, Human::TYPE_WORKER, data::Character::ID_PORTER, kApron);
    if (drives) stand->tractor_ = carrier;
    carrier->plan_ = plane.plan_;
    return carrier;
}

namespace {

// The belts to which passengers can walk from their exit, or all if there are none.
Facilities BeltsFor(const Human& plane) {
    const Facilities all = plane.map_().GetModelList(ChipModel::ID_BELT_CONVEYOR);
    const Location& exit = plane.plan_->gateLoc_;
    if (exit.IsEmpty() || all.empty()) return all;
    Facilities near;
    for (const auto& way : plane.map_().Route()->GetPassableBuildings(nullptr, exit.Xi, exit.Yi, kFootways,
                                                                      all, RouteMap::kNoLimit))
        near.push_back(FacilityOf(way.Building));
    return near.empty() ? all : near;
}

// The nearest belt that isn't crowded. If all are, a counter is taken. Null if there is neither.
Ref<map::Building> ClaimFor(const Human& plane, int32_t bags) {
    constexpr int32_t kCounter = 1000, kForEachBag = 2, kRoomOnBelt = 6, kForEachTooMany = 300;
    const Location here = plane.GetLocation(), exit = plane.plan_->gateLoc_;
    Facilities claims = plane.map_().GetModelList(ChipModel::ID_ARRIVAL_COUNTER);
    std::ranges::copy(BeltsFor(plane), std::back_inserter(claims));
    if (claims.empty()) return nullptr;
    // The lowest cost wins, and on a tie the counter, as counters come first in the list. A belt
    // with 4 bags that gets 5 more is 3 over its room and costs 2 * 4 + 300 * 3 = 908 plus the
    // distance, against 1000 plus the distance for a counter. With 6 more it costs 1208.
    return std::ranges::min(claims, {}, [&](const Ref<map::Building>& claim) {
        if (claim->ModelId() == ChipModel::ID_ARRIVAL_COUNTER)
            return CellsBetween(here, claim->RightBottom()) + kCounter;
        const auto load = static_cast<int32_t>(claim->GetExtension<BeltConveyor>()->baggageList_.size());
        // An empty belt gets no penalty however many bags come, so a large flight can still use
        // one.
        const int32_t tooMany = load == 0 ? 0 : std::max(load + bags - kRoomOnBelt, 0);
        return CellsBetween(exit.IsEmpty() ? here : exit, claim->RightBottom()) + kForEachBag * load +
               kForEachTooMany * tooMany;
    });
}

// The bags count as delivered when their carrier is gone. If there is no hatch, it disappears at once.
void CarryIn(Human& carrier, const Location& goal) {
    const std::vector<Hatch> hatches = Hatches(carrier.map_());
    if (hatches.empty()) return carrier.Dispose();
    const Hatch& hatch = *std::ranges::max_element(
        hatches, {}, [&](const Hatch& one) { return one.WeightFrom(goal, one.Ground()); });
    // The fade is queued between the two moves, so that the carrier vanishes on the last half cell
    // and not out in the open.
    WalkTo(carrier, hatch.Mouth() + hatch.HalfCellOut());
    carrier.task_().AddFadeOut(kQuickFade);
    MoveTo(carrier, hatch.Mouth());
}

}  // namespace

void Unload(Human& plane) {
    // A copy, because the filter below must not take passengers off the flight's own list.
    std::vector<Ref<Passenger>> owners = plane.plan_->passengerList_;
    std::erase_if(owners, [](const Ref<Passenger>& passenger) {
        return passenger->isTransit_ || passenger->baggageState_ != BaggageStates::Airplane;
    });
    if (owners.empty()) return;

    const Ref<map::Building> claim = ClaimFor(plane, static_cast<int32_t>(owners.size()));
    const Ref<Human> carrier = MakeCarrier(plane);
    carrier->Position = plane.GetBaggagePoint();
    for (const Ref<Passenger>& owner : owners) {
        carrier->carry_.push_back(static_cast<Human::Baggages>(owner->baggage_));
        // With this state set, another call for the same flight passes over the owner.
        owner->baggageState_ = BaggageStates::Unloading;
        if (claim && claim->ModelId() == ChipModel::ID_BELT_CONVEYOR)
            claim->GetExtension<BeltConveyor>()->AddBaggage(owner, true);
    }
    plane.GetWorld().Add(carrier);
    // With neither belt nor counter, the hatch is chosen by its distance from the aircraft.
    CarryIn(*carrier, claim ? claim->RightBottom() : plane.GetLocation());
}

}  // namespace tarnwick::game::baggage
