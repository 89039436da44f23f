// The neighbours who will come by car: about as many a day as the car parks have places.
#include "base/teskel/graph/Graph.h"
#include "base/teskel/util/collections/ArrayUtil.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/VehicleData.h"
#include "game/data/people/Character.h"
#include "game/map/GameMap.h"
#include "game/map/building/grounds/Parking.h"
#include "game/ui/appdata/Flights.h"

namespace tarnwick::ui {

using data::Character;
using data::VehicleData;
using main::GameCalender;
using velto::framework::util::VfUtil;

namespace {

// For a car park that was finished today: the later the hour, the fewer cars come.
int32_t CarsForRestOfDay(int32_t hour) {
    constexpr int32_t kFrom = 3, kUntil = 18;
    if (hour < kFrom || hour >= kUntil) return 0;
    return velto::teskel::graph::Graph::Easing(4, 0, kUntil - kFrom, hour - kFrom, 0);
}

// First parties, up to their share of the cars; then single drivers. Nobody is chosen more than twice.
std::vector<Character*> PickDrivers(int32_t count) {
    constexpr int32_t kFadesTo = 90;  // percent
    const int32_t partyShare = count * (VfUtil::Random(31) + 40) / 100;
    Lottery<Character*> parties, singles;
    for (Character* resident : Character::residents_)
        if (IsFound(*resident)) (resident->CheckGroupCustomer() ? parties : singles).Add(resident);

    std::vector<Character*> drivers;
    while (CountOf(drivers) < partyShare) {
        const auto lot = parties.Pick();
        if (!lot) break;
        if (std::ranges::count(drivers, lot->prize) > 0) lot->weight = 0;
        drivers.push_back(lot->prize);
    }
    std::ranges::copy(singles.PickMany(count - CountOf(drivers), kFadesTo), std::back_inserter(drivers));
    velto::teskel::util::ArrayUtil::Shuffle(drivers);
    return drivers;
}

}  // namespace

void AppData::MakeGuestCars(bool temporary) {
    const GameCalender now = HotelTime::Calender();
    const int32_t percent = VfUtil::Random(41) + 80;
    const int32_t places = map_().GetModelNum(data::ChipModel::ID_PARKING) * map::building::Parking::CAR_MAX;
    const int32_t count = temporary ? CarsForRestOfDay(now.Hour()) : places * percent / 100;
    const std::vector<VehicleData*> cars = VehicleData::data().With(VehicleData::FLAG_PARK);
    if (count < 1 || cars.empty()) return;

    const int64_t opening = now.At(HotelTime::OPEN_HOUR), noon = now.At(12);
    int64_t nextHour = now.GetTimeInMillis();
    for (Character* driver : PickDrivers(count)) {
        const int64_t time = temporary ? std::exchange(nextHour, nextHour + GameCalender::TIME_HOUR)
                                       : flights::AnyTimeBetween(opening, noon);
        driver->notComeCount_ = 0;
        AddReserver(driver->id_, time, false, Any(cars)->id_);
    }
}

}  // namespace tarnwick::ui
