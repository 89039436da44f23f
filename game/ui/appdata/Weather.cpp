// Rain and snow: what they cost the airport, and the rings on its puddles.
#include "base/java/util/JRandom.h"
#include "game/R.h"
#include "game/S.h"
#include "game/Wording.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/story/EventData.h"
#include "game/game/Human.h"
#include "game/game/flights/Reserver.h"
#include "game/map/GameMap.h"
#include "game/ui/appdata/Flights.h"
#include "host/Seed.h"

namespace tarnwick::ui {

using namespace flights;
using game::Human;
using map::GameMap;

namespace {

constexpr int32_t kRainRipple = 1;

// Ripples are only for show and may be drawn or not, so they have random numbers of their own. The game's own
// sequence doesn't change.
int32_t Scatter(int32_t n) {
    static java::util::JRandom::Subtractive random(host::Seed::NextForShow());
    return random.Next() % n;
}

void SendCyclistsHome(AppData& app) {
    for (const Ref<Human>& human : app.world_->GetObjects<Human>())
        if (human->type_ == Human::TYPE_CUSTOMER && human->Character().type_ == Character::TYPE_BICYCLE)
            human->Dispose();
}

// Cancels some of today's flights of other airlines that haven't appeared yet. Returns how many.
int32_t CancelArrivals(const Flights& arrivals, int32_t leastPercent) {
    Flights atRisk = arrivals;
    std::erase_if(atRisk, [](const Ref<TimeTable>& flight) {
        return flight->questId_ != -1 || !flight->IsOtherPlane() || flight->appear_ ||
               flight->state_ != TimeTable::States::ArriveWait ||
               GameCalender(flight->time_).Month() != HotelTime::Calender().Month();
    });
    const int32_t all = CountOf(atRisk);
    const int32_t count =
        VfUtil::Clamp(VfUtil::Random(all * 30 / 100 + 1) + all * leastPercent / 100, std::min(all, 1), all);
    for (int32_t i = 0; i < count; i++)
        TakeAny(atRisk)->ChangeState(TimeTable::States::Canceled);
    return count;
}

}  // namespace

AppData::Weathers AppData::GetWeather() {
    return static_cast<Weathers>(S::Weather());
}

void AppData::ChangeWeather(Weathers weather) {
    S::SetWeather(static_cast<int32_t>(weather));
    if (weather != Weathers::Sunny) {
        SendCyclistsHome(*this);
        if (const int32_t lost = CancelArrivals(arriveTimeTable_, weather == Weathers::Snow ? 70 : 40);
            lost > 0) {
            data::Tell(Character::ID_TAVISA,
                       form::Wording::LT(u"欠航が <co=255,0,0><0>便</co>発生しました", lost));
        }
        std::erase_if(reservers_, [](const Ref<game::Reserver>& party) {
            return party->guest_ && party->questId_ == -1 && party->vehicleId_ == -1 &&
                   VfUtil::Random(2) == 0;
        });
        TryExecEvent(data::EventData::ID_BAD_WEATHER);
    }
    ShowWeather();
}

void AppData::ShowWeather() {
    GameMap& map = map_();
    rippleMap_ = decltype(rippleMap_)(map.Height());
    for (int32_t yi = 0; yi < map.Height(); yi++) {
        rippleMap_[yi] = Array<std::optional<Ripple>>(map.Width());
        if (GetWeather() != Weathers::Rain) continue;
        for (int32_t xi = 0; xi < map.Width(); xi++) {
            const data::ChipModel* model = data::ChipModel::Find(map.ModelAt(xi, yi));
            if (!model || !model->Check(data::ChipModel::FLAG_RIPPLES)) continue;
            rippleMap_[yi][xi] = Ripple{.kind = kRainRipple, .seb = R::Game::RIPPLE};
            ResetRipple(xi, yi);
        }
    }
    map.UpdateLigting();
    world_->Refresh();
}

bool AppData::CheckLighting() {
    return HotelTime::IsNight() || GetWeather() != Weathers::Sunny;
}

// The ripple lies somewhere on one of the cell's diagonals. Those of rain stay near the middle, and come less
// often.
void AppData::ResetRipple(int32_t xi, int32_t yi) {
    Ripple& ripple = rippleMap_[yi][xi].value();
    const bool isRain = ripple.kind != 0;
    ripple.x = GameMap::STEP_X;
    ripple.y = GameMap::STEP_Y;
    ripple.frame = -1 - Scatter(5);
    if (isRain) ripple.frame = ripple.frame * 3 - 1;
    if (Scatter(2) == 1) {
        ripple.y += isRain ? Scatter(4) - 2 : Scatter(20) - 10;
    } else {
        ripple.x += isRain ? Scatter(10) - 5 : Scatter(40) - 20;
    }
}

}  // namespace tarnwick::ui
