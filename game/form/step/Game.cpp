// One step of the game: all that happens without the player and isn't an agent's own doing.
#include "base/teskel/form/FormManagerBase.h"
#include "game/Wording.h"
#include "game/data/people/InterestData.h"
#include "game/form/step/Step.h"
#include "game/map/PlaneSearch.h"

namespace tarnwick::form {

using namespace step;

namespace {

// It costs its upkeep and earns nothing, and from above it looks like any other.
void TellOfUnreachable(const GameMap& map) {
    static constexpr char16_t kKey[] = u"unreachable";
    for (const auto& facility : map.GetBuildings())
        if (!map::CanBeReached(*facility))
            return data::KeepTelling(
                kKey, Wording::LT(u"<co=200,0,0><0>へ行く道がありません！</co>", facility->Model().name_));
    data::StopTelling(kKey);
}

void CheckRoads(GameMap& map) {
    constexpr int32_t kInterval = 100;
    S::SetRoadCheck(S::RoadCheck() - 1);
    if (S::RoadCheck() > 0) return;
    map.RoadCheck();
    TellOfUnreachable(map);
    S::SetRoadCheck(kInterval);
}

// People want other things in the morning, after lunch and in the evening.
void PassTime(AppData& app, int32_t time) {
    using Events = data::InterestData::Events;
    constexpr int32_t kAfternoon = 14;
    const int32_t hour = HotelTime::Calender().Hour();
    const bool wasNight = HotelTime::IsNight();
    app.ProgressTime(time);

    const auto tellAll = [&](Events event) {
        for (const Ref<Human>& agent : app.world_->GetObjects<Human>())
            agent->ChangeInteresting(static_cast<int32_t>(event));
    };
    if (HotelTime::IsNight() != wasNight) {
        tellAll(wasNight ? Events::Morning : Events::Evening);
    } else if (hour < kAfternoon && HotelTime::Calender().Hour() >= kAfternoon) {
        tellAll(Events::Noon);
    }
}

}  // namespace

bool GameFormBase::GameUpdate() {
    AppData& app = *apdat_;
    RetryFirstPlane(app);
    RescueFromRuin();
    if (RunAutomaticEvents(*this)) return true;
    ReleaseWares();
    ExpectNewCustomers();
    if (!IsMainState()) return true;

    CheckRoads(app.map_());
    HearVisitors(app);
    app.UpdateTour();
    const int32_t time = ChooseTimeStep(app);
    if (S::GuestWait() > 0) S::SetGuestWait(S::GuestWait() - 1);
    PassTime(app, time);

    SendPassersBy(app);
    SendCar(app);
    ClearEntries(app.map_());
    ServeAircraft(app);
    ReleaseRunways(app);
    AnnounceRank(app);
    return false;
}

}  // namespace tarnwick::form
