// Another airline's aircraft on its way across the route chart.
#pragma once

#include "game/game/GameRecord.h"

namespace tarnwick::game {

class MapPlane : public GameRecord {
public:
    String GetFlightNo() const;
    // If one of them is the home city, it is city2.
    void GetFlightRoute(data::CityData*& city1, data::CityData*& city2) const;

    void Describe(saved::Fields& fields) override;

    data::AirplaneData* plane_ = nullptr;
    int32_t airline_ = 0;
    String flightNo_;  // empty for a private one
    int32_t fromCity_ = 0, toCity_ = 0;
    int64_t beginTime_ = 0, endTime_ = 0;
};

}  // namespace tarnwick::game
