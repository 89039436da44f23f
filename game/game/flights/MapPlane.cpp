/*
 * Gives a flight's label and route and describes its record, with aircraft, airline and cities
 * stored as references to game data.
 */
#include "game/game/flights/MapPlane.h"

#include "game/Macro.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/game/Fields.h"

namespace tarnwick::game {

using namespace saved;
using data::CityData;

String MapPlane::GetFlightNo() const {
    return form::Macro::LT(u"<0>便", flightNo_);
}

void MapPlane::GetFlightRoute(CityData*& city1, CityData*& city2) const {
    city1 = &CityData::Get(fromCity_);
    city2 = &CityData::Get(toCity_);
    // A flight from home to city 5 starts as (home, 5) and leaves as (5, home).
    if (fromCity_ == CityData::ID_MY) std::swap(city1, city2);
}

void MapPlane::Describe(Fields& fields) {
    fields.Data(plane_);
    fields.Id<data::AirlineData>(airline_);
    fields(flightNo_);
    fields.Id<CityData>(fromCity_);
    fields.Id<CityData>(toCity_);
    fields(beginTime_, endTime_);
}

}  // namespace tarnwick::game
