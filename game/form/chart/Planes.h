// The aircraft that may be on the chart, for those who pick one and those who draw them all.
#pragma once

#include "game/S.h"
#include "game/game/flights/Airplane.h"
#include "game/game/flights/MapPlane.h"
#include "game/game/flights/TimeTable.h"
#include "game/ui/AppData.h"

namespace tarnwick::form::route_chart {

// Ours first, then the arrivals, then those that have set out between other cities.
inline std::vector<Ref<Object>> ListPlanes(const ui::AppData& game) {
    std::vector<Ref<Object>> planes(game.airplanes_.begin(), game.airplanes_.end());
    planes.insert(planes.end(), game.arriveTimeTable_.begin(), game.arriveTimeTable_.end());
    for (const Ref<game::MapPlane>& plane : game.mapPlanes_)
        if (S::Gametime() >= plane->beginTime_) planes.push_back(plane);
    return planes;
}

// The number of the flight with which our aircraft comes home; null if there is none yet.
inline String HomeFlightNo(const ui::AppData& game, const Ref<game::Airplane>& plane) {
    const auto arrival = game.GetTimeTable(plane, game::TimeTable::Types::Arrival);
    return arrival ? arrival->GetFlightNo() : String();
}

}  // namespace tarnwick::form::route_chart
