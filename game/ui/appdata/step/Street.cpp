// Life in the street: walkers, cyclists and cars that happen to pass, and fewer of them in bad weather.
#include "game/data/flights/VehicleData.h"
#include "game/ui/appdata/step/Rules.h"

namespace tarnwick::ui::step {
namespace {

bool IsSunny() {
    return AppData::GetWeather() == AppData::Weathers::Sunny;
}

// Random(steps) is compared with 0 alone, so the mean wait is the given number of steps, but two
// hits may follow each other at once.
bool HappensOnceIn(int32_t steps) {
    return VfUtil::Random(steps) == 0;
}

}  // namespace

void SendPassersBy(AppData& app) {
    // Demand shortens the wait: a demand of 60 gives 100 - 30 = 70, so one passer-by in about 70
    // calls when it is sunny and one in 280 otherwise.
    const int32_t interval = 100 - app.GetGuestCustomerDemand(HotelTime::Calender().Month()) / 2;
    if (HappensOnceIn(IsSunny() ? interval : 4 * interval)) app.AppearCustomer(nullptr);

    if (!IsSunny() || !HappensOnceIn(250) || !HotelTime::IsDaytime()) return;
    const auto cyclists = Character::data().Where(
        [](const Character& chara) { return chara.type_ == Character::TYPE_BICYCLE; });
    if (!cyclists.empty()) app.AppearCustomer(Any(cyclists));
}

void SendCar(AppData& app) {
    using data::VehicleData;
    constexpr int32_t kHeadway = 15;
    GameMap& map = app.map_();
    const auto& roads = map.entryPoints_[GameMap::kByRoad];
    // The test for an empty list must come before Any picks a road from it.
    if (roads.empty() || !HappensOnceIn(IsSunny() ? 50 : 100)) return;
    const Ref<map::EntryPointInfo> road = Any(roads);
    const auto kinds = VehicleData::data().With(VehicleData::FLAG_CAR);
    if (!road->CheckAppearPossible() || kinds.empty()) return;

    const auto car = New<Human>(RefTo(&map), Human::TYPE_VEHICLE, Any(kinds)->id_);
    car->Position = road->GetEnterPosition(car.Get());
    car->dir_ = road->enterData_->dir_;
    car->routeGroup_ = Ways(ChipModel::RouteGroups::Road);
    car->carSpeed_ = car->GetMoveSpeed();
    // The order of the tasks matters: the car first drives to the exit of the same road and only
    // then is removed.
    car->task_().AddRoute(road->GetExitPosition(car.Get()), true, false);
    car->task_().AddRemove();
    app.world_->Add(car);
    // This closes the entry, and ReopenEntries counts it down by one a call, so it takes 15 calls
    // to reach 0.
    road->appearWait_ = kHeadway;
}

// Runs over the entries of every kind, not only the roads, and stops each count at 0.
void ReopenEntries(GameMap& map) {
    for (const auto& routes : map.entryPoints_)
        for (const Ref<map::EntryPointInfo>& route : routes)
            if (route->appearWait_ > 0) route->appearWait_--;
}

}  // namespace tarnwick::ui::step
