/*
 * Runs the upkeep and the rules that the play screen and the chart have in common. ComUpdate looks
 * after sound, cached qualities, a few standing jobs and a requested save; GameUpdate takes the
 * game itself one step further and answers true if it stopped before the clock moved. Both work on
 * the shared AppData and leave the single rules to the step functions, whose order counts.
 */
#include "game/form/GameFormBase.h"

#include <limits>
#include <utility>

#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/sound/SoundBase.h"
#include "base/teskel/ui/sound/SoundPlayer.h"
#include "game/R.h"
#include "game/surface/GameView.h"
#include "game/ui/appdata/step/Rules.h"

namespace tarnwick::form {

using surface::GameView;
using ui::AppData;
using velto::teskel::ui::SoundBase;
using velto::teskel::ui::SoundPlayer;
namespace step = ui::step;

namespace {

// Qualities only change in windows. If this screen wasn't updated in the last frame, a window was open.
void CacheQualities(map::GameMap& map, int32_t frame) {
    // With 100 stored, frame 101 keeps the cache and frame 140 renews it. A second call within one
    // frame keeps it too.
    if (map.lastCacheUpdateTime_ + 1 < frame) map.SetQualityCache();
    map.lastCacheUpdateTime_ = frame;
}

// The music is faster while an advertisement or a boom brings more guests.
void TuneMusic() {
    const float pitch = S::Advertise() != -1 || S::LodgingBoom() >= 1 ? 1.15f : 1.0f;
    // The three themes are set together, so the first one's pitch speaks for all, and nothing is
    // set until the wanted pitch changes.
    if (R::Sound::Main1()->GetPitch() == pitch) return;
    for (const int32_t theme : {R::Sound::MAIN1, R::Sound::MAIN2, R::Sound::MAIN3})
        R::Sound::sound()[theme]->SetPitch(pitch);
}

void BlowWind() {
    constexpr int32_t kVolume = 128;
    const Ref<SoundBase>& wind = R::Sound::Wind();
    if (AppData::GetWeather() == AppData::Weathers::Sunny) {
        if (wind->GetState() == SoundBase::PLAYING) wind->Stop();
    } else if (wind->GetState() == SoundBase::PAUSED) {
        wind->SetLoop(SoundPlayer::LOOP_INFINITY);
        wind->SetBaseVolume(kVolume);
        SoundPlayer::GetInstance().Play(wind);
    }
}

}  // namespace

// The caller gets the field itself and can write through the pointer. An unknown kind gives null,
// which has to be checked for.
int32_t* GameFormBase::TouchedField(int32_t kind) {
    switch (kind) {
        case GameView::VALUE_SELECT:
            return &select_;
        case GameView::VALUE_SCROLL:
            return &scrollValue_;
        case GameView::VALUE_PAGE:
            return &page_;
        case GameView::VALUE_TOUR_SCROLL:
            return &tourViewScroll_;
        default:
            return nullptr;
    }
}

// ---- The game's step

void GameFormBase::ComUpdate() {
    AppData& app = *apdat_;
    const int32_t frame = velto::teskel::ui::IApplication::TotalFrames();
    CacheQualities(app.map_(), frame);

    TuneMusic();
    const int32_t music = app.GetMainBGM();
    // The jingle call is made only when the theme differs from the last one, and before the new
    // theme is asked for.
    if (std::exchange(lastBgm_, music) != music) app.PlayJingle(-1);
    app.PlayBgm(music);
    BlowWind();

    moveCursor_ = {};
    for (const Ref<game::Human>& agent : app.world_->GetObjects<game::Human>())
        agent->speedCorrect_ = std::numeric_limits<float>::quiet_NaN();
    step::BuildPier(app.map_());
    step::AssignHangars(app);
    step::HuntThief(app);
    // Rechecks after a gap in the updates: 101 after 100 passes, 140 after 101 doesn't.
    if (std::exchange(lastAppFrame_, frame) + 1 != frame) step::RecheckRank();
    // The request is cleared before the save, so it is served once. Coming last, the save includes
    // what the steps above have changed.
    if (std::exchange(app.requestAutoSave_, false)) app.AutoSave();
}

bool GameFormBase::GameUpdate() {
    AppData& app = *apdat_;
    step::RetryFirstPlane(app);
    step::RescueFromRuin();
    // An event that takes over ends the step here, and no time passes.
    if (step::RunAutomaticEvents(*this)) return true;
    step::ReleaseWares();
    step::ExpectNewCustomers();
    // What stands above also runs while the player builds; the clock and the traffic below need
    // the main state.
    if (!IsMainState()) return true;

    step::RecheckRoads(app.map_());
    step::HearVisitors(app);
    app.UpdateTour();
    const int32_t time = step::ChooseTimeStep(app);
    // Falls by one a step, however much time the step covers, and stops at zero.
    if (S::GuestWait() > 0) S::SetGuestWait(S::GuestWait() - 1);
    step::PassTime(app, time);

    step::SendPassersBy(app);
    step::SendCar(app);
    step::ReopenEntries(app.map_());
    step::ServeAircraft(app);
    step::ReleaseRunways(app);
    step::AnnounceRank();
    return false;
}

// Moves one fixed portion a call, so a large reserve reaches the gauge bit by bit.
void GameFormBase::FeedFairGauge() {
    if (S::FairGaugeReserve() <= 0) return;
    S::SetFairGaugeReserve(S::FairGaugeReserve() - AppData::FAIRGAUGE_POPULARITY);
    apdat_->AddFairGauge(AppData::FAIRGAUGE_POPULARITY);
}

}  // namespace tarnwick::form
