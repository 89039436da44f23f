#include "game/game/tours/TourismResult.h"

#include "game/data/flights/CityData.h"
#include "game/data/people/Character.h"
#include "game/game/Fields.h"
#include "game/ui/DataPack.h"

namespace tarnwick::game {

using namespace saved;

void TourismResult::Describe(Fields& fields) {
    fields.Id<data::CityData>(city_);
    fields.List(members_, sizeof(int32_t), [&](data::Character*& member) { fields.Data(member); });
    fields(pickItems_, points_);
}

}  // namespace tarnwick::game
