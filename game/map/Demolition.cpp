/*
 * Takes things off the map and tidies up what depended on them. Demolish wraps Remove: stock is
 * booked while the facility still stands, and flights are moved only after it has gone. Remove
 * alone touches neither stock nor flights.
 */
#include "game/map/Demolition.h"

#include <algorithm>

#include "base/teskel/util/time/TimeUtil.h"
#include "game/data/facilities/ChipModel.h"
#include "game/game/flights/TimeTable.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/ui/AppData.h"
#include "game/ui/appdata/Lottery.h"

namespace tarnwick::map {
namespace {

using data::ChipModel;

// Works on a copy of the map's list, from which disposed doors, and so the one just removed, are
// dropped. If no other door of this model is finished, the flights keep their gate. The
// replacement is picked anew for each flight.
void RedirectFlights(const Building& door) {
    auto others = door.map_().GetFinishedList(door.ModelId());
    std::erase_if(others, [](const Ref<Building>& other) { return other->IsDisposed(); });
    if (others.empty()) return;
    const ui::AppData& app = ui::AppData::GetInstance();
    for (const auto* flights : {&app.arriveTimeTable_, &app.depatureTimeTable_})
        for (const Ref<game::TimeTable>& flight : *flights)
            if (flight->gate_.Get() == &door) flight->gate_ = ui::Any(others);
}

}  // namespace

// In a courtyard, floor is laid where the facility stood. Otherwise the terminal would have a hole.
void Remove(MapChip& chip) {
    GameMap& map = chip.Map();
    // Held until the function returns, so the removal and the new floor belong to one batch.
    const GameMap::Batch batch(map);
    if (chip.ModelId() == ChipModel::ID_ENTRANCE) return map.DestructEntrance(chip);
    if (chip.ModelId() == ChipModel::ID_PARKING) return map.DestructParking(chip);
    const bool inCourtyard = chip.Building() && chip.Model()->sampleGround_ == ChipModel::ID_IN_GARDEN;
    // The footprint must be read before Destruct takes the facility away. Outside a courtyard the
    // empty Rect keeps the loops below from running.
    const Rect site = inCourtyard ? chip.Building()->GetFootprint() : Rect();
    map.Destruct(chip);
    // A 2 by 2 site at (4, 7) gets its floor at (5, 8), (4, 8), (5, 7) and (4, 7).
    for (int32_t y = site.Bottom() - 1; y >= site.Y; y--)
        for (int32_t x = site.Right() - 1; x >= site.X; x--)
            map.Build(ChipModel::ID_FLOOR, x, y);
}

void Demolish(MapChip& chip) {
    // This reference keeps the facility alive past Remove, because RedirectFlights still needs its
    // model and map. It is null where the chip has no building, and then there is neither stock
    // nor a door to handle.
    const Ref<Building> facility = chip.Building();
    ChipModel& model = *chip.Model();
    if (ChipModel& real = model.realModel_ ? *model.realModel_ : model; facility && real.IsStock())
        real.PushStock(facility->number_, velto::teskel::util::TimeUtil::GetTimeMillis(), facility->name_);
    Remove(chip);
    const bool isDoor = facility && (facility->ModelId() == ChipModel::ID_BOARDING_GATE ||
                                     facility->ModelId() == ChipModel::ID_BOARDING_EXIT);
    if (isDoor) RedirectFlights(*facility);
}

}  // namespace tarnwick::map
