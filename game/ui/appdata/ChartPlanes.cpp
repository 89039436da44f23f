// The aircraft of other airlines, as they cross the route chart.
#include "game/game/flights/MapPlane.h"
#include "game/ui/appdata/Flights.h"

namespace tarnwick::ui {

using namespace flights;
using game::MapPlane;

namespace {

// An aircraft that starts right after another on the same route would be hidden behind it, so it waits a
// little.
MapPlane& TakeOff(AppData& app, CityData& from, const CityData& to) {
    int64_t& last = from.lastMapPlaneTime_[to.id_];
    last = std::max(HotelTime::Time(), last + AppData::ADDMAPPLANE_INTERVAL);
    MapPlane& plane = *app.mapPlanes_.emplace_back(New<MapPlane>());
    plane.fromCity_ = from.id_;
    plane.toCity_ = to.id_;
    plane.beginTime_ = last;
    return plane;
}

}  // namespace

void AppData::AddMapPlane(const TimeTable& plan) {
    if (!plan.city_) ThrowNullReference();
    CityData& home = CityData::Get(CityData::ID_MY);
    MapPlane& plane = plan.type_ == TimeTable::Types::Arrival ? TakeOff(*this, *plan.city_, home)
                                                              : TakeOff(*this, home, *plan.city_);
    plane.plane_ = plan.data_;
    plane.airline_ = plan.airlineCompany_->id_;
    plane.flightNo_ = plan.flightNo_;
    plane.endTime_ = plane.beginTime_ + Airplane::GetCruisingTime(*plan.data_, plan.city_->id_);
}

void AppData::AddMapPlane(CityData& fromCity, CityData& toCity) {
    constexpr int64_t kTimeAPixel = 2000;
    MapPlane& plane = TakeOff(*this, fromCity, toCity);
    plane.plane_ = &data::AirplaneData::Get(data::AirplaneData::ID_PRIVATE);
    plane.airline_ = AirlineData::ID_PRIVATE;
    plane.flightNo_ = u"";
    plane.endTime_ =
        plane.beginTime_ + ToInt(fromCity.DistanceTo(toCity)) * kTimeAPixel + GameCalender::TIME_HOUR;
}

void AppData::UpdateMapPlanes() {
    const int64_t now = HotelTime::Time();
    std::erase_if(mapPlanes_, [&](const Ref<MapPlane>& plane) { return plane->endTime_ <= now; });
}

}  // namespace tarnwick::ui
