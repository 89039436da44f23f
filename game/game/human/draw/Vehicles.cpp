// Cars, the trucks of the apron and the ferry. A vehicle's set has the turning wheels of each direction, then
// the same with its lamps lit, and from kParked on the car in a car park.
#include "framework/map/VfBuilding.h"
#include "framework/map/VfMap.h"
#include "game/R.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/VehicleData.h"
#include "game/game/human/draw/Drawing.h"
#include "game/ui/AppData.h"

namespace tarnwick::game::draw {

using data::VehicleData;

namespace {

constexpr int32_t kParked = 20, kParkedLit = 24;
constexpr int32_t kTruckPace = 4, kCarPace = 6, kWavePace = 10;  // steps for each frame

int32_t WheelFrame(const Human& vehicle, int32_t pace) {
    const bool hasMoved = vehicle.Position != vehicle.LastPosition();
    return hasMoved ? Mod(vehicle.frame_ / pace, vehicle.GetVehicle()->animation_) : 0;
}

bool IsParked(const Human& vehicle) {
    if (!vehicle.GetVehicle()->Check(VehicleData::FLAG_CAR)) return false;
    const auto building = vehicle.GetBuilding();
    return building && building->ModelId() == data::ChipModel::ID_PARKING;
}

int32_t FrameOf(const Human& vehicle) {
    const VehicleData& kind = *vehicle.GetVehicle();
    if (IsParked(vehicle)) return kParked + vehicle.dir_;
    if (kind.id_ == VehicleData::ID_WATER_BUS) return vehicle.frame_ / kWavePace % 2;
    const int32_t first = vehicle.dir_ * kind.animation_;
    if (!kind.Check(VehicleData::FLAG_CAR)) return first + WheelFrame(vehicle, kTruckPace);
    return vehicle.carSpeedMax_ != 0 ? first : first + WheelFrame(vehicle, kCarPace);
}

// Vehicles under an aircraft's wing or nose are drawn as if they were further back.
float DepthOf(const Human& vehicle) {
    const bool isUnderAircraft =
        vehicle.charaId_ == VehicleData::ID_FUEL || vehicle.charaId_ == VehicleData::ID_TOWING_CAR;
    return DepthAt(vehicle, vehicle.Position - PointF(0, isUnderAircraft ? 10.f : 0.f));
}

// One container for every two bags. They follow the tractor on its trail.
void DrawContainers(Graphics& g, const Human& tractor) {
    constexpr size_t kBagsEach = 2, kStepsApart = 3;
    for (size_t i = 0; i * kBagsEach < tractor.carry_.size(); i++) {
        const size_t stepsBehind = kStepsApart * (i + 1);
        if (stepsBehind >= tractor.positionRecord_.size()) return;
        const Human::PositionRecord& then = tractor.positionRecord_[stepsBehind];
        const PointF at(then.x_, then.y_);
        const bool isLoaded = tractor.carry_[i * kBagsEach] != Human::Baggages::None;
        const int32_t frame = 2 * (then.dir_ + (isLoaded ? Dir::END : 0)) + WheelFrame(tractor, kTruckPace);
        R::Vehicle::Container()->Render(g, at, tractor.Map->GetDepthPosition(at), frame);
    }
}

void DrawLamps(Graphics& g, const Human& vehicle) {
    const VehicleData& kind = *vehicle.GetVehicle();
    const int32_t dir = vehicle.dir_;
    const PointF at(vehicle.Position.X, vehicle.Position.Y);
    const float depth = DepthOf(vehicle) + (FacesAway(dir) ? -1.f : 3.f);
    if (IsParked(vehicle)) return kind.GetSeb()->Render(g, at, depth, kParkedLit + dir);
    kind.GetSeb()->Render(g, at, depth, kind.animation_ * (dir + Dir::END) + WheelFrame(vehicle, kTruckPace));
    const PointF beam = at + Step(dir) * 16.f - PointF(0, FacesAway(dir) ? 7.f : 9.f);
    R::Vehicle::Headlight()->Render(g, beam, depth, dir);
}

}  // namespace

void DrawVehicle(Graphics& g, const Human& vehicle) {
    const VehicleData& kind = *vehicle.GetVehicle();
    const auto fade = Fading(g, vehicle);
    {
        const auto light = InItsLight(g, vehicle);
        kind.GetSeb()->Render(g, vehicle.Position.X, vehicle.Position.Y, DepthOf(vehicle), FrameOf(vehicle));
        if (kind.id_ == VehicleData::ID_TOWING_TRACK) DrawContainers(g, vehicle);
    }
    if (kind.Check(VehicleData::FLAG_LIGHT) && ui::AppData::CheckLighting()) DrawLamps(g, vehicle);
}

}  // namespace tarnwick::game::draw
