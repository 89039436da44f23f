/*
 * Keeps a driver and a vehicle id for each parking place, draws the parked cars, and saves them.
 * The two arrays run in parallel, so one index means the same place in both. A car is drawn only
 * when its place has a driver and its id still finds a vehicle record.
 */
#include "game/map/building/grounds/Parking.h"

#include <algorithm>

#include "game/data/flights/VehicleData.h"
#include "game/game/Fields.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/map/draw/Scopes.h"
#include "game/ui/AppData.h"

namespace tarnwick::map::building {

using data::VehicleData;

void Parking::Reset() {
    std::ranges::fill(drivers_, nullptr);
    std::ranges::fill(vehicles_, -1);
    enterLock_ = exitLock_ = false;
}

int32_t Parking::GetFullRatio() const {
    const auto taken =
        std::ranges::count_if(drivers_, [](const Ref<Human>& driver) { return driver != nullptr; });
    // Whole-number division rounds down: five cars give 500 / 6 = 83, and only a full car park
    // gives 100.
    return static_cast<int32_t>(taken) * 100 / CAR_MAX;
}

// The index is not restarted for the second row; its base point allows for that. Place 3 lies at
// (141, -44) + (-48, 24) = (93, -20) from the anchor.
void Parking::GetParkingPoint(int32_t index, Point& pos, int32_t& dir) const {
    const bool inFirstRow = index < CAR_MAX / 2;
    dir = inFirstRow ? Dir::RIGHT : Dir::LEFT;
    pos = AnchorPosition() + (inFirstRow ? Point(33, -50) : Point(141, -44)) + Point(-16, 8) * index;
}

void Parking::Render(Graphics& g, VfMapChip&, const Point& pos, int32_t) {
    constexpr int32_t kParkedFrames = 20, kLightFrames = 28;  // a frame for each direction
    const MapChip* chip = Facility().map_().GetCell(pos);
    const auto light = Lit(g, chip ? chip->GetLightingColor(0) : kUnlit);
    for (int32_t place = 0; place < CAR_MAX; place++) {
        const VehicleData* vehicle = VehicleData::Find(vehicles_[place]);
        if (!drivers_[place] || !vehicle) continue;
        Point at;
        int32_t dir = 0;
        GetParkingPoint(place, at, dir);
        SetDepth(g, at);
        DrawAt(g, *vehicle->GetSeb(), at, kParkedFrames + dir);
        if (!ui::AppData::CheckLighting()) continue;
        // The second pass draws the light frames at the same point, with a depth offset of 1 to
        // set them apart from the car.
        const auto glowing = pushed::BlendMode(g, Graphics::BLEND_NONE, 0);
        SetDepth(g, at, 1);
        DrawAt(g, *vehicle->GetSeb(), at, kLightFrames + dir);
    }
}

void Parking::Describe(Fields& fields) {
    for (int32_t place = 0; place < CAR_MAX; place++) {
        fields.Agent(drivers_[place]);
        fields(vehicles_[place]);
        // An id without a record is replaced on loading; the driver keeps his place.
        if (fields.AreRead() && !VehicleData::Find(vehicles_[place])) vehicles_[place] = -1;
    }
    fields(enterLock_, exitLock_);
}

}  // namespace tarnwick::map::building
