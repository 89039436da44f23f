// Seasons, daylight, and the weather that a morning brings.
#include "base/teskel/graph/Graph.h"
#include "game/chart/ChartMap.h"
#include "game/map/MoodTally.h"
#include "game/resource/Resource.h"
#include "game/ui/Fukidashi.h"
#include "game/ui/appdata/clock/Rules.h"

namespace tarnwick::ui::clock::sky {
namespace {

// Gardens whose season begins today say so.
void ShowGardensInBloom(AppData& app) {
    constexpr int32_t kLength = 25;
    // The season is looked up for today and for the day before, as Month() counts days here. While
    // both give the same season, no garden can pass the test in the loop, so nothing is shown.
    const int32_t season = app.GetSeason(), yesterday = app.GetSeason(HotelTime::Calender().Month() - 1);
    for (const ChipModel* model : ChipModel::gardens_) {
        if (model->GetMood(season) <= model->GetMood(yesterday)) continue;
        for (const Ref<Building>& garden : data::FacilitiesOf(model->id_))
            if (map::IsNearView(*garden)) garden->SetFukidashi(Fukidashi::MOOD_UP, kLength, 0);
    }
}

// The longer the weather has been fine, the more likely it turns bad, but never on a day with news.
void SpoilWeather(AppData& app) {
    constexpr int32_t kSureDays = 3;
    // The count goes up before the news check, so days with news still add to it. With a count of
    // 2 from before, today makes 3, which is the first value that gets past the test.
    S::SetWeatherWait(S::WeatherWait() + 1);
    if (S::GameEventId() != -1 || S::WeatherWait() < kSureDays) return;
    const int32_t percent = velto::teskel::graph::Graph::Easing(3, 25, 3, S::WeatherWait() - kSureDays, 0);
    if (VfUtil::Random(100) >= percent) return;
    const bool isWinter = app.GetSeason() == AppData::SEASON_WINTER;
    app.ChangeWeather(isWinter ? AppData::Weathers::Snow : AppData::Weathers::Rain);
    // Only a real change of weather starts the count again. After a failed draw it stays, and
    // tomorrow's chance is worked out from a higher number.
    S::SetWeatherWait(0);
}

}  // namespace

void FollowSeason(AppData& app) {
    // The test is against the season whose pictures are loaded, so the costly reload is skipped on
    // all other calls.
    if (app.GetSeason() == resource::Resource::loadedChipResourceSeason_) return;
    app.LoadSeasonResource();
    app.world_->Refresh();
    app.map_().UpdateMood();
}

void SwitchDaylight(AppData& app) {
    app.world_->Refresh();
    app.map_().UpdateMood();
    app.map_().UpdateLigting();
    app.worldChart_->Refresh();
    app.chart_().UpdateBrightness();
}

void BeginMorning(AppData& app) {
    S::SetSeasonBgm(app.GetSeason());
    if (S::SeasonEvent() != -1) {
        app.ExecEvent(S::SeasonEvent());
        S::SetSeasonEvent(-1);
    }
    ShowGardensInBloom(app);
    SpoilWeather(app);
}

void BeginNight() {
    S::SetLodgingBoom(0);
    if (S::AdvertiseMonth() >= AppData::ADVERTISE_MONTH) S::SetAdvertise(-1);
}

void FadeLamps() {
    constexpr int32_t kFull = 40;
    // One step per call: a full fade takes 40 calls, and a change halfway turns back from the
    // current value without a jump.
    S::SetLampFrame(std::clamp(S::LampFrame() + (AppData::CheckLighting() ? 1 : -1), 0, kFull));
}

}  // namespace tarnwick::ui::clock::sky
