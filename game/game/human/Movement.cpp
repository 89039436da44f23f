// The ways of aircraft and vehicles.
#include <cmath>

#include "game/data/flights/AirplaneData.h"
#include "game/game/HumanTask.h"
#include "game/map/GameMap.h"
#include "game/ui/AppData.h"

namespace tarnwick::game {

using map::PointF;

namespace {

PointF Heading(const PointF& from, float x, float y) {
    return PointF(x - from.X, y - from.Y).Normalize();
}

// Oncoming and crossing traffic isn't waited for.
bool GoesAnotherWay(const Human& car, const PointF& heading) {
    const auto& task = car.task_().First();
    if (!task || task->Id != HumanTask::ID_MOVE) return false;
    return !(Heading(car.Position, task->F[0], task->F[1]).Dot(heading) >= 0.9f);
}

}  // namespace

// Frame 0 stands still. A rotor has a slow pair of frames and a fast one.
void Human::SetPropellerSpeed(int32_t speed) {
    const data::AirplaneData* model = GetPlaneData();
    propSpeed_ = speed;
    if (speed < 1) {
        propFrame_ = 0;
    } else if (model && model->Check(data::AirplaneData::FLAG_HELI | data::AirplaneData::FLAG_BALLOON)) {
        const int32_t pair = speed <= 50 ? 1 : 3;
        if (propFrame_ != pair + 1) propFrame_ = pair;
    } else if (propFrame_ == 0) {
        propFrame_ = 1;
    }
}

bool Human::CheckHitCar(const Human* myCar, const PointF& pos, const PointF& to, float& dist) {
    constexpr float kHalfLane = 10;
    const PointF heading = Heading(pos, to.X, to.Y);
    dist = std::numeric_limits<float>::quiet_NaN();
    for (const Ref<Human>& car : ui::AppData::GetInstance().map_().vehicles_) {
        if (car.Get() == myCar || car->IsDisposed()) continue;
        const PointF offset(car->Position.X - pos.X, car->Position.Y - pos.Y);
        const float ahead = offset.Dot(heading);
        if (std::abs(heading.Cross(offset)) > kHalfLane || !(ahead > 0) || ahead >= dist) continue;
        if (!myCar || !GoesAnotherWay(*car, heading)) dist = ahead;
    }
    return !std::isnan(dist);
}

}  // namespace tarnwick::game
