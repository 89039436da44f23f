/*
 * Works out where an aircraft is on the chart at the present game time, and which aircraft or city
 * lies at a point. FlightOf reduces the three kinds of aircraft to a route and a span of time;
 * GetPlanePosition turns these into a point on a curve and a direction. Picking, following and
 * drawing all ask it, so they agree on what is there. Positions are in the chart's units. The one
 * thing stored is flightAngle_ of our own aircraft, written in flight and read while it stays in a
 * city.
 */
#include <limits>
#include <optional>

#include "base/teskel/graph/Graph.h"
#include "base/teskel/math/VeltoMath.h"
#include "game/chart/ChartMap.h"
#include "game/data/flights/ChartChip.h"
#include "game/data/flights/CityData.h"
#include "game/form/ChartForm.h"
#include "game/form/chart/Planes.h"
#include "game/map/GameMap.h"

namespace tarnwick::form {
namespace {

using data::ChartChip;
using data::CityData;
using game::Airplane;
using game::TimeTable;
using velto::teskel::graph::Graph;
using velto::teskel::type::Point;
using velto::teskel::type::PointF;

struct Flight {
    int32_t from, to;  // cities
    int64_t begin, end;
};

// The flight that the aircraft is on, or the one that took it to the city where it is now.
std::optional<Flight> FlightOf(const Ref<Object>& plane) {
    constexpr int64_t kApproach = 4 * 3'600'000;  // an arrival sets out so long before it appears
    if (const auto own = As<Airplane>(plane)) {
        // In other states ours isn't on the chart. In flight the goal is toCity_; abroad it is
        // city_, where the aircraft stands.
        if (own->state_ != Airplane::STATE_FLIGHT && own->state_ != Airplane::STATE_COUNTRY) return {};
        const int32_t to = own->state_ == Airplane::STATE_FLIGHT ? own->toCity_ : own->city_;
        return Flight{own->fromCity_, to, own->flightBeginTime_, own->flightEndTime_};
    }
    if (const auto arrival = As<TimeTable>(plane)) {
        const int64_t end = arrival->GetAppearTime();
        const bool gone = arrival->appear_ || arrival->state_ == TimeTable::States::Canceled;
        // An arrival that appears at T is on the chart from T - 14,400,000 on. If it is overdue it
        // stays there until appear_ is set.
        if (arrival->plane_ || !arrival->city_ || gone || S::Gametime() < end - kApproach) return {};
        return Flight{arrival->city_->id_, CityData::ID_MY, end - kApproach, end};
    }
    const auto other = As<game::MapPlane>(plane);
    if (!other || S::Gametime() > other->endTime_) return {};
    return Flight{other->fromCity_, other->toCity_, other->beginTime_, other->endTime_};
}

}  // namespace

// The path bends to one side at 70% of the way. For ours from (0, 0) to (100, 0), ahead is (1, 0)
// and the bend (70, -30); on the way back it is (30, 30), so the two directions keep apart. Both
// ends stay 11 units off the cities. BezierF gets the progress as 0 to 4096.
PointF ChartForm::GetPlanePosition(const PointF& from, const PointF& to, float length, float time, bool own) {
    constexpr float kOffCity = 11;
    const PointF way = to - from, ahead = way.Normalize();
    const PointF bend = from + way * 0.7f + PointF(ahead.Y, -ahead.X) * (own ? 30.0f : 20.0f);
    const PointF start = from + (bend - from).Normalize() * kOffCity;
    const PointF end = to - (to - bend).Normalize() * kOffCity;
    const int32_t t = ToInt(Graph::Easing(0.0f, 4096.0f, length, time, 0.0f));
    const auto [x, y] = Graph::BezierF(start.X, start.Y, bend.X, bend.Y, end.X, end.Y, t);
    return {x, y};
}

bool ChartForm::GetPlanePosition(const Ref<Object>& plane, PointF& position, float& angle) const {
    constexpr int64_t kStep = ui::AppData::FRAME_TIME;
    position = PointF::Null;
    angle = 0;
    const std::optional<Flight> flight = FlightOf(plane);
    if (!flight) return false;
    const Point from = GetCityPosition(flight->from), to = GetCityPosition(flight->to);
    if (!from || !to) return false;

    const Ref<Airplane> own = As<Airplane>(plane);
    if (own && own->state_ == Airplane::STATE_COUNTRY) {
        // Equal length and time give the end of the curve. The aircraft makes no step there, so
        // its direction is the one stored in flight.
        position = GetPlanePosition(from, to, 100, 100, true);
        angle = own->flightAngle_;
        return true;
    }
    // An aircraft points in the direction of its last step, so it is first shown after one step. If it is
    // overdue, it keeps the direction in which it arrived.
    const int64_t length = flight->end - flight->begin;
    // At the very start 0 becomes kStep, and the point before is the start of the curve. The max
    // is applied last, so time - kStep can't be negative.
    const int64_t time = std::max(std::min(S::Gametime() - flight->begin, length), kStep);
    position = GetPlanePosition(from, to, length, time, bool(own));
    const PointF step = position - GetPlanePosition(from, to, length, time - kStep, bool(own));
    angle = velto::teskel::math::VeltoMath::VecToAngle(step.X, -step.Y);
    if (own) own->flightAngle_ = angle;
    return true;
}

bool ChartForm::CheckPlane(const Ref<Object>& plane) const {
    PointF position;
    float angle;
    return GetPlanePosition(plane, position, angle);
}

// Our own city is found by the airport's model, others by city_. The first model that fits
// decides: if it has no building, the answer is null.
Ref<chart::Building> ChartForm::GetCityBuilding(int32_t cityId) const {
    for (const ChartChip& model : ChartChip::data()) {
        if (cityId == CityData::ID_MY ? model.id_ != ChartChip::ID_AIRPORT : model.city_ != cityId) continue;
        const auto& buildings = velto::framework::map::At(map_->ModelTable(), model.id_);
        return buildings.empty() ? nullptr : As<chart::Building>(buildings.front());
    }
    return nullptr;
}

// A city without a building gives Point::Null, which GetPlanePosition takes as no position.
Point ChartForm::GetCityPosition(int32_t cityId) const {
    const Ref<chart::Building> city = GetCityBuilding(cityId);
    return city ? city->GetCenter() + Point(0, 3) : Point::Null;
}

Ref<Object> ChartForm::GetSelectPlane(int32_t x, int32_t y, float radius, float padding) const {
    Ref<Object> nearest;
    float least = std::numeric_limits<float>::max();
    for (const Ref<Object>& plane : route_chart::ListPlanes(*apdat_)) {
        PointF position;
        float angle;
        if (!GetPlanePosition(plane, position, angle)) continue;
        if (const float distance = (position - PointF(x, y)).Length2(); distance < least) {
            least = distance;
            nearest = plane;
        }
    }
    const float zoom = world_->Camera().Scale();
    // The kind of the nearest aircraft sets the reach. For a finger at zoom 1, ours must be below
    // 10² + 10² = 200 and others below 5² + 10² = 125; at zoom 2, ours below 20² + 5² = 425. With
    // no aircraft, least keeps its maximum and the result is null.
    const PointF reach((As<Airplane>(nearest) ? radius : radius / 2) * zoom, padding / zoom);
    return least < reach.Length2() ? nearest : nullptr;
}

Ref<chart::Building> ChartForm::GetSelectChip(float x, float y) const {
    const chart::MapChip* chip = map_->GetCell(x, y);
    if (!chip || !chip->Check(ChartChip::FLAG_SELECT)) return nullptr;
    const int32_t city = chip->Model()->city_;
    // Only a place with a city can be refused for its state; one with -1 needs just FLAG_SELECT.
    if (city != -1 && CityData::Get(city).state_ == CityData::STATE_UNFINDED) return nullptr;
    return chip->Building();
}

int32_t ChartForm::GetGameWidth() const {
    return world_->Camera().GetGameWidth();
}

int32_t ChartForm::GetGameHeight() const {
    return world_->Camera().GetGameHeight();
}

Point ChartForm::GetCursorPoint() const {
    return apdat_->world_->Cursor();
}

velto::teskel::type::Location ChartForm::GetCursorLocation() const {
    return apdat_->map_().GetCellLocation(GetCursorPoint(), true);
}

chart::MapChip* ChartForm::GetCursorChip() const {
    const auto cell = GetCursorLocation();
    return map_->GetMapChipFromLocation(cell.Xi, cell.Yi);
}

}  // namespace tarnwick::form
