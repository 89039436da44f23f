/*
 * Finds a vehicle's Seb in the resources, with image_ as the index.
 */
#include "game/data/flights/VehicleData.h"

#include "game/R.h"

namespace tarnwick::data {

Ref<velto::teskel::ui::Seb> VehicleData::GetSeb() const {
    return R::Vehicle::seb()[image_];
}

}  // namespace tarnwick::data
