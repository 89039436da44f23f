// What goes on in every state of a game screen, even while the game itself stands still.
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/sound/SoundPlayer.h"
#include "game/R.h"
#include "game/component/PopupMessage.h"
#include "game/form/step/Step.h"
#include "game/ui/DataPack.h"

namespace tarnwick::form {

using namespace step;
using velto::teskel::ui::SoundBase;
using velto::teskel::ui::SoundPlayer;

namespace {

// Only a window can have changed the qualities, and then a frame has passed without this screen.
void CacheQualities(GameMap& map, int32_t frame) {
    if (map.lastCacheUpdateTime_ + 1 < frame) map.SetQualityCache();
    map.lastCacheUpdateTime_ = frame;
}

// Faster while business is brisk.
void TuneMusic() {
    const float pitch = S::Advertise() != -1 || S::LodgingBoom() >= 1 ? 1.15f : 1.0f;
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

// The pier is built by the game's clock, not by carpenters.
void BuildPier(const GameMap& map) {
    const auto piers = map.GetModelList(ChipModel::ID_PIER, false);
    if (!piers.empty() && piers.front()->IsConstructing())
        piers.front()->SetWorkingTime(HotelTime::Time() - S::BuildPierTime());
}

}  // namespace

void GameFormBase::FeedFairGauge() {
    if (S::FairGaugeReserve() <= 0) return;
    S::SetFairGaugeReserve(S::FairGaugeReserve() - AppData::FAIRGAUGE_POPULARITY);
    apdat_->AddFairGauge(AppData::FAIRGAUGE_POPULARITY);
}

void GameFormBase::ComUpdate() {
    AppData& app = *apdat_;
    const int32_t frame = velto::teskel::ui::IApplication::TotalFrames();
    CacheQualities(app.map_(), frame);

    TuneMusic();
    const int32_t music = app.GetMainBGM();
    if (std::exchange(lastBgm_, music) != music) app.PlayJingle(-1);
    app.PlayBgm(music);
    BlowWind();

    moveCursor_ = {};
    for (const Ref<Human>& agent : app.world_->GetObjects<Human>())
        agent->speedCorrect_ = std::numeric_limits<float>::quiet_NaN();
    BuildPier(app.map_());
    AssignHangars(app);
    HuntThief(app);
    if (std::exchange(lastAppFrame_, frame) + 1 != frame) RecheckRank();
    if (std::exchange(app.requestAutoSave_, false)) app.AutoSave();
}

}  // namespace tarnwick::form
