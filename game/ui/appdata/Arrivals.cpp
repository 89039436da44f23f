// Aircraft that come in to land, and the runways that they hold meanwhile.
#include "framework/world/Camera.h"
#include "game/S.h"
#include "game/game/Human.h"
#include "game/game/HumanTask.h"
#include "game/map/GameMap.h"
#include "game/ui/appdata/Flights.h"

namespace tarnwick::ui {

using data::AirplaneData;
using game::Human;
using map::GameMap;
using map::RunWay;
using velto::teskel::type::Dir;
using velto::teskel::type::Point;

namespace {

constexpr int32_t kApproachCells = 13;  // from where an aircraft begins to sink to where it touches down

// So many cells beyond the start, in the direction of landing.
Point Along(const RunWay& runway, int32_t cells) {
    Point point = runway.GetStartPoint();
    point.X += cells * GameMap::STEP_X;
    point.Y += cells * (runway.IsHorizontal() ? GameMap::STEP_Y : -GameMap::STEP_Y);
    return point;
}

int32_t HalfLength(const RunWay& runway) {
    return ((runway.IsHorizontal() ? runway.Width() : runway.Height()) - 1) / 2;
}

// One that leads to a free hangar, if possible a free one, and the least busy of those. Null without any.
Ref<RunWay> RunwayForDelivery(AppData& app) {
    constexpr int32_t kHeld = 1000, kNoWayToHangar = 10'000;
    const auto hangars = app.GetVacantHangars(false);
    std::vector<Ref<RunWay>> best;
    int32_t least = INT32_MAX;
    for (const Ref<RunWay>& runway : app.map_().runways_) {
        if (runway->isConstructing_) continue;
        const int32_t trouble = runway->busy_ + (runway->usingPlane_ ? kHeld : 0) +
                                (app.CheckRunwayConnect(*runway, hangars) ? 0 : kNoWayToHangar);
        if (trouble < least) best.clear();
        least = std::min(least, trouble);
        if (trouble == least) best.push_back(runway);
    }
    return best.empty() ? nullptr : Any(best);
}

}  // namespace

Ref<Human> AppData::BuyAirplane(int32_t planeId) {
    constexpr int32_t kTouchDown = 2, kHoverFrames = 10;
    S::SetDeliverPlane(planeId);
    S::SetDeliverState(1);
    S::SetBuyPlaneLock(0);
    const Ref<RunWay> runway = RunwayForDelivery(*this);
    if (!runway) return nullptr;

    const bool isBalloon = AirplaneData::Get(planeId).Check(AirplaneData::FLAG_BALLOON);
    const Point approach = Along(*runway, kTouchDown - kApproachCells);
    const Ref<Human> plane = New<Human>(RefTo(&map_()), Human::TYPE_PLANE, planeId);
    plane->dir_ = runway->IsHorizontal() ? Dir::RIGHT : Dir::UP;
    plane->airlineCompany_ = &data::AirlineData::My();
    plane->Position = approach;
    plane->Position.H = isBalloon ? Human::HELI_ALTITUDE : Human::PLANE_ALTITUDE;
    plane->rapid_ = Human::PLANE_BASE_SPEED;
    plane->SetPropellerSpeed(100);
    plane->isDelivery_ = true;

    game::HumanTask& tasks = plane->task_();
    if (isBalloon) {
        tasks.AddFly(Along(*runway, kTouchDown + HalfLength(*runway)), true);
        tasks.AddWait(kHoverFrames);
        tasks.AddGoHangar();
    } else {
        tasks.AddFly(approach, false);
        tasks.AddLanding(runway->GetId());
        runway->usingPlane_ = plane;
        runway->usingOffWait_ = 0;
        runway->busy_++;
    }
    world_->Add(plane);
    world_->Camera().SetFollowTarget(plane, 1, 0, 0);
    return plane;
}

void AppData::UsingOffRunway(const Human& plane, int32_t wait) {
    for (const Ref<RunWay>& runway : map_().runways_) {
        if (runway->usingPlane_.Get() != &plane) continue;
        runway->busy_ = std::max(runway->busy_ - 1, 0);
        if (wait > 0) {
            runway->usingOffWait_ = wait;
            continue;
        }
        runway->usingPlane_ = nullptr;
        if (S::BuyPlaneReserved() == -1) continue;
        BuyAirplane(S::BuyPlaneReserved());
        S::SetBuyPlaneReserved(-1);
    }
}

}  // namespace tarnwick::ui
